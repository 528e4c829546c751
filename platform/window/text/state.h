// The font that a window draws with at the moment; device_fonts.cpp keeps it in step with caches and resolution.
#pragma once

#include "platform/window/text/fonts.h"

DeviceFont* currentFont(const WinRec*);  // null window: the screen's
void useFont(WinRec*, const dqFont&);
void useFont(WinRec*, DeviceFont*);  // exactly this one
