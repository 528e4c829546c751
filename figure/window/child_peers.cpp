// Peers of what lies in a figure. They come and go with their objects, and with the window.
#include "figure/window/child_peers.h"

#include "bridges/wrapped_dictionary_class.h"
#include "figure/drawing/color_places.h"
#include "include/internal/ui_services.h"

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
void changeListeners(QBInterface* wrapper, GObject_tag* figure, ChangeListener* added, ChangeListener* removed) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    if (!record || !record->childAddedListener) return;
    added(wrapper, record->childAddedListener);
    removed(wrapper, record->childRemovedListener);
}

// Makes the peers, or ends them: objects that are being deleted still have some to end.
template <bool Make>
void changePeers(QBInterface* child) {
    GObject_tag* object = qv::graphicsObjectOf(child);
    if (!object) return;
    GObject_tag* figure = get_parent_figure(object);
    const ObjectRef ref(object);
    const auto isThere = [&ref] { return (Make ? ref.get() : ref.record()) != nullptr; };
    if (object->classId == AXES_object)
        (Make ? watchAxesFixedColors : releaseAxesFixedColors)(object);
    else
        (Make ? renderUIObject : unrenderUIObject)(object);
    if (!isThere()) return;
    if (object->classId == UICONTROL_object || object->classId == UITABLE_object) updateBuiltinToolBar(figure);
    if (!isThere() || !hasPeersBelow(object)) return;
    if (wrapsSomething(object))
        changeListeners(child, figure, Make ? qbdAddChildAddedListener : qbdRemoveChildAddedListener,
                        Make ? qbdAddChildRemovedListener : qbdRemoveChildRemovedListener);
    for (const ObjectRef& below : qv::childrenOf(object))
        if (below) changePeers<Make>(below.interface());
}

}  // namespace

void renderFigureChild(QBInterface* child, void*, void*, bool) { changePeers<true>(child); }
void unrenderFigureChild(QBInterface* child, void*, void*, bool) { changePeers<false>(child); }
