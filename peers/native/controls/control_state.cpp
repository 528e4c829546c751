// Whether the widget of a control shows and takes input, and which tooltip and pointer it has.
#include "figure/figure_data.h"

#include "peers/native/controls/control_record.h"

using namespace qv::native;
using qv::ui::Enable;

namespace {

constexpr long inputEvents = KeyPressMask | KeyReleaseMask | ButtonPressMask | ButtonReleaseMask | EnterWindowMask |
                             LeaveWindowMask | PointerMotionMask | ButtonMotionMask | FocusChangeMask;

// The server passes input that a window has not selected to its parent, which is the figure's drawing area.
void selectInput(Widget widget, bool wanted) {
    if (!widget || !XtIsRealized(widget)) return;
    XSetWindowAttributes attributes = {};
    attributes.event_mask = wanted ? XtBuildEventMask(widget) | inputEvents : XtBuildEventMask(widget) & ~inputEvents;
    XChangeWindowAttributes(XtDisplay(widget), XtWindow(widget), CWEventMask | CWDontPropagate, &attributes);
}

// Makes a change after which the widget cannot have the keyboard focus. The figure gets the focus: Motif would pass it
// to another control, which the space key might then activate.
template <class Change>
void withoutKeyboard(const UicontrolWsd& record, Change change) {
    ZJR_RunAsEvent([&] {  // an edit or a drag that ends here stores its value, and a listener may delete the control
        ZJR_TakeKeyboardFrom(record.outermost());
        change();
        ZJR_ReleaseScrollBars(record.outermost());
        ZJR_KeepKeyboardInFigure(record.window());
    });
}

// After it, the widget can have the keyboard focus, but it must not take it from the figure.
template <class Change>
void withKeyboard(const UicontrolWsd& record, Change change) {
    change();
    ZJR_KeepKeyboardInFigure(record.window());
}

void showEnable(const UicontrolWsd& record, Enable enable) {
    XtSetSensitive(record.main, enable != Enable::off);  // first: Motif gives the keyboard to any other that changes
    if (takesKeyboard(record.style))
        WidgetArguments{{XmNtraversalOn, enable != Enable::inactive}}.applyTo(record.outermost());
    selectInput(record.main, enable == Enable::on);
    if (!record.outer) return;
    for (const char* part : {XmNclipWindow, XmNhorizontalScrollBar, XmNverticalScrollBar})
        selectInput(resourceOf<Widget>(record.outer, part), enable == Enable::on);
    selectInput(record.outer, enable == Enable::on);
}

void showMapped(const UicontrolWsd& record) {
    for (const Widget widget : {record.main, record.outer})
        if (widget) XtSetMappedWhenManaged(widget, record.mapped);
}

}  // namespace

void qv::native::showPointerOn(const UicontrolWsd& record, int pointer) {
    const ZjrXWindow* window = record.window();
    if (!window) return;
    const bool takesText = record.style == UicontrolStyle::edit && record.control().enable == Enable::on;
    if (takesText && pointer != POINTER_WATCH) pointer = POINTER_IBEAM;
    const Cursor cursor =
        pointer == POINTER_CUSTOM ? window->customCursor : ZJR_PointerToCursor(window->display, pointer);
    for (const Widget widget : {record.main, record.outer})
        if (widget) ZJR_ChangeCursor(cursor, XtDisplay(widget), XtWindow(widget));
}

void ui_SetControlEnable(GObject_tag* object, int code) {
    const auto enable = static_cast<Enable>(code);
    const qv::ObjectRef control(object);
    if (UicontrolWsd* edited = enable != Enable::on ? widgetsOf(object) : nullptr) commitEditOf(*edited);
    const UicontrolWsd* record = widgetsOf(control.get());
    if (!record) return;
    if (!record->window() || record->window()->deactivated) return TurnWindowActive(record->main, false);

    if (record->style == UicontrolStyle::edit) showPointerOn(*record, figureDataOf(record->figure.record()).pointer);
    if (enable == Enable::off) ZJR_tooltipCancel();
    if (enable == Enable::on)
        withKeyboard(*record, [&] { showEnable(*record, enable); });
    else
        withoutKeyboard(*record, [&] { showEnable(*record, enable); });
}

void ui_SetControlVisible(GObject_tag* object, bool visible) {
    UicontrolWsd* record = widgetsOf(object);
    if (!record || std::exchange(record->mapped, visible) == visible) return;
    if (visible) return withKeyboard(*record, [&] { showMapped(*record); });
    ZJR_tooltipCancel();
    withoutKeyboard(*record, [&] { showMapped(*record); });
}

void ui_SetControlTooltip(GObject_tag* object, const char* text) {
    if (const UicontrolWsd* record = widgetsOf(object)) ZJR_SetTooltip(record->main, text);
}
