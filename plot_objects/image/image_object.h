// Images: a matrix of colours, shown as a grid of cells in the x-y plane.
// The properties are in image_object.cpp, the rules for the data in image_data.cpp, the drawing in image_drawing.cpp.
#pragma once

#include "object_model/object_class.h"
#include "plot_objects/common/alpha_data.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/common/shared_property_rows.h"

struct ImageObject : GObject_tag {
    // The centres of the first and last cells along x or y.
    struct Positions {
        NumbersPtr given;  // empty: the cells are at 1, 2, 3 ...
        double defaultValues[2] = {1, 1};
        NReals byDefault = {0, defaultValues};
    };

    ArrayPtr colors, alphas;  // full and real; logical, uint8, uint16 or double
    bool isScaled = false;    // CDataMapping
    qv::plot::AlphaMapping alphaMapping = qv::plot::AlphaMapping::none;
    Real_point colorRange = {};  // the lowest and highest value of the colours
    Positions positions[2];
    Real_rect source = {};  // the visible part in cells, as of the last Transform
    zkrect pixels = {};     // and where that lies in the window
    qv::plot::AnnotationSlot annotation;
    TextPtr displayName;

    bool isTrueColor() const { return dqDimCount(colors.get()) > 2; }
    int cellCount(int axis) const { return colors ? dqDims(colors.get())[axis == qv::plot::xDimension ? 1 : 0] : 0; }
    int rows() const { return cellCount(qv::plot::yDimension); }
    int columns() const { return cellCount(qv::plot::xDimension); }
    NReals* positionsAlong(int axis);  // the given ones or the default; borrowed
};
inline ImageObject& imageOf(GObject_tag* object) { return *static_cast<ImageObject*>(object); }

GObject_tag* image_dictionary_parent(GObject_tag* candidate);

// Returns the persistent array that an image stores for a value of CData or AlphaData, and the range of its values.
// Raises an error for a value that no image can show.
ArrayPtr image_check_data(dqArray_tag* value, Real_point* range);

namespace qv::image {

// image_data.cpp
dqArray_tag* newDefaultPicture();

// image_drawing.cpp
TransformedData* transform(GObject_tag*, int objectIndex, DepthSortEntry*);
DepthSortPolygon* outlineOf(GObject_tag*, int primitive, TransformedData*);
int paint(GObject_tag*, int primitive, TransformedData*, void* passThrough);
int drawIntoBuffer(GObject_tag*, TransformedData*, RenderBuffer*);
bool isOkToRender(GObject_tag*, int warns);
bool isInRect(GObject_tag*, const zkrect*);

}  // namespace qv::image
