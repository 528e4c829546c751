/*
 * Keeps a coarse picture of a part of the page, one value for each square of step_ by step_ page
 * pixels, with colour and marks in the same 32 bits. setArea() fixes the scale, open() provides
 * the pixels, and close() wipes what was touched. In between, addLine() marks where lines run,
 * announce() marks what is about to be added, hidesLine() tells whether that would cover a line,
 * and add() paints it.
 */
#include "platform/window/drawing/page_picture.h"

#include <algorithm>
#include <cmath>

#include "platform/window/drawing/line_steps.h"
#include "platform/window/drawing/polygon_shading.h"
#include "platform/window/drawing/rectangles.h"

namespace {

constexpr double sharpEnough = 300;     // pixels to the inch
constexpr double mostPixels = 1 << 25;  // 150 to the inch on the largest paper

// Marks of a pixel, beside its colour.
constexpr uint32_t opaque = 0x80000000, lined = 0x01000000, announced = 0x02000000;

}  // namespace

void PagePicture::setArea(const zkrect& area) {
    const double pixels = double(area.right - area.left) * (area.bottom - area.top);
    // The coarsest of three demands wins: 600 pixels to the inch ask for a step of 2, but 10000 by
    // 20000 pixels, about 6 times mostPixels, ask for 3.
    step_ = int(std::max({1.0, std::round(pixelsPerInch_ / sharpEnough), std::ceil(std::sqrt(pixels / mostPixels))}));
    if (inSteps(area) == area_) return;
    area_ = inSteps(area);
    pixels_.clear();
}

void PagePicture::open() {
    isOpen_ = true;
    // New values are 0, and close() leaves the old ones 0, so a picture starts without colours or
    // marks.
    pixels_.resize(size_t(area_.right - area_.left) * size_t(area_.bottom - area_.top));
}

void PagePicture::close() {
    // Marks may lie outside what was painted, so their areas are wiped too; otherwise they would
    // turn up in the next picture.
    extend(used_, lined_);
    extend(used_, announced_);
    for (int y = used_.top; y < used_.bottom; ++y)
        std::fill_n(&pixels_[placeOf(used_.left, y)], used_.right - used_.left, 0);
    used_ = lined_ = announced_ = {};
    lines_.clear();
    isOpen_ = false;
}

// Of each square of the page's pixels, the one at the top left counts.
zkrect PagePicture::inSteps(const zkrect& r) const {
    // With step_ 3, the page pixels from 4 up to 10 become 2 up to 4, which stand for the pixels 6
    // and 9. Rectangles that adjoin on the page still do so, without gap or overlap.
    const auto steps = [&](int end) { return int(ceilDivide(end, step_)); };
    return {steps(r.top), steps(r.left), steps(r.bottom), steps(r.right)};
}

std::optional<uint32_t> PagePicture::colorAt(int x, int y) const {
    const uint32_t pixel = pixels_[placeOf(x, y)];
    return pixel & opaque ? std::optional(pixel & 0xffffff) : std::nullopt;
}

bool PagePicture::isWhole() const {
    for (int y = used_.top; y < used_.bottom; ++y)
        for (int x = used_.left; x < used_.right; ++x)
            if (!colorAt(x, y)) return false;
    return true;
}

void PagePicture::paint(int x, int y, uint32_t rgb) {
    uint32_t& pixel = pixels_[placeOf(x, y)];
    // Keeps the mark of a line and drops that of an announcement.
    pixel = (rgb & 0xffffff) | opaque | (pixel & lined);
}

template <class Visit>
zkrect PagePicture::forPixelsOf(const PageFace& face, Visit visit) const {
    std::vector<Spoint2> corners = face.corners();
    const Polygon2 polygon = {corners.data(), int(corners.size())};
    const zkrect part = visiblePart(pixelBox(polygon.points, polygon.count));
    if (const auto& shading = face.shading())
        shadePolygon(polygon, shading->rows.data(), step_, part,
                     [&](int row, int from, int to, double value, double step) {
                         for (int x = from; x < to; ++x)
                             visit(x, row, rowColor(*shading->colors, value + (x - from) * step));
                     });
    else
        scanPolygon(polygon.points, polygon.count, step_, part.top, part.bottom,
                    [&](int row, const ScanEdge& left, const ScanEdge& right) {
                        for (int x = std::max(left.x, part.left); x < std::min(right.x, part.right); ++x)
                            visit(x, row, face.color());
                    });
    return part;
}

template <class Visit>
zkrect PagePicture::forPixelsOf(const PagePixels& pixels, Visit visit) const {
    const zkrect& at = pixels.at;
    const zkrect part = visiblePart(at);
    for (int y = part.top; y < part.bottom; ++y)
        for (int x = part.left; x < part.right; ++x) {
            // Back to page pixels: with step_ 2 and at.left 5, x = 3 reads column 6 - 5 = 1.
            const size_t row = size_t(y * step_ - at.top), column = size_t(x * step_ - at.left);
            const size_t i = row * size_t(at.right - at.left) + column;
            if (pixels.mask[i]) visit(x, y, pixels.colors[i]);
        }
    return part;
}

template <class Drawn>
void PagePicture::announce(const Drawn& drawn) {
    if (lines_.empty()) return;
    extend(announced_, forPixelsOf(drawn, [&](int x, int y, uint32_t) { pixels_[placeOf(x, y)] |= announced; }));
}

template <class Drawn>
void PagePicture::add(const Drawn& drawn) {
    extend(used_, forPixelsOf(drawn, [&](int x, int y, uint32_t rgb) { paint(x, y, rgb); }));
    // paint() has cleared the marks only where this was drawn, so what is added must cover what
    // was announced.
    announced_ = {};
}

// The bodies are in this source, so each type passed from another one needs its line here.
template void PagePicture::announce(const PageFace&);
template void PagePicture::announce(const PagePixels&);
template void PagePicture::add(const PageFace&);
template void PagePicture::add(const PagePixels&);

// A line along an edge of what is added shows beside it, and is drawn again with its own edges.
bool PagePicture::hidesLine() const {
    // A pixel of a line is hidden if all four pixels at this distance are announced or outside the
    // area. If the last column of a shape is 11, a line at x = 10 is not hidden, because x = 12 is
    // free.
    constexpr int reach = 2;
    const auto isHidden = [&](int x, int y) {
        const bool isInside = x >= area_.left && x < area_.right && y >= area_.top && y < area_.bottom;
        return !isInside || pixels_[placeOf(x, y)] & announced;
    };
    const zkrect part = intersection(announced_, lined_);
    for (int y = part.top; y < part.bottom; ++y)
        for (int x = part.left; x < part.right; ++x)
            if (pixels_[placeOf(x, y)] & lined && isHidden(x - reach, y) && isHidden(x + reach, y) &&
                isHidden(x, y - reach) && isHidden(x, y + reach))
                return true;
    return false;
}

template <class Visit>
void PagePicture::forPixelsBetween(Spoint2 a, Spoint2 b, zkrect& around, Visit visit) {
    const auto inSteps = [&](Spoint2 p) { return Spoint2{int16_t(p.x / step_), int16_t(p.y / step_)}; };
    const LineSteps steps(inSteps(a), inSteps(b));
    int first = 0, end = steps.length + 1;
    steps.clip(area_, first, end);
    for (int step = first; step < end; ++step) {
        const Spoint2 p = steps.pixel(step);
        visit(p.x, p.y);
        extend(around, {p.y, p.x, p.y + 1, p.x + 1});
    }
}

void PagePicture::addEdge(Spoint2 a, Spoint2 b, uint32_t rgb) {
    forPixelsBetween(a, b, used_, [&](int x, int y) { paint(x, y, rgb); });
}

void PagePicture::addLine(PageLine line) {
    const int count = int(line.points.size());
    // An open line of 4 points has 3 sections, a closed one 4. The width of the stroke plays no
    // part in the marks.
    for (int i = 0; i + !line.closed < count; ++i)
        forPixelsBetween(line.points[i], line.points[i + 1 < count ? i + 1 : 0], lined_,
                         [&](int x, int y) { pixels_[placeOf(x, y)] |= lined; });
    lines_.push_back(std::move(line));
}
