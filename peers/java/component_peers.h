// What the Java display managers of controls and tables share; containers use the part about the parent's peer.
// The Java side is InputPeer.java.
#pragma once

#include <array>
#include <functional>
#include <optional>

#include "peers/java/peer_call.h"
#include "ui/common/component.h"
#include "ui/common/component_events.h"

// The size in points of the object's font, after its height reference has been set to the object's height.
double getJavaFontSize(GObject_tag*);

namespace qv::javaPeers {

// In the layout tool always; else only for an object that is visible, with QV2 up to its figure.
bool mayHavePeer(GObject_tag*);

// Returns the peer of the object's container, or that of the figure if the container has none. It is borrowed.
xzjObject* parentPeerOf(GObject_tag*);
// Left, lower edge, width and height in pixels of that peer, y down.
std::array<double, 4> positionForPeer(ComponentDisplayManager&);
void addToParentPeer(JavaViewContainer&, java::Method&, GObject_tag*);  // the method takes (parent, index)
void stackPeersOf(GObject_tag* figure);                                 // the first of its Children on top

// The font that a peer has. Its size in points is part of it, since normalized units follow the object's height.
class SentFont {
public:
    void send(JavaViewContainer&, java::Method&, GObject_tag*);  // unless the peer has it already
    double note(GObject_tag*);  // for a font that is sent in another way; returns its size
    void forget() { font_.reset(); }

private:
    std::optional<dqFont> font_;
    double points_ = 0;
};

// Tells a peer which part of its place the containers around the object leave to it, after its position was sent.
class SentPart {
public:
    void send(JavaViewContainer&, const ComponentDisplayManager&);  // unless the peer knows it already
    void forget() { part_.reset(); }

private:
    std::optional<zkrect> part_;  // from the corner of its place; none for all of it
};

// Stores a QVRectangle in pixels as the object's Extent, in its Units. Does nothing for null.
void storeExtent(GObject_tag*, xzjObject* rectangle);
void printPeer(JavaViewContainer&, GObject_tag*, dqArray_tag** result);  // does nothing without a peer

// For keyEvent: reads a "UicontrolKey" event, passes it to `fire` as a press or a release, and marks it finished.
void fireKeyEvent(JavaViewContainer&, xzjObject* javaEvent,
                  const std::function<void(ComponentEvent, UI_EventRecord*)>& fire);

}  // namespace qv::javaPeers
