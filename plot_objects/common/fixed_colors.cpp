#include "plot_objects/common/fixed_colors.h"

#include "include/internal/figure_services.h"

namespace qv::plot {
namespace {

using ChangePlaces = void(WinRec*, Color_tag* const*, int count, Colortable_tag*);

void changePlaces(GObject_tag* object, std::span<Color_tag* const> colors, ChangePlaces* change) {
    GObject_tag* figure = get_parent_figure(object);
    WinRec* window = gf_window(figure);
    Colortable_tag* table = window ? figure_get_ColortablePtr(figure) : nullptr;
    if (table) change(window, colors.data(), static_cast<int>(colors.size()), table);
}

}  // namespace

void takeColorPlaces(GObject_tag* object, std::span<Color_tag* const> colors) {
    changePlaces(object, colors, wm_AllocateFixedColors);
}
void releaseColorPlaces(GObject_tag* object, std::span<Color_tag* const> colors) {
    changePlaces(object, colors, wm_DeallocateFixedColors);
}

void installColorTable(const PropertyChange& change) {
    GObject_tag* figure = get_parent_figure(change.object);
    Colortable_tag* table = gf_window(figure) ? figure_get_ColortablePtr(figure) : nullptr;
    if (table && !table->installed) wm_InstallWindowColormap(gf_window(figure), table);
}

}  // namespace qv::plot
