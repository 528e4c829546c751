// What a change of a property does to an axes. Some only need the picture drawn again, most let everything be computed
// again, too. Properties that are not here react in their setters.
#include "axes/axes_object.h"
#include "axes/properties/setters.h"
#include "bridges/dictionary_bridge.h"
#include "figure/drawing/color_places.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "object_model/object_ref.h"

using namespace qv;
using namespace qv::axes;

namespace {

enum Axis { x, y, z, c, a };
constexpr int off = 0, on = 1, automatic = 1, logarithmic = 1;

// Of things that are drawn in their old place until then
void relayout(const PropertyChange& change) {
    changeAndRedraw(change.object, [](AxesData&) {});
}
// After undraw
void recompute(const PropertyChange& change) { recomputeAndRedraw(change.object); }

// Limits. Their Modes turn to manual by themselves.
template <Axis I>
void limitsChanging(const PropertyChange& change) {
    if (!change.fromSet) return;  // the axes tells what it shows already
    AxesData& axes = axesDataOf(change.object);
    const auto* next = change.next.as<const Real_point>();
    if (!next || (next->x == axes.limits[I][0] && next->y == axes.limits[I][1])) return;
    axes.limitsChanged |= 1 << I;
    GO_InvalObject(change.object);
}
template <Axis I>
void limitsChanged(const PropertyChange& change) {
    AxesData& axes = axesDataOf(change.object);
    if (!(axes.limitsChanged & 1 << I)) return;
    axes.limitsChanged &= ~(1 << I);
    recomputeAndRedraw(change.object);
}
void limitModeChanged(const PropertyChange& change) {
    if (change.next.asInt() == automatic) relayout(change);
}

// In a 3-D view the axes choose their own places.
void locationChanged(const PropertyChange& change) {
    if (axesDataOf(change.object).dimension == 2) relayout(change);
}

// Log axes show the steps within a decade.
constexpr const char *minorGrids[] = {"XMinorGrid", "YMinorGrid", "ZMinorGrid"},
                     *minorTicks[] = {"XMinorTick", "YMinorTick", "ZMinorTick"};

template <Axis I>
void scaleChanging(const PropertyChange& change) {
    const bool isLog = change.next.asInt() == logarithmic;
    const ObjectRef ref(change.object);
    goSetInt(change.object, minorGrids[I], isLog ? axesDataOf(change.object).grid[I] : off);
    if (ref) goSetInt(change.object, minorTicks[I], isLog ? on : off);
}
template <Axis I>
void gridChanged(const PropertyChange& change) {
    undraw(change);
    redraw(change);
    const AxesData& axes = axesDataOf(change.object);
    if (axes.scale[I] == logarithmic) goSetInt(change.object, minorGrids[I], axes.grid[I]);
}

// The figure has a place in its colour table for each of the colours.
template <auto Change>
void changeOrderColors(const PropertyChange& change) {
    const ColorList* list = axesDataOf(change.object).colorOrder.get();
    GObject_tag* figure = get_parent_figure(change.object);
    Colortable_tag* table = figure ? figure_get_ColortablePtr(figure) : nullptr;
    if (table && list) Change(gf_window(figure), list->colors, list->count, table);
}
constexpr Reaction &releaseOrder = changeOrderColors<wm_DeallocateFixedColors>,
                   &allocateOrder = changeOrderColors<wm_AllocateFixedColors>;

// The label has the colour of its axis, unless somebody gave it another one.
template <Axis I>
void axisColorChanged(const PropertyChange& change) {
    const ObjectRef ref(change.object);
    if (GObject_tag* label = get_axis_label_child(change.object, I))
        setLabelColor(change.object, label, I, get_axis_xyz_color(change.object, I));
    if (ref) redraw(change);
}

void leaveFigure(const PropertyChange& change) { releaseAxesFixedColors(change.object); }
// For the children it is as if they themselves had moved: what they keep in a figure has to be in the new one.
void enterFigure(const PropertyChange& change) {
    double handle = change.object->handle;
    for (const ObjectRef& child : childrenOf(change.object))
        if (child) qbiSendPropertyPostSetEvent(child.interface(), child.interface()->getProperty("Parent"), &handle, 1);
}

constexpr ListenerBinding bindings[] = {
    // property, before the change, after it
    {"ALim", limitsChanging<a>, limitsChanged<a>},
    {"ALimMode", nullptr, limitModeChanged},
    {"AmbientLightColor", undraw, allocateColor},
    {"AmbientLightColor", releaseColor, redraw},
    {"Box", undraw, redraw},
    {"CLim", limitsChanging<c>, limitsChanged<c>},
    {"CLimMode", nullptr, limitModeChanged},
    {"Color", undraw, allocateColor},
    {"Color", releaseColor, redraw},
    {"ContentsVisible", undraw, redraw},
    {"ColorOrder", undraw, allocateOrder},
    {"ColorOrder", releaseOrder, redraw},
    {"DrawMode", undraw, redraw},
    {"FontAngle", undraw, recompute},
    {"FontName", nullptr, relayout},
    {"FontSize", undraw, recompute},
    {"FontWeight", undraw, recompute},
    {"GridLineStyle", undraw, redraw},
    {"Layer", undraw, redraw},
    {"LineWidth", undraw, redraw},
    {"MinorGridLineStyle", undraw, redraw},
    {"Parent", leaveFigure, enterFigure},
    {"Projection", undraw, recompute},
    {"TickLength", undraw, recompute},
    {"Visible", undraw, redraw},
    {"Xform", nullptr, relayout},

    {"XColor", undraw, allocateColor},
    {"XColor", releaseColor, axisColorChanged<x>},
    {"XDir", undraw, recompute},
    {"XGrid", nullptr, gridChanged<x>},
    {"XAxisLocation", nullptr, locationChanged},
    {"XLim", limitsChanging<x>, limitsChanged<x>},
    {"XLimMode", nullptr, limitModeChanged},
    {"XMinorGrid", nullptr, relayout},
    {"XMinorTick", nullptr, relayout},
    {"XScale", scaleChanging<x>, relayout},

    {"YColor", undraw, allocateColor},
    {"YColor", releaseColor, axisColorChanged<y>},
    {"YDir", undraw, recompute},
    {"YGrid", nullptr, gridChanged<y>},
    {"YAxisLocation", nullptr, locationChanged},
    {"YLim", limitsChanging<y>, limitsChanged<y>},
    {"YLimMode", nullptr, limitModeChanged},
    {"YMinorGrid", nullptr, relayout},
    {"YMinorTick", nullptr, relayout},
    {"YScale", scaleChanging<y>, relayout},

    {"ZColor", undraw, allocateColor},
    {"ZColor", releaseColor, axisColorChanged<z>},
    {"ZDir", undraw, recompute},
    {"ZGrid", nullptr, gridChanged<z>},
    {"ZLim", limitsChanging<z>, limitsChanged<z>},
    {"ZLimMode", nullptr, limitModeChanged},
    {"ZMinorGrid", nullptr, relayout},
    {"ZMinorTick", nullptr, relayout},
    {"ZScale", scaleChanging<z>, relayout},
};

}  // namespace

constinit const std::span<const ListenerBinding> axesListeners = bindings;
