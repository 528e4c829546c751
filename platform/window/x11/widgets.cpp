// Helpers for creating widgets: colours, keys, data and callbacks of widgets, tooltips, images, messages.
#include <X11/IntrinsicP.h>
#include <X11/Shell.h>
#include <X11/StringDefs.h>
#include <X11/Xutil.h>
#include <Xm/Label.h>
#include <Xm/LabelG.h>
#include <Xm/ManagerP.h>
#include <Xm/MessageB.h>
#include <Xm/PrimitiveP.h>
#include <Xm/RowColumn.h>
#include <Xm/XmP.h>

#include <unordered_map>
#include <utility>

#include "platform/window/display_link.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/events/queue.h"
#include "platform/window/window_state.h"
#include "platform/window/x11/motif_peer.h"

// The actions with which Motif's widgets start and end their tooltips. They are exported, but in no installed header.
extern "C" void _XmToolTipEnter(Widget, XEvent*, String*, Cardinal*);
// Needed here because a manager has no tooltip handling of its own: HandleEnter and HandleLeave
// call this pair with the gadget that holds the text.
extern "C" void _XmToolTipLeave(Widget, XEvent*, String*, Cardinal*);

namespace {

int calculatorDepth = 0;
// What XmSetColorCalculation returned at the first reset. It has a meaning only while
// calculatorDepth is above 0.
XmColorProc ownCalculator = nullptr;

// Moves each channel the given share of the way to the target: 0.5 towards 1 with share 0.6 gives
// 0.5 + 0.5 * 0.6 = 0.8. The pixel is packed last, from the finished channels.
Color_tag shade(const Color_tag& color, double towards, double share) {
    const auto mix = [&](double value) { return value + (towards - value) * share; };
    Color_tag result{mix(color.red), mix(color.green), mix(color.blue), 0, 0, 0};
    result.pixel = packedColor(result);
    return result;
}

std::unordered_map<Widget, void*>& userData() {
    // Allocated once and never freed, so a destroy callback that runs late, during exit, still
    // finds a valid map.
    static auto& data = *new std::unordered_map<Widget, void*>;
    return data;
}

// Without this, a later widget at the same address would inherit the pointer. What it points to is
// not freed.
void forgetUserData(Widget widget, XtPointer, XtPointer) { userData().erase(widget); }
void dropCalls(Widget widget, XtPointer, XtPointer) { forgetCallsOf(widget); }

struct GenericWidgetData {
    GObject_tag* owner;
};

// Finds the window's record from the shell above the widget, then its proxy, and calls the given
// step on it. Without a record or a proxy the key does nothing.
void navigate(Widget widget, void (zjr::ZJR_WindowProxy::*step)(WinRec*, Widget)) {
    const ZjrXWindow* record = recordAround(widget);
    if (!record) return;
    if (auto* proxy = widgetProxy(record->window)) ws_RunHandler([&] { (proxy->*step)(record->window, widget); });
}

void navigateNext(Widget widget, XEvent*, String*, Cardinal*) { navigate(widget, &zjr::ZJR_WindowProxy::navigateNext); }
void navigatePrev(Widget widget, XEvent*, String*, Cardinal*) { navigate(widget, &zjr::ZJR_WindowProxy::navigatePrev); }

// A manager widget cannot have a tooltip, so a gadget inside it holds the text: the button of an option menu, or else
// one that is never shown.
Widget tooltipHolder(Widget widget) {
    // Primitive widgets hold their text themselves.
    if (!XmIsManager(widget)) return widget;
    if (const Widget button = XmIsRowColumn(widget) ? XmOptionButtonGadget(widget) : nullptr) return button;
    // Looking it up first keeps one holder for each manager, so that setting, starting and ending
    // a tooltip all reach the same gadget. It is created unmanaged.
    const Widget holder = XtNameToWidget(widget, "tooltip");
    return holder ? holder : XtCreateWidget("tooltip", xmLabelGadgetClass, widget, nullptr, 0);
}

// The class is compared exactly: a plain label needs the handlers below, while classes derived
// from it, such as push buttons, count as starting their own.
bool startsItsOwnTooltip(Widget widget) { return !XmIsManager(widget) && XtClass(widget) != xmLabelWidgetClass; }

void setTooltipText(Widget widget, const char* text) {
    constexpr size_t longest = 1000;  // bytes; the size of a widget has to fit 16 bits
    if (!widget || !displayOpened()) return;
    // A null or empty text removes the tooltip. The cut at 1000 bytes may fall within a letter,
    // which ZJR_CreateString accepts.
    XmString string = text && *text ? ZJR_CreateString(std::string_view(text).substr(0, longest)) : nullptr;
    XtVaSetValues(tooltipHolder(widget), XmNtoolTipString, string, nullptr);
    if (string) XmStringFree(string);
}

}  // namespace

// Passing null selects Motif's default calculation. Only the outermost pair switches: after two
// resets the depth is 2, the first put-back just lowers it to 1, and the second restores the saved
// procedure.
void ZJR_ResetMotifColorCalculator() {
    if (calculatorDepth++ == 0) ownCalculator = XmSetColorCalculation(nullptr);
}
void ZJR_PutBackMotifColorCalculator() {
    // The test for a positive depth comes first, so a put-back without a reset changes nothing and
    // the count cannot go below 0.
    if (calculatorDepth > 0 && --calculatorDepth == 0) XmSetColorCalculation(ownCalculator);
}

// Channels run from 0 to 1. A grey of 0.5 gives 0.8 for top, 0.275 for bottom and 0.425 for
// select. Without a background the results are left as they were.
void ZJR_CalcControlColors(const Color_tag* background, Color_tag* top, Color_tag* bottom, Color_tag* select) {
    if (!background) return;
    if (top) *top = shade(*background, 1, 0.6);
    if (bottom) *bottom = shade(*background, 0, 0.45);
    if (select) *select = shade(*background, 0, 0.15);
}

void ZJR_SetTooltip(Widget widget, const char* text) { setTooltipText(widget, text); }
void ZJR_ClearTooltip(Widget widget) {
    setTooltipText(widget, nullptr);
    ZJR_tooltipCancel();  // the toolkit would leave it on the screen after the widget is destroyed
}
void ZJR_tooltipCancel() {
    if (!displayOpened()) return;
    // No widget is given, so the tip is looked for below the shell of every window.
    for (const ZjrXWindow* record : get_x_windows())
        if (const Widget tip = XtNameToWidget(record->shell, "TipShell")) XtPopdown(tip);
}

void ZJR_OverrideNavigationTranslations(Widget widget) {
    // The actions are registered and the table is parsed once, at the first call; all widgets
    // share the result.
    static const XtTranslations translations = [] {
        static XtActionsRec actions[] = {{const_cast<String>("zjrNavigateNext"), navigateNext},
                                         {const_cast<String>("zjrNavigatePrev"), navigatePrev}};
        XtAppAddActions(ZJR_GetAppContext(), actions, 2);
        // With Shift held, many keyboards send ISO_Left_Tab in place of Tab, so both lead
        // backwards.
        return XtParseTranslationTable(
            "~Shift<Key>Tab: zjrNavigateNext()\nShift<Key>Tab: zjrNavigatePrev()\n<Key>ISO_Left_Tab: "
            "zjrNavigatePrev()");
    }();
    // Overriding replaces the widget's own bindings for these keys and keeps its others.
    if (widget) XtOverrideTranslations(widget, translations);
}

void ZJR_SetWidgetUserData(Widget widget, void* data) {
    if (!widget) return;
    // This must come before the assignment, which creates the entry. It keeps repeated calls from
    // adding the callback again.
    if (!userData().contains(widget)) XtAddCallback(widget, XmNdestroyCallback, forgetUserData, nullptr);
    userData()[widget] = data;
}
void* ZJR_GetWidgetUserData(Widget widget) {
    // A lookup with brackets would create an entry, and ZJR_SetWidgetUserData would then not add
    // its destroy callback.
    const auto found = userData().find(widget);
    return found == userData().end() ? nullptr : found->second;
}

void* AllocGenericWidgetData(GObject_tag* owner) { return new GenericWidgetData{owner}; }
GObject_tag* WidgetToData(Widget widget) {
    GenericWidgetData* data = nullptr;
    // The resource must be null or a block from AllocGenericWidgetData, as its type is not
    // checked.
    if (widget) XtVaGetValues(widget, XmNuserData, &data, nullptr);
    return data ? data->owner : nullptr;
}
// The resource is not set: that makes Motif look for a widget to give the keyboard to, which can be the dying one.
void FreeGenericWidgetData(Widget widget) {
    if (!widget) return;
    XtPointer& data = XmIsManager(widget) ? reinterpret_cast<XmManagerWidget>(widget)->manager.user_data
                                          : reinterpret_cast<XmPrimitiveWidget>(widget)->primitive.user_data;
    // The field is cleared as the block is freed, so WidgetToData then returns null and a second
    // call does nothing.
    delete static_cast<GenericWidgetData*>(std::exchange(data, nullptr));
}

// Returns before the function has run. The data pointer is kept as it is, so it must remain valid
// until then.
void SetCallbackFcn(Widget widget, void (*function)(void*), void*, void* data) {
    if (!function) return;
    if (widget) {
        // Removing before adding leaves one callback, however many calls are queued for the
        // widget.
        XtRemoveCallback(widget, XmNdestroyCallback, dropCalls, nullptr);
        XtAddCallback(widget, XmNdestroyCallback, dropCalls, nullptr);
    }
    queueCall([=] { function(data); }, widget);
}

void TurnWindowActive(Widget widget, bool on) {
    if (!widget || !displayOpened()) return;
    XtSetSensitive(widget, on);
    if (!on) ZJR_RunAsEvent([&] { ZJR_ReleaseScrollBars(widget); });  // a drag that ends here stores its value
}

XImage* ZJR_CreateImage(WinRec* window, uint32_t* pixels, int width, int height, Colortable_tag*) {
    zjrDisplayInformation* display = ZJR_WinrecToDisplayInfo(window);
    // Callers have to expect null here; ZJR_DestroyImage accepts it.
    if (!display->getXDisplay() || !pixels || width <= 0 || height <= 0) return nullptr;
    // The rectangle ends with the height and then the width: an image 30 wide and 20 high gives
    // {0, 0, 20, 30}.
    return makeImage(display->getXDisplay(), display->getVisual(), ZJR_GetDisplayDepth(display), pixels, width,
                     {0, 0, height, width});
}
void ZJR_DestroyImage(XImage* image) {
    if (image) XDestroyImage(image);
}
// The display owns this context and everything that draws with it shares it: do not free it, and
// put back any setting that is changed.
GC ZJR_DefaultGC(zjrDisplayInformation* display) {
    return display && display->getXDisplay() ? DefaultGC(display->getXDisplay(), DefaultScreen(display->getXDisplay()))
                                             : nullptr;
}

void ZJR_ShowAboutBox(WinRec* window) { ZJR_ShowMessage(window, "Zevra"); }

void ZJR_ShowMessage(WinRec* window, const char* message) {
    const ZjrXWindow* record = ZJR_RecToXWindow(window);
    if (!record || !displayOpened()) return;
    XmString text = XmStringCreateLocalized(const_cast<char*>(message));
    XmString title = XmStringCreateLocalized(const_cast<char*>("Zevra"));
    Arg arguments[3];
    XtSetArg(arguments[0], XmNmessageString, text);
    // Closing the box from its title bar destroys it too, instead of only hiding it.
    XtSetArg(arguments[1], XmNdeleteResponse, XmDESTROY);
    XtSetArg(arguments[2], XmNdialogTitle, title);
    Widget box = XmCreateInformationDialog(record->popupParent, const_cast<char*>("message"), arguments, 3);
    // The box has its own copies by now.
    XmStringFree(text);
    XmStringFree(title);
    for (const unsigned char button : {XmDIALOG_CANCEL_BUTTON, XmDIALOG_HELP_BUTTON})
        XtUnmanageChild(XmMessageBoxGetChild(box, button));
    // The parent is the dialog shell that was created along with the box; destroying it takes the
    // box with it.
    XtAddCallback(
        box, XmNokCallback, [](Widget closed, XtPointer, XtPointer) { XtDestroyWidget(XtParent(closed)); }, nullptr);
    XtManageChild(box);
}

void HandleEnter(Widget widget, XtPointer, XEvent* event, Boolean*) {
    // Crossings that come from a pointer grab starting or ending, as when a menu opens, do not
    // start a tooltip.
    if (startsItsOwnTooltip(widget) || event->xcrossing.mode != NotifyNormal) return;
    // An unmanaged holder has no place in the layout, so it is given the manager's whole area. The
    // button of an option menu is managed and keeps its own place.
    const Widget holder = tooltipHolder(widget);
    // The tooltip appears below its holder.
    if (!XtIsManaged(holder)) XtConfigureWidget(holder, 0, 0, widget->core.width, widget->core.height, 0);
    _XmToolTipEnter(holder, event, nullptr, nullptr);
}
// The crossing mode is not tested here, so a grab also ends the tooltip.
void HandleLeave(Widget widget, XtPointer, XEvent* event, Boolean*) {
    if (!startsItsOwnTooltip(widget)) _XmToolTipLeave(tooltipHolder(widget), event, nullptr, nullptr);
}
void HandleOptionMenuPopup(Widget, XtPointer data, XtPointer) {
    if (data) static_cast<ZjrXWindow*>(data)->contextMenuUp = true;
}
void HandleOptionMenuPopdown(Widget, XtPointer data, XtPointer) {
    if (data) static_cast<ZjrXWindow*>(data)->contextMenuUp = false;
}

// While the grab lasts, releases and motion go to the work area with positions relative to it,
// even when the pointer is outside the window. Each call with true needs one with false, or other
// windows get no pointer events.
void grabDisplayPointer(WinRec* window, bool on) {
    const ZjrXWindow* record = ZJR_RecToXWindow(window);
    if (!record || !displayOpened()) return;
    if (on)
        XGrabPointer(XtDisplay(record->work), XtWindow(record->work), False, ButtonReleaseMask | PointerMotionMask,
                     GrabModeAsync, GrabModeAsync, None, None, CurrentTime);
    else
        XUngrabPointer(XtDisplay(record->work), CurrentTime);
}
