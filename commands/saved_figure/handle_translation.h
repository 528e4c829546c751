// Objects that are read get new handles. This replaces the old ones inside saved values.
#pragma once

#include <unordered_map>

#include "object_model/object_ref.h"

namespace qv::saved_figure {
using HandleMap = std::unordered_map<double, ObjectRef>;  // from the saved handle to the new object
}

// Returns the value itself when it holds no handles, and otherwise a changed temporary copy.
const dqArray_tag* remapSavedHandles(const dqArray_tag* value, const qv::saved_figure::HandleMap&);
