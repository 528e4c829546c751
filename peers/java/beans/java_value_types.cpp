// The two property data types that hold Java values: JavaValue, and the plain Java object, a counted xzjObject.
#include "object_model/gateways/gateways.h"
#include "object_model/properties/set_checks.h"
#include "object_model/values/equality.h"
#include "peers/java/beans/bean_rows.h"
#include "platform/java/array_elements.h"
#include "platform/java/host_values.h"
#include "platform/window/text/glyphs.h"

namespace {

using Code = BeanTypeCode;

bool areEqual(xzjObject* a, xzjObject* b) {
    static java::Method equals("java/lang/Object", "equals", "(Ljava/lang/Object;)Z");
    return a && b ? equals(a, {b}).toBool() : a == b;
}

dqArray_tag* closestArray(xzjObject* borrowed) {
    return javaConvertJavaObjectToClosestZevraArray(xzjNewGlobalRef(borrowed));
}

dqArray_tag* javaValueToArray(const JavaValue* held) {
    static const JavaValue nothing;
    const auto& [value, code] = held ? *held : nothing;
    switch (code) {
        case Code::none:
            return dqCreateDoubleMatrix(0, 0, 0);
        case Code::byteValue:
            return JByte2dqArray(int8_t(value.integer));
        case Code::booleanValue:
            return EnumStrs_EnumValue_to_Matrix(value.toBool(), &qv::onOffTable);
        case Code::charValue:
            return JChar2dqArray(uint16_t(value.integer));
        case Code::shortValue:
            return JShort2dqDoubleArray(int16_t(value.integer));
        case Code::intValue:
            return JInt2dqDoubleArray(value.toInt());
        case Code::longValue:
            return JLong2dqDoubleArray(value.integer);
        case Code::floatValue:
            return JFloat2dqDoubleArray(float(value.real));
        case Code::doubleValue:
            return JDouble2dqArray(value.real);
        case Code::string:
            return JString2dqArray(value.object.get());
        case Code::doubleArray:
            return jDouble2qDouble_ND(value.object.get(), 1);
        case Code::doubleMatrix:
            return jDouble2qDouble_ND(value.object.get(), 2);
        default:
            return closestArray(value.object.get());
    }
}

// Takes a character as text or as its number.
int characterIn(dqArray_tag* array) {
    const std::u32string text = dqIs(array, dqCHAR) ? decodeUtf8(qv::textOf(array)) : U"";
    return text.size() == 1 ? static_cast<int>(text[0]) : Matrix_to_int(array);
}

// Numbers are cut to the width of their type here, so that they compare as Java will hold them.
java::Value convertByCode(dqArray_tag* array, Code code) {
    switch (code) {
        case Code::byteValue:
            return int{int8_t(Matrix_to_int(array))};
        case Code::booleanValue:
            return Matrix_to_EnumStrs_EnumValue(array, &qv::onOffTable) == 1;
        case Code::charValue:
            return int{uint16_t(characterIn(array))};
        case Code::shortValue:
            return int{int16_t(Matrix_to_int(array))};
        case Code::intValue:
            return Matrix_to_int(array);
        case Code::longValue:
            return qv::saturate<int64_t>(Matrix_to_Real(array));
        case Code::floatValue:
            return double{float(Matrix_to_Real(array))};
        case Code::doubleValue:
            return Matrix_to_Real(array);
        case Code::string:
            return java::makeString(NStrings(array).getStringAt(0));
        case Code::doubleArray:
            return java::Ref(qNumericArray2jDouble_ND(array, "[D"));
        case Code::doubleMatrix:
            return java::Ref(qNumericArray2jDouble_ND(array, "[[D"));
        default:
            return java::Ref(javaConvertZevraToClosestJavaObject(array));
    }
}
JavaValue arrayToJavaValue(dqArray_tag* array, Code code) { return {convertByCode(array, code), code}; }

JavaValue arrayToStringArray(dqArray_tag* array, Code code) {
    static java::Class strings("java/lang/String");
    const NStrings texts(array);
    const auto textAt = [&](int i) { return java::makeString(texts.getStringAt(i)); };
    return {java::makeObjectArray(strings, texts.getCount(), textAt), code};
}

// Returns null for the data of an event, which cannot be set.
JavaValue* newJavaValue(dqArray_tag* array, PropertyRecord* record) {
    const BeanPropertyRecord& part = qv::beans::beanPartOf(record);
    return part.converter ? new JavaValue(part.converter(array, part.code)) : nullptr;
}

constexpr auto& JavaValue_get_convert_fcn = qv::fetchAndConvert<javaValueToArray>;
constexpr auto& JavaValue_set_check_fcn = qv::convertAndStore<newJavaValue>;
PropertyValue JavaValue_array_to_value(dqArray_tag* array, PropertyRecord* record) {
    return newJavaValue(array, record);
}
void* JavaValue_duplicate(const void* value, PropertyRecord*) {
    return new JavaValue(*static_cast<const JavaValue*>(value));
}
void JavaValue_free(void* value, PropertyRecord*) { delete static_cast<JavaValue*>(value); }

bool JavaValue_isEqual(PropertyValue first, PropertyValue second, PropertyRecord*) {
    const JavaValue *a = first.as<JavaValue>(), *b = second.as<JavaValue>();
    if (!a || !b) return a == b;
    if (a->code != b->code) return false;
    if (a->code == Code::none || isReference(a->code)) return areEqual(a->value.object.get(), b->value.object.get());
    return a->code >= Code::floatValue ? a->value.real == b->value.real : a->value.integer == b->value.integer;
}

// An empty array is null, which needs no machine.
std::optional<PropertyValue> closestObject(dqArray_tag* array) {
    if (!dqIs(array, dqDOUBLE) || dqRows(array) > 0 || dqGetN(array) > 0) xzjInit();
    return PropertyValue(javaConvertZevraToClosestJavaObject(array));
}

constexpr auto& JavaObject_get_convert_fcn = qv::fetchAndConvert<closestArray>;
constexpr auto& JavaObject_set_check_fcn = qv::convertAndStore<closestObject>;
PropertyValue JavaObject_array_to_value(dqArray_tag* array, PropertyRecord*) {
    if (!dqIs(array, dqJAVA)) dqErrorMsgIdAndTxt("ZEVRA:qv:bean:ExpectedJavaObject", "Expected a java object");
    return qJava2jObject(array);
}
void* JavaObject_duplicate(const void* object, PropertyRecord*) {
    return xzjNewGlobalRef(PropertyValue(object).as<xzjObject>());
}
void JavaObject_free(void* object, PropertyRecord*) { xzjReleaseObject(static_cast<xzjObject*>(object)); }
bool JavaObject_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return areEqual(a.as<xzjObject>(), b.as<xzjObject>());
}

[[maybe_unused]] const bool registered = [] {
    propSetTypeEntry({qv::DataType::javaValue, qv::StorageKind::pointer, JavaValue_get_convert_fcn,
                      JavaValue_set_check_fcn, nullptr, JavaValue_duplicate, JavaValue_free, JavaValue_isEqual,
                      alwaysUnequal, JavaValue_array_to_value});
    propSetTypeEntry({qv::DataType::javaObject, qv::StorageKind::pointer, JavaObject_get_convert_fcn,
                      JavaObject_set_check_fcn, nullptr, JavaObject_duplicate, JavaObject_free, JavaObject_isEqual,
                      alwaysUnequal, JavaObject_array_to_value});
    return true;
}();

}  // namespace

BeanPropertyRecord::Converter* qv::beans::converterFor(BeanTypeCode code) {
    return code == Code::stringArray ? arrayToStringArray : arrayToJavaValue;
}
