// Objects that move to another parent, and the rules for the properties Parent and UIContextMenu.
#include <algorithm>

#include "bridges/dictionary_bridge.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "object_model/class_tests.h"
#include "object_model/object_class.h"
#include "object_model/object_deletion.h"
#include "object_model/object_ref.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"
#include "object_model/properties/set_checks.h"
#include "object_model/redraw.h"
#include "platform/core/string_list.h"

namespace {

bool liesWithin(const GObject_tag* object, const GObject_tag* ancestor) {
    while (object && object != ancestor) object = ggo_parent(object);
    return object != nullptr;
}

// Containers are exempt here, because their own setter raises a more specific error.
bool wouldLoop(GObject_tag* object, GObject_tag* parent) {
    return liesWithin(parent, object) && !utInstanceOf(UICONTAINER_object, object->classId);
}

// A text without characters leaves nothing to draw.
bool isEmptyText(GObject_tag* object) {
    if (object->classId != TEXT_object || object->eraseMode != ERASE_NORMAL) return false;
    auto* strings = static_cast<NStrings*>(goGetPointer(object, "String"));
    const bool empty = !strings || strings->getCount() == 0;
    goReleasePointer(object, "String", strings);
    return empty;
}

// User-interface objects are shown by their peers, which are notified of the new parent themselves.
bool isDrawnByFigure(int classId) { return !qv::hasStackedPeer(classId) && classId != UICONTEXTMENU_object; }

void showInNewPlace(GObject_tag* object, GObject_tag* parent) {
    const qv::ObjectRef ref(object);
    bool draws = isDrawnByFigure(object->classId);
    if (parent->classId == AXES_object && object->visible) {
        axis_child_data_changed(object);
        draws = draws && ref && !isEmptyText(object);
    }
    if (draws && ref && object->classId != FIGURE_object && gf_window(get_parent_figure(object)))
        GO_RequestRedraw(object, REDRAW_WITH_CHILDREN);
}

// A container without room for a child leaves it without a size, which users cannot set. The factory's position
// replaces it, or the object would stay invisible elsewhere.
void regainSize(const qv::ObjectRef& object) {
    const int classId = object.get()->classId;
    const char* const place = classId == AXES_object ? "OuterPosition" : "Position";
    PropertyRecord *units, *position;
    if (qv::classFindProperty(classId, "Units", &units) != qv::Match::found ||
        qv::classFindProperty(classId, place, &position) != qv::Match::found)
        return;
    auto* current = static_cast<zevraRect*>(goGetPointer(object.get(), place));
    const bool hasSize = !current || (current->width > 0 && current->height > 0);
    if (object) goReleasePointer(object.get(), place, current);
    if (hasSize || !object) return;
    const int own = goGetInt(object.get(), "Units");
    zevraRect factory = *position->factory.as<const zevraRect>();
    if (object) goSetInt(object.get(), "Units", units->factory.asInt());
    if (object) goSetPointer(object.get(), place, &factory);
    if (object) goSetInt(object.get(), "Units", own);
}

}  // namespace

bool qv::hasStackedPeer(int classId) {
    const int classes[] = {UICONTROL_object,  UITABLE_object,      UIMENU_object,      UITOOLBAR_object,
                           UIPUSHTOOL_object, UITOGGLETOOL_object, UISPLITTOOL_object, UITOGGLESPLITTOOL_object};
    return std::find(std::begin(classes), std::end(classes), classId) != std::end(classes);
}

void goReparent(GObject_tag* object, GObject_tag* parent) {
    const qv::ObjectRef child(object), newParent(parent), oldAxes(get_parent_axes(object));
    const bool wasArranged = arrangesChildren(ggo_parent(object));
    if (ggo_parent(object)) GO_InvalObject(object);
    if (!child.record()) return;  // a listener deleted it
    qbiSetParent(object->qbi, newParent.record() ? parent->qbi : nullptr);
    if (child && object->visible) axis_child_data_changed(object, oldAxes.get());
    if (!child) return;
    const bool isThere = newParent && ggo_parent(object) == parent;
    defaultsLinkToParent(object->defaults, isThere ? parent->defaults : nullptr);
    if (isThere && wasArranged) regainSize(child);
    if (isThere && child) showInNewPlace(object, parent);
}

void goReparentByHandle(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    goReparent(object, static_cast<GObject_tag*>(handle2pointer(value.d)));
}

int Matrix_to_Parent_set_check_fcn(dqArray_tag* value, GObject_tag* object, PropertyRecord* record, DefaultNode*,
                                   const char*, PropertyEnumTable*) {
    GObject_tag* parent = Matrix_to_GObject(value);
    if (!parent || !object || !goIsValidChildClass(object->classId, parent->classId) || wouldLoop(object, parent))
        return qv::valueRefused;
    qv::storeValue(record, object, parent->handle, qv::Asker::user);
    return 0;
}

int Matrix_to_UIContextMenu_set_check_fcn(dqArray_tag* value, GObject_tag* object, PropertyRecord* record, DefaultNode*,
                                          const char*, PropertyEnumTable*) {
    constexpr double none = -1;
    if (!object) return qv::valueRefused;
    if (dqHoldsNothing(value)) {
        qv::storeValue(record, object, none, qv::Asker::user);
        return 0;
    }
    GObject_tag* menu = Matrix_to_GObject(value);
    if (!menu || menu->classId != UICONTEXTMENU_object)
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:BadHandleType", "Handle must be a uicontextmenu");
    GObject_tag* figure = get_parent_figure(object);
    if (figure && get_parent_figure(menu) != figure)
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:MustBeInSameFigure",
                           "An object and its uicontextmenu must be in the same figure");
    qv::storeValue(record, object, menu->handle, qv::Asker::user);
    return 0;
}
