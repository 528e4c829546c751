// From data to the unit cube: limits in axis coordinates, aspect ratios, the normalizing transform.
//
// A value v has the axis coordinate v on a linear axis, log10(v) on a log axis with positive limits and
// -log10(-v) on one with negative limits. The unit cube holds the limits, low at 0 and high at 1; a reversed
// axis runs the other way, so the cube always has the orientation seen on the screen.
#pragma once

#include "platform/geometry/matrix.h"

namespace gui_objects {

struct Interval {
    double low, high;
    double length() const { return high - low; }
};

// Axis coordinates of both limits. Limits that a log axis cannot show are replaced by ones that it can.
Interval interval(double low, double high, bool log);

// The value with the given axis coordinate, on the side of zero on which the limits lie.
double valueAt(double axisCoordinate, bool log, bool negative);

// Positive and finite, and so is its reciprocal.
bool isUsableLength(double);

namespace data_space_utils {

class RenderLimitsProxy {  // the limits used for drawing; axis 0 to 2, end 0 low, 1 high
public:
    virtual ~RenderLimitsProxy();
    virtual double getRenderLimit(int axis, int end) = 0;
    virtual void setRenderLimits(int axis, double low, double high) = 0;
    // Marks limits that were widened for the aspect ratio, which nicefyLimits leaves alone.
    virtual void setLimitsStretched(int axis, bool) = 0;
    virtual bool hasDistinctLimits(int axis) = 0;  // false: the data have no extent, the limits were widened
};

class AxisLimitsProxy {  // the axes' properties; the setters send no events
public:
    virtual ~AxisLimitsProxy();
    virtual void setLimits(int axis, double low, double high) = 0;
    virtual double getLimit(int axis, int end) = 0;
    virtual bool isLimitManual(int axis) = 0;
    virtual bool isLogScale(int axis) = 0;
    virtual Vector3d getPlotBoxAspectRatio() = 0;
    virtual void setPlotBoxAspectRatio(const Point3d&) = 0;
    virtual Vector3d getDataAspectRatio() = 0;
    virtual void setDataAspectRatio(const Point3d&) = 0;
    virtual bool isPlotBoxAspectRatioModeAuto() = 0;
    virtual bool isDataAspectRatioModeAuto() = 0;
    // Never called: the axes recomputes that pair on every read.
    virtual void setAspectRatio(double, double) = 0;
};

// Computes the ratios that are automatic. If both are manual, it widens the automatic limits until both hold.
void computeAspectRatios(RenderLimitsProxy&, AxisLimitsProxy&);

class TransformProxy {
public:
    virtual ~TransformProxy();
    double low[3], high[3];  // filled by the caller, like the flags
    bool log[3], reverse[3];
    virtual void setScale(int axis, double) = 0;
    virtual void setOffset(int axis, double) = 0;
    virtual void setAxisFlag(int axis, bool) = 0;  // the log flag, needed again by setAutoCameraModes
};

// The matrix from (axis coordinate / scale - offset) to the unit cube. A length that cannot be used counts as
// 1; the camera step reports it.
Matrix4x4d makeNormalizingTransform(TransformProxy&);

}  // namespace data_space_utils
}  // namespace gui_objects
