// The steps of the update pass, in the order in which it calls them. Each reads what the ones before have
// stored in the render data.
#pragma once

#include "axes/axis_render_data.h"

struct DepthSortEntry;
struct TransformedData;

// Thrown by the write-backs (properties/automatic_values.h) to end a pass when a listener has deleted the axes. An
// AxesDataHold keeps the records alive until the pass has caught it.
struct AxesDeleted {};

// Does nothing while the data are valid or another pass runs. Notifies listeners of automatic values that change, and
// they may delete the axes.
enum UpdateResult { AXES_ALIVE = 0, AXES_DELETED = 1 };
UpdateResult updateAxisRenderData(GObject_tag* axes);
// The same, as the Transform method of the class.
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

// The first places XLabel, YLabel or ZLabel beside `box`, which encloses the ticks and tick labels of its axis.
void placeAxisLabel(AxisRenderData&, int axis, const zkrect& box, double sixteenthInch);
void placeTitle(GObject_tag* axes, const zkrect& plotBox);
