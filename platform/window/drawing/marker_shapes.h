// The shapes of markers. To add one, add a row at the end, because the others keep their numbers: the Marker property,
// line specs, every renderer, pages and the lists of the documentation read this table.
#pragma once

#include <cstdint>

#include "platform/window/window_types.h"

struct MarkerShape {
    const char* name;  // a line spec may shorten it, down to its first character

    // One of these, around its centre: an outline with up to four corners, in halves of the marker's size and clockwise
    // from the top; a star with so many tips, whose inner corners lie at a part of their radius; a circle; a dot; or
    // lines through the centre.
    struct Corner {
        int8_t x, y;
    } corners[4] = {};
    int tips = 0;
    double notch = 0;
    bool isCircle = false, isDot = false;
    bool hasPlus = false, hasCross = false;  // two lines each, straight and diagonal; a * has both
};

inline constexpr MarkerShape markerShapes[] = {
    {.name = "+", .hasPlus = true},
    {.name = "o", .isCircle = true},
    {.name = "*", .hasPlus = true, .hasCross = true},
    {.name = ".", .isDot = true},
    {.name = "x", .hasCross = true},
    {.name = "square", .corners = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}},
    {.name = "diamond", .corners = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}}},
    {.name = "v", .corners = {{-1, -1}, {1, -1}, {0, 1}}},
    {.name = "^", .corners = {{0, -1}, {1, 1}, {-1, 1}}},
    {.name = ">", .corners = {{-1, -1}, {1, 0}, {-1, 1}}},
    {.name = "<", .corners = {{1, -1}, {1, 1}, {-1, 0}}},
    {.name = "pentagram", .tips = 5, .notch = 0.381966},  // the lines between tips go through the inner corners
    {.name = "hexagram", .tips = 6, .notch = 0.577350},
    {.name = "none"},
};
static_assert(markerShapes[MARKER_NONE].name[0] == 'n');
