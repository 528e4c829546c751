/*
 * Calculates and compares script arrays element by element. calculate() directs the work: equality
 * of handle objects of one kind goes to an object test, operands with an imaginary part go to
 * complex arithmetic, and the rest goes to one template for numbers or one for truth values. Both
 * templates turn their operands into doubles, take the dimensions from shapeSource() and fill a
 * raw result through overPairs(). Numbers are then converted to the class that the operands call
 * for, while comparisons give logical values. No state is kept between calls.
 */
#include "platform/core/script/arithmetic.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <functional>

#include "platform/core/arrays/element_types.h"
#include "platform/core/arrays/store.h"

namespace script {
namespace {

// The array itself when it is a full double array, else a converted copy that `keep` holds.
const dqArray_tag* asDouble(const dqArray_tag* a, Value& keep) {
    if (dqReals(a)) return a;
    keep = convertTo(a, dqDOUBLE);
    return keep.get();
}

// An integer class wins over single, and single over double: int8 with single gives int8. Two
// different integer classes raise an error, and what is left is calculated as double.
dqClassID resultClass(const dqArray_tag* a, const dqArray_tag* b) {
    dqClassID x = dqClassOf(a), y = dqClassOf(b);
    if (isInteger(x) && isInteger(y) && x != y)
        dqErrorMsgIdAndTxt("ZEVRA:array:ClassesDisagree",
                           "Numbers of class %s and %s cannot be calculated with each other. Convert some of them.",
                           dqClassNameOf(a), dqClassNameOf(b));
    if (isInteger(x)) return x;
    if (isInteger(y)) return y;
    return x == dqSINGLE || y == dqSINGLE ? dqSINGLE : dqDOUBLE;
}

// Returns the operand whose dimensions the result gets.
const dqArray_tag* shapeSource(const dqArray_tag* a, const dqArray_tag* b) {
    // A scalar takes the shape of the other side even if that is empty, so 1 + [] has no elements.
    if (dqCount(a) == 1) return b;
    if (dqCount(b) == 1) return a;
    int dimensions = dqDimCount(a);
    // The numbers of dimensions are compared first, so that std::equal never reads past the end of
    // b's.
    if (dimensions != dqDimCount(b) || !std::equal(dqDims(a), dqDims(a) + dimensions, dqDims(b)))
        dqErrorMsgIdAndTxt("ZEVRA:SizesDisagree", "The sizes of the two sides disagree.");
    return a;
}

// The elements start out unfilled, so the caller has to write each one before the result is passed
// on.
Value newResult(const dqArray_tag* shape, dqClassID cls) {
    core::StorePtr store(core::newUnfilledStore(cls, dqCount(shape)));
    return Value(core::onList(core::newHeader(std::move(store), dqDimCount(shape), dqDims(shape))));
}

// `count` comes from shapeSource(). When one side is a scalar and the other is empty it is 0, and
// no element is read.
template <class T, class Result, class F>
void overPairs(const T* a, int countA, const T* b, int countB, Result* out, int count, F f) {
    if (countB == 1) {
        for (int i = 0; i < count; ++i) out[i] = f(a[i], *b);
    } else if (countA == 1) {
        for (int i = 0; i < count; ++i) out[i] = f(*a, b[i]);
    } else {
        for (int i = 0; i < count; ++i) out[i] = f(a[i], b[i]);
    }
}

template <class F>
Value numbersFrom(const dqArray_tag* a, const dqArray_tag* b, F f) {
    const double *x = dqReals(a), *y = dqReals(b);
    // Two real double scalars need no conversion, class check or shape, only one new number.
    if (x && y && dqCount(a) == 1 && dqCount(b) == 1) return Value(dqMakeDouble(f(*x, *y)));  // fast path

    Value keepA, keepB;
    // The class is read before asDouble() replaces the operands, because the converted copies are
    // double.
    dqClassID cls = resultClass(a, b);
    a = asDouble(a, keepA);
    b = asDouble(b, keepB);
    const dqArray_tag* shape = shapeSource(a, b);
    Value result = newResult(shape, dqDOUBLE);
    overPairs(dqReals(a), dqCount(a), dqReals(b), dqCount(b), dqEditReals(result.get()), dqCount(shape), f);
    // The move is spelled out because a local variable inside a conditional expression is not
    // moved by itself.
    return cls == dqDOUBLE ? std::move(result) : convertTo(result.get(), cls);
}

// Handle objects of one kind compare as objects.
Value objectsEqual(const dqArray_tag* a, const dqArray_tag* b, bool wanted) {
    const dqElementOps* ops = dqElementOpsOf(a);
    const dqArray_tag* shape = shapeSource(a, b);
    Value result(dqMakeNumeric(dqDimCount(shape), dqDims(shape), dqLOGICAL, 0));
    bool* out = static_cast<bool*>(dqEditElements(result.get()));
    for (int i = 0; i < dqCount(shape); ++i) {
        void* x = dqObjectAt(a, dqCount(a) == 1 ? 0 : i);
        void* y = dqObjectAt(b, dqCount(b) == 1 ? 0 : i);
        // Identical pointers are equal, two nulls included; a null never equals an object. Without
        // an `equal` function only identity counts. Comparing with `wanted` turns the answer round
        // for notEqual.
        out[i] = (x == y || (x && y && ops->equal && ops->equal(x, y))) == wanted;
    }
    return result;
}

// resultClass() is not asked here, so different integer classes can be compared although they
// cannot be added.
template <class F>
Value comparison(const dqArray_tag* a, const dqArray_tag* b, F f) {
    Value keepA, keepB;
    a = asDouble(a, keepA);
    b = asDouble(b, keepB);
    const dqArray_tag* shape = shapeSource(a, b);
    // One element in the shape means one on both sides, since a scalar beside an array takes the
    // array's shape.
    if (dqCount(shape) == 1) return Value(dqCreateLogicalScalar(f(*dqReals(a), *dqReals(b))));
    Value result = newResult(shape, dqLOGICAL);
    overPairs(dqReals(a), dqCount(a), dqReals(b), dqCount(b), static_cast<bool*>(dqEditElements(result.get())),
              dqCount(shape), f);
    return result;
}

using Complex = std::complex<double>;

// Needs a full double array, so callers run asDouble() first. A real operand gets 0 as its
// imaginary part, which lets real and complex operands mix.
std::vector<Complex> complexNumbers(const dqArray_tag* a) {
    const double *real = dqReals(a), *imaginary = dqImags(a);
    std::vector<Complex> numbers(dqCount(a));
    for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = {real[i], imaginary ? imaginary[i] : 0};
    return numbers;
}

Value calculateComplex(Operator op, const dqArray_tag* a, const dqArray_tag* b) {
    Value keepA, keepB;
    a = asDouble(a, keepA);
    b = asDouble(b, keepB);
    const dqArray_tag* shape = shapeSource(a, b);
    std::vector<Complex> x = complexNumbers(a), y = complexNumbers(b), result(dqCount(shape));
    auto overAll = [&](auto f) {
        overPairs(x.data(), int(x.size()), y.data(), int(y.size()), result.data(), int(result.size()), f);
    };
    switch (op) {
        case Operator::add:
            overAll(std::plus());
            break;
        case Operator::subtract:
            overAll(std::minus());
            break;
        case Operator::multiply:
            overAll(std::multiplies());
            break;
        case Operator::divide:
            overAll(std::divides());
            break;
        case Operator::power:
            overAll([](Complex p, Complex q) { return std::pow(p, q); });
            break;
        case Operator::equal:
            // Truth values travel as 1 or 0 in the real part, so the same result buffer serves
            // them too; they become logical at the end.
            overAll([](Complex p, Complex q) { return Complex(p == q); });
            break;
        case Operator::notEqual:
            overAll([](Complex p, Complex q) { return Complex(p != q); });
            break;
        default:
            dqErrorMsgIdAndTxt("ZEVRA:array:ComplexOrder", "Complex numbers have no order.");
    }
    bool logical = op == Operator::equal || op == Operator::notEqual;
    // Only arithmetic asks for an imaginary part, and keeps it even where it comes out 0: i * i
    // gives -1 + 0i.
    Value array(dqMakeNumeric(dqDimCount(shape), dqDims(shape), dqDOUBLE, !logical));
    double* real = dqEditReals(array.get());
    double* imaginary = logical ? nullptr : dqEditImags(array.get());
    for (size_t i = 0; i < result.size(); ++i) {
        real[i] = result[i].real();
        if (imaginary) imaginary[i] = result[i].imag();
    }
    return logical ? convertTo(array.get(), dqLOGICAL) : std::move(array);
}

// std::pow is overloaded and cannot be passed to a template by name. With real operands a negative
// base and a fractional exponent give NaN; only complex operands get a complex root.
double power(double base, double exponent) { return std::pow(base, exponent); }

}  // namespace

Value calculate(Operator op, const dqArray_tag* a, const dqArray_tag* b) {
    // Objects are tested first, because the paths below would try to convert them to numbers. Two
    // nulls from dqElementOpsOf must not count as one kind, hence the first condition.
    if (dqElementOpsOf(a) && dqElementOpsOf(a) == dqElementOpsOf(b) &&
        (op == Operator::equal || op == Operator::notEqual))
        return objectsEqual(a, b, op == Operator::equal);
    if (dqHasImaginary(a) || dqHasImaginary(b)) return calculateComplex(op, a, b);
    switch (op) {
        case Operator::add:
            return numbersFrom(a, b, std::plus<double>());
        case Operator::subtract:
            return numbersFrom(a, b, std::minus<double>());
        case Operator::multiply:
            return numbersFrom(a, b, std::multiplies<double>());
        case Operator::divide:
            return numbersFrom(a, b, std::divides<double>());
        case Operator::power:
            return numbersFrom(a, b, power);
        case Operator::equal:
            return comparison(a, b, std::equal_to<double>());
        case Operator::notEqual:
            return comparison(a, b, std::not_equal_to<double>());
        case Operator::less:
            return comparison(a, b, std::less<double>());
        case Operator::lessEqual:
            return comparison(a, b, std::less_equal<double>());
        case Operator::greater:
            return comparison(a, b, std::greater<double>());
        case Operator::greaterEqual:
            return comparison(a, b, std::greater_equal<double>());
    }
    return {};
}

Value combine(const dqArray_tag* a, const dqArray_tag* b, double (*f)(double, double)) { return numbersFrom(a, b, f); }

// Pairing the operand with itself keeps integer and single classes and makes others double: the
// root of an int8 is calculated as a double, then converted to int8. Only real parts are read.
Value apply(const dqArray_tag* a, double (*f)(double)) {
    Value keep;
    dqClassID cls = resultClass(a, a);
    a = asDouble(a, keep);
    Value result = newResult(a, dqDOUBLE);
    std::transform(dqReals(a), dqReals(a) + dqCount(a), dqEditReals(result.get()), f);
    return cls == dqDOUBLE ? std::move(result) : convertTo(result.get(), cls);
}

// The double -1 leaves the class alone: an int8 stays int8.
Value negated(const dqArray_tag* a) {
    Value minusOne(dqMakeDouble(-1));
    return calculate(Operator::multiply, a, minusOne.get());
}

// An element is inverted by comparing it with 0, so NaN gives false and an empty array stays
// empty.
Value inverted(const dqArray_tag* a) {
    Value zero(dqMakeDouble(0));
    return calculate(Operator::equal, a, zero.get());
}

// Both sides are already evaluated here, so nothing is skipped. NaN is not 0 and counts as true.
Value both(const dqArray_tag* a, const dqArray_tag* b) { return comparison(a, b, std::logical_and<double>()); }
Value either(const dqArray_tag* a, const dqArray_tag* b) { return comparison(a, b, std::logical_or<double>()); }

Value numberRange(double first, double step, double last) {
    // The tolerance lets 0:0.1:1 end with 1 despite rounding errors.
    double steps = std::floor((last - first) / step + 1e-10);
    // A step in the wrong direction gives a negative count, as 5:1:1 gives -4, and the range is
    // empty. The negated test also catches NaN. A step of 0 needs its own test, since 1:0:5 would
    // give infinity.
    if (step == 0 || !(steps >= 0)) return Value(dqCreateDoubleMatrix(1, 0, 0));
    // Refusing the largest int itself keeps int(steps) + 1 below from overflowing.
    if (steps >= std::numeric_limits<int>::max()) dqErrMsg(StandardError::integerOutOfRange);
    Value result(dqCreateDoubleMatrix(1, int(steps) + 1, 0));
    double* out = dqEditReals(result.get());
    // Multiplying instead of adding up keeps rounding errors from accumulating.
    for (int i = 0; i <= int(steps); ++i) out[i] = first + i * step;
    // The tolerance can carry the final number past the end. For 0:0.1:0.3 the quotient is just
    // below 3 and counts as 3, but 3 * 0.1 is slightly above 0.3, so it is set to 0.3.
    if (step > 0 ? out[int(steps)] > last : out[int(steps)] < last) out[int(steps)] = last;
    return result;
}

bool isTrue(const dqArray_tag* a) {
    // Without this test the search below would find no 0 in an empty array and call it true.
    if (dqCount(a) == 0) return false;
    if (const double* numbers = dqReals(a)) {
        const double* end = numbers + dqCount(a);
        return std::find(numbers, end, 0.0) == end;
    }
    // The converted array is a full double array, so the second call takes the branch above and
    // the recursion ends.
    Value converted = convertTo(a, dqDOUBLE);
    return isTrue(converted.get());
}

}  // namespace script
