// Stores the values that an axes computes while their Mode is auto. Listeners are notified as for a set, but the Mode
// stays. Except for ticks and tick labels, an unchanged value does nothing.
#pragma once

#include "axes/axes_data.h"
#include "platform/geometry/ticks.h"

void writeback_axis_lim(GObject_tag* axes, int axis, double low, double high);
void writeback_axis_ticks(GObject_tag* axes, int axis, TickList*);             // takes ownership
void writeback_axis_ticklabels(GObject_tag* axes, int axis, const NStrings*);  // copied; null clears
void writeback_axis_TickDir(GObject_tag* axes, int);
void writeback_axis_CameraViewAngle(GObject_tag* axes, double degrees);
void writeback_axis_CameraUpVector(GObject_tag* axes, const Real_point3&);
void writeback_axis_CameraPosition(GObject_tag* axes, const Real_point3&);
void writeback_axis_CameraTarget(GObject_tag* axes, const Real_point3&);
void writeback_axis_TightInset(GObject_tag* axes, const zevraRect&);  // left, bottom, right, top
void writeback_axis_position_rect(GObject_tag* axes, const zevraRect&, const char* name, UnitPos*);
void writeback_axis_DataAspectRatio(GObject_tag* axes, const Real_point3&);
void writeback_axis_PlotBoxAspectRatio(GObject_tag* axes, const Real_point3&);
void writeback_axis_WarpToFill(GObject_tag* axes, int);
void update_axis_WarpToFill(GObject_tag* axes);  // on while the aspect ratios and the view angle are automatic

void set_axis_view_values(GObject_tag* axes, double azimuth, double elevation);  // for the camera: no events
