// Keys that choose a menu.
#pragma once

struct GObject_tag;

GObject_tag* menuWithAccelerator(GObject_tag* figureOrMenu, int character);  // null for none; letters in any case
