#include "platform/window/drawing/page_picture.h"

#include <algorithm>
#include <cmath>

#include "platform/window/drawing/line_steps.h"
#include "platform/window/drawing/polygon_shading.h"
#include "platform/window/drawing/rectangles.h"

namespace {

constexpr double mostPixels = 1 << 26;   // 200 to the inch on the largest paper
constexpr uint32_t opaque = 0x80000000;  // marks a pixel that was painted
constexpr uint32_t lined = 0x01000000;   // and one with a line

}  // namespace

void PagePicture::open(const zkrect& area) {
    const double pixels = double(area.right - area.left) * (area.bottom - area.top);
    step_ = int(std::max({1.0, std::round(pixelsPerInch_ / sharpEnough), std::ceil(std::sqrt(pixels / mostPixels))}));
    isOpen_ = true;
    if (inSteps(area) == area_) return;
    area_ = inSteps(area);
    pixels_.assign(size_t(area_.right - area_.left) * size_t(area_.bottom - area_.top), 0);
}

void PagePicture::close() {
    extend(used_, lined_);
    for (int y = used_.top; y < used_.bottom; ++y)
        std::fill_n(&pixels_[placeOf(used_.left, y)], used_.right - used_.left, 0);
    used_ = lined_ = {};
    lines_.clear();
    isOpen_ = false;
}

// Of each square of the page's pixels, the one at the top left counts.
zkrect PagePicture::inSteps(const zkrect& r) const {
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
    pixel = (rgb & 0xffffff) | opaque | (pixel & lined);
}

// A line along an edge of what is added shows beside it, and is drawn again with its own edges.
template <class IsInside>
bool PagePicture::hidesLine(const zkrect& at, IsInside isInside) const {
    const zkrect part = intersection(visiblePart(at), lined_);
    const int reach = 2 * step_;
    for (int row = part.top; row < part.bottom; ++row)
        for (int column = part.left; column < part.right; ++column) {
            if (!(pixels_[placeOf(column, row)] & lined)) continue;
            const int x = column * step_, y = row * step_;
            if (isInside(x - reach, y) && isInside(x + reach, y) && isInside(x, y - reach) && isInside(x, y + reach))
                return true;
        }
    return false;
}

bool PagePicture::add(const PageFace& face) {
    std::vector<Spoint2> corners = face.corners();
    const Polygon2 polygon = {corners.data(), int(corners.size())};
    const zkrect at = pixelBox(polygon.points, polygon.count);
    if (hidesLine(at, [&](int x, int y) { return geoPtInPolygon({int16_t(x), int16_t(y)}, 0, &polygon); }))
        return false;
    const zkrect part = visiblePart(at);
    extend(used_, part);
    if (const auto& shading = face.shading())
        shadePolygon(polygon, shading->rows.data(), step_, part,
                     [&](int row, int from, int to, double value, double step) {
                         for (int x = from; x < to; ++x)
                             paint(x, row, rowColor(*shading->colors, value + (x - from) * step));
                     });
    else
        scanPolygon(polygon.points, polygon.count, step_, part.top, part.bottom,
                    [&](int row, const ScanEdge& left, const ScanEdge& right) {
                        for (int x = std::max(left.x, part.left); x < std::min(right.x, part.right); ++x)
                            paint(x, row, face.color());
                    });
    return true;
}

bool PagePicture::add(const zkrect& at, const uint32_t* pixels, const uint8_t* mask) {
    const auto place = [&](int x, int y) {
        return size_t(y - at.top) * size_t(at.right - at.left) + size_t(x - at.left);
    };
    const auto isInside = [&](int x, int y) {
        return x >= at.left && x < at.right && y >= at.top && y < at.bottom && mask[place(x, y)];
    };
    if (hidesLine(at, isInside)) return false;
    const zkrect part = visiblePart(at);
    extend(used_, part);
    for (int y = part.top; y < part.bottom; ++y)
        for (int x = part.left; x < part.right; ++x)
            if (const size_t i = place(x * step_, y * step_); mask[i]) paint(x, y, pixels[i]);
    return true;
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
    for (int i = 0; i + !line.closed < count; ++i)
        forPixelsBetween(line.points[i], line.points[i + 1 < count ? i + 1 : 0], lined_,
                         [&](int x, int y) { pixels_[placeOf(x, y)] |= lined; });
    lines_.push_back(std::move(line));
}
