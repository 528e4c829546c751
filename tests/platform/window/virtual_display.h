// A virtual display for the tests of one program: started once, ended with the program. It has 24 bits a pixel, or as
// many as TEST_SCREEN_DEPTH says. In CMake, at_depth(NAME BITS) runs the test program NAME once more with that.
// With TEST_SERVER_APART it is as in another container, where the numbers of our shared memory mean other memory.
#pragma once

#include <sched.h>
#include <sys/prctl.h>
#include <sys/shm.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <cstdlib>
#include <string>

class VirtualDisplay {
public:
    // Retries, because servers that start at the same moment pick the same number and all but one fail.
    explicit VirtualDisplay(const char* withoutExtension = nullptr) {
        for (int attempt = 0; attempt < 10 && !running_; ++attempt) start(withoutExtension);
    }
    ~VirtualDisplay() { stop(); }
    void stop() {
        if (server_ <= 0) return;
        kill(server_, SIGTERM);
        waitpid(server_, nullptr, 0);
        server_ = -1;
    }
    bool running() const { return running_; }

private:
    void start(const char* withoutExtension) {
        int ends[2];
        if (pipe(ends) != 0) return;
        const bool isApart = std::getenv("TEST_SERVER_APART") && unshare(CLONE_NEWIPC) == 0;  // needs root
        server_ = fork();
        if (server_ == 0) {
            constexpr int others = 16, otherSize = 1 << 23;
            if (isApart && unshare(CLONE_NEWIPC) == 0)
                for (int i = 0; i < others; ++i) shmget(IPC_PRIVATE, otherSize, IPC_CREAT | 0600);
            prctl(PR_SET_PDEATHSIG, SIGKILL);  // not left behind when the test program crashes
            close(ends[0]);
            if (!std::freopen("/dev/null", "w", stderr)) _exit(1);
            const std::string to = std::to_string(ends[1]);
            const char* depth = std::getenv("TEST_SCREEN_DEPTH");
            const std::string screen = std::string("1000x800x") + (depth ? depth : "24");
            execlp("Xvfb", "Xvfb", "-displayfd", to.c_str(), "-screen", "0", screen.c_str(), "-nolisten", "tcp",
                   "-noreset", withoutExtension ? "-extension" : nullptr, withoutExtension, nullptr);
            _exit(127);
        }
        close(ends[1]);
        std::string number;  // the server writes it in pieces, and a line end behind it
        char next = 0;
        while (read(ends[0], &next, 1) == 1 && next != '\n') number += next;
        close(ends[0]);
        if (next == '\n') {
            running_ = true;
            setenv("DISPLAY", (":" + number).c_str(), 1);
        } else {
            stop();
        }
    }

    pid_t server_ = -1;
    bool running_ = false;
};
