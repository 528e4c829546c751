#include "platform/core/forked_child.h"

#include <pthread.h>

#include <algorithm>
#include <array>
#include <atomic>

namespace qv {
namespace {

std::array<void (*)(), 16> actions;  // in static memory, which a fork finds whole at any moment
std::atomic<size_t> count;

void runActions() { std::for_each_n(actions.begin(), count.load(), [](void (*action)()) { action(); }); }

}  // namespace

void inForkedChild(void (*action)()) {
    static const int isWatching = pthread_atfork(nullptr, nullptr, runActions);
    static_cast<void>(isWatching);
    const auto end = actions.begin() + count;
    if (std::find(actions.begin(), end, action) != end) return;
    *end = action;
    ++count;
}

}  // namespace qv
