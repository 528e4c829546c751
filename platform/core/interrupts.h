// Interrupts. SIGINT or a caller makes one pending; it stays pending while interrupts are disabled. Consuming one marks
// it handled, which callback evaluation reads to empty its queue.
#pragma once

class utInterruptMode {
public:
    explicit utInterruptMode(int mode);  // 0 defers interrupts until the end of the scope, 1 allows them
    ~utInterruptMode();
    utInterruptMode(const utInterruptMode&) = delete;
    utInterruptMode& operator=(const utInterruptMode&) = delete;

private:
    int old_;
};
class utInterruptState {
public:
    static void ThrowUserInterruptIfEnabled();  // pending and enabled: throws InterruptException
};
void utLongjmpIfInterruptPending();  // the same, under its older name
bool utIsInterruptPending();         // does not consume it; true also while deferred
bool utHandlePendingInterrupt();     // true when one was pending; consumes it without throwing
int utSetInterruptEnabled(int on);   // returns the old state
int utIsInterruptEnabled();
void utSetInterruptPending(int on);  // safe in a signal handler
bool utIsInterruptHandled();
void utClearInterruptHandled();
