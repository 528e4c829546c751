#include "platform/core/stack_guard.h"

#include <pthread.h>

#include <cstdint>

namespace {
struct Stack {
    uintptr_t lowest = 0;
    uintptr_t lowestSafe = 0;  // below this address too little is left for a library call with large buffers

    Stack() {
        constexpr size_t reserve = 1 << 20;
        pthread_attr_t attributes;
        void* start = nullptr;
        size_t size = 0;
        if (pthread_getattr_np(pthread_self(), &attributes) != 0) return;
        pthread_attr_getstack(&attributes, &start, &size);
        pthread_attr_destroy(&attributes);
        lowest = reinterpret_cast<uintptr_t>(start);
        lowestSafe = lowest + (size > 2 * reserve ? reserve : size / 2);
    }
};

// A forked child may go on in another thread than the one that had started the library.
Stack& ownStack() {
    thread_local Stack stack;
    return stack;
}
}  // namespace

bool stackIsLow() {
    const auto address = reinterpret_cast<uintptr_t>(__builtin_frame_address(0));
    const Stack& stack = ownStack();
    return address < stack.lowestSafe && address >= stack.lowest;  // a coroutine's is elsewhere, and its size unknown
}
void measureStackAgain() { ownStack() = {}; }
