#include "peers/java/containers/container_display_managers.h"

#include "bridges/class_objects/wrapper.h"
#include "figure/window/child_peers.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "peers/java/component_peers.h"
#include "ui/containers/uijavacontainer.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/display_managers/flow_child_limits.h"
#include "ui/display_managers/peer_life_cycle.h"

using namespace qv::javaPeers;

namespace {

constexpr char peerClass[] = "com/tavrin/qv/peer/ui/UIContainerPeer";
constexpr char javaContainerPeerClass[] = "com/tavrin/qv/peer/ui/UIJavaContainerPeer";
java::Constructor createContainer(peerClass, "()V");
java::Constructor createJavaContainer(javaContainerPeerClass, "()V");
java::Method addComponent(peerClass, "addComponent", "(Lcom/tavrin/qv/peer/UIComponentParent;I)V");
java::Method removeComponent(peerClass, "removeComponent", "(Lcom/tavrin/qv/peer/UIComponentParent;)V");
java::Method setVisible(peerClass, "setVisible", "(Z)V");
java::Method setPosition(peerClass, "setPosition", "(DDDD)V");
java::Method setBackgroundColor(peerClass, "setBackgroundColor", "(Ljava/awt/Color;)V");
java::Method setOpaque(javaContainerPeerClass, "setOpaque", "(Z)V");

enum class Attached { no, yes };

// Host code that draws through a scene viewer reads the viewer's Parent to see whether the container has a peer.
void setSceneViewerParent(GObject_tag* container, Attached attached) {
    const vzob::VZOInterfacePtr wrapper = goGetVZOWrapper(container), viewer = tmpGOGetSceneViewer(container);
    const vzob::VZOInterfacePtr property = wrapper && viewer ? viewer->findProperty("Parent") : vzob::VZOInterfacePtr();
    if (!property) return;
    const ArrayPtr parent(attached == Attached::yes ? omCreateVZOBMatrix(1, 1, "handle") : nullptr);
    if (parent) omSetArrayElement(parent.get(), 0, wrapper);
    viewer->setProperty(VZOGetPublicClient(), property, {.p = parent.get()});
}

// The controls and tables of a container without a peer lie directly in the figure, and are hidden one by one.
void showComponentsBelow(GObject_tag* container, int32_t shown) {
    for (const qv::ObjectRef& child : qv::childrenOf(container)) {
        DisplayManager* manager = child && child.get()->visible ? getDisplayManager(child.get()) : nullptr;
        const DisplayManager::Use use(manager);
        if (manager && isContainerObject(child.get()))
            showComponentsBelow(child.get(), shown);
        else if (manager && manager->isRendered() && isControlOrTableObject(child.get()))
            manager->visibleChanged(shown);
    }
}

}  // namespace

void UIContainerJavaDisplayManager::render(DisplayManager* parent) {
    ContainerDisplayManager::render(parent);
    if (getPeer()) return updatePeer(false);
    peerRequested = true;
    createPeerView(parent);
}

void UIContainerJavaDisplayManager::unrender(DisplayManager* parent) {
    if (getPeer()) destroyPeerView(parent);
    ContainerDisplayManager::unrender(parent);
}

void UIContainerJavaDisplayManager::backgroundColorChanged() {
    if (!getPeer() || !getObject()) return;
    const Color_tag* color = uicontainerGetBackgroundColor(getObject());
    callPeer(*this, setBackgroundColor, {awtColor(color)});
    notifyVZOColorPropertyChanged(getObject(), "BackgroundColor", color);
}

void UIContainerJavaDisplayManager::positionChanged() {
    setPeerPosition();
    ContainerDisplayManager::positionChanged();
}

void UIContainerJavaDisplayManager::visibleChanged(int on) {
    if (!getObject() || !uicontainerOkToRender(getObject(), 0)) return;
    const bool isNew = !getPeer();
    callPeer(*this, setVisible, {on != 0});
    if (on && isNew) GO_InvalObject(getObject());
    if (on && isNew && peerRequested) createPeerView(nullptr);
    if (!isUpdating()) return;  // the call is part of filling a new peer
    if (on && getObject()) renderChildren();
    if (getObject() && !getPeer()) showComponentsBelow(getObject(), isVisibleUpToFigure(getObject()));
}

// What was made in the container while it was hidden has no peer yet, and only plain containers retry by themselves.
void UIContainerJavaDisplayManager::renderChildren() {
    for (const qv::ObjectRef& child : qv::childrenOf(getObject()))
        if (child && !isAxesObject(child.get())) addChildSubtreePeers(child.interface());
}

std::unique_ptr<ContainerDisplayManagerImpl> UIContainerJavaDisplayManager::createLayoutImpl() {
    return std::make_unique<UIContainerDisplayManagerImpl>();
}

bool UIContainerJavaDisplayManager::canCreatePeer(DisplayManager*) {
    return getObject() && isFORGEFigure(get_parent_figure(getObject())) && isVisibleUpToFigure(getObject());
}

xzjObject* UIContainerJavaDisplayManager::createPeer(DisplayManager*) { return createContainer().release(); }

void UIContainerJavaDisplayManager::attachPeer(DisplayManager*) {
    addToParentPeer(*this, addComponent, getObject());
    setSceneViewerParent(getObject(), Attached::yes);
}

void UIContainerJavaDisplayManager::detachPeer(DisplayManager*) {
    callPeer(*this, removeComponent, {parentPeerOf(getObject())});
    setSceneViewerParent(getObject(), Attached::no);
}

void UIContainerJavaDisplayManager::updatePeer(bool initial) {
    if (getPeer()) initial ? initializePeer() : setPeerPosition();
}

void UIContainerJavaDisplayManager::initializePeer() {
    backgroundColorChanged();
    positionChanged();
    sendInt("Visible", &DisplayManager::visibleChanged);
}

void UIContainerJavaDisplayManager::setPeerPosition() {
    if (!getPeer() || !getObject()) return;
    zkrect place = *getUiContainerPixelPosition(getObject());
    double position[4];
    pixelRectToPositionVector(getObject(), &place, position, true);
    sendPosition(*this, setPosition, position);
}

void UIContainerJavaDisplayManager::sendInt(const char* property, void (DisplayManager::*hook)(int)) {
    if (!getPeer() || !getObject()) return;
    const int value = goGetInt(getObject(), property);
    if (getObject()) (this->*hook)(value);
}

namespace {

class UIFlowContainerJavaDisplayManager final : public UIContainerJavaDisplayManager {
public:
    using UIContainerJavaDisplayManager::UIContainerJavaDisplayManager;

    void childAdded(QBInterface* child, void* clientData) override {
        if (neitherIsDestroyed(child)) addFlowChildConstraintProperties(child);
        ContainerDisplayManager::childAdded(child, clientData);
    }
    void childRemoved(QBInterface* child, void* clientData) override {
        if (neitherIsDestroyed(child)) removeFlowChildConstraintProperties(child);
        ContainerDisplayManager::childRemoved(child, clientData);
    }
    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override {
        return std::make_unique<UIFlowContainerDisplayManagerImpl>();
    }
};

class UIGridContainerJavaDisplayManager final : public UIContainerJavaDisplayManager {
public:
    using UIContainerJavaDisplayManager::UIContainerJavaDisplayManager;

    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override {
        return std::make_unique<UIGridContainerDisplayManagerImpl>();
    }
};

class UIJavaContainerJavaDisplayManager final : public UIContainerJavaDisplayManager {
public:
    using UIContainerJavaDisplayManager::UIContainerJavaDisplayManager;

    void visibleChanged(int) override {}  // whoever placed the component shows and hides it
    void opaqueChanged(int on) override {
        if (getObject() && uicontainerOkToRender(getObject(), 0)) callPeer(*this, setOpaque, {on != 0});
    }
    void layoutChanged() override {
        static_cast<UIJavaContainerDisplayManagerImpl*>(getLayoutImpl())->setJavaComponentPixelPosition(this);
    }
    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override {
        return std::make_unique<UIJavaContainerDisplayManagerImpl>();
    }

    xzjObject* createPeer(DisplayManager*) override { return createJavaContainer().release(); }
    void attachPeer(DisplayManager*) override {
        constexpr int behindAll = -1;
        callPeer(*this, addComponent, {parentPeerOf(getObject()), behindAll});
    }
    void initializePeer() override {
        UIContainerJavaDisplayManager::initializePeer();
        sendInt("Opaque", &DisplayManager::opaqueChanged);
    }
};

const qv::DisplayManagerEntry entries[] = {
    {qv::Toolkit::java, &UICONTAINER_object, qv::newManager<UIContainerJavaDisplayManager>},
    {qv::Toolkit::java, &UIFLOWCONTAINER_object, qv::newManager<UIFlowContainerJavaDisplayManager>},
    {qv::Toolkit::java, &UIGRIDCONTAINER_object, qv::newManager<UIGridContainerJavaDisplayManager>},
    {qv::Toolkit::java, &UIJAVACONTAINER_object, qv::newManager<UIJavaContainerJavaDisplayManager>},
};

}  // namespace
