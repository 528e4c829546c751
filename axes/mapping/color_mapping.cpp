// Colour data to rows of the figure's colormap.
#include <algorithm>
#include <cmath>

#include "axes/axis_render_data.h"
#include "axes/mapping/data_mapping.h"
#include "include/internal/figure_services.h"
#include "platform/core/core.h"

// Maps each element of the m by n matrix c to its colormap row, with the colour limits of the
// axes. The input is stored column by column and the result row by row: of a 2 by 3 matrix, c[2]
// goes to out[1].
double* gs_cdata_to_colormap_index(const double* c, int m, int n, GObject_tag* axes, int mapping) {
    const double* limits = get_axis_render_data(axes)->renderLimits[DIM_COLOR];
    const Colortable_tag* table = figure_get_ColortablePtr(get_parent_figure(axes));
    const qv::axes::ColorScale scale{limits[0], limits[1], get_ColortablePtr_colormap_length(table),
                                     mapping == MAPPING_SCALED};
    const size_t rows = std::max(m, 0), columns = std::max(n, 0);
    // At least one element, so that an empty matrix also asks for a real block.
    auto* out = static_cast<double*>(dqMalloc(std::max<size_t>(rows * columns, 1) * sizeof(double)));
    for (size_t i = 0; i < rows; ++i)
        for (size_t j = 0; j < columns; ++j) out[i * columns + j] = scale.rowOf(c[i + rows * j]);
    return out;
}
