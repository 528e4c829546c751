// Tool bars and their icons. These buttons hold their state; x11/motif_tool_bar.cpp derives those that a display shows.
#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/core/arrays/arrays.h"
#include "platform/window/dialogs.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/drawing/icon_data.h"
#include "platform/window/window_state.h"

ToolButtonCallbackTable::~ToolButtonCallbackTable() = default;
void ToolButtonCallbackTable::setActionCallback(void (*action)(void*)) { action_ = action; }
void ToolButtonCallbackTable::setClientData(void* data) { clientData_ = data; }

// The object frees itself, so it must come from new, as in the make functions of WmToolbar, and no
// pointer to it may be used afterwards.
void WmToolButton::release() { delete this; }
void WmToolButton::setVisible(bool) {}
void WmToolButton::setEnabled(bool) {}
void WmToolButton::setTooltip(const char*) {}
void WmToolButton::setSeparator(bool) {}
void WmToolButton::setIcon(WSCData*) {}
_WidgetRec* WmToolButton::widget() const { return nullptr; }

bool WmToggleButton::getState() { return state_; }
void WmToggleButton::setState(bool on) { state_ = on; }

WmToolbar::~WmToolbar() = default;
void WmToolbar::release() { delete this; }
void WmToolbar::setVisible(bool) {}
WmPushButton* WmToolbar::makePushButton() { return new WmPushButton; }
WmToggleButton* WmToolbar::makeToggleButton() { return new WmToggleButton; }

// Null comes back only for a window without system data, which includes a null window. A peer that
// shows no bars, or a missing peer, yields a plain WmToolbar that only holds state, so callers can
// fill it the same way.
WmToolbar* wm_CreateToolbar(WinRec* window) {
    const WinSysData* system = gwr_winSysData(window);
    if (!system) return nullptr;
    WmToolbar* shown = system->peer ? system->peer->makeToolbar() : nullptr;
    return shown ? shown : new WmToolbar;
}

void wm_UpdateToolbar(WinRec* window, WmToolbar*) {
    if (const WinSysData* system = gwr_winSysData(window); system && system->peer) system->peer->finishLayout();
}

namespace {

// One element as a fraction of full intensity; NaN stays NaN and means transparent.
double intensity(const void* elements, dqClassID type, size_t i) {
    // Integer types are scaled so that their largest value gives 1.0: 255 in uint8 and 65535 in
    // uint16. Floating-point values pass unscaled, and an unsupported type gives NaN, so its
    // pixels become transparent.
    switch (type) {
        case dqDOUBLE:
            return static_cast<const double*>(elements)[i];
        case dqSINGLE:
            return static_cast<const float*>(elements)[i];
        case dqUINT8:
            return static_cast<const uint8_t*>(elements)[i] / 255.0;
        case dqUINT16:
            return static_cast<const uint16_t*>(elements)[i] / 65535.0;
        case dqLOGICAL:
            return static_cast<const uint8_t*>(elements)[i] != 0;
        default:
            return NAN;
    }
}

// A table row from 0; doubles count from 1.
double tableRow(const void* elements, dqClassID type, size_t i) {
    // A double 1 and a uint8 0 both name row 0. NaN survives the subtraction, which lets the
    // caller recognize a transparent pixel.
    switch (type) {
        case dqDOUBLE:
            return static_cast<const double*>(elements)[i] - 1;
        case dqSINGLE:
            return static_cast<const float*>(elements)[i] - 1.0;
        case dqUINT8:
        case dqLOGICAL:
            return static_cast<const uint8_t*>(elements)[i];
        case dqUINT16:
            return static_cast<const uint16_t*>(elements)[i];
        default:
            return NAN;
    }
}

}  // namespace

// Accepts a matrix of table rows or an array of three color planes, at most 1024 on a side, and
// gives null for anything else. The flag is cleared first, so it is also 0 after a failure. The
// caller frees the icon with wm_DestroyWSCData.
WSCData* wm_CreateWSCData(WinRec*, Colortable_tag* table, dqArray_tag* cdata, uint8_t* trueColor) {
    if (trueColor) *trueColor = 0;
    if (!cdata || dqHoldsNothing(cdata)) return nullptr;
    const int* dims = dqDims(cdata);
    const bool planes = dqDimCount(cdata) == 3 && dims[2] == 3;
    const void* elements = dqElements(cdata);
    if (!elements || (dqDimCount(cdata) != 2 && !planes) || dims[0] > 1024 || dims[1] > 1024) return nullptr;
    const int rows = dims[0], cols = dims[1], length = get_ColortablePtr_colormap_length(table);
    const size_t plane = size_t(rows) * cols;
    const dqClassID type = dqClassOf(cdata);
    auto* icon = new WSCData{cols, rows, std::vector<uint32_t>(plane), std::vector<uint8_t>(plane)};
    for (int row = 0; row < rows; ++row)
        for (int col = 0; col < cols; ++col) {
            // The array runs down its columns, the icon along its rows. With 2 rows and 3 columns,
            // row 0, column 1 is read from element 2 and written to pixel 1.
            const size_t from = row + size_t(col) * rows, to = size_t(row) * cols + col;
            double rgb[3] = {NAN, NAN, NAN};
            if (planes) {
                // The planes lie one after the other: in an image of 6 pixels, element 2 has its
                // other two components at 8 and 14.
                for (int i = 0; i < 3; ++i) rgb[i] = intensity(elements, type, from + i * plane);
            } else if (const double index = tableRow(elements, type, from); length > 0 && !std::isnan(index)) {
                // Clamping comes before the cast, because converting an out-of-range double to int
                // is undefined. In a table of 64 rows a double 100 becomes 99 and then 63; 0
                // becomes -1 and then row 0. The check for a positive length keeps the upper bound
                // from falling below the lower one.
                const int place = static_cast<int>(std::clamp(index, 0.0, length - 1.0));
                for (int i = 0; i < 3; ++i) rgb[i] = table->map[i * length + place];
            }
            // A single NaN component makes the whole pixel transparent, and its color is then
            // stored as 0 instead of being packed from NaN.
            icon->opaque[to] = !std::isnan(rgb[0]) && !std::isnan(rgb[1]) && !std::isnan(rgb[2]);
            icon->pixels[to] = icon->opaque[to] ? packedColor(rgb[0], rgb[1], rgb[2]) : 0;
        }
    if (trueColor) *trueColor = planes;
    return icon;
}

void wm_DestroyWSCData(WinRec*, WSCData* icon) { delete icon; }
