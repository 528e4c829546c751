/*
 * Lets render code run without real figures, axes or plot objects, by answering their service
 * functions from one ObjectStandIn. Questions are answered from its fields, while drawing steps
 * add a word to its calls string, so a test can read which steps ran and in which order. Every
 * object passed in must really be an ObjectStandIn.
 */
#include "tests/render/object_stand_in.h"

#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/painters_records.h"
#include "include/internal/ui_containers.h"
#include "object_model/redraw.h"

// The cast is unchecked, and const is dropped so that callers with a const pointer reach the same
// fields.
static ObjectStandIn& standIn(const GObject_tag* object) {
    return *const_cast<ObjectStandIn*>(static_cast<const ObjectStandIn*>(object));
}

vzob::VZOInterfacePtr::~VZOInterfacePtr() = default;  // a stand-in never has a wrapper

// An empty outline means that there is nothing to sort. The primitive is used as an index without
// a check, so it must have an outline.
DepthSortPolygon* GO_GetSubobjPoly(GObject_tag* object, int primitive, TransformedData*) {
    const auto& outline = standIn(object).outlines[primitive];
    if (outline.empty()) return nullptr;
    DepthSortPolygon* polygon = newTransformedPoints(static_cast<int>(outline.size()));
    for (size_t i = 0; i < outline.size(); ++i)
        polygon->x[i] = outline[i].x, polygon->y[i] = outline[i].y, polygon->z[i] = outline[i].z;
    if (outline.size() == 2) polygon->width = 1;
    // A single point becomes a marker: at (10, 20) with a reach of 3 its mark runs from (7, 17) to
    // (13, 23).
    if (const double by = standIn(object).markerReach; by > 0 && outline.size() == 1)
        polygon->mark = {outline[0].x - by, outline[0].y - by, outline[0].x + by, outline[0].y + by};
    return polygon;
}

// One object serves as its own figure and axes.
GObject_tag* get_parent_figure(const GObject_tag* object) { return const_cast<GObject_tag*>(object); }
GObject_tag* get_parent_axes(const GObject_tag* object) { return const_cast<GObject_tag*>(object); }
const zkrect* ggo_bounds(const GObject_tag* object) { return &standIn(object).bounds; }
const zkrect* get_axis_smallbounds(GObject_tag* object) { return &standIn(object).plotBox; }
ClipRegion* gf_InvalidRegion(GObject_tag* object) { return standIn(object).invalidRegion; }
bool getContainerClip(GObject_tag*, zkrect*) { return false; }
// Set by gf_window and returned by win_to_figure whatever window it gets, so it is null until
// gf_window has been called.
static GObject_tag* lastFigure;
WinRec_tag* gf_window(GObject_tag* object) {
    lastFigure = object;
    return standIn(object).window;
}
GObject_tag* win_to_figure(WinRec_tag*) { return lastFigure; }
Colortable_tag* figure_get_ColortablePtr(GObject_tag*) { return nullptr; }

void FigureSetVisualAutoMode(GObject_tag* figure, int visual) {
    standIn(figure).calls += "visual " + std::to_string(visual) + "; ";
}
void figureRenderNone(GObject_tag* figure) { standIn(figure).calls += "none; "; }
TransformedData* GO_GetTransformedData(GObject_tag* figure, int, DepthSortEntry*) {
    standIn(figure).calls += "transform; ";
    return nullptr;
}
int GO_DrawObject(GObject_tag* figure, int, TransformedData*, void*) {
    standIn(figure).calls += "draw; ";
    return 0;
}
int GO_ZBufferRenderObject(GObject_tag* figure, TransformedData*, RenderBuffer*) {
    standIn(figure).calls += "draw into buffer; ";
    return 0;
}
