/*
 * Connects a view to its Java peer: creates and attaches the peer, listens to its events and takes
 * all of this down again. A peer is set first, then attached, and listeners are added last;
 * destruction runs the other way. The event map pairs event names with handlers, and each listener
 * calls its handler with the container and the Java event. Listeners are registered on the
 * interface object of the peer's handle, which is found through the interpreter and kept until the
 * peer changes.
 */
#include "peers/java/java_view_container.h"

#include "platform/core/script/interpreter.h"
#include "platform/java/host_values.h"
#include "ui/display_managers/display_manager.h"

namespace {

constexpr char peerClass[] = "com/tavrin/qv/peer/Peer";
java::Method discard(peerClass, "discard", "()V");
java::Method startFiring(peerClass, "startFireCallback", "()V");
java::Method stopFiring(peerClass, "stopFireCallback", "()V");

}  // namespace

JavaEventListener::JavaEventListener(QBInterface* source, QBEventInfo* event, JavaEventHandler handler,
                                     JavaViewContainer& view)
    : handler_(handler), view_(view) {
    constexpr int javaPeerListener = 1024;
    setKind(javaPeerListener);
    // Registration happens in the constructor, so events can arrive as soon as it has run.
    source->addListener(source, event, this);
}

bool JavaEventListener::eventFired(QBEvent* event) {
    // An event from a source that is already destroyed counts as handled, and the handler isn't
    // called.
    if (event->getSource()->getLifeState() == QB_DESTROYED) return true;
    // This guard is a local variable and not a member, so it can still end properly after the
    // handler has deleted the listener. For the same reason no member may be used after the call.
    const DisplayManager::Use use(dynamic_cast<DisplayManager*>(&view_));
    handler_(view_, getJavaEventData(event));  // may delete this listener
    return true;
}

std::unique_ptr<JavaEventListener> addJavaEventListener(QBInterface* source, const char* eventName,
                                                        JavaEventHandler handler, JavaViewContainer& view) {
    // A missing source or an unknown event name gives null instead of a listener.
    QBEventInfo* event = source ? source->getDatabaseClass()->getEvent(eventName) : nullptr;
    return event ? std::make_unique<JavaEventListener>(source, event, handler, view) : nullptr;
}

xzjObject* getJavaEventData(QBEvent* event) {
    QBInterface* data = event->getEventData();
    QBPropInfo* property = data->getProperty("JavaEvent");
    // Gives null if the event data has no such property, so handlers must expect a null event.
    return property ? static_cast<xzjObject*>(qbiGet(data, property, 1, nullptr)) : nullptr;
}

void invokePeerActionHandler(JavaViewContainer& view, xzjObject* javaEvent) { view.onPeerAction(javaEvent); }

// The subclass is gone by now, so the peer removes itself from its parent.
DefaultJavaViewContainer::~DefaultJavaViewContainer() { discard(peer_.get()); }

void DefaultJavaViewContainer::onPeerAction(xzjObject* javaEvent) {
    // A container that isn't also a DisplayManager ignores the action.
    if (auto* manager = dynamic_cast<DisplayManager*>(this)) manager->receiveAction(javaEvent);
}

void DefaultJavaViewContainer::createPeerView(DisplayManager* owner) {
    if (!canCreatePeer(owner)) return;
    setPeer(createPeer(owner));
    // If createPeer gives null, the tests of peer_ skip every later step. Listeners come last, so
    // firing starts only after the peer has been updated and, where wanted, attached.
    if (peer_) updatePeer(true);
    if (peer_ && shouldAttachPeer(owner)) attachPeer(owner);
    if (peer_) addEventListeners();
}

void DefaultJavaViewContainer::destroyPeerView(DisplayManager* owner) {
    // This has to come before the peer is cleared, because stopping the callbacks is a call on the
    // peer.
    removeEventListeners();
    detachPeer(owner);
    setPeer(nullptr);
}

void DefaultJavaViewContainer::setPeer(xzjObject* peer) {
    if (peer == peer_.get()) return;
    // The kept interface belongs to the old peer. If it weren't cleared, getPeerHandleInterface
    // would return it for the new one.
    handleInterface_ = QBInterfaceRef();
    peer_ = java::Ref(peer);
    getPeerHandleInterface();
}

QBInterface* DefaultJavaViewContainer::getPeerHandleInterface() {
    // Returns the kept interface, or null if there is no peer, without calling the interpreter.
    if (!peer_ || handleInterface_.get()) return handleInterface_.get();
    const dqCallFrame frame;
    // The array gets a global reference of its own, so peer_ keeps the one it owns.
    dqArray_tag* arguments[] = {dqMakeText("handle"), jObject2qJava(xzjNewGlobalRef(peer_.get()))};
    dqArray_tag* handle = nullptr;
    // If the call fails or returns nothing, the interface stays empty and the next call tries
    // again.
    if (inCallFcnWithTrap(1, &handle, 2, arguments, "builtin") == 0 && handle)
        handleInterface_ = QBInterfaceRef(static_cast<QBInterface*>(dqObjectAt(handle, 0)));
    return handleInterface_.get();
}

void DefaultJavaViewContainer::addEventListeners() {
    // Clearing first keeps a second call from leaving two listeners for the same event.
    listeners_.clear();
    for (const auto& [name, handler] : getEventMap())
        listeners_.push_back(addJavaEventListener(getPeerHandleInterface(), name.c_str(), handler, *this));
    startFireCallback();
}

void DefaultJavaViewContainer::removeEventListeners() {
    // An empty list means that firing was never started or has already been stopped, so a
    // container without a peer can be destroyed without a call on it.
    if (listeners_.empty()) return;
    stopFireCallback();
    listeners_.clear();
}

void DefaultJavaViewContainer::startFireCallback() {
    // Without entries in the event map there is nobody to fire for, and the peer isn't told to
    // start.
    if (!listeners_.empty()) startFiring(peer_.get());
}

void DefaultJavaViewContainer::stopFireCallback() { stopFiring(peer_.get()); }
