/*
 * Computes the corner points of a panel's border and paints the bands between them, into a window
 * or into a Z-buffer. PanelBorder keeps three nested rings of points, recomputed whenever the
 * rectangle or the width is set, and drawBorders chooses the colors and bands for a border type.
 * The subclasses turn a band into one polygon or into triangles, using the same point numbers. The
 * order in which calcInternalPoints adds the points and the index lists of the subclasses
 * therefore have to change together.
 */
#include "peers/native/containers/panel_border.h"

#include <algorithm>

#include "platform/core/core.h"
#include "platform/core/saturate.h"
#include "platform/window/drawing/drawing.h"

namespace {

void shrinkSpan(int& low, int& high, int64_t fromLow, int64_t fromHigh) {
    // Computed in 64 bits, so that large insets do not overflow an int.
    const int64_t newLow = low + fromLow, newHigh = high - fromHigh;
    // Remembers the original ends, because low is overwritten below. Taking the larger end as last
    // keeps the range valid for std::clamp even if high lies below low.
    const auto inside = [first = low, last = std::max(low, high)](int64_t at) {
        return static_cast<int>(std::clamp<int64_t>(at, first, last));
    };
    // Edges that would cross meet halfway: 0 to 10 with insets 8 and 6 gives 8 and 4, so both
    // become 6. Insets 2 and 3 simply give 2 and 7.
    low = inside(newLow <= newHigh ? newLow : (newLow + newHigh) / 2);
    high = std::max(low, inside(newHigh));
}

}  // namespace

// Top and bottom are separate because a title may take more room on one of them than the border
// does.
zkrect qv::shrunk(const zkrect& rect, int64_t top, int64_t bottom, int64_t sides) {
    zkrect inner = rect;
    shrinkSpan(inner.top, inner.bottom, top, bottom);
    shrinkSpan(inner.left, inner.right, sides, sides);
    return inner;
}

namespace uipanel {

PanelBorder::PanelBorder() = default;
PanelBorder::PanelBorder(const zkrect& rect) : rect(rect) { calcInternalPoints(); }
PanelBorder::PanelBorder(const PanelBorder& other) : rect(other.rect), width(other.width) { calcInternalPoints(); }
PanelBorder::~PanelBorder() = default;

const zkrect* PanelBorder::getRect() const { return &rect; }
void PanelBorder::setRect(const zkrect& newRect) {
    rect = newRect;
    calcInternalPoints();
}
int PanelBorder::getWidth() const { return width; }
void PanelBorder::setWidth(int newWidth) {
    width = newWidth;
    calcInternalPoints();
}
Color_tag* PanelBorder::getBackgroundColor() const { return backgroundColor; }
// The border keeps the bare pointer and does not own the color, which has to live until the
// drawing is done.
void PanelBorder::setBackgroundColor(Color_tag* color) { backgroundColor = color; }
Color_tag* PanelBorder::getHighlightColor() const { return highlightColor; }
void PanelBorder::setHighlightColor(Color_tag* color) { highlightColor = color; }
Color_tag* PanelBorder::getShadowColor() const { return shadowColor; }
void PanelBorder::setShadowColor(Color_tag* color) { shadowColor = color; }

// Adds four points for each ring, from the outside in: bottom left, top left, top right, bottom
// right. A rectangle from (0, 0) to (100, 50) with width 2 has (0, 50) as point 0, (2, 48) as
// point 4 and (4, 46) as point 8.
void PanelBorder::calcInternalPoints() {
    auto point = points.begin();
    // The points have 16-bit coordinates, so a larger value stops at the limit instead of wrapping
    // round.
    const auto add = [&point](int x, int y) { *point++ = {qv::saturate<int16_t>(x), qv::saturate<int16_t>(y)}; };
    for (const int64_t inset : {int64_t{0}, int64_t{width}, int64_t{2} * width}) {
        const zkrect ring = qv::shrunk(rect, inset, inset, inset);
        add(ring.left, ring.bottom);
        add(ring.left, ring.top);
        add(ring.right, ring.top);
        add(ring.right, ring.bottom);
    }
}

void PanelBorder::drawBorders(BorderType type) {
    using Band = void (PanelBorder::*)();
    const auto draw = [this](Color_tag* color, std::initializer_list<Band> bands) {
        setColor(color);
        for (const Band band : bands) (this->*band)();
    };
    constexpr Band outerTopLeft = &PanelBorder::drawOuterTopLeft, outerBottomRight = &PanelBorder::drawOuterBottomRight,
                   innerTopLeft = &PanelBorder::drawInnerTopLeft, innerBottomRight = &PanelBorder::drawInnerBottomRight;

    // Comes first, because the fill covers the whole rectangle and the bands are painted over it.
    // Without a background color the inside is left as it is.
    if (backgroundColor) draw(backgroundColor, {&PanelBorder::fillBackground});
    switch (type) {
        case BorderType::none:
            break;
        case BorderType::etchedIn:
            // The etched types use both rings of bands and so take twice the width. The beveled
            // types and the line use only the outer ring.
            draw(shadowColor, {outerTopLeft, innerBottomRight});
            draw(highlightColor, {innerTopLeft, outerBottomRight});
            break;
        case BorderType::etchedOut:
            draw(highlightColor, {outerTopLeft, innerBottomRight});
            draw(shadowColor, {innerTopLeft, outerBottomRight});
            break;
        case BorderType::beveledIn:
            draw(shadowColor, {outerTopLeft});
            draw(highlightColor, {outerBottomRight});
            break;
        case BorderType::beveledOut:
            draw(shadowColor, {outerBottomRight});
            draw(highlightColor, {outerTopLeft});
            break;
        case BorderType::line:
            draw(highlightColor, {outerTopLeft, outerBottomRight});
            break;
    }
}

void PanelBorder::printPoints() const {
    for (size_t i = 0; i < points.size(); ++i)
        utPrintf("Pt: %d (%d %d)\n", static_cast<int>(i), points[i].x, points[i].y);
}

void PaintersPanelBorder::fillBackground() { wm_PaintRect(window_, &rect); }
void PaintersPanelBorder::setColor(Color_tag* color) { wm_SetFGColorPtr(window_, color); }

// The corners run along the outer edge of an L-shaped band and back along its inner edge, which
// closes the outline.
void PaintersPanelBorder::paint(const std::array<size_t, 6>& corners) {
    std::array<Spoint2, 6> outline;
    std::ranges::transform(corners, outline.begin(), [this](size_t i) { return points[i]; });
    const Polygon2 polygon = {outline.data(), static_cast<int>(outline.size())};
    wm_PaintPoly(window_, &polygon);
}

void ZBufferPanelBorder::draw(std::initializer_list<std::array<size_t, 3>> triangles) {
    const auto vertex = [this](size_t i) {
        return TriVertex{double(points[i].x), double(points[i].y), qv::farthestDepth};
    };
    // Each band comes as four triangles, two for each arm of the L. The color has been set by
    // then, since drawBorders calls setColor before the bands.
    for (const auto& corners : triangles) {
        const TriVertex a = vertex(corners[0]), b = vertex(corners[1]), c = vertex(corners[2]);
        buffer_->drawTriangleFlat(buffer_, &a, &b, &c, &color_->red);
    }
}

}  // namespace uipanel
