// Input of figure windows. The hooks turn window events into changes of the figure's state, dictionary events and
// callbacks. Any of these may delete the figure; the hook then returns.
#pragma once

#include "figure/figure_data.h"

// Hooks of the window's method table, beside figureCloseRequest
void figureKeyDown(WinRec*, UI_EventRecord*);
void figureKeyUp(WinRec*, UI_EventRecord*);
void figureButtonDown(WinRec*, UI_EventRecord*);
void figureButtonUp(WinRec*, UI_EventRecord*);
void figureButtonMotion(WinRec*, UI_EventRecord*);
void figureScrollWheel(WinRec*, UI_EventRecord*);
int figureAccelerator(WinRec*, int character);
void figureResizeHook(WinRec*);
void figureWindowStyleChanged(WinRec*, int style);

// Keys: keyboard.cpp
enum class KeyCharacter { complete, needsSecondByte };
KeyCharacter figureRecordKeyPress(GObject_tag* figure, UI_EventRecord*);
KeyCharacter figureRecordKeyRelease(GObject_tag* figure, UI_EventRecord*);
dqArray_tag* makeKeyEventData(GObject_tag* figure, UI_EventRecord*);
// For a key typed into a control, which has recorded it already: a second record would spoil a character of two bytes.
void figureWindowKeyPress(WinRec*, UI_EventRecord*);
void figureWindowKeyRelease(WinRec*, UI_EventRecord*);
void forwardKeyToCommandWindow(UI_EventRecord*);
constexpr int requesterWithFigureKeys = 4;  // the value of mnGetInputRequester while it reads the keys typed in figures

// Buttons and pointer: mouse.cpp
void pressInFigure(GObject_tag* figure, UI_EventRecord*);  // stores the click's state, without events or callbacks
void queueButtonDownFcn(GObject_tag*, UI_EventRecord*);
void showContextMenuForCurrentObject(WinRec*, UI_EventRecord*);
void set_figure_SelectionType(GObject_tag* figure, int type);  // a FigureSelectionType
Point get_figure_CurrentPointPixels(GObject_tag* figure);      // window pixels
void figureUpdateCurrentObjectFromPoint(GObject_tag* figure);

// Size: window/resize.cpp
void figureWindowResizeCheck(WinRec*, bool apply);  // apply: the new rectangles are taken over, and callbacks run
void figureDispatchResize(GObject_tag* figure);     // ResizeEvent, ResizeFcn, ResizeEventInternal
