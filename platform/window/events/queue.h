// The queue between those who make events and the loop that delivers them. For the sources of this layer.
#pragma once

#include <functional>
#include <optional>

#include "platform/window/events/events.h"

void queueEvent(UI_EventRecord);
void queueDeviceEvent(UI_EventRecord);  // of a real pointer or keyboard: it may take the place of the one before
void queueCall(std::function<void()> call, const void* owner);  // runs after the toolkit has returned
void forgetCallsOf(const void* owner);
void forgetEventsOf(const WinRec*);  // its window dies

// Taking out. Entries are numbered as they arrive, so that the loop can stop before those that its handlers add.
bool queueIsEmpty();
uint64_t newestEntry();
bool deliverNext(uint64_t upTo);  // runs one entry; false when there is none as old as that
void deliverNewerThan(uint64_t);  // runs those entries now, ahead of the older ones
bool geometryComesNext();
bool isPress(const UI_EventRecord&);  // of a key or a button
bool pressComesNext();
void processOneEventButPresses();     // as ws_ProcessOneEventBlocking, for somebody who takes the press himself
void dispatchEvent(UI_EventRecord&);  // to the hooks of its window
// The first such event, undelivered
std::optional<UI_EventRecord> takeEvent(const std::function<bool(const UI_EventRecord&)>& wanted);

struct PointerState {  // as far as events were delivered
    int x = 0, y = 0;  // screen pixels
    unsigned buttons = 0;
};
PointerState& pointerState();
void notePointer(const UI_EventRecord&);

void throwKeptError();  // what ws_RunHandler kept, once the toolkit has returned
