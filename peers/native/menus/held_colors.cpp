/*
 * Allocates private copies of colours in a figure's colour table, one by one, and gives them back
 * on release, which may be called repeatedly because it empties the list.
 */
#include "peers/native/menus/held_colors.h"

#include "include/figures.h"
#include "platform/window/drawing/window_colors.h"

namespace qv::native {

void HeldColors::hold(GObject_tag* figure, std::span<const Color_tag> colors) {
    release();
    table_ = figure ? figure_get_ColortablePtr(figure) : nullptr;
    if (!table_) return;
    figure_ = ObjectRef(figure);
    colors_.assign(colors.begin(), colors.end());
    for (Color_tag& color : colors_) {
        Color_tag* const entry = &color;
        set_gotten(entry, false);
        wm_AllocateFixedColors(gf_window(figure), &entry, 1, table_);
    }
}

void HeldColors::release() {
    GObject_tag* figure = figure_.record();
    // If the figure is gone or has another table by now, the copies are just dropped.
    if (figure && figure_get_ColortablePtr(figure) == table_)
        for (Color_tag& color : colors_) {
            Color_tag* const entry = &color;
            wm_DeallocateFixedColors(gf_window(figure), &entry, 1, table_);
        }
    colors_.clear();
}

}  // namespace qv::native
