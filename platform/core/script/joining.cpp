// Concatenation: [a, b; c].
#include <algorithm>
#include <limits>

#include "platform/core/arrays/element_copies.h"
#include "platform/core/arrays/store.h"
#include "platform/core/script/arithmetic.h"
#include "platform/core/script/indexing.h"

namespace script {
namespace {

dqClassID joinedClass(dqClassID a, dqClassID b) { return commonClass(a, b, {dqCHAR, dqSINGLE, dqDOUBLE}); }

// Converts all parts to one class. Raises an error for parts that cannot be joined.
void convertParts(std::span<Value> parts) {
    const dqArray_tag* first = nullptr;  // the first part that determines the class
    dqClassID cls = dqDOUBLE;
    bool cells = false;
    for (const Value& part : parts) {
        const dqArray_tag* a = part.get();
        cells |= dqIs(a, dqCELL);
        // Empty numeric parts other than chars have no say in the class: [[], 'ab'] stays char.
        // Among numeric parts the class is merged one by one; if the first part is of another
        // kind, its class stands and later parts are checked against it.
        if (dqCount(a) == 0 && isNumeric(a) && !dqIs(a, dqCHAR)) continue;
        cls = first && isNumeric(first) && isNumeric(a) ? joinedClass(cls, dqClassOf(a)) : first ? cls : dqClassOf(a);
        if (!first) first = a;
    }
    Value alive = Value::copyOf(first);  // its part may be converted below
    first = alive.get();
    for (Value& part : parts) {
        const dqArray_tag* a = part.get();
        if (cells) {
            if (!dqIs(a, dqCELL)) part = inCell(std::move(part));
        } else if (!first || (isNumeric(a) && dqCount(a) == 0)) {
            continue;
        } else if (isNumeric(a) && isNumeric(first)) {
            if (dqClassOf(a) != cls) part = convertTo(a, cls);
        } else if (dqClassOf(a) != dqClassOf(first) || dqElementOpsOf(a) != dqElementOpsOf(first)) {
            dqErrorMsgIdAndTxt("ZEVRA:array:ClassesDisagree", "Values of class %s and %s cannot be joined.",
                               dqClassNameOf(first), dqClassNameOf(a));
        } else if (isStruct(a)) {
            // Equal counts, with every name found in `first`, mean the same set of names; their
            // order may differ.
            bool same = dqFieldCount(a) == dqFieldCount(first);
            for (int k = 0; same && k < dqFieldCount(a); ++k) same = dqFindField(first, dqFieldNameAt(a, k)) >= 0;
            if (!same) dqErrorMsgIdAndTxt("ZEVRA:array:FieldsDisagree", "Joined structs must have the same fields.");
        }
    }
}

// Copies all elements to the place from `first` on. Scripts build long texts and vectors piece by piece, so that this
// decides how long they take.
void copyInOneRun(dqArray_tag* to, int first, const dqArray_tag* from) {
    const int count = dqCount(from);
    // The plain copy below needs equal element types, which convertParts has arranged for
    // non-empty numeric parts. Cells, objects, structs and complex results go element by element
    // instead.
    if (!isNumeric(to) || dqHasImaginary(to))
        return copyElements(to, from, count, [=](int i) { return std::pair(first + i, i); });
    withElementType(dqClassOf(to), [&](auto zero) {
        using T = decltype(zero);
        std::copy_n(static_cast<const T*>(dqElements(from)), count, static_cast<T*>(dqEditElements(to)) + first);
    });
}

// Concatenates arrays along dimension 0 or 1. Empty parts are skipped.
Value join(std::span<Value> parts, int along) {
    if (parts.size() == 1) return fullCopy(parts[0].get());
    convertParts(parts);
    const int across = 1 - along;
    const dqArray_tag* pattern = nullptr;
    Shape shape;
    int64_t length = 0;
    for (const Value& part : parts) {
        const dqArray_tag* a = part.get();
        // The pattern gives the result its class and decides whether it is complex. A non-empty
        // part replaces an empty one, and a complex part replaces a real one, so that [1, 2i] has
        // room for imaginary parts.
        if (!pattern || (dqCount(pattern) == 0 && dqCount(a) > 0) || (!dqHasImaginary(pattern) && dqHasImaginary(a)))
            pattern = a;
        if (dqCount(a) == 0) continue;
        Shape each = shapeOf(a);
        if (shape.empty()) shape = each;
        length += each[along];
        // With the joined dimension made equal, one comparison checks the others. Along 1, parts
        // of 2x3 and 2x4 pass and give length 7; a 3x1 part becomes 3x3, differs from 2x3 and
        // raises the error with 2 and 3 rows.
        each[along] = shape[along];
        if (each != shape)
            dqErrorMsgIdAndTxt("ZEVRA:SizesDisagree", "The parts of a matrix differ in their number of %s: %d and %d.",
                               across == 0 ? "rows" : "columns", shape[across], each[across]);
    }
    if (shape.empty()) return fullCopy(pattern);
    if (length > std::numeric_limits<int>::max()) dqErrMsg(StandardError::integerOutOfRange);
    shape[along] = int(length);
    product(shape);
    Value result = makeLike(pattern, shape);
    int start = 0, rows = shape[0];
    for (const Value& part : parts) {
        const dqArray_tag* a = part.get();
        if (dqCount(a) == 0) continue;
        Value full = fullCopy(a);
        int height = dqRows(a), width = dqDims(a)[1], columns = shape[1];
        if (along == 1 && shape.size() == 2) {  // whole columns stay together
            // Elements are stored column by column, so the part fills one unbroken stretch: with 2
            // rows and 3 columns already placed, it starts at element 6.
            copyInOneRun(result.get(), start * rows, full.get());
            start += width;
            continue;
        }
        // Maps source element i to its place. Along 0, a part of height 2 at start 3 in 5 rows
        // sends i = 3 (row 1, column 1) to 1 * 5 + 3 + 1 = 9. Along 1, `column` runs on through
        // the pages: a 2x2x2 part at start 3 in 5 columns sends i = 5 to (1 * 5 + 3 + 0) * 2 + 1 =
        // 17.
        copyElements(result.get(), full.get(), dqCount(a), [&](int i) {
            int row = i % height, column = i / height;
            if (along == 0) return std::pair(column * rows + start + row, i);
            int page = column / width;
            return std::pair((page * columns + start + column % width) * rows + row, i);
        });
        start += along == 0 ? height : width;
    }
    return result;
}

}  // namespace

Value joinRow(std::span<Value> parts) { return join(parts, 1); }
Value joinRows(std::span<Value> rows) { return join(rows, 0); }

bool appendInPlace(Value& whole, std::span<Value> parts, int along) {
    const dqArray_tag* a = whole.get();
    if (parts.size() < 2 || parts[0].get()->store != a->store) return false;
    int64_t length = 0;
    const auto isAlike = [&](const Value& part) {
        const dqArray_tag* b = part.get();
        // The sum includes the first part, which is `whole` itself, so `length` ends as the extent
        // after appending. If a part fails the test, the sum is not used.
        length += dqDims(b)[along];
        return dqClassOf(b) == dqClassOf(a) && (dqIs(b, dqCELL) || dqElements(b)) && !dqHasImaginary(b) &&
               dqCount(b) > 0 && dqDimCount(b) == 2 && dqDims(b)[1 - along] == dqDims(a)[1 - along];
    };
    if (!(isNumeric(a) || dqIs(a, dqCELL)) || !std::ranges::all_of(parts, isAlike)) return false;
    if (length > std::numeric_limits<int>::max()) return false;
    // Joined before `whole` is touched, so that an error here leaves it as it was.
    const Value more = join(parts.subspan(1), along);
    parts[0] = Value();  // shares the elements, which could not grow in place
    const int end = dqDims(a)[along];
    Value places[2];
    // For a 1x3 row and one new number, `end` is 3 and the range is 4 to 4. The other place stays
    // an empty Value, which stands for a colon.
    places[along] = numberRange(end + 1, 1, end + dqDims(more.get())[along]);
    setElements(whole, places, more.get());
    return true;
}

}  // namespace script
