// The camera and the matrices of an axes. The adapters hand its properties to the geometry library and store
// what the library computes while a Mode is auto.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "axes/axis_render_data.h"
#include "axes/properties/automatic_values.h"
#include "axes/transform_block.h"
#include "platform/core/core.h"

using namespace gui_objects;

namespace {

// Computes the matrices that take data through a normalized box and the camera to pixels, and back
// again. computeTransform() runs placeCamera(), project() and computeRenderTransform() in this
// order, and each step reads what the one before has left in the TransformBlock. The library sees
// the block and the axes through small adapters, which also write automatic camera values back to
// the axes. Nested transforms live on a stack in the block; changing it recomputes render and
// inverseRender alone, while camera and projection stay.
constexpr const char* cannotShowLimits = "Axes limits too large.  Not rendering...";

// The computation goes on after a warning; only the flag keeps the axes from being drawn. It is
// never set to true here, so the caller has to do that before computeTransform(). The text is
// passed as an argument, so a percent sign in it has no effect.
void warnAndLeaveUndrawn(TransformBlock& block, const char* identifier, const char* text) {
    dqWarningMsgIdAndTxt(identifier, "%s", text);
    block.renderData->renderable = false;
}

Real_point3 plain(const Point3d& p) { return {p.x, p.y, p.z}; }

// The inputs are copied at construction and the results go straight into the block. Later steps
// depend on them: AxisAutoCameraModesThingy reads the flags and computeRenderTransform() the
// offsets.
struct TransformMakeNormalizingTransformThingy : data_space_utils::TransformProxy {
    TransformBlock& block;

    TransformMakeNormalizingTransformThingy(TransformBlock& block, const AxesData& axes) : block(block) {
        for (int i = 0; i < axisCount; ++i) {
            low[i] = block.renderData->renderLimits[i][0];
            high[i] = block.renderData->renderLimits[i][1];
            log[i] = axes.scale[i] == SCALE_LOG;
            reverse[i] = axes.direction[i] == DIRECTION_REVERSE;
        }
    }
    void setScale(int axis, double value) override { block.renderScale[axis] = value; }
    void setOffset(int axis, double value) override { block.renderOffset[axis] = value; }
    void setAxisFlag(int axis, bool value) override { block.axisFlags[axis] = value; }
};

struct AxisAutoCameraModesThingy : camera_utils::CameraModeProxy {
    GObject_tag* object;
    const AxesData& axes;

    // The flags must already be set, so this adapter can be built only after
    // makeNormalizingTransform() has run. Limits and flags are copies, whereas the camera getters
    // read the axes at the time of the call.
    AxisAutoCameraModesThingy(const TransformBlock& block, const AxesData& axes) : object(block.axes), axes(axes) {
        for (int i = 0; i < axisCount; ++i) {
            low[i] = block.renderData->renderLimits[i][0];
            high[i] = block.renderData->renderLimits[i][1];
            flag[i] = block.axisFlags[i] == 1;
        }
    }
    bool isTargetAuto() override { return axes.cameraTargetMode == MODE_AUTO; }
    bool isPositionAuto() override { return axes.cameraPositionMode == MODE_AUTO; }
    bool isUpVectorAuto() override { return axes.cameraUpVectorMode == MODE_AUTO; }
    bool is2D() override { return axes.dimension == 2; }
    void setTarget(const Point3d& p) override { writeback_axis_CameraTarget(object, plain(p)); }
    void setPosition(const Point3d& p) override { writeback_axis_CameraPosition(object, plain(p)); }
    void setUpVector(const Point3d& p) override { writeback_axis_CameraUpVector(object, plain(p)); }
    Point3d getPosition() override { return axes.cameraPosition; }
    Point3d getTarget() override { return axes.cameraTarget; }
    Vector3d getUpVector() override { return Vector3d(Point3d(axes.cameraUpVector)); }
    Point3d getPlotBoxAspectRatio() override { return axes.plotBoxAspectRatio; }
    void setView(double azimuth, double elevation) override { set_axis_view_values(object, azimuth, elevation); }
    double getAzimuth() override { return axes.view[0]; }
    double getElevation() override { return axes.view[1]; }
    bool isReversed(int axis) override { return axes.direction[axis] == DIRECTION_REVERSE; }
};

// Receives the camera in the coordinates of the normalized box. It goes into the block, so the
// camera properties of the axes keep their data coordinates.
struct MyCameraPositionProxy : camera_utils::CameraPositionProxy {
    TransformBlock& block;

    explicit MyCameraPositionProxy(TransformBlock& block) : block(block) {}
    void setTarget(const Point3d& p) override { block.cameraTarget = p; }
    void setPosition(const Point3d& p) override { block.cameraPosition = p; }
    void setUpVector(const Point3d& p) override { block.cameraUpVector = p; }
};

struct QVViewPortTransformProxy : camera_utils::ViewPortTransformProxy {
    const TransformBlock& block;
    const AxesData& axes;

    QVViewPortTransformProxy(const TransformBlock& block, const AxesData& axes) : block(block), axes(axes) {}
    Rectangle2d getPositionRect() override {
        const zkrect& r = block.renderData->positionRect;
        return {double(r.left), double(r.top), double(r.right), double(r.bottom)};
    }
    Matrix4x4d getProjection() override { return block.projection; }
    Matrix4x4d getView() override { return block.view; }
    bool keepsProportions() override { return !axes.warpToFill; }
    bool isViewAngleAuto() override { return axes.cameraViewAngleMode == MODE_AUTO; }
    // project() has always chosen a side before it uses this adapter; false merely covers an unset
    // value.
    bool isFittedToWidth() override { return block.isFittedToWidth.value_or(false); }
};

void placeCamera(TransformBlock& block, const AxesData& axes) {
    TransformMakeNormalizingTransformThingy limits(block, axes);
    block.normalizing = data_space_utils::makeNormalizingTransform(limits);
    try {
        AxisAutoCameraModesThingy camera(block, axes);
        // The automatic values must be settled before the camera is converted below, which reads
        // target, position and up vector through the same adapter.
        camera_utils::setAutoCameraModes(camera);
        MyCameraPositionProxy inCube(block);
        camera_utils::transformCameraParameters(inCube, camera);
    } catch (const camera_utils::BadLimitsException&) {
        warnAndLeaveUndrawn(block, "ZEVRA:qv:transform:computeTransform:AxesLimitsTooLarge1", cannotShowLimits);
    }
    try {
        block.view = camera_utils::makeViewTransform(block.cameraPosition, block.cameraTarget,
                                                     Vector3d(block.cameraUpVector), axes.plotBoxAspectRatio);
    } catch (const Tavrin::QException&) {
        // After a warning about the limits, a second one about the camera would only mislead.
        if (!block.renderData->renderable) return;
        warnAndLeaveUndrawn(block, "ZEVRA:qv:transform:CameraTargetAndPositionEqual",
                            "Camera Target and Camera Position are equal... not rendering\n");
        // The failed call has left block.view as it was. If position and target were equal, the
        // distance that project() computes is now 1 instead of 0.
        block.cameraPosition.z += 1;  // without a distance, the next steps would warn about the limits
    }
}

// Element (4, 3), counted from 1, is m[11] in the column-wise storage. project() sets it to 1 for
// perspective, and the identity has 0 there.
bool isPerspective(const TransformBlock& block) { return block.projection.get(4, 3) == 1; }

// Only what lies in front of the camera. It is never all of the box if the camera is inside.
void measureProjectedBox(TransformBlock& block) {
    const Matrix4x4d flat = block.projection * block.view;
    // Row r of column c, counted from 0, is at m[r + 4 * c], so m[3], m[7], m[11] and m[15] form
    // the row that yields w.
    const double* m = flat.getPointer();
    double width = 0, height = 0;
    for (int k = 0; k < 8; ++k) {
        double x = k >> 2 & 1, y = k >> 1 & 1, z = k & 1;
        double w = m[3] * x + m[7] * y + m[11] * z + m[15];  // under perspective negative in front
        // Written as a negation so that a w of 0 or NaN is skipped as well, not just a corner
        // behind the camera.
        if (isPerspective(block) && !(w < 0)) continue;
        width = std::max(width, std::abs((m[0] * x + m[4] * y + m[8] * z + m[12]) / w));
        height = std::max(height, std::abs((m[1] * x + m[5] * y + m[9] * z + m[13]) / w));
    }
    // The loop finds the largest distance from the line of sight, so the full extent is twice
    // that. If no corner lies in front, both extents are 0, and the angle of 0 that follows is not
    // stored by project().
    block.projectedWidth = 2 * width;
    block.projectedHeight = 2 * height;
}

bool isBoundByWidth(const TransformBlock& block) {
    const zkrect& place = block.renderData->positionRect;
    double width = std::max(double(place.right) - place.left, 1.0);
    double height = std::max(double(place.bottom) - place.top, 1.0);
    // Compares the pixels available per unit on both sides; the smaller number is the tighter fit.
    // A place of 400 by 300 and a box of 2 by 1 give 300 > 200, so the width decides. The minimum
    // of 1 pixel keeps an empty place from giving 0.
    return std::abs(height / block.projectedHeight) > std::abs(width / block.projectedWidth);
}

// Returns the smallest view angle that contains the plot box, in degrees.
double fittingViewAngle(const TransformBlock& block, bool perspective, double distance) {
    // The side must have been chosen. Under perspective the extent is already divided by the
    // distance, so half of it is the tangent of half the angle. Otherwise the distance comes in
    // here: an extent of 2 at distance 1 gives 2 * atan(1), which is 90 degrees.
    double extent = *block.isFittedToWidth ? block.projectedWidth : block.projectedHeight;
    return 2 * muFdlibm_atan(perspective ? 0.5 * extent : extent / (2 * distance)) * 180 / std::numbers::pi;
}

void project(TransformBlock& block, const AxesData& axes) {
    const bool perspective = axes.projection == PROJECTION_PERSPECTIVE;
    const double distance = (block.cameraPosition - block.cameraTarget).length();
    // The projection starts from the identity each time, because the box has to be measured
    // without the scale that the previous pass put into m[0] and m[5].
    block.projection = Matrix4x4d();
    double* m = block.projection.getPointer();
    if (perspective) {  // w becomes the distance along the line of sight
        m[11] = 1;
        m[15] = 0;
    }
    measureProjectedBox(block);
    // A view angle that was set keeps referring to the same side, so that the plot does not jump when the figure is
    // resized.
    const bool isAutomatic = axes.cameraViewAngleMode == MODE_AUTO;
    if (isAutomatic || !block.isFittedToWidth) block.isFittedToWidth = isBoundByWidth(block);
    if (isAutomatic) {
        double angle = fittingViewAngle(block, perspective, distance);
        // An angle that is zero, infinite or NaN is dropped, and the axes keeps the one it had.
        if (std::isfinite(angle) && angle > 0) writeback_axis_CameraViewAngle(block.axes, angle);
    }
    // Reads the angle after the write above, through the reference to the axes. Dividing by 360
    // halves the angle while converting it: 90 degrees give tan(45 degrees) = 1, hence a scale of
    // 0.5 under perspective and of 0.25 without it at distance 2.
    double halfWidth = muFdlibm_tan(axes.cameraViewAngle * std::numbers::pi / 360);
    double scale = 1 / (2 * halfWidth * (perspective ? 1 : distance));
    m[0] *= scale;
    m[5] *= scale;

    try {
        QVViewPortTransformProxy adapter(block, axes);
        Matrix4x4d viewPort;
        Rectangle2i plotBox;
        // Local variables take the result, so when the library returns false or throws, the block
        // keeps its former viewport and plot box.
        if (camera_utils::makeViewPortTransform(viewPort, plotBox, adapter)) {
            block.viewPort = viewPort;
            block.renderData->plotBoxRect = withinReach(plotBox);  // a tiny view angle makes it huge
        }
    } catch (const camera_utils::BadLimitsException&) {
        warnAndLeaveUndrawn(block, "ZEVRA:qv:transform:computeTransform:AxesLimitsTooLarge2", cannotShowLimits);
    }
    // The product applies from right to left: view, projection, viewport. It is also formed after
    // a warning, from whatever the block holds.
    block.normRender = block.viewPort * block.projection * block.view;
}

// A last row of 0 0 0 w only scales. Depths are not divided by w, so the other rows are.
Matrix4x4d withoutCommonFactor(Matrix4x4d matrix) {
    double* m = matrix.getPointer();
    const double w = m[15];
    // A matrix with a perspective row, or with a w of 0 or 1, is returned unchanged. A last row of
    // 0 0 0 2 turns a translation of 6 into 3 and w into 1.
    const bool scales = m[3] == 0 && m[7] == 0 && m[11] == 0 && w != 0 && w != 1;
    for (int i = 0; i < 16 && scales; ++i) m[i] /= w;
    return matrix;
}

// Computes the matrices that depend on the stack.
void computeRenderTransform(TransformBlock& block) {
    block.render = block.normRender * block.normalizing;
    if (!block.stack.empty()) {
        // Stacked matrices act on axis coordinates, which are render coordinates plus the offset.
        const double* offset = block.renderOffset;
        // Read from right to left: add the offset, apply the top of the stack, take the offset
        // away. With an offset of 10 and a scaling by 2, render coordinate 1 becomes 11, then 22,
        // then 12.
        block.render = block.render * Matrix4x4d::createTranslation(-offset[0], -offset[1], -offset[2]) *
                       block.stack.back() * Matrix4x4d::createTranslation(offset[0], offset[1], offset[2]);
    }
    block.inverseRender = block.render;
    if (isPerspective(block)) {
        // Depth and w are both proportional to the distance, so the matrix itself has no inverse. With a row
        // that only keeps the fourth coordinate it has one, and nothing is lost.
        double* m = block.inverseRender.getPointer();
        // These four elements are the third row, which now always yields 1.
        // pixelToRenderCoordinates() therefore has to pass 1 as the third coordinate.
        m[2] = m[6] = m[10] = 0;
        m[14] = 1;
    }
    block.inverseRender.invert();
}

}  // namespace

void computeTransform(TransformBlock& block) {
    const AxesData& axes = axesDataOf(block.axes);
    placeCamera(block, axes);
    project(block, axes);
    computeRenderTransform(block);
}

// Repeats the top, so that a following multiplyTransform() changes the copy and a pop brings the
// old matrix back. An empty stack stays empty, since multiplyTransform() then adds the first entry
// itself.
void pushTransform(TransformBlock& block) {
    if (!block.stack.empty()) block.stack.push_back(Matrix4x4d(block.stack.back()));
}

void multiplyTransform(TransformBlock& block, const double* sixteenValues) {
    const Matrix4x4d matrix = withoutCommonFactor(Matrix4x4d(sixteenValues));
    if (block.stack.empty())
        block.stack.push_back(matrix);
    else
        block.stack.back() = block.stack.back() * matrix;
    // The top already holds the product of the outer matrices, so computeRenderTransform() needs
    // no other entry of the stack.
    computeRenderTransform(block);
}

void popTransform(TransformBlock& block) {
    if (block.stack.empty()) return;
    block.stack.pop_back();
    computeRenderTransform(block);
}

namespace qv::axes {

// The depth is taken before anything is pushed. Either the push or, on an empty stack, the
// multiplication adds an entry, so the stack ends up exactly one deeper.
NestedTransform::NestedTransform(TransformBlock& block, const double* sixteenValues)
    : block_(block), depth_(block.stack.size()) {
    pushTransform(block);
    multiplyTransform(block, sixteenValues);
}

// Pops down to the remembered depth, so entries that were added since and not removed go too.
NestedTransform::~NestedTransform() {
    while (block_.stack.size() > depth_) popTransform(block_);
}

// The swap leaves the block with an empty stack and keeps the old one here. If there was nothing
// to set aside, the matrices are still right.
WithoutTransforms::WithoutTransforms(TransformBlock& block) : block_(block) {
    stack_.swap(block.stack);
    if (!stack_.empty()) computeRenderTransform(block);
}

WithoutTransforms::~WithoutTransforms() {
    // Something may have been stacked in the meantime. Those entries end up in stack_ and vanish
    // with it, and the matrices need a new computation if either stack had entries.
    bool changes = !stack_.empty() || !block_.stack.empty();
    stack_.swap(block_.stack);
    if (changes) computeRenderTransform(block_);
}

Point3d pixelToRenderCoordinates(const TransformBlock& block, double x, double y, double depth) {
    if (!isPerspective(block)) return block.inverseRender.transform({x, y, depth});
    // Under perspective the depth is w times the sum of these two viewport elements, which gives w
    // back. With a sum of 2, a depth of 6 means w = 3, and pixel x = 10 enters the product as 30.
    double w = depth / (block.viewPort.get(3, 3) + block.viewPort.get(3, 4));
    // The pixel coordinates are multiplied by w to undo the perspective division. The 1 answers
    // the replaced third row in computeRenderTransform(), and w is the fourth coordinate.
    const double in[4] = {x * w, y * w, 1, w}, *m = block.inverseRender.getPointer();
    double out[3];
    for (int r = 0; r < 3; ++r) out[r] = m[r] * in[0] + m[4 + r] * in[1] + m[8 + r] * in[2] + m[12 + r] * in[3];
    return {out[0], out[1], out[2]};
}

}  // namespace qv::axes
