// What the rest of the library asks of axes.
#pragma once

#include "include/axes.h"
#include "include/graphics_objects.h"
#include "platform/window/window.h"

struct AxisRenderData;
struct TransformBlock;

// The values of every argument called `label`. The first three are also the index of their axis.
enum AxisLabel { LABEL_X, LABEL_Y, LABEL_Z, LABEL_TITLE };
constexpr int axisLabelCount = 4, notALabel = -1;

// How the painters order the children of an axes.
enum ChildOrder {
    ORDER_OF_CHILDREN = 0,
    ORDER_BY_DEPTH = 1,  // whole objects
    ORDER_BY_FACE = 2    // every face and segment on its own
};

// Invalidates the axes of a child if its automatic limits can change. The second form is for a child that has left it.
void axis_child_data_changed(GObject_tag* child);
void axis_child_data_changed(GObject_tag* child, GObject_tag* axes);
bool isAxesUpdateRunning();  // figures must not be drawn meanwhile
ChildOrder get_axis_draw_sort_mode(GObject_tag* axes);
ChildOrder nextChildOrder(GObject_tag* axes);  // that of a drawing now
int get_axis_light_count(GObject_tag* axes);
void set_axis_light_count(GObject_tag* axes, int);
int get_axis_label_index(GObject_tag* text);  // an AxisLabel, or notALabel
void copy_axis_label_child(GObject_tag* copy, GObject_tag* source, int label);
const Color_tag* get_axis_color(GObject_tag* axes);  // null for none
int get_axis_scale(GObject_tag* axes, int axis);     // an AxisScale
bool get_axis_contentsvisible(GObject_tag* axes);
void draw_animated_object_now(GObject_tag*);
// Adds the new bounds of an axes and of its changed children to the area that the figure repaints. Notifies listeners
// of the bounds.
void invalidateNewPlaces(GObject_tag* axes);
// Whether the bounds of the contents are out of date, because the limits, the view or the place of the axes have
// changed since the last drawing.
bool haveContentsMoved(GObject_tag* axes);
void gs_data_to_pixel(const double* x, const double* y, const double* z, GObject_tag* axes, Real_point3* out, int n);

AxisRenderData* get_axis_render_data(GObject_tag* axes);
TransformBlock* GetARDTransformData(AxisRenderData*);
// The stack of nested transforms. On an empty one, push does nothing and multiply pushes its matrix: the first level of
// nesting leaves one matrix, each further one more.
void pushTransform(TransformBlock&);
void multiplyTransform(TransformBlock&, const double* sixteenValues);
void popTransform(TransformBlock&);
