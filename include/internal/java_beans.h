// Functions of peers/java/beans/ that the object model calls.
#pragma once

#include "include/internal/hook.h"

struct GObject_tag;

// Lets get and set work on plain Java objects. Does not start the Java machine.
inline constinit qv::Hook<void()> registerJavaObjectConverter;
// True if the object wraps a Java object that already existed.
inline constinit qv::Hook<bool(const GObject_tag*)> isBeanForJavaObject;
