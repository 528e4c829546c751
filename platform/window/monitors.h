// The monitors, as they are now. The screen keeps its first size, and all positions count from that.
#pragma once

#include <vector>

#include "platform/window/window_types.h"

std::vector<zkrect> monitorRects();  // at least one: without a display the whole screen; the main one is the first
zkrect monitorInFront();             // the one with most of the topmost figure; without a figure the main one
