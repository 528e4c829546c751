// Creates object trees from the structure that handle2struct returns. Defined in commands/saved_figure/reader.cpp.
#pragma once

#include <vector>

#include "include/value_types.h"

struct dqArray_tag;

namespace qv {
enum class SavedHandles { keep, convert };  // handles inside property values
enum class SavedObjects { serializable, all };
}  // namespace qv

// Returns the handles of the new top-level objects, in the order of the elements. There is one parent for all elements
// or one for each; null handles mean the root. `instance` is the host instance to hold while CreateFcns run, or null.
// An error deletes what was created.
std::vector<double> createObjectsFromStruct(const dqArray_tag* saved, const HandleList& parents, qv::SavedHandles,
                                            qv::SavedObjects, void* instance);
