// Creates and destroys the peers of a figure's children, as these are added or removed and when the window is
// recreated.
#include "figure/window/child_peers.h"

#include "bridges/wrapped_dictionary_class.h"
#include "figure/window/java_frame.h"
#include "include/internal/ui_containers.h"
#include "object_model/class_tests.h"

using qv::ObjectRef;

namespace {

bool hasPeersBelow(const GObject_tag* object) { return isContainerObject(object) || isBeanOrWrapperObject(object); }

using ChangeListener = void(QBInterface*, QBListener*);
void changeListeners(QBInterface* wrapper, GObject_tag* figure, ChangeListener* added, ChangeListener* removed) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    if (!record || !record->childAddedListener) return;
    added(wrapper, record->childAddedListener);
    removed(wrapper, record->childRemovedListener);
}

// Creates or destroys the peers. The latter also applies to objects that are being deleted.
template <bool Make>
void changePeers(QBInterface* child) {
    GObject_tag* object = qv::graphicsObjectOf(child);
    if (!object) return;
    GObject_tag* figure = get_parent_figure(object);
    // A callback can still add children to a figure that is being deleted, after its peers have gone.
    if (WinRec* window = gf_window(figure); Make && window && !win_to_figure(window)) return;
    const ObjectRef ref(object);
    const auto isThere = [&ref] { return (Make ? ref.get() : ref.record()) != nullptr; };
    if constexpr (Make) {
        const bool javaFrame = QKV_IsJavaFrame(gf_window(figure));
        if (!javaFrame) giveNativeBarManager(object);
        renderUIObject(object, javaFrame);
    } else {
        unrenderUIObject(object);
    }
    if (!isThere()) return;
    // Only the figure's own controls decide whether it has the built-in tool bar.
    if (isControlOrTableObject(object) && ggo_parent(object) == figure) updateBuiltinToolBar(figure);
    if (!isThere() || !hasPeersBelow(object)) return;
    if (isBeanOrWrapperObject(object))
        changeListeners(child, figure, Make ? qbdAddChildAddedListener : qbdRemoveChildAddedListener,
                        Make ? qbdAddChildRemovedListener : qbdRemoveChildRemovedListener);
    for (const ObjectRef& below : qv::childrenOf(object))
        if (below) changePeers<Make>(below.interface());
}

}  // namespace

void addChildSubtreePeers(QBInterface* child) { changePeers<true>(child); }
void removeChildSubtreePeers(QBInterface* child) { changePeers<false>(child); }

void renderFigureChild(QBInterface* child, void*, void*, bool) { addChildSubtreePeers(child); }
void unrenderFigureChild(QBInterface* child, void*, void*, bool) { removeChildSubtreePeers(child); }
