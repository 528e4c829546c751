// The transforms from data to pixels: the camera in the unit cube of the plot box, the chain of matrices, and the
// stack that nested transform objects put on top.
//
// data value -> axis coordinate (log10 on log axes) -> render coordinate (/ renderScale - renderOffset)
//            -> unit cube (normalizing) -> camera space (view) -> plane (projection) -> pixels (viewPort)
#pragma once

#include <optional>
#include <vector>

#include "include/internal/axes_services.h"
#include "platform/geometry/geometry.h"

struct AxisRenderData;
struct GObject_tag;

struct TransformBlock {
    GObject_tag* axes;
    AxisRenderData* renderData;                      // the owner of this block
    double projectedWidth = 0, projectedHeight = 0;  // of the plot box, before the view angle
    double renderOffset[3] = {}, renderScale[3] = {1, 1, 1};
    gui_objects::Matrix4x4d normalizing;
    gui_objects::Matrix4x4d render;         // render coordinates to pixels, the stack included
    gui_objects::Matrix4x4d inverseRender;  // under perspective see pixelToRenderCoordinates
    gui_objects::Matrix4x4d view, projection;
    gui_objects::Matrix4x4d normRender;  // unit cube to pixels
    gui_objects::Matrix4x4d viewPort;
    gui_objects::Point3d cameraTarget, cameraPosition, cameraUpVector;  // in the unit cube
    int axisFlags[3] = {};  // log axes, as the normalizing step reported them
    // Whether the view angle refers to the width of the axes or to its height. The automatic angle decides it; empty
    // until then.
    std::optional<bool> isFittedToWidth;
    std::vector<gui_objects::Matrix4x4d> stack;

    TransformBlock(GObject_tag* axes, AxisRenderData* renderData) : axes(axes), renderData(renderData) {}
};

// Recomputes the whole block from the properties of the axes. A step that fails warns and clears `renderable`.
void computeTransform(TransformBlock&);

namespace qv::axes {

// Pushes the matrix of one transform object until the end of the scope.
class NestedTransform {
public:
    NestedTransform(TransformBlock& block, const double* sixteenValues);
    ~NestedTransform();
    NestedTransform(const NestedTransform&) = delete;

private:
    TransformBlock& block_;
    size_t depth_;
};

// Empties the stack until the end of the scope.
class WithoutTransforms {
public:
    explicit WithoutTransforms(TransformBlock& block);
    ~WithoutTransforms();
    WithoutTransforms(const WithoutTransforms&) = delete;

private:
    TransformBlock& block_;
    std::vector<gui_objects::Matrix4x4d> stack_;
};

// Returns the render coordinates of a pixel with a known depth; NaN if there are none.
gui_objects::Point3d pixelToRenderCoordinates(const TransformBlock&, double x, double y, double depth);

}  // namespace qv::axes
