// The display manager of a table, whatever the toolkit. Only the Java peers complete it.
#pragma once

#include "ui/common/component_display_manager.h"

class UITableDisplayManager : public ComponentDisplayManager {
public:
    using ComponentDisplayManager::ComponentDisplayManager;

    void attachToObject(void* clientData) override;  // subclasses call it once, from their first render

    virtual void updateCellAt(int row, int column) = 0;  // after an edit has changed Data in place; counted from 0
    virtual void recreatePeer() = 0;
};

// The numbers of the table's properties in getUitablePropertyMap(). Tables have no Callback and no String; their
// numbers only keep the places.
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
