// Keys typed in a figure: the state that it stores, and the order of its events and callbacks.
#include "bridges/dictionary_bridge.h"
#include "figure/figure_events.h"
#include "figure/input/input.h"
#include "figure/input/menu_accelerator.h"
#include "figure/window/java_frame.h"
#include "include/internal/root_services.h"
#include "object_model/listeners/callbacks.h"

using qv::ObjectRef;

namespace {

// Records typed keys in the figure's data and passes them on to listeners, callbacks and the
// command window. A press in the figure is recorded first, then announced for the window, then
// given to KeyPressFcn, and last treated as a help key or passed on. Keys typed in controls enter
// through the figureWindowKey functions, which only do the window's part. Recording must precede
// makeKeyEventData, which takes the character from the figure and not from the event. Listeners
// may delete the figure, so its reference is tested again between steps.
enum KeyCode { keyC = 12, keyF1 = 37, keyTab = 93, keyHelp = 104 };

void queueKeyCallback(GObject_tag* figure, const CallbackPtr& callback, const char* name, ArrayPtr eventData,
                      InternalFunction* prepare = nullptr) {
    // The queue takes over the event data, so each callback needs an array of its own.
    goQueueCallback(figure, callback.get(), name, prepare, nullptr, nullptr, eventData.release(), qv::CausedBy::press);
}
void makeCurrent(GObject_tag* pressed, void*) { setRootCurrentFigureHandle(get_root_object(), pressed); }

struct Key {
    int character, modifiers, code;
};
Key keyOf(GObject_tag* figure, UI_EventRecord* event) {
    WinRec* window = gf_window(figure);
    if (QKV_IsJavaFrame(window))
        return {QKV_get_event_char(window, event), QKV_get_event_modifier_keys(window, event),
                QKV_get_event_keycode(window, event)};
    return {get_event_char(window, event), get_event_modifier_keys(window, event), get_event_keycode(window, event)};
}

// Characters of two bytes come as two events. The first byte is kept in the upper half.
KeyCharacter storeCharacter(FigureData& data, int character) {
    // If 0x82 is a lead byte, it is stored as 0x8200 and the caller is told to wait. A following
    // 0xA0 completes the character as 0x82A0.
    const int byte = character & 0xff;
    if (data.hasLeadByte) {
        data.currentCharacter |= byte;
        data.hasLeadByte = false;
    } else if (utIsMultiByteLead(byte)) {
        data.currentCharacter = static_cast<uint16_t>(byte << 8);
        data.hasLeadByte = true;
        return KeyCharacter::needsSecondByte;
    } else {
        data.currentCharacter = static_cast<uint16_t>(byte);
    }
    return KeyCharacter::complete;
}

// This part of a press also runs for keys typed in controls.
void announceKeyPress(const ObjectRef& figure, UI_EventRecord* event) {
    // Built before the event is sent, because a listener may delete the figure or let another key
    // overwrite its state.
    ArrayPtr eventData(makeKeyEventData(figure.get(), event));
    sendFigureEvent(figure.interface(), getWindowKeyPressEventInfo());
    if (figure)
        queueKeyCallback(figure.get(), figureDataOf(figure.get()).windowKeyPressFcn, "WindowKeyPressFcn",
                         std::move(eventData), makeCurrent);
}

// Keys are not forwarded from a modal figure, or from one that has a key callback.
bool leavesKeysToCommandWindow(const FigureData& data) {
    for (const CallbackPtr* callback :
         {&data.keyPressFcn, &data.keyReleaseFcn, &data.windowKeyPressFcn, &data.windowKeyReleaseFcn})
        if (IsQCallbackExecutable(callback->get())) return false;
    // The block count is raised while waitforbuttonpress waits, so that the awaited key does not
    // also reach the command window.
    return data.windowStyle != STYLE_MODAL && data.keyForwardingBlocks == 0;
}

// In a Java frame, Control-C interrupts running code, and other unhandled keys go to the command window.
void passKeyOn(GObject_tag* figure, UI_EventRecord* event, int keyCode, bool mayForward) {
    const FigureData& data = figureDataOf(figure);
    // A menu item that uses C as its accelerator takes precedence over the interrupt.
    if ((data.currentModifier & MOD_CONTROL) && keyCode == keyC && data.windowStyle != STYLE_MODAL &&
        !menuWithAccelerator(figure, 'c'))
        utSetInterruptPending(1);
    // Tab, and keys that may not be forwarded, still go through while the command window's reader
    // is asking for keys typed in figures.
    if (!mayForward || keyCode == keyTab) mayForward = mnGetInputRequester() == requesterWithFigureKeys;
    // A key without a character, whose code is 0, has nothing to forward.
    if (mayForward && data.currentCharacter != 0 && !svIsStandaloneMode()) forwardKeyToCommandWindow(event);
}

}  // namespace

KeyCharacter figureRecordKeyPress(GObject_tag* figure, UI_EventRecord* event) {
    FigureData& data = figureDataOf(figure);
    const Key key = keyOf(figure, event);
    data.currentModifier = key.modifiers & 0xffff;
    data.currentKey = key.code;
    return storeCharacter(data, key.character);
}

KeyCharacter figureRecordKeyRelease(GObject_tag* figure, UI_EventRecord* event) {
    FigureData& data = figureDataOf(figure);
    const Key key = keyOf(figure, event);
    data.currentModifier = key.modifiers & 0xffff;
    // Without a KeyReleaseFcn only the modifiers are updated, and no half character can be left
    // pending.
    if (!IsQCallbackExecutable(data.keyReleaseFcn.get()))
        return KeyCharacter::complete;  // CurrentKey stays the key last pressed
    data.currentKey = key.code;
    return storeCharacter(data, key.character);
}

dqArray_tag* makeKeyEventData(GObject_tag* figure, UI_EventRecord* event) {
    const char* const fields[] = {"Character", "Modifier", "Key"};
    const Key key = keyOf(figure, event);
    dqArray_tag* made = dqMakeStruct(1, 1, 3, fields);
    dqPutInField(made, 0, "Character", char_to_Matrix(figureDataOf(figure).currentCharacter));
    dqPutInField(made, 0, "Modifier", KeyModifiers_to_Matrix(key.modifiers));
    dqPutInField(made, 0, "Key", dqMakeText(utEnumStrs_EnumValue_to_string(&keyNameTable, key.code)));
    return made;
}

void figureKeyDown(WinRec* window, UI_EventRecord* event) {
    const ObjectRef figure(win_to_figure(window));
    // During waitforbuttonpress the wait records the key itself; recording it here too would store
    // it twice.
    if (!figure || figureDataOf(figure.get()).inputWaits > 0) return;
    // No event or callback runs for the first half of a character. The event that brings the
    // second half reports the whole.
    if (figureRecordKeyPress(figure.get(), event) == KeyCharacter::needsSecondByte) return;

    // Read now: a callback may process events, and later keys would overwrite the figure's state.
    ArrayPtr eventData(makeKeyEventData(figure.get(), event));
    const int keyCode = figureDataOf(figure.get()).currentKey;
    // Decided before any callback runs, so a callback that removes itself or changes the window
    // style does not alter what happens to this key.
    const bool mayForward = leavesKeysToCommandWindow(figureDataOf(figure.get()));

    announceKeyPress(figure, event);
    if (!figure) return;
    queueKeyCallback(figure.get(), figureDataOf(figure.get()).keyPressFcn, "KeyPressFcn", std::move(eventData),
                     makeCurrent);
    if (!figure) return;
    if (keyCode == keyF1 || keyCode == keyHelp)
        queueKeyCallback(figure.get(), figureDataOf(figure.get()).helpFcn, "HelpFcn",
                         ArrayPtr(dqCreateDoubleMatrix(0, 0, 0)), makeCurrent);
    else if (QKV_IsJavaFrame(gf_window(figure.get())))
        passKeyOn(figure.get(), event, keyCode, mayForward);
}

// The order is the reverse of a press: the figure's KeyReleaseFcn is queued first, then the
// window's event is sent and its callback queued.
void figureKeyUp(WinRec* window, UI_EventRecord* event) {
    const ObjectRef figure(win_to_figure(window));
    if (!figure || figureRecordKeyRelease(figure.get(), event) == KeyCharacter::needsSecondByte) return;
    // Made before the first callback is queued, since the figure's state may have changed by the
    // time the window's callback gets it.
    ArrayPtr forWindow(makeKeyEventData(figure.get(), event));
    queueKeyCallback(figure.get(), figureDataOf(figure.get()).keyReleaseFcn, "KeyReleaseFcn",
                     ArrayPtr(makeKeyEventData(figure.get(), event)));
    if (figure) sendFigureEvent(figure.interface(), getWindowKeyReleaseEventInfo());
    if (figure)
        queueKeyCallback(figure.get(), figureDataOf(figure.get()).windowKeyReleaseFcn, "WindowKeyReleaseFcn",
                         std::move(forWindow));
}

void figureWindowKeyPress(WinRec* window, UI_EventRecord* event) {
    const ObjectRef figure(win_to_figure(window));
    if (figure) announceKeyPress(figure, event);
}
// Unlike a press in a control, this queues only the callback and sends no window event.
void figureWindowKeyRelease(WinRec* window, UI_EventRecord* event) {
    GObject_tag* figure = win_to_figure(window);
    if (!goIsLiveObject(figure)) return;
    queueKeyCallback(figure, figureDataOf(figure).windowKeyReleaseFcn, "WindowKeyReleaseFcn",
                     ArrayPtr(makeKeyEventData(figure, event)));
}

// The command window is a terminal, so it is only raised and does not receive the key.
void forwardKeyToCommandWindow(UI_EventRecord* event) {
    svJavaUseDesktop() ? QKV_ForwardEventToCommandWindow(event) : ws_ShowCommandWindow();
}
