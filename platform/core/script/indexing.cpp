/*
 * Reads and changes array elements chosen by subscripts, where a null subscript stands for a
 * colon. Each subscript becomes a list of 0-based places along its dimension, and gridNumbers
 * combines these lists into element numbers, first dimension fastest. Reading checks the places
 * against the extents. Assigning first brings both sides to one class, then checks that the value
 * fits, grows the array and copies. A single element chosen by plain numbers is found by
 * singleElement without building any lists.
 */
#include "platform/core/script/indexing.h"

#include <algorithm>
#include <numeric>

#include "platform/core/arrays/element_copies.h"
#include "platform/core/arrays/store.h"
#include "platform/core/format_text.h"

namespace script {
namespace {

// --- subscripts

[[noreturn]] void badSubscript(double value) {
    dqErrorMsgIdAndTxt("ZEVRA:badsubscript", "Subscripts are positive whole numbers or logical values, not %g.",
                       core::withoutSignOfNan(value));
}

// 0-based indices along one dimension with `extent` elements; a colon selects them all.
std::vector<int> placesOf(const Value& subscript, int extent) {
    std::vector<int> places;
    if (!subscript) {
        places.resize(extent);
        std::iota(places.begin(), places.end(), 0);
        return places;
    }
    // A mask gives the positions of its true values: [true false true] selects 0 and 2. Its length
    // is not compared with the extent, so a longer mask passes as long as its surplus values are
    // false.
    if (dqIs(subscript.get(), dqLOGICAL)) {
        const bool* chosen = static_cast<const bool*>(dqElements(subscript.get()));
        for (int i = 0; i < dqCount(subscript.get()); ++i)
            if (chosen[i]) places.push_back(i);
        return places;
    }
    if (!isNumeric(subscript.get()))
        dqErrorMsgIdAndTxt("ZEVRA:badsubscript", "A value of class %s cannot be a subscript.",
                           dqClassNameOf(subscript.get()));
    Value converted = convertTo(subscript.get(), dqDOUBLE);
    const double* numbers = dqReals(converted.get());
    places.resize(dqCount(converted.get()));
    for (size_t i = 0; i < places.size(); ++i) {
        // Written as a negated condition so that NaN is refused too. The range must be tested
        // before the cast to int below.
        if (!(numbers[i] >= 1 && numbers[i] <= std::numeric_limits<int>::max() && numbers[i] == std::floor(numbers[i])))
            badSubscript(numbers[i]);
        places[i] = int(numbers[i]) - 1;
    }
    return places;
}

// The -1 for an empty list lies below any extent, so an empty selection is inside every array and
// makes none grow.
int highest(const std::vector<int>& places) {
    return places.empty() ? -1 : *std::max_element(places.begin(), places.end());
}

void mustBeInside(const std::vector<int>& places, int extent, size_t position, size_t count) {
    int last = highest(places);
    if (last < extent) return;
    if (count == 1)
        dqErrorMsgIdAndTxt("ZEVRA:IndexOutOfRange", "Index %d is out of range: the number of elements is %d.", last + 1,
                           extent);
    dqErrorMsgIdAndTxt("ZEVRA:IndexOutOfRange", "Index %d is out of range: the size of dimension %d is %d.", last + 1,
                       int(position) + 1, extent);
}

// The shape for indexing with `count` subscripts: the last subscript spans all remaining dimensions.
Shape foldShape(const Shape& shape, size_t count) {
    Shape folded(count, 1);
    // A 2x3x4 array becomes 2x12 for two subscripts and 2x3x4x1 for four.
    for (size_t i = 0; i < shape.size(); ++i) folded[std::min(i, count - 1)] *= shape[i];
    return folded;
}

// Calls visit(index) for each element selected by the indices of each dimension, first dimension fastest.
template <class Visit>
void visitGrid(const std::vector<std::vector<int>>& places, const Shape& shape, Visit visit) {
    // One empty list means that nothing is selected. The loop below relies on this, since it reads
    // the first place of each list.
    for (const auto& list : places)
        if (list.empty()) return;
    std::vector<size_t> at(places.size(), 0);
    for (;;) {
        // With shape 3x4, rows {0, 2} and column {1}, the base is 1 * 3 = 3 and the visits are 3
        // and 5.
        int64_t base = 0, stride = shape[0];
        for (size_t d = 1; d < places.size(); ++d) {
            base += places[d][at[d]] * stride;
            stride *= shape[d];
        }
        for (int first : places[0]) visit(int(base + first));
        // Advances like an odometer: a dimension that reaches its end goes back to 0 and carries
        // into the next. The grid is finished when the carry passes the last dimension.
        size_t d = 1;
        while (d < places.size() && ++at[d] == places[d].size()) at[d++] = 0;
        if (d >= places.size()) return;
    }
}

std::vector<int> gridNumbers(const std::vector<std::vector<int>>& places, const Shape& shape) {
    std::vector<int> numbers;
    visitGrid(places, shape, [&](int number) { numbers.push_back(number); });
    return numbers;
}

// The shape of A(subscript): that of the subscript, but indexing a vector with a vector keeps its orientation.
Shape chosenShape(const dqArray_tag* a, const Value& subscript, int count) {
    if (!subscript) return {count, 1};
    Shape wanted = shapeOf(subscript.get());
    bool wantedVector = wanted.size() == 2 && (wanted[0] == 1 || wanted[1] == 1);
    // A single element does not count as a vector here, so x([1; 1; 1]) takes the column shape of
    // its subscript even though x has one row.
    bool vector = dqDimCount(a) == 2 && (dqRows(a) == 1 || dqGetN(a) == 1) && dqCount(a) != 1;
    if (wantedVector && vector) return dqRows(a) == 1 ? Shape{1, count} : Shape{count, 1};
    if (!dqIs(subscript.get(), dqLOGICAL)) return wanted;
    // The shape of a mask says nothing about how many elements it selects. A row mask gives a row,
    // any other mask a column: a 2x2 mask with three true values gives 3x1.
    return wanted[0] == 1 && wanted.size() == 2 ? Shape{1, count} : Shape{count, 1};
}

// True for one plain number; then `place` is its 0-based value. Most subscripts are of this kind.
bool singlePlace(const Value& subscript, int& place) {
    // False is no error: it sends the caller to the general path, which reports a bad subscript. A
    // logical value is excluded because it is a mask and not a position.
    if (!subscript || dqCount(subscript.get()) != 1 || dqIs(subscript.get(), dqLOGICAL)) return false;
    double number = dqFirstValue(subscript.get());
    if (!(number >= 1 && number <= std::numeric_limits<int>::max()) || number != std::floor(number)) return false;
    place = int(number) - 1;
    return true;
}

// --- growing

// Moves elements into a larger array. The contents of cells and structs are not copied, which keeps appending fast.
template <class Places>
void moveElements(dqArray_tag* to, dqArray_tag* from, Places places) {
    // `places` gives the new index for an old one. Cells and fields are taken out of `from`, which
    // must not be used afterwards; resize replaces it straight away.
    int count = dqCount(from);
    if (dqIs(to, dqCELL)) {
        for (int i = 0; i < count; ++i) dqPutInCell(to, places(i), dqTakeCell(from, i));
    } else if (isStruct(to)) {
        for (int k = 0; k < dqFieldCount(to); ++k) {
            const std::string name = dqFieldNameAt(to, k);
            for (int i = 0; i < count; ++i)
                dqPutInField(to, places(i), name.c_str(), dqTakeField(from, i, name.c_str()));
        }
    } else {
        copyElements(to, from, count, [&](int i) { return std::pair(places(i), i); });
    }
}

void resize(Value& target, const Shape& shape) {
    if (shape.size() == 2 && core::growInPlace(target.get(), shape[0], shape[1])) return;
    Shape old = shapeOf(target.get());
    // Appending to a row, a column or whole columns leaves the order of the elements as it is.
    bool sameOrder = std::equal(old.begin(), old.end() - 1, shape.begin()) || dqCount(target.get()) == 0 ||
                     (old.size() == 2 && old[1] == 1 && product(shape) == shape[0]);
    Value larger = makeLike(target.get(), shape);
    // Growing 2x3 to 2x4 leaves the element numbers alone. Growing it to 3x3 lengthens each
    // column, so the old elements 0 to 5 move to 0, 1, 3, 4, 6 and 7, which the grid of the old
    // extents yields.
    if (sameOrder) {
        moveElements(larger.get(), target.get(), [](int i) { return i; });
    } else {
        std::vector<std::vector<int>> places;
        for (size_t d = 0; d < shape.size(); ++d) {
            places.emplace_back(d < old.size() ? old[d] : 1);
            std::iota(places.back().begin(), places.back().end(), 0);
        }
        std::vector<int> numbers = gridNumbers(places, shape);
        moveElements(larger.get(), target.get(), [&](int i) { return numbers[i]; });
    }
    target = std::move(larger);
}

// Makes room for element `last` of a vector.
void growVector(Value& target, int last) {
    int count = dqCount(target.get());
    if (last < count) return;
    int rows = dqRows(target.get()), columns = dqGetN(target.get());
    // The new length is last + 1, which would overflow here.
    if (last == std::numeric_limits<int>::max()) dqErrMsg(StandardError::integerOutOfRange);
    // Empty arrays and single elements grow into a row: x = [] followed by x(3) = 1 gives 1x3.
    if (count == 0 || (rows == 1 && dqDimCount(target.get()) == 2)) return resize(target, {1, last + 1});
    if (columns == 1) return resize(target, {last + 1, 1});
    dqErrorMsgIdAndTxt("ZEVRA:IndexOutOfRange", "Index %d is out of range: a matrix only grows by row and column.",
                       last + 1);
}

// The dimensions of a value, one for each of `wanted` subscripts that can choose several places: those of 1 go
// first, so that the colon of x(2, :) = [1 2 3] gets the 3.
Shape extentsFor(const dqArray_tag* value, int64_t wanted) {
    Shape shape = shapeOf(value);
    // For x(2, :) = [1 2 3] one subscript can choose several places, so 1x3 loses its 1 and {3} is
    // left. With two colons nothing is erased. An erased entry is replaced by the next one, so `d`
    // stays put.
    for (auto d = shape.begin(); d != shape.end() && std::ssize(shape) > wanted;) d = *d == 1 ? shape.erase(d) : d + 1;
    return shape;
}

// Checked before an array grows, so that a rejected assignment leaves it unchanged.
void mustFit(const dqArray_tag* value, int64_t places) {
    if (!value && places != 1)
        dqErrorMsgIdAndTxt("ZEVRA:badsubscript", "Exactly one element can be changed here, not %lld.",
                           (long long)places);
    if (value && dqCount(value) == 0 && places > 0)
        dqErrorMsgIdAndTxt(
            "ZEVRA:SizesDisagree",
            "No value to store. To remove elements, select the others: x = x([1 3:end]) or m = m(2:end, :).");
    // A single value fits any number of places and is repeated. Otherwise the counts must agree:
    // x([1 2]) = [5 6 7] is refused.
    if (value && dqCount(value) != 1 && dqCount(value) != places)
        dqErrorMsgIdAndTxt("ZEVRA:SizesDisagree", "%d values cannot be stored in a selection of %lld.", dqCount(value),
                           (long long)places);
}

// Returns the indices to change, after growing the array to hold them. `value` gives the number of elements needed and
// the extent of a colon in an empty array; null means a single element.
std::vector<int> placesToChange(Value& target, Subscripts subscripts, const dqArray_tag* value) {
    if (subscripts.empty()) dqErrorMsgIdAndTxt("ZEVRA:badsubscript", "An assignment needs a subscript.");
    if (subscripts.size() == 1) {
        std::vector<int> places = placesOf(subscripts[0], dqCount(target.get()));
        mustFit(value, int64_t(places.size()));
        growVector(target, highest(places));
        return places;
    }
    Shape old = shapeOf(target.get()), shape = foldShape(old, subscripts.size());
    bool empty = dqCount(target.get()) == 0, grows = false;
    std::vector<std::vector<int>> places;
    auto choosesSeveral = [](const Value& subscript) { return !subscript || dqCount(subscript.get()) != 1; };
    Shape given = extentsFor(value, std::count_if(subscripts.begin(), subscripts.end(), choosesSeveral));
    size_t next = 0;  // in `given`
    int64_t chosen = 1;
    for (size_t d = 0; d < subscripts.size(); ++d) {
        int extent = shape[d];
        // A colon in an empty array has no extent of its own and takes that of the value. With x =
        // [] and x(2, :) = [1 2 3], the row makes the first extent 2 and the colon takes 3, giving
        // 2x3. A dimension beyond the old ones has a folded extent of 1, hence the second test.
        if (!subscripts[d] && empty && (extent == 0 || d >= old.size())) extent = next < given.size() ? given[next] : 1;
        // Counts each subscript that can choose several places, not just colons, to stay in step
        // with `given`: in x([1 2], :) the colon takes the second extent.
        next += choosesSeveral(subscripts[d]);
        places.push_back(placesOf(subscripts[d], extent));
        chosen *= int64_t(places.back().size());
        int needed = highest(places.back());
        if (needed >= shape[d]) {
            if (needed == std::numeric_limits<int>::max()) dqErrMsg(StandardError::integerOutOfRange);
            shape[d] = needed + 1;
            grows = true;
        }
    }
    mustFit(value, chosen);
    if (grows) {
        // The last subscript then spans several dimensions, and it would be unclear which of them
        // should grow.
        if (subscripts.size() < old.size())
            dqErrorMsgIdAndTxt("ZEVRA:IndexOutOfRange", "An array of %d dimensions grows only by as many subscripts.",
                               int(old.size()));
        product(shape);
        resize(target, shape);
    }
    // The numbers must come from the grown shape, because a longer column shifts the columns after
    // it.
    return gridNumbers(places, shape);
}

// Converts both sides of an assignment to the same class.
void matchClasses(Value& target, Value& value) {
    const dqArray_tag *a = target.get(), *b = value.get();
    if (dqIs(a, dqCELL)) {
        if (!dqIs(b, dqCELL)) value = inCell(std::move(value));
    } else if (dqCount(a) == 0 && dqIs(a, dqDOUBLE) && !dqIs(b, dqDOUBLE)) {
        // An empty double array has no class to defend, so it takes that of the value: x = []
        // followed by x(1) = int8(3) makes x int8.
        target = makeLike(b, {0, 0});
    } else if (isNumeric(a) && isNumeric(b)) {
        dqClassID cls = commonClass(dqClassOf(a), dqClassOf(b), {dqSINGLE, dqDOUBLE, dqCHAR});
        // Storing one element can change the class of the whole array.
        if (dqClassOf(a) != cls) target = convertTo(a, cls);
        if (dqClassOf(b) != cls) value = convertTo(b, cls);
    } else if (isStruct(a) && isStruct(b)) {
        for (int k = 0; k < dqFieldCount(b); ++k) dqNewField(target.get(), dqFieldNameAt(b, k));
    } else if (dqClassOf(a) != dqClassOf(b) || dqElementOpsOf(a) != dqElementOpsOf(b)) {
        dqErrorMsgIdAndTxt("ZEVRA:array:ClassesDisagree",
                           "A value of class %s cannot be stored in an array of class %s.", dqClassNameOf(b),
                           dqClassNameOf(a));
    }
}

// Whether matchClasses leaves the target unchanged.
bool takesAsItIs(const dqArray_tag* target, const dqArray_tag* value) {
    // Must agree with matchClasses: setElements works directly on the target when this is true,
    // and a conversion there would give up the shared store that it wants to keep growing. A
    // struct qualifies if it already has each field of the value.
    if (!target || dqHasSparseStore(target)) return false;
    if (dqIs(target, dqCELL)) return true;
    if (!dqIs(target, dqClassOf(value))) return false;
    if (!dqIs(target, dqSTRUCT)) return isNumeric(target);
    for (int k = 0; k < dqFieldCount(value); ++k)
        if (dqFindField(target, dqFieldNameAt(value, k)) < 0) return false;
    return true;
}

}  // namespace

// Returns -1 whenever the general path has to decide, be it for a colon, several places, three
// subscripts or an index out of range, so it is no error in itself. For a 3x4 matrix, (2, 3) gives
// 2 * 3 + 1 = 7.
int singleElement(const dqArray_tag* a, Subscripts subscripts) {
    int row, column;
    if (!a) return -1;
    if (subscripts.size() == 1) return singlePlace(subscripts[0], row) && row < dqCount(a) ? row : -1;
    if (subscripts.size() != 2 || !singlePlace(subscripts[0], row) || !singlePlace(subscripts[1], column)) return -1;
    return row < dqRows(a) && column < dqGetN(a) ? int(int64_t(column) * dqRows(a) + row) : -1;
}

std::vector<int> elementNumbers(const dqArray_tag* a, Subscripts subscripts) {
    if (int one = singleElement(a, subscripts); one >= 0) return {one};
    if (subscripts.size() == 1) {
        std::vector<int> places = placesOf(subscripts[0], dqCount(a));
        mustBeInside(places, dqCount(a), 0, 1);
        return places;
    }
    if (subscripts.empty()) {
        std::vector<int> all(dqCount(a));
        std::iota(all.begin(), all.end(), 0);
        return all;
    }
    Shape shape = foldShape(shapeOf(a), subscripts.size());
    std::vector<std::vector<int>> places;
    for (size_t d = 0; d < subscripts.size(); ++d) {
        places.push_back(placesOf(subscripts[d], shape[d]));
        mustBeInside(places.back(), shape[d], d, subscripts.size());
    }
    return gridNumbers(places, shape);
}

Value elements(const dqArray_tag* a, Subscripts subscripts) {
    if (subscripts.empty()) return Value::copyOf(a);
    if (int one = singleElement(a, subscripts); one >= 0 && dqReals(a) && !dqHasImaginary(a))
        return Value(dqMakeDouble(dqReals(a)[one]));
    Value full = fullCopy(a);
    std::vector<int> numbers = elementNumbers(full.get(), subscripts);
    Shape shape;
    if (subscripts.size() == 1) {
        shape = chosenShape(a, subscripts[0], int(numbers.size()));
    } else {
        Shape folded = foldShape(shapeOf(a), subscripts.size());
        // With several subscripts the result has one extent per subscript, so m(:, 2) of a 3x4
        // matrix is 3x1. The places were already checked by elementNumbers.
        for (size_t d = 0; d < subscripts.size(); ++d) shape.push_back(int(placesOf(subscripts[d], folded[d]).size()));
    }
    Value result = makeLike(full.get(), shape);
    copyElements(result.get(), full.get(), int(numbers.size()), [&](int i) { return std::pair(i, numbers[i]); });
    return result;
}

void setElements(Value& target, Subscripts subscripts, const dqArray_tag* value) {
    int one = singleElement(target.get(), subscripts);
    // The number written must be one real value for an array of real doubles. A null target never
    // gets past the first test, because singleElement returns -1 for it.
    if (one >= 0 && dqReals(target.get()) && dqReals(value) && dqCount(value) == 1 && !dqHasImaginary(value) &&
        !dqHasImaginary(target.get())) {
        dqEditReals(target.get())[one] = *dqReals(value);
        return;
    }
    Value source = fullCopy(value);
    std::vector<int> places;
    if (takesAsItIs(target.get(), value)) {  // a copy would share the elements, and keep them from growing in place
        matchClasses(target, source);
        places = placesToChange(target, subscripts, source.get());
    } else {
        // Works on a copy, so an error in matching or growing leaves the target as it was. A
        // variable that does not exist yet starts as an empty array like the value.
        Value changed = target ? fullCopy(target.get()) : makeLike(value, {0, 0});
        matchClasses(changed, source);
        places = placesToChange(changed, subscripts, source.get());
        target = std::move(changed);  // before writing: the old value shares the elements and would force a copy
    }
    bool sameForAll = dqCount(source.get()) == 1;
    copyElements(target.get(), source.get(), int(places.size()),
                 [&](int i) { return std::pair(places[i], sameForAll ? 0 : i); });
}

// Finds the one element to change in a cell or struct array and grows the array if needed. A
// missing target, or an empty one of another class, is replaced by a new array; this is built
// aside first, so a bad subscript leaves the target alone.
int elementToChange(Value& target, Subscripts subscripts, dqClassID newClass) {
    if (!target || (dqCount(target.get()) == 0 && dqClassOf(target.get()) != newClass)) {
        Value made(newClass == dqCELL ? dqCreateCellMatrix(0, 0) : dqMakeStruct(0, 0, 0, nullptr));
        int element = placesToChange(made, subscripts, nullptr)[0];
        target = std::move(made);
        return element;
    }
    if (int one = singleElement(target.get(), subscripts); one >= 0) return one;
    // Index 0 exists because the null value makes mustFit insist on exactly one place.
    return placesToChange(target, subscripts, nullptr)[0];
}

}  // namespace script
