// The base class of data types, and the types for numbers, points and host arrays. See word_types.cpp for words and
// interface_types.cpp for objects.
#include <algorithm>
#include <cstring>
#include <type_traits>

#include "platform/core/arrays/arrays.h"
#include "platform/core/saturate.h"
#include "platform/objects/dictionary/basic_types.h"

Enumeration::~Enumeration() = default;
ZevraConversion::~ZevraConversion() = default;
dqArray_tag* ZevraConversion::getCellArrayOfPossibleValues() { return nullptr; }
EnumerationType::~EnumerationType() = default;
RegexpComparison::~RegexpComparison() = default;

QBDataType::~QBDataType() = default;
Enumeration* QBDataType::enumerateValues() { return nullptr; }
const char* QBDataType::getCategory() const { return "Fundamental"; }
int QBDataType::getBitSize() const { return 8 * getStorageSize(); }
int QBDataType::compare(const void* a, const void* b) { return isEqual(a, b) ? 0 : 2; }
EnumerationType* QBDataType::getEnumerationType() { return nullptr; }
ZevraConversion* QBDataType::getZevraConversion() { return nullptr; }
JavaConversion* QBDataType::getJavaConversion() { return nullptr; }
RegexpComparison* QBDataType::getRegexpComparison() { return nullptr; }

namespace {

// One number, or two as a point. With `swapped`, host arrays hold the two in reverse order.
template <class Number, int count, int typeCode, bool swapped = false>
class NumberType : public ConvertingType {
public:
    using ConvertingType::ConvertingType;
    int getTypeCode() const override { return typeCode; }
    int getStorageSize() const override {
        return typeCode == TypeCode::pointer ? int(sizeof(void*)) : int(sizeof(Number));
    }
    bool isEqual(const void* a, const void* b) override {
        if (!a || !b) return a == b;
        return std::equal(numbers(a), numbers(a) + count, numbers(b));
    }
    void* copyValue(const void* v) override {
        return v ? std::memcpy(new Number[count], v, count * sizeof(Number)) : nullptr;
    }
    void releaseValue(void* v) override { delete[] static_cast<Number*>(v); }
    void* arrayToValue(const dqArray_tag* a) override {
        dqArray_tag* const full = dqToFullDouble(const_cast<dqArray_tag*>(a));  // only read here
        const bool fits = full && dqCount(full) == count;
        Number made[count] = {};
        for (int k = 0; fits && k < count; ++k) made[place(k)] = fromDouble(dqReals(full)[k]);
        if (full != a) dqReleaseArray(full);
        if (!fits)
            throw new GenericException(count == 1 ? "The value must be a number." : "The value must be two numbers.");
        return copyValue(made);
    }
    dqArray_tag* valueToArray(const void* v) override {
        dqArray_tag* const a = dqCreateDoubleMatrix(v ? 1 : 0, v ? count : 0, 0);
        for (int k = 0; v && k < count; ++k) dqEditReals(a)[k] = double(numbers(v)[place(k)]);
        return a;
    }

private:
    static const Number* numbers(const void* v) { return static_cast<const Number*>(v); }
    static Number fromDouble(double value) {
        if constexpr (std::is_integral_v<Number>)
            return qv::saturate<Number>(value);
        else
            return value;
    }
    static int place(int k) { return swapped ? count - 1 - k : k; }
};

class ArrayType : public ConvertingType {
public:
    using ConvertingType::ConvertingType;
    int getTypeCode() const override { return TypeCode::pointer; }
    int getStorageSize() const override { return sizeof(void*); }
    bool isEqual(const void* a, const void* b) override {
        return a == b || (a && b && dqAreMatricesEqualNanOptional(array(a), array(b), 1));
    }
    void* copyValue(const void* v) override { return dqCreateSharedCopyNotOnArrayList(array(v)); }
    void releaseValue(void* v) override { dqReleaseArray(static_cast<dqArray_tag*>(v)); }
    void* arrayToValue(const dqArray_tag* a) override { return copyValue(a); }
    dqArray_tag* valueToArray(const void* v) override { return dqCreateSharedCopy(array(v)); }

private:
    static const dqArray_tag* array(const void* v) { return static_cast<const dqArray_tag*>(v); }
};

}  // namespace

QBDataType* IntDataType::getType() {
    static auto* type = new NumberType<int32_t, 1, TypeCode::integer>("int");
    return type;
}
QBDataType* DoubleDataType::getType() {
    static auto* type = new NumberType<double, 1, TypeCode::real>("double");
    return type;
}
QBDataType* PointDataType::getType() {  // kept as vertical, horizontal; scripts read [x y]
    static auto* type = new NumberType<int16_t, 2, TypeCode::pointer, true>("point");
    return type;
}
QBDataType* Real_pointDataType::getType() {
    static auto* type = new NumberType<double, 2, TypeCode::pointer>("real point");
    return type;
}
QBDataType* hostArrayType() {
    static auto* type = new ArrayType("ZEVRA array");
    return type;
}
