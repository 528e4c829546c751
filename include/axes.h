// Axes: limits, places, fonts and ticks. No function checks the class of its argument. Returned pointers are borrowed.
#pragma once

#include "include/export.h"
#include "include/value_types.h"
#include "platform/geometry/ticks.h"

class dqFont;
struct GObject_tag;
using gui_objects::tickpicker::AxisType;

// Stored values
QV_EXPORT int get_axis_dimension(GObject_tag* axes);  // 2 for a flat view, else 3
QV_EXPORT int get_axis_units(GObject_tag* axes);
QV_EXPORT int get_axis_xdir(GObject_tag* axes);
QV_EXPORT int get_axis_ydir(GObject_tag* axes);
QV_EXPORT const dqFont* get_axis_font(GObject_tag* axes);
QV_EXPORT const dqFont* get_axis_exp_font(GObject_tag* axes);

// Marks what the axes has computed as invalid, and notifies its listeners.
QV_EXPORT void recompute_axis_render_data(GObject_tag* axes);

// These bring the axes up to date first, and raise the invalid-handle error when a listener deletes it meanwhile.
QV_EXPORT const double* get_axis_xlim(GObject_tag* axes);
QV_EXPORT const double* get_axis_ylim(GObject_tag* axes);

// Places
QV_EXPORT zevraRect* get_axis_position(GObject_tag* axes);  // in its Units
QV_EXPORT const zkrect* get_axis_PixelPosition(GObject_tag* axes);
QV_EXPORT const zkrect* get_axis_smallbounds(GObject_tag* axes);  // the plot box

// Draws animated objects and selection handles over the finished frame. Returns 0.
enum WhichAnimatedKids {
    ANIMATED_XOR_ONLY = 0,  // after the painters, which have drawn the others
    ANIMATED_ALL = 1
};
QV_EXPORT int renderAnimatedKids(GObject_tag* parent, WhichAnimatedKids, const ClipRegion*);

// The results of the last update; none of these runs one.
QV_EXPORT double* GetArdRenderLimits(GObject_tag* axes);  // low and high of x, y, z, colour and alpha
QV_EXPORT NStrings* GetARDTickLabels(GObject_tag* axes, AxisType);
QV_EXPORT int GetARDTickLabelScaleFactorExponent(GObject_tag* axes, AxisType);
QV_EXPORT Spoint2 GetARDTickLabelScaleFactorExpPos(GObject_tag* axes, AxisType);
QV_EXPORT Spoint2** GetARDTickPixels(GObject_tag* axes);  // an array for each of x, y and z
QV_EXPORT Spoint2** GetARDMinorTickPixels(GObject_tag* axes);
QV_EXPORT int16_t* GetARDOffsetToGoodTick(GObject_tag* axes);  // for x, y and z
QV_EXPORT void GetARDNumTicksInRange(GObject_tag* axes, int16_t* three);
QV_EXPORT int* getARDMainAxesIntercepts(GObject_tag* axes, AxisType);
QV_EXPORT bool GetARDAutoVAXConstraint(GObject_tag* axes);  // the view angle was fitted to the width
QV_EXPORT bool getARDonAxis(GObject_tag* axes, AxisType, Spoint2 point);
