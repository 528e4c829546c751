/*
 * Answers questions about an axes from its record, in two ways. Plain reads return what is stored
 * at the moment, even if a change is still waiting to be worked out. Reads of computed values go
 * through updatedDataOf, which runs an update pass first and so may run listeners, after which
 * pointers the caller holds to the axes can be stale.
 */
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
    // The reference is tested first because a listener may have deleted the axes during the pass,
    // and then even reading its privateData would touch freed memory.
    if (!ref.record() || !axes->privateData) dqErrorMsgIdAndTxt("ZEVRA:qv:axes:BadAxesHandle", "Invalid axes handle");
    return axesDataOf(axes);
}

}  // namespace qv::axes

// As stored
int get_axis_dimension(GObject_tag* axes) { return axesDataOf(axes).dimension; }
const dqFont* get_axis_font(GObject_tag* axes) { return &axesDataOf(axes).font; }
const dqFont* get_axis_exp_font(GObject_tag* axes) { return &axesDataOf(axes).expFont; }
int get_axis_units(GObject_tag* axes) { return axesDataOf(axes).position.getUnits(); }
int get_axis_xdir(GObject_tag* axes) { return get_axis_dir(axes, DIM_X); }
int get_axis_ydir(GObject_tag* axes) { return get_axis_dir(axes, DIM_Y); }
int get_axis_scale(GObject_tag* axes, int axis) { return axesDataOf(axes).scale[axis]; }
int get_axis_label_index(GObject_tag* text) {
    GObject_tag* parent = ggo_parent(text);
    if (!parent || parent->classId != AXES_object || !parent->privateData) return notALabel;
    const auto& labels = axesDataOf(parent).labelChildren;
    // Labels are matched by identity, so the result is the position in labelChildren; a text that
    // is in an axes but not in that array gives notALabel.
    const auto* found = std::find(std::begin(labels), std::end(labels), text);
    return found == std::end(labels) ? notALabel : static_cast<int>(found - labels);
}
const Color_tag* get_axis_color(GObject_tag* axes) { return axesDataOf(axes).color.get(); }
bool get_axis_contentsvisible(GObject_tag* axes) { return axesDataOf(axes).contentsVisible != 0; }
int get_axis_light_count(GObject_tag* axes) { return axesDataOf(axes).lightCount; }
void set_axis_light_count(GObject_tag* axes, int count) { axesDataOf(axes).lightCount = count; }

// After an update pass
const double* get_axis_lim(GObject_tag* axes, int axis) { return updatedDataOf(axes).limits[axis]; }
const double* get_axis_xlim(GObject_tag* axes) { return get_axis_lim(axes, DIM_X); }
const double* get_axis_ylim(GObject_tag* axes) { return get_axis_lim(axes, DIM_Y); }
const zkrect* get_axis_smallbounds(GObject_tag* axes) { return &updatedDataOf(axes).renderData->plotBoxRect; }
ChildOrder get_axis_draw_sort_mode(GObject_tag* axes) { return updatedDataOf(axes).renderData->sortMode; }
const Real_point3* get_axis_CameraUpVector(GObject_tag* axes) { return &updatedDataOf(axes).cameraUpVector; }

zkrect get_axis_capture_rect(GObject_tag* axes) {
    zkrect rect = qv::axes::plotBoxCornerBounds(*updatedDataOf(axes).renderData);
    // Right and bottom grow by one pixel before the clipping, so the result still ends at the
    // window edge: in a window 400 pixels wide, a corner at 400 becomes 401 and is cut back to
    // 400.
    ++rect.right;
    ++rect.bottom;
    const zkrect* figure = gf_PixelPosition(get_parent_figure(axes));
    if (!figure) return rect;
    return {std::max(rect.top, 0), std::max(rect.left, 0), std::min(rect.bottom, figure->bottom - figure->top),
            std::min(rect.right, figure->right - figure->left)};
}
