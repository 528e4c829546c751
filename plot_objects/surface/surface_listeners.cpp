// How a surface follows changes of its properties.
#include "include/internal/axes_services.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/common/mesh_listeners.h"
#include "plot_objects/surface/surface_grid.h"

namespace qv::surface {
namespace {

using enum plot::DataDimension;

// Also called at creation through updateExtents. The limits must be updated first, as hasZeroZ is
// read from them.
void updateHeights(GObject_tag* object, dqArray_tag* z) {
    plot::updateLimits(object, zDimension, z);
    object->hasZeroZ = object->dataLimits.low(zDimension) == 0 && object->dataLimits.high(zDimension) == 0;
    const double m = dqRows(z), n = dqGetN(z);
    // surface_transform takes this as the number of sort entries it may write. A 3-by-4 grid gives
    // 2 * 2 * 3 = 12. Doubles are used because a 40000-by-40000 grid would give about 3.2 billion,
    // too many for an int, and saturates instead.
    object->primitiveCount = m > 1 && n > 1 ? saturate<int>(2 * (m - 1) * (n - 1)) : 0;
}

void updateColors(GObject_tag* object, dqArray_tag* colors) {
    object->trueColor = dqDimCount(colors) > 2;
    plot::updateColorLimits(object, colors);
}

template <int Dimension>
void dataChanged(const PropertyChange& change) {
    auto* values = change.current.as<dqArray_tag>();
    if (!values) return;
    if constexpr (Dimension == zDimension)
        updateHeights(change.object, values);
    else if constexpr (Dimension == colorDimension)
        updateColors(change.object, values);
    else
        plot::updateLimits(change.object, Dimension, values);
    // Normals depend on positions only, so changes of colour or alpha keep them. The comparison
    // relies on x, y and z having the lowest values in DataDimension.
    if constexpr (Dimension <= zDimension) plot::forgetAutomaticNormals(change.object);
    axis_child_data_changed(change.object);
}

// A row has room for one function after the change, so the data properties take a second row for
// redraw. MeshStyle affects no limits and needs one row.
constexpr auto bindings = plot::withMeshListeners({
    // property, before the change, after it
    {"AlphaData", undraw, dataChanged<alphaDimension>},
    {"AlphaData", nullptr, redraw},
    {"CData", undraw, dataChanged<colorDimension>},
    {"CData", nullptr, redraw},
    {"MeshStyle", undraw, redraw},
    {"XData", undraw, dataChanged<xDimension>},
    {"XData", nullptr, redraw},
    {"YData", undraw, dataChanged<yDimension>},
    {"YData", nullptr, redraw},
    {"ZData", undraw, dataChanged<zDimension>},
    {"ZData", nullptr, redraw},
});

}  // namespace

const std::span<const ListenerBinding> listeners(bindings);

// Does for the whole object what dataChanged does for one property, but leaves the normals alone
// and does not tell the axes.
void updateExtents(GObject_tag* object) {
    const SurfaceData& data = *surfaceDataOf(object);
    plot::updateLimits(object, xDimension, data.x.get());
    plot::updateLimits(object, yDimension, data.y.get());
    updateHeights(object, data.z.get());
    updateColors(object, data.colors.get());
    plot::updateLimits(object, alphaDimension, data.alpha.get());
}

}  // namespace qv::surface
