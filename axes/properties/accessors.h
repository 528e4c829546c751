// What higher folders read from the record of an axes. None of the functions checks the class of its argument. Those
// for lower folders are in include/internal/axes_services.h, those of the render data in axis_render_data.h.
//
// The sources of axes/ read the record itself, through an AxesDataHold where a listener may delete the axes meanwhile.
#pragma once

#include "axes/axes_data.h"
#include "include/axes.h"
#include "include/internal/axes_services.h"

// As stored
inline int get_axis_dir(GObject_tag* axes, int axis) { return axesDataOf(axes).direction[axis]; }
// Returns null if the label has not been created yet.
inline GObject_tag* get_axis_label_child(GObject_tag* axes, int label) { return axesDataOf(axes).labelChildren[label]; }
inline const double* get_axis_view(GObject_tag* axes) { return axesDataOf(axes).view; }
inline int get_axis_nextplot(GObject_tag* axes) { return axesDataOf(axes).nextPlot; }
// Returns the length for the present view, flat or 3-D.
inline double get_axis_ticklength(GObject_tag* axes) {
    const AxesData& data = axesDataOf(axes);
    return data.tickLength[data.dimension == 2 ? 0 : 1];
}
inline int get_axis_CameraUpVectorMode(GObject_tag* axes) { return axesDataOf(axes).cameraUpVectorMode; }
inline const LineStyleList* get_axis_linestyleorder(GObject_tag* axes) { return axesDataOf(axes).lineStyleOrder.get(); }
inline const ColorList* get_axis_colororder(GObject_tag* axes) { return axesDataOf(axes).colorOrder.get(); }
inline RenderLightList* get_axis_render_lights(GObject_tag* axes) { return &axesDataOf(axes).renderLights; }
inline RenderViewInfo* get_axis_render_view(GObject_tag* axes) { return &axesDataOf(axes).renderView; }
inline RenderMaterial* get_axis_render_material(GObject_tag* axes) { return &axesDataOf(axes).renderMaterial; }

// After an update pass. They raise the error for an invalid handle when a listener deleted the axes during it.
const double* get_axis_lim(GObject_tag* axes, int axis);
zkrect get_axis_capture_rect(GObject_tag* axes);  // what a picture of the axes shows, in window pixels
const Real_point3* get_axis_CameraUpVector(GObject_tag* axes);

namespace qv::axes {

// Runs an update pass and returns the record.
AxesData& updatedDataOf(GObject_tag* axes);

}  // namespace qv::axes
