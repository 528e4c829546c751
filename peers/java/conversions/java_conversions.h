// Property values to Java objects and back, one class for each data type. They are cheap to make:
//
//   java::Ref names = qv::javaFormOf<NStringsJavaConversion>(&strings);
//
// toJava takes the address of a value, also of a number, and returns a new reference; null gives null. toInternal
// returns a new value, which the data type frees (a number is a `new PropertyValue`). It returns null for null, for an
// object of another class and for a value out of range.
#pragma once

#include "platform/java/calls.h"
#include "platform/java/host_values.h"

class NStrings;

#define QV_JAVA_CONVERSION_OF(javaType)            \
    void* toInternal(xzjObject*) override;         \
    xzjObject* toJava(const void* value) override; \
    const char* getJavaClassName() override { return javaType; }

// numbers.cpp
struct IntJavaConversion : JavaConversion {
    QV_JAVA_CONVERSION_OF("int")
};
struct DoubleJavaConversion : JavaConversion {
    QV_JAVA_CONVERSION_OF("double")
};
struct CharJavaConversion : JavaConversion {  // the low byte of an int
    QV_JAVA_CONVERSION_OF("char")
};
struct HandleJavaConversion : JavaConversion {  // null and a handle without an object give -1
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVHandle")
};
struct NIntsJavaConversion : JavaConversion {
    QV_JAVA_CONVERSION_OF("int[]")
};
struct NRealsJavaConversion : JavaConversion {
    QV_JAVA_CONVERSION_OF("double[]")
};
struct Vector2JavaConversion : JavaConversion {  // throws a GenericException* for an array of another length
    QV_JAVA_CONVERSION_OF("double[]")
};
struct XFormJavaConversion : JavaConversion {  // sixteen doubles, column by column
    QV_JAVA_CONVERSION_OF("double[][]")
};

// geometry.cpp
struct PointJavaConversion : JavaConversion {
    QV_JAVA_CONVERSION_OF("java.awt.Point")
};
struct RectJavaConversion : JavaConversion {  // zkrect
    QV_JAVA_CONVERSION_OF("java.awt.Rectangle")
};
struct RealPointJavaConversion : JavaConversion {
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVPoint")
};
struct RealPoint3JavaConversion : JavaConversion {
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVPoint3")
};
struct RealRectJavaConversion : JavaConversion {  // zevraRect
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVRectangle")
};
struct ViewJavaConversion : JavaConversion {  // Real_point
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVView")
};

// colors.cpp. A style set is a number that identifies the words of a property for Java.
struct ColorPtrJavaConversion : JavaConversion {
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVColor")
};
struct NColorPtrJavaConversion : JavaConversion {  // ColorList
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVColor[]")
};
struct MeshColorJavaConversion : JavaConversion {  // ColorSpec
    explicit MeshColorJavaConversion(int set) : styleSet(set) {}
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVMeshColor")
    const int styleSet;
};
struct AlphaJavaConversion : JavaConversion {  // AlphaSpec
    explicit AlphaJavaConversion(int set) : styleSet(set) {}
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVAlpha")
    const int styleSet;
};

// texts.cpp. Texts are translated on their way to Java; `context` and `window` are passed to ioXlateContextWindow.
struct StringJavaConversion : JavaConversion {  // a null text gives an empty String
    QV_JAVA_CONVERSION_OF("java.lang.String")
    virtual xzjObject* toJavaTranslated(const char* text, int context, int window);
    virtual xzjObject* toJavaString(const char* text);  // not translated
};
struct NStringsJavaConversion : JavaConversion {
    QV_JAVA_CONVERSION_OF("java.lang.String[]")
    virtual xzjObject* toJavaTranslated(const NStrings*, int context, int window);
};
struct LineStylesJavaConversion : JavaConversion {  // LineStyleList
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVLineStyles")
};

// objects.cpp
struct QCallbackJavaConversion : JavaConversion {  // a null callback gives one with an empty text
    QV_JAVA_CONVERSION_OF("com.tavrin.qv.types.QVCallback")
};
struct XZArrayRefJavaConversion : JavaConversion {  // dqArray_tag
    QV_JAVA_CONVERSION_OF("com.tavrin.jqe.types.XZArrayRef")
};
struct JavaObjectJavaConversion : JavaConversion {  // JavaValue; a primitive gives null
    QV_JAVA_CONVERSION_OF("java.lang.Object")
};
struct AnnotationJavaConversion : JavaConversion {  // an array that holds a dictionary object
    void* toInternal(xzjObject*) override;
    xzjObject* toJava(const void* value) override;
    const char* getJavaClassName() override;
};

#undef QV_JAVA_CONVERSION_OF

namespace qv {

template <class Conversion>
java::Ref javaFormOf(const void* value) {
    return java::Ref(Conversion().toJava(value));
}

}  // namespace qv
