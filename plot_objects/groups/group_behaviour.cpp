/*
 * Carries out what a group does through its children: passing properties down, hit tests, limits
 * and creation by command. A hit test enters at group_object_in_rect, which updates the axes,
 * refreshes the stored bounds of the whole subtree and then searches it with isHit. Both walks
 * hold an ObjectTransform for each level, so inner matrices build on outer ones, and the axes must
 * be up to date before the first. Objects can disappear during such calls, so the code holds them
 * by ObjectRef and tests them again before use.
 */
#include "plot_objects/groups/group_behaviour.h"

#include <climits>
#include <optional>

#include "axes/object_transforms.h"
#include "axes/update_steps.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/plot_services.h"
#include "object_model/gateways/gateways.h"
#include "plot_objects/common/plot_class.h"

using qv::ObjectRef;
using qv::axes::isGroup;

namespace {

void setOnChildren(GObject_tag* group, const char* property, int value) {
    for (const ObjectRef& child : qv::childrenOf(group))
        if (child) goSetInt(child.get(), property, value);
}

// Makes the automatic limits of the axes follow when a child is added or removed.
class ChildListener final : public QBListener {
    bool eventFired(QBEvent* event) override {
        QBInterface *source = event->getSource(), *child = static_cast<QBChildEvent*>(event)->getChild();
        // The event can arrive while either side is being torn down; then there is no object left
        // whose axes could be told.
        if (qbiIsDestroyed(source) || qbiIsDestroyed(child)) return true;
        if (GObject_tag* group = qv::graphicsObjectOf(source)) axis_child_data_changed(group);
        return true;
    }
};

// ---- Hit tests ----

// Stores and returns the union of the bounds of what shows in the group, and does so for the groups inside it. A group
// in which nothing shows keeps its bounds.
std::optional<zkrect> refreshBounds(const ObjectRef& group, AxisRenderData& axes) {
    // Applies the group's matrix for as long as this scope lasts, so the children's bounds below
    // are computed with it in place.
    const qv::axes::ObjectTransform transform(axes, group.get());
    std::optional<zkrect> all;
    for (const ObjectRef& child : qv::childrenOf(group.get())) {
        if (!child || !child.get()->visible) continue;
        // For a plain object this call brings the stored bounds up to date, so it must come before
        // they are read.
        if (!isGroup(child.get()) && !qv::plot::axesWithCurrentBounds(child.get())) continue;
        const std::optional<zkrect> own = isGroup(child.get()) ? refreshBounds(child, axes) : child.get()->bounds;
        if (!own || *own == zkrect{}) continue;  // it cannot be drawn
        if (all)
            guiUnionRect(&*all, &*own, &*all);
        else
            all = own;
    }
    // The walk may have outlived the group, so the reference is tested again before the bounds are
    // stored.
    if (all && group) sgo_bounds(group.get(), &*all);
    return all;
}

bool areaMeets(const zkrect& area, const zkrect& rect) {
    // A click is a rectangle without width or height, which overlaps nothing, so it is tested as a
    // point. With left and right at 40 and top and bottom at 25, the point is 25 down and 40
    // across. Values beyond 16 bits are held at the limit: 40000 becomes 32767.
    if (rect.top != rect.bottom || rect.left != rect.right) return guiSectRect(&rect, &area);
    const Point point = {qv::saturate<int16_t>(rect.top), qv::saturate<int16_t>(rect.left)};
    return guiPointInRect(&point, &area);
}

// Inner groups are tested here and not through their method, which would refresh their bounds once for each level.
bool isHit(const ObjectRef& group, const zkrect& rect, AxisRenderData& axes) {
    // With HitTestArea on, gaps between children count too. If children span 0 to 10 and 90 to 100
    // across, a click at 50 is a hit, provided its height is within the union.
    if (groupDataOf(group.get())->hitTestArea) {
        const std::optional<zkrect> area = refreshBounds(group, axes);
        return area && areaMeets(*area, rect);
    }
    const qv::axes::ObjectTransform transform(axes, group.get());
    for (const ObjectRef& child : qv::childrenOf(group.get())) {
        if (!child || !child.get()->visible) continue;
        if (!(isGroup(child.get()) ? isHit(child, rect, axes) : GO_ObjectInRect(child.get(), &rect))) continue;
        // The first child that is hit ends the search, and a qvgroup takes over its depth. A
        // qvtransform keeps its own.
        if (group && child && group.get()->classId == GROUP_object) group.get()->hitDepth = child.get()->hitDepth;
        return true;
    }
    return false;
}

}  // namespace

void group_set_visible(GObject_tag* group, PropertyValue value, PropertyRecord*) {
    const ObjectRef ref(group);
    setOnChildren(group, "Visible", value.asInt());
    // The children are set first. The group may not survive that, so its field is written only if
    // the record still exists.
    if (ref.record()) group->visible = value.asInt();
}

bool group_ok_to_render(GObject_tag* group, int) { return group->visible && qv::firstChild(group); }

bool group_object_in_rect(GObject_tag* object, const zkrect* rect) {
    const ObjectRef group(object);
    if (GObject_tag* axes = get_parent_axes(object)) updateAxisRenderData(axes);  // before any matrix is pushed
    // Looked up again through the reference, because the update above may have changed or
    // destroyed objects.
    GObject_tag* axes = get_parent_axes(group.get());
    if (!axes) return false;
    const AxesDataHold records(axes);
    // Called for the bounds it stores in the group and its inner groups; the result itself is not
    // needed.
    refreshBounds(group, *records->renderData);
    if (!group) return false;
    return isHit(group, *rect, *records->renderData);
}

namespace qv::group {

void selectChildren(const PropertyChange& change) { setOnChildren(change.object, "Selected", change.current.asInt()); }
void refreshLimits(const PropertyChange& change) { updateLimits(change.object); }

void start(GObject_tag* group) {
    static ChildListener& listener = *new ChildListener;  // never freed, like the classes
    plot::startFlat(group, 1);
    for (QBEventInfo* event : {QBInterface::objectChildAddedEvent(), QBInterface::objectChildRemovedEvent()})
        group->qbi->addListener(group->qbi, event, &listener);
}

void updateLimits(GObject_tag* group) {
    // The group's box is stored before the axes is told, so that the axes finds the new limits.
    compute_transformed_limits(group);
    axis_child_data_changed(group);
}

// The signature is the object followed by numberCount doubles, so a method with 4 numbers is
// called with 5 arguments.
GroupMethod::GroupMethod(const char* name, int numberCount) {
    setName(name);
    auto* signature = new QBMethodSignature;
    signature->addArgument(QBInterfaceType::getType());
    for (int i = 0; i < numberCount; ++i) signature->addArgument(DoubleDataType::getType());
    addSignature(signature);
}

GObject_tag* GroupMethod::objectIn(int count, void** arguments) {
    auto* interface = count > 0 ? static_cast<QBInterface*>(arguments[0]) : nullptr;
    GObject_tag* object = qbdIsObjectAlive(interface) ? graphicsObjectOf(interface) : nullptr;
    return object && isGroup(object) ? object : nullptr;
}

void addUpdateMethod(QBClass* groups) {
    struct GroupUpdateMI final : GroupMethod {
        GroupUpdateMI() : GroupMethod("update", 0) {}
        void invoke(QBMethodSignature*, int&, dqArray_tag**, int count, void** arguments) override {
            if (GObject_tag* group = objectIn(count, arguments)) updateLimits(group);
        }
    };
    groups->addMethod(new GroupUpdateMI);
}

// Leading numbers are counted as in the text command. A group has no use for them, so any count is an error.
void runCommand(int classId, DefaultParentFcn* defaultParent, int nlhs, dqArray_tag** plhs, int nrhs,
                dqArray_tag** prhs) {
    int leading = 0;
    while (leading < nrhs && dqIs(prhs[leading], dqDOUBLE)) ++leading;
    // The argument after the numbers is counted as well, as text would be. (1, 2, 'a') gives 3 and
    // so too many inputs; (1, 'a') gives 2 and a lone (1) gives 1, both too few.
    if (leading > 0 && leading < nrhs) ++leading;
    runCreationGateway(classId, {.maxOutputs = leading > 0 ? 1 : INT_MAX}, nlhs, nrhs, prhs, [&] {
        if (leading > 0) dqErrMsg(leading < 3 ? StandardError::notEnoughInputs : StandardError::tooManyInputs);
        runCreationCommand({classId, defaultParent}, nlhs, plhs, nrhs, prhs);
    });
}

}  // namespace qv::group
