// Internal values as host arrays.
#include <algorithm>
#include <initializer_list>
#include <span>

#include "bridges/dictionary_bridge.h"
#include "object_model/properties/engine.h"
#include "object_model/values/conversion.h"

namespace {

dqArray_tag* emptyArray() { return dqCreateDoubleMatrix(0, 0, 0); }
dqArray_tag* rowOf(std::initializer_list<double> values) {
    dqArray_tag* row = dqCreateDoubleMatrix(1, static_cast<int>(values.size()), 0);
    std::copy(values.begin(), values.end(), dqEditReals(row));
    return row;
}
dqArray_tag* columnOf(const NInts* numbers, int added) {
    std::span<const int> values(numbers ? numbers->data : nullptr, numbers ? static_cast<size_t>(numbers->count) : 0);
    dqArray_tag* column = dqCreateDoubleMatrix(static_cast<int>(values.size()), 1, 0);
    std::transform(values.begin(), values.end(), dqEditReals(column),
                   [&](int value) { return static_cast<double>(value) + added; });
    return column;
}
dqArray_tag* characters(std::initializer_list<int> codes) {
    dqArray_tag* text = dqCreateNumericMatrix(1, static_cast<int>(codes.size()), dqCHAR, 0);
    std::copy(codes.begin(), codes.end(), static_cast<uint8_t*>(dqEditElements(text)));
    return text;
}

}  // namespace

dqArray_tag* Real_to_Matrix(double value) { return dqMakeDouble(value); }
dqArray_tag* int_to_Matrix(int value) { return dqMakeDouble(value); }
dqArray_tag* Real_point_to_Matrix(const Real_point* p) { return p ? rowOf({p->x, p->y}) : emptyArray(); }
dqArray_tag* Real_point_or_empty_to_Matrix(const Real_point* p) { return Real_point_to_Matrix(p); }
dqArray_tag* Real_point3_to_Matrix(const Real_point3* p) { return p ? rowOf({p->x, p->y, p->z}) : emptyArray(); }
dqArray_tag* Color_to_Matrix(const Color_tag* c) { return c ? rowOf({c->red, c->green, c->blue}) : emptyArray(); }
dqArray_tag* Point_to_Matrix(const Point* p) { return p ? rowOf({double(p->h), double(p->v)}) : emptyArray(); }
dqArray_tag* Rect_to_Matrix(const zkrect* r) {
    return r ? rowOf({double(r->left), double(r->top), double(r->right), double(r->bottom)}) : emptyArray();
}
dqArray_tag* zevraRect_to_Matrix(const zevraRect* r) {
    return r ? rowOf({r->x, r->y, r->width, r->height}) : emptyArray();
}

dqArray_tag* NInts_to_Matrix(const NInts* numbers) { return columnOf(numbers, 0); }
dqArray_tag* NInts_oneBased_to_Matrix(const NInts* numbers) { return columnOf(numbers, 1); }
dqArray_tag* NReals_to_Matrix(const NReals* numbers) {
    int count = numbers ? numbers->count : 0;
    dqArray_tag* row = dqCreateDoubleMatrix(1, count, 0);
    if (count > 0) std::copy_n(numbers->data, count, dqEditReals(row));
    return row;
}

dqArray_tag* string_to_Matrix(const char* text) { return dqMakeText(text); }
dqArray_tag* char_to_Matrix(int code) {
    if (code == 0) return dqMakeText("");
    return code < 256 ? characters({code}) : characters({code >> 8 & 0xff, code & 0xff});
}
dqArray_tag* NStrings_to_Matrix(const NStrings* strings) {
    return strings ? strings->toCellArray() : NStrings().toCellArray();
}

dqArray_tag* Matrix_to_Matrix(const dqArray_tag* array) { return array ? dqCreateSharedCopy(array) : emptyArray(); }
dqArray_tag* Matrix_dup(const dqArray_tag* array) { return array ? dqCreateDeepCopy(array) : emptyArray(); }
dqArray_tag* Handle_to_Matrix(double handle) {
    return objectToHandleArray(static_cast<GObject_tag*>(handle2pointer(handle)));
}

// Values with words
dqArray_tag* EnumStrs_EnumValue_to_Matrix(int value, const PropertyEnumTable* words) {
    return dqMakeText(words ? utEnumStrs_EnumValue_to_string(words, value) : nullptr);
}
dqArray_tag* ColorOrNone_to_Matrix(const Color_tag* color, const PropertyEnumTable* words) {
    return color ? Color_to_Matrix(color) : EnumStrs_EnumValue_to_Matrix(0, words);
}
dqArray_tag* ColorSpec_to_Matrix(const ColorSpec* spec, const PropertyEnumTable* words) {
    if (!spec) return emptyArray();
    return spec->mode == noNamedMode ? Color_to_Matrix(spec->color) : EnumStrs_EnumValue_to_Matrix(spec->mode, words);
}
dqArray_tag* AlphaSpec_to_Matrix(const AlphaSpec* spec, const PropertyEnumTable* words) {
    if (!spec) return emptyArray();
    return spec->mode == noNamedMode ? dqMakeDouble(spec->value) : EnumStrs_EnumValue_to_Matrix(spec->mode, words);
}

dqArray_tag* EnumProperty_to_Matrix(PropertyRecord* record, GObject_tag* object, DefaultNode*,
                                    const PropertyValue* value, PropertyEnumTable* words) {
    PropertyValue stored = object ? record->rawGet(object, record) : *value;
    return EnumStrs_EnumValue_to_Matrix(stored.asInt(), words);
}

namespace qv {

FetchedValue::FetchedValue(PropertyRecord* record, GObject_tag* object, const PropertyValue* withoutObject)
    : record_(record), object_(object) {
    if (object)
        value_ = fetchValue(record, object, Asker::user);
    else if (withoutObject)
        value_ = *withoutObject;
}
// If a listener deleted the object during the get, there is no value, and the object must not be accessed.
FetchedValue::~FetchedValue() {
    if (object_ && value_.p) releasePointerValue(record_, object_, value_, Asker::user);
}

}  // namespace qv
