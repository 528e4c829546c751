// Kinds of property values that only axes have: views, 4-by-4 transforms, lists of colours and of line styles.
#include <algorithm>
#include <iterator>

#include "axes/axes_data.h"
#include "axes/properties/checks.h"
#include "include/internal/figure_services.h"
#include "object_model/properties/set_checks.h"
#include "object_model/values/equality.h"
#include "object_model/values/owned_values.h"

using qv::DataType;
using qv::StorageKind;

namespace {

// Adapters to the signatures of PropertyTypeEntry
template <class T, auto Copy>
void* copyOf(const void* value, PropertyRecord*) {
    return Copy(*static_cast<const T*>(value));
}
template <class T, auto Free>
void release(void* value, PropertyRecord*) {
    Free(static_cast<T*>(value));
}
template <auto Convert>
PropertyValue fromArray(dqArray_tag* array, PropertyRecord*) {
    return Convert(array);
}

// Views
Real_point* dup_RealPair(const Real_point& view) { return dup_Real_pair(&view); }

// Transforms: sixteen numbers, column by column
struct Transform {
    double values[16];
};
Transform* Transform_duplicate(const Transform& transform) { return qv::newValue(transform); }
double* Transform_array_to_value(dqArray_tag* array) { return dqHoldsNothing(array) ? nullptr : transformOf(array); }
dqArray_tag* transformToArray(const Transform* transform) {
    dqArray_tag* array = transform ? dqCreateDoubleMatrix(4, 4, 0) : dqCreateDoubleMatrix(0, 0, 0);
    if (transform) std::copy(std::begin(transform->values), std::end(transform->values), dqEditReals(array));
    return array;
}
bool Transform_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    const Transform *x = a.as<Transform>(), *y = b.as<Transform>();
    return x && y ? std::equal(std::begin(x->values), std::end(x->values), y->values) : x == y;
}

// Colours
ColorList* copy_ColorList(const ColorList& list) {
    using Colors = std::unique_ptr<ColorList, qv::Releaser<destroy_ColorList>>;
    Colors copy(qv::newValue(ColorList{0, nullptr}));
    copy->colors = static_cast<Color_tag**>(utOutOfMemoryCheck(utMalloc(std::max(list.count, 1) * sizeof(Color_tag*))));
    for (; copy->count < list.count; ++copy->count) copy->colors[copy->count] = copy_ColorPtr(list.colors[copy->count]);
    return copy.release();
}
dqArray_tag* colorsToArray(const ColorList* list) {
    const int count = list ? list->count : 0;
    dqArray_tag* array = dqCreateDoubleMatrix(count, 3, 0);
    double* numbers = dqEditReals(array);
    for (int i = 0; i < count; ++i) {
        numbers[i] = list->colors[i]->red;
        numbers[count + i] = list->colors[i]->green;
        numbers[2 * count + i] = list->colors[i]->blue;
    }
    return array;
}

// Line styles
LineStyleList* LineStyleOrder_duplicate(const LineStyleList& list) { return new LineStyleList(list); }
void LineStyleOrder_free(LineStyleList* list) { delete list; }
dqArray_tag* stylesToArray(const LineStyleList* list) { return list ? list->strings.toArray() : NStrings().toArray(); }
bool NStringsPtr_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    const LineStyleList *x = a.as<LineStyleList>(), *y = b.as<LineStyleList>();
    return x && y ? x->strings.equals(y->strings) : x == y;
}

const PropertyTypeEntry types[] = {
    {DataType::view, StorageKind::pointer, Real_point_get_convert_fcn, qv::convertAndStore<View_array_to_value>,
     nullptr, copyOf<Real_point, dup_RealPair>, release<void, utFree>, RealPair_isEqual, RealPair_isEqual,
     fromArray<View_array_to_value>},
    {DataType::transform, StorageKind::pointer, qv::fetchAndConvert<transformToArray>, qv::convertAndStore<transformOf>,
     nullptr, copyOf<Transform, Transform_duplicate>, release<void, utFree>, Transform_isEqual, Transform_isEqual,
     fromArray<Transform_array_to_value>},
    {DataType::colorList, StorageKind::pointer, qv::fetchAndConvert<colorsToArray>,
     qv::convertAndStore<matrix_to_ColorList>, nullptr, copyOf<ColorList, copy_ColorList>,
     release<ColorList, destroy_ColorList>, Real_point3List_isEqual, Real_point3List_isEqual,
     fromArray<matrix_to_ColorList>},
    {DataType::lineStyleOrder, StorageKind::pointer, qv::fetchAndConvert<stylesToArray>,
     qv::convertAndStore<LineStyleOrder_array_to_value>, nullptr, copyOf<LineStyleList, LineStyleOrder_duplicate>,
     release<LineStyleList, LineStyleOrder_free>, NStringsPtr_isEqual, NStringsPtr_isEqual,
     fromArray<LineStyleOrder_array_to_value>},
};
[[maybe_unused]] const bool registered = [] {
    for (const PropertyTypeEntry& type : types) propSetTypeEntry(type);
    return true;
}();

}  // namespace
