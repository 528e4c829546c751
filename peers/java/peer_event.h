// What a peer's event carries (PeerEvent.java): `peerEvent::getRow(javaEvent).toInt()`.
#pragma once

#include "platform/java/calls.h"

namespace qv::javaPeers::peerEvent {

// The array and object results below come back as references, which can be null, unlike the int,
// char and boolean ones.
inline constexpr char type[] = "com/tavrin/qv/peer/PeerEvent";

// Keys
inline java::StaticField keyPressed(type, "KEY_PRESSED", "I");
// Both key constants are ints like the result of getID, so an event's ID can be compared with them
// directly.
inline java::StaticField keyReleased(type, "KEY_RELEASED", "I");
inline java::Method getID(type, "getID", "()I");
inline java::Method getKeyCode(type, "getKeyCode", "()I");
// A Java char is one UTF-16 unit, so a character beyond U+FFFF does not fit in it.
inline java::Method getKeyChar(type, "getKeyChar", "()C");
inline java::Method getModifiers(type, "getModifiers", "()I");

// Controls and tools
inline java::Method getControlValue(type, "getControlValue", "()[D");
inline java::Method getControlString(type, "getControlString", "()[Ljava/lang/String;");
inline java::Method getSelectionType(type, "getSelectionType", "()I");
inline java::Method getState(type, "getState", "()Z");

// Tables
inline java::Method getRow(type, "getRow", "()I");
inline java::Method getColumn(type, "getColumn", "()I");
// Declared as a plain Object, so the caller has to find out the class of the value before
// converting it.
inline java::Method getValue(type, "getValue", "()Ljava/lang/Object;");
inline java::Method getSelectedIndicesCount(type, "getSelectedIndicesCount", "()I");
inline java::Method getSelectedIndicesArray(type, "getSelectedIndicesArray", "()[I");

}  // namespace qv::javaPeers::peerEvent
