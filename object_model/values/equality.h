// Equality of internal property values, which lets the dictionary skip a set to the current value. Two null pointers
// are equal; a null and a value never are.
#pragma once

#include "object_model/properties/record.h"

// Numbers. NaN equals nothing.
PropertyRecord::Equal int_isEqual, Real_isEqual, alwaysUnequal;
PropertyRecord::Equal Real_isNearlyEqual;  // for widths and margins: up to the last bit
// Element by element, so that NaN equals nothing and 0 equals -0
PropertyRecord::Equal RealPair_isEqual, Color_isEqual, AlphaSpec_isEqual, ColorSpec_isEqual, Real_point3List_isEqual;
// Byte by byte: the same NaN is equal
PropertyRecord::Equal Real_pair_isEqual, Real_point_isEqual, Real_point3_isEqual, zevraRect_isEqual, Rect_isEqual,
    Point_isEqual, NReals_isEqual, NInts_isEqual;
PropertyRecord::Equal string_isEqual;  // null reads as ""
PropertyRecord::Equal QCallback_isEqual, NStrings_isEqual, Matrix_isEqual;
PropertyRecord::Equal CellMatrix_isEqual;  // also compares the classes of cells inside cells
// The same, but what is too long to compare counts as different
PropertyRecord::Equal NReals_isEqualCapped, NInts_isEqualCapped, NStrings_isEqualCapped, Matrix_isEqualCapped;
