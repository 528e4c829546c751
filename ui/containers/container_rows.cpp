#include "ui/containers/container_rows.h"

#include "include/internal/ui_containers.h"
#include "object_model/redraw.h"
#include "ui/display_managers/container_display_manager.h"
#include "ui/display_managers/display_manager_factory.h"

using qv::containerOf;

namespace {

void checkParentNotDescendant(GObject_tag* container, GObject_tag* newParent) {
    for (GObject_tag* above = newParent; above; above = ggo_parent(above))
        if (above == container)
            dqErrorMsgIdAndTxt("ZEVRA:Uicontainer:InvalidParent",
                               "You are trying to set the parent property to a descendant child object.");
}

// Even in a Java frame the library paints containers itself, unless the figure uses QV2.
qv::Toolkit toolkitForContainerIn(GObject_tag* parent) {
    const bool hasPeer = qv::toolkitOf(parent) == qv::Toolkit::java && goUsesQV2(get_parent_figure(parent));
    return hasPeer ? qv::Toolkit::java : qv::Toolkit::native;
}

}  // namespace

void uicontainerSetParent(GObject_tag* container, PropertyValue handle, PropertyRecord*) {
    auto* parent = static_cast<GObject_tag*>(handle2pointer(handle.d));
    checkParentNotDescendant(container, parent);
    if (parent) qv::ensureDisplayManager(container, toolkitForContainerIn(parent));
    goReparent(container, parent);
}

void uicontainerSetPosition(GObject_tag* container, PropertyValue value, PropertyRecord*) {
    const auto* rect = value.as<const zevraRect>();
    if (!rect) return;
    const zevraRect next = *rect;
    const zkrect before = *getUiContainerPixelPosition(container);
    containerOf(container).position.setPosition(next.x, next.y, next.width, next.height);
    if (*getUiContainerPixelPosition(container) == before) return;
    GO_InvalObject(container);
    GO_RequestRedraw(container, REDRAW_WITH_CHILDREN);
}

void uicontainerSetUnits(GObject_tag* container, PropertyValue units, PropertyRecord*) {
    if (getUiContainerUnits(container) == units.asInt()) return;
    const std::optional<zkrect> reference = qv::uiReferenceRect(container);
    if (DisplayManager* manager = getDisplayManager(container)) manager->positionChanging();
    qbdSetUnitPosUnits(container->qbi, &containerOf(container).position, units.asInt(),
                       reference ? &*reference : nullptr, "Position", false);
}

namespace qv::container {

// The setter checks for a loop as well, but the dictionary replaces the identifier of an error raised there.
int checkParent(dqArray_tag* value, GObject_tag* container, PropertyRecord* record, DefaultNode* list, const char* name,
                PropertyEnumTable* words) {
    if (GObject_tag* parent = Matrix_to_GObject(value); isContainerObject(parent))
        checkParentNotDescendant(container, parent);
    return Matrix_to_Parent_set_check_fcn(value, container, record, list, name, words);
}

PropertyValue positionOf(GObject_tag* container, const PropertyRecord*) { return getUiContainerPosition(container); }
PropertyValue unitsOf(GObject_tag* container, const PropertyRecord*) { return getUiContainerUnits(container); }

PropertyValue hasJavaPeer(GObject_tag* container, const PropertyRecord*) {
    return int(javaPeerOf(container) && goUsesQV2(get_parent_figure(container)));
}

}  // namespace qv::container
