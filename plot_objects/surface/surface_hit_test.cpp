// The hit test of surfaces.
#include "axes/drawing/child_order.h"
#include "platform/window/drawing/rectangles.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/surface/surface_grid.h"

namespace qv::surface {
namespace {

bool isInside(Spoint2 click, double tolerance, const std::array<Real_point3, 3>& corners) {
    std::array<Spoint2, 3> pixels;
    for (size_t i = 0; i < 3; ++i) {
        if (plot::isBreak(corners[i])) return false;
        pixels[i] = {saturate<int16_t>(corners[i].x), saturate<int16_t>(corners[i].y)};
    }
    const Polygon2 triangle = {pixels.data(), 3};
    return geoPtInPolygon(click, tolerance, &triangle);
}

}  // namespace

bool surface_object_in_rect(GObject_tag* object, const zkrect* rect) {
    if (!plot::axesWithCurrentBounds(object) || !guiSectRect(rect, ggo_bounds(object))) return false;
    if (!surface_ok_to_render(object, CHECK_SILENTLY)) return false;
    if (rect->left != rect->right || rect->top != rect->bottom) return true;

    const ObjectRef ref(object);
    const axes::TransformedPtr transformed(GO_GetTransformedData(object, -1, nullptr));
    if (!transformed || !ref) return false;
    const SurfacePoints& points = *SurfacePoints::of(transformed.get());
    const Spoint2 click = {saturate<int16_t>(rect->left), saturate<int16_t>(rect->top)};
    const double tolerance = surfaceDataOf(object)->lineWidth;
    bool isHit = false;
    for (int c = 0; c + 1 < points.columns; ++c)
        for (int r = 0; r + 1 < points.rows; ++r)
            for (bool isSecond : {false, true}) {
                const auto corners = cornersOf(Piece(r, c, isSecond), points);
                if (!isInside(click, tolerance, corners)) continue;
                sgo_hitDepth(object, (corners[0].z + corners[1].z + corners[2].z) / 3);
                isHit = true;
            }
    return isHit;
}

}  // namespace qv::surface
