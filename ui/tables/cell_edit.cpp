/*
 * Converts a user's edit of one table cell to the class of that cell and stores it in the table's
 * data. makeCellEditEventData first builds the event struct; convertAndStoreCellEdit then picks a
 * converter by the class of the cell, writes the result in place and puts it in NewData, while a
 * refused edit leaves a message in Error. Callers must test isEditableCell before converting,
 * because the index helpers do not check bounds. Conversion can run user code, so pointers into
 * the data must be fetched again after it.
 */
#include "ui/tables/cell_edit.h"

#include <cstring>

#include "object_model/object_ref.h"
#include "platform/core/arrays/number_types.h"
#include "platform/core/name_case.h"
#include "platform/window/events/events.h"
#include "ui/tables/uitable.h"

using qv::ui::tableOf;

namespace {

enum class EditKind { none, boolean, text };

EditKind kindOf(const UI_EventRecord* edit) {
    // Two event types count as boolean edits: UIEV_EDIT_BOOLEAN and the type numbered directly
    // after it. Renumbering the event types would break this test.
    constexpr int otherBooleanEdit = UIEV_EDIT_BOOLEAN + 1;
    if (edit->getType() == UIEV_EDIT_BOOLEAN || edit->getType() == otherBooleanEdit) return EditKind::boolean;
    return edit->getType() == UIEV_EDIT_STRING ? EditKind::text : EditKind::none;
}

// The table keeps ownership. The pointer is valid only until Data is replaced, so it must not be
// held across user code.
dqArray_tag* dataOf(GObject_tag* table) { return tableOf(table).data.get(); }
// Elements are stored column by column: with 4 rows, row 1 of column 2 has the index 2 * 4 + 1 =
// 9. Both numbers count from 0, and neither is checked here.
int indexOf(GObject_tag* table, const UI_EventRecord* edit) {
    return edit->getColumn() * dqRows(dataOf(table)) + edit->getRow();
}

// The array whose class the edited value has to take.
const dqArray_tag* targetOf(GObject_tag* table, const UI_EventRecord* edit) {
    const dqArray_tag* data = dataOf(table);
    // Each cell of a cell array has a class of its own; in a plain matrix the whole array gives
    // the class.
    return dqIs(data, dqCELL) ? dqCellAt(data, indexOf(table, edit)) : data;
}

// The size of one real part. Imaginary parts are stored apart, so a complex element takes two
// copies of this size.
size_t elementSize(const dqArray_tag* array) {
    return core::withElementType(dqClassOf(array), [](auto element) { return sizeof element; });
}
// Indices count elements, not bytes: index 3 with size 8 starts at byte 24.
void copyElement(void* to, size_t toIndex, const void* from, size_t fromIndex, size_t size) {
    std::memcpy(static_cast<char*>(to) + toIndex * size, static_cast<const char*>(from) + fromIndex * size, size);
}

dqArray_tag* previousValue(GObject_tag* table, const UI_EventRecord* edit) {
    const dqArray_tag* data = dataOf(table);
    const int index = indexOf(table, edit);
    if (dqIs(data, dqCELL)) return dqCreateSharedCopy(dqCellAt(data, index));
    // Logical data is handled here because extractDataElement returns null for whatever is not
    // numeric.
    if (dqIs(data, dqLOGICAL)) return dqCreateLogicalScalar(static_cast<const uint8_t*>(dqElements(data))[index]);
    return extractDataElement(data, index);
}

// The value as the user entered it, before any conversion. The caller owns the new array; an event
// that is no edit gives null.
dqArray_tag* editedValue(const UI_EventRecord* edit) {
    switch (kindOf(edit)) {
        case EditKind::boolean:
            return dqCreateLogicalScalar(edit->getCellEditBoolean());
        case EditKind::text:
            return dqMakeText(edit->getCellEditString());
        default:
            return nullptr;
    }
}

// Returns null so that a converter can record the message and report "no value" in one statement.
dqArray_tag* refuse(GObject_tag* table, dqArray_tag* eventData, const char* message) {
    recordCellEditError(table, eventData, svXlate(message));
    return nullptr;
}

// Calls a function by name with one argument and takes ownership of its single result. The
// argument remains the caller's.
ArrayPtr callHost(const char* function, dqArray_tag* argument) {
    dqArray_tag* result = nullptr;
    inCallFcn(1, &result, 1, &argument, function);
    return ArrayPtr(result);
}

// The three conversions return the new value of the cell, or null when there is none.
dqArray_tag* convertCellEdit(GObject_tag* table, const UI_EventRecord* edit, dqArray_tag* eventData) {
    if (kindOf(edit) == EditKind::boolean)
        return refuse(table, eventData, "Cannot convert logical edit to numeric matrix.");
    if (kindOf(edit) != EditKind::text) return nullptr;
    // The name is copied before any function runs, because user code may replace Data and with it
    // the target array.
    const std::string targetClass = dqClassNameOf(targetOf(table, edit));
    ArrayPtr number = callHost("str2double", ArrayPtr(editedValue(edit)).get());
    // A class name also serves as the name of its conversion function: "12" typed into an int8
    // cell becomes the double 12 and then int8(12). A double target needs no second call.
    return (targetClass == "double" ? std::move(number) : callHost(targetClass.c_str(), number.get())).release();
}

// A boolean edit is taken as it is. For a text the column format decides: a logical column yields
// no value and no message, a numeric column refuses, and other columns accept "true" or "false" in
// any case.
dqArray_tag* convertLogicalCellEdit(GObject_tag* table, const UI_EventRecord* edit, dqArray_tag* eventData) {
    if (kindOf(edit) != EditKind::text) return editedValue(edit);
    const ColumnKind column = columnFormatKind(table, edit->getColumn());
    if (column == ColumnKind::logical) return nullptr;
    if (column == ColumnKind::numeric)
        return refuse(table, eventData, "Cannot convert numeric edit to logical matrix.");
    const char* text = edit->getCellEditString() ? edit->getCellEditString() : "";
    if (sameName(text, "true")) return dqCreateLogicalScalar(true);
    if (sameName(text, "false")) return dqCreateLogicalScalar(false);
    return refuse(table, eventData, "Cannot convert char edit to logical matrix.");
}

dqArray_tag* convertCharCellEdit(GObject_tag* table, const UI_EventRecord* edit, dqArray_tag* eventData) {
    if (kindOf(edit) == EditKind::boolean)
        return refuse(table, eventData, "Cannot convert logical edit to char matrix.");
    // Text typed in a logical column is dropped silently, so neither NewData nor Error is filled
    // in.
    return columnFormatKind(table, edit->getColumn()) == ColumnKind::logical ? nullptr : editedValue(edit);
}

// Writes in place, without a property event. The array is unshared first, so copies that scripts hold do not change.
void writeBack(dqArray_tag* data, int index, const dqArray_tag* value) {
    // A cell gets a copy, so the value still belongs to the caller, who passes it on to NewData.
    // Logical elements are written here because storeDataElement ignores arrays that are not
    // numeric.
    if (dqIs(data, dqCELL))
        dqSetCopyInCell(data, index, value);
    else if (dqIs(data, dqLOGICAL) && dqIs(value, dqLOGICAL))
        static_cast<uint8_t*>(dqEditElements(data))[index] = dqFirstValue(value) != 0;
    else
        storeDataElement(data, index, value);
}

}  // namespace

bool isEditableCell(GObject_tag* table, const UI_EventRecord* edit) {
    const dqArray_tag* data = dataOf(table);
    // The bounds have to be tested before targetOf, which indexes the data without checks.
    if (edit->getRow() < 0 || edit->getRow() >= dqRows(data)) return false;
    if (edit->getColumn() < 0 || edit->getColumn() >= dqGetN(data)) return false;
    const dqArray_tag* target = targetOf(table, edit);
    return dqHoldsNumbers(target) || dqIs(target, dqLOGICAL) || dqIs(target, dqCHAR);
}

// ColumnFormat may be shorter than the data; columns beyond it are unspecified. A nested cell
// array lists popup choices, which are texts. With {'numeric', {'a', 'b'}}, column 0 is numeric,
// column 1 is text and column 2 is unspecified.
ColumnKind columnFormatKind(GObject_tag* table, int column) {
    const dqArray_tag* formats = tableOf(table).columnFormat.get();
    if (column < 0 || column >= dqCount(formats)) return ColumnKind::unspecified;
    const dqArray_tag* format = dqCellAt(formats, column);
    if (dqIs(format, dqCELL)) return ColumnKind::text;
    return qv::ui::kindOfFormatName(format).value_or(ColumnKind::unspecified);
}

dqArray_tag* makeCellEditEventData(GObject_tag* table, const UI_EventRecord* edit) {
    dqArray_tag* indices = dqCreateDoubleMatrix(1, 2, 0);
    dqEditReals(indices)[0] = edit->getRow() + 1.0;
    dqEditReals(indices)[1] = edit->getColumn() + 1.0;
    const char* const names[] = {"Indices", "PreviousData", "EditData", "NewData", "Error"};
    // Runs parallel to names, so the order must match. The previous value is read only for an
    // editable cell, since other indices may lie outside the data. Null entries become 0-by-0
    // matrices, and NewData and Error start that way.
    dqArray_tag* const values[] = {indices, isEditableCell(table, edit) ? previousValue(table, edit) : nullptr,
                                   editedValue(edit), nullptr, nullptr};
    dqArray_tag* made = dqMakeStruct(1, 1, std::size(names), names);
    for (size_t i = 0; i < std::size(names); ++i)
        dqPutInField(made, 0, names[i], values[i] ? values[i] : dqCreateDoubleMatrix(0, 0, 0));
    return made;
}

void recordCellEditError(GObject_tag* table, dqArray_tag* eventData, const char* message) {
    dqPutInField(eventData, 0, "Error", dqMakeText(message));
    // The message is an argument of "%s", so a percent sign in a translated text is printed as it
    // stands.
    if (!IsQCallbackExecutable(tableOf(table).cellEditCallback.get()))
        dqWarningMsgIdAndTxt("ZEVRA:qv:uitable:CellEditWarning", "%s", message);
}

void convertAndStoreCellEdit(GObject_tag* table, const UI_EventRecord* edit, dqArray_tag* eventData) {
    const qv::ObjectRef ref(table);
    const dqArray_tag* target = targetOf(table, edit);
    // The last branch relies on the cell being editable: what is neither numeric nor logical is
    // then char.
    auto* convert = dqHoldsNumbers(target)    ? convertCellEdit
                    : dqIs(target, dqLOGICAL) ? convertLogicalCellEdit
                                              : convertCharCellEdit;
    ArrayPtr value(convert(table, edit, eventData));
    // User code may have deleted the table or made Data smaller, so the reference and the bounds
    // are both tested again.
    if (!value || !ref || !isEditableCell(table, edit)) return;  // the conversion may have run user code
    // Data and index are worked out afresh, because a changed number of rows moves the element.
    writeBack(dataOf(table), indexOf(table, edit), value.get());
    // Comes after the write, which still needs the value; release then hands the array to the
    // event struct.
    dqPutInField(eventData, 0, "NewData", value.release());
    // The write raised no property event, so the display has to be told about the cell directly.
    if (UITableDisplayManager* manager = uitableGetDisplayManager(table))
        manager->updateCellAt(edit->getRow(), edit->getColumn());
}

dqArray_tag* extractDataElement(const dqArray_tag* array, int index) {
    if (!dqHoldsNumbers(array)) return nullptr;
    // The index counts positions in full storage, so a sparse array is expanded first. The
    // recursion goes one level deep, and the temporary lives until the inner call has returned its
    // own new array.
    if (dqHasSparseStore(array))
        return extractDataElement(ArrayPtr(dqMustBeFull(const_cast<dqArray_tag*>(array))).get(), index);
    dqArray_tag* scalar = dqCreateNumericMatrix(1, 1, dqClassOf(array), dqHasImaginary(array));
    copyElement(dqEditElements(scalar), 0, dqElements(array), index, elementSize(array));
    if (dqHasImaginary(array))
        copyElement(dqEditImagElements(scalar), 0, dqImagElements(array), index, elementSize(array));
    return scalar;
}

void storeDataElement(dqArray_tag* array, int index, const dqArray_tag* scalar) {
    // Nothing is stored when the classes differ or the scalar is empty, since the copy below moves
    // raw bytes without converting them.
    if (!dqHoldsNumbers(array) || dqClassOf(array) != dqClassOf(scalar) || !dqElements(scalar) ||
        dqHoldsNothing(scalar))
        return;
    copyElement(dqEditElements(array), index, dqElements(scalar), 0, elementSize(array));
    if (!dqHasImaginary(array) && !dqHasImaginary(scalar)) return;
    constexpr uint64_t zero = 0;
    // A real value must also clear the old imaginary part: storing 5 over 1+2i has to give 5, not
    // 5+2i. The eight zero bytes cover an element of up to 8 bytes, and all bits zero means 0 in
    // integer and floating-point classes alike.
    const void* imaginary = dqHasImaginary(scalar) ? dqImagElements(scalar) : &zero;
    copyElement(dqEditImagElements(array), index, imaginary, 0, elementSize(array));
}
