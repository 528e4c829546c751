// Stands in for the graphics objects, figures and axes that the render folder calls.
#pragma once

#include <string>
#include <vector>

#include "platform/window/window.h"

struct GObject_tag;

// One record plays the object, its figure and its axes.
struct ObjectStandIn {
    WinRec* window = nullptr;
    zkrect bounds{0, 0, 1000, 1000};
    zkrect plotBox{0, 0, 1000, 1000};
    bool redrawRequested = false;
    ClipRegion* invalidRegion = nullptr;
    std::vector<std::vector<Real_point3>> outlines;  // of its primitives; an empty one stands for none
    std::string calls;                               // what a render engine asked of its figure

    GObject_tag* object() { return reinterpret_cast<GObject_tag*>(this); }
};
