// Projects rectangles, draws them into the figure's window or the depth buffer, and tests them for hits.
#include <cmath>
#include <numbers>

#include "axes/drawing/child_order.h"
#include "include/internal/figure_services.h"
#include "plot_objects/common/flat_shapes.h"
#include "plot_objects/common/pixel_points.h"
#include "plot_objects/common/polygon_mask.h"
#include "plot_objects/common/render_buffer_state.h"
#include "plot_objects/rectangle/rectangle_object.h"

namespace qv::rectangle {
namespace {

using plot::PixelCorners;

constexpr double selectionMargin = 6;  // pixels

// The transformed data are two opposite corners.
std::optional<PixelCorners> cornersIn(const TransformedData* data) {
    const plot::PixelPoints points = plot::pixelPoints(data, 2);
    if (points.empty()) return std::nullopt;
    return PixelCorners{points[0], points[1]};
}

double lineWidthInPixels(GObject_tag* object) {
    return rectangleDataOf(object)->lineWidth * wm_PixelsPerPoint(gf_window(get_parent_figure(object)));
}
bool hasOutline(const RectangleData& rectangle) { return rectangle.edgeColor && rectangle.lineStyle != LINE_NONE; }

int pixelsIn(double length) { return std::clamp(saturate<int>(length), -farthestPixel, farthestPixel); }
zkrect grown(const zkrect& r, int by) { return {r.top - by, r.left - by, r.bottom + by, r.right + by}; }

// ---- The shape ----

struct Shape {
    enum { plain, oval, rounded } kind = plain;
    int xRadius = 0, yRadius = 0;  // of the corners, in pixels
};

Shape shapeOf(const RectangleData& rectangle, const PixelCorners& corners) {
    constexpr double nearlyStraight = 0.001, nearlyRound = 0.999;
    const NReals* curvature = rectangle.curvature.get();
    if (!curvature || curvature->count < 1) return {};
    const bool hasBoth = curvature->count > 1;
    const double across = curvature->data[0], down = curvature->data[hasBoth];
    if (across < nearlyStraight && down < nearlyStraight) return {};

    const int width = saturate<int>(corners.right() - corners.left());
    const int height = saturate<int>(corners.bottom() - corners.top());
    if (hasBoth && across > nearlyRound && down > nearlyRound) return {Shape::oval, width / 2, height / 2};
    const int xRadius = pixelsIn(width * across * 0.5), yRadius = pixelsIn(height * down * 0.5);
    if (hasBoth) return {Shape::rounded, xRadius, yRadius};
    // One value makes circular corners, which the shorter side limits.
    const int radius = std::min(pixelsIn(std::min(width, height) / (3.0 - across)), std::max(xRadius, yRadius));
    return {Shape::rounded, radius, radius};
}

std::vector<Real_point3> ringOf(const PixelCorners& c) {
    const double z = c.first.z;
    return {c.first, {c.first.x, c.last.y, z}, {c.last.x, c.last.y, z}, {c.last.x, c.first.y, z}};
}

// Four quarters of an ellipse, from the left end of the top side counterclockwise.
std::vector<Real_point3> curvedRingOf(const PixelCorners& c, const Shape& shape) {
    constexpr int mostPointsInQuarter = 500;
    const int n = std::clamp(std::max(shape.xRadius, shape.yRadius), 2, mostPointsInQuarter);
    const double step = (std::numbers::pi / 2) / (n - 1), z = c.first.z;
    const double left = c.left() + shape.xRadius, right = c.right() - shape.xRadius;
    const double top = c.top() + shape.yRadius, bottom = c.bottom() - shape.yRadius;
    std::vector<Real_point3> ring(4 * n);
    for (int k = 0; k < n; ++k) {
        const double dx = shape.xRadius * std::cos(k * step), dy = shape.yRadius * std::sin(k * step);
        ring[n - 1 - k] = {left - dx, top - dy, z};
        ring[n + k] = {left - dx, bottom + dy, z};
        ring[3 * n - 1 - k] = {right + dx, bottom + dy, z};
        ring[3 * n + k] = {right + dx, top - dy, z};
    }
    return ring;
}

zkrect boundsOf(GObject_tag* object, const PixelCorners& c) {
    double margin = ggo_selected(object) && ggo_selectionHighlight(object) ? selectionMargin : 0;
    if (rectangleDataOf(object)->lineWidth > 1) margin += lineWidthInPixels(object) * 0.5 + 1;
    const double sides[4] = {c.left() - margin, c.top() - margin, c.right() + margin + 1, c.bottom() + margin + 1};
    zkrect bounds;
    RealRect_to_Rect(&bounds, sides);
    return bounds;
}

// ---- In the depth buffer ----

void fillPlain(RenderBuffer* buffer, plot::PixelPoints ring, const double* rgb) {
    const TriVertex first = plot::vertexAt(ring[0]), last = plot::vertexAt(ring[2]);
    for (const Real_point3& corner : {ring[1], ring[3]}) {
        const TriVertex third = plot::vertexAt(corner);
        buffer->drawTriangleFlat(buffer, &first, &last, &third, rgb);
    }
}

void fillCurved(RenderBuffer* buffer, plot::PixelPoints ring, const double* rgb) {
    plot::fillPolygonAsMask(buffer, ring, ring[0].z, rgb);
}

void drawRing(RenderBuffer* buffer, plot::PixelPoints ring, const RectangleData& rectangle, LineWidth width) {
    const double* rgb = &rectangle.edgeColor->red;
    buffer->resetLineStyle(buffer);
    for (size_t k = 0; k < ring.size(); ++k) {
        const TriVertex from = plot::insideRim(buffer, plot::vertexAt(ring[k]));
        const TriVertex to = plot::insideRim(buffer, plot::vertexAt(ring[(k + 1) % ring.size()]));
        if (rectangle.lineStyle == LINE_SOLID)
            buffer->drawLineFlat(buffer, &from, &to, rgb, width);
        else
            buffer->drawLineStyled(buffer, &from, &to, &lineStylePatterns[rectangle.lineStyle], rgb, nullptr, width);
    }
}

// ---- The hit test ----

bool isInsideHollow(GObject_tag* object, const zkrect& r) {
    const zkrect hollow = grown(*ggo_bounds(object), -pixelsIn(lineWidthInPixels(object) + selectionMargin + 1));
    return r.left >= hollow.left && r.right < hollow.right && r.top >= hollow.top && r.bottom < hollow.bottom;
}

}  // namespace

TransformedData* transform(GObject_tag* object, int objectIndex, DepthSortEntry* entries) {
    const ObjectRef ref(object);
    if (!rectangleDataOf(object)) return nullptr;
    const zevraRect place = rectangleDataOf(object)->position;
    const double x[] = {place.x, place.x + place.width}, y[] = {place.y, place.y + place.height};
    const auto corners = plot::projectCorners(object, x, y);
    for (int k = 0; entries && k < 2; ++k) entries[k] = {objectIndex, corners ? corners->right() : 0, k};
    if (!ref) return nullptr;
    axes::TransformedPtr result(corners ? plot::newPixelPoints(std::array{corners->first, corners->last}) : nullptr);
    const zkrect bounds = corners ? boundsOf(object, *corners) : zkrect{};
    sgo_bounds(object, &bounds);  // notifies listeners
    return result.release();
}

DepthSortPolygon* outlineOf(GObject_tag*, int, TransformedData* data) {
    const auto corners = cornersIn(data);
    return corners ? plot::newOutline(ringOf(*corners)) : nullptr;
}

int paint(GObject_tag* object, int, TransformedData* data, void*) {
    WinRec* window = gf_window(get_parent_figure(object));
    const RectangleData* rectangle = rectangleDataOf(object);
    const auto c = cornersIn(data);
    if (!window || !rectangle || !c) return 0;
    const Shape shape = shapeOf(*rectangle, *c);
    const zkrect box = {pixelsIn(c->top()), pixelsIn(c->left()), pixelsIn(c->bottom()), pixelsIn(c->right())};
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
    if (rectangle->faceColor) draw(rectangle->faceColor, wm_PaintRect, wm_PaintOval, wm_PaintRoundRect);
    if (hasOutline(*rectangle)) draw(rectangle->edgeColor, wm_FrameRect, wm_FrameOval, wm_FrameRoundRect);
    wm_SetLineJoin(window, JOIN_ROUND);
    return 0;
}

int drawIntoBuffer(GObject_tag* object, TransformedData* data, RenderBuffer* buffer) {
    const RectangleData* rectangle = rectangleDataOf(object);
    const auto corners = cornersIn(data);
    if (!rectangle || !corners) return 0;
    plot::RenderBufferState state(buffer);
    state.setFaceOffset(0, 0);
    RenderBufferSetClipRect(buffer, ggo_clipping(object) ? get_axis_smallbounds(get_parent_axes(object)) : nullptr);
    const Shape shape = shapeOf(*rectangle, *corners);
    const bool isPlain = shape.kind == Shape::plain;
    const std::vector<Real_point3> ring = isPlain ? ringOf(*corners) : curvedRingOf(*corners, shape);
    if (rectangle->faceColor) (isPlain ? fillPlain : fillCurved)(buffer, ring, &rectangle->faceColor->red);
    if (hasOutline(*rectangle)) drawRing(buffer, ring, *rectangle, saturate<LineWidth>(lineWidthInPixels(object)));
    return 0;
}

bool isOkToRender(GObject_tag* object, int) {
    const ObjectRef ref(object);
    return ggo_visible(object) && plot::isSeenFromAbove(object) && ref;
}

bool isInRect(GObject_tag* object, const zkrect* rect) {
    constexpr int hitMargin = 3;  // pixels
    const ObjectRef ref(object);
    if (!isOkToRender(object, CHECK_SILENTLY)) return false;
    const axes::TransformedPtr data(GO_GetTransformedData(object, -1, nullptr));
    if (!data || !ref) return false;
    zkrect area = grown(*ggo_bounds(object), hitMargin);
    if (ggo_clipping(object) && !guiSectRect(&area, get_axis_smallbounds(get_parent_axes(object)), &area)) return false;
    if (!ref || !guiSectRect(&area, rect)) return false;
    if (!rectangleDataOf(object)->faceColor && isInsideHollow(object, *rect)) return false;
    sgo_hitDepth(object, cornersIn(data.get())->first.z);
    return true;
}

}  // namespace qv::rectangle
