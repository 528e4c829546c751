// Event records and the functions that read them.
#include "platform/window/events/events.h"

#include <algorithm>
#include <charconv>
#include <chrono>

#include "platform/window/display_link.h"
#include "platform/window/screens.h"
#include "platform/window/window_state.h"

namespace {

// The steady clock does not jump when the system time is set. Its start is arbitrary, so only
// differences between two times mean something.
long now() {
    using namespace std::chrono;
    return static_cast<long>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

}  // namespace

UI_EventRecord::UI_EventRecord() = default;
UI_EventRecord::UI_EventRecord(WinRec* window) : window_(window) {}

// Each initialize method comes through here. The details go back to their defaults, so a record
// that is used again keeps no button, key or scroll count of its last event. The text, the cell
// and the indices lie outside the details and stay until they are set again.
void UI_EventRecord::start(int type, int x, int y, int modifiers) {
    type_ = type;
    details_ = {};
    details_.x = x;
    details_.y = y;
    details_.modifiers = modifiers;
    details_.time = now();
}

void UI_EventRecord::initializeButtonDown(int button, int x, int y, int modifiers, bool doubleClick) {
    start(UIEV_BUTTON_DOWN, x, y, modifiers);
    details_.button = button;
    details_.doubleClick = doubleClick;
}
void UI_EventRecord::initializeButtonMotion(int button, int x, int y, int modifiers) {
    start(UIEV_MOTION, x, y, modifiers);
    details_.button = button;
}
void UI_EventRecord::initializeButtonUp(int button, int x, int y, int modifiers) {
    start(UIEV_BUTTON_UP, x, y, modifiers);
    details_.button = button;
}
void UI_EventRecord::initializeScrollWheel(int x, int y, int modifiers, int count, int amount) {
    start(UIEV_SCROLL, x, y, modifiers);
    details_.scrollCount = count;
    details_.scrollAmount = amount;
}
void UI_EventRecord::initializeKeyDown(int keyCode, int keyChar, int modifiers) {
    start(UIEV_KEY_DOWN, 0, 0, modifiers);
    details_.keyCode = keyCode;
    details_.keyChar = keyChar;
}
// Filled like a press and then given its own type, so that both events of a key have the same
// fields.
void UI_EventRecord::initializeKeyUp(int keyCode, int keyChar, int modifiers) {
    initializeKeyDown(keyCode, keyChar, modifiers);
    type_ = UIEV_KEY_UP;
}

void UI_EventRecord::initializeCellEditNumeric(int row, int column, double value) {
    char text[32];
    // The shortest form of a double has at most 24 characters, so the buffer suffices. One byte is
    // held back because to_chars writes no final zero.
    const auto end = std::to_chars(text, text + sizeof text - 1, value).ptr;
    *end = 0;
    // Readers find a string edit here: 0.5 arrives as the text "0.5", and its row and column are
    // set as for typed text.
    initializeCellEditString(row, column, text);
}
void UI_EventRecord::initializeCellEditBoolean(int row, int column, bool value) {
    start(UIEV_EDIT_BOOLEAN, 0, 0, 0);
    row_ = row;
    column_ = column;
    boolean_ = value;
}
void UI_EventRecord::initializeCellEditString(int row, int column, const char* text) {
    start(UIEV_EDIT_STRING, 0, 0, 0);
    row_ = row;
    column_ = column;
    // A std::string must not be made from a null pointer, so null counts as empty text.
    text_ = text ? text : "";
}
void UI_EventRecord::initializeCellSelection(dqArray_tag* indices) {
    start(UIEV_CELL_SELECTION, 0, 0, 0);
    // Only the pointer is kept, also in copies of the record, so the array must outlive them while
    // they are read.
    indices_ = indices;
}
void UI_EventRecord::initializeGeometry(const zkrect* inner) {
    start(UIEV_GEOMETRY, 0, 0, 0);
    details_.rect = *inner;
}
void UI_EventRecord::initializeAccelerator(int character) {
    // The event carries the Control modifier itself, so callers need not pass it. Its key code
    // stays at -1.
    start(UIEV_ACCELERATOR, 0, 0, MOD_CONTROL);
    details_.keyChar = character;
}
void UI_EventRecord::initializeWindowEvent(int type) { start(type, 0, 0, 0); }
void UI_EventRecord::setTarget(void* peer) { target_ = peer; }
void UI_EventRecord::setSourceEvent(void* native) { sourceEvent_ = native; }
// Besides keeping the data, this decides how queueEvent treats the record: with a native event it
// counts as coming from a device and may replace the one before it.
void UI_EventRecord::setNativeEvent(const _XEvent& event) { native_ = copyNativeEvent(event); }

WinRec* UI_EventRecord::getWinRec() const { return window_; }
int UI_EventRecord::getType() const { return type_; }
int UI_EventRecord::getRow() const { return row_; }
int UI_EventRecord::getColumn() const { return column_; }
bool UI_EventRecord::getCellEditBoolean() const { return boolean_; }
// Points into the record, so it is valid only until the text changes or the record is gone.
const char* UI_EventRecord::getCellEditString() const { return text_.c_str(); }
dqArray_tag* UI_EventRecord::getCellSelectionIndices() const { return indices_; }
void* UI_EventRecord::getTarget() const { return target_; }
void* UI_EventRecord::getSourceEvent() const { return sourceEvent_; }
const _XEvent* UI_EventRecord::nativeEvent() const { return native_.get(); }

int get_event_type(WinRec*, UI_EventRecord* event) { return event ? event->getType() : 0; }

Point get_event_point(WinRec* window, UI_EventRecord* event) {
    if (!event) return {0, 0};
    // Converted to screen pixels now, not when the event was made: the caller converts back with the window's current
    // position, so a window that moved meanwhile must not shift the point.
    const auto coordinate = [](int value) { return static_cast<int16_t>(std::clamp(value, -32768, 32767)); };
    // A Point has its vertical coordinate first. The limit keeps the side on which a far point
    // lies: 40000 becomes 32767, where a plain cast would give -25536.
    Point point = {coordinate(event->details().y), coordinate(event->details().x)};
    // The record's own window comes first, because its coordinates are relative to that one; the
    // argument serves records without a window.
    WinRec* from = event->getWinRec() ? event->getWinRec() : window;
    // Without a live window there is no position to add, and the point stays in window pixels.
    if (isLiveWindow(from)) ws_LocalToGlobal(from, &point);
    return point;
}

int get_event_char(WinRec*, UI_EventRecord* event) { return event ? event->details().keyChar : 0; }
long get_event_time(WinRec*, UI_EventRecord* event) { return event ? event->details().time : 0; }
// The bit test binds tighter than the logical one, so the result is 0 or 1 and not the mask.
int get_event_shift_key(WinRec*, UI_EventRecord* event) { return event && event->details().modifiers & MOD_SHIFT; }
int get_event_scrollcount(WinRec*, UI_EventRecord* event) { return event ? event->details().scrollCount : 0; }
int get_event_scrollamount(WinRec*, UI_EventRecord* event) { return event ? event->details().scrollAmount : 0; }
int get_event_modifier_keys(WinRec*, UI_EventRecord* event) { return event ? event->details().modifiers : 0; }
int get_event_keycode(WinRec*, UI_EventRecord* event) { return event ? event->details().keyCode : -1; }
UI_EventRecord* copy_event(WinRec*, UI_EventRecord* event) { return event ? new UI_EventRecord(*event) : nullptr; }

// The order of the tests decides between mixed clicks. A double click is 2 whatever the button or
// modifier. Button 1 with both Shift and Control is 3, since Shift is tested before Control.
int get_event_select_type(WinRec*, UI_EventRecord* event) {
    if (!event) return 1;
    const UI_EventRecord::Details& details = event->details();
    if (details.doubleClick) return 2;
    if (details.button == 2 || (details.button == 1 && details.modifiers & MOD_SHIFT)) return 3;
    // The condition is the whole expression before the question mark: button 3, or button 1 with
    // Control, gives 4. Button 1 alone gives 1.
    return details.button == 3 || (details.button == 1 && details.modifiers & MOD_CONTROL) ? 4 : 1;
}

// A function in the window's method table takes precedence. The native one steps in if there is no
// window or its entry is null; the next three functions choose in the same way.
int wm_get_event_type(WinRec* window, UI_EventRecord* event) {
    const auto read = window ? methodsOf(window).get_event_type : nullptr;
    return read ? read(window, event) : get_event_type(window, event);
}
Point wm_get_event_point(WinRec* window, UI_EventRecord* event) {
    const auto read = window ? methodsOf(window).get_event_point : nullptr;
    return read ? read(window, event) : get_event_point(window, event);
}
int wm_get_event_select_type(WinRec* window, UI_EventRecord* event) {
    const auto read = window ? methodsOf(window).get_event_select_type : nullptr;
    return read ? read(window, event) : get_event_select_type(window, event);
}
UI_EventRecord* wm_copy_event(WinRec* window, UI_EventRecord* event) {
    const auto copy = window ? methodsOf(window).copy_event : nullptr;
    return copy ? copy(window, event) : copy_event(window, event);
}
bool wm_IsPopupTriggerEvent(WinRec* window, UI_EventRecord* event) {
    const auto test = window ? methodsOf(window).is_popup_trigger : nullptr;
    // Without a test only the press counts; the release of the same click must not open a second menu.
    return test ? test(window, event) : event && event->getType() == UIEV_BUTTON_DOWN;
}
