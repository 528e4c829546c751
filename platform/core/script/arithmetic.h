// Operators of the script language, element by element. A scalar is paired with every element of the other side.
#pragma once

#include "platform/core/script/tree.h"

namespace script {

Value calculate(Operator op, const dqArray_tag* a, const dqArray_tag* b);
Value negated(const dqArray_tag* a);
Value inverted(const dqArray_tag* a);                      // !a
Value both(const dqArray_tag* a, const dqArray_tag* b);    // a && b
Value either(const dqArray_tag* a, const dqArray_tag* b);  // a || b
Value numberRange(double first, double step, double last);
bool isTrue(const dqArray_tag* a);  // has elements, and none is 0

// f applied to each pair of elements as doubles; the result's class follows the rules of arithmetic.
Value combine(const dqArray_tag* a, const dqArray_tag* b, double (*f)(double, double));
Value apply(const dqArray_tag* a, double (*f)(double));

}  // namespace script
