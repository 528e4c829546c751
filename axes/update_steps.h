// The steps of the update pass, in the order in which it calls them. Each reads what the ones before have
// stored in the render data.
#pragma once

#include "axes/axis_render_data.h"

struct DepthSortEntry;
struct TransformedData;

// Thrown by the write-backs (properties/automatic_values.h) when a listener has deleted the axes during a pass: the
// steps go no further. An AxesDataHold keeps the records until the pass has caught it.
struct AxesDeleted {};

// Does nothing while the data are valid or another pass runs. Listeners are notified of automatic values that change:
// 1 when one of them deleted the axes, else 0.
int updateAxisRenderData(GObject_tag* axes);
// The same, as the method of the class
TransformedData* axes_Transform(GObject_tag* axes, int, DepthSortEntry*);

// No pass runs until the end of the scope, so that one picture shows one state.
class PassesHeld {
public:
    PassesHeld();
    ~PassesHeld();
    PassesHeld(const PassesHeld&) = delete;
};

void nicefyAxesLimits(AxisRenderData&, WinRec*);  // widens automatic limits until they end on ticks
void computeAxesTicks(AxisRenderData&, WinRec*);
void computeTickLabels(AxisRenderData&, WinRec*);  // the window's font is the axes font afterwards

// Texts beside the axes. The first places label 0 to 2 against the box of its axis' ticks and tick labels.
void placeAxisLabel(AxisRenderData&, int axis, const zkrect& box, double sixteenthInch);
void placeTitle(GObject_tag* axes, const zkrect& plotBox);
