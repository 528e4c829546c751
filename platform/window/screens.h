// Screen, pointer and visuals. Without a display there is one screen of 1280 x 1024, and the pointer is where
// the last posted event or ws_WarpPointer put it.
#pragma once

#include "platform/window/window_types.h"

int ws_ScreenWidth();
int ws_ScreenHeight();
const zkrect* ws_GetScreenRect();          // {0, 0, height, width}
double ws_DefaultScreenPixelsPerInch();    // 96, or the server's Xft.dpi setting
void ws_SetScreenPixelsPerPoint(double);   // holds for every window without a pushed target
int wm_GetNumberOfMonitors(WinRec* root);  // at least one, the screen
void wm_GetMonitorScreenRect(WinRec* root, int i, zkrect*);

void ws_FindPointer(Point*);  // screen pixels
void ws_WarpPointer(const Point*);
WinRec* ws_FindWindow();                        // window under the pointer, null for none
WinRec* topWindowAt(const Point& screenPoint);  // among our windows; those of other programs are ignored
void ws_LocalToGlobal(WinRec*, Point*);
void ws_GlobalToLocal(WinRec*, Point*);

bool ws_QueryXExtension(WinRec* root, const char* name);
int ws_GetDisplayVisualNumber(WinRec*);                 // the default visual's id
const int* ws_GetAvailableVisuals(WinRec*, int* n);     // borrowed; true-colour visuals, default first
const char* ws_VisualDescription(WinRec*, int visual);  // "0x21 (TrueColor, depth 24, RGB mask 0xff0000 0xff00 0x00ff)"
int ws_VisualStringToInt(WinRec*, const char*);  // reads the leading number of such a text; -1 when not available

bool ws_GetSystemControlColor(double* r, double* g, double* b);
bool ws_GetSystemControlFGColor(double* r, double* g, double* b);
void ws_ShowCommandWindow();  // nothing to do: the command window is the terminal
