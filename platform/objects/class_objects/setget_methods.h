// The methods of the built-in class "qvsetget": get(object, name) and set(objects, name, value, ...). Names are exact.
#pragma once

#include <vector>

#include "platform/objects/class_objects/classes.h"

namespace vzob {

std::vector<VZOMethodBase*> newSetGetMethods();  // the caller owns them

}  // namespace vzob
