// The base of the display managers of tool bars. It gives the tools of a rendered bar their managers and peers. A
// toolkit's render begins with attachOnce().
#pragma once

#include "ui/display_managers/bar_display_manager.h"

class UIToolbarDisplayManager : public BarDisplayManager {
public:
    using BarDisplayManager::BarDisplayManager;

    void attachToObject(void* clientData) override;
    void objectDestroyed(QBInterface* source, void* clientData) override;
    void childAdded(QBInterface* child, void* clientData) override;

    virtual void updateToolbar() = 0;                                               // at every commit
    virtual qv::DisplayManagerPtr createToolDisplayManager(QBInterface* tool) = 0;  // null: the toolkit has none
};
