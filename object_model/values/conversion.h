// Host arrays to internal values and back: the library's one set of converters, with their errors.
// New pointer values come from utMalloc and belong to the caller; conversions to arrays make new arrays.
#pragma once

#include <new>
#include <type_traits>

#include "include/value_conversions.h"
#include "include/value_types.h"
#include "object_model/properties/record.h"
#include "platform/core/saturate.h"

// Host array to value. Each raises its own error for an array that it does not accept.
double Matrix_to_Real_or_minus1(dqArray_tag*);  // -1 for an empty array
NInts* Matrix_to_Nints(dqArray_tag*);
NReals* Matrix_to_NReals(dqArray_tag*);
NStrings* Matrix_to_NStrings(dqArray_tag*);  // from new, not utMalloc
zkrect* Matrix_to_Rect(dqArray_tag*);
zevraRect* Matrix_to_zevraRect(dqArray_tag*);
Real_point* Matrix_to_Real_point(dqArray_tag*);
Real_point3* Matrix_to_Real_point3(dqArray_tag*);
Real_point* Matrix_to_IncreasingPair(dqArray_tag*);  // null when refused while property errors are off
Color_tag* Matrix_to_RGBColor(dqArray_tag*);
Color_tag* Matrix_to_Color(dqArray_tag*);  // name or RGB; null for another text
int Matrix_to_LineSpec(dqArray_tag*, Color_tag** color, int* lineStyle, int* marker);
const char* HObject_check(dqArray_tag*, GObject_tag** object);  // returns null on success, else an error text
int Matrix_to_EnumValue(const dqArray_tag*, PropertyRecord*);   // below 0: unknown or ambiguous
// A mode of the record's table or a colour; null for neither
ColorSpec* Matrix_to_ColorSpec(dqArray_tag*, PropertyRecord*);
AlphaSpec* Matrix_to_AlphaSpec(dqArray_tag*, PropertyRecord*);  // a mode, or a number from 0 to 1

// Value to host array.
dqArray_tag* Real_point_to_Matrix(const Real_point*);
dqArray_tag* Real_point_or_empty_to_Matrix(const Real_point*);
dqArray_tag* Real_point3_to_Matrix(const Real_point3*);
dqArray_tag* Color_to_Matrix(const Color_tag*);
dqArray_tag* NInts_to_Matrix(const NInts*);    // a column
dqArray_tag* NReals_to_Matrix(const NReals*);  // a row
dqArray_tag* char_to_Matrix(int characterCode);
dqArray_tag* Matrix_dup(const dqArray_tag*);
dqArray_tag* KeyModifiers_to_Matrix(int bits);
extern const PropertyEnumTable keyNameTable;

// Get-converts, for property rows: the object's value, or without an object a default or factory value, as an array.
// Most of them are one of the functions above. A new one: qv::fetchAndConvert<tickListToArray>.
dqArray_tag* ColorOrNone_to_Matrix(const Color_tag*, const PropertyEnumTable*);  // null: the word for 0
dqArray_tag* ColorSpec_to_Matrix(const ColorSpec*, const PropertyEnumTable*);
dqArray_tag* AlphaSpec_to_Matrix(const AlphaSpec*, const PropertyEnumTable*);
dqArray_tag* NInts_oneBased_to_Matrix(const NInts*);
dqArray_tag* NStrings_to_Matrix(const NStrings*);
dqArray_tag* Handle_to_Matrix(double);  // a double or a handle object

namespace qv {

class FetchedValue {  // released at the end of the conversion
public:
    FetchedValue(PropertyRecord*, GObject_tag*, const PropertyValue* withoutObject);
    ~FetchedValue();
    FetchedValue(const FetchedValue&) = delete;
    PropertyValue get() const { return value_; }

private:
    PropertyRecord* record_;
    GObject_tag* object_;
    PropertyValue value_;
};

template <class T, class... Words>
dqArray_tag* convertAs(dqArray_tag* (*convert)(T, Words...), PropertyValue value, PropertyEnumTable* words) {
    const auto call = [&](T own) {
        if constexpr (sizeof...(Words) > 0)
            return convert(own, words);
        else
            return convert(own);
    };
    if constexpr (std::is_pointer_v<T>)
        return call(static_cast<T>(value.p));
    else if constexpr (std::is_floating_point_v<T>)
        return call(value.d);
    else
        return call(value.asInt());
}
template <auto Convert>
dqArray_tag* fetchAndConvert(PropertyRecord* record, GObject_tag* object, DefaultNode*, const PropertyValue* value,
                             PropertyEnumTable* words) {
    return convertAs(Convert, FetchedValue(record, object, value).get(), words);
}

}  // namespace qv

PropertyRecord::GetConvert EnumProperty_to_Matrix;  // reads the record itself: no listeners
inline constexpr PropertyRecord::GetConvert &Real_point_get_convert_fcn = qv::fetchAndConvert<Real_point_to_Matrix>,
                                            &Real_point_or_empty_get_convert_fcn =
                                                qv::fetchAndConvert<Real_point_or_empty_to_Matrix>,
                                            &Real_point3_get_convert_fcn = qv::fetchAndConvert<Real_point3_to_Matrix>,
                                            &Color_get_convert_fcn = qv::fetchAndConvert<Color_to_Matrix>,
                                            &ColorOrNone_get_convert_fcn = qv::fetchAndConvert<ColorOrNone_to_Matrix>,
                                            &ColorSpec_get_convert_fcn = qv::fetchAndConvert<ColorSpec_to_Matrix>,
                                            &AlphaSpec_get_convert_fcn = qv::fetchAndConvert<AlphaSpec_to_Matrix>,
                                            &Matrix_dup_get_convert_fcn = qv::fetchAndConvert<Matrix_dup>,
                                            &Matrix_get_convert_fcn = qv::fetchAndConvert<Matrix_to_Matrix>,
                                            &UserData_get_convert_fcn = Matrix_get_convert_fcn,
                                            &NInts_get_convert_fcn = qv::fetchAndConvert<NInts_to_Matrix>,
                                            &NInts_oneBased_get_convert_fcn =
                                                qv::fetchAndConvert<NInts_oneBased_to_Matrix>,
                                            &NReals_get_convert_fcn = qv::fetchAndConvert<NReals_to_Matrix>,
                                            &zevraRect_get_convert_fcn = qv::fetchAndConvert<zevraRect_to_Matrix>,
                                            &Rect_get_convert_fcn = qv::fetchAndConvert<Rect_to_Matrix>,
                                            &Point_get_convert_fcn = qv::fetchAndConvert<Point_to_Matrix>,
                                            &int_get_convert_fcn = qv::fetchAndConvert<int_to_Matrix>,
                                            &Real_get_convert_fcn = qv::fetchAndConvert<Real_to_Matrix>,
                                            &string_get_convert_fcn = qv::fetchAndConvert<string_to_Matrix>,
                                            &NStrings_get_convert_fcn = qv::fetchAndConvert<NStrings_to_Matrix>,
                                            &QCallback_get_convert_fcn = qv::fetchAndConvert<QCallbackToMatrix>,
                                            &Handle_get_convert_fcn = qv::fetchAndConvert<Handle_to_Matrix>;

// Copies (null for null) and releases.
namespace qv {
template <class T>
T* newValue(const T& value) {
    return new (utOutOfMemoryCheck(utMalloc(sizeof(T)))) T(value);
}
}  // namespace qv
Point* dup_Point(const Point*);
Real_point* dup_Real_point(const Real_point*);
Real_point* dup_Real_pair(const Real_point*);
Real_point3* dup_Real_point3(const Real_point3*);
zkrect* dup_Rect(const zkrect*);
zevraRect* dup_zevraRect(const zevraRect*);
AlphaSpec* dup_AlphaSpec(const AlphaSpec*);
ColorSpec* dup_ColorSpec(const ColorSpec*);
NReals* dup_NReals(const NReals*);  // an empty record for null
NInts* dup_NInts(const NInts*);
void free_NReals(NReals*);
void free_NInts(NInts*);
void free_ColorSpec(ColorSpec*);

// Rectangles against a reference.
void Rect_to_zevraRect(const zkrect*, zevraRect*, const zkrect* reference);
void zevraRect_to_Rect(const zevraRect*, zkrect*, const zkrect* reference);
void RealRect_to_Rect(zkrect*, const double leftTopRightBottom[4]);
void computePoint3ListBounds(const Real_point3*, double bounds[4], int count);  // skips clipped points
void computePointListRect(const Spoint2*, zkrect*, int count);

bool parseLineSpec(const char*, Color_tag** color, int* lineStyle, int* marker);

// limits: lowest and highest finite value. nearZero: largest negative and smallest positive one; may be null.
void GetRealArrayMinAndMax(const double*, int count, double limits[2], double nearZero[2]);
void GetMatrixMinAndMax(dqArray_tag*, double limits[2], double nearZero[2]);
void ComputeConstrainedDataLimits(double limits[6], const int flags[6], const NReals* x, const NReals* y,
                                  const NReals* z, bool closed);

bool MatrixEqualsString(const dqArray_tag*, const char*);
const char* stringAbbreviates(const char* abbreviation, const char* name);
