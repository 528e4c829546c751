/*
 * Exchanges old handles inside a saved value for those of the new objects. Containers are walked
 * recursively down to their double arrays, where each number is looked up in the map. The first
 * hit makes a shared copy and later hits edit that copy, so a value without hits comes back as the
 * same pointer.
 */
#include "commands/saved_figure/handle_translation.h"

#include <algorithm>

#include "bridges/dictionary_bridge.h"
#include "bridges/saved_handles.h"
#include "commands/saved_figure/format.h"
#include "platform/core/saturate.h"
#include "platform/core/stack_guard.h"

using namespace qv::saved_figure;

namespace {

enum class Integers { stay, areHandles };

const dqArray_tag* remapNumbers(const dqArray_tag* value, const HandleMap& handles, Integers integers) {
    dqArray_tag* copy = nullptr;
    const double* numbers = dqReals(value);
    for (int i = 0, count = dqCount(value); i < count; ++i) {
        // In an array without marks a whole number may be plain data: 3 stays 3 even if the map
        // knows it, while 3.5 is looked up.
        if (integers == Integers::stay && numbers[i] == qv::saturate<int>(numbers[i])) continue;
        const auto found = handles.find(numbers[i]);
        if (found == handles.end() || !found->second) continue;
        if (!copy) copy = dqCreateSharedCopy(value);
        dqEditReals(copy)[i] = found->second.get()->handle;
    }
    return copy ? copy : value;
}

const dqArray_tag* remapDoubles(const dqArray_tag* value, const HandleMap& handles) {
    if (dqHasSparseStore(value)) return value;
    if (!dqHasImaginary(value)) return remapNumbers(value, handles, Integers::stay);
    const double* marks = dqImags(value);
    // One differing mark makes the array ordinary complex data, which must stay as it is.
    if (!std::all_of(marks, marks + dqCount(value), [](double mark) { return mark == qv::savedHandleMark; }))
        return value;
    const dqArray_tag* objects = handlesToQBDInterfaceArray(remapNumbers(value, handles, Integers::areHandles));
    return objects ? objects : value;
}

}  // namespace

const dqArray_tag* remapSavedHandles(const dqArray_tag* value, const HandleMap& handles) {
    if (stackIsLow()) raiseMessage(Message::invalidStruct);
    if (dqIs(value, dqDOUBLE)) return remapDoubles(value, handles);
    return qv::withContentsReplaced(value, [&](const dqArray_tag* part) { return remapSavedHandles(part, handles); });
}
