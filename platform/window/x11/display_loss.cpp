#include "platform/window/x11/display_loss.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <atomic>
#include <csetjmp>
#include <cstdio>
#include <utility>

#include "platform/core/forked_child.h"
#include "platform/core/messages.h"
#include "platform/window/display_link.h"

namespace {

std::atomic<bool> isLost = false, isNew = false;

// A connection whose loss the program survives: ours, or Java's. Any thread may add one, or fork meanwhile, so they are
// linked one by one and stay for good.
struct Connection {
    Display* display;
    XErrorHandler errors;
    void (*lost)();  // may be null
    Connection* next;
};
std::atomic<Connection*> connections = nullptr;

XErrorHandler ownErrors = nullptr, programErrors = nullptr;
XIOErrorHandler programLosses = nullptr;  // null until the first display is opened

// Set while this thread opens a connection
thread_local std::jmp_buf* wayOut = nullptr;
thread_local void (*javaLost)() = nullptr;

const Connection* find(const Display* display) {
    const Connection* found = connections;
    while (found && found->display != display) found = found->next;
    return found;
}

// Also before the X library notices
bool isOneGone() {
    for (const Connection* each = connections; each; each = each->next)
        if (pollfd link{ConnectionNumber(each->display), POLLRDHUP, 0}; poll(&link, 1, 0) > 0) return true;
    return false;
}

int handleError(Display* display, XErrorEvent* error) {
    const Connection* known = find(display);
    return (known ? known->errors : programErrors)(display, error);
}

void announceLoss() {
    if (isLost.exchange(true)) return;
    isNew = true;
    std::fputs("The connection to the display was lost.\n", stderr);
}

// The toolkit may be polling this connection, and a closed one would wake it in an endless loop. The descriptor is
// replaced by an eventfd that is never signalled, so the toolkit sleeps until its timer.
void liveOn(Display* display, void* connection) {
    announceLoss();
    XUnlockDisplay(display);  // the X library keeps it locked for this thread
    if (const auto lost = static_cast<const Connection*>(connection)->lost) lost();
    if (const int silence = eventfd(0, EFD_CLOEXEC); silence >= 0) {
        dup2(silence, ConnectionNumber(display));
        close(silence);
    }
    if (wayOut) std::longjmp(*wayOut, 1);
}

int handleLoss(Display* display) {
    if (find(display)) return 0;  // the X library calls liveOn next
    if (wayOut) std::longjmp(*wayOut, 1);
    if (!javaLost) return programLosses(display);
    announceLoss();
    javaLost();
    return 0;
}

void add(Display* display, XErrorHandler errors, void (*lost)()) {
    auto* added = new Connection{display, errors, lost, connections};
    XSetIOErrorExitHandler(display, liveOn, added);
    while (!connections.compare_exchange_weak(added->next, added)) {
    }
}

// A forked child shares its parent's connections, and one request of its own would confuse them. So it counts the
// display as lost, and what still reaches for that finds an empty file.
void leaveDisplayToParent() {
    isLost = true;
    isNew = false;  // the parent may have lost it before
    const int empty = open("/dev/null", O_RDWR | O_CLOEXEC);
    if (empty < 0) return;
    for (const Connection* each = connections; each; each = each->next)
        dup3(empty, ConnectionNumber(each->display), O_CLOEXEC);
    close(empty);
}

}  // namespace

void surviveLosses(XErrorHandler errors) {
    utCatchClosedPipes(isOneGone);
    programErrors = ownErrors = errors;
    const XErrorHandler previous = XSetErrorHandler(nullptr), standard = XSetErrorHandler(handleError);
    if (previous != standard) programErrors = previous;
    programLosses = XSetIOErrorHandler(handleLoss);
    qv::inForkedChild(leaveDisplayToParent);
}

void surviveLossOf(Display* display) { add(display, ownErrors, nullptr); }

bool completes(const std::function<void()>& step) {
    std::jmp_buf start;
    wayOut = &start;
    const bool isWhole = setjmp(start) == 0;
    if (isWhole) step();
    wayOut = nullptr;
    return isWhole;
}

bool displayLost() { return isLost; }
bool noticeLoss() { return isNew.exchange(false); }

void expectJavaConnection(void (*lost)()) {
    if (!programLosses) return;  // there is no display
    javaLost = lost;
    XSetIOErrorHandler(handleLoss);
}

void adoptJavaConnection(Display* display) {
    if (!programLosses) return;
    XSetIOErrorHandler(handleLoss);
    const XErrorHandler previous = XSetErrorHandler(handleError);
    // A Java program had its connection before us.
    add(display, previous == handleError ? programErrors : previous, std::exchange(javaLost, nullptr));
}
