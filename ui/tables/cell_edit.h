// A user's edit of one cell of a table: its conversion to the class of the cell, and how it is stored in Data.
// The event record carries the row and column, counted from 0, and a boolean or a text.
#pragma once

#include "ui/tables/uitable_checks.h"

struct GObject_tag;
class UI_EventRecord;

// A new struct with the fields Indices, PreviousData, EditData, NewData and Error.
dqArray_tag* makeCellEditEventData(GObject_tag* table, const UI_EventRecord*);
bool isEditableCell(GObject_tag* table, const UI_EventRecord*);  // tests only Data; the peer tests ColumnEditable
ColumnKind columnFormatKind(GObject_tag* table, int column);

// For an editable cell. Fills in NewData or Error, or neither. Runs user code.
void convertAndStoreCellEdit(GObject_tag* table, const UI_EventRecord*, dqArray_tag* eventData);
// Also warns when the table has no CellEditCallback that could read the message.
void recordCellEditError(GObject_tag* table, dqArray_tag* eventData, const char* message);

dqArray_tag* extractDataElement(const dqArray_tag* array, int index);  // a new 1-by-1 array; null unless numeric
void storeDataElement(dqArray_tag* array, int index, const dqArray_tag* scalar);  // both of the same numeric class
