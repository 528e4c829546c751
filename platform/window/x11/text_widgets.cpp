// Text widgets: what their keys and mouse buttons do besides the toolkit's own, and texts and selections that the
// program gives them.
#include <X11/Xatom.h>
#include <X11/Xutil.h>
#include <Xm/TextFP.h>
#include <Xm/TextOutP.h>
#include <Xm/TextP.h>
#include <Xm/TextStrSoP.h>
#include <Xm/Transfer.h>

#include <optional>
#include <utility>

#include "platform/window/x11/selection_request.h"
#include "platform/window/x11/toolkit.h"

namespace {

bool hasSelection(Widget text) {
    XmTextPosition from = 0, to = 0;
    return XmTextGetSelectionPosition(text, &from, &to) && from < to;
}

// To the middle button, as the user's own selections are. Those of ZJR_SelectText are not.
bool offersSelection(Widget text) { return XGetSelectionOwner(XtDisplay(text), XA_PRIMARY) == XtWindow(text); }
void offerSelection(Widget text, Time time) {
    XmTextPosition from = 0, to = 0;
    if (XmTextGetSelectionPosition(text, &from, &to) && from < to && !offersSelection(text))
        XmTextSetSelection(text, from, to, time);
}

// As Control+Home and Control+Shift+End do. After the toolkit's select-all, Shift would go on with an older selection.
// In an XmText, it would do so after XmTextSetSelection, too.
void selectAll(Widget text, XEvent* event) {
    const XmTextPosition end = XmTextGetLastPosition(text);
    if (end == 0) return;
    if (XmIsTextField(text)) return XmTextSetSelection(text, 0, end, event->xkey.time);
    String extend = const_cast<String>("extend");
    XtCallActionProc(text, "beginning-of-file", event, nullptr, 0);
    XtCallActionProc(text, "deselect-all", event, nullptr, 0);
    XtCallActionProc(text, "end-of-file", event, &extend, 1);
}

Widget appended = nullptr;  // by ZJR_AppendToText, with something selected, until the user does something there

// The text widgets would insert the character of a key also while Control or Alt is held, and invisible ones for Return
// and for a letter with Control.
void onKey(Widget text, XtPointer, XEvent* event, Boolean* goOn) {
    static constexpr struct {
        KeySym key;
        const char* action;
    } commands[] = {{XK_c, "copy-clipboard"}, {XK_x, "cut-clipboard"}, {XK_v, "paste-clipboard"}};
    constexpr KeySym firstFunctionKey = 0xfe00, lastFunctionKey = 0xffff;
    const KeySym key = XLookupKeysym(&event->xkey, 0);
    unsigned& held = event->xkey.state;
    if (key == XK_Return || key == XK_KP_Enter) held &= ~(ShiftMask | Mod1Mask);
    const bool usesSelection = key == XK_BackSpace || key == XK_Delete ||
                               (held & ControlMask && (key == XK_c || key == XK_x || key == XK_Insert));
    if (!IsModifierKey(key) && std::exchange(appended, nullptr) == text && !usesSelection)
        XmTextClearSelection(text, event->xkey.time);
    if (IsCursorKey(key) && held & ShiftMask)
        offerSelection(text, event->xkey.time);
    else if (IsCursorKey(key))  // the toolkit would keep the selection where the caret is at an end already
        XmTextClearSelection(text, event->xkey.time);
    const bool hasCharacter = key > XK_space && !(key >= firstFunctionKey && key <= lastFunctionKey);
    if (!(held & (ControlMask | Mod1Mask)) || !hasCharacter) return;
    if (held & ControlMask && (key == XK_slash || key == XK_backslash)) return;  // they select all or nothing
    *goOn = False;
    if (!(held & ControlMask)) return;
    if (key == XK_a) selectAll(text, event);
    for (const auto& command : commands)
        if (command.key == key) XtCallActionProc(text, command.action, event, nullptr, 0);
}

// The toolkit would paste nothing into a text that ZJR_SelectText has selected, and not offer what the user selects
// there. The other buttons leave the text alone.
void onPress(Widget text, XtPointer, XEvent* event, Boolean*) {
    if (event->xbutton.button > Button2) return;
    appended = nullptr;
    if (!offersSelection(text)) XmTextClearSelection(text, event->xbutton.time);
    // With Shift, the toolkit would select from where the last selection began, not from the caret.
    if (event->xbutton.button == Button1 && event->xbutton.state & ShiftMask && !hasSelection(text))
        XtCallActionProc(text, "deselect-all", event, nullptr, 0);
}

// Under the middle button, or else at the caret, where it replaces what is selected.
void insertPasted(Widget text, const std::optional<XPoint>& pressed, const char* pasted) {
    const XmTextPosition place =
        pressed ? XmTextXYToPos(text, pressed->x, pressed->y) : XmTextGetInsertionPosition(text);
    XmTextPosition from = 0, to = 0;
    if (pressed || !XmTextGetSelectionPosition(text, &from, &to) || place < from || place > to) from = to = place;
    const XmTextPosition after = XmTextGetLastPosition(text) - to;
    XmTextReplace(text, from, to, const_cast<char*>(pasted));
    XmTextSetInsertionPosition(text, XmTextGetLastPosition(text) - after);
}

// XmGetFocusWidget would name the text also while the figure has the keyboard.
bool hasKeyboard(Widget text) {
    return XmIsTextField(text) ? reinterpret_cast<XmTextFieldWidget>(text)->text.has_focus
                               : reinterpret_cast<XmTextWidget>(text)->text.output->data->hasfocus;
}

// The toolkit pastes only what is selected in this program. From another one, a text may come when the widget is gone,
// and the toolkit would use its freed memory.
void onPaste(Widget text, XtPointer, XtPointer data) {
    const auto& paste = *static_cast<XmDestinationCallbackStruct*>(data);
    Display* display = XtDisplay(text);
    const Window owner = XGetSelectionOwner(display, paste.selection);
    if (!owner || XtWindowToWidget(display, owner)) return;
    if (paste.operation == XmLINK || paste.selection == XA_SECONDARY) return;
    XmTransferDone(paste.transfer_id, XmTRANSFER_DONE_FAIL);  // the toolkit leaves it to us
    std::optional<XPoint> pressed;
    if (const auto* place = static_cast<XPoint*>(paste.location_data)) pressed = *place;
    XtFree(static_cast<char*>(paste.location_data));
    const auto present = [display, window = XtWindow(text)] { return XtWindowToWidget(display, window); };
    requestSelection(ZJR_WidgetToDisplayInfo(text), paste.selection, [present, pressed](const char* pasted) {
        // Taking the keyboard from another field confirms what was typed there, and a listener may delete this text.
        if (const Widget text = present(); text && !hasKeyboard(text)) XmProcessTraversal(text, XmTRAVERSE_CURRENT);
        if (const Widget text = present(); text && XmTextGetEditable(text)) insertPasted(text, pressed, pasted);
    });
}

bool isTextGiven = false;

// A field of one line would keep further ones, where nobody sees them. Nor does anybody see the characters that the
// toolkit has for some function keys.
void onInsertion(Widget text, XtPointer, XtPointer data) {
    const auto& change = *static_cast<XmTextVerifyCallbackStruct*>(data);
    XmTextBlock inserted = change.text;
    if (isTextGiven || !inserted->ptr) return;
    int lines = XmSINGLE_LINE_EDIT;
    if (XmIsText(text)) XtVaGetValues(text, XmNeditMode, &lines, nullptr);
    char* to = inserted->ptr;
    for (int i = 0; i < inserted->length; ++i) {
        const char character = inserted->ptr[i];
        const bool endsLine = character == '\r' || character == '\n', isTyped = change.event;
        if (character == '\r' && i + 1 < inserted->length && inserted->ptr[i + 1] == '\n') continue;
        if (isTyped && !endsLine && character != '\t' && character >= 0 && character < ' ') continue;
        *to++ = !endsLine ? character : lines == XmSINGLE_LINE_EDIT ? ' ' : '\n';
    }
    inserted->length = static_cast<int>(to - inserted->ptr);
}

}  // namespace

void ZJR_UseCommonEditing(Widget text) {
    XtAddEventHandler(text, KeyPressMask, False, onKey, nullptr);
    XtAddEventHandler(text, ButtonPressMask, False, onPress, nullptr);
    XtAddCallback(text, XmNmodifyVerifyCallback, onInsertion, nullptr);
    XtAddCallback(text, XmNdestinationCallback, onPaste, nullptr);
}

void ZJR_SetText(Widget widget, XmTextPosition from, XmTextPosition to, const std::string& text) {
    const bool before = std::exchange(isTextGiven, true);
    XmTextReplace(widget, from, to, const_cast<char*>(text.c_str()));
    isTextGiven = before;
}

// The toolkit's own function also takes the place of the text that waits for the middle button, which only a selection
// by the user may do. So the widget just believes that it has done that.
void ZJR_SelectText(Widget text) {
    appended = nullptr;
    const XmTextPosition end = XmTextGetLastPosition(text);
    XmTextClearSelection(text, CurrentTime);
    XmTextSetInsertionPosition(text, end);
    if (end == 0) return;
    if (XmIsTextField(text)) {
        XmTextFieldPart& field = reinterpret_cast<XmTextFieldWidget>(text)->text;
        field.has_primary = True;
        field.take_primary = False;
        field.prim_pos_left = 0;
        field.prim_pos_right = end;
    } else {
        XmSourceDataRec& source = *reinterpret_cast<XmTextWidget>(text)->text.source->data;
        source.hasselection = True;
        source.take_selection = False;
        source.left = 0;
        source.right = end;
    }
    XmTextSetHighlight(text, 0, end, XmHIGHLIGHT_SELECTED);
}

void ZJR_AppendToText(Widget text) {
    XmTextSetInsertionPosition(text, XmTextGetLastPosition(text));
    appended = hasSelection(text) ? text : nullptr;
}
