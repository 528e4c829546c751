// Whether an object can be drawn, its background and contrast colours, and the records that its class computes for
// drawing.
#include "bridges/dictionary_bridge.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "object_model/redraw.h"

bool GO_OkToRender(GObject_tag* object, int check) {
    return object && qbdIsObjectAlive(object->qbi) && object->methods && object->methods->okToRender(object, check);
}
bool GO_IsDrawable(GObject_tag* object) {
    return object && qbdIsObjectAlive(object->qbi) && object->methods && object->methods->isDrawable(object);
}
bool goIsParentFigureLive(GObject_tag* object) {
    GObject_tag* figure = get_parent_figure(object);
    return figure && qbdIsObjectAlive(figure->qbi);
}

bool goCanDrawImmediately(GObject_tag* object) {
    GObject_tag* figure = get_parent_figure(object);
    WinRec* window = gf_window(figure);
    if (!window) return false;
    set_current_Window(window);
    GObject_tag* axes = get_parent_axes(object);
    if (qbdIsObjectBeingDeleted(figure) || (axes && qbdIsObjectBeingDeleted(axes)) || wm_IsExposePending(window))
        return false;
    return GO_OkToRender(object, CHECK_AND_WARN);
}

const Color_tag* goGetBackgroundColor(GObject_tag* object) {
    if (object->classId == ROOT_object || object->classId == UIMENU_object) return nullptr;
    GObject_tag* figure = get_parent_figure(object);
    const Color_tag* own = nullptr;
    if (object->classId == AXES_object) {
        own = get_axis_color(object);
    } else if (object->classId != FIGURE_object && object->classId != UICONTROL_object &&
               object->classId != UITABLE_object) {
        GObject_tag* axes = get_parent_axes(object);
        if (axes && axes->visible) own = get_axis_color(axes);
    }
    if (own) return own;
    return figure ? gf_BackgroundColor(figure) : nullptr;
}

const Color_tag* goGetContrastColor(GObject_tag* object) {
    const Color_tag* behind = goGetBackgroundColor(object);
    GObject_tag* figure = get_parent_figure(object);
    const bool light = behind && 0.3 * behind->red + 0.6 * behind->green + 0.1 * behind->blue > 0.5;
    return light ? gf_BlackColor(figure) : gf_WhiteColor(figure);
}

void GO_TransformObject(GObject_tag* object) {
    if (object && object->methods) freeTransformedData(object->methods->transform(object, 0, nullptr), false);
}

void freeTransformedDataArrays(TransformedData* data, bool force) {
    if (!data || (data->shared && !force)) return;
    dqFree(std::exchange(data->first, nullptr));
    dqFree(std::exchange(data->second, nullptr));
}
void freeTransformedData(TransformedData* data, bool force) {
    if (!data || (data->shared && !force)) return;
    freeTransformedDataArrays(data, force);
    dqFree(data);
}
