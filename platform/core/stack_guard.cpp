#include "platform/core/stack_guard.h"

#include <pthread.h>

#include <cstdint>

namespace {
// Below this address too little is left for a library call with large buffers.
uintptr_t lowestSafeAddress() {
    constexpr size_t reserve = 1 << 20;
    pthread_attr_t attributes;
    void* lowest = nullptr;
    size_t size = 0;
    if (pthread_getattr_np(pthread_self(), &attributes) != 0) return 0;
    pthread_attr_getstack(&attributes, &lowest, &size);
    pthread_attr_destroy(&attributes);
    return reinterpret_cast<uintptr_t>(lowest) + (size > 2 * reserve ? reserve : size / 2);
}

uintptr_t& limit() {
    static uintptr_t address = lowestSafeAddress();  // everything runs on one thread
    return address;
}
}  // namespace

bool stackIsLow() { return reinterpret_cast<uintptr_t>(__builtin_frame_address(0)) < limit(); }
void measureStackAgain() { limit() = lowestSafeAddress(); }
