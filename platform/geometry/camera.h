// The automatic camera, and the transforms from the unit cube to window pixels.
//
// Azimuth az and elevation el give the direction from the target to the camera in the box:
// (sin az cos el, -cos az cos el, sin el). Camera target and position are axis coordinates; the up vector is
// a direction in the box, its components already carry the sign of reversed axes.
#pragma once

#include "platform/geometry/matrix.h"

namespace gui_objects::camera_utils {

class BadLimitsException : public Tavrin::QException {  // a length of the limits is not positive and finite
public:
    BadLimitsException();
};

class CameraModeProxy {
public:
    virtual ~CameraModeProxy();
    double low[3], high[3];  // filled by the caller, like the flags
    bool flag[3];            // as makeNormalizingTransform reported them: log axes
    virtual bool isTargetAuto() = 0;
    virtual bool isPositionAuto() = 0;
    virtual bool isUpVectorAuto() = 0;
    virtual bool is2D() = 0;
    virtual void setTarget(const Point3d&) = 0;
    virtual void setPosition(const Point3d&) = 0;
    virtual void setUpVector(const Point3d&) = 0;
    virtual Point3d getPosition() = 0;
    virtual Point3d getTarget() = 0;
    virtual Vector3d getUpVector() = 0;
    virtual Point3d getPlotBoxAspectRatio() = 0;
    virtual void setView(double azimuth, double elevation) = 0;  // degrees
    virtual double getAzimuth() = 0;
    virtual double getElevation() = 0;
    virtual bool isReversed(int axis) = 0;
};

// Sets the target, position and up vector whose modes are automatic. With a manual target or position the view angles
// are derived from the camera.
void setAutoCameraModes(CameraModeProxy&);

class CameraPositionProxy {  // receives the camera in the unit cube
public:
    virtual ~CameraPositionProxy();
    virtual void setTarget(const Point3d&) = 0;
    virtual void setPosition(const Point3d&) = 0;
    virtual void setUpVector(const Point3d&) = 0;
};
void transformCameraParameters(CameraPositionProxy&, CameraModeProxy&);

// Unit cube to camera space: x to the right, y up, z towards the viewer, the camera at the origin. Throws
// when position and target are the same point or anything is not finite.
Matrix4x4d makeViewTransform(const Point3d& position, const Point3d& target, const Vector3d& up,
                             const Point3d& plotBoxAspectRatio);

class ViewPortTransformProxy {
public:
    virtual ~ViewPortTransformProxy();
    virtual Rectangle2d getPositionRect() = 0;  // window pixels
    virtual Matrix4x4d getProjection() = 0;
    virtual Matrix4x4d getView() = 0;
    virtual bool keepsProportions() = 0;
    virtual bool isViewAngleAuto() = 0;
    virtual bool isFittedToWidth() = 0;
};

// Projection plane to window pixels and depth, and the rectangle that the box takes up. False, with both outputs left
// alone, for a position rectangle with a negative size.
bool makeViewPortTransform(Matrix4x4d& out, Rectangle2i& plotBox, ViewPortTransformProxy&);

}  // namespace gui_objects::camera_utils
