// Peers of what lies in a figure. They come and go with their objects, and with the window.
#include "figure/figure_menus.h"

#include "bridges/wrapped_dictionary_class.h"
#include "figure/fixed_colors.h"
#include "ui/ui_services.h"

using qv::ObjectRef;

namespace {

// Objects that lie in no window themselves, but whose children may.
bool wrapsSomething(const GObject_tag* object) {
    return utInstanceOf(Bean_class, object->classId) || qv::isWrapper(object);
}
bool hasPeersBelow(const GObject_tag* object) {
    return utInstanceOf(UICONTAINER_object, object->classId) || wrapsSomething(object);
}

using ChangeListener = void(QBInterface*, QBListener*);
// The two function arguments must be a pair, both adding or both removing. The listeners
// themselves come from the figure's native record, so removal names the same ones that were added.
// A figure without a record, or whose listeners do not exist yet, is left alone.
void changeListeners(QBInterface* wrapper, GObject_tag* figure, ChangeListener* added, ChangeListener* removed) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    if (!record || !record->childAddedListener) return;
    added(wrapper, record->childAddedListener);
    removed(wrapper, record->childRemovedListener);
}

}  // namespace

void renderFigureChild(QBInterface* child, void*, void*, bool) {
    auto* object = static_cast<GObject_tag*>(child->getObject());
    if (!object || !qbdIsGObjectClass(child->getDatabaseClass())) return;
    GObject_tag* figure = get_parent_figure(object);
    // Rendering and the toolbar update may delete the object, so the reference is tested after
    // each of them before the pointer is used again.
    const ObjectRef ref(object);
    if (object->classId == AXES_object)
        watchAxesFixedColors(object);
    else
        renderUIObject(object);
    if (!ref) return;
    if (object->classId == UICONTROL_object || object->classId == UITABLE_object) updateBuiltinToolBar(figure);
    if (!ref || !hasPeersBelow(object)) return;
    // A wrapper gets the figure's own child listeners, so that children added to or removed from
    // it later are noticed as well.
    if (wrapsSomething(object)) changeListeners(child, figure, qbdAddChildAddedListener, qbdAddChildRemovedListener);
    // Parents are rendered before their children. Each child is tested when its turn comes,
    // because rendering an earlier one may have deleted it.
    for (const ObjectRef& below : qv::childrenOf(object))
        if (below) renderFigureChild(below.interface(), nullptr, nullptr, false);
}

void unrenderFigureChild(QBInterface* child, void*, void*, bool) {
    auto* object = static_cast<GObject_tag*>(child->getObject());
    if (!object || !qbdIsGObjectClass(child->getDatabaseClass())) return;
    // The figure is looked up before anything is undone, as the toolbar and the listeners need it
    // afterwards.
    GObject_tag* figure = get_parent_figure(object);
    const ObjectRef ref(object);
    if (object->classId == AXES_object)
        releaseAxesFixedColors(object);
    else
        unrenderUIObject(object);
    if (!ref.record()) return;
    if (object->classId == UICONTROL_object || object->classId == UITABLE_object) updateBuiltinToolBar(figure);
    if (!ref.record() || !hasPeersBelow(object)) return;
    // Mirrors renderFigureChild: the listeners come off first, then the recursion undoes the
    // children, so nested wrappers lose theirs too.
    if (wrapsSomething(object))
        changeListeners(child, figure, qbdRemoveChildAddedListener, qbdRemoveChildRemovedListener);
    for (const ObjectRef& below : qv::childrenOf(object))
        if (below) unrenderFigureChild(below.interface(), nullptr, nullptr, false);
}
