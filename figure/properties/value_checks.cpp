/*
 * Turns arrays given for figure properties into stored values, and stored values back into arrays.
 * The helpers at the top each convert or test one kind of value. The functions below pass them to
 * shared routines such as qv::convertAndStore and qv::fetchAndConvert, which do the storing and
 * fetching. A bad value is either refused quietly, by valueRefused, an empty optional or null, or
 * reported by an error with its own identifier. CurrentAxes and Resize also depend on the state of
 * the figure.
 */
#include "figure/properties/value_checks.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <span>

#include "figure/figure_data.h"
#include "figure/window/display.h"
#include "include/internal/root_services.h"
#include "object_model/properties/engine.h"
#include "object_model/properties/set_checks.h"

namespace {

using qv::valueRefused;

// A view, not a copy: the array must outlive it and must already hold full doubles.
std::span<const double> numbersOf(const dqArray_tag* array) { return {dqReals(array), size_t(dqCount(array))}; }

// The dimension count is tested too, so a 16-by-16-by-2 array is not taken for a 16-by-16 one.
bool hasSize(const dqArray_tag* array, int rows, int columns) {
    return dqDimCount(array) == 2 && dqRows(array) == rows && dqGetN(array) == columns;
}

// Colours
NReals* colormapOf(dqArray_tag* value) {
    dqArray_tag* colors = checkColormapMatrix(value);
    // Owns the matrix only if the check had to make a new one; the caller's own array must not be
    // released here.
    ArrayPtr converted(colors == value ? nullptr : colors);
    // Only borrows the numbers. They may go with `converted` at the return, so the result has to
    // be a duplicate.
    const NReals numbers = {dqCount(colors), const_cast<double*>(dqReals(colors))};
    return dup_NReals(&numbers);
}
dqArray_tag* colormapToArray(const NReals* colors) {
    // Three columns are stored one after the other, so 192 numbers become 64 rows. No colormap, or
    // one that was set as 0-by-0, reads back as 0-by-3.
    dqArray_tag* array = dqCreateDoubleMatrix(colors ? colors->count / 3 : 0, 3, 0);
    if (colors) std::copy_n(colors->data, dqCount(array), dqEditReals(array));
    return array;
}

// Current state
std::optional<int> characterCode(dqArray_tag* value) {
    // Exactly one character is wanted: empty text and 'ab' are both refused, not padded or cut.
    if (!dqIs(value, dqCHAR) || dqCount(value) != 1) return std::nullopt;
    return *static_cast<const uint8_t*>(dqElements(value));
}

constexpr const char* currentAxesId = "ZEVRA:Figure:CurrentAxes";

// The strict check, for figures with UseQV2 off. Gives the handle of the axes, or -1 if the value
// is empty, and raises an error for anything else.
double axesOfFigure(dqArray_tag* value, GObject_tag* figure) {
    if (dqHoldsNothing(value)) return -1;
    GObject_tag* axes = nullptr;
    // A nonzero result means that the value is no handle; the null test keeps the class test below
    // from reading through a null pointer.
    if (HObject_check(value, &axes) || !axes)
        dqErrorMsgIdAndTxt(currentAxesId, "Argument specified must be a valid axes handle");
    if (axes->classId != AXES_object)
        dqErrorMsgIdAndTxt(currentAxesId, "%s handle passed to 'CurrentAxes' property - valid axes handle required",
                           utGetClassName(axes->classId));
    // Compares the enclosing figure, not the direct parent, so axes inside a container of this
    // figure pass too.
    if (get_parent_figure(axes) != figure)
        dqErrorMsgIdAndTxt(currentAxesId, "Axes must be an existing child of figure");
    return axes->handle;
}

// Any one number, or one handle object
std::optional<double> uncheckedHandle(dqArray_tag* value) {
    // The lenient counterpart of axesOfFigure: whether the number belongs to axes, or to anything
    // at all, is not tested.
    if (dqHoldsNothing(value)) return -1;
    if (dqCount(value) != 1 || (!dqHoldsNumbers(value) && !dqIs(value, dqOPAQUE))) return std::nullopt;
    dqArray_tag* number = dqToFullDouble(value);
    if (!number) return std::nullopt;
    // The conversion may hand back `value` itself, which stays the caller's. A new array is
    // released only after the return value has been read from it.
    const ArrayPtr converted(number == value ? nullptr : number);
    return dqFirstValue(number);
}

// Reverses uncheckedHandle: the stored -1 becomes a 0-by-0 matrix again, so users do not see the
// marker.
dqArray_tag* storedHandleToArray(double handle) {
    return handle == -1 ? dqCreateDoubleMatrix(0, 0, 0) : dqMakeDouble(handle);
}

// Structures for printing
dqArray_tag* templateOf(dqArray_tag* value) {
    // Anything empty passes whatever its class, and so does a structure of any size; null refuses
    // the rest.
    return dqHoldsNothing(value) || dqIs(value, dqSTRUCT) ? dqCreateSharedCopyNotOnArrayList(value) : nullptr;
}

// Custom pointers
int checkShapeSize(const dqArray_tag* value) {
    checkNumeric(value);
    if (!hasSize(value, 16, 16))
        dqErrorMsgIdAndTxt("ZEVRA:Figure:SetPointerShapeCData", "PointerShapeCData must be 16-by-16");
    return 0;
}
// Reads the elements as doubles, so it must be given the converted matrix, not the user's array.
int checkShapeValues(const dqArray_tag* value) {
    // NaN is unequal even to itself, so it needs std::isnan; a comparison would refuse it.
    const auto isPixel = [](double pixel) { return pixel == 1 || pixel == 2 || std::isnan(pixel); };
    return std::ranges::all_of(numbersOf(value), isPixel) ? 0 : valueRefused;
}
int checkHotSpotSize(const dqArray_tag* value) {
    checkNumeric(value);
    if (!hasSize(value, 1, 2))
        dqErrorMsgIdAndTxt("ZEVRA:Figure:SetPointerShapeHotSpot", "PointerShapeHotSpot must be 1-by-2");
    return 0;
}
int checkHotSpotValues(const dqArray_tag* value) {
    // Both ends count, matching the 16 rows and columns of the shape. Fractions such as 2.5 pass,
    // while NaN fails both comparisons and is refused.
    const auto isInside = [](double place) { return place >= 1 && place <= 16; };
    return std::ranges::all_of(numbersOf(value), isInside) ? 0 : valueRefused;
}

// Displays and visuals
char* displayName(dqArray_tag* value) {
    TextPtr name(Matrix_to_string(value));
    // The null test must come first, as canOpenDisplay compares the name with strcmp. On success
    // the text passes to the caller; otherwise TextPtr frees it.
    return name && canOpenDisplay(name.get()) ? name.release() : nullptr;
}

std::optional<int> visualNumber(dqArray_tag* value) {
    const TextPtr text(Matrix_to_string(value));
    // Visuals are looked up through the root's window, not the figure's. Missing text joins
    // unknown names as -1, which the next line turns into a refusal.
    const int visual = text ? ws_VisualStringToInt(get_root_window(get_root_object()), text.get()) : -1;
    return visual < 0 ? std::nullopt : std::optional(visual);
}
const char* describeVisual(int visual) { return ws_VisualDescription(get_root_window(get_root_object()), visual); }
dqArray_tag* visualToArray(int visual) { return dqMakeText(describeVisual(visual)); }
std::span<const int> availableVisuals() {
    int count = 0;
    // The list is only viewed, and nothing here frees it.
    const int* visuals = ws_GetAvailableVisuals(get_root_window(get_root_object()), &count);
    return {visuals, size_t(count)};
}

}  // namespace

// Returns a full double matrix or raises an error. The result is `value` itself if no conversion
// was needed; otherwise the caller must release it, as colormapOf does.
dqArray_tag* checkColormapMatrix(dqArray_tag* value) {
    constexpr const char* id = "ZEVRA:Figure:Colormap";
    if (!dqIs(value, dqDOUBLE) && !dqIs(value, dqSINGLE))
        dqErrorMsgIdAndTxt(id, "Colormap must be an array of type double, float or sparse");
    const bool hasThreeColumns = dqDimCount(value) == 2 && dqGetN(value) == 3;
    // 0-by-0 is let through as the usual empty matrix, though it lacks three columns; 0-by-5 is
    // not.
    if (!hasThreeColumns && !hasSize(value, 0, 0))
        dqErrorMsgIdAndTxt(id, "Colormap must be an M-by-3 array of RGB color intensities");
    // The range test below reads the elements as plain doubles, so single and sparse input has to
    // be converted first.
    dqArray_tag* full = dqMustBeFullDouble(value);
    // Written so that NaN fails: both comparisons are false for it.
    const auto isIntensity = [](double intensity) { return intensity >= 0 && intensity <= 1; };
    if (!std::ranges::all_of(numbersOf(full), isIntensity)) {
        // Released before the error is raised, because control does not come back and no guard
        // owns the matrix.
        if (full != value) dqReleaseArray(full);
        dqErrorMsgIdAndTxt(id, "All colormap intensities must be between 0 and 1");
    }
    return full;
}

int Colormap_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode* list,
                           const char* name, PropertyEnumTable* table) {
    return qv::convertAndStore<colormapOf>(value, figure, record, list, name, table);
}
dqArray_tag* Colormap_get_convert_fcn(PropertyRecord* record, GObject_tag* figure, DefaultNode* chain,
                                      const PropertyValue* value, PropertyEnumTable* table) {
    return qv::fetchAndConvert<colormapToArray>(record, figure, chain, value, table);
}

// UseQV2 decides how strict the check is: without it the axes must belong to the figure, with it
// any single number is taken.
int CurrentAxes_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode*,
                              const char*, PropertyEnumTable*) {
    if (!figure) return valueRefused;
    FigureData& data = figureDataOf(figure);
    if (!data.usesQV2) {
        qv::storeValue(record, figure, axesOfFigure(value, figure), qv::Asker::user);
        return 0;
    }
    const std::optional<double> handle = uncheckedHandle(value);
    if (!handle) return valueRefused;
    // Written straight into the figure's data, without qv::storeValue as above.
    data.currentAxes = *handle;
    return 0;
}
dqArray_tag* CurrentAxes_get_convert_fcn(PropertyRecord* record, GObject_tag* figure, DefaultNode* chain,
                                         const PropertyValue* value, PropertyEnumTable* table) {
    // Without a figure there is no UseQV2 to ask, so the null test comes first and that case takes
    // the conversion below.
    if (figure && !get_figure_UseQV2(figure)) return Handle_get_convert_fcn(record, figure, chain, value, table);
    return qv::fetchAndConvert<storedHandleToArray>(record, figure, chain, value, table);
}

int CurrentCharacter_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode* list,
                                   const char* name, PropertyEnumTable* table) {
    return qv::convertAndStore<characterCode>(value, figure, record, list, name, table);
}

int Template_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode* list,
                           const char* name, PropertyEnumTable* table) {
    return qv::convertAndStore<templateOf>(value, figure, record, list, name, table);
}

int PointerShapeCData_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode* list,
                                    const char* name, PropertyEnumTable* table) {
    return Matrix_to_full_double_set_check_fcn(value, figure, record, list, name, table, checkShapeSize,
                                               checkShapeValues);
}
int PointerShapeHotSpot_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record,
                                      DefaultNode* list, const char* name, PropertyEnumTable* table) {
    return Matrix_to_full_double_set_check_fcn(value, figure, record, list, name, table, checkHotSpotSize,
                                               checkHotSpotValues);
}

int Resize_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode* list,
                         const char* name, PropertyEnumTable*) {
    const std::optional<int> on = qv::checked::enumValue(value, record);
    if (!on) return valueRefused;
    // Only 'off' can conflict with docking, and only once there is a window; before that, 'off' is
    // accepted even with WindowStyle 'docked'.
    if (!*on && gf_window(figure) && figureDataOf(figure).windowStyle == STYLE_DOCKED)
        dqErrorMsgIdAndTxt("ZEVRA:Figure:SetResize", "Cannot set Resize to 'off' while WindowStyle is 'docked'");
    // The value was already converted for the test above, so it is stored without a second
    // conversion.
    return qv::storeChecked(*on, figure, record, list, name);
}

int XDisplay_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode* list,
                           const char* name, PropertyEnumTable* table) {
    return qv::convertAndStore<displayName>(value, figure, record, list, name, table);
}

int XVisual_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode* list,
                          const char* name, PropertyEnumTable* table) {
    return qv::convertAndStore<visualNumber>(value, figure, record, list, name, table);
}
dqArray_tag* XVisual_get_convert_fcn(PropertyRecord* record, GObject_tag* figure, DefaultNode* chain,
                                     const PropertyValue* value, PropertyEnumTable* table) {
    return qv::fetchAndConvert<visualToArray>(record, figure, chain, value, table);
}
// Lists the visuals as a column cell of hexadecimal numbers, whereas XVisual_get_convert_fcn gives
// the description of a visual.
dqArray_tag* XVisualSetInfo(GObject_tag*, PropertyRecord*) {
    const std::span<const int> visuals = availableVisuals();
    dqArray_tag* cell = dqCreateCellMatrix(int(visuals.size()), 1);
    for (size_t i = 0; i < visuals.size(); ++i) {
        char number[16];
        // At least two digits: 5 gives "0x05" and 33 gives "0x21". Even eight digits fit the
        // buffer.
        std::snprintf(number, sizeof number, "0x%02x", unsigned(visuals[i]));
        dqPutInCell(cell, int(i), dqMakeText(number));
    }
    return cell;
}
void printXVisualValues(int, PropertyRecord* record) {
    for (int visual : availableVisuals()) {
        // The factory value is set in braces; the others get two spaces in front, so that the
        // descriptions line up.
        const bool isFactoryValue = visual == record->factory.asInt();
        utPrintf("%s%s%s\n", isFactoryValue ? "{ " : "  ", describeVisual(visual), isFactoryValue ? " }" : "");
    }
}
