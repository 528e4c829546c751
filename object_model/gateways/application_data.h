// Access to the fields of an object's ApplicationData.
#pragma once

#include "object_model/graphics_object.h"

namespace qv {

const dqArray_tag* applicationField(const GObject_tag*, const char* name);     // null for a missing field
void setApplicationField(GObject_tag*, const char* name, dqArray_tag* value);  // takes ownership of the value
void removeApplicationField(GObject_tag*, const char* name);                   // ignores a missing field

}  // namespace qv
