// Queries about an array: class, size and kind of elements.
#include <algorithm>
#include <climits>
#include <cstring>

#include "platform/core/arrays/store.h"

using namespace core;

dqClassID dqClassOf(const dqArray_tag* a) { return a ? a->store->cls() : dqNO_CLASS; }

const dqElementOps* dqElementOpsOf(const dqArray_tag* a) { return isObject(dqClassOf(a)) ? a->store->ops : nullptr; }

const char* dqClassNameOf(const dqArray_tag* a) {
    static constexpr const char* names[] = {"",      "double", "struct", "single",          "logical", "char",
                                            "int8",  "uint8",  "int16",  "uint16",          "int32",   "uint32",
                                            "int64", "uint64", "cell",   "function handle", "opaque",  "java",
                                            "struct"};
    const dqElementOps* ops = dqElementOpsOf(a);
    return ops && ops->className ? ops->className : names[dqClassOf(a)];
}

const char* dqSubclassNameOf(const dqArray_tag* a) {
    const dqElementOps* ops = dqElementOpsOf(a);
    return ops && ops->subclassName ? ops->subclassName : "";
}

bool dqIsA(const dqArray_tag* a, const char* className) {
    return a && className && strcmp(dqClassNameOf(a), className) == 0;
}

bool dqIs(const dqArray_tag* a, dqClassID cls) {
    return a && (a->store->classId == cls || (cls == dqSTRUCT && a->store->classId == dqOBJECT));
}

bool dqHoldsNumbers(const dqArray_tag* a) {
    dqClassID cls = dqClassOf(a);
    return cls == dqDOUBLE || cls == dqSINGLE || (cls >= dqINT8 && cls <= dqUINT64);
}

bool dqHasImaginary(const dqArray_tag* a) { return a && a->store->imag; }
bool dqHasSparseStore(const dqArray_tag* a) { return a && a->store->sparse; }
bool dqHoldsNothing(const dqArray_tag* a) { return dqCount(a) == 0; }

int dqDimCount(const dqArray_tag* a) { return a ? a->dimCount : 2; }

const int* dqDims(const dqArray_tag* a) {
    static constexpr int none[] = {0, 0};
    if (!a) return none;
    return a->moreDims ? a->moreDims : a->dims;
}

int dqRows(const dqArray_tag* a) { return a ? a->dims[0] : 0; }

int dqGetN(const dqArray_tag* a) {
    if (!a) return 0;
    if (!a->moreDims) return a->dims[1];
    // The product can exceed an int only for an empty array.
    int64_t product = 1;
    for (int i = 1; i < a->dimCount; ++i) {
        if (a->moreDims[i] == 0) return 0;
        product = std::min<int64_t>(product * a->moreDims[i], INT_MAX);
    }
    return int(product);
}

int dqCount(const dqArray_tag* a) { return a && a->dims[0] ? a->dims[0] * dqGetN(a) : 0; }

void dqReshapeHeader(dqArray_tag* a, int rows, int cols) {
    const int dims[] = {rows, cols};
    int count = checkedCount(2, dims);
    if (rows != a->dims[0] || cols != dqGetN(a)) makeFullInPlace(a);
    if (count > (a->store->sparse ? dqCount(a) : a->store->count))
        dqErrorMsgIdAndTxt("ZEVRA:array:TooFewElements", "The array has fewer elements than the new size needs");
    setDims(a, 2, dims);
}
