// Readers of an axes' record. None checks the class of its argument. More of them, for the whole library, are in
// internal/axes_services.h; those of the render data in axis_render_data.h.
//
// Axes are 0 x, 1 y, 2 z, for limits also 3 colour and 4 alpha. A mode is a PropertyMode.
#pragma once

#include "axes/axes_data.h"
#include "include/axes.h"
#include "include/internal/axes_services.h"
#include "platform/geometry/geometry.h"

// As stored
int get_axis_dir(GObject_tag* axes, int axis);
const int* get_axis_scales(GObject_tag* axes);
GObject_tag* get_axis_label_child(GObject_tag* axes, int label);  // null when there is none yet
const Color_tag* get_axis_AmbientLightColor(GObject_tag* axes);
const Color_tag* get_axis_xyz_color(GObject_tag* axes, int axis);
const ColorPtr* get_axis_xyz_colors(GObject_tag* axes);
const double* get_axis_view(GObject_tag* axes);  // azimuth, elevation
int get_axis_nextplot(GObject_tag* axes);
int get_axis_layer(GObject_tag* axes);
int get_axis_drawmode(GObject_tag* axes);
int get_axis_box(GObject_tag* axes);
int get_axis_projection(GObject_tag* axes);
int get_axis_grid(GObject_tag* axes, int axis);
int get_axis_minor_grid(GObject_tag* axes, int axis);
int get_axis_minor_tick(GObject_tag* axes, int axis);
int get_axis_tickmode(GObject_tag* axes, int axis);
int get_axis_ticklabelmode(GObject_tag* axes, int axis);
int get_axis_limmode(GObject_tag* axes, int axis);
int get_axis_gridlinestyle(GObject_tag* axes);
int get_axis_minorgridlinestyle(GObject_tag* axes);
double get_axis_linewidth(GObject_tag* axes);
double get_axis_ticklength(GObject_tag* axes);  // the one for the present view
bool axis_x_on_top(GObject_tag* axes);
bool axis_y_on_right(GObject_tag* axes);
bool axis_z_on_far_side(GObject_tag* axes);
int get_axis_CameraUpVectorMode(GObject_tag* axes);
int get_axis_CameraPositionMode(GObject_tag* axes);
int get_axis_CameraTargetMode(GObject_tag* axes);
int get_axis_CameraViewAngleMode(GObject_tag* axes);
int get_axis_TickDirMode(GObject_tag* axes);
int get_axis_DataAspectRatioMode(GObject_tag* axes);
int get_axis_PlotBoxAspectRatioMode(GObject_tag* axes);
UnitPos* get_axis_position_unitpos(GObject_tag* axes);
UnitPos* get_axis_outerposition_unitpos(GObject_tag* axes);
void set_axis_aspectratio(GObject_tag* axes, double a, double b);
const LineStyleList* get_axis_linestyleorder(GObject_tag* axes);
const ColorList* get_axis_colororder(GObject_tag* axes);
const double* get_axis_RenderLimits(GObject_tag* axes);  // ten
RenderLightList* get_axis_render_lights(GObject_tag* axes);
RenderViewInfo* get_axis_render_view(GObject_tag* axes);
RenderMaterial* get_axis_render_material(GObject_tag* axes);
double* get_axis_lighting_scratch(GObject_tag* axes);  // 21

// After an update pass. They raise the error for an invalid handle when a listener deleted the axes during it.
const double* get_axis_lim(GObject_tag* axes, int axis);
zkrect get_axis_capture_rect(GObject_tag* axes);  // what a picture of the axes shows, in window pixels
const Real_point3* get_axis_CameraUpVector(GObject_tag* axes);
const Real_point3* get_axis_CameraPosition(GObject_tag* axes);
const Real_point3* get_axis_CameraTarget(GObject_tag* axes);
double get_axis_CameraViewAngle(GObject_tag* axes);
const Real_point3* get_axis_DataAspectRatio(GObject_tag* axes);
const Real_point3* get_axis_PlotBoxAspectRatio(GObject_tag* axes);
int get_axis_TickDir(GObject_tag* axes);
int get_axis_WarpToFill(GObject_tag* axes);
int get_axis_ActivePositionProperty(GObject_tag* axes);
const double* get_axis_RenderScale(GObject_tag* axes);   // three
const double* get_axis_RenderOffset(GObject_tag* axes);  // three
const gui_objects::Matrix4x4d* get_axis_RenderTransform(GObject_tag* axes);
const gui_objects::Matrix4x4d* get_axis_InverseRenderTransform(GObject_tag* axes);

namespace qv::axes {

// Runs an update pass and returns the record.
AxesData& updatedDataOf(GObject_tag* axes);

// During an update pass the fonts are working copies, which the pass may size as it likes. The axes' own fonts come
// back at the end of the scope, also when a listener deleted the axes meanwhile.
class WorkingFonts {
public:
    explicit WorkingFonts(GObject_tag* axes);
    ~WorkingFonts();
    WorkingFonts(const WorkingFonts&) = delete;

private:
    AxesDataHold data_;
    dqFont font_, expFont_;
};

}  // namespace qv::axes
