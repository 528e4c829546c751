// X displays by name, without the toolkit's header.
#pragma once

struct GObject_tag;

const char* rootDisplayName();  // "" without a display
bool canOpenDisplay(const char* name);
bool applyFigureXDisplay(GObject_tag* figure, const char* name);  // false if the display cannot be opened
