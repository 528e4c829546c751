// The toolkit-independent base of a control's display manager. Its subclasses are in peers/.
#pragma once

#include "ui/common/component_display_manager.h"

enum class UicontrolStyle {
    pushbutton = 0,
    slider,
    radiobutton,
    checkbox,
    edit,
    text,
    frame,
    popupmenu,
    listbox,
    togglebutton
};

class UIControlDisplayManager : public ComponentDisplayManager {
public:
    using ComponentDisplayManager::ComponentDisplayManager;

    void attachToObject(void* clientData) override;  // subclasses call it once, from their first render

    bool takesActions() const override;
    void showValue() override { valueChanged(); }

    virtual void applyCData(dqArray_tag* cdata) = 0;
    // Called only while rendered: stores the style with uicontrolSetStyleValue, and rebuilds the peer.
    virtual void changeStyle(DisplayManager* parent, UicontrolStyle) = 0;
};
