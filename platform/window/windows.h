// Windows: their life cycle, appearance, geometry, and how what was drawn reaches the screen.
// A window exists, can be drawn into and captured with or without a display.
#pragma once

#include <vector>

#include "platform/window/drawing/draw_target.h"
#include "platform/window/window_peer.h"
#include "platform/window/window_records.h"
#include "platform/window/window_types.h"

// Life cycle
WinSysData* create_root_window_wsd();       // null without an X server; the root then still measures text
WinSysData* create_figure_window(WinRec*);  // buffer and hidden peer, already stored in the record
void wm_DestroyWindow(WinRec*);             // destroys peer and buffer; the record stays, without window-system data
// The first may give a new window its peer; the second is the first step of destruction.
void wm_SetFrameHooks(void (*created)(WinRec*), void (*destroying)(WinRec*));
void wm_ShowWindow(WinRec*);       // maps and raises; a shown window is only raised
void raisePressedWindow(WinRec*);  // the press has given it the keyboard, and the user may have gone on since
void wm_HideWindow(WinRec*);       // unmaps; a pending expose stays pending
void dropLayout(WinRec*);          // before its controls and menus are destroyed one by one, and then the window
bool wm_IsWindowShowing(WinRec*);
bool isHeldOff(const WinRec*);          // by a modal window or dialog in front of it
bool wm_IsBeingDestroyed(WinRec*);      // true from the start of wm_DestroyWindow
void wm_SetWindowValid(WinRec*, bool);  // an invalid window is not repainted
bool wm_IsWindowValid(WinRec*);
const std::vector<WinRec*>& openWindows();  // the one raised last comes last

// Appearance
void wm_SetWindowTitle(WinRec*, const char*);
// Styles: 0 normal, 1 modal (greys the controls of all others), 2 docked: as normal
void wm_SetWindowStyle(WinRec*, int style);
void wm_SetWindowResize(WinRec*, int on);               // window-manager size hints
void wm_SetWindowDockable(WinRec*, bool);               // remembered, no effect
void wm_SetWindowBackingStore(WinRec*, int);            // remembered, no effect: the buffer is retained anyway
void wm_SetFigureCloseRequestEnabled(WinRec*, int);     // remembered; a close request always reaches its hook
void wm_SetFixedMenuBar(WinRec*, int);                  // 0 releases a menu bar the layer would keep; remembered
void wm_SetFigureBackgroundColor(WinRec*, Color_tag*);  // as wm_SetBGColorPtr, and the peer's own background
void wm_SetVisual(WinRec*, int visual);                 // remembered for the next create_figure_window
int wm_GetVisualType(WinRec*);                          // always 2, true colour
bool wm_IsWindowTrueColor(WinRec*);                     // always true
int wm_GetScreenDepth(WinRec*);                         // 24 without X, else the screen's
bool wm_GetWindowsShowing(WinRec*);                     // true while an X display is connected
void* wm_GetPeerWindow(WinRec*);                        // the WindowPeer*, null without one
bool wm_GetPrintingFlag(WinRec*);                       // true while a pushed target is in place
int wm_GetZPolyMin(WinRec*);                            // polygon limit for drawing a 3-D scene by painter's ordering
GObject_tag* wm_GetCurrentEdit(WinRec*);                // text object under in-place edit
void wm_SetCurrentEdit(WinRec*, GObject_tag*);
void wm_ChangeCursor(WinRec*, int pointer);  // a PointerShape; custom uses the cursor made below
// Column order; 1 black, 2 white, NaN transparent. The hot spot x, y counts from 0.
void wm_CreateCustomCursor(WinRec*, const double* data, int cols, int rows, int x, int y);
void no_dynamics(WinRec*);  // accepted, no effect

enum PointerShape {
    POINTER_ARROW = 0,
    POINTER_IBEAM = 1,
    POINTER_CROSSHAIR = 2,
    POINTER_WATCH = 4,
    POINTER_TOPL = 5,
    POINTER_TOPR = 6,
    POINTER_BOTL = 7,
    POINTER_BOTR = 8,
    POINTER_CIRCLE = 9,
    POINTER_CROSS = 10,
    POINTER_FLEUR = 11,
    POINTER_CUSTOM = 13,
    POINTER_LEFT = 14,
    POINTER_TOP = 15,
    POINTER_RIGHT = 16,
    POINTER_BOTTOM = 17,
    POINTER_FULLCROSSHAIR = 18,  // an invisible cursor; the owner draws the lines
    POINTER_HAND = 21
};

// Geometry. Changes are reported to the hooks by the event pump, never from inside a setter.
void wm_GetWindowRect(WinRec*, zkrect*);       // inner area in screen pixels
void wm_GetWindowOuterRect(WinRec*, zkrect*);  // with the window manager's frame
void wm_SetWindowRect(WinRec*, const zkrect*);
void wm_SetWindowOuterRect(WinRec*, const zkrect*);
void wm_GetDrawableRect(WinRec*, zkrect*);  // {0, 0, height, width} of the current target
bool wm_SkipResize(WinRec*, bool skip);     // returns the previous state; while set no geometry hook runs
void wm_ResizeFcn(WinRec*);                 // runs the resize hook now
double wm_PixelsPerPoint(WinRec*);
double wm_PixelWidthPerIn(WinRec*);
double wm_PixelHeightPerIn(WinRec*);

// Expose, commit, flush
void wm_CauseExpose(WinRec*);  // marks; no drawing
bool wm_IsExposePending(WinRec*);
void wm_SetExposePending(WinRec*, int);
void wm_CommitUpdates(WinRec*);                         // if marked: runs both expose hooks, then presents
void wm_ExposeFcn(WinRec*);                             // runs the expose hook now, also for a hidden window
int wm_StartDrawing(WinRec*);                           // nests; holds presenting back
int wm_FinishDrawing(WinRec*);                          // the outermost call presents the damage
void wm_Flush(WinRec*);                                 // presents the damage now
void ws_FlushDriverQueue();                             // every window, then the display connection
int wm_EnableOffscreenDrawing(WinRec*, bool);           // whether this window may hold drawing back
int wm_SetOffscreenDrawing(WinRec*, bool);              // on: hold presenting back
int wm_BlitOffscreenBuffer(WinRec*);                    // present everything drawn since
int wm_PrepareRenderEngine(WinRec*);                    // calls the prepareRenderEngine hook
int wm_SetControlTemplateRegion(WinRec*, ClipRegion*);  // stored for a graphics context that needs it

// Drawing goes to a borrowed target until it is popped. Works on a record without a window too.
void wm_PushTarget(WinRec*, DrawTarget*);
void wm_PopTarget(WinRec*);
uint32_t wm_ReadPixel(WinRec*, int x, int y);  // 0x00RRGGBB from the window's buffer, 0 outside
