// The title of a figure's window: "Figure 1: Name", or only the number or the name.
#include <string>

#include "figure/window/native_record.h"
#include "platform/core/format_text.h"

const char* figureWindowTitle(GObject_tag* figure) {
    static std::string title;
    title.clear();
    const FigureData* data = figureData(figure);
    if (!data) return title.c_str();
    if (data->numberTitle) {
        title = svXlate("Figure ") + core::formatted("%.9g", figure->handle);
    }
    if (data->name && *data->name) {
        if (!title.empty()) title += ": ";
        title += svXlate(data->name.get());
    }
    return title.c_str();
}

void updateFigureWindowTitle(GObject_tag* figure) {
    if (WinRec* window = gf_window(figure)) wm_SetWindowTitle(window, figureWindowTitle(figure));
}
