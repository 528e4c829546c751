// The display manager of a tool bar in a Java frame. It gets its peer, and its tools theirs, when the figure rebuilds
// its menus at a commit. See java_tools.cpp for the tools.
#include "figure/window/menu_updates.h"
#include "include/property_access.h"
#include "peers/java/menus/java_bar_manager.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/toolbars/tool_objects.h"
#include "ui/toolbars/toolbar_display_manager.h"

using namespace qv;
using namespace qv::javaPeers;

namespace {

constexpr char peerClass[] = "com/tavrin/qv/peer/ToolbarPeer";
java::Constructor create(peerClass, "()V");
java::Method addToolbar(peerClass, "addToolbar", "(Lcom/tavrin/qv/peer/FigurePeer;)V");
java::Method removeToolbar(peerClass, "removeToolbar", "()V");
java::Method setToolbarVisible(peerClass, "setToolbarVisible", "(Z)V");

// A tool that waits for its peer listens already, or a set of State before the first commit would run no callback.
void attachTools(GObject_tag* object) {
    if (isToolObject(object))
        static_cast<BarDisplayManager*>(ensureDisplayManager(object, Toolkit::java))->attachOnce();
    forEachChild(object, [](GObject_tag* child) {
        if (isToolObject(child)) attachTools(child);
    });
}

class UIToolbarJavaDisplayManager final : public JavaBarManager<UIToolbarDisplayManager> {
public:
    using JavaBarManager::JavaBarManager;

    void render(DisplayManager* parent) override {
        attachOnce();
        GObject_tag* figure = ggo_parent(getObject());
        if (!figure) return;
        if (!gf_MenuUpdateEnabled(figure->handle)) return attachTools(getObject());
        if (!getPeer()) createPeerView(parent);
        renderChildren();
    }
    void childAdded(QBInterface* child, void* clientData) override {
        if (GObject_tag* tool = graphicsObjectOf(child); isToolObject(tool)) attachTools(tool);
        UIToolbarDisplayManager::childAdded(child, clientData);
    }
    void visibleChanged(int on) override { callPeer(*this, setToolbarVisible, {on}); }
    void updateToolbar() override {}
    DisplayManagerPtr createToolDisplayManager(QBInterface* tool) override { return newJavaManager(tool); }

    xzjObject* createPeer(DisplayManager*) override { return create().release(); }
    void attachPeer(DisplayManager*) override { callPeer(*this, addToolbar, {parentPeer(nullptr)}); }
    void detachPeer(DisplayManager*) override { callPeer(*this, removeToolbar); }
    void updatePeer(bool initial) override {
        if (initial) callPeer(*this, setToolbarVisible, {goGetInt(getObject(), "Visible")});
    }
    JavaEventMap getEventMap() override { return {}; }
};
const DisplayManagerEntry entry(Toolkit::java, &UITOOLBAR_object, newManager<UIToolbarJavaDisplayManager>);

}  // namespace
