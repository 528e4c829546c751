// The display manager of the uicontainer family, without a toolkit: it builds and takes down the peers of children as
// they come and go, and announces changes of the container's size.
#pragma once

#include "ui/display_managers/container_strategies.h"

class ContainerDisplayManager : public DisplayManager {
public:
    using DisplayManager::DisplayManager;

    void render(DisplayManager* parent) override;  // attaches at the first call; subclasses then build the peer
    void unrender(DisplayManager*) override {}
    void attachToObject(void* clientData) override;
    void positionChanged(QBInterface*, void*, void*) override;
    void positionChanging(QBInterface*, void*, void*) override;
    void objectDestroyed(QBInterface* source, void* clientData) override;
    void childAdded(QBInterface* child, void* clientData) override;
    void childRemoved(QBInterface* child, void* clientData) override;

    virtual void installListeners(void* clientData);
    virtual void installChildListeners(void* clientData);
    virtual void registerLayoutListeners(void* clientData);
    virtual void addPreSetListeners(void*) {}
    virtual void addPostSetListeners(void*) {}
    virtual void setChildrenShown(int /*shown*/) {}  // the peers of all descendants
    virtual void adjustInnerRect(zkrect*) {}         // takes border and title away from the pixel rectangle
    virtual void layoutChanged() {}
    virtual std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() = 0;

    ContainerDisplayManagerImpl* getLayoutImpl();
    PropertyMap_tag* getLayoutPropertyMap() { return getLayoutImpl()->getClassPropertyMap(); }
    // ResizeEvent, ResizeFcn and ResizeEventInternal. Returns whether the container is still alive.
    bool firePositionResize(bool sizeChanged);

protected:
    bool neitherIsDestroyed(QBInterface* child) const;
    void invalidateContainer();  // at no cost when that has been done since the last drawing

private:
    qv::ListenerPtr destroyedListener, childAddedListener, childRemovedListener;
    std::unique_ptr<ContainerDisplayManagerImpl> layoutImpl;
    bool listenersInstalled = false;
    zkrect preSetRect = {};  // before the set under way; between sets, the rectangle that was announced last
};

ContainerDisplayManager* uicontainerGetDisplayManager(GObject_tag* container);  // null without one
