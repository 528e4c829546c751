// Turns user input on a control or a table into events and callbacks.
#pragma once

#include "object_model/listeners/callbacks.h"
#include "object_model/values/owned_values.h"

class UI_EventRecord;

// What a peer reports. An action runs the Callback, an actionEvent only tells listeners in the dictionary. Tables have
// no action, and controls have no cells.
enum class ComponentEvent { action = 0, actionEvent = 1, keyPress = 2, keyRelease = 3, cellSelection = 4 };

// Runs just before a queued callback: the object's figure becomes the current one, with the object as its current
// object and the selection type of the click. Does nothing when the object has moved to another figure meanwhile.
void prepareQueuedControlCallback(GObject_tag*, void* record);
inline constexpr auto& prepareQueuedTableCallback = prepareQueuedControlCallback;

namespace qv::ui {

QBEventInfo* newActionEventInfo();

// Queues the callback in the named property, unless the object is being deleted. It may run at once.
void queueComponentCallback(GObject_tag*, const char* property, ArrayPtr eventData, CausedBy = CausedBy::other);
// Handles the three events that both classes have, and ignores the others. The figure handles a key first.
void fireCommonEvent(GObject_tag*, ComponentEvent, UI_EventRecord* key, QBEventInfo* actionEventInfo);

}  // namespace qv::ui
