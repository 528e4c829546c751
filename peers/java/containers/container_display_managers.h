// The display managers of containers in Java frames that use QV2. A container gets a Swing panel there only while its
// figure is open in the layout tool; in all other figures the library paints it (peers/native/containers/).
#pragma once

#include "peers/java/java_view_container.h"
#include "ui/display_managers/container_display_manager.h"

class UIContainerJavaDisplayManager : public ContainerDisplayManager, public virtual DefaultJavaViewContainer {
public:
    using ContainerDisplayManager::ContainerDisplayManager;

    void render(DisplayManager* parent) override;
    void unrender(DisplayManager* parent) override;
    bool isRendered() const override { return getPeer(); }
    void backgroundColorChanged() override;
    void positionChanged() override;
    void visibleChanged(int on) override;
    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override;

    bool canCreatePeer(DisplayManager*) override;
    xzjObject* createPeer(DisplayManager*) override;
    void attachPeer(DisplayManager*) override;
    void detachPeer(DisplayManager*) override;
    void updatePeer(bool initial) override;
    virtual void initializePeer();
    JavaEventMap getEventMap() override { return {}; }

protected:
    // Calls a hook with the present value of a property, unless the peer is gone: reads and hooks run user code.
    void sendInt(const char* property, void (DisplayManager::*hook)(int));

private:
    void setPeerPosition();
    void renderChildren();

    bool peerRequested = false;  // by a render, whether or not a peer could be made then
};
