// Array creation.
#include <algorithm>
#include <cstring>
#include <string_view>

#include "platform/core/arrays/store.h"

using namespace core;

namespace {

// Extents are ints, so a longer string must raise an error before the cast could turn its length
// negative.
int checkedLength(size_t length) {
    if (length > 0x7fffffff) dqErrMsg(StandardError::integerOutOfRange);
    return int(length);
}

dqArray_tag* newListed(Store* store, int rows, int cols) { return onList(newHeader(StorePtr(store), rows, cols)); }

}  // namespace

// Text and logical arrays are created here too, as their classes count as numeric. checkedCount
// runs before the store is made, so the store gets a checked size.
dqArray_tag* dqMakeNumeric(int ndims, const int* dims, dqClassID cls, int complex) {
    if (!isNumeric(cls)) dqErrorMsgIdAndTxt("ZEVRA:array:NotNumeric", "Value must be numeric");
    return onList(newHeader(StorePtr(newStore(cls, checkedCount(ndims, dims), complex)), ndims, dims));
}

dqArray_tag* dqCreateNumericMatrix(int rows, int cols, dqClassID cls, int complex) {
    const int dims[] = {rows, cols};
    return dqMakeNumeric(2, dims, cls, complex);
}

dqArray_tag* dqCreateDoubleMatrix(int rows, int cols, int complex) {
    return dqCreateNumericMatrix(rows, cols, dqDOUBLE, complex);
}

dqArray_tag* dqMakeDouble(double value) {
    dqArray_tag* a = newListed(newStore(dqDOUBLE, 1, false), 1, 1);
    *static_cast<double*>(a->store->real) = value;
    return a;
}

dqArray_tag* dqCreateLogicalScalar(bool value) {
    dqArray_tag* a = newListed(newStore(dqLOGICAL, 1, false), 1, 1);
    *static_cast<uint8_t*>(a->store->real) = value;
    return a;
}

// Null and "" both give a 0-by-0 array, while "abc" gives 1-by-3. The terminating zero is not
// stored, so readers must go by the dimensions.
dqArray_tag* dqMakeText(const char* text) {
    int length = checkedLength(text ? strlen(text) : 0);
    dqArray_tag* a = newListed(newStore(dqCHAR, length, false), length ? 1 : 0, length);
    if (length) memcpy(a->store->real, text, length);
    return a;
}

// The longest row sets the width, and a null row counts as empty.
dqArray_tag* dqMakeTextRows(int n, const char* const* rows) {
    auto row = [&](int i) { return std::string_view(rows[i] ? rows[i] : ""); };
    size_t width = 0;
    for (int i = 0; i < n; ++i) width = std::max(width, row(i).size());
    dqArray_tag* a = dqCreateNumericMatrix(n, checkedLength(width), dqCHAR, 0);
    char* text = static_cast<char*>(a->store->real);
    // Shorter rows keep these blanks at their end. The rows "ab" and "c" are stored column by
    // column as 'a', 'c', 'b', ' ', because character k of row i goes to k * n + i.
    memset(text, ' ', a->store->count);
    for (int i = 0; i < n; ++i)
        for (size_t k = 0; k < row(i).size(); ++k) text[k * n + i] = row(i)[k];
    return a;
}

dqArray_tag* dqCreateCellMatrix(int rows, int cols) {
    const int dims[] = {rows, cols};
    return newListed(newStore(dqCELL, checkedCount(2, dims), false), rows, cols);
}

dqArray_tag* dqMakeStruct(int rows, int cols, int nfields, const char* const* names) {
    const int dims[] = {rows, cols};
    std::vector<std::string> fields;
    // A repeated name is dropped and the first occurrence sets the order: x, y, x gives the fields
    // x and y. Field lookup returns the first match, so a second x could not be reached by name.
    for (int i = 0; i < nfields; ++i)
        if (std::find(fields.begin(), fields.end(), names[i]) == fields.end()) fields.emplace_back(names[i]);
    return newListed(newStructStore(checkedCount(2, dims), std::move(fields)), rows, cols);
}

dqArray_tag* dqMakeSparse(int rows, int cols, int nzmax, int complex) {
    const int dims[] = {rows, cols};
    // Called just for its check. The count is not needed, since a sparse store is sized by its
    // columns and nzmax rather than by rows * cols.
    checkedCount(2, dims);
    if (nzmax < 0) dqErrMsg(StandardError::integerOutOfRange);
    return newListed(newSparseStore(cols, nzmax, complex), rows, cols);
}

// The store keeps the ops pointer itself, so the table must outlive the arrays that refer to it.
// Null is allowed and leaves the objects without retain, release or equal.
dqArray_tag* dqMakeObjects(int rows, int cols, dqClassID cls, const dqElementOps* ops) {
    if (!isObject(cls)) dqErrorMsgIdAndTxt("ZEVRA:array:NotObjects", "This class holds no objects");
    const int dims[] = {rows, cols};
    dqArray_tag* a = newListed(newStore(cls, checkedCount(2, dims), false), rows, cols);
    a->store->ops = ops;
    return a;
}
