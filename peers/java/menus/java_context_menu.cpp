// The display manager of a context menu in a Java frame.
#include "include/menus.h"
#include "peers/java/menus/java_menu_parent.h"
#include "ui/display_managers/display_manager_factory.h"

using namespace qv;
using namespace qv::javaPeers;

namespace {

constexpr char peerClass[] = "com/tavrin/qv/peer/ContextMenuPeer";
java::Constructor create(peerClass, "()V");
java::Method addContextMenu(peerClass, "addContextMenu", "(Lcom/tavrin/qv/peer/FigurePeer;)V");
java::Method removeContextMenu(peerClass, "removeContextMenu", "(Lcom/tavrin/qv/peer/FigurePeer;)V");
java::Method showContextMenu(peerClass, "showContextMenu", "(II)V");
java::Method hideContextMenu(peerClass, "hideContextMenu", "()V");

// Adds one peer to the figure's frame and fills it with items only when it is about to be shown.
// parentPeer(nullptr) goes by the menu's own Parent, so the owner passed in plays no part.
class UIContextMenuJavaDisplayManager final : public JavaMenuParent {
public:
    explicit UIContextMenuJavaDisplayManager(GObject_tag* menu) : JavaMenuParent(menu) { setInContextMenu(true); }

    void render(DisplayManager* parent) override {
        attachOnce();
        // An existing peer is kept and added to the frame again, which is all that updatePeer does
        // here.
        getPeer() ? updatePeer(false) : createPeerView(parent);
        renderChildren();
    }
    // The peer's only event says that it has closed.
    void performAction(void* event) override {
        DisplayManager::performAction(event);
        // What performAction runs can delete the object, so it is looked up again before it is
        // told that the menu has closed.
        if (getObject()) goContextMenuActivated(getObject(), false);
    }
    void showAt(int x, int y) override {
        // Gives the items their peers first; shown before this, the menu could open without them.
        finishMenuAction();
        callPeer(*this, showContextMenu, {x, y});
    }
    void hide() override { callPeer(*this, hideContextMenu); }

    xzjObject* createPeer(DisplayManager*) override { return create().release(); }
    void attachPeer(DisplayManager*) override { callPeer(*this, addContextMenu, {parentPeer(nullptr)}); }
    void detachPeer(DisplayManager*) override { callPeer(*this, removeContextMenu, {parentPeer(nullptr)}); }
    void updatePeer(bool) override { attachPeer(nullptr); }
    void startFireCallback() override {}  // the peer always fires
    void stopFireCallback() override {}
};
const DisplayManagerEntry entry(Toolkit::java, &UICONTEXTMENU_object, newManager<UIContextMenuJavaDisplayManager>);

}  // namespace
