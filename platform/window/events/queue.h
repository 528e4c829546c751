// The queue between the sources of events and the loop that delivers them. Private to this layer.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "platform/window/events/events.h"

void queueEvent(UI_EventRecord);
void queueDeviceEvent(UI_EventRecord);  // from a real pointer or keyboard; may replace the previous entry
void queueCall(std::function<void()> call, const void* owner);  // runs after the toolkit has returned
void forgetCallsOf(const void* owner);
void forgetEventsOf(const WinRec*);  // for a window that is being destroyed

// Reading the queue. Entries are numbered as they arrive, so that the loop can stop before those that its handlers add.
bool queueIsEmpty();
uint64_t newestEntry();
bool deliverNext(uint64_t upTo);  // runs one entry; false if none has a number up to upTo
void deliverNewerThan(uint64_t);  // runs those entries now, ahead of the older ones
bool geometryComesNext();
bool isPress(const UI_EventRecord&);  // of a key or a button
bool pressComesNext();
bool comesAfterTyping(const UI_EventRecord&);  // expects that confirmTyping has stored what was typed before it
// The fields of Java frames fire what is typed into them when their frame sees such an event. This makes them do so for
// one that is made up. Null without the Java layer.
inline void (*fireTypingInFrames)() = nullptr;
bool processOneEventButPresses();     // as ws_ProcessOneEventBlocking, but leaves presses in the queue
void dispatchEvent(UI_EventRecord&);  // to the hooks of its window
// Removes and returns the first matching event without delivering it.
std::optional<UI_EventRecord> takeEvent(const std::function<bool(const UI_EventRecord&)>& wanted);

struct PointerState {  // as of the last delivered event
    int x = 0, y = 0;  // screen pixels
    unsigned buttons = 0;
};
PointerState& pointerState();
void notePointer(const UI_EventRecord&);

// Whether the command that handles events now is one that any key ends, whichever control has the keyboard. The getter
// is for any thread.
bool isPressAwaited();
void setPressAwaited(bool);

// While it exists, the keys of a window that are not for a control wait for the text that is about to be edited there:
// they were typed after what starts the edit.
class KeysForText {
public:
    explicit KeysForText(WinRec*);
    ~KeysForText();  // what no editor has taken goes to the window after all
    KeysForText(const KeysForText&) = delete;
    static bool keep(const UI_EventRecord&);
    static void forget(const WinRec*);  // the next window may lie at the same address
    static std::vector<UI_EventRecord> take();

private:
    WinRec* window_;
    int depth_;
    KeysForText* outer_;
    std::vector<UI_EventRecord> keys_;
};

// Rethrows what ws_RunHandler caught, and ends every command that waits for events once a callback has quit. Call after
// the toolkit has returned.
void throwKeptError();
