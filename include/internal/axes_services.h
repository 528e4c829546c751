// What the rest of the library asks of axes.
#pragma once

#include "include/axes.h"
#include "include/graphics_objects.h"
#include "platform/window/window.h"

struct AxisRenderData;
struct TransformBlock;

void axis_child_data_changed(GObject_tag* child);  // automatic limits follow; nothing outside an axes
void axis_child_data_changed(GObject_tag* child, GObject_tag* axes);  // of the axes that a child was in, for example
bool isAxesUpdateRunning();  // some axes is half computed: figures are drawn later
int get_axis_draw_sort_mode(GObject_tag* axes);
int get_axis_light_count(GObject_tag* axes);
void set_axis_light_count(GObject_tag* axes, int);
int get_axis_label_index(GObject_tag* text);  // counts XLabel, YLabel, ZLabel and Title from 0; -1 for other objects
void copy_axis_label_child(GObject_tag* copy, GObject_tag* source, int label);
const Color_tag* get_axis_color(GObject_tag* axes);  // null for none
int get_axis_scale(GObject_tag* axes, int axis);     // an AxisScale
bool get_axis_contentsvisible(GObject_tag* axes);
void draw_animated_object_now(GObject_tag*);
// Adds the places that changed parts of an axes take up from now on to what the figure repaints. Listeners are notified
// of them.
void invalidateNewPlaces(GObject_tag* axes);
void gs_data_to_pixel(const double* x, const double* y, const double* z, GObject_tag* axes, Real_point3* out, int n);

AxisRenderData* get_axis_render_data(GObject_tag* axes);
TransformBlock* GetARDTransformData(AxisRenderData*);
// The stack of nested transforms. On an empty one, push does nothing and multiply pushes its matrix: the first level of
// nesting leaves one matrix, each further one more.
void pushTransform(TransformBlock&);
void multiplyTransform(TransformBlock&, const double* sixteenValues);
void popTransform(TransformBlock&);
void loadTransform(TransformBlock&, const double* sixteenValues);
