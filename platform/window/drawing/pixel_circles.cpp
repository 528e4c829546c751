// Circles on pixels, symmetric about the pixel in their middle.
#include <algorithm>
#include <cmath>

#include "platform/window/drawing/draw_target.h"
#include "platform/window/drawing/internals.h"

namespace {

// The number of pixels in a row, from its middle one outwards, whose centres lie inside a circle.
int pixelsWithin(double radius, int row) {
    return radius > std::abs(row) ? int(std::ceil(std::sqrt(radius * radius - double(row) * row))) : 0;
}

}  // namespace

// Both edges of a wide ring lie midway between pixels, where circles look roundest. A pen of even width has its extra
// pixel inside, as in the Z-buffer.
void PixelTarget::ring(Spoint2 centre, int radius, int width, const Paint& paint) {
    constexpr int largestTraced = 1 << 13;  // the outline of a larger circle is computed row by row
    if (width <= 1 && radius <= largestTraced) {
        const zkrect box = {centre.y - radius, centre.x - radius, centre.y + radius, centre.x + radius};
        const std::vector<Spoint2> outline = roundRectOutline(box, 2 * radius, 2 * radius);
        return polyline(outline.data(), int(outline.size()), true, {1, LINE_SOLID, JOIN_ROUND}, paint);
    }
    const double outer = radius + (width - 1) / 2 + 0.5, inner = outer - width;
    const int reach = int(outer), x = centre.x;
    const int end = std::min(centre.y + reach + 1, clipBox_.bottom);
    for (int y = std::max(centre.y - reach, clipBox_.top); y < end; ++y) {
        const int rim = pixelsWithin(outer, y - centre.y), hole = pixelsWithin(inner, y - centre.y);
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
