// Lets a pass over many objects use what it has computed again, as long as nothing can have changed it. For example,
// the place of each of many nested containers depends on all those around it.
#pragma once

#include <cstdint>

class PassMemory {
public:
    // on: while objects are laid out or drawn. off: around all that can change an object or a window, such as a setter
    // or a command. Whatever ends, an outer pass starts afresh.
    enum Scope { on, off };
    explicit PassMemory(Scope);
    ~PassMemory();
    PassMemory(const PassMemory&) = delete;

    // Store this number before computing a result. The result holds while the number is the same; 0 never holds.
    static uint64_t period();

private:
    const bool wasOn_;
};
