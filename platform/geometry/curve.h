// Hit testing of a line with markers against a point or a rectangle of the window.
#pragma once

#include "platform/geometry/matrix.h"

namespace gui_objects {

class CurveDescriptor {
public:
    virtual ~CurveDescriptor();
    virtual Rectangle2i getBounds() = 0;
    virtual bool isClipped() = 0;
    virtual Rectangle2i getClipRect() = 0;
    // Window pixels; x = -32768 marks a point that cannot be shown.
    virtual void transformPoints(Real_point3* out, int n) = 0;
    virtual int getTolerance() = 0;
    virtual bool hasXData() = 0;
    virtual bool hasYData() = 0;
    virtual int getPointCount() = 0;
    virtual void setHitDepth(double) = 0;
    virtual bool hasNoLine() = 0;
    virtual bool hasNoMarkers() = 0;
    virtual bool isInMarkerTerritory(const Spoint2& centre, const Spoint2& test) = 0;
};

// A rectangle of one pixel (left = right, top = bottom) is a click: near the line or on a marker counts. On a hit the
// depth at the nearest point is recorded.
bool isCurveInRectangle(CurveDescriptor&, const Rectangle2i&);

}  // namespace gui_objects
