// What a user may read below the error about a value: for which property it was, or what the property takes.
#pragma once

#include "object_model/properties/record.h"

namespace qv {
// Call it while the error of a refused value is on its way to the user.
void adviseOnValue(const char* error, const char* className, const PropertyRecord&);
}  // namespace qv
