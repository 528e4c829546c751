// Fakes of the graphics objects, figures and axes that the render folder calls.
#pragma once

#include <string>
#include <vector>

#include "object_model/graphics_object.h"
#include "platform/window/window.h"

// One record serves as the object, its figure and its axes.
struct ObjectStandIn : GObject_tag {
    ObjectStandIn() { bounds = plotBox; }

    WinRec* window = nullptr;
    zkrect plotBox{0, 0, 1000, 1000};
    ClipRegion* invalidRegion = nullptr;
    std::vector<std::vector<Real_point3>> outlines;  // of its primitives; an empty one means no outline
    double markerReach = 0;                          // of the primitives with a single point
    std::string calls;                               // a log of the engine's calls to its figure

    GObject_tag* object() { return this; }
};
