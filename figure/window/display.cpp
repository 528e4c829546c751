// Windows stay on the display on which they were made: a figure's window accepts only that one.
#include "figure/window/display.h"

#include <cstring>

#include "include/internal/figure_services.h"
#include "platform/window/x11/toolkit.h"

const char* rootDisplayName() { return ZJR_GetRootDisplayInfo()->getDisplayString(); }

bool canOpenDisplay(const char* name) {
    return std::strcmp(name, rootDisplayName()) == 0 || ZJR_GetDisplayInfo(name, 0);
}

bool applyFigureXDisplay(GObject_tag* figure, const char* name) {
    WinRec* window = gf_window(figure);
    if (!window || std::strcmp(name, rootDisplayName()) == 0) return true;
    zjrDisplayInformation* wanted = ZJR_GetDisplayInfo(name, 0);
    return wanted && wanted == ZJR_WinrecToDisplayInfo(window);
}
