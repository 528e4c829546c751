// Controls: buttons, sliders, edit fields, lists and the like, chosen by their Style. The properties are in
// uicontrol.cpp and uicontrol_setters.cpp, the rules that they must meet together in uicontrol_validity.cpp, and the
// callbacks in uicontrol_events.cpp.
#pragma once

#include <span>

#include "include/uicontrols.h"
#include "ui/common/component.h"
#include "ui/common/component_events.h"
#include "ui/controls/control_display_manager.h"

namespace qv::ui {

struct Control : Component {
    UicontrolStyle style = UicontrolStyle::pushbutton;
    bool invalidMark = false;  // the values became invalid while the peer was rendered
    bool warned = false;       // a warning has been given for that
    double min = 0, max = 1;
    NumbersPtr value;
    ColorPtr backgroundColor;
    CallbackPtr callback;
    NStrings string;
    int horizontalAlignment = H_CENTER;
    Real_point sliderStep = {};  // line and page, as fractions of the range
    int listboxTop = 1;
    ArrayPtr cdata;  // null: none

    std::span<const double> values() const {
        return value ? std::span<const double>(value->data, value->count) : std::span<const double>();
    }
    double firstValue() const { return values().empty() ? 0 : values().front(); }
    bool takesSeveral() const { return !(max - min <= 1); }  // lines in an edit field, or choices in a list box
};
inline Control& controlOf(GObject_tag* object) { return *static_cast<Control*>(object); }

extern const PropertyEnumTable styleTable;

}  // namespace qv::ui

inline UIControlDisplayManager* uicontrolGetDisplayManager(GObject_tag* object) {
    return static_cast<UIControlDisplayManager*>(qv::ui::managerOf(object));
}
inline constexpr auto& uicontrolGetFont = qv::ui::fontOf;
void uicontrolSetFont(GObject_tag*, const dqFont&);         // the argument may be the control's own font
void uicontrolSetStyleValue(GObject_tag*, UicontrolStyle);  // without a check or an event; for display managers

// The OkToRender method: returns whether the values are valid for the Style. Warns only of the first rule that fails.
bool validateUicontrolForRendering(GObject_tag*, int warn);

// Called by display managers. The key is read for key events only. Runs user code.
void fireUicontrolCallback(GObject_tag*, ComponentEvent, UI_EventRecord* key = nullptr);
QBEventInfo* uicontrolActionEventInfo();
