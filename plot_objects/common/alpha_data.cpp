#include "plot_objects/common/alpha_data.h"

#include "axes/mapping/data_mapping.h"
#include "axes/properties/accessors.h"
#include "figure/figure_data.h"
#include "object_model/graphics_object.h"
#include "plot_objects/common/color_data.h"
#include "plot_objects/common/data_limits.h"

namespace qv::plot {

Blending* blendingFor(const GObject_tag* object, const RenderBuffer* buffer) {
    return buffer && object->transparent ? buffer->blending : nullptr;
}

std::vector<float> alphasOf(GObject_tag* object, const dqArray_tag* data, AlphaMapping mapping) {
    const dqClassID kind = dqClassOf(data);
    ElementReader* const read = readerOf(kind);
    const void* values = dqElements(data);
    std::vector<float> alphas(read && values ? dqCount(data) : 0);
    const auto fill = [&](auto alphaOf) {
        for (size_t i = 0; i < alphas.size(); ++i) alphas[i] = limitAlpha(alphaOf(read(values, i)));
    };
    if (mapping == AlphaMapping::none) {
        fill([full = fullIntensityOf(kind)](double value) { return value / full; });
        return alphas;
    }

    const double* limits = get_axis_lim(get_parent_axes(object), alphaDimension);
    const NReals* map = figureDataOf(get_parent_figure(object)).alphamap.get();
    const axes::ColorScale scale{limits[0], limits[1], map ? map->count : 0, mapping == AlphaMapping::scaled};
    const bool countsFromZero = !scale.scaled && (kind == dqUINT8 || kind == dqUINT16 || kind == dqLOGICAL);
    fill([&](double value) -> double {
        if (std::isnan(value)) return 0;
        if (scale.rows < 1) return 1;
        const double row = scale.rowOf(value + countsFromZero);
        return row < 0 ? 0 : map->data[static_cast<int>(row)];
    });
    return alphas;
}

}  // namespace qv::plot
