// Built-in functions of numbers, and the constants.
#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/core/arrays/element_types.h"
#include "platform/core/script/arithmetic.h"
#include "platform/core/script/builtins.h"

namespace script {
namespace {

constexpr double pi = 3.14159265358979323846;

// `value` is a lambda without captures passed as a template argument, so each constant gets its
// own gateway. Arguments are refused: pi(3) is an error.
template <auto value>
void constantFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag**) {
    needArguments(nrhs, 0, 0);
    plhs[0] = value();
}

// Called before apply(), combine() and reduce() work on the real parts, which would drop an
// imaginary part silently.
void noImaginary(const dqArray_tag* a) {
    if (dqHasImaginary(a)) dqErrorMsgIdAndTxt("ZEVRA:array:Complex", "This function takes real numbers only.");
}

// f is a function pointer, whose type selects among the overloads of <cmath>.
template <double (*f)(double)>
void oneNumber(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    noImaginary(prhs[0]);
    plhs[0] = apply(prhs[0], f).give();
}
// combine() pairs a scalar with each element and picks the class, so mod(int8(7), 4) is an int8.
template <double (*f)(double, double)>
void twoNumbers(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 2, 2);
    noImaginary(prhs[0]);
    noImaginary(prhs[1]);
    plhs[0] = combine(prhs[0], prhs[1], f).give();
}

// The sign is that of y.
double modulo(double x, double y) {
    // std::fmod would give NaN for a divisor of 0.
    if (y == 0) return x;
    double rest = std::fmod(x, y);
    // fmod takes the sign of x, so a rest of the other sign is moved by one y: for -7 and 3 it is
    // -1, which becomes 2. A rest of 0 stays, or mod(6, -3) would give -3.
    return rest != 0 && (rest < 0) != (y < 0) ? rest + y : rest;
}
// NaN loses against a number on either side: a NaN in x gives y, and a NaN in y makes the
// comparison false and gives x. That makes NaN a neutral start for reduce().
double smaller(double x, double y) { return std::isnan(x) || y < x ? y : x; }
double larger(double x, double y) { return std::isnan(x) || y > x ? y : x; }
double sum(double x, double y) { return x + y; }
// NaN counts as false here but as true in both(), so for a lone NaN `any` is false and `all` is
// true.
double either(double x, double y) { return (x != 0 && !std::isnan(x)) || (y != 0 && !std::isnan(y)); }
double both(double x, double y) { return x != 0 && y != 0; }

// Reduces a vector to one number, and a matrix to one number for each column.
Value reduce(const dqArray_tag* a, double (*f)(double, double), double start) {
    noImaginary(a);
    Value numbers = convertTo(a, dqDOUBLE);
    const double* next = dqReals(numbers.get());
    // A single row is treated as one column. An empty array becomes one column without rows, so
    // the result is `start` (the sum of [] is 0) and the division below never meets 0 rows.
    int rows = dqRows(a) == 1 || dqCount(a) == 0 ? dqCount(a) : dqRows(a);
    int columns = dqCount(a) == 0 ? 1 : dqCount(a) / rows;
    Value result(dqCreateDoubleMatrix(1, columns, 0));
    double* out = dqEditReals(result.get());
    // Elements are stored column by column, so `next` moves on by one column each time. A 2 by 3
    // matrix gives three numbers from two elements each.
    for (int column = 0; column < columns; ++column, next += rows) {
        out[column] = start;
        for (int row = 0; row < rows; ++row) out[column] = f(out[column], next[row]);
    }
    return result;
}

template <double (*f)(double, double)>
void minOrMax(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs == 2) return twoNumbers<f>(nlhs, plhs, nrhs, prhs);
    needArguments(nrhs, 1, 1);
    // Without this case reduce() would return its start value, NaN, for an empty array.
    if (dqCount(prhs[0]) == 0)
        plhs[0] = dqCreateDoubleMatrix(0, 0, 0);
    else
        plhs[0] = reduce(prhs[0], f, std::numeric_limits<double>::quiet_NaN()).give();
}
void sumFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    plhs[0] = reduce(prhs[0], sum, 0).give();
}
// `start` must leave the other operand's truth unchanged in f: 0 for either(), 1 for both(). It is
// also the answer for an empty array.
template <double (*f)(double, double), int start>
void truthFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    plhs[0] = convertTo(reduce(prhs[0], f, start).get(), dqLOGICAL).give();
}
void isnanFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    Value numbers = convertTo(prhs[0], dqDOUBLE);
    // The return type is written out because apply() takes a pointer to a function returning
    // double, and a lambda returning bool does not convert to that.
    Value answers = apply(numbers.get(), [](double x) -> double { return std::isnan(x); });
    plhs[0] = convertTo(answers.get(), dqLOGICAL).give();
}

constexpr Builtin rows[] = {
    {"pi", constantFunction<[] { return dqMakeDouble(pi); }>},
    {"Inf", constantFunction<[] { return dqMakeDouble(std::numeric_limits<double>::infinity()); }>},
    {"NaN", constantFunction<[] { return dqMakeDouble(std::numeric_limits<double>::quiet_NaN()); }>},
    {"true", constantFunction<[] { return dqCreateLogicalScalar(true); }>},
    {"false", constantFunction<[] { return dqCreateLogicalScalar(false); }>},
    {"sin", oneNumber<std::sin>},
    {"cos", oneNumber<std::cos>},
    {"tan", oneNumber<std::tan>},
    {"exp", oneNumber<std::exp>},
    {"log", oneNumber<std::log>},
    {"sqrt", oneNumber<std::sqrt>},
    {"abs", oneNumber<std::fabs>},
    {"floor", oneNumber<std::floor>},
    {"round", oneNumber<std::round>},
    {"atan2", twoNumbers<std::atan2>},
    {"mod", twoNumbers<modulo>},
    {"min", minOrMax<smaller>},
    {"max", minOrMax<larger>},
    {"sum", sumFunction},
    {"any", truthFunction<either, 0>},
    {"all", truthFunction<both, 1>},
    {"isnan", isnanFunction},
};
// The unnamed namespace lets `rows` and `registered` appear in several source files without a
// clash.
[[maybe_unused]] const bool registered = registerBuiltins(rows);

}  // namespace
}  // namespace script
