// The dashes and gaps of each LineType: lengths in pixels of the screen, on and off in turn, beginning with on.
#pragma once

struct DashPattern {
    int count;
    int lengths[4];
    int phase;  // where a line starts within the pattern
    int period;
};
inline constexpr DashPattern dashPatterns[] = {
    {0, {}, 0, 0},         // solid
    {2, {10, 4}, 10, 14},  // starts with its gap
    {2, {1, 4}, 0, 5},
    {4, {10, 4, 1, 4}, 0, 19},
};
