// The abstract interface of the owner of a Java peer. Java display managers derive from it
// through DefaultJavaViewContainer in peers/java/java_view_container.h.
#pragma once

#include <map>
#include <string>

#include "platform/java/bridge.h"

class DisplayManager;
class JavaViewContainer;
class QBInterface;
struct GObject_tag;

// The event is borrowed. A view that is a display manager stays in memory until the handler returns.
using JavaEventHandler = void (*)(JavaViewContainer& view, xzjObject* javaEvent);
using JavaEventMap = std::map<std::string, JavaEventHandler>;

// `owner` is the display manager of the parent, or null.
class JavaViewContainer {
public:
    virtual ~JavaViewContainer() = default;

    virtual xzjObject* getPeer() const = 0;  // borrowed; null without one
    virtual void onPeerAction(xzjObject* javaEvent) = 0;
    virtual void createPeerView(DisplayManager* owner) = 0;   // creates and attaches a peer, with its listeners
    virtual void destroyPeerView(DisplayManager* owner) = 0;  // undoes createPeerView
    virtual QBInterface* getPeerHandleInterface() = 0;        // on which the peer's events arrive; borrowed
    virtual bool canCreatePeer(DisplayManager* owner) = 0;
    virtual xzjObject* createPeer(DisplayManager* owner) = 0;  // a new reference, or null
    virtual bool shouldAttachPeer(DisplayManager* owner) = 0;
    virtual void attachPeer(DisplayManager* owner) = 0;
    virtual void detachPeer(DisplayManager* owner) = 0;
    virtual void updatePeer(bool initial) = 0;  // initial: send all properties
    virtual void addEventListeners() = 0;
    virtual void removeEventListeners() = 0;
    virtual JavaEventMap getEventMap() = 0;
    virtual void startFireCallback() = 0;
    virtual void stopFireCallback() = 0;
};

JavaViewContainer* javaViewOf(DisplayManager*);  // null for null and for a manager that is not a Java one

// The peer that receives the children of an object: the figure's for a figure and for a container without QV2, else the
// object's own. Borrowed; null outside a Java frame and for an object without a peer.
xzjObject* getContainerJavaPeer(GObject_tag*);
inline constexpr auto& lookupContainerJavaPeer = getContainerJavaPeer;
