// Projects rectangles, draws them into the figure's window or the depth buffer, and tests them for hits.
#include <cmath>
#include <numbers>

#include "include/axes.h"
#include "include/internal/figure_services.h"
#include "object_model/redraw.h"
#include "platform/window/drawing/far_points.h"
#include "plot_objects/common/flat_shapes.h"
#include "plot_objects/common/pixel_points.h"
#include "plot_objects/common/polygon_mask.h"
#include "plot_objects/common/render_buffer_state.h"
#include "plot_objects/rectangle/rectangle_object.h"

namespace qv::rectangle {
namespace {

using plot::PixelCorners;
using plot::PixelRing;

// Counts twice: boundsOf adds it while a selected object shows its highlight, and isInsideHollow
// takes it off again, selected or not.
constexpr double selectionMargin = 6;  // pixels

// The transformed data are the four corners.
std::optional<PixelRing> ringIn(const TransformedData* data) {
    const plot::PixelPoints points = plot::pixelPoints(data, 4);
    // Without four stored corners there is no ring, and outlineOf, paint and drawIntoBuffer then
    // draw nothing.
    if (points.empty()) return std::nullopt;
    return PixelRing{points[0], points[1], points[2], points[3]};
}

// False in a qvtransform that turns or shears it.
bool isUpright(const PixelRing& ring) {
    // Rounding can shift corners by a tiny amount, so an exact comparison could take an upright
    // rectangle for a turned one.
    constexpr double straight = 1.0 / 1024;  // pixels
    const auto isSame = [](double a, double b) { return std::abs(a - b) < straight; };
    // Corners 0 and 1 end one vertical side, 2 and 3 the other, so 0 and 2 lie opposite each
    // other. Much of the code below relies on this order.
    return isSame(ring[0].x, ring[1].x) && isSame(ring[2].x, ring[3].x) && isSame(ring[0].y, ring[3].y) &&
           isSame(ring[1].y, ring[2].y);
}

double lineWidthInPixels(GObject_tag* object) {
    return rectangleDataOf(object)->lineWidth * wm_PixelsPerPoint(gf_window(get_parent_figure(object)));
}
// Must hold before drawRing is called, which reads the edge colour without testing it for null.
bool hasOutline(const RectangleData& rectangle) { return rectangle.edgeColor && rectangle.lineStyle != LINE_NONE; }

// Saturates first, because a projected length may not fit an int, then clamps so that small sums
// with the result stay in range.
int pixelsIn(double length) { return std::clamp(saturate<int>(length), -farthestPixel, farthestPixel); }
// A negative amount shrinks the rectangle, and may turn a small one inside out.
zkrect grown(const zkrect& r, int by) { return {r.top - by, r.left - by, r.bottom + by, r.right + by}; }

// ---- The shape ----

struct Shape {
    enum { plain, oval, rounded } kind = plain;
    // Distances from a corner to where its curve ends; an oval has half the width and half the
    // height. Paint passes 2 * radius + 1 as the diameter.
    int xRadius = 0, yRadius = 0;  // of the corners, in pixels
};

// Curvature is the part of a side that is curved. On 100 by 60 pixels the pair 1, 1 gives an oval
// with radii 50 and 30, while the single value 0.5 gives min(60 / 2.5, max(25, 15)) = 24 for both
// radii.
Shape shapeOf(const RectangleData& rectangle, const PixelCorners& corners) {
    constexpr double nearlyStraight = 0.001, nearlyRound = 0.999;
    const NReals* curvature = rectangle.curvature.get();
    if (!curvature || curvature->count < 1) return {};
    const bool hasBoth = curvature->count > 1;
    // The bool serves as index: 0 reads the single value again, 1 reads the second one.
    const double across = curvature->data[0], down = curvature->data[hasBoth];
    if (across < nearlyStraight && down < nearlyStraight) return {};

    const int width = saturate<int>(corners.right() - corners.left());
    const int height = saturate<int>(corners.bottom() - corners.top());
    // Only a pair of values can make an oval. A single 1 goes on to circular corners, so that a
    // long rectangle gets half circles at its ends.
    if (hasBoth && across > nearlyRound && down > nearlyRound) return {Shape::oval, width / 2, height / 2};
    // Halved because two corners share each side.
    const int xRadius = pixelsIn(width * across * 0.5), yRadius = pixelsIn(height * down * 0.5);
    if (hasBoth) return {Shape::rounded, xRadius, yRadius};
    // One value makes circular corners, which the shorter side limits.
    const int radius = std::min(pixelsIn(std::min(width, height) / (3.0 - across)), std::max(xRadius, yRadius));
    return {Shape::rounded, radius, radius};
}

// Four quarters of an ellipse, from the left end of the top side counterclockwise.
std::vector<Real_point3> curvedRingOf(const PixelCorners& c, const Shape& shape) {
    const int radius = std::max(shape.xRadius, shape.yRadius);
    const int mostPointsInQuarter =
        std::max(500, saturate<int>(1.2 * std::sqrt(radius)));  // a quarter pixel off at most
    // Radius 30 takes 30 points in a quarter, 2000 takes 500 and 1000000 takes 1200. The lower
    // limit of 2 keeps n - 1 from being zero in the step below, even for radius 0.
    const int n = std::clamp(radius, 2, mostPointsInQuarter);
    const double step = (std::numbers::pi / 2) / (n - 1), z = c.first.z;
    // These four are the centre lines of the corner ellipses, not the sides of the rectangle.
    const double left = c.left() + shape.xRadius, right = c.right() - shape.xRadius;
    const double top = c.top() + shape.yRadius, bottom = c.bottom() - shape.yRadius;
    std::vector<Real_point3> ring(4 * n);
    // Each pass sets one point in every quarter. The first and third quarters are filled
    // backwards, so that the ring runs on without a jump; the straight sides are the gaps between
    // the end of one quarter and the start of the next.
    for (int k = 0; k < n; ++k) {
        const double dx = shape.xRadius * std::cos(k * step), dy = shape.yRadius * std::sin(k * step);
        ring[n - 1 - k] = {left - dx, top - dy, z};
        ring[n + k] = {left - dx, bottom + dy, z};
        ring[3 * n - 1 - k] = {right + dx, bottom + dy, z};
        ring[3 * n + k] = {right + dx, top - dy, z};
    }
    return ring;
}

// The outline of the shape in a rectangle that may be turned.
std::vector<Real_point3> shapeOutline(const RectangleData& rectangle, const PixelRing& ring) {
    // A plain shape comes back as exactly its four corners, a curved one as at least eight points.
    // drawIntoBuffer tells them apart by that count.
    if (isUpright(ring)) {
        const PixelCorners corners = {ring[0], ring[2]};
        const Shape shape = shapeOf(rectangle, corners);
        if (shape.kind == Shape::plain) return {ring.begin(), ring.end()};
        return curvedRingOf(corners, shape);
    }
    const auto length = [](const Real_point3& a, const Real_point3& b) { return std::hypot(b.x - a.x, b.y - a.y); };
    // For a turned rectangle the curve is first built in an upright one with the same side
    // lengths, then carried over to the real corners.
    const double width = length(ring[0], ring[3]), height = length(ring[0], ring[1]);
    const PixelCorners straight = {{0, 0, ring[0].z}, {width, height, ring[2].z}};
    const Shape shape = shapeOf(rectangle, straight);
    // The sides are divisors below, so a rectangle without width or height keeps its four corners.
    // Written this way, the test also catches NaN.
    if (shape.kind == Shape::plain || !(width > 0 && height > 0)) return {ring.begin(), ring.end()};
    std::vector<Real_point3> outline = curvedRingOf(straight, shape);
    for (Real_point3& p : outline) {
        // Both fractions are needed before p.x and p.y are cleared for the sums.
        const double u = p.x / width, v = p.y / height;
        // Weights of the corners in ring order: u = 0, v = 1 gives corner 1 alone, and u = 0.5, v
        // = 0 the middle between corners 0 and 3. They add up to 1.
        const double part[] = {(1 - u) * (1 - v), (1 - u) * v, u * v, u * (1 - v)};
        p.x = p.y = 0;
        for (int k = 0; k < 4; ++k) p.x += part[k] * ring[k].x, p.y += part[k] * ring[k].y;
    }
    return outline;
}

zkrect boundsOf(GObject_tag* object, const PixelRing& ring) {
    double margin = object->selected && object->selectionHighlight ? selectionMargin : 0;
    if (rectangleDataOf(object)->lineWidth > 1) margin += lineWidthInPixels(object) * 0.5 + 1;
    const auto [left, right] = std::ranges::minmax({ring[0].x, ring[1].x, ring[2].x, ring[3].x});
    const auto [top, bottom] = std::ranges::minmax({ring[0].y, ring[1].y, ring[2].y, ring[3].y});
    // In the order left, top, right, bottom, unlike the fields of zkrect.
    const double sides[4] = {left - margin, top - margin, right + margin + 1, bottom + margin + 1};
    zkrect bounds;
    RealRect_to_Rect(&bounds, sides);
    return bounds;
}

// ---- In the depth buffer ----

void fillPlain(RenderBuffer* buffer, plot::PixelPoints ring, const double* rgb) {
    // Both triangles share the diagonal from corner 0 to corner 2, and each takes one of the other
    // corners.
    const TriVertex first = plot::vertexAt(ring[0]), last = plot::vertexAt(ring[2]);
    for (const Real_point3& corner : {ring[1], ring[3]}) {
        const TriVertex third = plot::vertexAt(corner);
        buffer->drawTriangleFlat(buffer, &first, &last, &third, rgb);
    }
}

// One depth serves the whole shape, as curvedRingOf gives all its points the same z. The
// parameters match fillPlain, so that drawIntoBuffer can choose between the two.
void fillCurved(RenderBuffer* buffer, plot::PixelPoints ring, const double* rgb) {
    plot::fillPolygonAsMask(buffer, ring, ring[0].z, rgb);
}

void drawRing(RenderBuffer* buffer, plot::PixelPoints ring, const RectangleData& rectangle, LineWidth width) {
    const double* rgb = &rectangle.edgeColor->red;
    // Reset once for the ring and not for each side; otherwise the many short sides of a curve
    // would each begin the dash pattern anew.
    buffer->resetLineStyle(buffer);
    for (size_t k = 0; k < ring.size(); ++k) {
        const TriVertex from = plot::insideRim(buffer, plot::vertexAt(ring[k]));
        // The remainder leads the last side back to the first point.
        const TriVertex to = plot::insideRim(buffer, plot::vertexAt(ring[(k + 1) % ring.size()]));
        if (rectangle.lineStyle == LINE_SOLID)
            buffer->drawLineFlat(buffer, &from, &to, rgb, width);
        else
            buffer->drawLineStyled(buffer, &from, &to, &lineStylePatterns[rectangle.lineStyle], rgb, nullptr, width);
    }
}

// ---- The hit test ----

bool isInsideHollow(GObject_tag* object, const zkrect& r) {
    const zkrect hollow = grown(object->bounds, -pixelsIn(lineWidthInPixels(object) + selectionMargin + 1));
    return r.left >= hollow.left && r.right < hollow.right && r.top >= hollow.top && r.bottom < hollow.bottom;
}

}  // namespace

TransformedData* transform(GObject_tag* object, int objectIndex, DepthSortEntry* entries) {
    const ObjectRef ref(object);
    if (!rectangleDataOf(object)) return nullptr;
    const zevraRect place = rectangleDataOf(object)->position;
    const double x[] = {place.x, place.x + place.width}, y[] = {place.y, place.y + place.height};
    const auto ring = plot::projectRing(object, x, y);
    const double right = ring ? std::ranges::max(*ring, {}, &Real_point3::x).x : 0;
    // Whoever passes entries must have room for two. Both are filled even if the projection
    // failed, then with 0 in place of the largest x.
    for (int k = 0; entries && k < 2; ++k) entries[k] = {objectIndex, right, k};
    // The object may have gone during the projection, and boundsOf is about to read it.
    if (!ref) return nullptr;
    TransformedPtr result(ring ? plot::newPixelPoints(*ring) : nullptr);
    // A failed projection stores empty bounds, so that those of an earlier position do not remain.
    const zkrect bounds = ring ? boundsOf(object, *ring) : zkrect{};
    // The result stays owned while listeners run, and the object is not touched afterwards.
    sgo_bounds(object, &bounds);  // notifies listeners
    return result.release();
}

DepthSortPolygon* outlineOf(GObject_tag*, int, TransformedData* data) {
    const auto ring = ringIn(data);
    return ring ? plot::newOutline(*ring) : nullptr;
}

namespace {

void paintOutline(WinRec* window, const RectangleData& rectangle, std::vector<Real_point3> outline) {
    std::vector<Spoint2> shown = drawnPolygon(outline);
    const Polygon2 polygon = {shown.data(), static_cast<int>(shown.size())};
    wm_SetFGColorPtr(window, rectangle.faceColor.get());
    if (rectangle.faceColor) wm_PaintPoly(window, &polygon);
    wm_SetFGColorPtr(window, rectangle.edgeColor.get());
    if (!hasOutline(rectangle)) return;
    // Points beyond the drawn range go out as real coordinates instead of the short integers of
    // the polygon.
    if (std::ranges::all_of(outline, isInDrawnRange)) {
        wm_DrawPoly(window, &polygon);
    } else {
        // A polyline does not close itself. The outline is a copy, so it may grow here.
        outline.push_back(outline.front());
        wm_PolyLineRP3(window, outline.data(), static_cast<int>(outline.size()));
    }
}

}  // namespace

int paint(GObject_tag* object, int, TransformedData* data, void*) {
    WinRec* window = gf_window(get_parent_figure(object));
    const RectangleData* rectangle = rectangleDataOf(object);
    const auto ring = ringIn(data);
    if (!window || !rectangle || !ring) return 0;
    const PixelCorners corners = {(*ring)[0], (*ring)[2]}, *c = &corners;
    const Shape shape = shapeOf(*rectangle, *c);
    // Clamping is harmless to a far straight side but would change the form of a curve, hence
    // isCurvedAndFar below.
    const zkrect box = {pixelsIn(c->top()), pixelsIn(c->left()), pixelsIn(c->bottom()), pixelsIn(c->right())};
    const bool isCurvedAndFar = shape.kind != Shape::plain && !std::ranges::all_of(*ring, isInDrawnRange);
    const auto draw = [&](const ColorPtr& color, auto plain, auto oval, auto rounded) {
        wm_SetFGColorPtr(window, color.get());
        if (shape.kind == Shape::rounded)
            rounded(window, &box, 2 * shape.xRadius + 1, 2 * shape.yRadius + 1);
        else
            (shape.kind == Shape::oval ? oval : plain)(window, &box);
    };
    wm_SetLineType(window, rectangle->lineStyle);
    wm_SetLineWidth(window, rectangle->lineWidth);
    wm_SetLineJoin(window, JOIN_MITER);
    wm_SetLineMarker(window, MARKER_NONE);
    if (!isUpright(*ring) || isCurvedAndFar) {
        paintOutline(window, *rectangle, shapeOutline(*rectangle, *ring));
    } else {
        // The face comes first, so that the edge lies on top of it.
        if (rectangle->faceColor) draw(rectangle->faceColor, wm_PaintRect, wm_PaintOval, wm_PaintRoundRect);
        if (hasOutline(*rectangle)) draw(rectangle->edgeColor, wm_FrameRect, wm_FrameOval, wm_FrameRoundRect);
    }
    // The mitre join is for the sharp corners of this object only; what is drawn next finds the
    // round one.
    wm_SetLineJoin(window, JOIN_ROUND);
    return 0;
}

int drawIntoBuffer(GObject_tag* object, TransformedData* data, RenderBuffer* buffer) {
    const RectangleData* rectangle = rectangleDataOf(object);
    const auto corners = ringIn(data);
    if (!rectangle || !corners) return 0;
    plot::RenderBufferState state(buffer);
    state.setFaceOffset(0, 0);
    RenderBufferSetClipRect(buffer, object->clipping ? get_axis_smallbounds(get_parent_axes(object)) : nullptr);
    const std::vector<Real_point3> ring = shapeOutline(*rectangle, *corners);
    // Four points can only be a plain shape, because a curve has two or more in each quarter.
    if (rectangle->faceColor) (ring.size() == 4 ? fillPlain : fillCurved)(buffer, ring, &rectangle->faceColor->red);
    if (hasOutline(*rectangle)) drawRing(buffer, ring, *rectangle, saturate<LineWidth>(lineWidthInPixels(object)));
    return 0;
}

bool isOkToRender(GObject_tag* object, int) {
    const ObjectRef ref(object);
    // The reference is tested last, since the check of the view may cost the object its life.
    return object->visible && plot::isSeenFromAbove(object) && ref;
}

bool isInRect(GObject_tag* object, const zkrect* rect) {
    constexpr int hitMargin = 3;  // pixels
    const ObjectRef ref(object);
    if (!isOkToRender(object, CHECK_SILENTLY)) return false;
    const TransformedPtr data(GO_GetTransformedData(object, -1, nullptr));
    // Fetching the data may run other code, so the object is tested again before its bounds are
    // read.
    if (!data || !ref) return false;
    zkrect area = grown(object->bounds, hitMargin);
    if (object->clipping && !guiSectRect(&area, get_axis_smallbounds(get_parent_axes(object)), &area)) return false;
    if (!ref || !guiSectRect(&area, rect)) return false;
    const PixelRing ring = *ringIn(data.get());
    // The bounds of a turned rectangle cover places outside it, so a single point is also tested
    // against the four corners. A larger area needs only to meet the bounds. Curved corners are
    // not considered.
    if (!isUpright(ring) && rect->left == rect->right && rect->top == rect->bottom) {
        std::vector<Spoint2> shown = drawnPolygon(ring);
        const Polygon2 polygon = {shown.data(), static_cast<int>(shown.size())};
        if (!geoPtInPolygon({saturate<int16_t>(rect->left), saturate<int16_t>(rect->top)}, hitMargin, &polygon))
            return false;
    }
    // Without a face the middle is no hit. This needs an upright rectangle, whose sides run along
    // its bounds.
    if (!rectangleDataOf(object)->faceColor && isUpright(ring) && isInsideHollow(object, *rect)) return false;
    object->hitDepth = ring[0].z;
    return true;
}

}  // namespace qv::rectangle
