// How a surface follows changes of its properties.
#include "include/internal/axes_services.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/common/mesh_listeners.h"
#include "plot_objects/surface/surface_grid.h"

namespace qv::surface {
namespace {

enum Dimension { X, Y, Z, COLOR, ALPHA };

void updateHeights(GObject_tag* object, dqArray_tag* z) {
    plot::updateLimits(object, Z, z);
    sgo_hasZeroZ(object, object->dataLimits.low(Z) == 0 && object->dataLimits.high(Z) == 0);
    const double m = dqRows(z), n = dqGetN(z);
    sgo_primitiveCount(object, m > 1 && n > 1 ? saturate<int>(2 * (m - 1) * (n - 1)) : 0);
}

void updateColors(GObject_tag* object, dqArray_tag* colors) {
    sgo_TrueColor(object, dqDimCount(colors) > 2);
    plot::updateColorLimits(object, colors);
}

template <int Dimension>
void dataChanged(const PropertyChange& change) {
    auto* values = change.current.as<dqArray_tag>();
    if (!values) return;
    if constexpr (Dimension == Z)
        updateHeights(change.object, values);
    else if constexpr (Dimension == COLOR)
        updateColors(change.object, values);
    else
        plot::updateLimits(change.object, Dimension, values);
    if constexpr (Dimension <= Z) plot::forgetAutomaticNormals(change.object);
    axis_child_data_changed(change.object);
}

constexpr auto bindings = plot::withMeshListeners({
    // property, before the change, after it
    {"AlphaData", undraw, dataChanged<ALPHA>},
    {"AlphaData", nullptr, redraw},
    {"CData", undraw, dataChanged<COLOR>},
    {"CData", nullptr, redraw},
    {"MeshStyle", undraw, redraw},
    {"XData", undraw, dataChanged<X>},
    {"XData", nullptr, redraw},
    {"YData", undraw, dataChanged<Y>},
    {"YData", nullptr, redraw},
    {"ZData", undraw, dataChanged<Z>},
    {"ZData", nullptr, redraw},
});

}  // namespace

const std::span<const ListenerBinding> listeners(bindings);

void updateExtents(GObject_tag* object) {
    const SurfaceData& data = *surfaceDataOf(object);
    plot::updateLimits(object, X, data.x.get());
    plot::updateLimits(object, Y, data.y.get());
    updateHeights(object, data.z.get());
    updateColors(object, data.colors.get());
    plot::updateLimits(object, ALPHA, data.alpha.get());
}

}  // namespace qv::surface
