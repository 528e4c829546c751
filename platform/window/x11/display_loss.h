// The loss of the display, which the program survives: its figures go on in memory. The X library has one handler for
// all connections of the process, and Java's toolkit and the program have some of their own, so ours passes on what
// happens on the program's. What the rest of the library needs to know is in display_link.h.
#pragma once

#include <functional>

#include <X11/Xlib.h>

// Call it before the first connection is opened. The handler gets the errors of ours.
void surviveLosses(XErrorHandler);
void surviveLossOf(Display*);

// Runs a step of opening a display. Returns false if the connection broke: the X library would end the process before
// surviveLossOf, and Motif starts only with the server's answers. The step is left where it is, so it must not need
// destructors.
bool completes(const std::function<void()>& step);
