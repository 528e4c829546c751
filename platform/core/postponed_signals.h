// Keeps signals from ending the program at a moment when that would spoil a file.
#pragma once

#include <csignal>

namespace qv {

// While one exists, HUP, INT, QUIT and TERM wait, on every thread. They then arrive where and as they would have
// arrived, so that the program's own handlers miss nothing. A thread that gets one stops until then, maybe in the
// middle of malloc: between the beginning and the end, do nothing that allocates or locks. exit() on another thread
// waits, too. Only one may exist at a time.
class PostponedSignals {
public:
    PostponedSignals();
    ~PostponedSignals();
    PostponedSignals(const PostponedSignals&) = delete;

private:
    sigset_t mask_;  // this thread's, as it was
};

}  // namespace qv
