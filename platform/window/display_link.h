// The rest of the window layer's interface to the display, free of X headers. Without a display every function returns
// a neutral result.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/window/window_types.h"

struct _XDisplay;

bool displayConnected();      // opens the connection on first use
bool displayOpened();         // the same without opening it
void warnOfMissingDisplay();  // once, if DISPLAY names one that cannot be reached
void flushDisplay();
bool noticeLoss();  // true once after a loss, but not in a forked child, which leaves the display to its parent

void refuseLostDisplay();  // raises an error for what would wait for a user who can do nothing any more

// For Java's toolkit, which has a connection of its own. Any thread may call these.
bool displayLost();
void expectJavaConnection(void (*lost)());  // the calling thread is about to open it
void adoptJavaConnection(_XDisplay*);       // it is open; otherwise its loss would end the process
bool displaySharesMemory();                 // false for a server elsewhere, as on the network or outside a container

// The event loop calls `ready` when the descriptor can be read, with or without a display. It must only queue.
void ws_WatchDescriptor(int descriptor, void (*ready)());

// Translates what the display has sent into queued events and runs widget callbacks and timers. Waits at most so many
// milliseconds for an event. True when anything was handled.
bool collectDisplayEvents(int milliseconds);
bool collectDisplayExposes();              // repaint requests only, but all that follow from what was sent so far
bool deliverKeyToWidget(UI_EventRecord&);  // false for all but a key that was typed into a control

struct DisplayScreen {
    int width, height, depth;
    double pixelsPerInch;
    std::vector<std::pair<int, std::string>> visuals;  // id and description, the default first
};
const DisplayScreen* displayScreen();   // as it was at first; null without a display
std::vector<zkrect> displayMonitors();  // as they are now; empty without a display

struct DisplayPointer {
    int x, y;  // screen pixels
    bool buttonDown;
    WinRec* window;  // under the pointer, null for none
};
std::optional<DisplayPointer> displayPointer();
void warpDisplayPointer(int x, int y);
bool displayHasExtension(const char* name);
std::string nameOfWindowManager();
void grabDisplayPointer(WinRec*, bool on);                       // for a drag that leaves the window
std::shared_ptr<const _XEvent> copyNativeEvent(const _XEvent&);  // only the X11 code knows its size
