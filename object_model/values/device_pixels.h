// The pixels of whatever a window draws to, as a unit for the conversions in units.h. On the screen they are the same
// as UNITS_PIXELS. On a page they are finer, while a user's pixels keep the size in inches that they have on the
// screen.
#pragma once

constexpr int UNITS_DEVICE_PIXELS = 100;  // never the value of a Units property

struct WinRec_tag;

// How many of the window's present pixels one of a user's pixels covers. Exactly 1 on the screen.
double devicePixelsPerPixel(WinRec_tag*);
