/*
 * Converts an array to another numeric class. Arrays that already fit are shared, while sparse
 * arrays and objects first become full doubles and are converted from there. The element loop is
 * chosen by two nested class dispatches, one for the source type and one for the target type, and
 * each element goes through convertNumber.
 */
#include "platform/core/arrays/element_types.h"

#include <algorithm>

namespace script {
namespace {

void convertElements(const void* from, dqClassID fromClass, void* to, dqClassID toClass, int count) {
    if (!from || !to) return;
    withElementType(fromClass, [&](auto fromZero) {
        using From = decltype(fromZero);
        withElementType(toClass, [&](auto toZero) {
            using To = decltype(toZero);
            std::transform(static_cast<const From*>(from), static_cast<const From*>(from) + count, static_cast<To*>(to),
                           convertNumber<To, From>);
        });
    });
}

}  // namespace

Value convertTo(const dqArray_tag* a, dqClassID cls) {
    if (dqClassOf(a) == cls && !dqHasSparseStore(a)) return Value::copyOf(a);
    Value full;
    if (!isNumeric(a) || dqHasSparseStore(a)) {
        full = Value::copyOf(a);
        dqArray_tag* converted = dqMustBeFullDouble(full.get());
        if (converted != full.get()) full = Value(converted);
        if (cls == dqDOUBLE) return full;
        // From here a points into full, which must therefore live until the elements have been
        // read.
        a = full.get();
    }
    // Conversion to text or logical drops the imaginary part; for other classes it is kept or
    // refused below.
    bool complex = dqHasImaginary(a) && cls != dqCHAR && cls != dqLOGICAL;
    Value result(dqMakeNumeric(dqDimCount(a), dqDims(a), cls, complex));
    convertElements(dqElements(a), dqClassOf(a), dqEditElements(result.get()), cls, dqCount(a));
    if (complex) {
        // Scripts support complex numbers only in class double.
        if (cls != dqDOUBLE)
            dqErrorMsgIdAndTxt("ZEVRA:array:ComplexClass", "Complex numbers can only be of class double.");
        // The source may be of a class other than double, so its part is read with dqImagElements.
        // The target is double here, as dqEditImags requires.
        convertElements(dqImagElements(a), dqClassOf(a), dqEditImags(result.get()), cls, dqCount(a));
    }
    return result;
}

}  // namespace script
