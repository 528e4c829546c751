// Walks over the tree of objects. The tree itself is the dictionary's; nodes that are not graphics objects are
// skipped, with their descendants.
#include <utility>
#include <vector>

#include "bridges/dictionary_bridge.h"
#include "object_model/object_class.h"
#include "object_model/object_ref.h"

namespace {

// The first graphics object from this node on, the node itself included.
GObject_tag* graphicsObjectFrom(QBInterface* i) {
    for (; i; i = qbiGetNextSibling(i))
        if (GObject_tag* object = qv::graphicsObjectOf(i)) return object;
    return nullptr;
}

}  // namespace

namespace qv {

// Null for a null object and for one without an interface, so callers can chain these walks
// without checks.
GObject_tag* firstChild(GObject_tag* object) {
    return object && object->qbi ? graphicsObjectFrom(object->qbi->getFirstDown()) : nullptr;
}
GObject_tag* nextSibling(GObject_tag* child) {
    return child && child->qbi ? graphicsObjectFrom(qbiGetNextSibling(child->qbi)) : nullptr;
}

// Takes a snapshot of references, not raw pointers: a callback may delete children during a later
// walk, and their entries then yield null.
std::vector<ObjectRef> childrenOf(GObject_tag* object) {
    std::vector<ObjectRef> children;
    if (object && object->qbi) children.reserve(static_cast<size_t>(object->qbi->getChildCount()));
    forEachChild(object, [&](GObject_tag* child) { children.emplace_back(child); });
    return children;
}

}  // namespace qv

GObject_tag* ggo_parent(const GObject_tag* object) {
    return object && object->qbi ? qv::graphicsObjectOf(object->qbi->getParent()) : nullptr;
}
double goGetParentHandle(GObject_tag* object) {
    GObject_tag* parent = ggo_parent(object);
    // -1 stands for no parent, as it does for a released handle.
    return parent ? parent->handle : -1;
}
QBInterface* ggo_children(const GObject_tag* object) { return object->qbi ? object->qbi->getChildHead() : nullptr; }

// The search starts at the parent, so an axes never finds itself. The result is null when no axes
// lies above.
GObject_tag* get_parent_axes(const GObject_tag* object) {
    GObject_tag* above = ggo_parent(object);
    while (above && above->classId != AXES_object) above = ggo_parent(above);
    return above;
}

GObject_tag* goGetRootAncestor(GObject_tag* object) {
    while (object && object->classId != ROOT_object) {
        GObject_tag* parent = ggo_parent(object);
        // In a detached subtree the topmost object is returned in place of the root; an object
        // without a parent returns itself.
        if (!parent) break;
        object = parent;
    }
    return object;
}

void to_all_in_family_tree(GObject_tag* object, void (*function)(GObject_tag*, void*, void*), void* first,
                           void* second) {
    for (const qv::ObjectRef& child : qv::childrenOf(object)) {
        // record() and not get(), so children whose deletion has begun are visited as long as
        // their record exists. Each child comes before its own descendants; the starting object is
        // not visited.
        if (!child.record()) continue;
        function(child.record(), first, second);
        // The record is looked up again, because the function may have deleted the child.
        to_all_in_family_tree(child.record(), function, first, second);
    }
}

void goMoveToFront(GObject_tag* object) {
    if (!object || !object->qbi) return;
    QBInterface* parent = object->qbi->getParent();
    // The front is the first child. An object already there is left alone, so its links are not
    // touched.
    if (!parent || parent->getFirstDown() == object->qbi) return;
    // It must leave its old place before it is linked in again right behind the child head, which
    // puts it ahead of its siblings.
    qbiRemoveSibling(object->qbi);
    qbiInsertAfterSibling(parent->getChildHead(), object->qbi);
}

void goNotifyScreenChanged(GObject_tag* object) {
    if (!object) return;
    // Taken before screenChanged runs, which may delete the object; the children are then looked
    // up through the reference and not the old pointer.
    qv::ObjectRef ref(object);
    if (object->methods && object->methods->screenChanged) object->methods->screenChanged(object);
    // get() gives null for a child deleted meanwhile, and the check at the top accepts that.
    for (const qv::ObjectRef& child : qv::childrenOf(ref.record())) goNotifyScreenChanged(child.get());
}

void goClearDeleteFcnInTree(GObject_tag* object) {
    if (!object) return;
    // Clears the object's own DeleteFcn as well as those of its descendants.
    DestroyQCallback(std::exchange(object->deleteFcn, nullptr));
    qv::forEachChild(object, goClearDeleteFcnInTree);
}

// Relies on the order of the class catalogue: the classes after axes, up to qvtransform, are those that lie in an axes.
bool IsClassGraphicalComponent(int classId) { return classId > AXES_object && classId <= TRANSFORM_object; }
