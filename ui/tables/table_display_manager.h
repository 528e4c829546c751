// The toolkit-independent base of a table's display manager. Its only subclass is in peers/java/tables/.
#pragma once

#include "ui/common/component_display_manager.h"

class UITableDisplayManager : public ComponentDisplayManager {
public:
    using ComponentDisplayManager::ComponentDisplayManager;

    void attachToObject(void* clientData) override;  // subclasses call it once, from their first render

    virtual void updateCellAt(int row, int column) = 0;  // after an edit has changed Data in place; counted from 0
    virtual void recreatePeer() = 0;
};

// The ids of the table's properties in getUitablePropertyMap(). Tables have no Callback and no String; those two ids
// are reserved.
struct UitablePropertyId {
    enum {
        backgroundColor,
        callback,
        columnFormat,
        columnName,
        columnEditable,
        columnWidth,
        data,
        string,
        fontAngle,
        fontName,
        fontSize,
        fontUnits,
        fontWeight,
        foregroundColor,
        parent,
        position,
        rearrangeableColumns,
        rowName,
        rowStriping,
        tooltipString,
        units,
        visible,
        enable,
        extent,
        count
    };
};
const PropertyMap_tag* getUitablePropertyMap();
