#include "ui/controls/control_display_manager.h"

#include "ui/controls/uicontrol.h"
#include "ui/controls/uicontrol_setters.h"

using qv::afterSet, qv::beforeGet;

namespace {

// The hooks that controls share with tables are in component_display_manager.cpp.
constexpr qv::PropertyHook hooks[] = {
    afterSet<&DisplayManager::valueChanged>("Min"),
    afterSet<&DisplayManager::valueChanged>("Max"),
    afterSet<&DisplayManager::valueChanged>("Value"),
    afterSet<&DisplayManager::sliderStepChanged>("SliderStep"),
    beforeGet<&DisplayManager::listboxTopQueried>("ListboxTop"),
    afterSet<&DisplayManager::listboxTopChanged>("ListboxTop"),
    afterSet<&DisplayManager::stringChanged>("String"),
    afterSet<&DisplayManager::horizontalAlignmentChanged>("HorizontalAlignment"),
    afterSet<&DisplayManager::cdataChanged>("CData"),
};

}  // namespace

// What was typed has to be confirmed in any case, and a slider has to report where it has stopped.
bool UIControlDisplayManager::takesActions() const {
    const qv::ui::Control& control = qv::ui::controlOf(getObject());
    if (control.style == UicontrolStyle::edit || control.style == UicontrolStyle::slider) return true;
    return control.enable == qv::ui::Enable::on && control.visible && ComponentDisplayManager::takesActions();
}

void UIControlDisplayManager::attachToObject(void* clientData) {
    attach(clientData, hooks);
    qv::ui::recheckControl(getObject());  // only a redraw warns about values that do not fit
}
