// Accessors of the record of an axes. None checks the class of its argument. Those for lower folders are in
// include/internal/axes_services.h, those of the render data in axis_render_data.h.
//
// Code that goes on after a listener may have deleted the axes cannot use them: it reads the record through an
// AxesDataHold.
#pragma once

#include "axes/axes_data.h"
#include "include/axes.h"
#include "include/internal/axes_services.h"
#include "platform/geometry/geometry.h"

// As stored
inline int get_axis_dir(GObject_tag* axes, int axis) { return axesDataOf(axes).direction[axis]; }
inline const int* get_axis_scales(GObject_tag* axes) { return axesDataOf(axes).scale; }
// Returns null if the label has not been created yet.
inline GObject_tag* get_axis_label_child(GObject_tag* axes, int label) { return axesDataOf(axes).labelChildren[label]; }
inline const Color_tag* get_axis_AmbientLightColor(GObject_tag* axes) {
    return axesDataOf(axes).ambientLightColor.get();
}
inline const Color_tag* get_axis_xyz_color(GObject_tag* axes, int axis) {
    return axesDataOf(axes).axisColors[axis].get();
}
inline const ColorPtr* get_axis_xyz_colors(GObject_tag* axes) { return axesDataOf(axes).axisColors; }
inline const double* get_axis_view(GObject_tag* axes) { return axesDataOf(axes).view; }
inline int get_axis_nextplot(GObject_tag* axes) { return axesDataOf(axes).nextPlot; }
inline int get_axis_layer(GObject_tag* axes) { return axesDataOf(axes).layer; }
inline int get_axis_drawmode(GObject_tag* axes) { return axesDataOf(axes).drawMode; }
inline int get_axis_box(GObject_tag* axes) { return axesDataOf(axes).box; }
inline int get_axis_projection(GObject_tag* axes) { return axesDataOf(axes).projection; }
inline int get_axis_grid(GObject_tag* axes, int axis) { return axesDataOf(axes).grid[axis]; }
inline int get_axis_minor_grid(GObject_tag* axes, int axis) { return axesDataOf(axes).minorGrid[axis]; }
inline int get_axis_minor_tick(GObject_tag* axes, int axis) { return axesDataOf(axes).minorTick[axis]; }
inline int get_axis_tickmode(GObject_tag* axes, int axis) { return axesDataOf(axes).tickMode[axis]; }
inline int get_axis_ticklabelmode(GObject_tag* axes, int axis) { return axesDataOf(axes).tickLabelMode[axis]; }
inline int get_axis_limmode(GObject_tag* axes, int axis) { return axesDataOf(axes).limitMode[axis]; }
inline int get_axis_gridlinestyle(GObject_tag* axes) { return axesDataOf(axes).gridLineStyle; }
inline int get_axis_minorgridlinestyle(GObject_tag* axes) { return axesDataOf(axes).minorGridLineStyle; }
inline double get_axis_linewidth(GObject_tag* axes) { return axesDataOf(axes).lineWidth; }
// Returns the length for the present view, flat or 3-D.
inline double get_axis_ticklength(GObject_tag* axes) {
    const AxesData& data = axesDataOf(axes);
    return data.tickLength[data.dimension == 2 ? 0 : 1];
}
inline bool axis_x_on_top(const GObject_tag* axes) { return axesDataOf(axes).xAxisLocation == X_AXIS_TOP; }
inline bool axis_y_on_right(const GObject_tag* axes) { return axesDataOf(axes).yAxisLocation == Y_AXIS_RIGHT; }
// There is no ZAxisLocation.
inline bool axis_z_on_far_side(const GObject_tag*) { return false; }
inline int get_axis_CameraUpVectorMode(GObject_tag* axes) { return axesDataOf(axes).cameraUpVectorMode; }
inline int get_axis_CameraPositionMode(GObject_tag* axes) { return axesDataOf(axes).cameraPositionMode; }
inline int get_axis_CameraTargetMode(GObject_tag* axes) { return axesDataOf(axes).cameraTargetMode; }
inline int get_axis_CameraViewAngleMode(GObject_tag* axes) { return axesDataOf(axes).cameraViewAngleMode; }
inline int get_axis_TickDirMode(GObject_tag* axes) { return axesDataOf(axes).tickDirMode; }
inline int get_axis_DataAspectRatioMode(GObject_tag* axes) { return axesDataOf(axes).dataAspectRatioMode; }
inline int get_axis_PlotBoxAspectRatioMode(GObject_tag* axes) { return axesDataOf(axes).plotBoxAspectRatioMode; }
inline UnitPos* get_axis_position_unitpos(GObject_tag* axes) { return &axesDataOf(axes).position; }
inline UnitPos* get_axis_outerposition_unitpos(GObject_tag* axes) { return &axesDataOf(axes).outerPosition; }
inline void set_axis_aspectratio(GObject_tag* axes, double a, double b) {
    double* pair = axesDataOf(axes).aspectRatio;
    pair[0] = a;
    pair[1] = b;
}
inline const LineStyleList* get_axis_linestyleorder(GObject_tag* axes) { return axesDataOf(axes).lineStyleOrder.get(); }
inline const ColorList* get_axis_colororder(GObject_tag* axes) { return axesDataOf(axes).colorOrder.get(); }
inline const double* get_axis_RenderLimits(GObject_tag* axes) { return GetArdRenderLimits(axes); }
inline RenderLightList* get_axis_render_lights(GObject_tag* axes) { return &axesDataOf(axes).renderLights; }
inline RenderViewInfo* get_axis_render_view(GObject_tag* axes) { return &axesDataOf(axes).renderView; }
inline RenderMaterial* get_axis_render_material(GObject_tag* axes) { return &axesDataOf(axes).renderMaterial; }
inline double* get_axis_lighting_scratch(GObject_tag* axes) { return axesDataOf(axes).lightingScratch; }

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
const double* get_axis_RenderScale(GObject_tag* axes);   // for x, y and z
const double* get_axis_RenderOffset(GObject_tag* axes);  // for x, y and z
const gui_objects::Matrix4x4d* get_axis_RenderTransform(GObject_tag* axes);
const gui_objects::Matrix4x4d* get_axis_InverseRenderTransform(GObject_tag* axes);

namespace qv::axes {

// Runs an update pass and returns the record.
AxesData& updatedDataOf(GObject_tag* axes);

}  // namespace qv::axes
