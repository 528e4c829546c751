#include "platform/core/postponed_signals.h"

#include <sys/syscall.h>
#include <ucontext.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>

#include "platform/core/forked_child.h"
#include "platform/core/scope_end.h"

namespace qv {
namespace {

struct {
    int signal;
    struct sigaction usual;  // what the program does about it
} postponed[] = {{SIGHUP, {}}, {SIGINT, {}}, {SIGQUIT, {}}, {SIGTERM, {}}};

std::atomic<pid_t> postponingThread = 0;
std::atomic<unsigned> ends = 0;  // how often it has ended

void postpone(int signal, siginfo_t* info, void* context);

void putUsualBack() {
    for (const auto& [signal, usual] : postponed)
        if (struct sigaction now; sigaction(signal, nullptr, &now) == 0 && now.sa_sigaction == postpone)
            sigaction(signal, &usual, nullptr);
}

// Returns false if no other thread of this process postpones signals. A forked child has the variable, not the thread.
bool waitForOtherThread() {
    const unsigned endsBefore = ends;
    const pid_t thread = postponingThread;
    if (!thread || thread == gettid() || tgkill(getpid(), thread, 0) != 0) return false;
    ends.wait(endsBefore);
    return true;
}

// The program may end itself because of a signal that came before, as a Java machine does.
const AtScopeEnd atExit(waitForOtherThread);

// The signal is sent once more, with all that it says about its sender, to the thread that has just received it.
void postpone(int signal, siginfo_t* info, void* context) {
    const int error = errno;
    if (postponingThread == gettid())
        sigaddset(&static_cast<ucontext_t*>(context)->uc_sigmask, signal);  // which the end takes back
    else if (!waitForOtherThread())
        putUsualBack();  // in a new child, or after the end
    syscall(SYS_rt_tgsigqueueinfo, getpid(), gettid(), signal, info);
    errno = error;
}

}  // namespace

PostponedSignals::PostponedSignals() {
    static const bool childrenAreFree = (inForkedChild(putUsualBack), true);
    static_cast<void>(childrenAreFree);
    // It blocks nothing itself: a thread that changes its mask may take a signal for which another one has been woken,
    // whose read() then goes on.
    pthread_sigmask(SIG_BLOCK, nullptr, &mask_);
    struct sigaction action {};
    action.sa_sigaction = postpone;
    for (const auto& each : postponed) sigaddset(&action.sa_mask, each.signal);
    postponingThread = gettid();
    for (auto& [signal, usual] : postponed) {
        struct sigaction now;
        sigaction(signal, nullptr, &now);
        if (now.sa_handler == SIG_IGN) continue;  // programs that are started now have to ignore it, too
        // Another thread may have found our handler the last time, and put it back later, as system() does.
        if (now.sa_sigaction != postpone) usual = now;
        action.sa_flags = SA_SIGINFO | SA_ONSTACK | (usual.sa_flags & SA_RESTART);
        sigaction(signal, &action, nullptr);
    }
}

PostponedSignals::~PostponedSignals() {
    postponingThread = 0;
    putUsualBack();
    ++ends;
    ends.notify_all();
    pthread_sigmask(SIG_SETMASK, &mask_, nullptr);
}

}  // namespace qv
