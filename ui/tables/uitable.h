// Tables: a matrix of cells with names, formats and callbacks. Only Java frames show them; elsewhere a table has no
// display manager and just keeps its properties. See cell_edit.h for edits.
#pragma once

#include "axes/axes_data.h"
#include "ui/common/component.h"
#include "ui/common/component_events.h"
#include "ui/tables/table_display_manager.h"

namespace qv::ui {

struct Table : Component {
    ArrayPtr data;  // null until first set. In a cell array every cell holds an array
    std::unique_ptr<ColorList, Releaser<destroy_ColorList>> backgroundColor;  // one colour, or two for stripes
    CallbackPtr cellEditCallback, cellSelectionCallback;
    NStrings columnName, rowName;
    bool rearrangeableColumns = false, rowStriping = true, sortable = false;
    ArrayPtr columnEditable, columnFormat, columnWidth;
};
inline Table& tableOf(GObject_tag* object) { return *static_cast<Table*>(object); }

}  // namespace qv::ui

inline UITableDisplayManager* uitableGetDisplayManager(GObject_tag* object) {
    return static_cast<UITableDisplayManager*>(qv::ui::managerOf(object));
}
inline constexpr auto& uitableGetFont = qv::ui::fontOf;

// Called by display managers. Both run user code.
void fireUitableCallback(GObject_tag*, ComponentEvent, UI_EventRecord*);
void fireCellEditCallback(GObject_tag*, UI_EventRecord* edit);  // stores the edit, or passes an Error to the callback
ArrayPtr storeCellEdit(GObject_tag*, UI_EventRecord* edit);     // the first half; returns what the callback is to get
QBEventInfo* uitableActionEventInfo();
