// What the files about keys and about the pointer share: key_events.cpp, pointer_events.cpp.
#pragma once

#include "platform/window/events/queue.h"
#include "platform/window/x11/motif_peer.h"

int modifiersOf(unsigned state);                         // as the layer's EventModifier
void queueNative(UI_EventRecord&, const XEvent&, Time);  // with the event that it was made from
void queueFigureKey(const ZjrXWindow*, const XEvent&);   // for the figure, whatever widget the event names
