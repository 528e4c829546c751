// Rectangles, ellipses and rectangles with curved corners, in the data coordinates of a 2-D axes.
// The properties are in rectangle_object.cpp, the drawing is in rectangle_drawing.cpp.
#pragma once

#include "object_model/object_class.h"
#include "plot_objects/common/shared_property_rows.h"

struct RectangleData {
    zevraRect position = {0, 0, 1, 1};
    NumbersPtr curvature;           // one value for both directions, or the horizontal and the vertical one
    ColorPtr edgeColor, faceColor;  // null: none
    int lineStyle = LINE_SOLID;
    double lineWidth = 0.5;  // points
    qv::plot::AnnotationSlot annotation;
    TextPtr displayName;
};
// Returns null once the object is being destroyed.
inline RectangleData* rectangleDataOf(const GObject_tag* rectangle) {
    return static_cast<RectangleData*>(rectangle->privateData);
}

namespace qv::rectangle {

TransformedData* transform(GObject_tag*, int objectIndex, DepthSortEntry*);
DepthSortPolygon* outlineOf(GObject_tag*, int primitive, TransformedData*);
int paint(GObject_tag*, int primitive, TransformedData*, void* passThrough);
int drawIntoBuffer(GObject_tag*, TransformedData*, RenderBuffer*);
bool isOkToRender(GObject_tag*, int warns);
bool isInRect(GObject_tag*, const zkrect*);

}  // namespace qv::rectangle
