/*
 * Checks that ending signals, and exit() on another thread, wait while a PostponedSignals object
 * lives and take effect afterwards. Most tests run in a child process that writes a word during
 * the postponement, and the parent checks both the word and how the child ended. A short sleep
 * gives the signal time to arrive before the word is written.
 */
#include "platform/core/postponed_signals.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <optional>
#include <thread>

namespace {

constexpr int endingSignals[] = {SIGHUP, SIGINT, SIGQUIT, SIGTERM};

// This thread receives the signal unless it blocks it.
void sendWhilePostponed(int signal, bool toAnotherThread) {
    std::atomic<bool> runs = false;  // a signal during its start makes the address sanitizer print a warning
    std::thread([&] {
        runs = true;
        runs.notify_one();
        for (;;) pause();
    }).detach();
    runs.wait(false);
    sigset_t all;
    sigfillset(&all);
    // The other thread was started before this and keeps its open mask, so the signal has to be
    // delivered there.
    if (toAnotherThread) pthread_sigmask(SIG_BLOCK, &all, nullptr);
    {
        const qv::PostponedSignals postponed;
        // The number travels with the signal, and the program's own handler returns it as the exit
        // code.
        sigqueue(getpid(), signal, {.sival_int = 42});
        usleep(20'000);
        fputs("whole", stderr);
    }
    // The postponed signal ends the process here at the latest. Returning instead would count as a
    // failed test.
    pause();
}

TEST(PostponedSignals, EndTheProgramAfterwards) {
    for (const int signal : endingSignals)
        for (const bool toAnotherThread : {false, true})
            EXPECT_EXIT((std::signal(signal, SIG_DFL), sendWhilePostponed(signal, toAnotherThread)),
                        testing::KilledBySignal(signal), "^whole$")
                << toAnotherThread;
}

TEST(PostponedSignals, ReachTheProgramsOwnHandlerWithTheirDetails) {
    const auto handleAndSend = [](int signal, bool toAnotherThread) {
        struct sigaction action {};
        action.sa_flags = SA_SIGINFO;
        action.sa_sigaction = [](int, siginfo_t* info, void*) { _exit(info->si_value.sival_int); };
        sigaction(signal, &action, nullptr);
        sendWhilePostponed(signal, toAnotherThread);
    };
    for (const bool toAnotherThread : {false, true})
        EXPECT_EXIT(handleAndSend(SIGTERM, toAnotherThread), testing::ExitedWithCode(42), "^whole$") << toAnotherThread;
}

// system() on another thread ignores SIGINT until its command ends, and then puts back what it found.
TEST(PostponedSignals, ArriveThoughAnotherThreadHadKeptOurHandler) {
    const auto interruptAfterwards = [] {
        std::optional<qv::PostponedSignals> postponed(std::in_place);
        struct sigaction ignore {
        }, found;
        ignore.sa_handler = SIG_IGN;
        sigaction(SIGINT, &ignore, &found);
        // The postponement ends while the signal is ignored, so it does not find its own handler
        // in place. That handler comes back later through found, when nothing is postponed any
        // more, and must still let the signal end the program.
        postponed.reset();
        postponed.emplace();
        postponed.reset();
        sigaction(SIGINT, &found, nullptr);
        raise(SIGINT);
    };
    EXPECT_EXIT(interruptAfterwards(), testing::KilledBySignal(SIGINT), "");
}

TEST(PostponedSignals, LetExitOnAnotherThreadWait) {
    const auto exitWhilePostponed = [] {
        {
            const qv::PostponedSignals postponed;
            // exit() has to wait for the end of the inner block, or the process could be gone
            // before the word is written.
            std::thread([] { exit(3); }).detach();
            usleep(20'000);
            fputs("whole", stderr);
        }
        pause();
    };
    EXPECT_EXIT(exitWhilePostponed(), testing::ExitedWithCode(3), "^whole$");
}

TEST(PostponedSignals, EndAChildThatAnotherThreadForks) {
    std::optional<qv::PostponedSignals> postponed(std::in_place);
    int status = 0;
    std::thread([&] {
        // The child inherits the handlers but has just the forking thread, so nobody there will
        // ever end the postponement. The signal must end it all the same.
        const pid_t child = fork();
        if (child == 0) {
            // If the signal were held back, the alarm would end the child with another signal, and
            // the test would fail instead of hanging.
            alarm(60);  // seconds
            for (;;) pause();
        }
        if (child < 0) return;  // kill would end all processes
        kill(child, SIGTERM);
        waitpid(child, &status, 0);
    }).join();
    EXPECT_EQ(WTERMSIG(status), SIGTERM);
}

}  // namespace
