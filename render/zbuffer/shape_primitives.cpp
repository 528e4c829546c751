// Everything that is neither a line nor a triangle: points, circles and rings (the markers), masks of faces, text
// bitmaps, images. Except for images, a primitive has one depth and one colour.
#include <algorithm>
#include <cmath>
#include <vector>

#include "include/render_shading.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/text/fonts.h"
#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/buffer_values.h"

namespace qv::zbuffer {
namespace {

// One colour at one depth, for pixels that are known to lie inside the buffer.
struct Ink {
    RenderBuffer& buffer;
    uint32_t depth, pixel;

    Ink(RenderBuffer& buffer, double z, RgbPointer color)
        : buffer(buffer),
          depth(truncateToLowBits(buffer.evenDepths(z))),
          pixel(packPixelRGB(color, buffer.pixelInfo)) {}

    void plot(int64_t x, int64_t y) const {
        const int64_t place = y * buffer.width + x;
        if (depth > buffer.depthBuffer[place]) return;
        buffer.depthBuffer[place] = depth;
        buffer.colorBuffer[place] = pixel;
    }

    // `count` pixels from (x, y) on, those for which isSet(i) holds. Both values are written back either way: without
    // a branch several pixels are done at once.
    template <class IsSet>
    void plotRow(int64_t x, int64_t y, int64_t count, IsSet isSet) const {
        uint32_t* __restrict depths = buffer.depthBuffer + y * buffer.width + x;
        uint32_t* __restrict pixels = buffer.colorBuffer + y * buffer.width + x;
        const uint32_t ownDepth = depth, ownPixel = pixel;
        for (int64_t i = 0; i < count; ++i) {
            const bool drawn = isSet(i) & (ownDepth <= depths[i]);
            depths[i] = drawn ? ownDepth : depths[i];
            pixels[i] = drawn ? ownPixel : pixels[i];
        }
    }
};

void drawPoint(RenderBuffer* buffer, const TriVertex* point, RgbPointer color) {
    if (!isFinite(*point)) return;
    const zkrect area = insideBuffer(*buffer, buffer->containerClip);
    if (point->x < area.left || point->x >= area.right || point->y < area.top || point->y >= area.bottom) return;
    Ink(*buffer, point->z, color).plot(static_cast<int64_t>(point->x), static_cast<int64_t>(point->y));
}

// ---- Circles and rings ----
// Both are walked by the rows (and columns) of the buffer that they cross, so that a huge one costs no more than
// its visible part. Distances from the centre are whole numbers in doubles: they may exceed any integer.

// Half the chord at a distance from the centre, rounded.
double halfChord(double radiusSquared, double distance) {
    const double rest = radiusSquared - distance * distance;
    return rest > 0 ? std::trunc(std::sqrt(rest) + 0.5) : 0;
}

constexpr double eighthOfCircle = 0.70710678118655;

// Calls visit(place) for the whole numbers within `reach` of the centre that lie in [0, size).
template <class Visit>
void visitPlaces(double centre, double reach, int32_t size, Visit visit) {
    const double first = std::max(centre - reach, 0.0);
    const double last = std::min(centre + reach, size - 1.0);
    for (double place = first; place <= last; ++place) visit(place);
}

// A shape's walk calls run(x, y, count) for its pixels around (cx, cy) within an area of the given size.
struct Circle {
    double radius = 0;
    bool operator==(const Circle&) const = default;

    template <class Run>
    void walk(double cx, double cy, int32_t width, int32_t height, Run run) const {
        const double reach = std::trunc(radius * eighthOfCircle) + 1;
        const auto plotInside = [&](double x, double y) {
            if (x >= 0 && x < width && y >= 0 && y < height) run(static_cast<int32_t>(x), static_cast<int32_t>(y), 1);
        };
        visitPlaces(cy, reach, height, [&](double y) {
            const double side = halfChord(radius * radius, y - cy);
            plotInside(cx - side, y);
            plotInside(cx + side, y);
        });
        visitPlaces(cx, reach, width, [&](double x) {
            const double side = halfChord(radius * radius, x - cx);
            plotInside(x, cy - side);
            plotInside(x, cy + side);
        });
    }
};

// How far a disc reaches to each side on the row at this distance from its centre; -1 when it misses the row. The
// disc is the union of the chords of its flanks and, mirrored at the diagonal, of its cap: `last` is where both meet.
double discReach(double radiusSquared, double last, double distance) {
    double reach = distance <= last ? halfChord(radiusSquared, distance) : -1;
    const double rest = radiusSquared - (distance - 0.5) * (distance - 0.5);
    if (rest >= 0) {
        // On the middle row that is the last chord, when it lies outside the circle and has no length.
        const double cap = distance == 0 ? last : std::min(std::trunc(std::sqrt(rest)), last);
        if (halfChord(radiusSquared, cap) == distance) reach = std::max(reach, cap);
    }
    return reach;
}

struct Ring {
    double radius = 0, inner = 0;
    bool operator==(const Ring&) const = default;

    template <class Run>
    void walk(double cx, double cy, int32_t width, int32_t height, Run run) const {
        const double holeSquared = inner < 0 ? 0 : std::min(inner, radius) * std::min(inner, radius);
        const double last = std::trunc(radius * eighthOfCircle) + 1;
        const auto plotBetween = [&](double from, double to, double y) {
            const double first = std::max(from, 0.0), end = std::min(to + 1, static_cast<double>(width));
            if (first < end)
                run(static_cast<int32_t>(first), static_cast<int32_t>(y), static_cast<int32_t>(end - first));
        };
        visitPlaces(cy, std::max(std::trunc(radius + 0.5), last), height, [&](double y) {
            const double distance = std::abs(y - cy);
            const double reach = discReach(radius * radius, last, distance);
            const double hole = halfChord(holeSquared, distance);
            if (reach < hole) return;
            if (hole < 1) return plotBetween(cx - reach, cx + reach, y);
            plotBetween(cx - reach, cx - hole, y);
            plotBetween(cx + hole, cx + reach, y);
        });
    }
};

// Caches the pixels of the last small shape, because all markers of an object have the same shape.
template <class Shape>
class Stamp {
public:
    // Returns false and draws nothing if the shape is large or near the border of the area.
    bool press(const Ink& ink, const Shape& shape, int32_t x, int32_t y, const zkrect& area) {
        const RenderBuffer& buffer = ink.buffer;
        if (shape.radius > largestRadius) return false;
        if (shape != shape_ || buffer.width != width_) cut(shape, buffer.width);
        if (x < area.left + reach_ || x >= area.right - reach_ || y < area.top + reach_ || y >= area.bottom - reach_)
            return false;
        uint32_t* const depths = buffer.depthBuffer + int64_t{y} * width_ + x;
        uint32_t* const pixels = buffer.colorBuffer + int64_t{y} * width_ + x;
        const uint32_t depth = ink.depth, pixel = ink.pixel;
        for (const int64_t offset : offsets_)
            if (depth <= depths[offset]) depths[offset] = depth, pixels[offset] = pixel;
        return true;
    }

private:
    static constexpr int largestRadius = 16;  // larger ones are faster row by row

    void cut(const Shape& shape, int32_t width) {
        const int reach = static_cast<int>(shape.radius) + 1, side = 2 * reach + 1;
        std::vector<int64_t> offsets;
        shape.walk(reach, reach, side, side, [&](int x, int y, int count) {
            for (int i = 0; i < count; ++i) offsets.push_back(int64_t{y - reach} * width + x + i - reach);
        });
        std::ranges::sort(offsets);
        offsets.erase(std::unique(offsets.begin(), offsets.end()), offsets.end());
        offsets_ = std::move(offsets);
        shape_ = shape, width_ = width, reach_ = reach;
    }

    Shape shape_;
    int32_t width_ = 0, reach_ = 0;
    std::vector<int64_t> offsets_;  // in the buffer, from the centre
};

template <class Shape>
void drawShape(RenderBuffer& buffer, const TriVertex& centre, const Shape& shape, RgbPointer color) {
    static Stamp<Shape>& stamp = *new Stamp<Shape>;  // never destroyed: figures may be drawn during exit
    const Ink ink(buffer, centre.z, color);
    const zkrect area = insideBuffer(buffer, buffer.containerClip);
    if (stamp.press(ink, shape, saturate<int32_t>(centre.x), saturate<int32_t>(centre.y), area)) return;
    shape.walk(std::trunc(centre.x), std::trunc(centre.y), buffer.width, buffer.height,
               [&](int32_t x, int32_t y, int32_t count) {
                   if (y < area.top || y >= area.bottom) return;
                   const int32_t first = std::max(x, area.left), end = std::min(x + count, area.right);
                   if (first < end) ink.plotRow(first, y, end - first, [](int64_t) { return true; });
               });
}

void drawCircle(RenderBuffer* buffer, const TriVertex* centre, double radius, RgbPointer color, LineWidth width) {
    if (!std::isfinite(radius) || !isFinite(*centre)) return;
    if (width > 1)
        buffer->fillRing(buffer, centre, radius + width * 0.5 - 1.0, radius - width * 0.5, color);
    else if (radius < 1.0)
        buffer->drawPoint(buffer, centre, color);
    else
        drawShape(*buffer, *centre, Circle{radius}, color);
}

void fillRing(RenderBuffer* buffer, const TriVertex* centre, double outer, double inner, RgbPointer color) {
    if (!std::isfinite(outer) || std::isnan(inner) || !isFinite(*centre)) return;
    if (outer < 1.0)
        buffer->drawPoint(buffer, centre, color);
    else
        drawShape(*buffer, *centre, Ring{outer, inner}, color);
}

// ---- Bytes, one a pixel, set where something is drawn ----

// Keeps the places of the set bytes of small masks, because many markers follow each other with the same ones.
class MaskStamps {
public:
    // Returns false and draws nothing if the mask is large or not entirely inside the area.
    bool press(const Ink& ink, int64_t left, int64_t top, int64_t columns, int64_t rows, const uint8_t* bytes,
               const zkrect& area) {
        const auto size = static_cast<size_t>(columns * rows);
        if (size > largest || left < area.left || top < area.top || left + columns > area.right ||
            top + rows > area.bottom)
            return false;
        auto found = std::ranges::find(kept_, bytes, &Kept::source);
        if (found == std::end(kept_)) found = &kept_[oldest_++ % std::size(kept_)];
        Kept& kept = *found;
        // Another mask may lie at the same address by now.
        if (kept.source != bytes || kept.width != ink.buffer.width || kept.columns != columns ||
            kept.bytes.size() != size || !std::equal(kept.bytes.begin(), kept.bytes.end(), bytes))
            kept = cut(ink.buffer.width, columns, bytes, size);
        uint32_t* const depths = ink.buffer.depthBuffer + top * kept.width + left;
        uint32_t* const pixels = ink.buffer.colorBuffer + top * kept.width + left;
        const uint32_t depth = ink.depth, pixel = ink.pixel;
        for (const int32_t offset : kept.offsets)
            if (depth <= depths[offset]) depths[offset] = depth, pixels[offset] = pixel;
        return true;
    }

private:
    static constexpr size_t largest = 24 * 24;  // larger ones are faster row by row
    struct Kept {
        const uint8_t* source = nullptr;
        int32_t width = 0;
        int64_t columns = 0;
        std::vector<uint8_t> bytes;
        std::vector<int32_t> offsets;  // in the buffer, from the mask's corner
    };
    static Kept cut(int32_t width, int64_t columns, const uint8_t* bytes, size_t size) {
        Kept made{bytes, width, columns, {bytes, bytes + size}, {}};
        for (size_t i = 0; i < size; ++i)
            if (bytes[i]) made.offsets.push_back(static_cast<int32_t>(i / columns * width + i % columns));
        return made;
    }
    Kept kept_[4];
    unsigned oldest_ = 0;
};

void plotBytes(const Ink& ink, int64_t left, int64_t top, int64_t columns, int64_t rows, const uint8_t* bytes) {
    const zkrect area = drawingArea(ink.buffer);
    static MaskStamps& stamps = *new MaskStamps;  // never destroyed: figures may be drawn during exit
    if (stamps.press(ink, left, top, columns, rows, bytes, area)) return;
    const int64_t firstColumn = std::max<int64_t>(area.left - left, 0);
    const int64_t count = std::min<int64_t>(area.right - left, columns) - firstColumn;
    const int64_t endRow = std::min<int64_t>(area.bottom - top, rows);
    if (count <= 0) return;
    for (int64_t row = std::max<int64_t>(area.top - top, 0); row < endRow; ++row) {
        const uint8_t* set = bytes + row * columns + firstColumn;
        ink.plotRow(left + firstColumn, top + row, count, [set](int64_t i) { return set[i] != 0; });
    }
}

void fillPolygonMask(RenderBuffer* buffer, const zkrect* bounds, double z, const uint8_t* mask, RgbPointer color) {
    if (!mask || !std::isfinite(z) || z < 0) return;
    Ink ink(*buffer, z, color);
    // Like any other face, it is pushed back behind the lines that lie on it. The depth is cut to a whole number last,
    // as that of a triangle, so that the later one is seen where both lie in one plane.
    const double depth = buffer->evenDepths(z) + buffer->getFaceOffsetBias(buffer) * depthPerBias;
    ink.depth = static_cast<uint32_t>(std::clamp<double>(depth, 0, farthestDepth));
    plotBytes(ink, bounds->left, bounds->top, int64_t{bounds->right} - bounds->left + 1,
              int64_t{bounds->bottom} - bounds->top + 1, mask);
}

void drawTextBitmap(RenderBuffer* buffer, const TriVertex* anchor, Bump_tag* bitmap, RgbPointer color) {
    if (!bitmap || !isFinite(*anchor)) return;
    int offsetX = 0, offsetY = 0, columns = 0, rows = 0;
    GetBumpOffsets(bitmap, &offsetX, &offsetY);
    GetBumpSize(bitmap, &columns, &rows);
    plotBytes(Ink(*buffer, anchor->z, color), saturate<int32_t>(anchor->x - offsetX),
              saturate<int32_t>(anchor->y - offsetY), columns, rows, GetBumpData(bitmap));
}

// ---- Images ----

// One direction of an image: pixels [first, end) show the cells from `from` to `to`.
struct Stretch {
    int32_t first, end;
    double from, to;

    // Keeps only the pixels inside [low, high) and the cells that belong to them.
    void cut(int32_t low, int32_t high, bool mirrored) {
        const double cellsPerPixel = (to - from) / (end - first);
        const int32_t before = std::max(low - first, 0), after = std::max(end - high, 0);
        from += cellsPerPixel * (mirrored ? after : before);
        to -= cellsPerPixel * (mirrored ? before : after);
        first += before;
        end -= after;
    }
};

template <bool trueColor>
void drawImage(RenderBuffer* buffer, const Spoint2* corners, int rows, int columns, const void* data, int type,
               const Real_rect* visible, int flipX, int flipY) {
    const Real_rect shown =
        visible ? *visible : Real_rect{0, 0, static_cast<double>(columns), static_cast<double>(rows)};
    Stretch x{corners[0].x, corners[2].x, shown.left, shown.right};
    Stretch y{corners[0].y, corners[2].y, shown.top, shown.bottom};
    if (x.first >= x.end || y.first >= y.end) return;
    const zkrect area = insideBuffer(*buffer, buffer->containerClip);
    if (x.first < area.left || x.end > area.right) x.cut(area.left, area.right, flipX != 0);
    if (y.first < area.top || y.end > area.bottom)
        y.cut(area.top, area.bottom, flipY == 0);  // rows count upwards unless flipped
    if (x.first >= x.end || y.first >= y.end) return;

    const Real_rect cells{x.from, y.from, x.to, y.to};
    uint32_t* corner = buffer->colorBuffer + static_cast<int64_t>(y.first) * buffer->width + x.first;
    ExtractSubMatrixAndInterpolateIntoPixmap(buffer->window, corner, sizeof(uint32_t), buffer->width, x.end - x.first,
                                             y.end - y.first, data, type, trueColor, 1, rows, columns, flipX, flipY,
                                             &cells, buffer->colorTable);
}

}  // namespace

void installShapeSlots(RenderBuffer& buffer) {
    buffer.drawPoint = drawPoint;
    buffer.drawPointInterp = [](RenderBuffer* b, const TriVertex* point, RgbPointer color) {
        b->drawPoint(b, point, color);
    };
    buffer.drawTextBitmap = drawTextBitmap;
    buffer.fillPolygonMask = fillPolygonMask;
    buffer.drawCircle = drawCircle;
    buffer.fillRing = fillRing;
    buffer.drawImageIndexed = drawImage<false>;
    buffer.drawImageTrueColor = drawImage<true>;
}

}  // namespace qv::zbuffer
