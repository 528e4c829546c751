// What menus, tool bars and tools share: their creation command, their callbacks and methods.
#pragma once

#include "object_model/listeners/callbacks.h"
#include "object_model/object_creation.h"
#include "object_model/values/owned_values.h"
#include "ui/ui_object.h"
#include "ui/ui_rows.h"

namespace qv::ui {

// name([parent,] pairs...). A leading argument that cannot be the parent raises "ZEVRA:<name>:BadHandle" with the given
// text. Without a text the command takes no leading argument.
void runBarCommand(CreationCommand, const char* badParentText, int nlhs, dqArray_tag** plhs, int nrhs,
                   dqArray_tag** prhs);

// Queues a callback with empty event data.
void queuePlainCallback(GObject_tag*, const CallbackPtr&, const char* name, InternalFunction* prepare = nullptr);

// These objects are shown by their peers: renderers do not draw them, and hit tests do not find them.
inline constexpr GObjectMethodTable barMethods = {
    .transform = [](GObject_tag*, int, DepthSortEntry*) -> TransformedData* { return nullptr; },
    .destroy = uiObjectDestroy,
    .objectInRect = [](GObject_tag*, const zkrect*) { return false; },
    .render = uiObjectRender,
    .zBufferRenderer = uiObjectZBufferRender,
    .okToRender = [](GObject_tag*, int) { return false; },
};

}  // namespace qv::ui

// Makes the object's figure the current one. Runs right before the callback of a menu or a clicked tool.
InternalFunction prepareQueuedMenuCallback;
