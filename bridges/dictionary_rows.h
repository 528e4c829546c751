// Rows for properties that a class table does not have, because the dictionary converts and stores their values.
#pragma once

#include "object_model/properties/rows.h"

namespace qv {
PropertyRow rowOfWrappedProperty(QBPropInfo*);  // on the wrapper of a plain dictionary object
PropertyRow rowOfAddedProperty(QBPropInfo*);    // on the graphics object that has it
}  // namespace qv
