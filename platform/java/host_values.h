// Java objects as values of the host language, and conversions between host arrays and Java objects.
// A Java value is an array of class dqJAVA whose class name is the object's. New arrays are on the array list, and
// objects that are returned belong to the caller.
#pragma once

#include "platform/core/arrays/arrays.h"
#include "platform/java/bridge.h"

// Converts the values of one property data type.
class JavaConversion {
public:
    virtual ~JavaConversion();
    virtual void* toInternal(xzjObject*) = 0;          // a new value
    virtual xzjObject* toJava(const void* value) = 0;  // a new reference
    virtual const char* getJavaClassName() = 0;
};

dqArray_tag* jObject2qJava(xzjObject*);        // takes the reference over; a 0-by-0 double for null
xzjObject* qJava2jObject(const dqArray_tag*);  // null for an array of another class

// Text gives a String, a cell of texts a String[], a logical a Boolean, a number a Double, numbers a double[] or
// double[][], [] null, a Java value its object, and anything else an array reference.
xzjObject* javaConvertZevraToClosestJavaObject(const dqArray_tag*);
// The reverse, also for the other primitives and their arrays; any other object becomes a Java value. Takes the
// reference over.
dqArray_tag* javaConvertJavaObjectToClosestZevraArray(xzjObject*);

// An XZArrayRef names a shared copy that is kept until Java has collected the reference. Both return null for null.
xzjObject* jCreateXZArrayRef(const dqArray_tag*);
dqArray_tag* jXZArrayRef2qArray(xzjObject*);

// These borrow their object. One of another class gives an empty array.
dqArray_tag* jDouble2qDouble_ND(xzjObject*, int rank);  // double[] as n-by-1; double[][] with one row per inner array
dqArray_tag* jString2qChar_ND(xzjObject*, int rank);    // String[] as a character matrix
dqArray_tag* jPrimitiveArray2dqArray(xzjObject*);  // n-by-1: boolean[] as logical, others as double; char[] as text
dqArray_tag* JString2dqArray(xzjObject*);
// "[D": all elements in order; "[[D": one inner array per row. Raises an error for what holds no numbers.
xzjObject* qNumericArray2jDouble_ND(const dqArray_tag*, const char* type);

inline dqArray_tag* JByte2dqArray(int8_t value) { return dqMakeDouble(value); }
inline dqArray_tag* JChar2dqArray(uint16_t value) { return dqMakeDouble(value); }
inline dqArray_tag* JShort2dqDoubleArray(int16_t value) { return dqMakeDouble(value); }
inline dqArray_tag* JInt2dqDoubleArray(int32_t value) { return dqMakeDouble(value); }
inline dqArray_tag* JLong2dqDoubleArray(int64_t value) { return dqMakeDouble(double(value)); }
inline dqArray_tag* JFloat2dqDoubleArray(float value) { return dqMakeDouble(value); }
inline dqArray_tag* JDouble2dqArray(double value) { return dqMakeDouble(value); }

// A Java value may stand for a graphics handle. Its first conversion to double asks the converter (-1: none), and the
// listener is notified from the next pass of the event loop when no array holds the value any more.
void ojSetExternalDoubleConverter(double (*toHandle)(const dqArray_tag*));
void ojSetExternalDoubleDestroyListener(void (*)(double handle));
