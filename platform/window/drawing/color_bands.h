// Pages take a polygon whose colour changes from corner to corner as polygons of one colour each. They need a fraction
// of the room that its pixels would take.
#pragma once

#include <cstdint>
#include <functional>
#include <span>

#include "platform/window/window_types.h"

// Calls draw(color, corners) for each colour of the table that shows, from the lowest row to the highest. Each polygon
// also covers the next one, so that nothing shines through between them. `rows` has the table row at each corner; it
// changes evenly along the sides and along each row of pixels, as on the screen.
using DrawBand = std::function<void(uint32_t color, std::span<const Spoint2> corners)>;
void drawColorBands(std::span<const Spoint2> polygon, const double* rows, std::span<const uint32_t> table,
                    const DrawBand& draw);
bool hasColorBands(std::span<const Spoint2> polygon, const double* rows);  // only convex polygons have
