// Makes and destroys the widgets of a control.
#include "include/internal/figure_services.h"
#include "platform/window/display_link.h"

#include "peers/native/controls/control_record.h"

#include <Xm/Frame.h>
#include <Xm/Label.h>
#include <Xm/List.h>
#include <Xm/PushB.h>
#include <Xm/RowColumn.h>
#include <Xm/ScrollBar.h>
#include <Xm/Text.h>
#include <Xm/ToggleB.h>

using namespace qv::native;
using Style = UicontrolStyle;

namespace {

// Serves every style from one list, because Xt ignores the resources that a widget class does not
// have. completeWidget passes the same list on for the button of a popup menu.
WidgetArguments commonResources(const UicontrolWsd& record) {
    const bool isText = record.style == Style::text;
    const bool navigable = takesKeyboard(record.style);
    // Visibility is expressed by mapping, so a hidden control can be managed and laid out like any
    // other.
    return {{XmNmappedWhenManaged, record.mapped},
            {XmNborderWidth, 0},
            {XmNmarginLeft, 0},
            {XmNmarginRight, 0},
            {XmNmarginTop, isText ? staticTextMargin : 0},
            {XmNmarginBottom, 0},
            {XmNmarginWidth, isText ? staticTextMargin : 0},
            {XmNmarginHeight, 0},
            {XmNshadowThickness, isText ? 0 : shadowThickness},
            {XmNhighlightThickness, navigable ? highlightThickness : 0},
            {XmNrecomputeSize, False},
            {XmNnavigationType, navigable ? XmEXCLUSIVE_TAB_GROUP : XmNONE},
            {XmNinitialResourcesPersistent, False}};
}

struct WidgetKind {
    Widget (*create)(Widget, char*, Arg*, Cardinal);
    const char* name;
    WidgetArguments resources = {};
};

// Push buttons take the default branch. The names are what the X resource database is searched
// for, so settings for uicontrol_checkbox reach toggle buttons too.
WidgetKind kindOf(Style style) {
    switch (style) {
        case Style::slider:
            return {XmCreateScrollBar,
                    "uicontrol_slider",
                    {{XmNtraversalOn, True}, {XmNinitialDelay, 700}, {XmNrepeatDelay, 200}}};
        case Style::radiobutton:
            return {XmCreateToggleButton, "uicontrol_radio", {{XmNindicatorType, XmONE_OF_MANY}}};
        case Style::checkbox:
            return {XmCreateToggleButton, "uicontrol_checkbox", {{XmNindicatorType, XmN_OF_MANY}}};
        case Style::togglebutton:
            return {
                XmCreateToggleButton, "uicontrol_checkbox", {{XmNindicatorOn, False}, {XmNindicatorType, XmN_OF_MANY}}};
        // Whether there are one or several lines is not decided here but in ui_ChangeControlValue.
        // Word wrap has an effect in the multi-line mode.
        case Style::edit:
            return {XmCreateText,
                    "uicontrol_edit",
                    {{XmNresizeHeight, False},
                     {XmNresizeWidth, False},
                     {XmNwordWrap, True},
                     {XmNscrollHorizontal, False},
                     {XmNscrollVertical, False},
                     {XmNcursorPositionVisible, False}}};
        case Style::text:  // a label, because the text widget has no alignment
            return {XmCreateLabel, "uicontrol_text"};
        case Style::frame:
            return {XmCreateFrame, "uicontrol_frame"};
        // Without packing or margin adjustment the menu leaves its button where layOutPopupMenu
        // puts it.
        case Style::popupmenu:
            return {XmCreateOptionMenu,
                    "uicontrol_popup_menu",
                    {{XmNadjustLast, False}, {XmNadjustMargin, False}, {XmNspacing, 0}, {XmNpacking, XmPACK_NONE}}};
        // The constant size policy keeps a long item from widening the list beyond the control.
        case Style::listbox:
            return {XmCreateScrolledList,
                    "uicontrol_list",
                    {{XmNlistSizePolicy, XmCONSTANT},
                     {XmNscrollBarDisplayPolicy, XmAS_NEEDED},
                     {XmNdoubleClickInterval, ZJR_GetDblTime()}}};
        default:
            return {XmCreatePushButton, "uicontrol_pushbutton"};
    }
}

// The property functions add to the list instead of setting resources.
void collectProperties(UicontrolWsd& record, WidgetArguments& arguments) {
    GObject_tag* object = record.owner.record();
    // While this is set, record.main is not a widget yet, so the property functions must not query
    // it. It also makes them put off steps such as selecting list items.
    record.pending = &arguments;
    ui_ChangeControlColor(object);
    ui_ChangeControlValue(object);
    ui_ChangeControlTextAlign(object);
    ui_ChangeControlString(object, &record.control().string);  // with its font and place
    // For a list box this just stores the position in pendingListboxTop, which setListItems
    // applies once there are items.
    ui_SetControlListboxTop(object, record.control().listboxTop);
    // Must be cleared before completeWidget, whose calls to the same functions have to reach the
    // widget.
    record.pending = nullptr;
}

// The steps that need an existing widget. A list gets its items when it is first shown.
void completeWidget(UicontrolWsd& record) {
    // Comes before the strings are set below, since the items are created in the pulldown made
    // here.
    if (record.style == Style::popupmenu) completePopupMenu(record, commonResources(record));
    if (record.style == Style::listbox) {
        // The creation function returned the list itself. Its parent, the scrolled window, is what
        // has to be placed, hidden and destroyed as a whole.
        record.outer = XtParent(record.main);
        XtUnmanageChild(record.outer);
        XtManageChild(record.main);
    }
    // These two styles got no text from labelResources: an edit field is compared with what it
    // shows, and menu items need their pulldown.
    if (record.style == Style::edit || record.style == Style::popupmenu)
        ui_ChangeControlString(record.owner.record(), &record.control().string);
    else  // has its text already
        ui_ChangeControlPosition(record.owner.record());
    if (takesKeyboard(record.style)) ZJR_OverrideNavigationTranslations(record.main);
    if (const char* tooltip = record.control().tooltip.get()) ZJR_SetTooltip(record.main, tooltip);
}

// Also runs when the window is destroyed before the control.
void freeRecord(Widget widget, XtPointer data, XtPointer) {
    // Takes back the ownership that ui_AddControl released to the destroy callback, so the record
    // is deleted on every way out.
    const std::unique_ptr<UicontrolWsd> record(static_cast<UicontrolWsd*>(data));
    forgetEditOf(*record);
    // After ui_RemoveControl the control may already have a new record, as in replaceWidgets. Xt
    // can delay this callback until the current event is handled, and clearing the entry then
    // would detach the new widgets.
    if (!record->removed) uicontrolSetWsd(record->owner.record(), nullptr);
    // ui_RemoveControl passes a null widget when the display is closed, so nothing above this line
    // may use it.
    if (!displayOpened()) return;
    FreeGenericWidgetData(widget);
    if (record->pixmap != None) XFreePixmap(XtDisplay(widget), record->pixmap);
}

}  // namespace

ZjrXWindow* UicontrolWsd::window() const { return ZJR_RecToXWindow(gf_window(figure.record())); }

// The order matters, as ui_AddControl does nothing for a control that still has a record. The old
// record may be gone afterwards, so a caller must return without touching it.
void qv::native::replaceWidgets(GObject_tag* control) {
    ui_RemoveControl(control);
    ui_AddControl(get_parent_figure(control), control);
}

// Tests pending first, because XtIsSensitive needs an existing widget.
bool qv::native::keepsOldImage(const UicontrolWsd& record) {
    return !record.pending && record.style == Style::slider && !XtIsSensitive(record.main);
}

// Differs from uicontrolGetWsd in that a record left over after the display was closed counts as
// absent, which keeps callers from making toolkit calls.
UicontrolWsd* qv::native::widgetsOf(GObject_tag* object) { return displayOpened() ? uicontrolGetWsd(object) : nullptr; }

Widget ui_GetControlWidget(GObject_tag* object) {
    const UicontrolWsd* record = uicontrolGetWsd(object);
    return record ? record->main : nullptr;
}
Widget ui_GetControlOuterWidget(GObject_tag* object) {
    const UicontrolWsd* record = uicontrolGetWsd(object);
    return record ? record->outer : nullptr;
}

// Calling it again for a control that has widgets is harmless, and so is calling it before the
// window is realized: both return early.
void ui_AddControl(GObject_tag* figure, GObject_tag* object) {
    ZjrXWindow* window = displayOpened() ? ZJR_RecToXWindow(gf_window(figure)) : nullptr;
    if (!window || window->beingDestroyed || !window->realized || uicontrolGetWsd(object)) return;

    auto made = std::make_unique<UicontrolWsd>();
    UicontrolWsd& record = *made;
    record.owner = qv::ObjectRef(object);
    record.figure = qv::ObjectRef(figure);
    // Kept as the style the widget is made with, by which the other functions choose their toolkit
    // calls.
    record.style = record.control().style;
    record.mapped = isVisibleUpToFigure(object);
    // Registered before any widget exists, because collectProperties calls functions that look the
    // record up through the control.
    uicontrolSetWsd(object, &record);
    if (uicontrolGetWsd(object) != &record) return;  // its display manager is not a native one

    const WidgetKind kind = kindOf(record.style);
    WidgetArguments arguments = commonResources(record);
    collectProperties(record, arguments);
    arguments.add(kind.resources).add(XmNuserData, AllocGenericWidgetData(object));
    record.main = arguments.create(kind.create, window->work, kind.name);
    // From here on the widget owns the record, and freeRecord deletes it.
    XtAddCallback(record.main, XmNdestroyCallback, freeRecord, made.release());
    completeWidget(record);
    connectActions(record);
    window->nativeChildrenChanged = true;
}

void ui_RemoveControl(GObject_tag* object) {
    UicontrolWsd* record = uicontrolGetWsd(object);
    if (!record) return;
    // Tells freeRecord to leave the control's entry alone, which is cleared here at once so that
    // new widgets can be added.
    record->removed = true;
    uicontrolSetWsd(object, nullptr);
    forgetEditOf(*record);
    releaseShades(*record);
    if (!displayOpened()) return freeRecord(nullptr, record, nullptr);  // no destroy callback will come

    ZjrXWindow* window = record->window();
    // The record is not leaked: destroying the widgets runs freeRecord.
    if (!window || window->beingDestroyed) return;  // the widgets are destroyed with the window
    // Fetched while the option menu still exists. The pulldown was created under the window's work
    // area, so destroying the option menu does not destroy it.
    const Widget pulldown = record->style == Style::popupmenu ? pulldownOf(*record) : nullptr;
    const Widget outermost = record->outermost();
    // Its callbacks hold pointers to the window and the record, and must not run while the
    // destruction is delayed.
    if (pulldown) disconnectPopupMenu(*record);
    if (record->control().tooltip) ZJR_ClearTooltip(record->main);
    ZJR_ReleaseScrollBars(outermost);
    FreeGenericWidgetData(record->main);
    // When the figure is being deleted, the keyboard is taken from the whole work area instead of
    // this control alone.
    ZJR_TakeKeyboardFrom(qbdIsObjectBeingDeleted(record->figure.record()) ? window->work : outermost);
    // Makes the control vanish now, even if Xt delays the destruction. An unrealized widget has no
    // X window to unmap.
    if (XtIsRealized(outermost)) XtUnmapWidget(outermost);
    XtDestroyWidget(outermost);
    if (pulldown) XtDestroyWidget(pulldown);
    window->nativeChildrenChanged = true;
}
