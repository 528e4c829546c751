// What the print proxy says about the colours and fonts of its figure.
#include <algorithm>

#include "figure/print/print_proxy.h"
#include "include/axes.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "include/texts.h"

using qv::FigureDocumentProxy;

Colortable_tag* FigureDocumentProxy::getColortable() { return figure_get_ColortablePtr(figure()); }

void FigureDocumentProxy::getPenColors(int16_t* count, Color_tag** pens) {
    constexpr int mostPens = 6;
    // Asking a figure for its current axes can create one, see get_figure_CurrentAxis.
    GObject_tag* axes = getObject()->classId == AXES_object ? getObject() : get_figure_CurrentAxis(figure());
    auto* order = axes ? static_cast<ColorList*>(goGetPointer(axes, "ColorOrder")) : nullptr;
    *count = static_cast<int16_t>(std::min(order ? order->count + 1 : 1, mostPens));
    // Pen 0 is counted but left to the caller. Seven colours give a count of 6 and fill pens 1 to
    // 5; without an axes the count is 1. The pens are duplicates because the list is released
    // below.
    for (int pen = 1; pen < *count; ++pen) pens[pen] = duplicate_ColorPtr(order->colors[pen - 1]);
    if (order) goReleasePointer(axes, "ColorOrder", order);
}

void FigureDocumentProxy::getDefaultColors(Color_tag** white, Color_tag** black) {
    // A pair made earlier is kept, so *white must be null or valid on entry.
    if (*white) return;
    *white = create_ColorPtrFromRGB(1, 1, 1);
    *black = create_ColorPtrFromRGB(0, 0, 0);
}

void FigureDocumentProxy::countColors(int* count, bool* flag) {
    // Adds to what the caller has counted so far.
    if (const Colortable_tag* table = getColortable()) *count += table->length + table->fixedCount;
    *flag = true;
}

Color_tag* FigureDocumentProxy::getColormapColor(const double* columns, int length, int index) {
    if (length < 1) return create_ColorPtrFromRGB(0, 0, 0);
    // The reds come first, then the greens, then the blues. With a length of 64, index 70 is
    // clamped to 63 and reads elements 63, 127 and 191.
    const double* red = columns + std::clamp(index, 0, length - 1);
    return create_ColorPtrFromRGB(red[0], red[length], red[2 * length]);
}

void FigureDocumentProxy::forEachFont(void (*visit)(dqFont*)) {
    const auto visitFontOf = [](GObject_tag* object, void* function, void*) {
        const auto call = *static_cast<decltype(visit)*>(function);
        if (object->classId == AXES_object) call(const_cast<dqFont*>(get_axis_font(object)));
        if (object->classId == TEXT_object) call(get_text_font(object));
    };
    // Passes the address of visit, since a function pointer does not portably fit in a void*.
    to_all_in_family_tree(figure(), visitFontOf, &visit, nullptr);
}
