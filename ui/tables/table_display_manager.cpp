/*
 * Connects a table's properties to its display manager. Each hook pairs a property name with the
 * manager method that runs after that property is set, and attachToObject passes all the hooks to
 * attach, along with the client data.
 */
#include "ui/tables/table_display_manager.h"

using qv::afterSet;

namespace {

// The hooks that tables share with controls are in component_display_manager.cpp.
constexpr qv::PropertyHook hooks[] = {
    afterSet<&DisplayManager::dataChanged>("Data"),
    afterSet<&DisplayManager::columnNameChanged>("ColumnName"),
    afterSet<&DisplayManager::rowNameChanged>("RowName"),
    afterSet<&DisplayManager::rowStripingChanged>("RowStriping"),
    afterSet<&DisplayManager::columnEditableChanged>("ColumnEditable"),
    afterSet<&DisplayManager::columnWidthChanged>("ColumnWidth"),
    afterSet<&DisplayManager::columnFormatChanged>("ColumnFormat"),
    afterSet<&DisplayManager::rearrangeableColumnsChanged>("RearrangeableColumns"),
};

}  // namespace

void UITableDisplayManager::attachToObject(void* clientData) { attach(clientData, hooks); }
