#include "axes/properties/accessors.h"

#include <algorithm>

#include "axes/axis_render_data.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "object_model/object_ref.h"
#include "platform/window/drawing/rectangles.h"

using qv::axes::updatedDataOf;

namespace qv::axes {

AxesData& updatedDataOf(GObject_tag* axes) {
    const ObjectRef ref(axes);
    updateAxisRenderData(axes);
    if (!ref.record() || !axes->privateData) dqErrorMsgIdAndTxt("ZEVRA:qv:axes:BadAxesHandle", "Invalid axes handle");
    return axesDataOf(axes);
}

WorkingFonts::WorkingFonts(GObject_tag* axes) : data_(axes), font_(data_->font), expFont_(data_->expFont) {}
WorkingFonts::~WorkingFonts() {
    if (data_->font.isEqual(font_)) data_->font = font_;  // else a listener has set it meanwhile
    if (data_->expFont.isEqual(expFont_)) data_->expFont = expFont_;
}

}  // namespace qv::axes

// As stored
int get_axis_dimension(GObject_tag* axes) { return axesDataOf(axes).dimension; }
const dqFont* get_axis_font(GObject_tag* axes) { return &axesDataOf(axes).font; }
const dqFont* get_axis_exp_font(GObject_tag* axes) { return &axesDataOf(axes).expFont; }
int get_axis_units(GObject_tag* axes) { return axesDataOf(axes).position.getUnits(); }
int get_axis_dir(GObject_tag* axes, int axis) { return axesDataOf(axes).direction[axis]; }
int get_axis_xdir(GObject_tag* axes) { return get_axis_dir(axes, 0); }
int get_axis_ydir(GObject_tag* axes) { return get_axis_dir(axes, 1); }
int get_axis_scale(GObject_tag* axes, int axis) { return axesDataOf(axes).scale[axis]; }
const int* get_axis_scales(GObject_tag* axes) { return axesDataOf(axes).scale; }
GObject_tag* get_axis_label_child(GObject_tag* axes, int label) { return axesDataOf(axes).labelChildren[label]; }
int get_axis_label_index(GObject_tag* text) {
    GObject_tag* parent = ggo_parent(text);
    if (!parent || parent->classId != AXES_object || !parent->privateData) return -1;
    const auto& labels = axesDataOf(parent).labelChildren;
    const auto* found = std::find(std::begin(labels), std::end(labels), text);
    return found == std::end(labels) ? -1 : static_cast<int>(found - labels);
}
const Color_tag* get_axis_color(GObject_tag* axes) { return axesDataOf(axes).color.get(); }
const Color_tag* get_axis_AmbientLightColor(GObject_tag* axes) { return axesDataOf(axes).ambientLightColor.get(); }
const Color_tag* get_axis_xyz_color(GObject_tag* axes, int axis) { return axesDataOf(axes).axisColors[axis].get(); }
const ColorPtr* get_axis_xyz_colors(GObject_tag* axes) { return axesDataOf(axes).axisColors; }
const double* get_axis_view(GObject_tag* axes) { return axesDataOf(axes).view; }
int get_axis_nextplot(GObject_tag* axes) { return axesDataOf(axes).nextPlot; }
int get_axis_layer(GObject_tag* axes) { return axesDataOf(axes).layer; }
int get_axis_drawmode(GObject_tag* axes) { return axesDataOf(axes).drawMode; }
int get_axis_box(GObject_tag* axes) { return axesDataOf(axes).box; }
int get_axis_projection(GObject_tag* axes) { return axesDataOf(axes).projection; }
bool get_axis_contentsvisible(GObject_tag* axes) { return axesDataOf(axes).contentsVisible != 0; }
int get_axis_grid(GObject_tag* axes, int axis) { return axesDataOf(axes).grid[axis]; }
int get_axis_minor_grid(GObject_tag* axes, int axis) { return axesDataOf(axes).minorGrid[axis]; }
int get_axis_minor_tick(GObject_tag* axes, int axis) { return axesDataOf(axes).minorTick[axis]; }
int get_axis_tickmode(GObject_tag* axes, int axis) { return axesDataOf(axes).tickMode[axis]; }
int get_axis_ticklabelmode(GObject_tag* axes, int axis) { return axesDataOf(axes).tickLabelMode[axis]; }
int get_axis_limmode(GObject_tag* axes, int axis) { return axesDataOf(axes).limitMode[axis]; }
int get_axis_gridlinestyle(GObject_tag* axes) { return axesDataOf(axes).gridLineStyle; }
int get_axis_minorgridlinestyle(GObject_tag* axes) { return axesDataOf(axes).minorGridLineStyle; }
double get_axis_linewidth(GObject_tag* axes) { return axesDataOf(axes).lineWidth; }
double get_axis_ticklength(GObject_tag* axes) {
    const AxesData& data = axesDataOf(axes);
    return data.tickLength[data.dimension == 2 ? 0 : 1];
}
bool axis_x_on_top(GObject_tag* axes) { return axesDataOf(axes).xAxisLocation == X_AXIS_TOP; }
bool axis_y_on_right(GObject_tag* axes) { return axesDataOf(axes).yAxisLocation == Y_AXIS_RIGHT; }
bool axis_z_on_far_side(GObject_tag*) { return false; }
int get_axis_CameraUpVectorMode(GObject_tag* axes) { return axesDataOf(axes).cameraUpVectorMode; }
int get_axis_CameraPositionMode(GObject_tag* axes) { return axesDataOf(axes).cameraPositionMode; }
int get_axis_CameraTargetMode(GObject_tag* axes) { return axesDataOf(axes).cameraTargetMode; }
int get_axis_CameraViewAngleMode(GObject_tag* axes) { return axesDataOf(axes).cameraViewAngleMode; }
int get_axis_TickDirMode(GObject_tag* axes) { return axesDataOf(axes).tickDirMode; }
int get_axis_DataAspectRatioMode(GObject_tag* axes) { return axesDataOf(axes).dataAspectRatioMode; }
int get_axis_PlotBoxAspectRatioMode(GObject_tag* axes) { return axesDataOf(axes).plotBoxAspectRatioMode; }
UnitPos* get_axis_position_unitpos(GObject_tag* axes) { return &axesDataOf(axes).position; }
UnitPos* get_axis_outerposition_unitpos(GObject_tag* axes) { return &axesDataOf(axes).outerPosition; }
void set_axis_aspectratio(GObject_tag* axes, double a, double b) {
    double* pair = axesDataOf(axes).aspectRatio;
    pair[0] = a;
    pair[1] = b;
}
const LineStyleList* get_axis_linestyleorder(GObject_tag* axes) { return axesDataOf(axes).lineStyleOrder.get(); }
const ColorList* get_axis_colororder(GObject_tag* axes) { return axesDataOf(axes).colorOrder.get(); }
const double* get_axis_RenderLimits(GObject_tag* axes) { return GetArdRenderLimits(axes); }
RenderLightList* get_axis_render_lights(GObject_tag* axes) { return &axesDataOf(axes).renderLights; }
RenderViewInfo* get_axis_render_view(GObject_tag* axes) { return &axesDataOf(axes).renderView; }
RenderMaterial* get_axis_render_material(GObject_tag* axes) { return &axesDataOf(axes).renderMaterial; }
double* get_axis_lighting_scratch(GObject_tag* axes) { return axesDataOf(axes).lightingScratch; }
int get_axis_light_count(GObject_tag* axes) { return axesDataOf(axes).lightCount; }
void set_axis_light_count(GObject_tag* axes, int count) { axesDataOf(axes).lightCount = count; }

// After an update pass
const double* get_axis_lim(GObject_tag* axes, int axis) { return updatedDataOf(axes).limits[axis]; }
const double* get_axis_xlim(GObject_tag* axes) { return get_axis_lim(axes, 0); }
const double* get_axis_ylim(GObject_tag* axes) { return get_axis_lim(axes, 1); }
const zkrect* get_axis_smallbounds(GObject_tag* axes) { return &updatedDataOf(axes).renderData->plotBoxRect; }
int get_axis_draw_sort_mode(GObject_tag* axes) { return updatedDataOf(axes).renderData->sortMode; }
const Real_point3* get_axis_CameraUpVector(GObject_tag* axes) { return &updatedDataOf(axes).cameraUpVector; }
const Real_point3* get_axis_CameraPosition(GObject_tag* axes) { return &updatedDataOf(axes).cameraPosition; }
const Real_point3* get_axis_CameraTarget(GObject_tag* axes) { return &updatedDataOf(axes).cameraTarget; }
double get_axis_CameraViewAngle(GObject_tag* axes) { return updatedDataOf(axes).cameraViewAngle; }
const Real_point3* get_axis_DataAspectRatio(GObject_tag* axes) { return &updatedDataOf(axes).dataAspectRatio; }
const Real_point3* get_axis_PlotBoxAspectRatio(GObject_tag* axes) { return &updatedDataOf(axes).plotBoxAspectRatio; }
int get_axis_TickDir(GObject_tag* axes) { return updatedDataOf(axes).tickDir; }
int get_axis_WarpToFill(GObject_tag* axes) { return updatedDataOf(axes).warpToFill; }
int get_axis_ActivePositionProperty(GObject_tag* axes) { return updatedDataOf(axes).activePositionProperty; }
const double* get_axis_RenderScale(GObject_tag* axes) { return updatedDataOf(axes).renderData->transforms.renderScale; }
const double* get_axis_RenderOffset(GObject_tag* axes) {
    return updatedDataOf(axes).renderData->transforms.renderOffset;
}
const gui_objects::Matrix4x4d* get_axis_RenderTransform(GObject_tag* axes) {
    return &updatedDataOf(axes).renderData->transforms.render;
}
const gui_objects::Matrix4x4d* get_axis_InverseRenderTransform(GObject_tag* axes) {
    return &updatedDataOf(axes).renderData->transforms.inverseRender;
}

zkrect get_axis_capture_rect(GObject_tag* axes) {
    zkrect rect = qv::axes::plotBoxCornerBounds(*updatedDataOf(axes).renderData);
    ++rect.right;
    ++rect.bottom;
    const zkrect* figure = gf_PixelPosition(get_parent_figure(axes));
    if (!figure) return rect;
    return {std::max(rect.top, 0), std::max(rect.left, 0), std::min(rect.bottom, figure->bottom - figure->top),
            std::min(rect.right, figure->right - figure->left)};
}
