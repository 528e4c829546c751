// The structure in which object trees are saved: definitions shared by its writer and its reader.
#pragma once

#include <string_view>

#include "include/internal/axes_services.h"
#include "include/internal/saved_figures.h"
#include "object_model/object_ref.h"
#include "platform/core/core.h"

void qvHandle2struct(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
void qvStruct2handle(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

// Raises Message::invalidStruct for the first element, at any depth, that breaks the format.
void validateFigFileStruct(const dqArray_tag* saved, int depth = 0);

namespace qv::saved_figure {

inline constexpr const char* fieldNames[] = {"type", "handle", "properties", "children", "special"};
inline constexpr int fieldCount = std::size(fieldNames);

// Fields of `properties` that do not name a property of the class
inline constexpr std::string_view instancePrefix = "i_", defaultPrefix = "Default";

// `special` holds the handle of a figure's current axes, and those of the objects that use a context menu.
// Each row of an axes' `special` holds the position of one label among the children.
inline constexpr int labelOfRow[] = {LABEL_TITLE, LABEL_X, LABEL_Y, LABEL_Z};
inline constexpr int labelCount = std::size(labelOfRow);

struct Element {  // one element of the structure, borrowed
    const dqArray_tag* array;
    int index;
    const dqArray_tag* field(const char* name) const { return dqFieldAt(array, index, name); }
};

enum class Message {  // entries of the library's catalogue
    invalidObjectHandle = 2,
    optionMustBeAll = 4,
    optionMustBeConvertOrAll = 5,
    relatedHandles = 6,
    invalidStruct = 7,
    parentsMustBeHandles = 9,
};
[[noreturn]] void raiseMessage(Message);

ObjectRef objectWithHandle(double handle);                            // empty when there is none
bool isOption(const dqArray_tag* argument, std::string_view option);  // whatever follows the word is ignored

}  // namespace qv::saved_figure
