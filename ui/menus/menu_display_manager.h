// The base of the display managers of menus and context menus. A toolkit's render begins with attachOnce() for a
// context menu, and with placeAndAttach() for any other.
#pragma once

#include "ui/display_managers/bar_display_manager.h"
#include "ui/menus/menu_order.h"

class UIMenuDisplayManager : public BarDisplayManager {
public:
    using BarDisplayManager::BarDisplayManager;

    bool isRendered() const override { return true; }
    void attachToObject(void* clientData) override;
    void objectDestroyed(QBInterface* source, void* clientData) override;
    void childAdded(QBInterface* child, void* clientData) override;

    virtual bool isInContextMenu() const { return isInContextMenu_; }
    virtual void showAt(int /*x*/, int /*y*/) {}  // a context menu pops up at this point of the screen
    virtual void hide() {}
    virtual void finishMenuAction();  // after the Callback of a chosen menu
    virtual qv::DisplayManagerPtr createChildDisplayManager(QBInterface* child) = 0;
    // If this returns false, the figure handles the menu's accelerator key.
    virtual bool peerHandlesAccelerator() const { return isRendered(); }

    void setInContextMenu(bool on) { isInContextMenu_ = on; }

protected:
    // Moves the menu to its Position. Returns false if a callback deletes it meanwhile.
    bool placeAndAttach(DisplayManager* parent);
    bool isPlaced() const { return qv::ui::isPlaced(getObject()); }
    virtual ChildEvents childEvents() const { return ChildEvents::addedAndRemoved; }

private:
    bool isInContextMenu_ = false;
};

UIMenuDisplayManager* menuManagerOf(GObject_tag*);  // null for null, and for an object without such a manager

// Makes the missing Java peers of a menu and of all menus below it. A null parent: directly in the figure.
void createMenuPeerTree(QBInterface* menu, DisplayManager* parent);
