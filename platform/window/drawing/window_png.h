// PNG files of what a window or a page shows. Implemented in png_file.cpp.
#pragma once

#include <cstdio>
#include <system_error>

#include "platform/window/window_types.h"

// The same file as wm_WritePng makes of capturePixels, for the area of this size at the window's top left corner.
// Where no controls can lie over the window's buffer, it is read directly and not copied.
std::error_code wm_WriteWindowPng(const char* path, WinRec*, int width, int height);
// Also stores the resolution, by which other programs know how large to show the picture.
bool writePng(FILE*, const uint32_t* pixels, int width, int height, double pixelsPerInch);
