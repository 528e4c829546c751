// What a forked child does before anything else. It has none of its parent's other threads, and shares its connections.
#pragma once

#include <pthread.h>

namespace qv {

// Each child that is forked from now on runs the action, after those that were added before. A module adds its own
// once, when it starts, so that a child may start what its parent had not. Another thread may have forked while this
// one held a lock or changed a container, so an action neither locks nor allocates, and reads only what is whole at any
// moment.
inline void inForkedChild(void (*action)()) { pthread_atfork(nullptr, nullptr, action); }

}  // namespace qv
