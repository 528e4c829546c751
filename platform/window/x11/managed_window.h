// What the X server knows of a top-level window, and how far the window manager has come with what it was asked. For
// any connection, on the thread that uses it.
#pragma once

#include <string>

#include <X11/Xlib.h>

struct zkrect;

// As the window manager calls itself; empty without one, and for old ones.
std::string managerName(Display*);

// The window manager's frame around the window, as the user sees it; without a manager there is none.
zkrect frameAround(Display*, Window topLevel, const zkrect& inner);

// Whether no window of any program receives the keys.
bool isKeyboardFree(Display*);

// Questions to the window manager. It handles requests in order, so once it has answered, it has also handled all that
// this connection had requested before. A question is the resizing of a window that is never shown: every manager has
// to do that for any program, and without one the server does it.
class ManagerQuestions {
public:
    static constexpr int noQuestion = 0;  // nobody has to answer it

    explicit ManagerQuestions(Display*);
    int ask();  // returns the number of the question
    bool isAnswered(int question);

    // False while events wait in the connection's queue. Its reader may be asleep, as it does not notice what a reply
    // has brought along, so this wakes it.
    bool areEventsRead();

private:
    Display* display_;
    Window window_;
    int last_ = 1;
};
