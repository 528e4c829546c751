// A window stays on the display on which it was made, so a figure that moves to another one gets a new window.
#include "figure/window/display.h"

#include <cstring>

#include "figure/window/ndm_figure.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "include/property_values.h"
#include "object_model/object_ref.h"

#include "platform/window/x11/toolkit.h"

const char* rootDisplayName() { return ZJR_GetRootDisplayInfo()->getDisplayString(); }

bool canOpenDisplay(const char* name) {
    return std::strcmp(name, rootDisplayName()) == 0 || ZJR_GetDisplayInfo(name, 0);
}

bool applyFigureXDisplay(GObject_tag* figure, const char* name) {
    WinRec* window = gf_window(figure);
    if (!name || !window) return true;
    if (!ZJR_RecToXWindow(window)) return canOpenDisplay(name);  // it is on no screen
    zjrDisplayInformation* wanted = ZJR_GetDisplayInfo(name, 0);
    if (!wanted) return false;
    if (wanted == ZJR_WinrecToDisplayInfo(window)) return true;

    const qv::ObjectRef ref(figure);
    ZJR_SetResetForVisual(false);
    goSetInt(figure, "XVisual", ZJR_GetXDisplayVisualNumber(wanted));
    ZJR_SetResetForVisual(true);
    if (ref) goSetInt(figure, "XVisualMode", MODE_AUTO);
    if (WinRec* made = ref ? figureRecreateWindow(figure) : nullptr) {
        ZJR_FixCtabForDisplay(made);
        ZJR_QueueConfigureWindow(made);
    }
    return true;
}
