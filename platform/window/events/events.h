// Events: the event record, the queue, and the loop that delivers to the window's hooks. Posted, injected and real
// events take the same path.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "platform/window/window_types.h"

struct dqArray_tag;

enum {  // 3, 16, 19 and 21 are fixed by callers
    UIEV_GEOMETRY = 2,
    UIEV_BUTTON_DOWN = 3,
    UIEV_BUTTON_UP = 4,
    UIEV_MOTION = 5,
    UIEV_SCROLL = 6,
    UIEV_CLOSE = 9,
    UIEV_ACTIVATE = 10,
    UIEV_DEACTIVATE = 11,
    UIEV_ACCELERATOR = 12,
    UIEV_KEY_DOWN = 16,
    UIEV_KEY_UP = 17,
    UIEV_EDIT_BOOLEAN = 19,
    UIEV_EDIT_STRING = 21,
    UIEV_CELL_SELECTION = 22
};

enum EventModifier {
    MOD_CONTROL = 1,
    MOD_SHIFT = 2,
    MOD_ALT = 4,
    MOD_CAPS_LOCK = 0x10,
    MOD_NUM_LOCK = 0x20,
    MOD_SCROLL_LOCK = 0x40
};

class UI_EventRecord {  // a copy owns its text and its native event
public:
    UI_EventRecord();
    explicit UI_EventRecord(WinRec*);

    // x and y are window pixels
    void initializeButtonDown(int button, int x, int y, int modifiers, bool doubleClick);
    void initializeButtonMotion(int button, int x, int y, int modifiers);
    void initializeButtonUp(int button, int x, int y, int modifiers);
    void initializeScrollWheel(int x, int y, int modifiers, int count, int amount);
    void initializeKeyDown(int keyCode, int keyChar, int modifiers);
    void initializeKeyUp(int keyCode, int keyChar, int modifiers);
    void initializeAccelerator(int character);
    // Becomes a string edit, shortest text that reads back equal
    void initializeCellEditNumeric(int row, int column, double);
    void initializeCellEditBoolean(int row, int column, bool);
    void initializeCellEditString(int row, int column, const char*);
    void initializeCellSelection(dqArray_tag* indices);  // borrowed
    void initializeGeometry(const zkrect* inner);        // a user's resize or move
    void initializeWindowEvent(int type);                // UIEV_CLOSE, UIEV_ACTIVATE, UIEV_DEACTIVATE
    // All that the key has typed. A key event has only a byte of it in keyChar, or none if the letter has three.
    void setTypedText(std::string utf8) { text_ = std::move(utf8); }
    void setTarget(void* peer);  // borrowed, passed through
    void setSourceEvent(void* native);
    void setNativeEvent(const _XEvent&);  // copied

    WinRec* getWinRec() const;
    int getType() const;
    int getRow() const;
    int getColumn() const;
    bool getCellEditBoolean() const;
    const char* getCellEditString() const;
    const std::string& typedText() const { return text_; }
    dqArray_tag* getCellSelectionIndices() const;
    void* getTarget() const;
    void* getSourceEvent() const;
    const _XEvent* nativeEvent() const;  // null for synthetic events

    // The data that the accessors below read.
    struct Details {
        int x = 0, y = 0, button = 0, modifiers = 0;
        bool doubleClick = false;
        int keyCode = -1, keyChar = 0, scrollCount = 0, scrollAmount = 0;
        long time = 0;  // milliseconds
        zkrect rect{};
    };
    const Details& details() const { return details_; }
    void setTime(long milliseconds) { details_.time = milliseconds; }

private:
    void start(int type, int x, int y, int modifiers);

    WinRec* window_ = nullptr;
    int type_ = 0;
    int row_ = 0, column_ = 0;
    bool boolean_ = false;
    std::string text_;
    dqArray_tag* indices_ = nullptr;
    void *target_ = nullptr, *sourceEvent_ = nullptr;
    Details details_;
    std::shared_ptr<const _XEvent> native_;  // never changed, so copies may share it
};

// Accessors through the window's method table
int wm_get_event_type(WinRec*, UI_EventRecord*);
Point wm_get_event_point(WinRec*, UI_EventRecord*);       // screen pixels
int wm_get_event_select_type(WinRec*, UI_EventRecord*);   // 1 normal, 2 open, 3 extend, 4 alt
UI_EventRecord* wm_copy_event(WinRec*, UI_EventRecord*);  // null for null; freed with delete
bool wm_IsPopupTriggerEvent(WinRec*, UI_EventRecord*);    // without a test in the table: true for a button press only

// The native functions that go into the table
int get_event_type(WinRec*, UI_EventRecord*);
Point get_event_point(WinRec*, UI_EventRecord*);
int get_event_char(WinRec*, UI_EventRecord*);
long get_event_time(WinRec*, UI_EventRecord*);
int get_event_shift_key(WinRec*, UI_EventRecord*);
int get_event_select_type(WinRec*, UI_EventRecord*);
int get_event_scrollcount(WinRec*, UI_EventRecord*);
int get_event_scrollamount(WinRec*, UI_EventRecord*);
int get_event_modifier_keys(WinRec*, UI_EventRecord*);
int get_event_keycode(WinRec*, UI_EventRecord*);
UI_EventRecord* copy_event(WinRec*, UI_EventRecord*);

// The loop. mode is always 0; limit is the most events to deliver, -1 for all.
void ws_ProcessPendingEvents(int mode, int limit = -1);
// Also waits, at most 2 s, until shown windows are mapped
void ws_ProcessPendingEventsWaitForWindows(int mode, int limit = -1);
void ws_ProcessExposeEvents();        // repaints only
void ZJR_reset_double_click_timer();  // the next press is a first click
// Returns after one event, or after so many seconds, but always after 0.1 s so that the caller sees interrupts. False
// if there was nothing to handle.
bool ws_ProcessOneEventBlocking(double seconds = 0.1);
int ws_CreateUserEvent(void (*handler)(intptr_t));  // id from 0; handler may be null (wake-up only)
void ws_PostUserEvent(int id, intptr_t argument);   // queued, in order
void ws_InjectEvent(const UI_EventRecord&);         // copies the record into the event queue

// Runs a handler on behalf of a toolkit. It catches every exception; the event loop rethrows it as soon as the toolkit
// has returned.
void ws_RunHandler(const std::function<void()>&);

// Modal waits
//
// Removes the next press from the queue without delivering it. The result is valid until the next wait. Null means that
// no press came, and the caller should call again.
UI_EventRecord* ws_WaitForKeyOrButtonpress(WinRec*, bool* hasWindow);
void remember_event(UI_EventRecord*);  // puts a press back at the front of the queue
void rubber_band_box(WinRec*, zkrect* rect, const Point* fixed1, const Point* fixed2, double xStep, double yStep,
                     double aspect);
void add_rect_to_drag(WinRec*, const zkrect*);  // collects for the next drag_rects, which empties the set
void drag_rects(WinRec*, Point* point, double xStep, double yStep, WinRec** releaseWindow);
