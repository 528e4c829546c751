/*
 * Checks the values given to a table's properties and turns them into the form that is stored.
 * Each check function either returns a new value for its caller or raises an error through one of
 * the refuse functions, which do not return, so later lines can rely on the earlier tests. Empty
 * values are accepted for Data, ColumnEditable and ColumnFormat, but not for ColumnWidth.
 * kindOfFormatName serves both the check of ColumnFormat and its later reading by
 * columnFormatKind, so the two agree on the names.
 */
#include "ui/tables/uitable_checks.h"

#include "axes/properties/checks.h"
#include "include/internal/figure_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/values/owned_values.h"
#include "platform/core/name_case.h"

using qv::textOf;

namespace {

// These names all mean the same kind, numeric. A name added here is at once accepted by
// checkColumnFormat and treated as numeric when a cell is edited.
constexpr const char* numericFormats[] = {"numeric", "short",     "long",     "short e", "long e", "short g",
                                          "long g",  "short eng", "long eng", "bank",    "+",      "rat"};

// Being noreturn, this and the other refuse functions let the checks go on without an else or a
// return. The text is passed as an argument of "%s", so it is not read as a format.
[[noreturn]] void refuseData(const char* text) { dqErrorMsgIdAndTxt("ZEVRA:qv:uitable:BadData", "%s", text); }
[[noreturn]] void refuseEditable(const char* text) {
    dqErrorMsgIdAndTxt("ZEVRA:qv:uitable:BadColumnEditable", "%s", text);
}
[[noreturn]] void refuseWidth(const char* text = "ColumnWidth values must be either 'auto' or a pixel value.") {
    dqErrorMsgIdAndTxt("ZEVRA:qv:uitable:BadColumnWidth", "%s", text);
}
[[noreturn]] void refuseFormat(const char* text) { dqErrorMsgIdAndTxt("ZEVRA:qv:uitable:BadColumnFormat", "%s", text); }

bool isNumericOrLogical(const dqArray_tag* array) { return dqHoldsNumbers(array) || dqIs(array, dqLOGICAL); }

void checkDataCell(const dqArray_tag* element) {
    // An unfilled cell passes because uitableSetData fills it later. Text has to leave here as
    // well: 'abc' has three elements and would fail the size test below.
    if (dqClassOf(element) == dqNO_CLASS || dqIs(element, dqCHAR)) return;
    if (!isNumericOrLogical(element)) refuseData("Values within a cell array must be numeric, logical, or char");
    // Only more than one element is refused. An empty numeric cell passes, as it must, since
    // uitableSetData itself puts 0-by-0 matrices into unfilled cells.
    if (dqCount(element) > 1) refuseData("Data within a cell array must have size [1 1]");
}

// Accepts "auto" in any case, and returns it in lower case.
dqArray_tag* checkAutoWidth(const dqArray_tag* text) {
    if (!sameName(textOf(text), "auto")) refuseWidth();
    return dqMakeText("auto");
}

void checkPopupDefinition(const dqArray_tag* choices) {
    // Choices must form a single row: {'a', 'b'} passes, {'a'; 'b'} does not.
    if (dqRows(choices) != 1) refuseFormat("ColumnFormat popupmenu definitions must be row vectors");
    for (int i = 0; i < dqCount(choices); ++i) {
        const dqArray_tag* choice = dqCellAt(choices, i);
        if (!dqIs(choice, dqCHAR)) refuseFormat("ColumnFormat popupmenu definitions must contain only char values");
        if (dqHoldsNothing(choice)) refuseFormat("ColumnFormat popupmenu definitions cannot contain empty matrices");
    }
}

}  // namespace

// Names match in any case, so 'Short E' is numeric. An unknown name is no error here:
// checkColumnFormat refuses it, while columnFormatKind treats it as unspecified.
std::optional<ColumnKind> qv::ui::kindOfFormatName(const dqArray_tag* array) {
    const std::string name = textOf(array);
    const auto isNamed = [&](const char* known) { return sameName(name, known); };
    if (std::ranges::any_of(numericFormats, isNamed)) return ColumnKind::numeric;
    if (isNamed("logical")) return ColumnKind::logical;
    if (isNamed("char")) return ColumnKind::text;
    return std::nullopt;
}

ColorList* checkUitableBackgroundColor(dqArray_tag* array) {
    dqArray_tag* colors = checkColormapMatrix(array);
    // checkColormapMatrix may return its argument or a new array. Only a new one is owned and
    // freed here; owning the argument would free the caller's array.
    const ArrayPtr converted(colors == array ? nullptr : colors);
    // One row gives a single colour, two rows give the stripes.
    if (dqRows(colors) != 1 && dqRows(colors) != 2)
        dqErrorMsgIdAndTxt("ZEVRA:qv:uitable:BadBackgroundColors",
                           "BackgroundColors must contain at least one color of the form [r g b]");
    return matrix_to_ColorList(colors);
}

dqArray_tag* checkUitableData(dqArray_tag* data) {
    // An empty value of any class skips the tests, so Data can be cleared with [].
    if (!dqHoldsNothing(data)) {
        // The dimensions are tested first because the rest of the code finds an element by row and
        // column alone.
        if (dqDimCount(data) != 2) refuseData("Data must be a two-dimensional matrix.");
        if (dqIs(data, dqCELL))
            for (int i = 0; i < dqCount(data); ++i) checkDataCell(dqCellAt(data, i));
        else if (!isNumericOrLogical(data))
            refuseData("Data must be a numeric, logical, or cell array");
    }
    return dqCreateSharedCopyNotOnArrayList(data);
}

dqArray_tag* checkColumnEditable(dqArray_tag* flags) {
    // An empty value need not be logical, so [] is accepted.
    if (!dqHoldsNothing(flags)) {
        if (!dqIs(flags, dqLOGICAL)) refuseEditable("ColumnEditable must be a logical array");
        if (dqRows(flags) != 1) refuseEditable("ColumnEditable must be a row vector");
    }
    return dqCreateSharedCopyNotOnArrayList(flags);
}

dqArray_tag* checkColumnWidth(dqArray_tag* widths) {
    if (dqHoldsNothing(widths)) refuseWidth();
    if (dqRows(widths) != 1) refuseWidth("ColumnWidth must be a row vector");
    // A single text stands for the whole property and is stored as text, not as a cell array. This
    // is tested before the cell test, which would refuse it.
    if (dqIs(widths, dqCHAR)) return dqCreateSharedCopyNotOnArrayList(ArrayPtr(checkAutoWidth(widths)).get());
    if (!dqIs(widths, dqCELL)) refuseWidth();
    // The loop reads the widths as given and writes corrections to the result, so {'AUTO', 75} is
    // stored as {'auto', 75}.
    ArrayPtr corrected(dqCreateSharedCopyNotOnArrayList(widths));
    for (int i = 0; i < dqCount(widths); ++i) {
        const dqArray_tag* width = dqCellAt(widths, i);
        // Each entry is either the word auto or exactly one number; [50 60] inside a cell is
        // refused.
        if (dqIs(width, dqCHAR))
            dqPutInCell(corrected.get(), i, checkAutoWidth(width));
        else if (!dqHoldsNumbers(width) || dqCount(width) != 1)
            refuseWidth();
    }
    return corrected.release();
}

dqArray_tag* checkColumnFormat(dqArray_tag* formats) {
    if (!dqHoldsNothing(formats)) {
        if (!dqIs(formats, dqCELL)) refuseFormat("ColumnFormat must be a cell array");
        if (dqRows(formats) != 1) refuseFormat("ColumnFormat must be a row vector");
    }
    for (int column = 0; column < dqCount(formats); ++column) {
        const dqArray_tag* format = dqCellAt(formats, column);
        // Tested first, so an empty entry is accepted whatever its class and never reaches the
        // popup or name tests. It lets a column go without a format between others that have one,
        // as in {'numeric', [], 'char'}.
        if (dqHoldsNothing(format)) continue;
        if (dqIs(format, dqCELL))
            checkPopupDefinition(format);
        else if (!qv::ui::kindOfFormatName(format))
            refuseFormat(
                "ColumnFormat definitions must be either 'numeric', 'logical', 'char', or be a popupmenu definition");
    }
    return dqCreateSharedCopyNotOnArrayList(formats);
}
