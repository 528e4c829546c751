// Figure windows that are Java frames. The library draws into the window's buffer as always; the frame shows the buffer
// and has the other peers as its children. Without a display a frame has no window, and all else is the same.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "platform/window/events/events.h"

struct xzjObject;

// Making a frame. create_figure_window asks the window proxy for one while svJavaUseAWT() is on.
// Returns the frame object, which also is the figure's peer, or null. The caller releases it.
xzjObject* QKV_CreateWindow(WinRec*, const char* peerClass, int visual, bool useQV2);
void QKV_SetJavaFrame(WinRec*, xzjObject* frame, bool useQV2);  // takes a reference of its own; null detaches

// These never start the machine, and accept null.
bool QKV_IsJavaFrame(WinRec*);
bool QKV_IsWindowShowing(WinRec*);
xzjObject* QKV_getFigurePeer(WinRec*);  // borrowed; null for a native window

void QKV_SetVisual(WinRec*, int visual);  // only remembered
void QKV_ToFront(WinRec*);                // raises a window that is shown, also a native one
void QKV_SetDefaultButton(WinRec*, xzjObject* peer);
void QKV_SetKeepsTab(WinRec*, bool);                    // otherwise Tab leads from the figure to its first control
void QKV_VetoFigureClose(WinRec*);                      // has nothing to do: a frame never closes by itself
void QKV_ForwardEventToCommandWindow(UI_EventRecord*);  // shows the command window

// Geometry. The inner rectangle is the canvas; bars and decorations belong to the outer one. Both are what was last set
// or reported.
void QKV_GetWindowRect(WinRec*, zkrect*);
void QKV_GetWindowOuterRect(WinRec*, zkrect*);
const zkrect* QKV_GetContainerRect(WinRec*);  // what a docked figure lies in: the screen
bool QKV_getWaitForResize(WinRec*);           // the frame's first report is awaited, or a report is not yet applied
void QKV_clearWaitForResize(WinRec*);
bool QKV_AreThereWindowsBeingPainted();  // true inside an expose hook

namespace qkv {
// A mark that goes to Java's event thread and comes back as an event. While there is no frame it returns at once.
struct Echo {
    static int fireEcho(bool);
    static bool hasEchoReturned(int id);
};
}  // namespace qkv

// A command waits for the user. The keys that waited for what its callback leads to go on.
void QKV_ReleaseKeys();
// A command handles events and goes on. A callback that does so again and again waits for the user, too.
void QKV_CountEventPass();

// Input. The events of a frame are the same records as those of a native window.
inline constexpr auto QKV_get_event_type = get_event_type, QKV_get_event_char = get_event_char,
                      QKV_get_event_keycode = get_event_keycode, QKV_get_event_shift_key = get_event_shift_key,
                      QKV_get_event_modifier_keys = get_event_modifier_keys,
                      QKV_get_event_select_type = get_event_select_type,
                      QKV_get_event_scrollcount = get_event_scrollcount,
                      QKV_get_event_scrollamount = get_event_scrollamount;
inline constexpr auto QKV_get_event_point = get_event_point;
inline constexpr auto QKV_copy_event = copy_event;
bool QKV_is_popup_trigger(WinRec*, UI_EventRecord*);  // a press of button 3, or of control and button 1

// From the key codes and the getModifiers mask of java.awt.event.KeyEvent, and back.
int jkey_to_ukey(int javaKey);  // -1 for a key that the host does not know
int ukey_to_jkey(int key);      // 0 for a key that Java does not know
int jmodifiers_to_umodifiers(int javaModifiers);
int umodifiers_to_jmodifiers(int modifiers);
int QKV_GetAsciiValue(int key, int character);  // the character if it is ASCII, Return as 13; else 0
// One for each event that a key makes. Figures put a character of two bytes together from two events, and have no place
// for a longer one, which is a 0.
std::vector<int> bytesOfKey(int key, std::string_view utf8);

// Queues an event for a peer that takes such input, else for the window's hooks. The caller releases the result, whose
// isFinished() is true once the delivery is over.
xzjObject* QKV_SimulateWindowEvent(WinRec*, xzjObject* peer, const UI_EventRecord*);

// Pictures; neither needs a display.
// A peer or a component painted at that size, as height x width x 3 uint8; a 0-by-0 double for null or no size.
void QKV_GetPrintImage(xzjObject* peer, int width, int height, dqArray_tag** result);
// The frames that lie in a part of the screen, laid out as by wm_GetImageTrueColor. Other pixels are black.
void GetframeJava(const zkrect*, uint8_t* planes);
