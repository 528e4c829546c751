#include "ui/controls/control_display_manager.h"

#include "ui/controls/uicontrol_setters.h"
#include "ui/ui_rows.h"

using qv::afterSet, qv::beforeGet;

namespace {

// The hooks that controls share with tables are in component_display_manager.cpp.
constexpr qv::HookBinding hooks[] = {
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

constexpr const char* namesById[] = {
    "BackgroundColor", "Callback", "CData",         "Enable",     "Extent",          "FontAngle",
    "FontName",        "FontSize", "FontUnits",     "FontWeight", "ForegroundColor", "HorizontalAlignment",
    "ListboxTop",      "Max",      "Min",           "Parent",     "Position",        "SliderStep",
    "String",          "Style",    "TooltipString", "Type",       "Units",           "Value",
    "Visible"};
static_assert(std::size(namesById) == UicontrolPropertyId::count);

}  // namespace

void UIControlDisplayManager::attachToObject(void* clientData) {
    attach(clientData, hooks);
    qv::ui::recheckControl(getObject());  // only a redraw warns about values that do not fit
}

const PropertyMap_tag* getUicontrolPropertyMap() {
    static const PropertyMap_tag* const map = qv::numberedPropertyMap("uicontrol", namesById);
    return map;
}
