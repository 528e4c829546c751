// The last step of every set: convert a host value, check it, and store it on the object, or as a default.
// A set-check raises its own error or returns valueRefused, which the caller reports as "Bad value for".
//
// Most set-checks are a conversion and nothing more. A new one: qv::convertAndStore<matrixToTickList>.
#pragma once

#include <optional>
#include <type_traits>

#include "object_model/properties/record.h"
#include "object_model/values/conversion.h"

namespace qv {

constexpr int valueRefused = 2;

// Stores a converted value on the object or, without one, as a default. Takes ownership of a pointer value. Returns 0.
int storeChecked(PropertyValue, GObject_tag*, PropertyRecord*, DefaultNode* list, const char* name);

// The set-check made of a conversion, which may also take the property's record. A null pointer and nullopt refuse.
template <auto Convert>
int convertAndStore(dqArray_tag* array, GObject_tag* object, PropertyRecord* record, DefaultNode* list,
                    const char* name, PropertyEnumTable*) {
    auto value = [&] {
        if constexpr (requires { Convert(array, record); })
            return Convert(array, record);
        else
            return Convert(array);
    }();
    if constexpr (std::is_arithmetic_v<decltype(value)>)
        return storeChecked(value, object, record, list, name);
    else if constexpr (std::is_pointer_v<decltype(value)>)
        return value ? storeChecked(value, object, record, list, name) : valueRefused;
    else
        return value ? storeChecked(*value, object, record, list, name) : valueRefused;
}

// Conversions with the rules of common properties. They raise an error for a value that breaks the rule.
namespace checked {
std::optional<int> enumValue(dqArray_tag*, PropertyRecord*);
std::optional<int> nonnegativeInt(dqArray_tag*);   // warns
std::optional<double> objectHandle(dqArray_tag*);  // warns
double finite(dqArray_tag*);
double positive(dqArray_tag*);
double nonnegative(dqArray_tag*);
double fraction(dqArray_tag*);  // 0 to 1
Real_point3* finitePoint3(dqArray_tag*);
NReals* increasing(dqArray_tag*);
char* oneCharacter(dqArray_tag*);
char* oneLine(dqArray_tag*);
char* lines(dqArray_tag*);
zevraRect* sizedRect(dqArray_tag*);  // width and height above 0
zevraRect* inset(dqArray_tag*);
zkrect* edges(dqArray_tag*);                                              // [left top right bottom]
std::optional<PropertyValue> colorOrNone(dqArray_tag*, PropertyRecord*);  // none: the first word of the record's table
}  // namespace checked

}  // namespace qv

inline constexpr PropertyRecord::SetCheck
    &EnumProperty_set_check_fcn = qv::convertAndStore<qv::checked::enumValue>,
    &Matrix_to_NStrings_set_check_fcn = qv::convertAndStore<Matrix_to_NStrings>,
    &Matrix_to_NReals_set_check_fcn = qv::convertAndStore<Matrix_to_NReals>,
    &Matrix_to_increasing_NReals_set_check_fcn = qv::convertAndStore<qv::checked::increasing>,
    &Matrix_to_char_set_check_fcn = qv::convertAndStore<qv::checked::oneCharacter>,
    &Matrix_to_string_set_check_fcn = qv::convertAndStore<qv::checked::oneLine>,
    &Matrix_to_multi_line_string_set_check_fcn = qv::convertAndStore<qv::checked::lines>,
    &Matrix_to_Matrix_set_check_fcn = qv::convertAndStore<dqCreateSharedCopyNotOnArrayList>,
    &Matrix_to_ColorOrNone_set_check_fcn = qv::convertAndStore<qv::checked::colorOrNone>,
    &Matrix_to_Color_set_check_fcn = qv::convertAndStore<Matrix_to_Color>,
    &Matrix_to_ColorSpec_set_check_fcn = qv::convertAndStore<Matrix_to_ColorSpec>,
    &Matrix_to_AlphaSpec_set_check_fcn = qv::convertAndStore<Matrix_to_AlphaSpec>,
    &Matrix_to_QCallback_set_check_fcn = qv::convertAndStore<MatrixToQCallback>,
    &Matrix_to_Handle_set_check_fcn = qv::convertAndStore<qv::checked::objectHandle>,
    &Matrix_to_nonnegative_int_set_check_fcn = qv::convertAndStore<qv::checked::nonnegativeInt>,
    &Matrix_to_Real_set_check_fcn = qv::convertAndStore<qv::checked::finite>,
    &Matrix_to_positive_Real_set_check_fcn = qv::convertAndStore<qv::checked::positive>,
    &Matrix_to_nonnegative_Real_set_check_fcn = qv::convertAndStore<qv::checked::nonnegative>,
    &Matrix_to_Real_0_1_set_check_fcn = qv::convertAndStore<qv::checked::fraction>,
    &Matrix_to_IncreasingPair_set_check_fcn = qv::convertAndStore<Matrix_to_IncreasingPair>,
    &Matrix_to_Real_point_set_check_fcn = qv::convertAndStore<Matrix_to_Real_point>,
    &Matrix_to_Point_set_check_fcn = qv::convertAndStore<Matrix_to_Point>,
    &Matrix_to_3element_Vector_set_check_fcn = qv::convertAndStore<qv::checked::finitePoint3>,
    &Matrix_to_zevraRect_set_check_fcn = qv::convertAndStore<qv::checked::sizedRect>,
    &Matrix_to_inset_set_check_fcn = qv::convertAndStore<qv::checked::inset>,
    &Matrix_to_Rect_set_check_fcn = qv::convertAndStore<qv::checked::edges>;

// A name of the record's table, or a marker, which then goes to the object's Marker.
PropertyRecord::SetCheck Matrix_to_LineStyle_set_check_fcn;
PropertyRecord::SetCheck Matrix_to_numeric_set_check_fcn;  // full doubles

// For properties with rules of their own: a validator returns 0 to accept, or raises. Validators may be null.
using ValueValidator = int(const dqArray_tag*);
int Matrix_to_shared_Matrix_set_check_fcn(dqArray_tag*, GObject_tag*, PropertyRecord*, DefaultNode*, const char* name,
                                          PropertyEnumTable*, ValueValidator*);
int Matrix_to_full_double_set_check_fcn(dqArray_tag*, GObject_tag*, PropertyRecord*, DefaultNode*, const char* name,
                                        PropertyEnumTable*, ValueValidator* before, ValueValidator* after);
int checkNumeric(const dqArray_tag*);
int checkDoubleOrFloat(const dqArray_tag*);

// What set(h) prints after a name.
PropertyRecord::PrintValues printEnumValues, printAlphaSpecValues, printColorSpecValues, printCallbackValues;
