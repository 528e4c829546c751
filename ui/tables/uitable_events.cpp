// The callbacks and events of a table.
#include "platform/window/events/events.h"
#include "ui/tables/cell_edit.h"
#include "ui/tables/uitable.h"

using qv::ui::queueComponentCallback;

namespace {

ArrayPtr makeCellSelectionEventData(const UI_EventRecord& selection) {
    const char* const field = "Indices";
    const dqArray_tag* indices = selection.getCellSelectionIndices();
    ArrayPtr made(dqMakeStruct(1, 1, 1, &field));
    dqPutInField(made.get(), 0, field, indices ? dqCreateSharedCopy(indices) : dqCreateDoubleMatrix(0, 2, 0));
    return made;
}

}  // namespace

QBEventInfo* uitableActionEventInfo() {
    static QBEventInfo* const info = qv::ui::newActionEventInfo();
    return info;
}

void fireUitableCallback(GObject_tag* table, ComponentEvent event, UI_EventRecord* record) {
    if (event == ComponentEvent::cellSelection && record)
        queueComponentCallback(table, "CellSelectionCallback", makeCellSelectionEventData(*record));
    else
        qv::ui::fireCommonEvent(table, event, record, uitableActionEventInfo());
}

ArrayPtr storeCellEdit(GObject_tag* table, UI_EventRecord* edit) {
    ArrayPtr eventData(makeCellEditEventData(table, edit));
    if (isEditableCell(table, edit))
        convertAndStoreCellEdit(table, edit, eventData.get());
    else
        recordCellEditError(table, eventData.get(), svXlate("Table data is not editable at this location."));
    return eventData;
}

void fireCellEditCallback(GObject_tag* table, UI_EventRecord* edit) {
    const qv::ObjectRef ref(table);
    if (!ref || !edit) return;
    ArrayPtr eventData = storeCellEdit(table, edit);
    if (ref) queueComponentCallback(table, "CellEditCallback", std::move(eventData));
}
