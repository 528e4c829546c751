// The Motif text widget that lies over a text while it is edited. A window makes one when it first needs it, and keeps
// it. See plot_objects/text/text_editing.cpp for the text's side.
#include "figure/input/posted_input.h"
#include "include/figures.h"
#include "include/internal/text_editing.h"
#include "include/texts.h"
#include "object_model/object_ref.h"
#include "object_model/values/owned_values.h"
#include "platform/core/saturate.h"
#include "platform/window/events/queue.h"
#include "platform/window/text/glyphs.h"
#include "platform/window/window.h"

#include "peers/native/widget_arguments.h"

#include <X11/IntrinsicP.h>
#include <X11/Xutil.h>
#include <Xm/Text.h>

#include <deque>
#include <ranges>

using qv::EditedString;
using qv::ObjectRef;
using qv::native::WidgetArguments;

namespace {

constexpr int sideMargin = 2;  // pixels between the box's edge and the string

using BoxText = std::unique_ptr<char, qv::Releaser<XtFree>>;

ZjrXWindow* recordOf(WinRec* window) { return ZJR_x_connected() ? ZJR_RecToXWindow(window) : nullptr; }

// The record of the window whose current edit the text is; null once either has gone, or the edit has ended.
ZjrXWindow* recordEditing(const ObjectRef& text) {
    WinRec* window = text ? gf_window(get_parent_figure(text.get())) : nullptr;
    ZjrXWindow* record = window && wm_GetCurrentEdit(window) == text.get() ? recordOf(window) : nullptr;
    return record && record->editBox ? record : nullptr;
}

struct Lines {
    int count, width;  // pixels
};
Lines linesOf(std::string_view text, DeviceFont* font) {
    constexpr int unitsPerPixel = 64;
    Lines lines = {};
    for (const auto line : std::views::split(text, '\n')) {
        lines.width = std::max(lines.width, measureRun(font, {line.begin(), line.end()}) / unitsPerPixel + 1);
        ++lines.count;
    }
    return lines;
}

// Sizes the box to the typed string, and places it relative to the text's anchor.
void fitBoxToItsString(const ObjectRef& text) {
    const ZjrXWindow* record = recordEditing(text);
    if (!record) return;
    zkrect bounds = {};
    const BoxText typed(XmTextGetString(record->editBox));
    DeviceFont* own = uiGetDeviceFont(record->window, get_text_font(text.get()));
    DeviceFont* font = uiGetFontWithLetters(record->window, own, typed.get());
    if (accentsAbove(font, typed.get()) > 0) font = uiGetFontWithRoom(record->window, font);
    WidgetArguments().addFont(font, record->display).applyTo(record->editBox);
    GetObjectTextBounds(text.get(), typed.get(), &bounds);
    if (!(record = recordEditing(text))) return;
    if (const XftFont* shown = ZJR_XftFontOf(font); shown && font != own) {
        // The bounds are those of the text's own font. The first line stays where it is.
        const Lines lines = linesOf(typed.get(), font);
        bounds.right = std::max(bounds.right, bounds.left + lines.width);
        bounds.top -= shown->ascent - own->height;
        bounds.bottom = std::max(bounds.bottom, bounds.top + lines.count * (shown->ascent + shown->descent));
    }
    const auto size = [](int pixels) { return std::max<int>(1, qv::saturate<Position>(pixels + 2 * sideMargin)); };
    const int height = size(bounds.bottom - bounds.top);
    zkrect figure;
    wm_GetDrawableRect(record->window, &figure);
    const int top = std::max(std::min(bounds.top, figure.bottom - height), 0);  // all of it, also near an edge
    // Not as resources: the drawing area would refuse what reaches beyond it.
    XtConfigureWidget(record->editBox, qv::saturate<Position>(bounds.left - sideMargin), qv::saturate<Position>(top),
                      size(bounds.right - bounds.left), height, 0);
}

// Deferred: measuring can run listeners, and Motif is still in the middle of the change.
void onValueChanged(Widget box, XtPointer window, XtPointer) {
    const auto fit = [](void* data) {
        if (const ZjrXWindow* record = recordOf(static_cast<WinRec*>(data)))
            fitBoxToItsString(ObjectRef(wm_GetCurrentEdit(record->window)));
    };
    SetCallbackFcn(box, fit, nullptr, window);
}

void onCrossing(Widget box, XtPointer, XEvent* event, Boolean*) {
    const int pointer = event->type == EnterNotify ? POINTER_IBEAM : POINTER_ARROW;
    ZJR_ChangeCursor(ZJR_PointerToCursor(ZJR_WidgetToDisplayInfo(box), pointer), XtDisplay(box), XtWindow(box));
}

std::optional<std::string> typedTextIn(const ZjrXWindow* record) {
    if (!record || !record->editBox || !XtIsManaged(record->editBox)) return std::nullopt;
    return BoxText(XmTextGetString(record->editBox)).get();
}

void finishTextEdit(WinRec* window) {
    GObject_tag* text = wm_GetCurrentEdit(window);
    wm_SetCurrentEdit(window, nullptr);  // first: listeners of the String may start the next edit
    const ZjrXWindow* record = recordOf(window);
    const std::optional<std::string> typed = typedTextIn(record);
    if (typed) {
        WidgetArguments{{XmNcursorPositionVisible, False}}.applyTo(record->editBox);
        XtUnmanageChild(record->editBox);
        ZJR_GiveKeyboardTo(record->work);
    }
    if (text) UpdateObjectText(text, typed ? typed->c_str() : nullptr);
}

// The characters that the figure's input context has composed of the keys that are repeated in a box. The box's own
// context does not know them.
std::deque<std::string>& composedBefore() {
    static auto& characters = *new std::deque<std::string>;
    return characters;
}
bool isComposed(const XEvent& key) { return key.type == KeyPress && key.xkey.keycode == 0; }

void onKey(Widget box, XtPointer data, XEvent* event, Boolean* goOn) {
    if (isComposed(*event) && !composedBefore().empty()) {
        const XmTextPosition caret = XmTextGetInsertionPosition(box);
        std::string& text = composedBefore().front();
        XmTextInsert(box, caret, text.data());
        XmTextSetInsertionPosition(box, caret + std::ssize(decodeUtf8(text)));
        composedBefore().pop_front();
        *goOn = False;
        return;
    }
    if (XLookupKeysym(&event->xkey, 0) != XK_Escape) return;
    *goOn = False;
    if (const ZjrXWindow* record = recordOf(static_cast<WinRec*>(data)))
        ws_RunHandler([record] { finishTextEdit(record->window); });
}

Widget makeBox(ZjrXWindow* record) {
    const WidgetArguments resources = {{XmNborderWidth, 0},
                                       {XmNhighlightThickness, 0},
                                       {XmNshadowThickness, 0},
                                       {XmNmarginWidth, sideMargin},
                                       {XmNmarginHeight, 0},
                                       {XmNresizeWidth, True},
                                       {XmNresizeHeight, True},
                                       {XmNeditMode, XmMULTI_LINE_EDIT},
                                       {XmNscrollHorizontal, False},
                                       {XmNscrollVertical, False},
                                       {XmNcolumns, 1},
                                       {XmNmappedWhenManaged, True},
                                       {XmNcursorPositionVisible, False},
                                       {XmNinitialResourcesPersistent, False}};
    const Widget box = resources.create(XmCreateText, record->work, "editable_text");
    XtAddCallback(box, XmNvalueChangedCallback, onValueChanged, record->window);
    XtAddEventHandler(box, EnterWindowMask | LeaveWindowMask, False, onCrossing, nullptr);
    XtInsertEventHandler(box, KeyPressMask, False, onKey, record->window, XtListHead);
    ZJR_UseCommonEditing(box);
    XtAddEventHandler(box, PointerMotionMask, False, HandleMotion, record);
    return box;
}

// Repeats a button or a key in the box. A click puts the insertion point where the user clicked.
void replayInto(Widget box, const std::optional<XEvent>& original) {
    if (!original || original->xany.display != XtDisplay(box)) return;
    XEvent event = *original;
    Position left = 0, top = 0;
    XtTranslateCoords(box, 0, 0, &left, &top);
    event.xbutton.window = XtWindow(box);
    event.xbutton.x = event.xbutton.x_root - left;
    event.xbutton.y = event.xbutton.y_root - top;
    XPutBackEvent(XtDisplay(box), &event);
}

std::optional<XEvent> buttonEventOf(const UI_EventRecord* event) {
    const XEvent* native = event ? event->nativeEvent() : nullptr;
    if (!native || (native->type != ButtonPress && native->type != ButtonRelease)) return std::nullopt;
    return *native;
}

// For post(text, 'key', k), and post(text, 'action'[, string]), which ends the edit.
bool postToEditBox(GObject_tag* object, const PostedInput& input) {
    const ZjrXWindow* record = recordEditing(ObjectRef(object));
    if (!record) return false;
    if (input.key) {
        ZJR_RunAsEvent([&] { ZJR_SendKeyToWidget(record->editBox, *input.key); });
        return true;
    }
    if (input.value) {
        const TextPtr typed(Matrix_to_string(input.value));
        if (!typed) dqErrorMsgIdAndTxt("ZEVRA:post:BadArgument", "An edited text takes a text.");
        XmTextSetString(record->editBox, validUtf8(typed.get()).data());
    }
    finishTextEdit(record->window);
    return true;
}
const qv::PostedInputSlot slot(postToEditBox);

// The widget has no alignment of its own, so its lines stay left-aligned. The text's alignment places the box.
void createTextEditBox(GObject_tag* text, EditedString string) {
    const ObjectRef ref(text);
    TextEditInfo info;
    GetObjectTextInfo(text, &info);
    const TextPtr lines(info.string);
    ZjrXWindow* record = recordOf(info.window);
    if (!record) return;

    wm_SetCurrentEdit(info.window, text);
    if (!record->editBox) record->editBox = makeBox(record);
    WidgetArguments look;
    if (info.background) look.add(XmNbackground, *info.background);
    look.add(XmNforeground, *info.foreground).addFont(info.font, record->display).applyTo(record->editBox);
    if (string == EditedString::reload) {
        ZJR_SetText(record->editBox, 0, XmTextGetLastPosition(record->editBox), validUtf8(lines.get()));
        XmTextSetInsertionPosition(record->editBox, XmTextGetLastPosition(record->editBox));
    }
    fitBoxToItsString(ref);
}

void startTextEdit(GObject_tag* text, const UI_EventRecord* pressEvent, const UI_EventRecord* releaseEvent) {
    if (!recordOf(gf_window(get_parent_figure(text)))) return;
    const ObjectRef ref(text);
    // Copied now: the next click replaces the figure's records.
    const std::optional<XEvent> press = buttonEventOf(pressEvent), release = buttonEventOf(releaseEvent);
    createTextEditBox(text, EditedString::reload);
    if (const ZjrXWindow* record = recordEditing(ref)) XtManageChild(record->editBox);
    ws_ProcessPendingEvents(0);
    const ZjrXWindow* record = recordEditing(ref);
    if (!record) return;

    const Widget box = record->editBox;
    XRaiseWindow(XtDisplay(box), XtWindow(box));
    WidgetArguments{{XmNcursorPositionVisible, True}}.applyTo(box);
    ZJR_GiveKeyboardTo(box);
    if (press && !release) ClearButtondownOwner();
    std::vector<XEvent> keys;
    composedBefore().clear();
    for (const UI_EventRecord& key : KeysForText::take()) {
        if (!key.nativeEvent()) {  // a posted one
            if (key.getType() == UIEV_KEY_DOWN) ZJR_RunAsEvent([&] { ZJR_SendKeyToWidget(box, key); });
            continue;
        }
        if (utIsMultiByteLead(key.details().keyChar)) continue;  // another event of the same key follows
        keys.push_back(*key.nativeEvent());
        if (isComposed(keys.back())) composedBefore().push_back(key.typedText());
    }
    for (const XEvent& key : keys | std::views::reverse) replayInto(box, key);  // what is put back last comes first
    replayInto(box, release);
    replayInto(box, press);
}

class NativeEditor final : public qv::TextEditor {
public:
    NativeEditor() { qv::nativeTextEditor = this; }
    GObject_tag* editedText(GObject_tag* figure) override { return wm_GetCurrentEdit(gf_window(figure)); }
    void start(GObject_tag* text, const UI_EventRecord* press, const UI_EventRecord* release) override {
        startTextEdit(text, press, release);
    }
    void update(GObject_tag* text, EditedString string) override { createTextEditBox(text, string); }
    void stop(GObject_tag* figure) override { finishTextEdit(gf_window(figure)); }
    std::optional<std::string> typedText(GObject_tag* figure) override {
        return typedTextIn(ZJR_RecToXWindow(gf_window(figure)));  // also after the loss of the display
    }
};
NativeEditor editor;

}  // namespace
