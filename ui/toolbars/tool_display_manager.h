// The bases of the display managers of tools. A toolkit's render begins with attachOnce(), and its stateChanged calls
// fireUitoggletoolStateCallback.
#pragma once

#include "ui/display_managers/bar_display_manager.h"

class UIToolbarToolDisplayManager : public BarDisplayManager {
public:
    using BarDisplayManager::BarDisplayManager;

    void performAction(void* eventData) override;  // a click
    bool takesActions() const override;
    void attachToObject(void* clientData) override;
    void objectDestroyed(QBInterface* source, void* clientData) override;

    virtual void refreshIcon(dqArray_tag* cdata) = 0;
};

class UIPushtoolDisplayManager : public UIToolbarToolDisplayManager {
public:
    using UIToolbarToolDisplayManager::UIToolbarToolDisplayManager;
};

// Subclasses implement childAdded, because the managers of the drop-down menu depend on the toolkit.
class UISplittoolDisplayManager : public UIToolbarToolDisplayManager {
public:
    using UIToolbarToolDisplayManager::UIToolbarToolDisplayManager;

    virtual void finishMenuAction();  // after the tool's Callback
};

template <class Base>
class ToggleDisplayManager : public Base {
public:
    using Base::Base;

    void updateFromPeer(void* eventData) override { readStateFromPeer(eventData); }
    virtual void readStateFromPeer(void* eventData) = 0;  // sets State through the property system
};
using UIToggletoolDisplayManager = ToggleDisplayManager<UIToolbarToolDisplayManager>;
using UIToggleSplittoolDisplayManager = ToggleDisplayManager<UISplittoolDisplayManager>;
