// Lines: polylines through data points, with a marker at each point.
// The properties are in line_object.cpp, the drawing is in line_drawing.cpp.
#pragma once

#include <vector>

#include "object_model/object_class.h"
#include "plot_objects/common/shared_property_rows.h"

struct LinePointCache;
void destroyLinePointCache(LinePointCache*);

struct LineData {
    NumbersPtr x, y, z;  // never null once the object is made; z may be empty
    ColorPtr color;
    ColorSpecPtr markerEdgeColor, markerFaceColor;
    TextPtr displayName;
    qv::plot::AnnotationSlot annotation;
    double lineWidth = 0.5, markerSize = 6;  // points
    int8_t lineStyle = LINE_SOLID, marker = MARKER_NONE;
    bool smoothing = false;
    int drawnMargin = 0;  // pixels by which the last drawing widened the bounds
    // Where each segment of a dashed line begins in the pattern, if the axes sorts the segments by depth.
    std::vector<int> dashOffsets;
    std::unique_ptr<LinePointCache, qv::Releaser<destroyLinePointCache>> cache;  // line_stream.cpp; null for most lines

    bool isConsistent() const { return x->count == y->count && (z->count == 0 || z->count == x->count); }
    const double* zValues() const { return z->count ? z->data : nullptr; }
};
// Returns null once the object is being destroyed.
inline LineData* lineDataOf(const GObject_tag* line) { return static_cast<LineData*>(line->privateData); }

GObject_tag* create_line_object();  // without a parent
GObject_tag* line_default_parent(GObject_tag* candidate);

// The setters go through the property system, so listeners run. The getters of the data are in
// internal/plot_services.h.
void set_line_xdata(GObject_tag* line, const NReals*);
void set_line_ydata(GObject_tag* line, const NReals*);
void set_line_zdata(GObject_tag* line, const NReals*);
void set_line_color(GObject_tag* line, const Color_tag*);
void set_line_marker(GObject_tag* line, int);
void set_line_linestyle(GObject_tag* line, int);
int get_line_marker(GObject_tag* line);
int get_line_linestyle(GObject_tag* line);
const Color_tag* get_line_color(GObject_tag* line);
int get_line_marker_margin(GObject_tag* line);

namespace qv::line {

// line_drawing.cpp
TransformedData* transform(GObject_tag*, int objectIndex, DepthSortEntry*);
DepthSortPolygon* outlineOf(GObject_tag*, int point, TransformedData*);
int paint(GObject_tag*, int point, TransformedData*, void* passThrough);  // point -1: the whole line
int drawIntoBuffer(GObject_tag*, TransformedData*, RenderBuffer*);

// line_hit_test.cpp
bool isInRect(GObject_tag*, const zkrect*);

// line_stream.cpp
void keepStreamCapacity(const PropertyChange&);

}  // namespace qv::line
