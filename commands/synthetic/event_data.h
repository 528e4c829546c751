// The event data that a script gives to qvsend, checked and turned into a window event.
#pragma once

#include "object_model/object_ref.h"
#include "platform/window/events/events.h"

namespace qv::synthetic {

enum class EventKind { none, buttonDown, buttonMotion, buttonUp, scrollWheel, keyDown, keyUp };

[[noreturn]] void refuse(const char* identifier, const std::string& text);

// Runs user code when the object is a figure, whose CurrentPoint converts the point.
UI_EventRecord eventFromData(EventKind, const dqArray_tag* data, const ObjectRef& object);

}  // namespace qv::synthetic
