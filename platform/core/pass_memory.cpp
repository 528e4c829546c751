/*
 * Both ends of a scope advance the counter, so numbers stored before either no longer match.
 */
#include "platform/core/pass_memory.h"

namespace {

uint64_t periods = 0;
bool isOn = false;

}  // namespace

PassMemory::PassMemory(Scope scope) : wasOn_(isOn) {
    isOn = scope == on;
    ++periods;
}

PassMemory::~PassMemory() {
    isOn = wasOn_;
    ++periods;
}

uint64_t PassMemory::period() { return isOn ? periods : 0; }
