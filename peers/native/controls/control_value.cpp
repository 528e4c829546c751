// Shows Value, Min, Max and SliderStep on the widget of a control.
#include "peers/native/controls/slider_scale.h"

#include "peers/native/controls/control_record.h"

#include <Xm/RowColumn.h>
#include <Xm/ScrollBar.h>

using namespace qv::native;
using qv::ui::Control;
using Style = UicontrolStyle;

namespace {

void showSliderValue(const UicontrolWsd& record) {
    const Control& slider = record.control();
    const SliderScale scale(slider.min, slider.max, slider.sliderStep);
    const int position = scale.positionOf(slider.firstValue());
    if (!record.pending) {
        int shown = 0, size = 0, increment = 0, page = 0;
        XmScrollBarGetValues(record.main, &shown, &size, &increment, &page);
        if (increment == scale.increment() && page == scale.page()) {
            if (shown != position) XmScrollBarSetValues(record.main, position, size, increment, page, False);
            return;
        }
        if (keepsOldImage(record)) return replaceWidgets(record.owner.get());
    }
    // All in one call: the scroll bar checks them against each other.
    record.set({{XmNincrement, scale.increment()},
                {XmNpageIncrement, scale.page()},
                {XmNmaximum, scale.maximum()},
                {XmNminimum, 0},
                {XmNsliderSize, scale.page()},
                {XmNvalue, position}});
}

bool isNearerMax(const Control& toggle) {
    const double middle = toggle.min / 2 + toggle.max / 2;
    return toggle.max > toggle.min ? toggle.firstValue() >= middle : toggle.firstValue() <= middle;
}

void showPopupValue(const UicontrolWsd& record) {
    const Widget item = popupItemAt(record, qv::saturate<int>(record.control().firstValue()));
    if (!item) return;
    // The button would draw the same letters over the old ones, which makes them bolder.
    const Widget button = XmOptionButtonGadget(record.main);
    if (resourceOf<Widget>(record.main, XmNmenuHistory) == item && hasLabel(button, labelOf(item))) return;
    record.set({{XmNmenuHistory, item}});
    layOutPopupMenu(record);  // the toolkit sizes the button for its new label
}

}  // namespace

void ui_ChangeControlValue(GObject_tag* object) {
    UicontrolWsd* record = widgetsOf(object);
    if (!record || std::exchange(record->valueEcho, false)) return;
    const Control& control = record->control();
    switch (record->style) {
        case Style::slider:
            return showSliderValue(*record);
        case Style::radiobutton:
        case Style::checkbox:
        case Style::togglebutton:
            return record->set({{XmNset, isNearerMax(control)}});
        case Style::edit:
            record->set({{XmNeditMode, control.takesSeveral() ? XmMULTI_LINE_EDIT : XmSINGLE_LINE_EDIT}});
            if (!record->pending) ui_ChangeControlPosition(object);  // the other mode gave the widget another size
            return;
        case Style::listbox:
            record->set({{XmNselectionPolicy, control.takesSeveral() ? XmEXTENDED_SELECT : XmBROWSE_SELECT}});
            if (!record->pending) showListValue(*record);
            return;
        case Style::popupmenu:
            if (!record->pending) showPopupValue(*record);
            return;
        default:
            return;
    }
}
