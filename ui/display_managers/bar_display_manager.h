// What the display managers of menus, tool bars and tools share: the listeners on their object, and the walks over its
// children.
#pragma once

#include "ui/display_managers/hook_dispatch.h"

class BarDisplayManager : public DisplayManager {
public:
    using DisplayManager::DisplayManager;

    void childRemoved(QBInterface* child, void* clientData) override;  // removes the child's peer
    void attachOnce();                                                 // the first step of every render

protected:
    enum class ChildEvents { none, added, addedAndRemoved };

    void installObjectListeners(void* clientData, ChildEvents);
    void detach();  // deletes the listeners and the attachment

    void renderChildren();    // through childAdded, from the last child to the first, which is the display order
    void unrenderChildren();  // through childRemoved, from the first child to the last
    void renderBelow(DisplayManager* childManager);  // null is ignored

private:
    qv::ListenerPtr destroyedListener_, childAddedListener_, childRemovedListener_;
    bool wasAttached_ = false;
};
