// Handles user input on the widget of a control: Value or String changes at once, and Callback runs after the toolkit
// has returned. Listeners of those properties may delete the control, and with it the record.
#include "figure/figure_data.h"
#include "include/internal/root_services.h"
#include "include/internal/text_editing.h"
#include "include/property_access.h"
#include "peers/native/controls/slider_scale.h"

#include "peers/native/controls/control_record.h"

#include <Xm/Text.h>

using namespace qv::native;
using qv::ObjectRef;
using qv::ui::Enable;
using Style = UicontrolStyle;

namespace {

// Set by onEdit when the text changes and cleared by forgetEditOf. It does not own the record, so
// a record must be forgotten here before it is freed.
UicontrolWsd* pendingEdit = nullptr;  // the edit field with typed, unconfirmed text

// A push button has its max as Value only while the action is handled, then goes back to min: with
// min 0 and max 1 a click takes Value from 0 to 1 and back to 0. The reference is tested in
// between, because the callback may delete the control.
void fireAction(GObject_tag* object, void* value) {
    const ObjectRef control(object);
    uicontrolFired(object, ControlFiring::action, value);
    if (control && qv::ui::controlOf(object).style == Style::pushbutton)
        uicontrolSetValue(object, qv::ui::controlOf(object).min);
}

struct Action {
    ObjectRef control;
    std::optional<double> value;  // unless it is stored already
};

void deferAction(const Action& action, int selectionType = SELECT_NORMAL) {
    // The selection type is written now and not when the call runs, so a further click that
    // arrives before the callback replaces it.
    if (!action.control) return;
    if (UicontrolWsd* record = uicontrolGetWsd(action.control.get())) record->selectionType = selectionType;
    // Not tied to the widget, which may be replaced before the call runs.
    const auto fire = [](void* data) {
        // The call owns its Action and frees it here, also when the control has gone in the
        // meantime.
        const std::unique_ptr<Action> action(static_cast<Action*>(data));
        if (action->control) fireAction(action->control.get(), action->value ? &*action->value : nullptr);
    };
    SetCallbackFcn(nullptr, fire, nullptr, new Action(action));
}
void deferCallback(const ObjectRef& control, int selectionType = SELECT_NORMAL) {
    deferAction({control, std::nullopt}, selectionType);
}

// The owner is copied first: the set of Value may delete the record, so nothing after it may read
// the record again.
void storeValueAndDeferCallback(const UicontrolWsd& record, double value) {
    const ObjectRef control = record.owner;
    uicontrolSetValue(control.get(), value);
    deferCallback(control);
}

// Wraps every widget callback, because no exception may reach the toolkit.
template <class CallData, void Handle(UicontrolWsd&, const CallData&)>
void guarded(Widget, XtPointer client, XtPointer call) {
    // The client data is the record that listen registered. Once it is marked as removed or its
    // owner is gone, input is dropped.
    auto& record = *static_cast<UicontrolWsd*>(client);
    if (!record.removed && record.owner) ws_RunHandler([&] { Handle(record, *static_cast<const CallData*>(call)); });
}

// Returns true for the two reasons that only press and release a button.
bool followArming(UicontrolWsd& record, int reason) {
    if (reason != XmCR_ARM && reason != XmCR_DISARM) return false;
    // The toolkit reports the activation between arm and disarm, so armed is still true when a
    // real click is handled.
    record.armed = reason == XmCR_ARM;
    return true;
}

void onPushButton(UicontrolWsd& record, const XmAnyCallbackStruct& call) {
    if (record.control().enable != Enable::on || followArming(record, call.reason)) return;
    // An activation that no arm came before is ignored. Value goes to max here, and fireAction
    // puts it back to min.
    if (record.armed) storeValueAndDeferCallback(record, record.control().max);
}

// Each of several clicks stores its value just before its callback.
void onToggle(UicontrolWsd& record, const XmToggleButtonCallbackStruct& call) {
    if (followArming(record, call.reason)) return;
    // Taking the flag makes one press count once. A change of state without a new arm finds it
    // false, and the widget is set back to the state it had before. Otherwise max or min travels
    // with the Action and is not stored yet.
    if (std::exchange(record.armed, false))
        deferAction({record.owner, call.set ? record.control().max : record.control().min});
    else
        record.set({{XmNset, !call.set}});
}

void onSlider(UicontrolWsd& record, const XmScrollBarCallbackStruct& call) {
    const qv::ui::Control& slider = record.control();
    // The scroll bar reports a whole number, which the scale turns into a Value between min and
    // max. The record is not read after this call.
    storeValueAndDeferCallback(record, SliderScale(slider.min, slider.max, slider.sliderStep).valueAt(call.value));
    if (call.event) return;
    // An arrow that is held down repeats from a timer, so no event would wake the loop.
    static const int wakeUp = ws_CreateUserEvent(nullptr);
    // The event type is created once, at the first such repeat, and posted again for each later
    // one.
    ws_PostUserEvent(wakeUp, 0);
}

void onListSelection(UicontrolWsd& record, const XmAnyCallbackStruct& call) {
    const ObjectRef control = record.owner;
    // Value gets the positions of all selected items. The NReals only points into this vector,
    // which must therefore outlive the set.
    std::vector<double> positions = selectedListItems(record);
    NReals value = {static_cast<int>(positions.size()), positions.data()};
    {
        // The flag is cleared after the set, also when the set changes nothing or raises an error.
        const auto endEcho = [&control](UicontrolWsd*) {
            // The record is looked up again through the control, because the listeners of Value
            // may have removed or replaced it.
            if (UicontrolWsd* present = uicontrolGetWsd(control.get())) present->valueEcho = false;
        };
        // The pointer is only a means to run endEcho at the end of the block. It does not delete
        // the record.
        const std::unique_ptr<UicontrolWsd, decltype(endEcho)> echo(&record, endEcho);
        // While this is set, the display manager knows that the list itself is the source of the
        // new Value, and does not treat the update as a whole change.
        record.valueEcho = true;
        goSetPointer(control.get(), "Value", &value);
    }
    deferCallback(control, call.reason == XmCR_DEFAULT_ACTION ? SELECT_OPEN : SELECT_NORMAL);
}

// Reads the widget, stores the text as String and then defers Callback. Everything needed from the
// record is read before the set of String, which may delete it.
void commitEdit(UicontrolWsd& record) {
    const ObjectRef control = record.owner;
    std::string text = textOfWidget(record.main);
    // A field for one line keeps only the first: "ab", a line break and "cd" become "ab", and the
    // widget is made to show the same.
    if (const size_t end = text.find('\n'); end != text.npos && !record.control().takesSeveral()) {
        text.resize(end);
        if (widgetsOf(control.get())) XmTextSetString(record.main, text.data());
    }
    // Must follow XmTextSetString, which reports a changed value and so marks the field as pending
    // again. It must also precede the set of String, whose listeners could otherwise commit the
    // same text once more.
    forgetEditOf(record);
    NStrings lines;
    lines.append(text.c_str());
    lines.applyDelimiter('\n');
    lines.setFormat(record.control().string.getFormat());
    goSetPointer(control.get(), "String", &lines);
    deferCallback(control);
}

// Later, because the toolkit is still in the middle of the change.
void deferFontForTypedLetters(const ObjectRef& control) {
    const auto choose = [](void* data) {
        const std::unique_ptr<ObjectRef> control(static_cast<ObjectRef*>(data));
        if (*control) ui_ChangeControlFont(control->get(), uicontrolGetDeviceFont(control->get()));
    };
    SetCallbackFcn(nullptr, choose, nullptr, new ObjectRef(control));
}

void onEdit(UicontrolWsd& record, const XmAnyCallbackStruct& call) {
    switch (call.reason) {
        case XmCR_FOCUS:
            return record.set({{XmNcursorPositionVisible, True}});
        case XmCR_LOSING_FOCUS:
            // Leaving the field commits only text that was typed and is still pending, whereas
            // XmCR_ACTIVATE below commits in any case and so runs Callback even for unchanged
            // text.
            record.set({{XmNcursorPositionVisible, False}});
            if (std::exchange(record.isTabSelection, false)) XmTextClearSelection(record.main, CurrentTime);
            return commitEditOf(record);
        case XmCR_ACTIVATE:
            return commitEdit(record);
        default:
            // The only other reason registered for an edit field is a changed value.
            pendingEdit = &record;
            deferFontForTypedLetters(record.owner);
    }
}

template <class CallData, void Handle(UicontrolWsd&, const CallData&)>
void listen(UicontrolWsd& record, std::initializer_list<const char*> callbacks) {
    // The toolkit keeps the address of the record, so the record must stay in place as long as
    // these callbacks can run.
    for (const char* name : callbacks) XtAddCallback(record.main, name, guarded<CallData, Handle>, &record);
}

void connectCallbacks(UicontrolWsd& record) {
    switch (record.style) {
        case Style::pushbutton:
            return listen<XmAnyCallbackStruct, onPushButton>(record,
                                                             {XmNactivateCallback, XmNarmCallback, XmNdisarmCallback});
        case Style::radiobutton:
        case Style::checkbox:
        case Style::togglebutton:
            return listen<XmToggleButtonCallbackStruct, onToggle>(
                record, {XmNvalueChangedCallback, XmNarmCallback, XmNdisarmCallback});
        case Style::slider:
            return listen<XmScrollBarCallbackStruct, onSlider>(record, {XmNvalueChangedCallback});
        case Style::edit:
            return listen<XmAnyCallbackStruct, onEdit>(
                record, {XmNvalueChangedCallback, XmNfocusCallback, XmNlosingFocusCallback, XmNactivateCallback});
        case Style::listbox:
            return listen<XmAnyCallbackStruct, onListSelection>(
                record, {XmNbrowseSelectionCallback, XmNextendedSelectionCallback, XmNdefaultActionCallback});
        // A popup menu ends here too: its items report through onPopupItem.
        default:
            return;
    }
}

void receiveKey(Widget widget, UI_EventRecord& key) {
    GObject_tag* control = WidgetToData(widget);
    if (!uicontrolGetWsd(control)) return;
    // A pressed key goes through the display manager, which turns it into keyPress. A released key
    // is fired directly.
    if (key.getType() == UIEV_KEY_DOWN)
        uicontrolFired(control, ControlFiring::key, &key);
    else
        fireUicontrolCallback(control, ComponentEvent::keyRelease, &key);
}

// Runs before the widget's own handlers. An inactive control selects no input, but still receives grabbed presses.
void onPress(Widget widget, XtPointer client, XEvent* event, Boolean* goOn) {
    auto& record = *static_cast<UicontrolWsd*>(client);
    if (record.removed || !record.owner) return;
    if (record.control().enable != Enable::on) {
        *goOn = False;
        // With goOn false the toolkit skips the remaining handlers, so the widget does not react
        // and the figure gets the press instead.
        HandleInput(widget, record.window(), event, goOn);
    } else if (event->xbutton.button != Button1 && record.style == Style::popupmenu) {
        *goOn = False;  // any button would open the menu
        HandleB3Propagate(widget, record.window(), event, goOn);
    } else if (event->xbutton.button == Button1 && takesKeyboard(record.style)) {
        if (record.style == Style::listbox) notePressInList(record, event->xbutton.y);
        // Ends text editing in the figure before the focus moves. That can run listeners which
        // remove this control, hence the second test of removed.
        ws_RunHandler([&] { qv::stopEditingText(record.figure.get()); });
        if (!record.removed) ZJR_GiveKeyboardTo(widget);
    }
}

}  // namespace

namespace qv::native {

void connectActions(UicontrolWsd& record) {
    connectCallbacks(record);
    const struct {
        EventMask mask;
        XtEventHandler handler;
    } forFigure[] = {{EnterWindowMask, HandleEnter},
                     {LeaveWindowMask, HandleLeave},
                     {PointerMotionMask, HandleMotion},
                     {ButtonReleaseMask, HandleBRelease},
                     {ButtonPressMask, HandleB3Propagate}};
    for (const auto& [mask, handler] : forFigure) XtAddEventHandler(record.main, mask, False, handler, record.window());
    // At the head of the list, so that it can stop the handlers added above. Otherwise
    // HandleB3Propagate would see a press on a popup menu twice.
    XtInsertEventHandler(record.main, ButtonPressMask, False, onPress, &record, XtListHead);
    if (takesKeyboard(record.style)) ZJR_ReceiveKeys(record.main, receiveKey);
    if (record.style == Style::edit) ZJR_UseCommonEditing(record.main);
}

void onPopupItem(Widget item, XtPointer client, XtPointer) {
    const auto& record = *static_cast<UicontrolWsd*>(client);
    // The user data of an item is not an address but its position, stored as a whole number, which
    // becomes Value.
    const auto position = reinterpret_cast<intptr_t>(ZJR_GetWidgetUserData(item));
    if (!record.removed && record.owner) ws_RunHandler([&] { storeValueAndDeferCallback(record, double(position)); });
}

// Does nothing unless this very field has uncommitted text and its record still belongs to a
// control.
void commitEditOf(UicontrolWsd& record) {
    // Also after the loss of the display: the toolkit still knows the text.
    if (pendingEdit == &record && uicontrolGetWsd(record.owner.get())) commitEdit(record);
}
void forgetEditOf(const UicontrolWsd& record) {
    if (pendingEdit == &record) pendingEdit = nullptr;
}

}  // namespace qv::native

void ui_CommitPendingEdit() {
    if (pendingEdit) commitEditOf(*pendingEdit);
    // Typed text can also be pending in the figures themselves. Storing it may delete other
    // figures, so each reference is tested at its turn.
    for (const ObjectRef& figure : allFigures())
        if (figure) qv::storeTypedText(figure.get());
}

void uicontrolFired(GObject_tag* control, ControlFiring kind, void* data) {
    UIControlDisplayManager* manager = uicontrolGetDisplayManager(control);
    if (!manager) return;
    const DisplayManager::Use use(manager);
    if (kind == ControlFiring::action) manager->receiveAction(data);
    if (kind == ControlFiring::key) manager->keyEvent(data);
}

// Without a value from the widget the stored one stays, but a push button still returns to min
// afterwards.
void ui_FireControlCallback(GObject_tag* object) { fireAction(object, nullptr); }

int ui_GetControlSelectionType(GObject_tag* object) {
    const UicontrolWsd* record = uicontrolGetWsd(object);
    return record ? record->selectionType : SELECT_NORMAL;
}
