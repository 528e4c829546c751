/*
 * Works out where the camera of a 3-D plot stands and builds the matrices that take the plot box
 * to the window. setAutoCameraModes fills in the automatic settings in axis coordinates, and
 * transformCameraParameters maps the camera into the unit cube. makeViewTransform turns such a
 * camera into a view matrix, which makeViewPortTransform combines with a projection to fit the box
 * into a rectangle of pixels. The state lives in the caller's proxies, which are read and written
 * through virtual calls. Limits, proportions or results that cannot be used raise
 * BadLimitsException.
 */
#include "platform/geometry/camera.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "platform/core/saturate.h"
#include "platform/geometry/dataspace.h"

namespace gui_objects::camera_utils {

BadLimitsException::BadLimitsException() : QException("ZEVRA:geometry:BadLimits", "The axes limits cannot be shown.") {}
CameraModeProxy::~CameraModeProxy() = default;
CameraPositionProxy::~CameraPositionProxy() = default;
ViewPortTransformProxy::~ViewPortTransformProxy() = default;

namespace {

constexpr double cameraDistance = 10;  // in longest sides of the box

// Gives points and vectors an index, so that the code below can loop over the axes. The
// conversions are implicit, which lets a Triple go straight to a setter that takes a Point3d.
struct Triple {
    double v[3];
    Triple(double x, double y, double z) : v{x, y, z} {}
    Triple(const Point3d& p) : v{p.x, p.y, p.z} {}
    Triple(const Vector3d& p) : v{p.x, p.y, p.z} {}
    operator Point3d() const { return {v[0], v[1], v[2]}; }
    double& operator[](int i) { return v[i]; }
    double operator[](int i) const { return v[i]; }
    bool isFinite() const { return std::isfinite(v[0]) && std::isfinite(v[1]) && std::isfinite(v[2]); }
    double length() const { return std::hypot(v[0], v[1], v[2]); }
};

Triple cross(const Triple& a, const Triple& b) {
    return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}

double dot(const Triple& a, const Triple& b) { return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]; }

// Zero stays zero.
Triple normalized(const Triple& a) {
    // A NaN length fails the comparison, so the input comes back with its NaN and the callers'
    // isFinite tests still see it.
    double length = a.length();
    return length > 0 ? Triple(a[0] / length, a[1] / length, a[2] / length) : a;
}

// The sides of the plot box, the longest one 1.
Triple boxSides(const Point3d& aspectRatio) {
    // A ratio of 2, 1, 4 gives sides 0.5, 0.25 and 1. They are tested after the division because
    // setAutoCameraModes divides by them.
    Triple sides = aspectRatio;
    double longest = std::max({sides[0], sides[1], sides[2]});
    for (double& side : sides.v) side /= longest;
    if (!std::all_of(sides.v, sides.v + 3, isUsableLength)) throw BadLimitsException();
    return sides;
}

void readLimits(const CameraModeProxy& axes, Interval (&limits)[3]) {
    for (int i = 0; i < 3; ++i) {
        limits[i] = interval(axes.low[i], axes.high[i], axes.flag[i]);
        if (!isUsableLength(limits[i].length()) || !std::isfinite(limits[i].low)) throw BadLimitsException();
    }
}

// Azimuth 0 and elevation 0 give (0, -1, 0); elevation 90 gives (0, 0, 1).
Triple viewDirection(double azimuth, double elevation) {
    SineCosine az = sineCosineOfDegrees(azimuth), el = sineCosineOfDegrees(elevation);
    return {az.sine * el.cosine, -az.cosine * el.cosine, el.sine};
}

// Callers recognise a 2-D view by whole degrees, so 89.999999999 has to become 90.
double snapped(double degrees) {
    double whole = std::round(degrees);
    return std::abs(degrees - whole) < 1e-9 ? whole : degrees;
}

// The remainder lies between -180 and 180, so angles on either side of a full turn, such as
// 359.9999999999 and 0, also count as equal.
bool isSameAngle(double a, double b) { return std::abs(std::remainder(a - b, 360)) < 1e-9; }

// toCamera: from the target to the camera, in the box.
void followCamera(CameraModeProxy& axes, const Triple& toCamera) {
    Triple direction = normalized(toCamera);
    // With the camera on its target there is no direction, and the angles stay as they are.
    if (!direction.isFinite() || direction.length() == 0) return;
    constexpr double degrees = 180 / std::numbers::pi;
    double azimuth = axes.getAzimuth();
    // Rounding can leave the component slightly above 1, for which asin would return NaN.
    double elevation = snapped(std::asin(std::clamp(direction[2], -1.0, 1.0)) * degrees);
    // Straight above or below, x and y vanish and say nothing about the azimuth, so the present
    // one is kept.
    if (std::abs(elevation) != 90) azimuth = snapped(std::atan2(direction[0], -direction[1]) * degrees);
    // 322.5 and -37.5 are the same view. Keeping the numbers the user gave also avoids rounding errors.
    if (isSameAngle(azimuth, axes.getAzimuth()) && isSameAngle(elevation, axes.getElevation())) return;
    axes.setView(azimuth, elevation);
}

}  // namespace

// The order matters: the position is built on the target, and the up vector on angles that
// followCamera may just have changed.
void setAutoCameraModes(CameraModeProxy& axes) {
    Interval limits[3];
    readLimits(axes, limits);
    Triple sides = boxSides(axes.getPlotBoxAspectRatio());
    double perSide[3];  // axis coordinates for a length of 1 in the box, negative on a reversed axis
    // Limits 0 to 50 on a side of 0.5 give 100, or -100 if the axis is reversed.
    for (int i = 0; i < 3; ++i) perSide[i] = (axes.isReversed(i) ? -1 : 1) * limits[i].length() / sides[i];

    if (axes.isTargetAuto()) {
        Triple middle(0, 0, 0);
        // Halving before adding keeps two very large limits from overflowing.
        for (int i = 0; i < 3; ++i) middle[i] = limits[i].low / 2 + limits[i].high / 2;
        axes.setTarget(middle);
    }
    if (axes.isPositionAuto()) {
        Triple position = axes.getTarget(), direction = viewDirection(axes.getAzimuth(), axes.getElevation());
        // With 100 per side, a target at 25 and a direction component of -1, the coordinate
        // becomes 25 - 10 * 100 = -975.
        for (int i = 0; i < 3; ++i) position[i] += direction[i] * cameraDistance * perSide[i];
        if (!position.isFinite()) throw BadLimitsException();
        axes.setPosition(position);
    } else {
        Triple toCamera = axes.getPosition() - axes.getTarget();
        // Undoes the scaling used for an automatic position, sign included, so the angles are
        // measured in the box and not in axis units.
        for (int i = 0; i < 3; ++i) toCamera[i] /= perSide[i];
        followCamera(axes, toCamera);
    }
    if (axes.isUpVectorAuto()) {
        SineCosine azimuth = sineCosineOfDegrees(axes.getAzimuth());
        SineCosine elevation = sineCosineOfDegrees(axes.getElevation());
        // Seen from straight above or below, the z axis lies along the line of sight and cannot
        // point up. At azimuth 0 and elevation 90 the result is (0, 1, 0), so y points up.
        if (elevation.cosine == 0)
            axes.setUpVector({-azimuth.sine * elevation.sine, azimuth.cosine * elevation.sine, 0});
        else  // beyond the top the box is seen upside down, so that it never jumps while the elevation grows
            axes.setUpVector({0, 0, elevation.cosine > 0 ? 1.0 : -1.0});
    }
}

void transformCameraParameters(CameraPositionProxy& cube, CameraModeProxy& axes) {
    Interval limits[3];
    readLimits(axes, limits);
    Triple target = axes.getTarget(), position = axes.getPosition(), up = axes.getUpVector();
    for (int i = 0; i < 3; ++i) {
        double low = limits[i].low, length = limits[i].length();
        auto place = [&](double coordinate) {
            // With limits 10 to 30, coordinate 15 becomes 0.25, or 0.75 on a reversed axis.
            double normal = (coordinate - low) / length;
            return axes.isReversed(i) ? 1 - normal : normal;
        };
        target[i] = place(target[i]);
        position[i] = place(position[i]);
        // A direction has no origin, so it is only scaled; it is not flipped either, since its
        // sign already allows for reversed axes.
        up[i] /= length;
    }
    if (!target.isFinite() || !position.isFinite() || !up.isFinite()) throw BadLimitsException();
    cube.setTarget(target);
    cube.setPosition(position);
    cube.setUpVector({up[0], up[1], up[2]});
}

Matrix4x4d makeViewTransform(const Point3d& position, const Point3d& target, const Vector3d& up,
                             const Point3d& plotBoxAspectRatio) {
    Triple sides = boxSides(plotBoxAspectRatio), toCamera = position - target;
    // Measured in the cube, before the sides stretch the vector; the scale below needs both
    // lengths.
    double distance = toCamera.length();
    for (int i = 0; i < 3; ++i) toCamera[i] *= sides[i];
    double boxDistance = toCamera.length();
    if (!isUsableLength(boxDistance) || !isUsableLength(distance)) throw BadLimitsException();

    Triple back = normalized(toCamera);
    Triple upwards = normalized({sides[0] * up.x, sides[1] * up.y, sides[2] * up.z});
    // An up vector that is zero, not finite or along the line of sight gives no sideways
    // direction. The axis with the smallest share in `back` replaces it, being the farthest from
    // parallel: for `back` (0, 0, 1) that is x. The negated comparison also catches NaN.
    if (!upwards.isFinite() || !(cross(upwards, back).length() > 1e-12)) {
        int farthest = 0;
        for (int i = 1; i < 3; ++i)
            if (std::abs(back[i]) < std::abs(back[farthest])) farthest = i;
        upwards = {0, 0, 0};
        upwards[farthest] = 1;
    }
    // `upwards` need not be perpendicular to `back`, so this product needs normalizing; the one
    // for the second row is already of length 1.
    Triple right = normalized(cross(upwards, back));
    const Triple rows[3] = {right, cross(back, right), back};

    // The distance to the target stays what it is in the cube, so that a manual view angle means the same
    // under both projections.
    double scale = distance / boxDistance;
    Triple boxPosition(sides[0] * position.x, sides[1] * position.y, sides[2] * position.z);
    Matrix4x4d view;
    double* m = view.getPointer();
    for (int r = 0; r < 3; ++r) {
        // The matrix is stored by columns. Each cube axis is stretched to its side of the box and
        // then rotated.
        for (int c = 0; c < 3; ++c) m[4 * c + r] = scale * rows[r][c] * sides[c];
        // Moves the camera to the origin, which puts the target at (0, 0, -distance).
        m[12 + r] = -scale * dot(rows[r], boxPosition);
    }
    return view;
}

namespace {

constexpr double depthRange = 16777215;  // the box from front to back, orthographic
constexpr double depthCentre = 1 << 30;  // half way into the depth buffer

struct ProjectedBox {
    double x[8], y[8], depth[8];        // x and y already divided by w
    double largestX = 0, largestY = 0;  // of the corners in front of the camera
    bool hasCornerBehindCamera = false;

    ProjectedBox(const Matrix4x4d& projection, const Matrix4x4d& view, bool perspective) {
        const Matrix4x4d all = projection * view;
        bool isSeen = false;
        const double* m = all.getPointer();
        for (int k = 0; k < 8; ++k) {
            double out[4];
            // The bits of k choose the corner, 4 for x, 2 for y and 1 for z, so k = 5 is (1, 0,
            // 1).
            for (int r = 0; r < 4; ++r)
                out[r] = (k & 4 ? m[r] : 0) + (k & 2 ? m[4 + r] : 0) + (k & 1 ? m[8 + r] : 0) + m[12 + r];
            // Stored before a corner can be skipped, because the depth range is later taken over
            // all eight.
            depth[k] = out[2];
            // The negated test also skips a w of zero or NaN. x[k] and y[k] then stay unset, so
            // they may be read only while hasCornerBehindCamera is false.
            if (perspective && !(out[3] < 0)) {
                hasCornerBehindCamera = true;
                continue;
            }
            x[k] = out[0] / out[3];
            y[k] = out[1] / out[3];
            isSeen = true;
            largestX = std::max(largestX, std::abs(x[k]));
            largestY = std::max(largestY, std::abs(y[k]));
            // std::max above passes over a NaN in its second argument, so the largest values alone
            // would not reveal one.
            if (!std::isfinite(x[k]) || !std::isfinite(y[k]) || !std::isfinite(out[2])) throw BadLimitsException();
        }
        if (!isSeen) largestX = largestY = 0.5;  // no size would make it visible
        if (!isUsableLength(largestX) || !isUsableLength(largestY)) throw BadLimitsException();
    }
};

}  // namespace

bool makeViewPortTransform(Matrix4x4d& out, Rectangle2i& plotBox, ViewPortTransformProxy& axes) {
    Rectangle2d place = axes.getPositionRect();
    // Written as negations so that NaN edges are refused too.
    if (!(place.right >= place.left) || !(place.bottom >= place.top)) return false;
    double width = std::max(place.right - place.left, 1.0), height = std::max(place.bottom - place.top, 1.0);
    if (!std::isfinite(width) || !std::isfinite(height)) return false;

    Matrix4x4d projection = axes.getProjection(), view = axes.getView();
    // A perspective projection takes w from the depth alone, which leaves this element zero.
    bool perspective = projection.get(4, 4) == 0;
    ProjectedBox box(projection, view, perspective);

    // Used as they are for a manual view angle without fixed proportions: a stretch of 1 on the
    // projection plane covers the whole place.
    double xFactor = width, yFactor = height;
    bool fillsPlace = !axes.keepsProportions() && axes.isViewAngleAuto();
    if (axes.keepsProportions()) {
        xFactor = yFactor = axes.isFittedToWidth() ? width : height;
    } else if (fillsPlace) {
        // For a width of 400 and a largest x of 0.8 the factor is 250, which puts that corner 200
        // pixels from the centre, on the edge of the place.
        xFactor = width / (2 * box.largestX);
        yFactor = height / (2 * box.largestY);
    }
    // w is negative in front of the camera, and dividing by it mirrors the picture.
    if (perspective) {
        xFactor = -xFactor;
        yFactor = -yFactor;
    }
    // Callers truncate: without the small shift, a corner on a whole pixel could drop to the one before.
    constexpr double shift = 1.0 / 1024;
    double xCentre = (place.left + place.right) / 2 + shift, yCentre = (place.top + place.bottom) / 2 + shift;

    Matrix4x4d result;
    double* m = result.getPointer();
    m[0] = xFactor;
    // Window rows count downwards while y in camera space points up.
    m[5] = -yFactor;
    m[12] = xCentre;
    m[13] = yCentre;
    // Under std::greater the first result is the largest z, so the nearest corner comes first.
    auto [nearest, farthest] =
        std::minmax_element(box.depth, box.depth + 8, std::greater<>());  // z is towards the viewer
    double span = *nearest - *farthest;
    if (!isUsableLength(span)) throw BadLimitsException();
    if (perspective) {
        // In proportion to the distance, because the triangle clipper depends on it.
        double factor = depthRange / span;
        // Keeps the farthest corner from passing depthCentre. For z from -990 to -1000 the range
        // alone gives 1677721.5, which would put it at about 1.68e9; the cap lowers the factor to
        // 1073741.824.
        if (*farthest < 0) factor = std::min(factor, depthCentre / -*farthest);
        m[10] = -factor;
    } else {
        double factor = depthRange / span;
        m[10] = -factor;
        // Centres the box in depth: its nearest corner lands half of depthRange before
        // depthCentre, its farthest as much behind.
        m[14] = depthCentre + factor * (*nearest + *farthest) / 2;
    }

    // The place itself serves when the box is fitted to it, and also when a corner behind the
    // camera has no usable x and y.
    Rectangle2d bounds = place;
    if (!fillsPlace && !box.hasCornerBehindCamera) {
        // Starts inside out, so that the first corner replaces all four edges.
        bounds = {std::numeric_limits<double>::max(), std::numeric_limits<double>::max(),
                  std::numeric_limits<double>::lowest(), std::numeric_limits<double>::lowest()};
        for (int k = 0; k < 8; ++k) {
            double x = xFactor * box.x[k] + xCentre, y = -yFactor * box.y[k] + yCentre;
            bounds = {std::min(bounds.left, x), std::min(bounds.top, y), std::max(bounds.right, x),
                      std::max(bounds.bottom, y)};
        }
    }
    // Rounds down and not towards zero, so -0.5 becomes pixel -1. The outputs are written only
    // from here on, after the last check that can fail.
    plotBox.left = qv::saturate<int>(std::floor(bounds.left));
    plotBox.top = qv::saturate<int>(std::floor(bounds.top));
    plotBox.right = qv::saturate<int>(std::floor(bounds.right));
    plotBox.bottom = qv::saturate<int>(std::floor(bounds.bottom));
    out = result;
    return true;
}

}  // namespace gui_objects::camera_utils
