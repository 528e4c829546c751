// The display managers of the four tools in a Java frame: one template, with one layer for a State and one for a
// drop-down.
#include <ranges>

#include "include/menus.h"
#include "include/property_access.h"
#include "peers/java/menus/java_bar_manager.h"
#include "peers/java/peer_event.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/menus/menu_display_manager.h"
#include "ui/menus/menu_order.h"
#include "ui/toolbars/tool_display_manager.h"
#include "ui/toolbars/tool_objects.h"

using namespace qv;
using namespace qv::javaPeers;

namespace {

constexpr char toolPeer[] = "com/tavrin/qv/peer/AbstractToolPeer";
constexpr char plainToolPeer[] = "com/tavrin/qv/peer/AbstractPlainToolPeer";
constexpr char splitToolPeer[] = "com/tavrin/qv/peer/AbstractSplitButtonPeer";
// These belong to the abstract peer classes, so one handle serves several kinds of tool. Only
// plain tools, those without a drop-down, can be added to a split tool.
java::Method addToToolbar(toolPeer, "addToolbutton", "(Lcom/tavrin/qv/peer/ToolbarPeer;)V");
java::Method addToSplitTool(plainToolPeer, "addToolbutton", "(Lcom/tavrin/qv/peer/AbstractSplitButtonPeer;)V");
java::Method removeFromToolbar(toolPeer, "removeToolbutton", "(Lcom/tavrin/qv/peer/ToolbarPeer;)V");
java::Method removeFromSplitTool(plainToolPeer, "removeToolbutton", "(Lcom/tavrin/qv/peer/AbstractSplitButtonPeer;)V");
java::Method setCData(toolPeer, "setCData", "([III)V");
java::Method setEnable(toolPeer, "setEnable", "(Z)V");
java::Method setSeparator(toolPeer, "setSeparator", "(Z)V");
java::Method setState(toolPeer, "setState", "(Z)V");
java::Method setTooltipString(toolPeer, "setTooltipString", "(Ljava/lang/String;)V");
java::Method setVisible(toolPeer, "setVisible", "(Z)V");
java::Method showMenu(splitToolPeer, "showMenu", "()V");
// The last three parameters match those of setCData, so the icon data travels with the packed
// values in one call.
java::Method initializePeerProperty(toolPeer, "initializePeerProperty", "([D[Ljava/lang/String;[III)V");

struct ToolKind {
    const char* peerClass;
    bool toggles, hasDropDown;
};

constexpr ToolKind pushTool = {"com/tavrin/qv/peer/ToolPushButtonPeer", false, false};
constexpr ToolKind toggleTool = {"com/tavrin/qv/peer/ToolToggleButtonPeer", true, false};
constexpr ToolKind splitTool = {"com/tavrin/qv/peer/SplitButtonPeer", false, true};
constexpr ToolKind toggleSplitTool = {"com/tavrin/qv/peer/ToggleSplitButtonPeer", true, true};

// The layer that all four tools share. Kind, known at compile time, names the peer class and says
// whether the tool has a State or a drop-down.
template <class Base, const ToolKind& Kind>
class JavaTool : public JavaBarManager<Base> {
public:
    using JavaBarManager<Base>::JavaBarManager;
    using Base::getObject;

    void render(DisplayManager* parent) override {
        this->attachOnce();
        if (!this->getPeer()) this->createPeerView(parent);
        this->renderChildren();
    }

    void enableChanged(int on) override { callPeer(*this, setEnable, {on}); }
    void visibleChanged(int on) override { callPeer(*this, setVisible, {on}); }
    void separatorChanged(int on) override { callPeer(*this, setSeparator, {on}); }
    // Without a peer nothing is translated or sent; initializePeer delivers the text once there is
    // one.
    void tooltipStringChanged() override {
        if (this->getPeer()) callPeer(*this, setTooltipString, {translated(tooltip(), TextUse::tooltip)});
    }
    void cdataChanged() override { sendCData(*this, setCData, cdata()); }
    void refreshIcon(dqArray_tag*) override {}

    // A peer that was added to no parent would stay there when the parent gets its own.
    bool canCreatePeer(DisplayManager* owner) override { return !owner || owner->isRendered(); }
    xzjObject* createPeer(DisplayManager*) override {
        // Each Kind gets a constructor of its own, since every instantiation of the template has
        // its own static.
        static java::Constructor create(Kind.peerClass, "()V");
        return create().release();
    }
    void attachPeer(DisplayManager* owner) override {
        callPeer(*this, isInDropDown(owner) ? addToSplitTool : addToToolbar, {this->parentPeer(owner)});
    }
    // The owner has to be the one that the peer was attached under, as it decides both the method
    // and the parent.
    void detachPeer(DisplayManager* owner) override {
        callPeer(*this, isInDropDown(owner) ? removeFromSplitTool : removeFromToolbar, {this->parentPeer(owner)});
    }
    void updatePeer(bool initial) override {
        if (initial && this->getPeer()) initializePeer();
    }
    JavaEventMap getEventMap() override { return {{"ToolbuttonClicked", invokePeerActionHandler}}; }

private:
    // A push tool under a split tool gives true, under a tool bar false. A tool with a drop-down
    // gives false under any owner, and so does a missing owner.
    static bool isInDropDown(DisplayManager* owner) {
        return !Kind.hasDropDown && owner && isSplitTool(owner->getObject());
    }
    const dqArray_tag* cdata() const { return ui::toolOf(getObject()).cdata.get(); }
    const char* tooltip() const { return ui::toolOf(getObject()).tooltip.get(); }

    // Only values are packed, without their names, so their order is a contract with the peer: a
    // toggle tool sends Enable, Separator, State, Visible, and a push tool the same without State.
    void initializePeer() {
        PackedProperties packed(TextUse::tooltip);
        const auto add = [&](const char* name) { packed.add(goGetInt(getObject(), name)); };
        add("Enable");
        add("Separator");
        if (Kind.toggles) add("State");
        add("Visible");
        packed.addText(tooltip()).send(*this, initializePeerProperty, cdata());
    }
};

// Keeps State and the peer in step in both directions, without sending a change back to the peer
// it came from.
template <class Tool>
class WithState final : public Tool {
public:
    using Tool::Tool;

    // When a click switches the tool on, the event carries true, the flag goes up and the store
    // leads to stateChanged(1), which then skips setState. Should the callback set State back to
    // 0, the flag is already down and the 0 reaches the peer.
    void readStateFromPeer(void* event) override {
        const bool on = peerEvent::getState(static_cast<xzjObject*>(event)).toBool();
        const RaisedFlag fromPeer(stateFromPeer_);  // a store that changes nothing, or is refused, runs no hook
        goSetInt(this->getObject(), "State", on);
    }
    // The flag is cleared before the callback runs, since a State that the callback sets must reach the peer.
    void stateChanged(int on) override {
        if (!std::exchange(stateFromPeer_, false)) callPeer(*this, setState, {on});
        if (this->isUpdating()) fireUitoggletoolStateCallback(this->getObject());
    }

    void showValue() override { callPeer(*this, setState, {ui::toolOf(this->getObject()).state}); }

private:
    bool stateFromPeer_ = false;
};

// Adds a drop-down to a tool. A child gets its peer when it is added, if this tool has one by
// then, or else when the drop-down is about to open. WithState can be layered on top, so this
// class is not final.
template <class Tool>
class WithDropDown : public Tool {
public:
    using Tool::Tool;

    void childAdded(QBInterface* child, void*) override {
        GObject_tag* object = graphicsObjectOf(child);
        if (!object) return;
        // A child that already has a manager, such as one moved here from another parent, keeps
        // it.
        if (!getDisplayManager(object)) setDisplayManager(object, createChildDisplayManager(child));
        DisplayManager* manager = getDisplayManager(object);
        const DisplayManager::Use use(manager);
        this->renderBelow(manager);
        givePeerTo(manager);
    }
    void finishMenuAction() override {
        const DisplayManager::Use use(this);
        // A list of references, as making peers can run code that deletes children. It is walked
        // from its end because peers are appended in the order in which they are made.
        const std::vector<ObjectRef> children = childrenOf(this->getObject());
        for (const ObjectRef& child : children | std::views::reverse)
            if (child) createDropDownPeers(child.get());
        Tool::finishMenuAction();
        // Comes last, because the drop-down needs its entries when it appears.
        callPeer(*this, showMenu);
    }
    // Replaces the map of the layer below, so ToolbuttonClicked is listed again. MenuAction goes
    // to menuActivated and not to performAction, which keeps opening the drop-down apart from a
    // click on the button.
    JavaEventMap getEventMap() override {
        return {{"MenuAction", onSplitMenuAction}, {"ToolbuttonClicked", invokePeerActionHandler}};
    }

private:
    static void onSplitMenuAction(JavaViewContainer& view, xzjObject*) {
        // A static_cast cannot go down from a virtual base, so the cast is dynamic.
        dynamic_cast<WithDropDown&>(view).menuActivated();
    }
    void menuActivated() {
        if (this->getObject()) goSplittoolMenuActivated(this->getObject());
    }
    DisplayManagerPtr createChildDisplayManager(QBInterface* child) { return newJavaManager(child); }

    // Does nothing for a child without a Java view, before this tool has a peer to attach to, or
    // when the child has its peer already. So childAdded and createDropDownPeers can both call it
    // for the same child.
    void givePeerTo(DisplayManager* child) {
        JavaViewContainer* view = javaViewOf(child);
        if (view && child->getObject() && this->getPeer() && !view->getPeer()) view->createPeerView(this);
    }
    void createDropDownPeers(GObject_tag* child) {
        DisplayManager* manager = getDisplayManager(child);
        const DisplayManager::Use use(manager);
        if (!manager) return;
        givePeerTo(manager);
        // The menus below the child get their peers in the same pass. Each reference is tested,
        // since making one peer may delete a later item.
        for (const ObjectRef& item : ui::menusInDisplayOrder(manager->getObject()))
            if (item) createMenuPeerTree(item.interface(), manager);
    }
};

using UIPushtoolJavaDisplayManager = JavaTool<UIPushtoolDisplayManager, pushTool>;
using UIToggletoolJavaDisplayManager = WithState<JavaTool<UIToggletoolDisplayManager, toggleTool>>;
using UISplittoolJavaDisplayManager = WithDropDown<JavaTool<UISplittoolDisplayManager, splitTool>>;
using UIToggleSplittoolJavaDisplayManager =
    WithState<WithDropDown<JavaTool<UIToggleSplittoolDisplayManager, toggleSplitTool>>>;

// Each object class is tied to its manager for the Java toolkit when these entries are constructed
// at start-up.
const DisplayManagerEntry entries[] = {
    {Toolkit::java, &UIPUSHTOOL_object, newManager<UIPushtoolJavaDisplayManager>},
    {Toolkit::java, &UITOGGLETOOL_object, newManager<UIToggletoolJavaDisplayManager>},
    {Toolkit::java, &UISPLITTOOL_object, newManager<UISplittoolJavaDisplayManager>},
    {Toolkit::java, &UITOGGLESPLITTOOL_object, newManager<UIToggleSplittoolJavaDisplayManager>},
};

}  // namespace
