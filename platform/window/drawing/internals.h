// What the sources of the wm_ drawing functions share. Private to platform/, like window_state.h.
#pragma once

#include "platform/window/window_state.h"
#include "platform/window/windows.h"

Paint paintOf(const WinRec*, uint32_t rgb);  // any colour in the window's draw mode
Stroke currentStroke(WinRec*);               // line settings in pixels of the current target

// The pixels of a target that are as wide as one of the screen: more than 1 on a page.
inline double screenPixel(double pixelsPerInch) { return pixelsPerInch / wm_PixelWidthPerIn(nullptr); }

// Draws finished pixels in the window's draw mode. Nothing is drawn where the mask is 0.
void drawPixels(WinRec*, const zkrect& at, const uint32_t* pixels, const uint8_t* mask);

// Copies the windows of shown controls over captured pixels, row by row. Set by the peer that creates such controls.
extern void (*layControlsOver)(WinRec*, const zkrect&, uint32_t* pixels);
extern void (*layFramePeersOver)(WinRec*, const zkrect&, uint32_t* pixels);  // the same for Java frames

// Each source fills the slots of its own functions.
void installStateMethods(WindowMethods&);
void installShapeMethods(WindowMethods&);
void installShadingMethods(WindowMethods&);
void installImageMethods(WindowMethods&);
void installBitmapMethods(WindowMethods&);
