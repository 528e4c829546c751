#include "ui/tables/table_display_manager.h"

#include "ui/ui_rows.h"

using qv::afterSet;

namespace {

// The hooks that tables share with controls are in component_display_manager.cpp.
constexpr qv::HookBinding hooks[] = {
    afterSet<&DisplayManager::dataChanged>("Data"),
    afterSet<&DisplayManager::columnNameChanged>("ColumnName"),
    afterSet<&DisplayManager::rowNameChanged>("RowName"),
    afterSet<&DisplayManager::rowStripingChanged>("RowStriping"),
    afterSet<&DisplayManager::columnEditableChanged>("ColumnEditable"),
    afterSet<&DisplayManager::columnWidthChanged>("ColumnWidth"),
    afterSet<&DisplayManager::columnFormatChanged>("ColumnFormat"),
    afterSet<&DisplayManager::rearrangeableColumnsChanged>("RearrangeableColumns"),
};

constexpr const char* namesById[] = {"BackgroundColor",
                                     "Callback",
                                     "ColumnFormat",
                                     "ColumnName",
                                     "ColumnEditable",
                                     "ColumnWidth",
                                     "Data",
                                     "String",
                                     "FontAngle",
                                     "FontName",
                                     "FontSize",
                                     "FontUnits",
                                     "FontWeight",
                                     "ForegroundColor",
                                     "Parent",
                                     "Position",
                                     "RearrangeableColumns",
                                     "RowName",
                                     "RowStriping",
                                     "TooltipString",
                                     "Units",
                                     "Visible",
                                     "Enable",
                                     "Extent"};
static_assert(std::size(namesById) == UitablePropertyId::count);

}  // namespace

void UITableDisplayManager::attachToObject(void* clientData) { attach(clientData, hooks); }

const PropertyMap_tag* getUitablePropertyMap() {
    static const PropertyMap_tag* const map = qv::numberedPropertyMap("uitable", namesById);
    return map;
}
