// The setters that controls and tables share. Creation stores Parent last, so all work without a figure and a manager.
#include "ui/common/component_rows.h"

#include "include/internal/figure_services.h"
#include "object_model/class_tests.h"
#include "object_model/redraw.h"
#include "ui/display_managers/display_manager_factory.h"

using namespace qv::ui;

namespace {

void redrawSelectionHandles(GObject_tag* object) {
    if (!object->selectionHandles) return;
    GO_InvalObject(object);
    GO_RequestRedraw(object, REDRAW_WITH_CHILDREN);
}

// Returns nullopt if the height depends on a parent and the object has none yet.
std::optional<int> pixelHeightOf(GObject_tag* object) {
    UnitPos& position = componentOf(object).position;
    zkrect place;
    if (get_parent_figure(object)) {
        place = qv::uiPixelRect(object, position);
    } else {
        if (position.pending || position.getUnits() == UNITS_NORMALIZED) return std::nullopt;
        getUnitPosPixelRect(nullptr, &position, ws_GetScreenRect(), &place);
    }
    return place.bottom - place.top;
}

}  // namespace

void uicontrolSetParent(GObject_tag* object, PropertyValue handle, PropertyRecord*) {
    auto* parent = static_cast<GObject_tag*>(handle2pointer(handle.d));
    if (!parent) return;
    const qv::ObjectRef ref(object);
    qv::ensureDisplayManager(object, qv::toolkitOf(parent));
    goReparent(object, parent);
    if (ref) uicontrolRenderOrUnrender(object, GO_OkToRender(object, CHECK_SILENTLY));
}

PropertyValue uicontrolGetPosition(GObject_tag* object, const PropertyRecord*) {
    UnitPos& position = componentOf(object).position;
    const std::optional<zkrect> reference = position.pending ? qv::uiReferenceRect(object) : std::nullopt;
    return getUnitPosPosition(gf_window(get_parent_figure(object)), &position, reference ? &*reference : nullptr);
}

void uicontrolSetPosition(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    UnitPos& position = componentOf(object).position;
    const auto* rect = value.as<const zevraRect>();
    if (!rect || (!position.pending && position.rect == *rect)) return;
    position.setPosition(rect->x, rect->y, rect->width, rect->height);
    redrawSelectionHandles(object);
    if (arrangesChildren(ggo_parent(object))) GO_InvalObject(ggo_parent(object));  // it puts the object back
    if (!get_parent_figure(object)) return;
    updateFontReference(object, *pixelHeightOf(object));
    if (ComponentDisplayManager* manager = managerOf(object)) manager->updateFont();
}

void uicontrolSetUnits(GObject_tag* object, PropertyValue units, PropertyRecord*) {
    const std::optional<zkrect> reference = qv::uiReferenceRect(object);
    qbdSetUnitPosUnits(object->qbi, &componentOf(object).position, units.asInt(), reference ? &*reference : nullptr,
                       "Position", false);
}

void uicontrolSetFontUnits(GObject_tag* object, PropertyValue units, PropertyRecord*) {
    if (units.asInt() == dqFont::normalized || fontOf(object)->getUnits() == dqFont::normalized)
        if (const std::optional<int> height = pixelHeightOf(object)) updateFontReference(object, *height);
    qv::font::changeUnits(object, fontOf, units.asInt());
}

void uicontrolSetVisible(GObject_tag* object, PropertyValue on, PropertyRecord*) {
    redrawSelectionHandles(object);
    object->visible = on.asInt();
    redrawSelectionHandles(object);
}
