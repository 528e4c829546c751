// Dashes that go on where other lines have ended. A window begins the pattern anew with each line, so that many short
// ones would show nothing but its first gap.
#pragma once

#include <vector>

#include "platform/window/window_types.h"

struct Dash {
    Spoint2 from, to;
    double start, end;  // how far along the line, from 0 to 1
};
// The dashes of a line that begins `offset` pixels into the pattern, as far as they show. Each is to be drawn as a
// solid line.
std::vector<Dash> placedDashes(WinRec*, Spoint2 a, Spoint2 b, int lineType, int64_t offset);

// The offset at which a line has its dashes at fixed places of the window, whatever line was drawn there before. It
// must run from left to right, or downwards if it is steep.
inline int64_t windowOffset(Spoint2 a, Spoint2 b) { return b.y - a.y > b.x - a.x ? a.y : a.x; }
