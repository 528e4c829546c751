// CurrentPoint: where the line of sight through the pointer enters the plot box, and where it leaves it.
#include <cmath>
#include <limits>
#include <optional>

#include "axes/axes_data.h"
#include "axes/axes_object.h"
#include "axes/axis_render_data.h"
#include "axes/mapping/data_mapping.h"
#include "axes/update_steps.h"
#include "figure/input/input.h"
#include "object_model/object_ref.h"
#include "platform/geometry/dataspace.h"

using gui_objects::Interval;
using gui_objects::Point3d;

namespace {

struct Coordinates {  // axis coordinates: log10 on log axes
    double at[3];
    Coordinates() = default;
    explicit Coordinates(const Real_point3& p) : at{p.x, p.y, p.z} {}
};
struct PointerRay {
    // The direction is not normalized: t = 0 is the near point of the line of sight and t = 1 the
    // far one.
    Coordinates from, direction;  // from the viewer into the picture
    Coordinates pointAt(double t) const {
        Coordinates p;
        for (int i = 0; i < 3; ++i) p.at[i] = from.at[i] + t * direction.at[i];
        return p;
    }
};
struct Ends {
    Coordinates front, back;
};

bool isFinite(const Coordinates& p) {
    return std::isfinite(p.at[0]) && std::isfinite(p.at[1]) && std::isfinite(p.at[2]);
}
double product(const Coordinates& a, const Coordinates& b) {
    return a.at[0] * b.at[0] + a.at[1] * b.at[1] + a.at[2] * b.at[2];
}
Coordinates difference(const Coordinates& a, const Coordinates& b) {
    Coordinates d;
    for (int i = 0; i < 3; ++i) d.at[i] = a.at[i] - b.at[i];
    return d;
}

// In the coordinates of the ray, so that the two can be compared directly.
Interval limitsOf(const AxisRenderData& data, int axis) {
    return gui_objects::interval(data.renderLimits[axis][0], data.renderLimits[axis][1],
                                 axesDataOf(data.axes).scale[axis] == SCALE_LOG);
}

// A side of the box that the ray crosses. The coordinate on it is the exact limit, free of rounding errors.
struct Crossing {
    double t;
    int axis;
    double limit;
    Coordinates on(const PointerRay& ray) const {
        Coordinates p = ray.pointAt(t);
        p.at[axis] = limit;
        return p;
    }
};

// Cuts the ray with the pair of sides of each axis, and keeps the last entry and the first exit.
// With limits 0 to 1 on all axes, a ray from (-1, 0.5, 0.5) along (2, 0, 0) enters at t = 0.5 and
// leaves at t = 1.
std::optional<Ends> throughBox(const AxisRenderData& data, const PointerRay& ray) {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    Crossing entry{-infinity, 0, 0}, exit{infinity, 0, 0};
    for (int axis = DIM_Z; axis >= DIM_X; --axis) {
        const Interval limits = limitsOf(data, axis);
        const double from = ray.from.at[axis], step = ray.direction.at[axis];
        // Measured against the length of the axis, as a tiny step would make the quotients below
        // huge or infinite. Such a ray misses the box if it starts outside these limits; otherwise
        // this axis sets no bound.
        const bool isParallel = std::abs(step) <= 0x1p-51 * limits.length();
        if (isParallel && (from < limits.low || from > limits.high)) return std::nullopt;
        if (isParallel) continue;
        const Crossing low{(limits.low - from) / step, axis, limits.low},
            high{(limits.high - from) / step, axis, limits.high};
        // A ray that runs down the axis enters at the high limit: with limits 0 to 10, from 12 and
        // step -4, it enters at t = 0.5 and leaves at t = 3.
        const Crossing &in = step > 0 ? low : high, &out = step > 0 ? high : low;
        if (in.t > entry.t) entry = in;
        if (out.t < exit.t) exit = out;
    }
    // A ray that only touches an edge or corner has equal t and counts as a miss. An infinite t is
    // left when no axis set a bound.
    if (!(entry.t < exit.t) || std::isinf(entry.t) || std::isinf(exit.t)) return std::nullopt;
    return Ends{entry.on(ray), exit.on(ray)};
}

// Undoes the normalizing transform on a copy, then the offset and last the scale: a render
// coordinate of 0.5 with offset 1 and scale 10 gives 15.
Coordinates fromCube(const TransformBlock& block, const Point3d& p) {
    gui_objects::Matrix4x4d toRender = block.normalizing;
    toRender.invert();
    const Point3d render = toRender.transform(p);
    const double coordinates[3] = {render.x, render.y, render.z};
    Coordinates out;
    for (int i = 0; i < 3; ++i) out.at[i] = (coordinates[i] + block.renderOffset[i]) * block.renderScale[i];
    return out;
}

// For a ray that misses the box: its crossings with the planes through the camera and through its target, both normal
// to the line of sight.
std::optional<Ends> besideBox(const AxisRenderData& data, const PointerRay& ray) {
    const Coordinates camera = fromCube(data.transforms, data.transforms.cameraPosition),
                      target = fromCube(data.transforms, data.transforms.cameraTarget),
                      view = difference(target, camera);
    // Zero if the ray runs parallel to both planes. The quotients are then not finite, and the
    // result is dropped at the end.
    const double slope = product(view, ray.direction);
    const auto onPlaneOf = [&](const Coordinates& p) {
        // Solves (from + t * direction - p) * view = 0 for t. With from at z = 5, direction -8, p
        // at z = 1 and view -4 along z, t is 16 / 32 = 0.5, which is z = 1.
        return ray.pointAt(product(difference(p, ray.from), view) / slope);
    };
    const Ends ends = {onPlaneOf(camera), onPlaneOf(target)};
    return slope != 0 && isFinite(ends.front) && isFinite(ends.back) ? std::optional(ends) : std::nullopt;
}

// Keeps the old values if the pointer cannot be mapped.
void computeAxesCurrentPoint(GObject_tag* axes, Point pixel, double* frontAndBack) {
    const PixelPlaces line = gs_pixel_to_axis_space(axes, pixel.h, pixel.v, NAN);
    const PointerRay ray = {Coordinates(line.near), difference(Coordinates(line.far), Coordinates(line.near))};
    if (!isFinite(ray.from) || !isFinite(ray.direction)) return;
    const AxisRenderData& data = *get_axis_render_data(axes);
    std::optional<Ends> ends = throughBox(data, ray);
    if (!ends) ends = besideBox(data, ray);
    if (!ends) return;
    const int* scale = axesDataOf(axes).scale;
    for (int i = 0; i < 3; ++i) {
        const auto value = [&](double v) {
            // A logarithm carries no sign, so it is taken from the lower limit: limits of -100 to
            // -1 pass true here.
            return gui_objects::valueAt(v, scale[i] == SCALE_LOG, !(data.renderLimits[i][0] > 0));
        };
        // Front and back alternate: elements 0, 2 and 4 are the front point, 1, 3 and 5 the back
        // point.
        frontAndBack[2 * i] = value(ends->front.at[i]);
        frontAndBack[2 * i + 1] = value(ends->back.at[i]);
    }
}

}  // namespace

// Updates the render data before mapping the pixel, as the limits and transforms come from there.
// Returns null if the axes is deleted on the way, otherwise a pointer into the data of the axes,
// which the next call overwrites.
const double* get_axis_CurrentPoint(GObject_tag* axes) {
    const qv::ObjectRef ref(axes);
    GObject_tag* figure = get_parent_figure(axes);
    const Point pixel = figure ? get_figure_CurrentPointPixels(figure) : Point{};
    if (ref.record()) updateAxisRenderData(axes);
    if (!ref.record()) return nullptr;
    double* point = axesDataOf(axes).currentPoint;
    if (figure && get_axis_render_data(axes)->renderable) computeAxesCurrentPoint(axes, pixel, point);
    return point;
}
