// Reading, changing and joining parts of arrays, as scripts do with A(i, j), A(i) = v, c{i} and [a, b].
#pragma once

#include <span>
#include <vector>

#include "platform/core/script/value.h"

namespace script {

// Subscripts count from 1 or are logical; an empty Value stands for a colon.
using Subscripts = std::span<const Value>;

Value elements(const dqArray_tag* a, Subscripts subscripts);
// Stores into a part of `target`, which grows when needed. A scalar is stored in all selected elements.
void setElements(Value& target, Subscripts subscripts, const dqArray_tag* value);

// The 0-based indices of the selected elements, all inside the array.
std::vector<int> elementNumbers(const dqArray_tag* a, Subscripts subscripts);
// The 0-based index if scalar subscripts select one element inside the array, else -1.
int singleElement(const dqArray_tag* a, Subscripts subscripts);
// The 0-based index of the one selected element. Grows the array if necessary; an empty array gets class newClass.
int elementToChange(Value& target, Subscripts subscripts, dqClassID newClass);

// [a, b; c]: numbers, texts, cells, objects of one kind and structs with the same fields.
Value joinRow(std::span<Value> parts);
Value joinRows(std::span<Value> rows);
// Joins the parts, along dimension 0 or 1, when the first one is `whole` itself: the others are appended to it, which
// takes no longer as it grows. Returns false and changes nothing if that is not possible.
bool appendInPlace(Value& whole, std::span<Value> parts, int along);

}  // namespace script
