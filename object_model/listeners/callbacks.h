// Runs the callbacks of objects, one at a time: while one of an object with Interruptible off runs, others wait or
// are dropped, as their BusyAction says. Every function takes the argument and the event data over, on every path.
#pragma once

#include "object_model/graphics_object.h"

using InternalFunction = void(GObject_tag*, void* argument);  // runs before the callback value
using FreeArgument = void(GObject_tag*, void* argument);      // null stands for utFree; the object may be null by then

int goEvaluateCallback(GObject_tag*, QCallback*, const char* name, InternalFunction*, void* argument, FreeArgument*,
                       dqArray_tag* eventData);
// now: 0 ran, 2 raised an error, 3 debugger quit, 4 interrupted
int goQueueCallback(GObject_tag*, QCallback*, const char* name, InternalFunction*, void* argument, FreeArgument*,
                    dqArray_tag* eventData);
void goRunCreateFcn(GObject_tag*);
int goCallbackDepth();        // callback values being evaluated
void goRunQueuedCallbacks();  // those that waited behind a directly run one; the event pump calls it at depth 0

namespace qv {
// While one exists, callbacks run at once even inside one that is not to be interrupted: for commands that wait.
class CallbacksAllowed {
public:
    CallbacksAllowed();
    ~CallbacksAllowed();
    CallbacksAllowed(const CallbacksAllowed&) = delete;

private:
    bool wasBusy_;
};
}  // namespace qv
