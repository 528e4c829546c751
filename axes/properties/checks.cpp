/*
 * Turns arrays that users give for axes properties into the values that are stored, and turns some
 * stored values back into arrays. The parsers check the shape and class first, then the numbers,
 * and allocate the result only once the input has passed or release it on refusal. Bad input
 * either raises an error or gives null, depending on the function. The set-checks at the end also
 * serve defaults, where `axes` is null and nothing about a particular axes can be used.
 */
#include "axes/properties/checks.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "axes/properties/accessors.h"
#include "include/internal/figure_services.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/set_checks.h"
#include "object_model/values/owned_values.h"

namespace {

// Returns the elements of a numeric array, and nothing for other arrays.
std::optional<std::vector<double>> numbersOf(dqArray_tag* array) {
    if (!dqHoldsNumbers(array)) return std::nullopt;
    dqArray_tag* full = dqToFullDouble(array);
    if (!full) return std::nullopt;
    // The conversion may return the given array itself, which belongs to the caller. Only a new
    // array is owned here, and it is released after its numbers have been copied. An empty numeric
    // array gives an empty vector, not nothing, so callers must check the size.
    const ArrayPtr converted(full == array ? nullptr : full);
    return std::vector<double>(dqReals(full), dqReals(full) + dqCount(full));
}

// The comparison alone would let infinity through, so finiteness is tested too.
bool isPositive(double number) { return std::isfinite(number) && number > 0; }

// Negates the components along reversed axes: users see the up vector as if no axis were reversed. Adding 0.0 avoids a
// negative zero.
Real_point3 mirrored(const Real_point3& vector, GObject_tag* axes) {
    // Defaults have no axes and therefore no directions, so they are kept as given.
    if (!axes) return vector;
    const int* reversed = axesDataOf(axes).direction;
    // With y reversed, (0, 1, 0) becomes (0, -1, 0). Applying it twice gives the first vector
    // back, which is why setting and getting can share this function.
    const auto mirror = [&](double value, int axis) { return (reversed[axis] ? -value : value) + 0.0; };
    return {mirror(vector.x, 0), mirror(vector.y, 1), mirror(vector.z, 2)};
}

// Returns the property that replaces an obsolete plural name.
PropertyRecord* successorOf(const PropertyRecord* record) {
    // Needed only for defaults, where no object is given.
    PropertyRecord* successor = nullptr;
    qv::classFindProperty(AXES_object, record->presentName, &successor);
    return successor;
}

}  // namespace

Real_point* View_array_to_value(dqArray_tag* array) {
    const auto numbers = numbersOf(array);
    if (!numbers) dqErrorMsgIdAndTxt("ZEVRA:qv:axes:ExpectedNumeric", "View [azimuth elevation] must be numeric");
    // Only the number of elements counts, so a row and a column are both accepted.
    if (numbers->size() != 2)
        dqErrorMsgIdAndTxt("ZEVRA:qv:axes:ExpectedTwoElementVector",
                           "View [azimuth elevation] must be a two element vector");
    const Real_point view = {(*numbers)[0], (*numbers)[1]};
    if (!std::isfinite(view.x) || !std::isfinite(view.y)) dqErrMsg(StandardError::expectedFinite);
    return dup_Real_pair(&view);
}

double* transformOf(dqArray_tag* array) {
    // The number of dimensions is tested along with rows and columns, so exactly 16 numbers can be
    // copied below. Other numeric classes are refused, not converted, because the data are read
    // directly as doubles.
    const bool fits = dqDimCount(array) == 2 && dqRows(array) == 4 && dqGetN(array) == 4;
    if (!fits || !dqIs(array, dqDOUBLE) || dqHasImaginary(array) || dqHasSparseStore(array))
        dqErrorMsgIdAndTxt("ZEVRA:qv:axes:BadMatrixDimensions", "A 4x4 matrix is required for the XForm property");
    auto* values = static_cast<double*>(utOutOfMemoryCheck(utMalloc(16 * sizeof(double))));
    std::copy_n(dqReals(array), 16, values);
    return values;
}

ColorList* matrix_to_ColorList(dqArray_tag* array) {
    dqArray_tag* colors = checkColormapMatrix(array);
    // As in numbersOf, only a converted array is owned; the caller's own stays untouched.
    const ArrayPtr converted(colors == array ? nullptr : colors);
    const int count = dqRows(colors);
    if (count == 0) dqErrorMsgIdAndTxt("ZEVRA:qv:axes:BadColorOrder", "ColorOrder must contain at least one color");
    const double* numbers = dqReals(colors);
    auto* list = qv::newValue(
        ColorList{count, static_cast<Color_tag**>(utOutOfMemoryCheck(utMalloc(size_t(count) * sizeof(Color_tag*))))});
    // The matrix is stored column by column, so the parts of one color lie `count` apart. With two
    // colors, the first takes elements 0, 2 and 4 and the second 1, 3 and 5.
    for (int i = 0; i < count; ++i)
        list->colors[i] = create_ColorPtrFromRGB(numbers[i], numbers[count + i], numbers[2 * count + i]);
    return list;
}

LineStyleList* LineStyleOrder_array_to_value(dqArray_tag* array) {
    auto list = std::make_unique<LineStyleList>();
    list->strings = NStrings(array);
    list->strings.applyDelimiter('|');
    for (int i = 0; i < list->strings.getCount(); ++i) {
        int style = LINE_NONE, marker = MARKER_NONE;
        Color_tag* color = nullptr;
        // A color in the entry is parsed but not kept, and it is destroyed before the entry can be
        // refused, so that no path leaks it.
        const bool isKnown = parseLineSpec(list->strings.getStringAt(i), &color, &style, &marker);
        destroy_ColorPtr(color);
        // An entry that gives only a color is refused too. One bad entry refuses the whole list,
        // which the unique pointer then frees.
        if (!isKnown || (style == LINE_NONE && marker == MARKER_NONE)) return nullptr;
        // Both vectors grow together, so index i gives the style and the marker of the same entry:
        // '-|o' gives a line without marker, then a marker without line.
        list->styles.push_back(style);
        list->markers.push_back(marker);
    }
    return list->styles.empty() ? nullptr : list.release();
}

Real_point* aspectRatioPairOf(dqArray_tag* array) {
    const auto numbers = numbersOf(array);
    // Written as a negation so that NaN passes, since every comparison with NaN is false: [1 NaN]
    // is accepted and [0 1] refused.
    const bool fits = numbers && numbers->size() == 2 &&
                      std::all_of(numbers->begin(), numbers->end(), [](double n) { return !(n <= 0); });
    return fits ? qv::newValue(Real_point{(*numbers)[0], (*numbers)[1]}) : nullptr;
}

// Stricter than aspectRatioPairOf: NaN and infinity are refused here, and each refusal raises an
// error with the property's name.
Real_point3* aspectRatioOf(dqArray_tag* array, PropertyRecord* record) {
    const auto numbers = numbersOf(array);
    if (!numbers) dqErrorMsgIdAndTxt("ZEVRA:qv:axes:ParamMustBeNumeric", "%s must be numeric", record->name);
    if (numbers->size() != 3)
        dqErrorMsgIdAndTxt("ZEVRA:qv:axes:ParamMustBe3ElementNumericVector", "%s must be a 3 element numeric vector",
                           record->name);
    if (!std::all_of(numbers->begin(), numbers->end(), isPositive))
        dqErrorMsgIdAndTxt("ZEVRA:qv:axes:ParamMustBePositiveFinite", "%s values must be finite and greater than zero",
                           record->name);
    return qv::newValue(Real_point3{(*numbers)[0], (*numbers)[1], (*numbers)[2]});
}

int CameraUpVector_set_check_fcn(dqArray_tag* array, GObject_tag* axes, PropertyRecord* record, DefaultNode* list,
                                 const char* name, PropertyEnumTable*) {
    if (dqCount(array) != 3 || !dqIs(array, dqDOUBLE))
        dqErrorMsgIdAndTxt("ZEVRA:qv:axes:Expected3ElementNumericVector", "3 element numeric vector required");
    // The checked vector is mirrored in place before it is stored, so the record holds it relative
    // to the reversed axes.
    Real_point3* vector = qv::checked::finitePoint3(array);
    *vector = mirrored(*vector, axes);
    return qv::storeChecked(vector, axes, record, list, name);
}

dqArray_tag* CameraUpVector_get_convert_fcn(PropertyRecord* record, GObject_tag* axes, DefaultNode*,
                                            const PropertyValue* value, PropertyEnumTable*) {
    const qv::ObjectRef ref(axes);
    const qv::FetchedValue fetched(record, axes, value);
    const auto* vector = fetched.get().as<const Real_point3>();
    if (!vector) return Real_point3_to_Matrix(nullptr);
    // The axes is taken from the reference, not from the argument, because it may be gone after
    // the fetch; the vector is then shown as stored.
    const Real_point3 shown = mirrored(*vector, ref.get());
    return Real_point3_to_Matrix(&shown);
}

int AutomaticMode_set_check_fcn(dqArray_tag* array, GObject_tag* axes, PropertyRecord* record, DefaultNode* list,
                                const char* name, PropertyEnumTable*) {
    const std::optional<int> mode = qv::checked::enumValue(array, record);
    if (!mode) return qv::valueRefused;
    // The pass must run while the mode is still the old one. If a listener deletes the axes during
    // it, updatedDataOf raises an error and nothing is stored into a deleted object.
    if (axes && *mode == MODE_MANUAL) qv::axes::updatedDataOf(axes);
    return qv::storeChecked(*mode, axes, record, list, name);
}

int RenamedProperty_set_check_fcn(dqArray_tag* array, GObject_tag* axes, PropertyRecord* record, DefaultNode* list,
                                  const char* name, PropertyEnumTable* words) {
    // With an object, the obsolete property handles the value itself. For a default, the present
    // property's record is passed instead, so both names set the same one.
    return propTypeEntry(record->dataType)
        .setCheck(array, axes, axes ? record : successorOf(record), list, name, words);
}

dqArray_tag* RenamedProperty_get_convert_fcn(PropertyRecord* record, GObject_tag* axes, DefaultNode* chain,
                                             const PropertyValue* value, PropertyEnumTable* words) {
    // Mirrors the set-check: an object is read through its own record, a default through that of
    // the present name.
    if (axes) return propTypeEntry(record->dataType).getConvert(record, axes, chain, value, words);
    return propGetDefaultAsArray(AXES_object, successorOf(record), chain);
}
