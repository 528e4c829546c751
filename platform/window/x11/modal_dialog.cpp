/*
 * Builds a Motif dialog around a message box template and runs it as a nested event loop. The
 * constructor makes the widgets without showing them, the caller fills contents(), and run() shows
 * the dialog the first time and processes events until answer_ has a value. The button and close
 * callbacks set that value but hide nothing, so the dialog stays up between runs. When the display
 * is lost shell_ becomes empty, and run(), takeKeyboard() and the destructor test it before they
 * touch a widget.
 */
#include "platform/window/x11/modal_dialog.h"

#include <Xm/DialogS.h>
#include <Xm/Form.h>
#include <Xm/List.h>
#include <Xm/MessageB.h>
#include <Xm/Protocols.h>
#include <Xm/TextF.h>

#include <algorithm>

#include "platform/core/utilities.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/events/events.h"
#include "platform/window/monitors.h"
#include "platform/window/screens.h"
#include "platform/window/x11/motif_peer.h"

namespace {

// Without a window manager nothing else gives the dialog the focus.
void onStructure(Widget shell, XtPointer, XEvent* event, Boolean*) {
    if (event->type == MapNotify) focusShell(shell);
}

// Gives the widget and all below it the system's colour for controls; fields and lists are white.
void giveControlColors(Widget widget) {
    double red = 1, green = 1, blue = 1;
    if (!XmIsTextField(widget) && !XmIsList(widget)) ws_GetSystemControlColor(&red, &green, &blue);
    const Pixel background = PixelFormat(widget).pixelOf(packedColor(red, green, blue));
    if (XmIsList(widget))  // its own colours would hide the selection
        return XtVaSetValues(widget, XmNbackground, background, nullptr);
    XmChangeColor(widget, background);
    if (!XtIsComposite(widget)) return;
    // The menu is not among the option menu's children, so the loop below would miss it.
    Widget choices = nullptr;  // of an option menu
    XtVaGetValues(widget, XmNsubMenuId, &choices, nullptr);
    if (choices) giveControlColors(choices);
    WidgetList children = nullptr;
    Cardinal count = 0;
    XtVaGetValues(widget, XmNchildren, &children, XmNnumChildren, &count, nullptr);
    std::for_each(children, children + count, giveControlColors);
}

Atom deleteRequest(Widget shell) { return XInternAtom(XtDisplay(shell), "WM_DELETE_WINDOW", False); }

}  // namespace

void setWidgetLabel(Widget widget, const char* resource, std::string_view text) {
    const XmString string = ZJR_CreateString(text);
    XtVaSetValues(widget, resource, string, nullptr);
    XmStringFree(string);
}

Widget makeField(Widget parent, const char* name) {
    const Widget field = XtVaCreateManagedWidget(name, xmTextFieldWidgetClass, parent, nullptr);
    ZJR_UseCommonEditing(field);
    const auto onFocus = [](Widget field, XtPointer, XtPointer) {
        const XEvent* event = XtLastEventProcessed(XtDisplay(field));
        if (event && event->type == KeyPress) ZJR_SelectText(field);  // Tab, not a click or a return to the dialog
    };
    XtAddCallback(field, XmNfocusCallback, onFocus, nullptr);
    return field;
}

std::string textOfField(Widget field) {
    char* text = XmTextFieldGetString(field);
    std::string result = text;
    XtFree(text);
    return result;
}

void fillList(Widget list, const std::vector<std::string>& names) {
    std::vector<XmString> items;
    for (const std::string& name : names) items.push_back(ZJR_CreateString(name));
    XmListDeleteAllItems(list);
    // Position 0 appends at the end. The list copies the items, so they can be freed below.
    XmListAddItemsUnselected(list, items.data(), static_cast<int>(items.size()), 0);
    for (const XmString item : items) XmStringFree(item);
}

std::vector<int> selectedRows(Widget list) {
    unsigned* positions = nullptr;
    int count = 0;
    XtVaGetValues(list, XmNselectedPositions, &positions, XmNselectedPositionCount, &count, nullptr);
    std::vector<int> rows;
    // Motif counts positions from 1: selected positions 1 and 3 become rows 0 and 2. The array
    // belongs to the list and is not freed here.
    for (int i = 0; i < count; ++i) rows.push_back(static_cast<int>(positions[i]) - 1);
    return rows;
}

// Rounds down: a length of 10 at 120 pixels an inch is 12.5 and gives 12.
int onThisScreen(int length) { return static_cast<int>(length * ws_DefaultScreenPixelsPerInch() / 96); }

void fillForm(Widget child) {
    for (const char* side : {XmNleftAttachment, XmNrightAttachment, XmNtopAttachment, XmNbottomAttachment})
        XtVaSetValues(child, side, XmATTACH_FORM, nullptr);
}

ModalDialog::ModalDialog(const char* title, const char* acceptLabel, const ModalDialog* opener)
    : holdsOthersOff_([this] { takeKeyboard(); }) {
    const Widget parent = ZJR_GetRootDisplayInfo()->appShell();
    refuseLostDisplay();
    // The display may be lost at any moment. The widgets stay, but shell_ then gives none.
    const Widget shell =
        XtVaCreatePopupShell("dialog", xmDialogShellWidgetClass, parent, XmNdeleteResponse, XmDO_NOTHING,
                             XmNtransientFor, opener ? XtParent(opener->box_) : nullptr, nullptr);
    shell_.reset(shell);
    ZJR_SetDefaultFonts(shell);
    const XmString accept = ZJR_CreateString(acceptLabel), cancel = ZJR_CreateString("Cancel");
    // Created unmanaged, since managing the box is what pops the dialog up. A button does not
    // unmanage it, so that run() can be repeated, and its position is left to show().
    box_ = XtVaCreateWidget("box", xmMessageBoxWidgetClass, shell, XmNdialogType, XmDIALOG_TEMPLATE, XmNokLabelString,
                            accept, XmNcancelLabelString, cancel, XmNautoUnmanage, False, XmNdialogStyle,
                            XmDIALOG_FULL_APPLICATION_MODAL, XmNdefaultPosition, False, XmNresizePolicy, XmRESIZE_GROW,
                            nullptr);
    XmStringFree(accept);
    XmStringFree(cancel);
    setWidgetLabel(box_, XmNdialogTitle, title ? title : "");
    contents_ = XtVaCreateManagedWidget("contents", xmFormWidgetClass, box_, XmNresizePolicy, XmRESIZE_GROW, nullptr);

    XtAddCallback(box_, XmNokCallback, onButton, this);
    XtAddCallback(box_, XmNcancelCallback, onButton, this);
    // The shell itself does nothing on a close request; this callback turns it into a cancel.
    XmAddWMProtocolCallback(shell, deleteRequest(shell), onClose, this);
    XtAddEventHandler(shell, StructureNotifyMask, False, onStructure, nullptr);
    XtAddEventHandler(shell, FocusChangeMask, False, onFocus, this);
}

// Inside another widget's callback the toolkit frees the widgets only later, so they are taken off the screen first.
ModalDialog::~ModalDialog() {
    if (!shell_) return;
    // The toolkit may free the widgets after this object is gone, and a focus event in between
    // would hand onFocus() a dangling pointer.
    XtRemoveEventHandler(XtParent(box_), FocusChangeMask, False, onFocus, this);
    XtUnmanageChild(box_);
    shell_.reset();
    ZJR_FlushAllDisplays();
}

void ModalDialog::takeKeyboard() {
    if (!shell_ || !XtIsManaged(box_)) return;
    raiseShell(XtParent(box_));
    focusShell(XtParent(box_));
}

// The dialog may have opened another one.
void ModalDialog::onFocus(Widget, XtPointer data, XEvent* event, Boolean*) {
    if (event->type == FocusIn && !static_cast<ModalDialog*>(data)->holdsOthersOff_.isInFront()) raiseModalWindow();
}

void ModalDialog::onButton(Widget, XtPointer data, XtPointer details) {
    auto& dialog = *static_cast<ModalDialog*>(data);
    const auto& pressed = *static_cast<XmAnyCallbackStruct*>(details);
    dialog.answer_ = pressed.reason == XmCR_OK;
    // accept() does not pass through here, so acceptedByKey_ stays false after it.
    dialog.acceptedByKey_ = pressed.event && pressed.event->type == KeyPress;
}
void ModalDialog::onClose(Widget, XtPointer dialog, XtPointer) { static_cast<ModalDialog*>(dialog)->answer_ = false; }

void ModalDialog::show() {
    giveControlColors(box_);
    // Realizing settles the layout, so the size read next takes in the caller's contents.
    XtRealizeWidget(box_);
    Dimension width = 0, height = 0;
    XtVaGetValues(box_, XmNwidth, &width, XmNheight, &height, nullptr);
    const zkrect area = place_ ? *ws_GetScreenRect() : monitorInFront();
    // Not below 0, so that the clamp gets valid bounds and a dialog larger than the area starts at
    // its top left corner. For 400 by 300 on an area of 1920 by 1080 at the origin, the room is
    // 1520 by 780, which gives x 760 and, a third of the way down, y 260.
    const int roomAcross = std::max(0, area.right - area.left - width),
              roomDown = std::max(0, area.bottom - area.top - height);
    const auto [x, y] = place_.value_or(std::pair(area.left + roomAcross / 2, area.top + roomDown / 3));
    XtVaSetValues(box_, XmNx, std::clamp(x, area.left, area.left + roomAcross), XmNy,
                  std::clamp(y, area.top, area.top + roomDown), nullptr);
    XtVaSetValues(XtParent(box_), XmNminWidth, width, XmNminHeight, height, nullptr);
    // Written before the window is mapped, as managers read the property at that moment; later
    // changes take a request to the manager.
    appearAbove(XtParent(box_), true);
    XtManageChild(box_);
    if (firstFocus_) XmProcessTraversal(firstFocus_, XmTRAVERSE_CURRENT);
    // The focus callback of makeField() selects only after a key press, so the first field is
    // selected here.
    if (firstFocus_ && XmIsTextField(firstFocus_)) ZJR_SelectText(firstFocus_);
}

bool ModalDialog::run() {
    // An answer left from an earlier run would end the loop at once.
    answer_.reset();
    acceptedByKey_ = false;
    // On a repeated run the dialog is still up and only needs the focus.
    if (shell_) XtIsManaged(box_) ? focusShell(XtParent(box_)) : show();
    while (shell_ && !answer_.has_value() && !utIsInterruptPending()) ws_ProcessOneEventBlocking();
    // An interrupt without an answer counts as false, and so does a display lost after the user
    // accepted.
    return shell_ && answer_.value_or(false);
}
