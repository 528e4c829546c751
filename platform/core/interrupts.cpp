// Interrupts: pending, enabled, handled.
#include "platform/core/interrupts.h"

#include <csignal>
#include <utility>

#include "platform/core/exceptions.h"

namespace {
// An interrupt is only a flag until code asks for it: utHandlePendingInterrupt turns pending into
// handled, which then stays set until utClearInterruptHandled.
constinit volatile sig_atomic_t pending = 0;  // the only thing here that a signal handler writes
constinit int enabled = 1;
constinit bool handled = false;
}  // namespace

utInterruptMode::utInterruptMode(int mode) : old_(utSetInterruptEnabled(mode)) {}
// Restores the outer scope's value instead of 1, so nested scopes must end in reverse order.
utInterruptMode::~utInterruptMode() { enabled = old_; }

void utInterruptState::ThrowUserInterruptIfEnabled() {
    // enabled is tested first: a check while disabled consumes nothing, and the interrupt is
    // thrown at the first check after enabling.
    if (enabled && utHandlePendingInterrupt()) throw Tavrin::System::InterruptException();
}

void utLongjmpIfInterruptPending() { utInterruptState::ThrowUserInterruptIfEnabled(); }

bool utIsInterruptPending() { return pending; }

bool utHandlePendingInterrupt() {
    if (!pending) return false;
    pending = 0;
    handled = true;
    return true;
}

int utSetInterruptEnabled(int on) { return std::exchange(enabled, on); }
int utIsInterruptEnabled() { return enabled; }
void utSetInterruptPending(int on) { pending = on != 0; }
bool utIsInterruptHandled() { return handled; }
void utClearInterruptHandled() { handled = false; }
