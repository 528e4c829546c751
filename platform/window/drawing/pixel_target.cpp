// The pixel buffer: its size, clip and damage, and the primitives that copy or fill. Lines, circles
// and polygons are in files of their own, text is in text/pixel_text.cpp.
#include <algorithm>
#include <cstring>

#include "platform/window/drawing/draw_target.h"
#include "platform/window/drawing/pixel_canvas.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/drawing/row_length.h"

DrawTarget::~DrawTarget() = default;

// A size below 1 becomes 1, so there is at least one pixel. stride_ counts pixels, not bytes.
PixelTarget::PixelTarget(int width, int height, double pixelsPerInch)
    : width_(std::max(width, 1)),
      height_(std::max(height, 1)),
      stride_(rowLengthFor(width_)),
      pixelsPerInch_(pixelsPerInch),
      pixels_(size_t(stride_) * height_) {
    applyClip();
}

// Keeps the top left part of the picture and fills what is new with the background. An unchanged
// size leaves pixels, clip and damage as they are.
void PixelTarget::resize(int width, int height, uint32_t background) {
    width = std::max(width, 1);
    height = std::max(height, 1);
    if (width == width_ && height == height_) return;
    // In place: new memory for each step of a window that is dragged larger would cost more than the pixels.
    const int stride = rowLengthFor(width), kept = std::min(width, width_), rows = std::min(height, height_);
    const size_t size = size_t(stride) * height;
    // Not cut to the new size yet, because old rows may still lie beyond it.
    pixels_.resize(std::max(size, pixels_.size()));
    // row() must still find the old rows, so stride_ changes only after the last move. With an
    // equal stride the rows stay in place, but the pixels right of the kept ones are still filled.
    const auto moveRow = [&](int y) {
        uint32_t* to = &pixels_[size_t(y) * stride];
        if (stride != stride_) std::memmove(to, row(y), kept * sizeof *to);
        std::fill(to + kept, to + stride, background);
    };
    // From stride 4 to 6, row 1 goes to 6..11 and would overwrite old row 2 at 8..11, so the last
    // row moves first. With a shorter stride rows move towards the front, and the first one goes
    // first.
    if (stride > stride_)
        for (int y = rows - 1; y >= 0; --y) moveRow(y);
    else
        for (int y = 0; y < rows; ++y) moveRow(y);
    std::fill(pixels_.begin() + size_t(rows) * stride, pixels_.begin() + size, background);
    pixels_.resize(size);
    width_ = width;
    height_ = height;
    stride_ = stride;
    applyClip();
    damage_ = bounds();
}

// Null means no clip, whereas an empty region hides everything; clipped_ tells them apart. The
// region is kept uncut, so that resize() can fit it anew to a larger buffer.
void PixelTarget::setClip(const ClipRegion* region) {
    clipped_ = region != nullptr;
    region_ = region ? *region : ClipRegion();
    applyClip();
}

void PixelTarget::applyClip() {
    clip_.clear();
    if (!clipped_) clip_.push_back(bounds());
    for (const zkrect& r : region_.rectangles()) {
        const zkrect inside = intersection(r, bounds());
        if (hasArea(inside)) clip_.push_back(inside);
    }
    // Starts from a real rectangle: guiUnionRect takes plain minima, so an empty one at 0, 0 would
    // stretch the box to the origin.
    clipBox_ = clip_.empty() ? zkrect{} : clip_.front();
    for (const zkrect& r : clip_) guiUnionRect(&clipBox_, &r, &clipBox_);
}

void PixelTarget::addDamage(const zkrect& drawn) { extend(damage_, intersection(drawn, bounds())); }

zkrect findChanges(const PixelTarget& buffer, const zkrect& wanted, const uint32_t* copy, int stride) {
    const zkrect part = intersection(wanted, buffer.bounds());
    zkrect changed{};
    if (!hasArea(part)) return changed;
    for (int y = part.top; y < part.bottom; ++y) {
        const uint32_t *from = buffer.row(y), *to = copy + size_t(y) * stride;
        int left = part.left, right = part.right;
        // Equal rows end here, so both searches below are sure to meet a differing pixel and need
        // no bounds. Changes in pixels 2 and 3 give left 2 and right 4.
        if (std::memcmp(from + left, to + left, (right - left) * sizeof *from) == 0) continue;
        while (from[left] == to[left]) ++left;
        while (from[right - 1] == to[right - 1]) --right;
        extend(changed, {y, left, y + 1, right});
    }
    return changed;
}

// `copy` has rows of exactly the buffer's width, without the padding of stride_. If nothing
// changed, the empty rectangle has no rows and nothing is copied.
zkrect copyChanges(const PixelTarget& buffer, const zkrect& wanted, uint32_t* copy) {
    const zkrect changed = findChanges(buffer, wanted, copy, buffer.width());
    for (int y = changed.top; y < changed.bottom; ++y)
        std::copy(buffer.row(y) + changed.left, buffer.row(y) + changed.right,
                  copy + size_t(y) * buffer.width() + changed.left);
    return changed;
}

// Calls draw(canvas) for each clip rectangle that meets the box. They are disjoint, so no pixel is touched
// twice.
template <class Draw>
void PixelTarget::forClip(const zkrect& box, Draw draw) {
    const zkrect visible = intersection(box, clipBox_);
    if (!hasArea(visible)) return;
    // The whole visible box counts as damage, including gaps between the clip rectangles.
    addDamage(visible);
    for (const zkrect& r : clip_) {
        const zkrect part = intersection(r, visible);
        if (hasArea(part)) draw(Canvas{pixels_.data(), stride_, part});
    }
}

void PixelTarget::fillRect(const zkrect& rectangle, const Paint& paint) {
    forClip(rectangle, [&](const Canvas& canvas) {
        withOperation(paint, [&](auto operation) {
            const zkrect& r = canvas.clip;
            for (int y = r.top; y < r.bottom; ++y) drawSpan(canvas.at(r.left, y), r.right - r.left, operation);
        });
    });
}

void PixelTarget::fillPolygon(const Spoint2* points, int n, const Paint& paint) {
    if (n < 3) return;
    forClip(pixelBox(points, n), [&](const Canvas& canvas) { fillPolygonPixels(canvas, points, n, paint); });
}

void PixelTarget::polyline(const Spoint2* points, int n, bool closed, const Stroke& stroke, const Paint& paint) {
    if (n < 1 || stroke.type < LINE_SOLID || stroke.type > LINE_DASHDOT) return;
    zkrect box = pixelBox(points, n);
    // A closing side would only run back over the same pixels.
    if (n == 2 || (box.right - box.left == 1 && box.bottom - box.top == 1)) closed = false;
    if (stroke.width < 2 && n == 2 && stroke.type == LINE_SOLID)
        return forClip(box, [&](const Canvas& canvas) { drawSegmentPixels(canvas, points[0], points[1], paint); });

    // The full width on each side, though a straight line needs only half. The cap comes before
    // the conversion, as an int cannot hold every double.
    const int margin = stroke.width < 2 ? 0 : int(std::min(stroke.width, 32767.0));
    box = {box.top - margin, box.left - margin, box.bottom + margin, box.right + margin};
    forClip(box, [&](const Canvas& canvas) { drawPolylinePixels(canvas, points, n, closed, stroke, paint); });
}

// Calls pixel(pixel in the buffer, index in the source) for every visible pixel of a source as large as the rectangle.
template <class Pixel>
void PixelTarget::forSource(const zkrect& at, Pixel pixel) {
    const int64_t width = int64_t(at.right) - at.left;
    forClip(at, [&](const Canvas& canvas) {
        const zkrect& r = canvas.clip;
        for (int y = r.top; y < r.bottom; ++y) {
            uint32_t* line = canvas.at(0, y);
            // Set so that adding x gives the index: for a rectangle at left 10, top 5 and 4 wide,
            // row 6 has 4 - 10 = -6, and x 10 gives 4, the start of the second source row.
            const int64_t source = (int64_t(y) - at.top) * width - at.left;
            for (int x = r.left; x < r.right; ++x) pixel(line[x], source + x);
        }
    });
}

void PixelTarget::image(const zkrect& at, const uint32_t* pixels, const uint8_t* mask) {
    if (!mask)
        return forClip(at, [&](const Canvas& canvas) {
            const zkrect& r = canvas.clip;
            const int width = r.right - r.left;
            const uint32_t* source =
                pixels + (int64_t(r.top) - at.top) * (int64_t(at.right) - at.left) + r.left - at.left;
            for (int y = r.top; y < r.bottom; ++y, source += at.right - at.left) {
                std::copy_n(source, width, canvas.at(r.left, y));
                drawSpan(canvas.at(r.left, y), width, [](uint32_t& pixel) { pixel &= 0xffffff; });
            }
        });
    forSource(at, [=](uint32_t& pixel, int64_t i) {
        if (mask[i]) pixel = pixels[i] & 0xffffff;
    });
}

void PixelTarget::xorImage(const zkrect& at, const uint32_t* pixels, const uint8_t* mask, uint32_t behind) {
    // Where the buffer shows `behind`, the result is the source colour, and a second call restores
    // what was there. Source pixels equal to `behind` change nothing.
    forSource(at, [=](uint32_t& pixel, int64_t i) {
        if (!mask || mask[i]) pixel ^= (pixels[i] ^ behind) & 0xffffff;
    });
}

void PixelTarget::coverage(const zkrect& at, const uint8_t* coverage, const Paint& paint) {
    const uint32_t rgb = paint.rgb & 0xffffff;
    if (paint.mode == DRAW_XOR)
        return forSource(at, [=, toggle = (paint.rgb ^ paint.behind) & 0xffffff](uint32_t& pixel, int64_t i) {
            // Toggling cannot be done in part, so a pixel counts when it is at least half covered.
            if (coverage[i] >= 128) pixel ^= toggle;
        });
    if (paint.mode == DRAW_BACKGROUND)
        return forSource(at, [=, behind = paint.behind & 0xffffff](uint32_t& pixel, int64_t i) {
            if (coverage[i]) pixel = behind;
        });
    forSource(at, [=](uint32_t& pixel, int64_t i) {
        const uint32_t part = coverage[i];
        if (part == 0) return;
        if (part == 255) {
            pixel = rgb;
            return;
        }
        const auto blend = [&](int shift) {
            const uint32_t from = pixel >> shift & 255, to = rgb >> shift & 255;
            // Adding 127 rounds to the nearest: from 200 to 100 at part 64 gives 44727 / 255 =
            // 175.
            return (from * (255 - part) + to * part + 127) / 255 << shift;
        };
        pixel = blend(16) | blend(8) | blend(0);
    });
}
