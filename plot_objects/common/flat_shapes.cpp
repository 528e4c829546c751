/*
 * Decides whether an axes shows the plain 2-D view, and turns rectangles given in data coordinates
 * into window pixels. projectCorners takes its two opposite corners from projectRing, so both fail
 * in the same cases, and newPixelPoints copies finished pixels into blocks of their own.
 */
#include "plot_objects/common/flat_shapes.h"

#include <cmath>

#include "axes/properties/accessors.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"

namespace qv::plot {

bool isSeenFromAbove(GObject_tag* object) {
    GObject_tag* axes = get_parent_axes(object);
    if (!axes || !axes->privateData) return false;
    const double* view = get_axis_view(axes);
    if (view[0] != 0 || view[1] != 90) return false;
    if (get_axis_CameraUpVectorMode(axes)) return true;
    const Real_point3 up = *get_axis_CameraUpVector(axes);
    return up.x == 0 && up.z == 0 && up.y > 0;
}

std::optional<PixelRing> projectRing(GObject_tag* object, const double x[2], const double y[2]) {
    const ObjectRef ref(object);
    if (GObject_tag* axes = get_parent_axes(object)) updateAxisRenderData(axes);
    // The update can run listeners that delete the object or move it, so the axes is read again
    // through the reference.
    GObject_tag* axes = get_parent_axes(ref.get());
    if (!axes || !gf_window(get_parent_figure(axes))) return std::nullopt;
    PixelRing ring;
    const double ringX[] = {x[0], x[0], x[1], x[1]}, ringY[] = {y[0], y[1], y[1], y[0]};
    gs_data_to_pixel(ringX, ringY, nullptr, axes, ring.data(), 4);
    const auto hasPixel = [](const Real_point3& p) {
        // One infinite or NaN coordinate makes the sum non-finite, so a single test covers all
        // three.
        return std::isfinite(p.x + p.y + p.z) && !(p.x == noPixel && p.y == noPixel);
    };
    if (!ref || !std::ranges::all_of(ring, hasPixel)) return std::nullopt;
    return ring;
}

std::optional<PixelCorners> projectCorners(GObject_tag* object, const double x[2], const double y[2]) {
    const auto ring = projectRing(object, x, y);
    return ring ? std::optional(PixelCorners{(*ring)[0], (*ring)[2]}) : std::nullopt;
}

TransformedData* newPixelPoints(std::span<const Real_point3> points) {
    auto* copy = static_cast<Real_point3*>(dqMalloc(points.size_bytes()));
    std::ranges::copy(points, copy);
    return new (dqMalloc(sizeof(TransformedData))) TransformedData{copy};
}

}  // namespace qv::plot
