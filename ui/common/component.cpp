// The pixel geometry of controls and tables, and the validation methods that update their peers.
#include "ui/common/component.h"

#include "figure/figure_data.h"
#include "include/internal/selection_handles.h"
#include "platform/window/drawing/rectangles.h"

using namespace qv::ui;

namespace {

constexpr int hitMargin = 5;  // pixels around an object in which a click still hits it

// Since y points down, growing means subtracting at the top and left: an extent from 10 to 30
// becomes 5 to 35.
zkrect withHitMargin(const zkrect& r) {
    return {r.top - hitMargin, r.left - hitMargin, r.bottom + hitMargin, r.right + hitMargin};
}

// Selection handles reach beyond the object, so with them the bounds come from the handles, while
// the pixel bounds stay those of the object's own rectangle.
void setUIObjectBounds(GObject_tag* object, const zkrect& rect) {
    if (!object->selectionHandles) return sgo_bounds(object, &rect);
    object->bounds = computeSelectionHandleBounds(object->selectionHandles);
    goSetPixelBounds(object, &rect);
}

}  // namespace

namespace qv::ui {

// The casts are unchecked: pass only objects that are a Component.
ComponentDisplayManager* managerOf(GObject_tag* object) {
    return object ? static_cast<ComponentDisplayManager*>(componentOf(object).displayManager.get()) : nullptr;
}
ComponentDisplayManager* renderedManager(GObject_tag* object) {
    ComponentDisplayManager* manager = managerOf(object);
    return manager && manager->isRendered() ? manager : nullptr;
}

bool ancestorsAllowPeer(GObject_tag* object) {
    GObject_tag* parent = ggo_parent(object);
    return !isContainerObject(parent) || !goUsesQV2(get_parent_figure(parent)) || areAncestorsOkToRender(object);
}

// The height is also kept in the component, where getUicontrolPixelPosition() compares it to see
// whether the font is up to date.
void updateFontReference(GObject_tag* object, int height) {
    Component& component = componentOf(object);
    component.fontReference = height;
    component.font.setHeightReference(height, gf_window(get_parent_figure(object)));
}

}  // namespace qv::ui

void getUicontrolPixelPosition(GObject_tag* object, zkrect* rect) {
    if (!object || !gf_window(get_parent_figure(object))) return;
    Component& component = componentOf(object);
    *rect = qv::uiPixelRect(object, component.position);
    // More than a getter: a new height, say 30 after 20, becomes the font's reference. The peer is
    // told only if the position or the font is normalized, since otherwise its font does not
    // follow the height.
    if (rect->bottom - rect->top == component.fontReference) return;
    updateFontReference(object, rect->bottom - rect->top);
    const bool follows =
        component.position.getUnits() == UNITS_NORMALIZED || component.font.getUnits() == dqFont::normalized;
    if (ComponentDisplayManager* manager = follows ? managerOf(object) : nullptr) manager->updateFont();
}

void getUicontrolOuterPixelRect(GObject_tag* object, zkrect* rect) {
    getUicontrolPixelPosition(object, rect);
    *rect = withHitMargin(*rect);
}

bool uicontrolObjectInRect(GObject_tag* object, const zkrect* rect) {
    zkrect outer = {};
    getUicontrolOuterPixelRect(object, &outer);
    return guiSectRect(&outer, rect);
}

void uicontrolScreenChanged(GObject_tag* object) {
    ComponentDisplayManager* manager = renderedManager(object);
    if (!manager) return;
    // Keeps the manager usable through both updates. The object may be gone after the first one,
    // hence the getObject() test before the second.
    const DisplayManager::Use use(manager);
    const int units = componentOf(object).position.getUnits();
    manager->updateFont();
    // Normalized and pixel positions do not depend on the screen's resolution. Units such as
    // inches do, so they need a new pixel position.
    if (units != UNITS_NORMALIZED && units != UNITS_PIXELS && manager->getObject()) manager->updatePosition();
}

void uicontrolRenderOrUnrender(GObject_tag* object, bool okToRender) {
    ComponentDisplayManager* manager = managerOf(object);
    if (!manager) return;
    const DisplayManager::Use use(manager);
    if (okToRender)
        manager->render(getParentDisplayManager(object));
    else
        manager->unrender(getParentDisplayManager(object));
}

// The order matters: the peer is made or removed first, then moved to its place, and the bounds
// are set last. Each step can end in the object's deletion, so `ref` is asked again before the
// object is used.
int uicontrolPreValidate(GObject_tag* object, int okToRender) {
    const qv::ObjectRef ref(object);
    uicontrolRenderOrUnrender(object, okToRender);
    if (!okToRender || !ref) return okToRender;
    zkrect place = {};
    getUicontrolPixelPosition(object, &place);
    // If the object was deleted while its position was computed, ref.get() is null and so is the
    // manager.
    if (ComponentDisplayManager* manager = renderedManager(ref.get())) manager->followPlace(place);
    if (ref) setUIObjectBounds(object, withHitMargin(place));
    return okToRender;
}

bool uicontrolValidate(GObject_tag* object, int okToRender) {
    rebuildSelectionHandles(object, okToRender, getUicontrolPixelPosition);
    return true;
}
