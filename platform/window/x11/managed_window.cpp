/*
 * Reads what a window manager records in X properties, uses the window tree or the server's own
 * focus beside them, and measures how far the manager has come. Property reads go through
 * noteAt(), and numbersAt() gives either the full count of numbers or none. ManagerQuestions keeps
 * its state in the server: ask() writes a number as a window's width, and isAnswered() compares
 * the width found there.
 */
#include "platform/window/x11/managed_window.h"

#include <X11/Xatom.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "platform/window/drawing/rectangles.h"

namespace {

constexpr int mostQuestions = 30000;  // as wide as a window can be; then the numbers start again

// What a window manager has written down at a window
struct Note {
    std::unique_ptr<unsigned char, int (*)(void*)> data{nullptr, XFree};
    unsigned long count = 0;
    int format = 0;  // bits of each item
};
Note noteAt(Display* display, Window window, const char* name, Atom type, long mostWords) {
    Atom actual = None;
    unsigned long rest = 0;
    unsigned char* property = nullptr;
    Note note;
    XGetWindowProperty(display, window, XInternAtom(display, name, False), 0, mostWords, False, type, &actual,
                       &note.format, &note.count, &rest, &property);
    note.data.reset(property);
    return note;
}

// Empty unless there are that many numbers.
std::vector<long> numbersAt(Display* display, Window window, const char* name, Atom type, unsigned wanted) {
    const Note note = noteAt(display, window, name, type, wanted);
    // Xlib hands over items of format 32 as longs, even where a long has 64 bits.
    const long* numbers = reinterpret_cast<const long*>(note.data.get());
    return note.count == wanted && note.format == 32 ? std::vector(numbers, numbers + note.count) : std::vector<long>();
}

// The frame as the window manager describes it. The manager's own window can have a border that nobody sees.
std::optional<zkrect> describedFrame(Display* display, Window shell) {
    enum { left, right, top, bottom, sides };
    const std::vector<long> extents = numbersAt(display, shell, "_NET_FRAME_EXTENTS", XA_CARDINAL, sides);
    XWindowAttributes client;
    int x = 0, y = 0;
    Window child;
    if (extents.empty() || !XGetWindowAttributes(display, shell, &client) ||
        !XTranslateCoordinates(display, shell, client.root, 0, 0, &x, &y, &child))
        return {};
    const auto side = [&](int which) { return static_cast<int>(std::clamp(extents[which], 0L, 1000L)); };
    // In the order top, left, bottom, right: a client of 400 by 300 at x 100, y 80 with extents 2,
    // 2, 24, 2 gives {56, 98, 382, 502}.
    return zkrect{y - side(top), x - side(left), y + client.height + side(bottom), x + client.width + side(right)};
}

}  // namespace

std::string managerName(Display* display) {
    constexpr long mostWords = 64;
    const auto window = numbersAt(display, DefaultRootWindow(display), "_NET_SUPPORTING_WM_CHECK", XA_WINDOW, 1);
    if (window.empty()) return "";
    const Atom utf8 = XInternAtom(display, "UTF8_STRING", False);
    // The root window only refers to a window of the manager, which carries the name. 64 words are
    // 256 bytes; a longer name is cut.
    const Note name = noteAt(display, Window(window[0]), "_NET_WM_NAME", utf8, mostWords);
    return name.format == 8 ? std::string(reinterpret_cast<const char*>(name.data.get()), name.count) : "";
}

zkrect frameAround(Display* display, Window shell, const zkrect& inner) {
    if (const auto described = describedFrame(display, shell)) return *described;
    Window window = shell, root = 0, parent = 0, *children = nullptr;
    unsigned count = 0;
    // A manager may wrap the window in its own, so climb to the ancestor directly on the root,
    // whose position is relative to the screen.
    while (XQueryTree(display, window, &root, &parent, &children, &count)) {
        if (children) XFree(children);
        if (parent == root || !parent) break;
        window = parent;
    }
    int x = 0, y = 0;
    unsigned width = 0, height = 0, border = 0, depth = 0;
    if (!XGetGeometry(display, window, &root, &x, &y, &width, &height, &border, &depth)) return inner;
    return {y, x, y + static_cast<int>(height + 2 * border), x + static_cast<int>(width + 2 * border)};
}

bool isKeyboardFree(Display* display) {
    Window focus = None;
    int revert = 0;
    XGetInputFocus(display, &focus, &revert);
    if (focus == None || focus == PointerRoot) return true;
    // Modern managers then keep the keyboard in a window of their own.
    return numbersAt(display, DefaultRootWindow(display), "_NET_ACTIVE_WINDOW", XA_WINDOW, 1) ==
           std::vector<long>{None};
}

ManagerQuestions::ManagerQuestions(Display* display)
    : display_(display), window_(XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0)) {}

int ManagerQuestions::ask() {
    // Runs from 1 to 30000 and starts again at 1, as X allows no width of 0. The window is created
    // 1 wide, so the first question is 2.
    last_ = last_ % mostQuestions + 1;
    XResizeWindow(display_, window_, unsigned(last_), 1);
    XFlush(display_);
    return last_;
}

bool ManagerQuestions::isAnswered(int question) {
    if (question == noQuestion) return true;
    Window root;
    int x, y;
    unsigned width = 0, height, border, depth;
    if (!XGetGeometry(display_, window_, &root, &x, &y, &width, &height, &border, &depth)) return true;
    // The distance around the circle of numbers must be under half of it. Width 5 answers question
    // 3 (distance 2) but not 7 (29998); after the restart, width 1 still answers 29999 (2).
    return (int(width) - question + mostQuestions) % mostQuestions < mostQuestions / 2;
}

bool ManagerQuestions::areEventsRead() {
    if (XEventsQueued(display_, QueuedAfterReading) == 0) return true;
    XEvent wake = {};
    wake.xclient.type = ClientMessage;
    wake.xclient.window = window_;
    wake.xclient.message_type = XA_STRING;
    wake.xclient.format = 32;
    // With an empty event mask the server sends the event to the client that created the window,
    // which is this connection.
    XSendEvent(display_, window_, False, NoEventMask, &wake);
    XFlush(display_);
    return false;
}
