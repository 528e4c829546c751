// PNG files of what a window shows. Implemented in png_file.cpp.
#pragma once

#include "platform/window/window_types.h"

// The same file as wm_WritePng makes of capturePixels, for the area of this size at the window's top left corner.
// Where no controls can lie over the window's buffer, it is read directly and not copied.
bool wm_WriteWindowPng(const char* path, WinRec*, int width, int height);
