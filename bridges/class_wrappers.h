// Wrappers of graphics objects in the class object system. Not built yet: objects get none, and notifications go
// nowhere.
#pragma once

#include "object_model/graphics_object.h"

inline void createVZOWrapper(GObject_tag*) {}
inline void destroyVZOWrapper(GObject_tag*) {}
inline void setQflvzoDoubleConversion(bool) {}  // whether scripts may use wrappers in place of handles
