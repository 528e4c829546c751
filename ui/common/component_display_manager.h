// What the display managers of controls and tables have in common, whatever the toolkit.
#pragma once

#include <span>

#include "ui/display_managers/hook_dispatch.h"

class ComponentDisplayManager : public DisplayManager {
public:
    using DisplayManager::DisplayManager;

    // Ends the hooks. The peer is not touched.
    void objectDestroyed(QBInterface* source, void* clientData) override;

    virtual int getSelectionType() = 0;  // of the last click on the peer: a FigureSelectionType
    virtual void updateFont() = 0;       // these two give the peer the object's present value again
    virtual void updatePosition() = 0;
    virtual void requestFocus() = 0;
    virtual void getPrintImage(int nlhs, dqArray_tag** plhs) = 0;
    virtual void getComponentBounds(double /*bounds*/[4]) {}  // the peer's own x, y, width and height
    virtual void keyEvent(QBInterface* source, void* clientData, void* eventData) = 0;

    // Returns the object's rectangle in window pixels, and notes that the peer is given it.
    zkrect placeForPeer();
    // Calls updatePosition when the peer has another place than this. Containers move their children without an event.
    void followPlace(const zkrect& place);

protected:
    void attach(void* clientData, std::span<const qv::HookBinding> hooksOfClass);

private:
    qv::ListenerPtr destroyedListener;
    zkrect placeOfPeer_ = {};
};

struct PropertyMap_tag;
