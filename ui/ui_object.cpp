// The class methods, factory colours and geometry that user-interface objects share.
#include "ui/ui_object.h"

#include <cmath>

#include "figure/window/java_frame.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "include/internal/selection_handles.h"
#include "object_model/values/conversion.h"
#include "object_model/values/device_pixels.h"
#include "ui/ui_rows.h"

namespace {

Color_tag* newSystemColor(bool (*get)(double*, double*, double*)) {
    double red = 0, green = 0, blue = 0;
    get(&red, &green, &blue);
    return create_ColorPtrFromRGB(red, green, blue);
}

// The window system draws the menus and tool bars of a native figure.
DisplayManager* managerThatDraws(GObject_tag* object) {
    const bool isBar = object->classId == UIMENU_object || object->classId == UITOOLBAR_object;
    return isBar && !QKV_IsJavaFrame(gf_window(get_parent_figure(object))) ? nullptr : getDisplayManager(object);
}

template <class Test>
bool holdsUpToFigure(GObject_tag* object, Test test) {
    for (; object && !isFigureObject(object); object = ggo_parent(object))
        if (!test(object)) return false;
    return true;
}

}  // namespace

Color_tag* DefaultUIControlFGColor() { return newSystemColor(ws_GetSystemControlFGColor); }
Color_tag* DefaultUIControlBGColor() { return newSystemColor(ws_GetSystemControlColor); }

namespace qv {

void uiObjectDestroy(GObject_tag* object) { setDisplayManager(object, nullptr); }

void startAsFlatPrimitive(GObject_tag* object) {
    object->primitiveCount = 1;
    object->hasZeroZ = true;
}

GObject_tag* uiDefaultParent(GObject_tag* candidate) { return candidate ? candidate : currentFigureForCommand(); }

void controlBackgroundAsFactoryValue(PropertyRecord* record) { record->factory = DefaultUIControlBGColor(); }
void controlForegroundAsFactoryValue(PropertyRecord* record) { record->factory = DefaultUIControlFGColor(); }

std::optional<zkrect> uiReferenceRect(GObject_tag* object) {
    GObject_tag* parent = ggo_parent(object);
    if (isFigureObject(parent)) {
        const zkrect& place = *gf_PixelPosition(parent);
        return zkrect{0, 0, place.bottom - place.top, place.right - place.left};
    }
    if (!isContainerObject(parent) || !get_parent_figure(parent)) return std::nullopt;
    return *getUiContainerInnerPixelPosition(parent);
}

zkrect uiPixelRect(GObject_tag* object, UnitPos& position) {
    const std::optional<zkrect> reference = uiReferenceRect(object);
    if (!reference) return {};
    zkrect rect;
    getUnitPosPixelRect(gf_window(get_parent_figure(object)), &position, &*reference, &rect);
    guiOffsetRect(&rect, reference->left, reference->top);
    return withinReach(rect);
}

double inDevicePixels(GObject_tag* object, double pixels) {
    return std::round(std::trunc(pixels) * devicePixelsPerPixel(gf_window(get_parent_figure(object))));
}

}  // namespace qv

int uiObjectRender(GObject_tag* object, int primitive, TransformedData* data, void* passThrough) {
    DisplayManager* manager = managerThatDraws(object);
    const DisplayManager::Use use(manager);
    if (manager) manager->draw(object, primitive, data, passThrough);
    return 0;
}

int uiObjectZBufferRender(GObject_tag* object, TransformedData* data, RenderBuffer* buffer) {
    DisplayManager* manager = managerThatDraws(object);
    const DisplayManager::Use use(manager);
    if (manager) manager->drawZBuffer(object, data, buffer);
    return 0;
}

void rebuildSelectionHandles(GObject_tag* object, bool okToRender, void (*getPixelPosition)(GObject_tag*, zkrect*)) {
    freeSelectionHandles(std::exchange(object->selectionHandles, nullptr));
    if (!okToRender || !object->selected || !object->selectionHighlight) return;
    zkrect place = {};
    getPixelPosition(object, &place);
    object->selectionHandles = newRectangleHandles(object, place);
}

bool isVisibleUpToFigure(GObject_tag* object) { return holdsUpToFigure(object, ggo_visible); }

bool areAncestorsOkToRender(GObject_tag* object) {
    return holdsUpToFigure(ggo_parent(object),
                           [](GObject_tag* ancestor) { return GO_OkToRender(ancestor, CHECK_AND_WARN); });
}
