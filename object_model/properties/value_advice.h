// What a user may read below the error about a value: for which property it was, what the property takes, or that the
// value is missing.
#pragma once

#include "object_model/properties/record.h"

namespace qv {
// Call it while the error of a refused value is on its way to the user.
void adviseOnValue(const char* error, const char* className, const PropertyRecord&);
// Likewise for the error of a command whose arguments may end with the name of a property.
void adviseOnMissingValue(int classId, int argumentCount, dqArray_tag* const* arguments);
bool isPropertyName(int classId, const dqArray_tag*);  // a whole name, in any case
}  // namespace qv
