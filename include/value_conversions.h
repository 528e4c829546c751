// Host arrays to the library's values and back. A conversion raises a host error for an array that it does not accept.
// Pointer values come from utMalloc and belong to the caller; conversions to arrays return new arrays.
#pragma once

#include "include/export.h"
#include "include/value_types.h"

struct GObject_tag;

QV_EXPORT double Matrix_to_Real(dqArray_tag*);
QV_EXPORT int Matrix_to_int(dqArray_tag*);  // truncates and saturates
QV_EXPORT Point* Matrix_to_Point(dqArray_tag*);
QV_EXPORT char* Matrix_to_string(const dqArray_tag*);  // null for an array that is not text
QV_EXPORT GObject_tag* Matrix_to_HObject(dqArray_tag*);
QV_EXPORT GObject_tag* Matrix_to_GObject(dqArray_tag*);
QV_EXPORT GObject_tag** Matrix_to_HObjectArray(dqArray_tag*);  // one for each element, freed with the call
QV_EXPORT int Matrix_to_EnumStrs_EnumValue(const dqArray_tag*, const utEnumTable*);  // below 0: unknown or ambiguous

QV_EXPORT dqArray_tag* Real_to_Matrix(double);
QV_EXPORT dqArray_tag* int_to_Matrix(int);
QV_EXPORT dqArray_tag* Point_to_Matrix(const Point*);
QV_EXPORT dqArray_tag* Rect_to_Matrix(const zkrect*);  // [left top right bottom]
QV_EXPORT dqArray_tag* zevraRect_to_Matrix(const zevraRect*);
QV_EXPORT dqArray_tag* string_to_Matrix(const char*);
QV_EXPORT dqArray_tag* Matrix_to_Matrix(const dqArray_tag*);
QV_EXPORT dqArray_tag* EnumStrs_EnumValue_to_Matrix(int, const utEnumTable*);

QV_EXPORT void StripWhiteSpace(char*);  // in place

enum Units { UNITS_INCHES = 0, UNITS_CENTIMETERS, UNITS_NORMALIZED, UNITS_POINTS, UNITS_PIXELS, UNITS_CHARACTERS };
// Converts [x y width height] in place between two Units; pixels count from 1.
QV_EXPORT void gsConvertZevraRect(WinRec_tag*, double rect[4], int from, int to, const zkrect* reference);
