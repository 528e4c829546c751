// The field `properties` of a saved object: which values go into it, and how they come back.
#pragma once

#include "object_model/object_ref.h"

// A struct of the values that the object would not get from its defaults; null when there are none. `depth` is the
// number of steps from the object up to the top of the saved tree.
dqArray_tag* getSavedProperties(const qv::ObjectRef&, int depth);

// These two skip unknown names and refused values. `properties` may be null.
void applySavedDefaults(const qv::ObjectRef&, const dqArray_tag* properties);
namespace qv::saved_figure {
void setSavedValues(const ObjectRef&, const dqArray_tag* properties);
void setByCommand(const ObjectRef&, const char* name, dqArray_tag* value);  // as the command set does
}  // namespace qv::saved_figure
