// An axes and its children, drawn into the depth buffer.
#include <algorithm>

#include "axes/axes_data.h"
#include "axes/axes_object.h"
#include "axes/drawing/child_order.h"
#include "axes/drawing/decorations.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "include/internal/render_services.h"
#include "object_model/redraw.h"
#include "platform/core/scope_end.h"
#include "platform/geometry/depth_levels.h"

namespace qv::axes {
namespace {

// Lighting works in data coordinates divided by DataAspectRatio, in which angles are true.
Triple scaled(const double* p, const Real_point3& ratio) { return {p[0] / ratio.x, p[1] / ratio.y, p[2] / ratio.z}; }

// Rebuilds the list from the visible lights. Without any the count becomes 0, and
// renderChildrenZBuffer() then skips the materials.
void gatherLights(GObject_tag* object, AxesData& axes) {
    axes.lights.clear();
    if (axes.lightCount > 0) {
        forEachChild(object, [&axes](GObject_tag* child) {
            if (child->classId != LIGHT_object || !child->visible) return;
            axes.lights.push_back({scaled(get_light_position(child), axes.dataAspectRatio), get_light_color(child),
                                   get_light_style(child)});
        });
        const Real_point3 &from = axes.cameraPosition, &to = axes.cameraTarget;
        const bool isPerspective = axes.projection == PROJECTION_PERSPECTIVE;
        // In perspective the view is the camera's position, otherwise the direction from the
        // target to the camera. A camera at (5, 0, 10) with its target at (5, 0, 0) gives (5, 0,
        // 10) or (0, 0, 10), before scaling.
        const double view[3] = {from.x - (isPerspective ? 0 : to.x), from.y - (isPerspective ? 0 : to.y),
                                from.z - (isPerspective ? 0 : to.z)};
        axes.renderView = {axes.ambientLightColor.get(), scaled(view, axes.dataAspectRatio), axes.projection};
    }
    // renderLights points into the vector, so it is set after the last push_back() and holds only
    // until the list changes.
    axes.renderLights = {axes.lights.data(), static_cast<int>(axes.lights.size())};
}

void useMaterialOf(const GObject_tag* object, RenderMaterial& material) {
    material.backFaceLighting = object->backFaceLighting;
    material.ambientStrength = object->ambientStrength;
    material.diffuseStrength = object->diffuseStrength;
    material.specularStrength = object->specularStrength;
    material.specularColorReflectance = object->specularColorReflectance;
    material.specularExponent = object->specularExponent;
}

// Only this part of the frame reaches the window. What lies outside it need not be drawn.
bool isRepainted(GObject_tag* object) {
    const ClipRegion* region = gf_InvalidRegion(get_parent_figure(object));
    return !region || region->meets(drawnBounds(object));
}

// Goes from the last child to the first, and through the children of a group before the group
// itself is rendered. The list holds ObjectRefs because a child may be deleted while the list is
// worked through; hence the repeated tests of *ref.
void renderChildrenZBuffer(AxesData& axes, GObject_tag* parent, RenderBuffer* buffer) {
    const std::vector<ObjectRef> children = childrenOf(parent);
    for (auto ref = children.rbegin(); ref != children.rend(); ++ref) {
        GObject_tag* child = ref->get();
        // Meshes that are not drawn count, too. Otherwise the others would get other depths when only a part of the
        // axes is repainted.
        if (child && (child->classId == PATCH_object || child->classId == SURFACE_object)) ++buffer->meshIndex;
        if (!child || child->eraseMode != ERASE_NORMAL || !GO_OkToRender(child, CHECK_AND_WARN)) continue;
        TransformedPtr transformed;
        if (isGroup(child)) {
            // Lives only for the recursion, so the group's transform does not reach its siblings.
            const ObjectTransform transform(*axes.renderData, child);
            renderChildrenZBuffer(axes, child, buffer);
        } else {
            transformed.reset(GO_GetTransformedData(child, wholeObject, nullptr));
        }
        if (!*ref) continue;
        if (isRepainted(child)) {
            if (axes.renderLights.count > 0) useMaterialOf(child, axes.renderMaterial);
            GO_ZBufferRenderObject(child, transformed.get(), buffer);
        }
        // Reached for children outside the repainted region as well.
        if (*ref) GO_RequestRedraw(child, REDRAW_DONE);
    }
}

void drawAxisDecorationsZBuffer(AxisRenderData& data, RenderBuffer* buffer, DecorationLayer layer) {
    const auto surface = bufferDecorationSurface(data.axes, buffer);
    // Set before the test of visibility, because the children of an invisible axes are drawn all
    // the same.
    set_drawing_projection(axesDataOf(data.axes).projection);
    if (!data.axes->visible) return;
    if (layer != DecorationLayer::inFront) drawPlotBoxFaces(data, *surface);
    drawAxisDecorations(data, *surface, layer);
}

// What is much nearer than the far side of the plot box keeps its depth. Otherwise a camera inside the box would leave
// hardly any precision for the far side.
EvenDepths evenDepthsOf(const AxisRenderData& data) {
    constexpr double widestRange = 32;
    const DepthRange box = plotBoxDepths(data);
    // The near end is at least a 32nd of the far one. For a box from 1 to 64 the larger of 1 and 2
    // is taken, for one from 10 to 64 it is 10.
    const double nearest = gui_objects::DepthLevels::before(std::max(box.nearest, box.farthest / widestRange));
    const bool isPerspective = axesDataOf(data.axes).projection == PROJECTION_PERSPECTIVE;
    return isPerspective && nearest < box.farthest ? EvenDepths{nearest, box.farthest} : unchangedDepths;
}

void drawAxes(GObject_tag* object, AxesData& axes, RenderBuffer* buffer) {
    AxisRenderData& data = *axes.renderData;
    const ObjectRef ref(object);
    growBoundsByLineWidth(data);
    if (!ref) return;
    buffer->evenDepths = evenDepthsOf(data);
    // The index is raised before a mesh is drawn, so the first gets 0. A patch, a line and a
    // surface drawn in this order see 0, 0 and 1.
    buffer->meshIndex = -1;
    // Runs after an error too, so the next user of the buffer does not inherit these depths.
    const AtScopeEnd restore([=] { buffer->evenDepths = unchangedDepths; });
    const bool isOnTop = axes.dimension == 2 && axes.layer == LAYER_TOP;
    // With Layer "top" in a flat axes the decorations are split: the background now, the rest
    // after the children. Otherwise all are drawn now.
    drawAxisDecorationsZBuffer(data, buffer, isOnTop ? DecorationLayer::background : DecorationLayer::behind);
    if (axes.contentsVisible) {
        const WithoutTransforms none(data.transforms);
        gatherLights(object, axes);
        renderChildrenZBuffer(axes, object, buffer);
    }
    if (isOnTop && ref) drawAxisDecorationsZBuffer(data, buffer, DecorationLayer::inFront);
}

}  // namespace
}  // namespace qv::axes

int axes_ZBufferRenderer(GObject_tag* axes, TransformedData*, RenderBuffer* buffer) {
    // Comes before the test below, so it is done even if nothing is drawn.
    buffer->resetLineStyle(buffer);
    if (!gf_window(get_parent_figure(axes)) || !get_axis_render_data(axes)->renderable) return 0;
    const AxesDataHold records(axes);
    // No axes starts an update pass while this lives, so the render data are not recomputed in the
    // middle of a drawing.
    const PassesHeld held;
    records->warnedOfNegativeData = false;
    qv::axes::drawAxes(axes, *records, buffer);
    return 0;
}
