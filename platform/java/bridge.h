// Calls into the Java machine: a thin layer over JNI that checks every type. For the interpreter thread only.
// calls.h has the same with owners and typed arguments.
//
// Every object that is returned belongs to the caller. The first lookup starts the machine; without one, lookups and
// makers return null. A null object or method makes a call do nothing and return 0. Constructors and instance methods
// of a java.awt.Component run on Java's event thread while the caller waits.
#pragma once

#include <cstdint>

#include "platform/java/machine.h"

struct xzjObject;  // a counted record around one global reference
using xzjClass = xzjObject;
struct xzjMethod;  // methods and fields live for the process
struct xzjField;

// Lookups. One that fails returns null and leaves no exception.
xzjClass* xzjFindClass(const char* name);  // with slashes or dots; also "double" and "[D"
xzjClass* xzjGetObjectClass(xzjObject*);
void xzjReleaseClass(xzjClass*);
bool xzjIsAssignableFrom(xzjClass* from, xzjClass* to);  // true if a `from` is a `to`
xzjMethod* xzjGetMethod(xzjClass*, const char* name, const char* signature);
xzjMethod* xzjGetStaticMethod(xzjClass*, const char* name, const char* signature);
xzjMethod* xzjGetConstructor(xzjClass*, const char* signature);
xzjField* xzjGetField(xzjClass*, const char* name, const char* type);
xzjField* xzjGetStaticField(xzjClass*, const char* name, const char* type);

// Calls. Arguments are read by the signature: int, boolean, char, short and byte as int, long as int64_t, float and
// double as double, all others as xzjObject*. A Void call may drop the result of any method.
xzjObject* xzjCreateObject(xzjClass*, xzjMethod* constructor, ...);  // null if it throws
void xzjCallVoidMethod(xzjObject*, xzjMethod*, ...);
xzjObject* xzjCallObjectMethod(xzjObject*, xzjMethod*, ...);
int xzjCallIntMethod(xzjObject*, xzjMethod*, ...);
bool xzjCallBooleanMethod(xzjObject*, xzjMethod*, ...);
double xzjCallDoubleMethod(xzjObject*, xzjMethod*, ...);
uint16_t xzjCallCharMethod(xzjObject*, xzjMethod*, ...);
int8_t xzjCallByteMethod(xzjObject*, xzjMethod*, ...);
int16_t xzjCallShortMethod(xzjObject*, xzjMethod*, ...);
int64_t xzjCallLongMethod(xzjObject*, xzjMethod*, ...);
float xzjCallFloatMethod(xzjObject*, xzjMethod*, ...);
void xzjCallStaticVoidMethod(xzjClass*, xzjMethod*, ...);
xzjObject* xzjCallStaticObjectMethod(xzjClass*, xzjMethod*, ...);
int xzjCallStaticIntMethod(xzjClass*, xzjMethod*, ...);
bool xzjCallStaticBooleanMethod(xzjClass*, xzjMethod*, ...);
double xzjCallStaticDoubleMethod(xzjClass*, xzjMethod*, ...);
uint16_t xzjCallStaticCharMethod(xzjClass*, xzjMethod*, ...);
int8_t xzjCallStaticByteMethod(xzjClass*, xzjMethod*, ...);
int16_t xzjCallStaticShortMethod(xzjClass*, xzjMethod*, ...);
int64_t xzjCallStaticLongMethod(xzjClass*, xzjMethod*, ...);
float xzjCallStaticFloatMethod(xzjClass*, xzjMethod*, ...);

// For tests: sees every call of a method or constructor ("<init>"). Null ends it.
void xzjObserve(void (*)(const char* method, const char* signature));

int xzjGetIntField(xzjObject*, xzjField*);
bool xzjGetBooleanField(xzjObject*, xzjField*);
xzjObject* xzjGetObjectField(xzjObject*, xzjField*);
int xzjGetStaticIntField(xzjClass*, xzjField*);

// References. Each adds or takes one count of the record; all accept null.
xzjObject* xzjNewGlobalRef(xzjObject*);
void xzjDeleteGlobalRef(xzjObject*);
void xzjReleaseObject(xzjObject*);

// Texts are UTF-8 on this side. Invalid bytes become U+FFFD.
xzjObject* xzjCreateString(const char*);  // null for null
const char* xzjGetString(xzjObject*);     // null for what is no String
void xzjReleaseString(xzjObject*, const char*);

// Arrays. Data are copied; null data give zeros.
xzjObject* xzjCreateDoubleArray(int count, const double*);
xzjObject* xzjCreateIntArray(int count, const int*);
xzjObject* xzjCreateBooleanArray(int count, const uint8_t*);
xzjObject* xzjCreateObjectArray(int count, xzjClass* element, xzjObject* initial);
int xzjGetArrayLength(xzjObject*);  // 0 for what is no array
void xzjSetObjectArrayElement(xzjObject*, int index, xzjObject*);
xzjObject* xzjGetObjectArrayElement(xzjObject*, int index);  // null out of range
// These return copies, for reading; null for an array of another type.
double* xzjGetDoubleArrayElements(xzjObject*);
void xzjReleaseDoubleArrayElements(xzjObject*, double*);
int* xzjGetIntArrayElements(xzjObject*);
void xzjReleaseIntArrayElements(xzjObject*, int*);
void* xzjGetPrimitiveArrayCritical(xzjObject*);
void xzjReleasePrimitiveArrayCritical(xzjObject*, void*);

// Exceptions, and values of a wrong type. Between the first and the last of these three calls one is kept as text; at
// any other time it becomes a warning.
void xzjClearExceptionError();
void xzjDoNotOverwriteExceptionMessage();  // keeps the present text while the caller releases things
void xzjErrorIfException();                // raises "ZEVRA:Java:Exception" with the text, if there is one
bool xzjGetPrintExceptionsFlag();
void xzjSetPrintExceptionsFlag(bool);  // on: one that is kept is also printed as a warning
