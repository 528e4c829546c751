// Input of figure windows. The hooks turn what the window layer tells into the figure's state, its events and its
// callbacks; any of these may delete the figure, and then the hook ends quietly.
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
constexpr int requesterWithFigureKeys = 4;  // a value of mnGetInputRequester: it wants the keys typed in figures

// Buttons and pointer: mouse.cpp
void pressInFigure(GObject_tag* figure, UI_EventRecord*);  // makes it the figure's click, without events and callbacks
void queueButtonDownFcn(GObject_tag*, UI_EventRecord*);
void showContextMenuForCurrentObject(WinRec*, UI_EventRecord*);
void set_figure_SelectionType(GObject_tag* figure, int type);  // a FigureSelectionType
Point get_figure_CurrentPointPixels(GObject_tag* figure);      // window pixels
void figureUpdateCurrentObjectFromPoint(GObject_tag* figure);

// Size: window/resize.cpp
void figureWindowResizeCheck(WinRec*, bool apply);  // apply: the new rectangles are taken over, and callbacks run
void figureDispatchResize(GObject_tag* figure);     // ResizeEvent, ResizeFcn, ResizeEventInternal
