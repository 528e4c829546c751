// The reactions of an axes to changed properties: a redraw, and for most also a new update pass. Properties that are
// not listed here react in their setters.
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

// For properties without a pre-set reaction: also invalidates the old bounds.
void relayout(const PropertyChange& change) {
    changeAndRedraw(change.object, [](AxesData&) {});
}
// For properties whose pre-set reaction is undraw.
void recompute(const PropertyChange& change) { recomputeAndRedraw(change.object); }

// Limits. The property engine turns their Modes to manual.
template <AxesDimension I>
void limitsChanging(const PropertyChange& change) {
    if (!change.fromSet) return;  // a write-back of the update pass
    AxesData& axes = axesDataOf(change.object);
    const auto* next = change.next.as<const Real_point>();
    if (!next || (next->x == axes.limits[I][0] && next->y == axes.limits[I][1])) return;
    axes.limitsChanged |= 1 << I;
    GO_InvalObject(change.object);
}
template <AxesDimension I>
void limitsChanged(const PropertyChange& change) {
    AxesData& axes = axesDataOf(change.object);
    if (!(axes.limitsChanged & 1 << I)) return;
    axes.limitsChanged &= ~(1 << I);
    recomputeAndRedraw(change.object);
}
void limitModeChanged(const PropertyChange& change) {
    if (change.next.asInt() == MODE_AUTO) relayout(change);
}

// XAxisLocation and YAxisLocation have no effect in a 3-D view.
void locationChanged(const PropertyChange& change) {
    if (axesDataOf(change.object).dimension == 2) relayout(change);
}

// A log scale turns minor ticks on, and its minor grid follows the grid.
constexpr const char *minorGrids[] = {"XMinorGrid", "YMinorGrid", "ZMinorGrid"},
                     *minorTicks[] = {"XMinorTick", "YMinorTick", "ZMinorTick"};

template <AxesDimension I>
void scaleChanging(const PropertyChange& change) {
    const bool isLog = change.next.asInt() == SCALE_LOG;
    const ObjectRef ref(change.object);
    goSetInt(change.object, minorGrids[I], isLog && axesDataOf(change.object).grid[I]);
    if (ref) goSetInt(change.object, minorTicks[I], isLog);
}
template <AxesDimension I>
void gridChanged(const PropertyChange& change) {
    undraw(change);
    redraw(change);
    const AxesData& axes = axesDataOf(change.object);
    if (axes.scale[I] == SCALE_LOG) goSetInt(change.object, minorGrids[I], axes.grid[I]);
}

// Each colour of ColorOrder holds an entry in the figure's colour table.
template <auto Change>
void changeOrderColors(const PropertyChange& change) {
    const ColorList* list = axesDataOf(change.object).colorOrder.get();
    GObject_tag* figure = get_parent_figure(change.object);
    Colortable_tag* table = figure ? figure_get_ColortablePtr(figure) : nullptr;
    if (table && list) Change(gf_window(figure), list->colors, list->count, table);
}
constexpr Reaction &releaseOrder = changeOrderColors<wm_DeallocateFixedColors>,
                   &allocateOrder = changeOrderColors<wm_AllocateFixedColors>;

// The label has the colour of its axis, unless the user gave it another one.
template <AxesDimension I>
void axisColorChanged(const PropertyChange& change) {
    const ObjectRef ref(change.object);
    if (GObject_tag* label = axesDataOf(change.object).labelChildren[I])
        setLabelColor(change.object, label, I, axesDataOf(change.object).axisColors[I].get());
    if (ref) redraw(change);
}

void leaveFigure(const PropertyChange& change) { releaseAxesFixedColors(change.object); }
// Sends each child a post-set event of its Parent, so that it allocates its colours in the new figure.
void enterFigure(const PropertyChange& change) {
    double handle = change.object->handle;
    for (const ObjectRef& child : childrenOf(change.object))
        if (child) qbiSendPropertyPostSetEvent(child.interface(), child.interface()->getProperty("Parent"), &handle, 1);
}

constexpr ListenerBinding bindings[] = {
    // property, before the change, after it
    {"ALim", limitsChanging<DIM_ALPHA>, limitsChanged<DIM_ALPHA>},
    {"ALimMode", nullptr, limitModeChanged},
    {"AmbientLightColor", undraw, allocateColor},
    {"AmbientLightColor", releaseColor, redraw},
    {"Box", undraw, redraw},
    {"CLim", limitsChanging<DIM_COLOR>, limitsChanged<DIM_COLOR>},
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
    {"Visible", undraw, recompute},
    {"Xform", nullptr, relayout},

    {"XColor", undraw, allocateColor},
    {"XColor", releaseColor, axisColorChanged<DIM_X>},
    {"XDir", undraw, recompute},
    {"XGrid", nullptr, gridChanged<DIM_X>},
    {"XAxisLocation", nullptr, locationChanged},
    {"XLim", limitsChanging<DIM_X>, limitsChanged<DIM_X>},
    {"XLimMode", nullptr, limitModeChanged},
    {"XMinorGrid", nullptr, relayout},
    {"XMinorTick", nullptr, relayout},
    {"XScale", scaleChanging<DIM_X>, relayout},

    {"YColor", undraw, allocateColor},
    {"YColor", releaseColor, axisColorChanged<DIM_Y>},
    {"YDir", undraw, recompute},
    {"YGrid", nullptr, gridChanged<DIM_Y>},
    {"YAxisLocation", nullptr, locationChanged},
    {"YLim", limitsChanging<DIM_Y>, limitsChanged<DIM_Y>},
    {"YLimMode", nullptr, limitModeChanged},
    {"YMinorGrid", nullptr, relayout},
    {"YMinorTick", nullptr, relayout},
    {"YScale", scaleChanging<DIM_Y>, relayout},

    {"ZColor", undraw, allocateColor},
    {"ZColor", releaseColor, axisColorChanged<DIM_Z>},
    {"ZDir", undraw, recompute},
    {"ZGrid", nullptr, gridChanged<DIM_Z>},
    {"ZLim", limitsChanging<DIM_Z>, limitsChanged<DIM_Z>},
    {"ZLimMode", nullptr, limitModeChanged},
    {"ZMinorGrid", nullptr, relayout},
    {"ZMinorTick", nullptr, relayout},
    {"ZScale", scaleChanging<DIM_Z>, relayout},
};

}  // namespace

constinit const std::span<const ListenerBinding> axesListeners = bindings;
