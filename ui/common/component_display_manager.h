// What the display managers of controls and tables have in common, whatever the toolkit.
#pragma once

#include <span>

#include "ui/display_managers/hook_dispatch.h"

class ComponentDisplayManager : public DisplayManager {
public:
    using DisplayManager::DisplayManager;

    // Detaches from the object, so that no more hooks run. The peer is left as it is.
    void objectDestroyed(QBInterface* source, void* clientData) override;

    virtual int getSelectionType() = 0;  // of the last click on the peer: a FigureSelectionType
    virtual void updateFont() = 0;       // these two send the object's current value to the peer again
    virtual void updatePosition() = 0;
    virtual void requestFocus() = 0;
    virtual void stackPeers(GObject_tag* /*figure*/) {}  // all peers of the figure that this one lies in
    virtual void getPrintImage(int nlhs, dqArray_tag** plhs) = 0;
    virtual void getComponentBounds(double /*bounds*/[4]) {}  // the peer's own x, y, width and height
    virtual void keyEvent(void* eventData) = 0;               // in the toolkit's own form, as for performAction

    // Returns the object's rectangle in window pixels, and records it as the peer's position.
    zkrect placeForPeer();
    const zkrect& placeOfPeer() const { return placeOfPeer_; }
    // The part of it that the containers around the object do not cut off. It may be empty.
    const zkrect& shownPart() const { return shownPart_; }
    // Calls updatePosition if this differs from the peer's position. Containers move their children without an event.
    void followPlace(const zkrect& place);

protected:
    void attach(void* clientData, std::span<const qv::PropertyHook> hooksOfClass);

private:
    qv::ListenerPtr destroyedListener;
    zkrect partOf(const zkrect& place);

    zkrect placeOfPeer_ = {}, shownPart_ = {};
};
