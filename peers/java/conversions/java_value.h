// JavaValue: a Java value of any type, as a property holds it.
#pragma once

#include "platform/java/calls.h"

// The Java type of a value. ClassInfoServer.java has the same numbers, and gives those from `firstOtherClass` on to
// classes as it meets them.
enum class BeanTypeCode : int32_t {
    none = 0,
    byteValue,
    booleanValue,
    charValue,
    shortValue,
    intValue,
    longValue,
    floatValue,
    doubleValue,
    string,
    color,
    point,
    rectangle,
    doubleArray,
    doubleMatrix,
    stringArray,
    firstOtherClass
};

constexpr bool isReference(BeanTypeCode code) { return code >= BeanTypeCode::string; }

// Made with new. It owns its reference, and a copy has a reference of its own.
struct JavaValue {
    java::Value value;
    BeanTypeCode code = BeanTypeCode::none;
};
