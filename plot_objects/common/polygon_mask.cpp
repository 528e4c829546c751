/*
 * Fills a polygon of one depth and one colour without splitting it into triangles. The corners are
 * clipped, a mask of the covered pixels is made, and the buffer paints the colour through it. Both
 * overloads share these steps and differ in the buffer function and the kind of colour.
 */
#include "plot_objects/common/polygon_mask.h"

#include <memory>
#include <vector>

#include "include/internal/render_services.h"
#include "object_model/properties/rows.h"
#include "platform/core/utilities.h"
#include "platform/window/drawing/far_points.h"
#include "platform/window/window.h"

namespace qv::plot {
namespace {

template <class Slot, class Color>
void fillWith(Slot fill, RenderBuffer* buffer, std::span<const Real_point3> corners, double depth, Color color) {
    // Clipped first, so that the mask is never larger than the buffer.
    std::vector<Spoint2> visible = polygonWithin(*RenderBufferGetClipRect(buffer), corners);
    // Clipping may leave nothing to fill.
    if (visible.size() < 3) return;
    const Polygon2 polygon = {visible.data(), static_cast<int>(visible.size())};
    zkrect box;
    void* values;
    uint8_t* mask;
    if (!AllocatePolygonPixmap(&polygon, &box, &values, &mask)) return;
    const std::unique_ptr<void, Releaser<utFree>> ownedValues(values), ownedMask(mask);
    // Only the mask is wanted, so the values to interpolate are zeros, one for each corner left
    // after clipping.
    const std::vector<double> cornerValues(visible.size());
    FillInterpPoly(&polygon, cornerValues.data(), &box, values, mask);
    fill(buffer, &box, depth, mask, color);
}

}  // namespace

void fillPolygonAsMask(RenderBuffer* buffer, std::span<const Real_point3> corners, double depth, const double* rgb) {
    fillWith(buffer->fillPolygonMask, buffer, corners, depth, rgb);
}
void fillPolygonAsMask(RenderBuffer* buffer, std::span<const Real_point3> corners, double depth, double colormapRow) {
    fillWith(buffer->fillPolygonMaskIndex, buffer, corners, depth, colormapRow);
}

}  // namespace qv::plot
