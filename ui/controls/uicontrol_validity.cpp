// The rules that a control's values must meet together for it to be shown. A violation is a warning, never an error.
#include <algorithm>
#include <cmath>
#include <span>

#include "ui/controls/uicontrol.h"

using qv::ui::Control;

namespace {

// The id is a bare pointer, so give it a string literal; the text is owned because it is put
// together from the control's values.
struct Violation {
    const char* id;
    std::string text;
};
using Verdict = std::optional<Violation>;  // empty if the values are valid

// Builds the message from the style's name and the phrase, for example "slider control requires a
// scalar Value". For a list box the selection mode is put in front, since the rules for Value
// depend on it.
Verdict requirement(const Control& control, const char* phrase) {
    std::string name = utEnumStrs_EnumValue_to_string(&qv::ui::styleTable, static_cast<int>(control.style));
    if (control.style == UicontrolStyle::listbox)
        name = (control.takesSeveral() ? "multi-selection " : "single-selection ") + name;
    return Violation{
        "ZEVRA:qv:uicontrol:ParameterValuesMustBeValid",
        name + " control " + phrase + "\nControl will not be rendered until all of its parameter values are valid"};
}
Verdict needsScalar(const Control& control) { return requirement(control, "requires a scalar Value"); }

// The count is tested first, because firstValue returns 0 for an empty Value and would hide the
// real fault. Equal Min and Max are refused, while a Value on either limit is valid.
Verdict checkSlider(const Control& control) {
    if (control.values().size() != 1) return needsScalar(control);
    if (control.min >= control.max) return requirement(control, "requires that Min be less than Max");
    if (control.firstValue() < control.min || control.firstValue() > control.max)
        return requirement(control, "can not have a Value outside of Min/Max range");
    return {};
}

// The comparison is exact: with Min 0 and Max 1, a Value of 0.5 breaks the rule.
Verdict checkToggle(const Control& control) {
    if (control.values().size() != 1) return needsScalar(control);
    if (control.firstValue() == control.min || control.firstValue() == control.max) return {};
    return requirement(control, "requires that Value be equal to either Min or Max");
}

// An edit field takes several lines when Max - Min is above 1. With 0 and 2 two strings are valid,
// with 0 and 1 they are not.
Verdict checkEdit(const Control& control) {
    if (control.takesSeveral() || control.string.getCount() <= 1) return {};
    return Violation{"ZEVRA:qv:uicontrol:SinleLineEditCanNotHaveMultLineText",
                     "Single line Edit Controls can not have multi-line text"};
}

Verdict checkIndices(const Control& control) {
    // With three strings 1, 2 and 3 pass, while 0, 2.5, 4 and NaN fail. An empty Value passes, so
    // callers that need a choice must test the count themselves.
    const auto picksString = [&](double v) { return v >= 1 && v <= control.string.getCount() && v == std::floor(v); };
    if (std::ranges::all_of(control.values(), picksString)) return {};
    return requirement(control, "requires that Value be an integer within String range");
}

// The empty String is reported first; otherwise the warning would blame Value, for which no index
// could be valid.
Verdict checkPopup(const Control& control) {
    if (control.string.getCount() == 0) return requirement(control, "requires a non-empty String");
    return control.values().size() != 1 ? needsScalar(control) : checkIndices(control);
}

Verdict checkListbox(const Control& control) {
    const int strings = control.string.getCount();
    const size_t chosen = control.values().size();
    // Single selection needs exactly one choice, except that Value may be empty while there are no
    // strings. Multiple selection allows any number, including none.
    if (!control.takesSeveral() && (chosen > 1 || (chosen == 0 && strings > 0))) return needsScalar(control);
    // Without strings there is nothing to index, so the content of Value is not looked at, and
    // ListboxTop has just its lower limit of 1.
    if (Verdict verdict = strings > 0 ? checkIndices(control) : Verdict()) return verdict;
    if (control.listboxTop >= 1 && (strings == 0 || control.listboxTop <= strings)) return {};
    return Violation{"ZEVRA:qv:uicontrol:ListboxTopMustBeWithinStringRange",
                     "This uicontrol's ListboxTop value (" + std::to_string(control.listboxTop) +
                         ") must be within the String range (1:" + std::to_string(strings) + ")"};
}

Verdict firstBrokenRule(const Control& control) {
    switch (control.style) {
        case UicontrolStyle::slider:
            return checkSlider(control);
        case UicontrolStyle::radiobutton:
        case UicontrolStyle::checkbox:
        case UicontrolStyle::togglebutton:
            return checkToggle(control);
        case UicontrolStyle::edit:
            return checkEdit(control);
        case UicontrolStyle::popupmenu:
            return checkPopup(control);
        case UicontrolStyle::listbox:
            return checkListbox(control);
        // Push buttons, texts and frames have no rules.
        default:
            return {};
    }
}

}  // namespace

bool validateUicontrolForRendering(GObject_tag* object, int warn) {
    Control& control = qv::ui::controlOf(object);
    // If the ancestors rule out a peer, the control is neither judged nor warned about, and its
    // marks stay as they were.
    if (!qv::ui::ancestorsAllowPeer(object)) return false;
    const Verdict broken = firstBrokenRule(control);
    // Worked out before warned is updated below, as it needs the state left by the previous
    // validation.
    const bool warns = warn && object->visible && !control.warned;
    // A control warns once while it still has a peer. Without a peer it warns at every validation.
    control.invalidMark = broken && qv::ui::renderedManager(object);
    // Remembers the warning for as long as the mark lasts. Once the values are valid again or the
    // peer is gone it is reset, so a later violation is reported anew.
    control.warned = control.invalidMark && (control.warned || warns);
    if (control.invalidMark) GO_InvalObject(object);
    // The text goes in as an argument of "%s", so a percent sign in it is not read as a format.
    if (broken && warns) dqWarningMsgIdAndTxt(broken->id, "%s", broken->text.c_str());
    return !broken;
}
