// The life of a Java peer, and the listeners through which its events come back. A display manager derives virtually
// from DefaultJavaViewContainer and supplies createPeer, attachPeer, detachPeer, updatePeer and getEventMap. See
// peer_call.h for calling the peer.
#pragma once

#include <memory>
#include <vector>

#include "platform/java/calls.h"
#include "platform/objects/dictionary.h"
#include "ui/display_managers/java_peers.h"

class JavaEventListener : public QBListener {
public:
    JavaEventListener(QBInterface* source, QBEventInfo*, JavaEventHandler, JavaViewContainer&);
    bool eventFired(QBEvent*) override;

private:
    JavaEventHandler handler_;
    JavaViewContainer& view_;
};

// Null without a source, and when its class has no such event.
std::unique_ptr<JavaEventListener> addJavaEventListener(QBInterface* source, const char* eventName, JavaEventHandler,
                                                        JavaViewContainer&);
xzjObject* getJavaEventData(QBEvent*);                                   // borrowed for as long as the event lasts
void invokePeerActionHandler(JavaViewContainer&, xzjObject* javaEvent);  // calls onPeerAction

class DefaultJavaViewContainer : public JavaViewContainer {
public:
    DefaultJavaViewContainer() = default;
    DefaultJavaViewContainer(const DefaultJavaViewContainer&) = delete;
    ~DefaultJavaViewContainer() override;  // takes a peer down that is still there

    xzjObject* getPeer() const override { return peer_.get(); }
    void onPeerAction(xzjObject* javaEvent) override;  // calls performAction if the view is a display manager
    void createPeerView(DisplayManager* owner) override;
    void destroyPeerView(DisplayManager* owner) override;
    QBInterface* getPeerHandleInterface() override;
    bool canCreatePeer(DisplayManager*) override { return true; }
    bool shouldAttachPeer(DisplayManager*) override { return true; }
    void addEventListeners() override;
    void removeEventListeners() override;
    void startFireCallback() override;
    void stopFireCallback() override;

    virtual void setPeer(xzjObject*);  // takes the reference over

private:
    java::Ref peer_;
    QBInterfaceRef handleInterface_;
    std::vector<std::unique_ptr<JavaEventListener>> listeners_;  // one for each entry of the event map, or null
};
