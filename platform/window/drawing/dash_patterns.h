// How lines look. The dashes and gaps of each LineType are lengths in pixels of the screen, on and off in turn,
// beginning with on.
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

// How far a mitred corner may reach, in widths of the line. Corners much sharper than a right angle have no mitre:
// their spikes would reach beyond what is repainted when the line changes.
inline constexpr double longestMitre = 1.7321;
