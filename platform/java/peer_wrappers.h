// Java peers as dictionary objects, on which the library listens to their events. The event data have one property,
// "JavaEvent", whose value is the xzjObject* of the PeerEvent, borrowed for as long as the event lasts.
#pragma once

#include "platform/java/bridge.h"

class QBInterface;

// Returns a new reference to the peer's interface, which is the same while one exists. Null for an object that is no
// com.tavrin.qv.peer.Peer. qbToHandleArray comes here for Java values.
QBInterface* xzjWrapper(xzjObject* peer);

// Makes the event's isFinished() true and runs what waits for its end. The delivery does this too when it is over.
void QKV_MarkEventFinished(xzjObject* event);
