// Operates the widget of a control for post(h, 'action') and post(h, 'key'). The widget's own callbacks do the rest.
#include "figure/input/posted_input.h"
#include "peers/native/controls/slider_scale.h"
#include "platform/window/text/glyphs.h"

#include "peers/native/controls/control_record.h"

#include <Xm/ScrollBar.h>
#include <Xm/Text.h>
#include <Xm/ToggleB.h>

using namespace qv::native;
using qv::ui::Control;
using Style = UicontrolStyle;

namespace {

[[noreturn]] void refuse(const char* expected) {
    dqErrorMsgIdAndTxt("ZEVRA:post:BadArgument", "This control takes %s.", expected);
}

// Runs a callback list directly, without an X event. The struct starts zeroed, so its event is
// null. Callbacks that read more than the common fields need their own widget's struct, hence the
// template.
template <class CallData = XmAnyCallbackStruct>
void notify(Widget widget, const char* callback, int reason) {
    CallData call = {};
    call.reason = reason;
    XtCallCallbacks(widget, callback, &call);
}

void push(const UicontrolWsd& record) {
    notify(record.main, XmNarmCallback, XmCR_ARM);
    notify(record.main, XmNactivateCallback, XmCR_ACTIVATE);
    notify(record.main, XmNdisarmCallback, XmCR_DISARM);
}

// Without a value the state is inverted. A toggle that already has the value is left alone.
void toggle(const UicontrolWsd& record, const dqArray_tag* value) {
    const Control& control = record.control();
    const bool isSet = XmToggleButtonGetState(record.main);
    // Only an exact Min or Max passes. NaN equals neither, so it is refused too.
    if (value && dqFirstValue(value) != control.min && dqFirstValue(value) != control.max) refuse("its Min or its Max");
    // With Max 1, a posted 1 asks for a set button; if it is set already, both sides are true and
    // nothing runs. Whatever gets past here has no value or wants the other state, so inverting is
    // right for both.
    if (value && (dqFirstValue(value) == control.max) == isSet) return;
    notify<XmToggleButtonCallbackStruct>(record.main, XmNarmCallback, XmCR_ARM);
    XmToggleButtonSetState(record.main, !isSet, True);
}

// Without a value it goes one line step towards Max.
void slide(const UicontrolWsd& record, const dqArray_tag* value) {
    const Control& control = record.control();
    // positionOf turns NaN into 0, which would silently move the slider to Min. Infinite values
    // are just clamped to an end.
    if (value && std::isnan(dqFirstValue(value))) refuse("a number");
    const SliderScale scale(control.min, control.max, control.sliderStep);
    // With Min 0, Max 10 and a line step of 0.1, Value 5 lies at five increments and goes to six,
    // which stands for 6. The last position keeps a step near Max from passing it.
    const int position =
        value ? scale.positionOf(dqFirstValue(value))
              : std::min(scale.positionOf(control.firstValue()) + scale.increment(), scale.lastPosition());
    XmScrollBarSetValues(record.main, position, scale.page(), scale.increment(), scale.page(), True);
}

// The value replaces the whole string. Without one, what the field already holds is confirmed.
void typeAndConfirm(const UicontrolWsd& record, const dqArray_tag* value) {
    if (value) {
        const TextPtr text(Matrix_to_string(value));
        if (!text) refuse("a text");
        ZJR_SetText(record.main, 0, XmTextGetLastPosition(record.main), validUtf8(text.get()));
    }
    notify(record.main, XmNactivateCallback, XmCR_ACTIVATE);
}

// Without a value the current choice is made again.
void choose(const UicontrolWsd& record, const dqArray_tag* value) {
    const Control& control = record.control();
    if (value && !dqIs(value, dqDOUBLE)) refuse("the numbers of its strings");
    // An empty array gives an empty span, which only a list that takes several accepts.
    const std::span<const double> positions =
        value ? std::span(dqReals(value), dqReals(value) ? dqCount(value) : 0) : control.values();
    const bool takesSeveral = record.style == Style::listbox && control.takesSeveral();
    // With three strings, 1, 2 and 3 pass, while 0, 4, 2.5 and NaN fail.
    const auto isPosition = [&](double p) { return p >= 1 && p <= control.string.getCount() && p == std::floor(p); };
    if (!std::ranges::all_of(positions, isPosition) || (!takesSeveral && positions.size() != 1))
        refuse(takesSeveral ? "the numbers of its strings" : "the number of one of its strings");
    // takesSeveral is false for a popup menu, so exactly one position is left here. The callback
    // of that item makes the choice.
    if (record.style == Style::popupmenu)
        return notify(popupItemAt(record, int(positions[0])), XmNactivateCallback, XmCR_ACTIVATE);
    // Selected first, so that the callback finds the new choice in the list.
    selectListItems(record, positions);
    notify(record.main, XmNbrowseSelectionCallback, XmCR_BROWSE_SELECT);
}

void act(const UicontrolWsd& record, const dqArray_tag* value) {
    switch (record.style) {
        case Style::pushbutton:
            return push(record);
        case Style::radiobutton:
        case Style::checkbox:
        case Style::togglebutton:
            return toggle(record, value);
        case Style::slider:
            return slide(record, value);
        case Style::edit:
            return typeAndConfirm(record, value);
        case Style::listbox:
        case Style::popupmenu:
            return choose(record, value);
        default:
            return;
    }
}

// Returns false only when the object has no widgets here. An ignored post still counts as handled.
bool postToControl(GObject_tag* object, const PostedInput& input) {
    const qv::ObjectRef control(object);
    const UicontrolWsd* record = widgetsOf(object);
    if (!record) return false;
    // Disabled and hidden controls ignore input, as they do for a user.
    if (record->control().enable != qv::ui::Enable::on || !record->mapped || !XtIsSensitive(record->main)) return true;
    if (record->style != Style::edit) ui_CommitPendingEdit();  // as when the keyboard leaves an edit field
    // Committing may run code that deletes this control, so its record is looked up again and may
    // now be null.
    record = widgetsOf(control.get());
    if (record && input.key)
        ZJR_SendKeyToWidget(record->main, *input.key);
    else if (record)
        ZJR_RunAsEvent([&] { act(*record, input.value); });
    return true;
}
const qv::PostedInputSlot slot(postToControl);

}  // namespace
