// The fields of ApplicationData, which programs keep on an object under names of their own.
#pragma once

#include "object_model/graphics_object.h"

namespace qv {

const dqArray_tag* applicationField(const GObject_tag*, const char* name);     // null for none
void setApplicationField(GObject_tag*, const char* name, dqArray_tag* value);  // takes the value over
void removeApplicationField(GObject_tag*, const char* name);                   // nothing for none

}  // namespace qv
