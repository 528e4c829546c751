// The rules of common property values, with the errors for values that break them.
#include "object_model/properties/set_checks.h"

#include <cmath>
#include <cstring>
#include <memory>
#include <string>
#include <utility>

#include "object_model/object_class.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"

namespace qv {
namespace {

template <class T, auto Free = utFree>
using Owned = std::unique_ptr<T, Releaser<Free>>;

// Frees a converted pointer value after the store, even if a listener raises an error.
class ConvertedValue {
public:
    ConvertedValue(PropertyRecord* record, PropertyValue value) : record_(record), value_(value) {}
    ~ConvertedValue() { propFreeValue(record_, value_); }
    ConvertedValue(const ConvertedValue&) = delete;

private:
    PropertyRecord* record_;
    PropertyValue value_;
};

bool isFinite(const zevraRect& r) {
    return std::isfinite(r.x) && std::isfinite(r.y) && std::isfinite(r.width) && std::isfinite(r.height);
}

}  // namespace

int storeChecked(PropertyValue value, GObject_tag* object, PropertyRecord* record, DefaultNode* list,
                 const char* name) {
    if (object) {
        ConvertedValue owner(record, value);
        storeValue(record, object, value, Asker::user);
    } else {
        defaultsSet(name, value, list);
    }
    return 0;
}

namespace checked {

std::optional<int> enumValue(dqArray_tag* array, PropertyRecord* record) {
    int value = Matrix_to_EnumValue(array, record);
    return value < 0 ? std::nullopt : std::optional(value);
}

// Numbers
std::optional<int> nonnegativeInt(dqArray_tag* array) {
    int value = Matrix_to_int(array);
    if (value >= 0) return value;
    dqWarningMsgIdAndTxt("ZEVRA:qv:set_chk:ExpectedNonNegativeInteger", "Property value must be an integer >= 0");
    return std::nullopt;
}
std::optional<double> objectHandle(dqArray_tag* array) {
    GObject_tag* object = nullptr;
    if (!HObject_check(array, &object) && utInstanceOf(GObject_class, object->classId)) return object->handle;
    dqWarningMsgIdAndTxt("ZEVRA:qv:set_chk:Matrix_to_Handle_set_check_fcn:BadHandle", "Invalid handle");
    return std::nullopt;
}
double finite(dqArray_tag* array) {
    double value = Matrix_to_Real(array);
    if (!std::isfinite(value))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:Matrix_to_Real_set_check_fcn:ExpectedFinite", "Value must be finite");
    return value;
}
double positive(dqArray_tag* array) {
    double value = Matrix_to_Real(array);
    if (!std::isfinite(value) || value <= 0)
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:ExpectedFinitePositive", "Value must be finite and greater than zero");
    return value;
}
double nonnegative(dqArray_tag* array) {
    double value = Matrix_to_Real(array);
    if (!std::isfinite(value) || value < 0)
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:ExpectedFiniteNonNegative",
                           "Value must be finite and greater than or equal to zero");
    return value;
}
double fraction(dqArray_tag* array) {
    double value = Matrix_to_Real(array);
    if (!(value >= 0 && value <= 1))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:ExpectedBetween0And1", "Value must be between zero and one inclusive");
    return value;
}

// Vectors and rectangles
Real_point3* finitePoint3(dqArray_tag* array) {
    if (dqCount(array) != 3 || !dqIs(array, dqDOUBLE) || dqHasImaginary(array) || dqHasSparseStore(array))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:Expected3ElementVector", "Value must be a 3 element numeric vector");
    const double* values = dqReals(array);
    Real_point3 point = {values[0], values[1], values[2]};
    if (!std::isfinite(point.x) || !std::isfinite(point.y) || !std::isfinite(point.z))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:Matrix_to_3element_Vector_set_check_fcn:ExpectedFinite",
                           "Values must be finite");
    return dup_Real_point3(&point);
}
NReals* increasing(dqArray_tag* array) {
    Owned<NReals, free_NReals> values(Matrix_to_NReals(array));
    for (int i = 1; i < values->count; ++i)
        if (!(values->data[i] > values->data[i - 1]))
            dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:ExpectedMonotonicallyIncreasing",
                               "Values must be monotonically increasing");
    return values.release();
}

zevraRect* sizedRect(dqArray_tag* array) {
    Owned<zevraRect> rect(Matrix_to_zevraRect(array));
    if (rect->width <= 0 || rect->height <= 0)
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:DimensionsOutsideRange", "Width and height must be > 0");
    if (!isFinite(*rect))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:Matrix_to_zevraRect_set_check_fcn:ExpectedFiniteNonNaN",
                           "Values must be finite and non-NaN");
    return rect.release();
}
zevraRect* inset(dqArray_tag* array) {
    Owned<zevraRect> rect(Matrix_to_zevraRect(array));
    if (rect->x < 0 || rect->y < 0 || rect->width < 0 || rect->height < 0)
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:ValueMustBeNonNegative", "Values must be >= 0");
    if (!isFinite(*rect))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:Matrix_to_inset_set_check_fcn:ExpectedFiniteNonNaN",
                           "Values must be finite and non-NaN");
    return rect.release();
}
zkrect* edges(dqArray_tag* array) {
    if (dqCount(array) != 4)
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:Expected4ElementVector", "Value must be a 4 element vector");
    return Matrix_to_Rect(array);
}

// Text
char* oneCharacter(dqArray_tag* array) {
    Owned<char> text(Matrix_to_string(array));
    if (text && std::strlen(text.get()) > 1)
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:StringSizeOutsideRange",
                           "String value must either be a single character or ''");
    return text.release();
}
char* oneLine(dqArray_tag* array) {
    if (!dqIs(array, dqCHAR))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:Matrix_to_string_set_check_fcn:ExpectedString", "Value must be a string");
    if (dqRows(array) > 1 || dqDimCount(array) > 2)
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:ExpectedSingleLineString", "Value must be a single-line string");
    return Matrix_to_string(array);
}
char* lines(dqArray_tag* array) {
    if (!dqIs(array, dqCHAR))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:Matrix_to_multi_line_string_set_check_fcn:ExpectedString",
                           "Value must be a string");
    return Matrix_to_string(array);
}

std::optional<PropertyValue> colorOrNone(dqArray_tag* array, PropertyRecord* record) {
    const char* none = record->enumTable ? utEnumStrs_EnumValue_to_string(record->enumTable, 0) : nullptr;
    if (none && MatrixEqualsString(array, none)) return PropertyValue();
    Color_tag* color = Matrix_to_Color(array);
    return color ? std::optional<PropertyValue>(color) : std::nullopt;
}

}  // namespace checked
}  // namespace qv

// Arrays
int checkNumeric(const dqArray_tag* array) {
    if (!dqHoldsNumbers(array) && !(dqIs(array, dqNO_CLASS) && dqHoldsNothing(array)))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:ExpectedNumeric", "Value must be numeric");
    return 0;
}
int checkDoubleOrFloat(const dqArray_tag* array) {
    if (!dqIs(array, dqDOUBLE) && !dqIs(array, dqSINGLE) && !(dqIs(array, dqNO_CLASS) && dqHoldsNothing(array)))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:ExpectedDoubleOrFloat", "Value must be double or float");
    return 0;
}

int Matrix_to_shared_Matrix_set_check_fcn(dqArray_tag* array, GObject_tag* object, PropertyRecord* record,
                                          DefaultNode* list, const char* name, PropertyEnumTable*,
                                          ValueValidator* validator) {
    if (int refusal = validator ? validator(array) : 0) return refusal;
    return qv::storeChecked(dqCreateSharedCopyNotOnArrayList(array), object, record, list, name);
}

int Matrix_to_full_double_set_check_fcn(dqArray_tag* array, GObject_tag* object, PropertyRecord* record,
                                        DefaultNode* list, const char* name, PropertyEnumTable* table,
                                        ValueValidator* before, ValueValidator* after) {
    if (int refusal = before ? before(array) : 0) return refusal;
    dqArray_tag* full = dqMustBeFullDouble(array);
    qv::Owned<dqArray_tag, dqReleaseArray> made(full == array ? nullptr : full);
    return Matrix_to_shared_Matrix_set_check_fcn(full, object, record, list, name, table, after);
}

int Matrix_to_numeric_set_check_fcn(dqArray_tag* array, GObject_tag* object, PropertyRecord* record, DefaultNode* list,
                                    const char* name, PropertyEnumTable* table) {
    return Matrix_to_full_double_set_check_fcn(array, object, record, list, name, table, checkNumeric, nullptr);
}

// Line styles
namespace {

void warnAboutMarkerOnce() {
    static bool hasWarned = false;
    if (std::exchange(hasWarned, true)) return;
    dqWarningMsgIdAndTxt("ZEVRA:qv:set_chk:MadeMarkerAndLineStyleSeparateProperties",
                         "Setting marker type based on 'LineStyle' property\n"
                         "         'Marker' and 'LineStyle' have been made separate properties\n"
                         "         Use 'Marker' property to remove this warning");
}

// Older scripts give a marker as the line style.
int setAsMarker(dqArray_tag* array, GObject_tag* object, PropertyRecord* lineStyle, DefaultNode* list,
                const char* name) {
    int classId = object ? object->classId : qv::classFromPrefix(name);
    PropertyRecord* marker = nullptr;
    if (qv::classFindProperty(classId, "marker", &marker) != qv::Match::found) return qv::valueRefused;
    PropertyRecord::SetCheck* check = propSetCheckFcn(marker);
    if (!check) return qv::valueRefused;

    qv::ObjectRef alive(object);
    std::string key = std::string(utGetClassName(classId)) + marker->name;
    if (int refusal = check(array, object, marker, list, key.c_str(), marker->enumTable)) return refusal;
    if (!object || alive) qv::storeChecked(int32_t{LINE_NONE}, object, lineStyle, list, name);
    warnAboutMarkerOnce();
    return 0;
}

}  // namespace

int Matrix_to_LineStyle_set_check_fcn(dqArray_tag* array, GObject_tag* object, PropertyRecord* record,
                                      DefaultNode* list, const char* name, PropertyEnumTable* table) {
    qv::Owned<char> text(Matrix_to_string(array));
    if (!text) return qv::valueRefused;
    StripWhiteSpace(text.get());
    const char *warningId = nullptr, *warningText = nullptr;
    int style = utEnumStrs_string_to_EnumValue(table, text.get(), nullptr, &warningId, &warningText);
    if (warningId) dqWarningMsgIdAndTxt(warningId, "%s", warningText);
    return style >= 0 ? qv::storeChecked(style, object, record, list, name)
                      : setAsMarker(array, object, record, list, name);
}
