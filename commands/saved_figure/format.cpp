/*
 * Checks that the struct tree of a saved figure has the expected shape, and offers small helpers
 * for messages, handles and options. validateFigFileStruct goes down one level of children per
 * call and raises the same message for whatever does not fit.
 */
#include "commands/saved_figure/format.h"

#include "bridges/dictionary_bridge.h"
#include "include/library_exception.h"
#include "object_model/gateways/gateways.h"
#include "platform/core/name_case.h"
#include "platform/core/stack_guard.h"

namespace qv::saved_figure {
namespace {

constexpr int catalogueBase = 48 * 65536;
// Drawing and deleting a tree recurse too, and take more stack for a level than the check does.
constexpr int deepestTree = 1000;

bool hasTheFields(const dqArray_tag* saved) {
    // The known fields must come first and in their order; others may follow them.
    if (!dqIs(saved, dqSTRUCT) || dqFieldCount(saved) < fieldCount) return false;
    for (int k = 0; k < fieldCount; ++k)
        if (std::string_view(dqFieldNameAt(saved, k)) != fieldNames[k]) return false;
    return true;
}

bool holdsValuesOfTheRightKind(const Element& element) {
    const auto holds = [&](const char* name, dqClassID kind) {
        const dqArray_tag* value = element.field(name);
        return !dqHoldsNothing(value) && dqIs(value, kind) && !dqHasSparseStore(value);
    };
    // An empty value passes whatever its class is.
    const auto mayHold = [&](const char* name, dqClassID kind) {
        return dqHoldsNothing(element.field(name)) || holds(name, kind);
    };
    return holds("type", dqCHAR) && holds("handle", dqDOUBLE) && mayHold("properties", dqSTRUCT) &&
           mayHold("special", dqDOUBLE);
}

}  // namespace

void raiseMessage(Message message) { throw new CQVException(catalogueBase + static_cast<int>(message)); }

ObjectRef objectWithHandle(double handle) { return ObjectRef(graphicsObjectOf(qvHandleToQBInterface(handle))); }

bool isOption(const dqArray_tag* argument, std::string_view option) { return nameStartsWith(textOf(argument), option); }

}  // namespace qv::saved_figure

void validateFigFileStruct(const dqArray_tag* saved, int depth) {
    using namespace qv::saved_figure;
    // Depth and stack are tested before anything is read, so a tree that is too deep ends in an
    // error and not in a stack overflow. Depth 1000 passes and 1001 does not.
    if (depth > deepestTree || stackIsLow() || !hasTheFields(saved)) raiseMessage(Message::invalidStruct);
    for (int i = 0; i < dqCount(saved); ++i) {
        const Element element = {saved, i};
        if (!holdsValuesOfTheRightKind(element)) raiseMessage(Message::invalidStruct);
        // The call also checks that the children are a struct at all. An empty field ends the
        // branch.
        if (!dqHoldsNothing(element.field("children"))) validateFigFileStruct(element.field("children"), depth + 1);
    }
}
