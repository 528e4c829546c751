// Circles on pixels, symmetric about the pixel in their middle.
#include <algorithm>
#include <cmath>

#include "platform/window/drawing/draw_target.h"

namespace {

// The number of pixels in a row, from its middle one outwards, whose centres lie inside a circle.
int pixelsWithin(double radius, int row) {
    return radius > std::abs(row) ? int(std::ceil(std::sqrt(radius * radius - double(row) * row))) : 0;
}

// The farthest pixel of a thin circle in a row. Of the pixels beside the true circle it takes the nearer one, across
// the flatter direction; other roundings make a diamond of the most common marker, nine pixels wide.
int reachOfThin(double radius, int row) {
    const double distance = std::abs(row), flank = std::floor(std::sqrt(radius * radius - distance * distance) + 0.5);
    if (flank >= distance) return int(flank);
    return int(std::sqrt(radius * radius - (distance - 0.5) * (distance - 0.5)));
}

}  // namespace

// Both edges of a wide ring lie midway between pixels, where circles look roundest. A pen of even width has its extra
// pixel inside, as in the Z-buffer.
void PixelTarget::ring(Spoint2 centre, int radius, int width, const Paint& paint) {
    const double outer = radius + (width - 1) / 2 + 0.5, inner = outer - width;
    const int reach = int(outer), x = centre.x;
    const int end = std::min(centre.y + reach + 1, clipBox_.bottom);
    for (int y = std::max(centre.y - reach, clipBox_.top); y < end; ++y) {
        const int row = std::abs(y - centre.y);
        int rim = pixelsWithin(outer, row), hole = pixelsWithin(inner, row);
        if (width <= 1) {
            rim = reachOfThin(radius, row) + 1;
            hole = row < radius ? std::min(rim - 1, reachOfThin(radius, row + 1) + 1) : 0;
            // A pixel between two others that touch makes the circle of nine pixels round, but gives larger ones ears.
            if (radius > 4 && rim - 1 == row && hole < row) --rim;
        }
        fillRect({y, x - rim + 1, y + 1, x - std::max(hole, 1) + 1}, paint);
        fillRect({y, x + hole, y + 1, x + rim}, paint);
    }
}

void PixelTarget::disc(Spoint2 centre, double radius, const Paint& paint) {
    const int reach = int(radius), end = std::min(centre.y + reach + 1, clipBox_.bottom);
    for (int y = std::max(centre.y - reach, clipBox_.top); y < end; ++y) {
        const double row = y - centre.y;
        const int half = int(std::sqrt(radius * radius - row * row));
        fillRect({y, centre.x - half, y + 1, centre.x + half + 1}, paint);
    }
}
