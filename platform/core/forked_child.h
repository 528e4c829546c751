// What a forked child does before anything else. It has none of its parent's other threads, and shares its connections.
#pragma once

namespace qv {

// Each child that is forked from now on runs the action, in the order in which actions were first given. A module adds
// its own when it starts. Another thread may have forked while this one held a lock, so no action locks or allocates.
void inForkedChild(void (*action)());

}  // namespace qv
