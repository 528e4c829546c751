// The window manager's part in a top-level window. For any connection, on the thread that uses it.
#pragma once

#include <X11/Xlib.h>

struct zkrect;

// The window manager's frame around the window, as the user sees it; without a manager there is none.
zkrect frameAround(Display*, Window topLevel, const zkrect& inner);
