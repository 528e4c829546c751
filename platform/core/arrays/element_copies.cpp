/*
 * Builds the result arrays that indexing and concatenation fill. A caller works out a Shape,
 * checks its size with product, and lets makeLike create an array that matches a pattern in class,
 * fields or ops. fullCopy and inCell prepare operands, and commonClass picks the result class for
 * mixed ones. Results are returned as Value objects, which hold the array for the caller.
 */
#include "platform/core/arrays/element_copies.h"

#include <limits>

namespace script {

Shape shapeOf(const dqArray_tag* a) {
    if (!a) return {0, 0};
    return Shape(dqDims(a), dqDims(a) + dqDimCount(a));
}

int product(const Shape& shape) {
    int64_t count = 1;
    for (int extent : shape) {
        // Checking after each factor keeps the 64-bit product from overflowing: 65536 * 65536 is
        // 4294967296, which already exceeds an int and raises the error.
        count *= extent;
        if (count > std::numeric_limits<int>::max()) dqErrMsg(StandardError::integerOutOfRange);
    }
    return int(count);
}

Value makeLike(const dqArray_tag* pattern, Shape shape) {
    while (shape.size() > 2 && shape.back() == 1) shape.pop_back();
    dqClassID cls = dqClassOf(pattern);
    if (isNumeric(pattern)) {
        bool complex = dqHasImaginary(pattern);
        // A pattern without a class gives a double array.
        return Value(dqMakeNumeric(int(shape.size()), shape.data(), cls == dqNO_CLASS ? dqDOUBLE : cls, complex));
    }
    if (shape.size() > 2)
        dqErrorMsgIdAndTxt("ZEVRA:array:TwoDimensions", "Only numbers and text can have more than two dimensions.");
    if (cls == dqCELL) return Value(dqCreateCellMatrix(shape[0], shape[1]));
    if (isStruct(pattern)) {
        std::vector<const char*> names;
        for (int k = 0; k < dqFieldCount(pattern); ++k) names.push_back(dqFieldNameAt(pattern, k));
        return Value(dqMakeStruct(shape[0], shape[1], int(names.size()), names.data()));
    }
    return Value(dqMakeObjects(shape[0], shape[1], cls, dqElementOpsOf(pattern)));
}

Value fullCopy(const dqArray_tag* a) {
    Value copy = Value::copyOf(a);
    dqArray_tag* full = dqMustBeFull(copy.get());
    // If dqMustBeFull returned the same pointer, copy already holds it and a second Value must not
    // be made for it.
    return full == copy.get() ? std::move(copy) : Value(full);
}

Value inCell(Value value) {
    Value cell(dqCreateCellMatrix(1, 1));
    dqPutInCell(cell.get(), 0, value.take());
    return cell;
}

// Between two different integer classes the first argument wins, so the order of the operands
// matters. If nothing in order matches either, the result is double.
dqClassID commonClass(dqClassID a, dqClassID b, std::initializer_list<dqClassID> order) {
    if (a == b || isInteger(a)) return a;
    if (isInteger(b)) return b;
    for (dqClassID cls : order)
        if (a == cls || b == cls) return cls;
    return dqDOUBLE;
}

}  // namespace script
