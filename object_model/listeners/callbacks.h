// Runs the callbacks of objects. While the callback of an object with Interruptible off is running, others are queued
// or dropped, according to their BusyAction. As soon as callbacks may run again, the queue comes first. The argument
// and the event data are always taken over and released.
#pragma once

#include "object_model/graphics_object.h"

using InternalFunction = void(GObject_tag*, void* argument);  // runs before the callback value
using FreeArgument = void(GObject_tag*, void* argument);      // null selects utFree; a deleted object is null

namespace qv {
// What the user did: pressed a button, tool, menu item or key, or something that brings a new value or text. The second
// press of two may have come before the modal window that the first one opens. It must not open the window once more,
// while a new value always has to run its callback.
enum class CausedBy { other, press };
bool hasOpenedModalWindow(GObject_tag*);  // its last callback has, and the window is still in front of its figure
}  // namespace qv

// Returns the callback depth, which is 0 outside callbacks.
int goQueueCallback(GObject_tag*, QCallback*, const char* name, InternalFunction*, void* argument, FreeArgument*,
                    dqArray_tag* eventData, qv::CausedBy = qv::CausedBy::other);
void goRunCreateFcn(GObject_tag*);
int goCallbackDepth();  // the number of nested callbacks that are running

namespace qv {
// Within its scope, callbacks run even inside a non-interruptible one. Commands that wait for events use it.
class CallbacksAllowed {
public:
    CallbacksAllowed();
    ~CallbacksAllowed();
    CallbacksAllowed(const CallbacksAllowed&) = delete;

private:
    bool wasBusy_;
};
}  // namespace qv
