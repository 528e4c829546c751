// Conversions: to full, to double, to text, and transposing.
#include <algorithm>
#include <cstring>

#include "platform/core/arrays/store.h"

using namespace core;

namespace {

// Reads count elements of the class cls and widens them into to, which must have room for count
// doubles.
void copyAsDoubles(dqClassID cls, const void* from, void* to, int count) {
    withElementType(cls, [&](auto type) {
        const auto* values = static_cast<const decltype(type)*>(from);
        std::copy_n(values, count, static_cast<double*>(to));
    });
}

// Returns the rows joined with newlines.
std::string textOf(const dqArray_tag* a) {
    const char* text = static_cast<const char*>(a->store->real);
    const int rows = dqRows(a), columns = dqGetN(a);
    if (dqCount(a) == 0) return {};
    // A single row is contiguous in memory, so it is taken in one piece.
    if (rows == 1) return {text, size_t(columns)};
    std::string joined;
    joined.reserve(size_t(rows) * (columns + 1));
    for (int row = 0; row < rows; ++row) {
        if (row) joined += '\n';
        // Text is stored column by column, so neighbours in a row lie rows characters apart. The
        // 2-by-3 text stored as "adbecf" gives "abc", a newline and "def".
        for (int column = 0; column < columns; ++column) joined += text[size_t(column) * rows + row];
    }
    return joined;
}

}  // namespace

// Returns the argument itself if it is already full, otherwise a new array. Callers compare the
// pointers to learn whether they have a second array to look after.
dqArray_tag* dqMustBeFull(dqArray_tag* a) {
    if (!dqHasSparseStore(a)) return a;
    dqArray_tag* full = dqCreateSharedCopy(a);
    makeFullInPlace(full);
    return full;
}

dqArray_tag* dqToFullDouble(dqArray_tag* a) {
    if (!a) return nullptr;
    const dqClassID cls = dqClassOf(a);
    if (cls == dqDOUBLE) return dqMustBeFull(a);
    if (isObject(cls)) {
        const dqElementOps* ops = a->store->ops;
        return ops && ops->toDouble ? ops->toDouble(a) : nullptr;
    }
    // An array without a class is accepted just while it holds nothing.
    if (!isNumeric(cls) || (cls == dqNO_CLASS && !dqHoldsNothing(a))) return nullptr;
    dqArray_tag* converted = dqMakeNumeric(dqDimCount(a), dqDims(a), dqDOUBLE, dqHasImaginary(a));
    copyAsDoubles(cls, a->store->real, converted->store->real, dqCount(a));
    if (a->store->imag) copyAsDoubles(cls, a->store->imag, converted->store->imag, dqCount(a));
    return converted;
}

dqArray_tag* dqMustBeFullDouble(dqArray_tag* a) {
    dqArray_tag* converted = dqToFullDouble(a);
    if (!converted) dqErrorMsgIdAndTxt("ZEVRA:array:NotNumeric", "Value must be numeric");
    return converted;
}

// Works on a shared copy, so the argument keeps its dimensions and elements. A sparse argument
// gives a full result.
dqArray_tag* dqTranspose(const dqArray_tag* a) {
    if (dqDimCount(a) != 2) dqErrorMsgIdAndTxt("ZEVRA:array:NotMatrix", "Only a matrix can be transposed");
    dqArray_tag* result = dqCreateSharedCopy(a);
    makeFullInPlace(result);
    const int rows = dqRows(a), columns = dqGetN(a);
    std::swap(result->dims[0], result->dims[1]);
    if (rows <= 1 || columns <= 1) return result;  // the same elements in the same order

    // The elements are about to be rewritten in place, and until now the store may be shared with
    // a.
    makeUnshared(result);
    Store* store = result->store;
    const size_t size = elementSize(store->cls());
    std::vector<char> old;
    auto transpose = [&](void* elements) {
        char* to = static_cast<char*>(elements);
        // Source and destination are the same memory, so the old order is saved first. The
        // destination is filled front to back: the elements 0 to 5 of a 2-by-3 matrix come out in
        // the order 0, 2, 4, 1, 3, 5.
        old.assign(to, to + size * rows * columns);
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column, to += size)
                memcpy(to, &old[(size_t(column) * rows + row) * size], size);
    };
    // A struct stores its values field by field, count slots per field, so each field is
    // transposed as a block of its own. Moving the child pointers leaves their ownership as it
    // was.
    const int blocks = isStruct(store->cls()) ? int(store->fields->size()) : 1;
    for (int k = 0; k < blocks; ++k) transpose(static_cast<char*>(store->real) + k * size * store->count);
    if (store->imag) transpose(store->imag);
    return result;
}

// The caller owns the returned dqMalloc buffer. The extra byte copies the terminating zero.
// Anything but text gives null.
char* dqArrayToString(const dqArray_tag* a) {
    if (!dqIs(a, dqCHAR)) return nullptr;
    std::string text = textOf(a);
    char* copy = static_cast<char*>(dqMalloc(text.size() + 1));
    memcpy(copy, text.c_str(), text.size() + 1);
    return copy;
}

// Returns true just if the whole text fitted. With size 4, "hello" leaves "hel" plus the
// terminator and returns false. An array that is not text leaves an empty string and returns
// false; a size below 1 leaves the buffer untouched.
bool dqCopyString(const dqArray_tag* a, char* buffer, int size) {
    if (size <= 0) return false;
    std::string text = dqIs(a, dqCHAR) ? textOf(a) : "";
    size_t length = std::min(text.size(), size_t(size) - 1);
    memcpy(buffer, text.data(), length);
    buffer[length] = 0;
    return dqIs(a, dqCHAR) && length == text.size();
}
