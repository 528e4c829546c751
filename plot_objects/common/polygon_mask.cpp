#include "plot_objects/common/polygon_mask.h"

#include <memory>
#include <vector>

#include "include/internal/painters_records.h"
#include "include/internal/render_services.h"
#include "object_model/properties/rows.h"
#include "platform/core/utilities.h"
#include "platform/window/window.h"

namespace qv::plot {
namespace {

// The polygon is clipped first, so that the mask is never larger than the buffer.
std::vector<Spoint2> clipped(std::span<Spoint2> corners, const zkrect& clip) {
    const PaintersPolygon whole = {.count = static_cast<int32_t>(corners.size()), .vertices = corners.data()};
    PaintersPolygon part = whole;
    clipPolygonToRect(&part, &whole, &clip, nullptr);
    std::vector<Spoint2> result(part.vertices, part.vertices + part.count);
    freeClippedPolygon(&part, &whole);
    return result;
}

template <class Slot, class Color>
void fillWith(Slot fill, RenderBuffer* buffer, std::span<Spoint2> corners, double depth, Color color) {
    std::vector<Spoint2> visible = clipped(corners, *RenderBufferGetClipRect(buffer));
    if (visible.size() < 3) return;
    const Polygon2 polygon = {visible.data(), static_cast<int>(visible.size())};
    zkrect box;
    void* values;
    uint8_t* mask;
    if (!AllocatePolygonPixmap(&polygon, &box, &values, &mask)) return;
    const std::unique_ptr<void, Releaser<utFree>> ownedValues(values), ownedMask(mask);
    const std::vector<double> cornerValues(visible.size());
    FillInterpPoly(&polygon, cornerValues.data(), &box, values, mask);
    fill(buffer, &box, depth, mask, color);
}

}  // namespace

void fillPolygonAsMask(RenderBuffer* buffer, std::span<Spoint2> corners, double depth, const double* rgb) {
    fillWith(buffer->fillPolygonMask, buffer, corners, depth, rgb);
}
void fillPolygonAsMask(RenderBuffer* buffer, std::span<Spoint2> corners, double depth, double colormapRow) {
    fillWith(buffer->fillPolygonMaskIndex, buffer, corners, depth, colormapRow);
}

}  // namespace qv::plot
