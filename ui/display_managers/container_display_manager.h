// The toolkit-independent base of a container's display manager. It creates and removes the peers of children when they
// are added and removed, and sends the resize events.
#pragma once

#include "ui/display_managers/container_strategies.h"

class ContainerDisplayManager : public DisplayManager {
public:
    using DisplayManager::DisplayManager;

    void render(DisplayManager* parent) override;  // attaches at the first call; subclasses then build the peer
    void unrender(DisplayManager*) override {}
    void attachToObject(void* clientData) override;
    void positionChanged() override;
    void positionChanging() override;
    void objectDestroyed(QBInterface* source, void* clientData) override;
    void childAdded(QBInterface* child, void* clientData) override;
    void childRemoved(QBInterface* child, void* clientData) override;

    virtual void installListeners(void* clientData);
    virtual void installChildListeners(void* clientData);
    virtual void registerLayoutListeners(void* clientData);
    virtual void addPreSetListeners(void*) {}
    virtual void addPostSetListeners(void*) {}
    enum class Depth { children, descendants };
    virtual void setChildrenShown(int /*shown*/, Depth = Depth::descendants) {}  // shows or hides their peers
    virtual void adjustInnerRect(zkrect*) {}  // subtracts border and title from the pixel rectangle
    virtual void fitTitleToHeight() {}        // its font may be a fraction of the container's height; runs listeners
    virtual void layoutChanged() {}
    virtual std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() = 0;

    ContainerDisplayManagerImpl* getLayoutImpl();
    // Sends ResizeEvent, runs ResizeFcn and sends ResizeEventInternal. Returns whether the container is still alive.
    bool firePositionResize(bool sizeChanged);

protected:
    bool neitherIsDestroyed(QBInterface* child) const;
    void invalidateContainer();  // does nothing if it is invalidated already

private:
    qv::ListenerPtr destroyedListener, childAddedListener, childRemovedListener;
    std::unique_ptr<ContainerDisplayManagerImpl> layoutImpl;
    bool listenersInstalled = false;
    zkrect preSetRect = {};  // the rectangle before the current set, or else at the last positionChanged
};

ContainerDisplayManager* uicontainerGetDisplayManager(GObject_tag* container);  // null without one
