// Handle objects inside saved values. qbdConvertHandlesInArray (dictionary_bridge.h) encodes them; the functions here
// help to restore them.
#pragma once

#include <bit>
#include <functional>

struct dqArray_tag;
struct PropertyRecord;

// Handle objects for all elements of a double array, whatever the switch "DoubleHandles" says. An element that names no
// object is empty.
dqArray_tag* handlesToQBDInterfaceArray(const dqArray_tag* handles);
PropertyRecord* qbdGetAxesCameraPositionModeRecord();

namespace qv {

// In saved values a handle object is a complex number: the handle, and this as its imaginary part.
inline constexpr double savedHandleMark = std::bit_cast<double>(0x7E7868608BF02A05);

// Passes the cells of a cell, the fields of a struct or the captured values of a function handle through `replace`,
// which returns its argument or a new array. Returns the value itself when nothing was replaced, and else a copy.
const dqArray_tag* withContentsReplaced(const dqArray_tag* value,
                                        const std::function<const dqArray_tag*(const dqArray_tag*)>& replace);

}  // namespace qv
