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
