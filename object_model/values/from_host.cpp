// Host arrays as internal values.
#include <algorithm>
#include <cerrno>
#include <climits>
#include <cmath>
#include <cstring>
#include <span>
#include <string>
#include <vector>

#include "bridges/dictionary_bridge.h"
#include "object_model/gateways/gateways.h"
#include "object_model/values/owned_values.h"

namespace {

constexpr const char* notNumeric = "Value must be numeric";

[[noreturn]] void refuse(const char* id, const char* text) { dqErrorMsgIdAndTxt(id, "%s", text); }

// The elements of a numeric array as doubles. Null for text and for what does not convert.
class Numbers {
public:
    explicit Numbers(dqArray_tag* array)
        : given_(array), full_(dqIs(array, dqCHAR) ? nullptr : dqToFullDouble(array)) {}
    Numbers(dqArray_tag* array, const char* id) : Numbers(array) {
        if (!full_) refuse(id, notNumeric);
    }
    ~Numbers() {
        if (full_ != given_) dqReleaseArray(full_);
    }
    Numbers(const Numbers&) = delete;

    explicit operator bool() const { return full_ != nullptr; }
    int rows() const { return dqRows(full_); }
    int columns() const { return dqGetN(full_); }
    int count() const { return dqCount(full_); }
    bool isVector() const { return count() == 0 || rows() == 1 || columns() == 1; }
    double operator[](int i) const { return dqReals(full_)[i]; }
    std::span<const double> all() const { return {dqReals(full_), static_cast<size_t>(count())}; }

private:
    dqArray_tag* given_;
    dqArray_tag* full_;
};

// Callers learn from errno that a number did not fit.
int toInt(double value) {
    if (std::isnan(value))
        errno = EDOM;
    else if (value < INT_MIN || value > INT_MAX)
        errno = ERANGE;
    return qv::saturate<int>(value, INT_MAX);
}

void expectCount(const Numbers& numbers, int count, const char* id) {
    if (numbers.count() != count)
        refuse(id, count == 4 ? "Value must be a 4 element vector" : "Value must be a 2 element vector");
}

}  // namespace

// Single numbers
double Matrix_to_Real(dqArray_tag* array) {
    if (dqIs(array, dqCHAR)) refuse("ZEVRA:qv:dt_conv:Matrix_to_Real:ExpectedNumeric1", notNumeric);
    Numbers numbers(array, "ZEVRA:qv:dt_conv:Matrix_to_Real:ExpectedNumeric2");
    if (numbers.count() != 1) refuse("ZEVRA:qv:dt_conv:Matrix_to_Real:ExpectedScalar", "Value must be scalar");
    return numbers[0];
}
double Matrix_to_Real_or_minus1(dqArray_tag* array) { return dqHoldsNothing(array) ? -1 : Matrix_to_Real(array); }
int Matrix_to_int(dqArray_tag* array) {
    Numbers numbers(array, "ZEVRA:qv:dt_conv:Matrix_to_int:ExpectedNumeric");
    if (numbers.count() != 1) refuse("ZEVRA:qv:dt_conv:Matrix_to_int:ExpectedScalar", "Value must be a scalar");
    return toInt(numbers[0]);
}

// Vectors
NInts* Matrix_to_Nints(dqArray_tag* array) {
    Numbers numbers(array, "ZEVRA:qv:dt_conv:Matrix_to_Nints:ExpectedNumeric");
    if (numbers.count() > 0 && numbers.rows() != 1)
        refuse("ZEVRA:qv:dt_conv:ExpectedRowVector", "Value must be a row vector");
    std::vector<int> values;
    for (double number : numbers.all()) values.push_back(toInt(number));
    NInts list = {numbers.count(), values.data()};
    return dup_NInts(&list);
}
NReals* Matrix_to_NReals(dqArray_tag* array) {
    Numbers numbers(array, "ZEVRA:qv:dt_conv:Matrix_to_NReals:ExpectedNumeric");
    if (!numbers.isVector())
        refuse("ZEVRA:qv:dt_conv:ExpectedColumnOrRowVector", "Value must be a column or row vector");
    NReals list = {numbers.count(), const_cast<double*>(numbers.all().data())};  // only copied from
    return dup_NReals(&list);
}

// Points and rectangles
zkrect* Matrix_to_Rect(dqArray_tag* array) {
    Numbers n(array, "ZEVRA:qv:dt_conv:Matrix_to_Rect:ExpectedNumeric");
    expectCount(n, 4, "ZEVRA:qv:dt_conv:Matrix_to_Rect:Expected4ElementVector");
    const auto pixel = [](double value) { return qv::saturate<int>(value); };
    return qv::newValue(zkrect{.top = pixel(n[1]), .left = pixel(n[0]), .bottom = pixel(n[3]), .right = pixel(n[2])});
}
zevraRect* Matrix_to_zevraRect(dqArray_tag* array) {
    Numbers n(array, "ZEVRA:qv:dt_conv:Matrix_to_zevraRect:ExpectedNumeric");
    expectCount(n, 4, "ZEVRA:qv:dt_conv:Matrix_to_zevraRect:Expected4ElementVector");
    return qv::newValue(zevraRect{n[0], n[1], n[2], n[3]});
}
Real_point* Matrix_to_Real_point(dqArray_tag* array) {
    Numbers n(array, "ZEVRA:qv:dt_conv:Matrix_to_Real_point:ExpectedNumeric");
    expectCount(n, 2, "ZEVRA:qv:dt_conv:Matrix_to_Real_point:Expected2ElementVector");
    return qv::newValue(Real_point{n[0], n[1]});
}
Real_point3* Matrix_to_Real_point3(dqArray_tag* array) {
    Numbers n(array, "ZEVRA:qv:dt_conv:Matrix_to_Real_point3:ExpectedNumeric");
    if (n.count() != 2 && n.count() != 3)
        refuse("ZEVRA:qv:dt_conv:Expected2Or3ElementVector", "Value must be a 2 or 3 element vector");
    return qv::newValue(Real_point3{n[0], n[1], n.count() == 3 ? n[2] : 0});
}
Point* Matrix_to_Point(dqArray_tag* array) {
    Numbers n(array, "ZEVRA:qv:dt_conv:Matrix_to_Point:ExpectedNumeric");
    expectCount(n, 2, "ZEVRA:qv:dt_conv:Matrix_to_Point:Expected2ElementVector");
    const auto low16 = [](double value) { return static_cast<int16_t>(toInt(value)); };
    return qv::newValue(Point{.v = low16(n[1]), .h = low16(n[0])});
}
Real_point* Matrix_to_IncreasingPair(dqArray_tag* array) {
    Numbers n(array);
    const char* fault = !n               ? notNumeric
                        : n.count() != 2 ? "Value must be a 2 element vector"
                        : !(n[0] < n[1]) ? "Values must be increasing and non-NaN"
                                         : nullptr;
    if (!fault) return qv::newValue(Real_point{n[0], n[1]});
    propValueError(fault);
    return nullptr;
}

// Text and words
char* Matrix_to_string(const dqArray_tag* array) {
    if (!dqIs(array, dqCHAR)) return nullptr;
    char* text = dqArrayToString(array);
    if (!text) dqErrMsg(StandardError::outOfMemory);
    dqRemoveFromAllocList(text);
    return text;
}
NStrings* Matrix_to_NStrings(dqArray_tag* array) { return new NStrings(array); }

bool MatrixEqualsString(const dqArray_tag* array, const char* text) {
    TextPtr own(Matrix_to_string(array));
    return own && std::strcmp(own.get(), text) == 0;
}

int Matrix_to_EnumStrs_EnumValue(const dqArray_tag* array, const PropertyEnumTable* words) {
    TextPtr word(Matrix_to_string(array));
    if (!word || !words) return -1;
    const char *warningId = nullptr, *warningText = nullptr;
    int value = utEnumStrs_string_to_EnumValue(words, word.get(), nullptr, &warningId, &warningText);
    if (warningId) dqWarningMsgIdAndTxt(warningId, "%s", warningText);
    return value;
}
int Matrix_to_EnumValue(const dqArray_tag* array, PropertyRecord* record) {
    return Matrix_to_EnumStrs_EnumValue(array, record->enumTable);
}

// Colours
Color_tag* Matrix_to_RGBColor(dqArray_tag* array) {
    Numbers n(array);
    if (!n || n.count() != 3)
        refuse("ZEVRA:qv:dt_conv:ValueMustBe3ElementVector", "Color value must be a 3 element numeric vector");
    for (double value : n.all())
        if (!(value >= 0 && value <= 1))
            refuse("ZEVRA:qv:dt_conv:BadColorValue",
                   "Color value contains NaN, or element out of range 0.0 <= value <= 1.0");
    return create_ColorPtrFromRGB(n[0], n[1], n[2]);
}
Color_tag* Matrix_to_Color(dqArray_tag* array) {
    Color_tag* color = nullptr;
    Matrix_to_LineSpec(array, &color, nullptr, nullptr);
    return color;
}
int Matrix_to_LineSpec(dqArray_tag* array, Color_tag** color, int* lineStyle, int* marker) {
    if (TextPtr text(Matrix_to_string(array)); text) return parseLineSpec(text.get(), color, lineStyle, marker);
    Color_tag* rgb = Matrix_to_RGBColor(array);
    if (color)
        *color = rgb;
    else
        destroy_ColorPtr(rgb);
    return color != nullptr;
}

// Objects
const char* HObject_check(dqArray_tag* array, GObject_tag** object) {
    if (dqIs(array, dqCHAR)) return "Value must be a handle";
    *object = dqCount(array) == 1 ? MatrixToQBDGObject(array) : nullptr;
    if (!*object) {
        Numbers handles(array);
        if (handles && handles.count() == 1) *object = qv::objectOfHandle(handles[0], HObject_class);
    }
    return *object ? nullptr : "Invalid object handle";
}
GObject_tag* Matrix_to_HObject(dqArray_tag* array) {
    GObject_tag* object = nullptr;
    if (const char* fault = HObject_check(array, &object))
        refuse("ZEVRA:qv:dt_conv:Matrix_to_HObject:BadHandle", fault);
    return object;
}
GObject_tag* Matrix_to_GObject(dqArray_tag* array) {
    GObject_tag* object = Matrix_to_HObject(array);
    if (!utInstanceOf(GObject_class, object->classId))
        refuse("ZEVRA:qv:dt_conv:Matrix_to_GObject:BadHandle", "Invalid object handle");
    return object;
}
GObject_tag** Matrix_to_HObjectArray(dqArray_tag* array) {
    if (dqIs(array, dqCHAR)) refuse("ZEVRA:qv:dt_conv:ExpectedHandle", "Value must be a handle");
    if (GObject_tag** objects = MatrixToQBDGObjectArray(array)) {
        if (std::find(objects, objects + dqCount(array), nullptr) != objects + dqCount(array))
            refuse("ZEVRA:qv:dt_conv:Matrix_to_HObjectArray:BadHandle2",
                   "Invalid handle");  // of an object that is gone
        return objects;
    }
    Numbers handles(array);
    if (!handles) refuse("ZEVRA:qv:dt_conv:Matrix_to_HObjectArray:BadHandle1", "Invalid object handle");
    auto** objects =
        static_cast<GObject_tag**>(dqCalloc(static_cast<size_t>(std::max(handles.count(), 1)), sizeof(GObject_tag*)));
    for (int i = 0; i < handles.count(); ++i) {
        objects[i] = qv::objectOfHandle(handles[i], HObject_class);
        if (!objects[i]) refuse("ZEVRA:qv:dt_conv:Matrix_to_HObjectArray:BadHandle2", "Invalid handle");
    }
    return objects;
}
