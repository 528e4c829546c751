// Equality of arrays.
#include <algorithm>
#include <cstring>

#include "platform/core/arrays/store.h"
#include "platform/core/stack_guard.h"

using namespace core;

namespace {

bool equal(const dqArray_tag* a, const dqArray_tag* b, bool nanEqual);

// With nanEqual, two NaNs in the same position match, because x != x holds just for NaN. Without
// it, a NaN makes the arrays unequal. Since != is used, 0.0 and -0.0 match.
template <class Real>
bool equalReals(const void* a, const void* b, int count, bool nanEqual) {
    const Real *x = static_cast<const Real*>(a), *y = static_cast<const Real*>(b);
    for (int i = 0; i < count; ++i)
        if (x[i] != y[i] && !(nanEqual && x[i] != x[i] && y[i] != y[i])) return false;
    return true;
}

// Serves both the real and the imaginary parts. A null pointer matches just another null, so two
// arrays without imaginary parts pass the second call. Classes other than double and single have
// one bit pattern per value here, so their bytes are compared.
bool equalNumbers(dqClassID cls, const void* a, const void* b, int count, bool nanEqual) {
    if (!a || !b) return a == b;
    if (cls == dqDOUBLE) return equalReals<double>(a, b, count, nanEqual);
    if (cls == dqSINGLE) return equalReals<float>(a, b, count, nanEqual);
    return memcmp(a, b, count * elementSize(cls)) == 0;
}

bool equalFields(const dqArray_tag* a, const dqArray_tag* b, bool nanEqual) {
    // Equal counts plus finding each name of a in b mean both have the same fields, since field
    // names do not repeat.
    if (dqFieldCount(a) != dqFieldCount(b)) return false;
    for (const std::string& name : *a->store->fields) {  // their order does not matter
        if (dqFindField(b, name.c_str()) < 0) return false;
        for (int i = 0; i < dqCount(a); ++i)
            if (!equal(dqFieldAt(a, i, name.c_str()), dqFieldAt(b, i, name.c_str()), nanEqual)) return false;
    }
    return true;
}

// The same pointer counts as equal without asking the class. Different pointers need a shared ops
// table with an equal function, and a null object matches just null.
bool equalObjects(const dqArray_tag* a, const dqArray_tag* b) {
    const dqElementOps* ops = a->store->ops;
    if (ops != b->store->ops) return false;
    for (int i = 0; i < dqCount(a); ++i) {
        const void *x = dqObjectAt(a, i), *y = dqObjectAt(b, i);
        if (x != y && !(x && y && ops && ops->equal && ops->equal(x, y))) return false;
    }
    return true;
}

// dqMustBeFull returns a full array as it is and converts a shared copy of a sparse one, so the
// casts do not let the arguments change. The nested call then meets full arrays and does not come
// back here.
bool equalSparse(const dqArray_tag* a, const dqArray_tag* b, bool nanEqual) {
    dqCallFrame temporaries;
    return equal(dqMustBeFull(const_cast<dqArray_tag*>(a)), dqMustBeFull(const_cast<dqArray_tag*>(b)), nanEqual);
}

bool isEmptyDouble(const dqArray_tag* a) { return dqIs(a, dqDOUBLE) && dqRows(a) == 0 && dqGetN(a) == 0; }

bool equal(const dqArray_tag* a, const dqArray_tag* b, bool nanEqual) {
    // An element that was never set reads as a 0-by-0 double.
    if (!a || !b) return a == b || isEmptyDouble(a) || isEmptyDouble(b);
    const dqClassID cls = dqClassOf(a);
    if (cls != dqClassOf(b) || dqHasImaginary(a) != dqHasImaginary(b)) return false;
    // From here on both arrays have the same element count, so loops bounded by dqCount(a) may
    // index b too.
    if (!std::equal(dqDims(a), dqDims(a) + dqDimCount(a), dqDims(b), dqDims(b) + dqDimCount(b))) return false;
    // A shared store proves equality just when NaNs match. Otherwise a NaN in it must still make
    // the array differ from itself, so the elements are compared.
    if (a->store == b->store && nanEqual) return true;
    if (dqHasSparseStore(a) || dqHasSparseStore(b)) return equalSparse(a, b, nanEqual);
    // Cells, structs and objects can recurse through their contents. Numbers cannot, so they skip
    // the check.
    if (!isNumeric(cls) && stackIsLow())
        dqErrorMsgIdAndTxt("ZEVRA:RecursionLimit", "These values are nested too deeply to be compared.");
    if (isStruct(cls)) return equalFields(a, b, nanEqual);
    if (isObject(cls)) return equalObjects(a, b);
    if (cls == dqCELL) {
        for (int i = 0; i < dqCount(a); ++i)
            if (!equal(dqCellAt(a, i), dqCellAt(b, i), nanEqual)) return false;
        return true;
    }
    return equalNumbers(cls, a->store->real, b->store->real, dqCount(a), nanEqual) &&
           equalNumbers(cls, a->store->imag, b->store->imag, dqCount(a), nanEqual);
}

}  // namespace

// At the top level null equals just null. The rule that an unset element matches a 0-by-0 double
// applies to nested values.
int dqAreMatricesEqualNanOptional(const dqArray_tag* a, const dqArray_tag* b, int nanEqual) {
    if (!a || !b) return a == b;
    return equal(a, b, nanEqual);
}
