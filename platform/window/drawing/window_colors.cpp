// Colour tables on windows. There is no palette to change on a true-colour screen, so a changed table
// repaints.
#include "platform/window/drawing/window_colors.h"

#include <algorithm>

#include "platform/window/drawing/colors.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

// Takes the first free slot from firstFree on and grows the table if there is none. The search can
// start there because a slot taken here moves firstFree past it, and wm_DeallocateFixedColors
// moves it back down to a freed slot.
int takePlace(Colortable_tag& table, const Color_tag& color) {
    int place =
        int(std::find(table.fixedUsed + table.firstFree, table.fixedUsed + table.fixedCount, 0) - table.fixedUsed);
    if (place == table.fixedCount) {
        // Room for 0 colours becomes 8, and 8 becomes 16. The place found stays valid, since the
        // old count is the index of the first new slot.
        const int count = std::max(8, 2 * table.fixedCount);
        auto* colors = new double[count][3]();
        // The parentheses set the new entries to 0, which marks them as free for later searches.
        auto* used = new uint8_t[count]();
        for (int i = 0; i < table.fixedCount; ++i) std::copy_n(table.fixed[i], 3, colors[i]);
        std::copy_n(table.fixedUsed, table.fixedCount, used);
        delete[] table.fixed;
        delete[] table.fixedUsed;
        table.fixed = colors;
        table.fixedUsed = used;
        table.fixedCount = count;
    }
    table.fixedUsed[place] = 1;
    table.firstFree = place + 1;
    table.fixed[place][0] = color.red;
    table.fixed[place][1] = color.green;
    table.fixed[place][2] = color.blue;
    return place;
}

}  // namespace

int wm_InstallColortable(WinRec* window, Colortable_tag* table) {
    if (!window) return 0;
    window->drawing.table = table;
    if (window->system && window->system->peer) window->system->peer->setColorTable(table);
    return 1;
}

void wm_InstallWindowColormap(WinRec* window, Colortable_tag* table) {
    if (!window || !table) return;
    table->installed = 1;
    window->drawing.table = table;
    uint32_t& painted = window->drawing.paintedVersion;
    // A recorded version of 0 means that nothing was painted yet, so a first paint is no change.
    // With 3 recorded and a table at 4, it is one.
    const bool changed = painted && painted != table->version;
    if (!window->updates.committing) {
        if (changed) wm_CauseExpose(window);  // the expose calls this again and records the version
        return;
    }
    // Recorded on a first paint too, so that a later change has something to be compared with.
    painted = table->version;
    if (!changed) return;
    zkrect whole;
    wm_GetDrawableRect(window, &whole);
    ClipRegion region;
    region.add(whole);
    wm_SetClipRegion(window, &region);
}

void wm_InstallWindowDithermap(WinRec*, Colortable_tag*, bool) {}

void wm_AllocateFixedColors(WinRec*, Color_tag* const* colors, int n, Colortable_tag* table) {
    for (int i = 0; i < n; ++i) {
        Color_tag* color = colors[i];
        // A colour that is allocated already keeps its slot; a second call must not take another.
        if (!color || color->allocated) continue;
        color->allocated = 1;
        color->pixel = packedColor(*color);
        color->place = table ? takePlace(*table, *color) : -1;
    }
}

void wm_DeallocateFixedColors(WinRec*, Color_tag* const* colors, int n, Colortable_tag* table) {
    for (int i = 0; i < n; ++i) {
        Color_tag* color = colors[i];
        if (!gotten(color)) continue;
        // Colours allocated without a table have place -1 and must not reach the array.
        if (table && color->place >= 0 && color->place < table->fixedCount) {
            table->fixedUsed[color->place] = 0;
            // With firstFree at 5, freeing slot 2 lowers it to 2, and the next colour goes there.
            table->firstFree = std::min(table->firstFree, color->place);
        }
        color->allocated = 0;
        color->place = -1;
    }
}

void wm_ColormapIndex2ColorPtr(WinRec* window, int row, Color_tag* out) {
    const Colortable_tag* table = window ? window->drawing.table : nullptr;
    const int length = get_ColortablePtr_colormap_length(table);
    if (!out || length == 0) return;
    // The return above keeps the upper limit from falling below 0. With 64 rows, 70 becomes 63 and
    // -1 becomes 0.
    row = std::clamp(row, 0, length - 1);
    // The map holds all reds, then all greens, then all blues: with 64 rows, row 2 is at 2, 66 and
    // 130.
    out->red = table->map[row];
    out->green = table->map[length + row];
    out->blue = table->map[2 * length + row];
    out->pixel = packedColor(*out);
}
