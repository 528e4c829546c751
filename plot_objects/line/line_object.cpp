// The class of lines: its properties, how it reacts to their changes, and when a line can be drawn.
#include "plot_objects/line/line_object.h"

#include <array>

#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "include/internal/print_services.h"
#include "include/internal/selection_handles.h"
#include "include/property_access.h"
#include "object_model/gateways/gateways.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/common/fixed_colors.h"
#include "plot_objects/common/markers.h"
#include "plot_objects/common/plot_class.h"

using namespace qv;

namespace {

// ---- Properties ----

constexpr double unitSteps[2] = {0, 1};
// The factory line runs from (0, 0) to (1, 1), as both XData and YData use these numbers. The cast
// is needed because the type holds a pointer to writable numbers; these are constant and must not
// be written through it.
constexpr NReals factoryData = {2, const_cast<double*>(unitSteps)};

// The row stores the address of the factory value, so pass only objects with static storage.
template <auto Member>
constexpr PropertyRow dataRow(const char* name, const NReals& factory) {
    return row<DataType::realVector>(name, field<Member>).factory(&factory);
}

constexpr PropertyRow rows[] = {
    plot::displayName<&LineData::displayName>,
    plot::annotation<&LineData::annotation>,
    row<DataType::color>("Color", field<&LineData::color>).factory(&whiteColor),
    plot::eraseMode,
    plot::lineSmoothing<&LineData::smoothing>,
    plot::lineStyle<&LineData::lineStyle>,
    plot::lineWidth<&LineData::lineWidth>,
    plot::marker<&LineData::marker>,
    plot::markerSize<&LineData::markerSize>,
    plot::markerEdgeColor<&LineData::markerEdgeColor, plot::lineMarkerColorTable>,
    plot::markerFaceColor<&LineData::markerFaceColor, plot::lineMarkerColorTable>,
    plot::parent,
    dataRow<&LineData::x>("XData", factoryData),
    dataRow<&LineData::y>("YData", factoryData),
    dataRow<&LineData::z>("ZData", noNumbers),
};
static_assert(namesAreUnique(rows));

// ---- Reactions ----

std::array<Color_tag*, 3> colorsOf(GObject_tag* object) {
    // An entry is null where there is no such colour. The same list serves to take the colours and
    // to release them, on a change of parent and on destruction, so a new colour property belongs
    // here too.
    const LineData* line = lineDataOf(object);
    if (!line) return {};
    return {line->color.get(), plot::colorIn(line->markerFaceColor.get()), plot::colorIn(line->markerEdgeColor.get())};
}

// The faces of markers keep their colour as long as an outline shows where they are.
DrawnColors drawnColors(GObject_tag* object) {
    const LineData& line = *lineDataOf(object);
    const ColorSpec* edge = line.markerEdgeColor.get();
    // With the edge set to none, the face is all that shows of a marker, so its colour is treated
    // like that of a line. With red edges and blue faces only the red is listed.
    Color_tag* marker = plot::colorIn(edge && edge->mode == plot::COLOR_NONE ? line.markerFaceColor.get() : edge);
    return {.lines = {line.color.get(), marker}};
}

// Brings the limits and the count up to date after one of the data vectors has changed. XData and
// YData are set one after the other, so their lengths may differ for a while; nothing is compared
// here, and isOkToRender keeps such a line from being drawn.
template <int Dimension>
void dataChanged(const PropertyChange& change) {
    GObject_tag* object = change.object;
    const auto* values = change.current.as<const NReals>();
    if (!values) return;
    // Empty ZData means a line in the plane, so the z limits are cleared rather than computed from
    // no values. Empty XData or YData is no such case and sets the count to zero.
    const bool isFlat = Dimension == plot::zDimension && values->count == 0;
    if (isFlat)
        plot::clearLimits(object, Dimension);
    else
        plot::updateLimits(object, Dimension, values->data, values->count);
    if (Dimension == plot::zDimension) plot::updatePlanarity(object);
    // Empty ZData says nothing about the number of points, which x and y still determine.
    if (!isFlat) object->primitiveCount = values->count;
    axis_child_data_changed(object);
}

// Several rows for one property follow the order that the work needs. The line is undrawn while
// its old colour still exists, and only then is that colour released. After the change the new
// colour is allocated, or the limits are updated, before the redraw. XData and YData also look
// after the capacity for streaming, which ZData does not.
constexpr ListenerBinding listeners[] = {
    // property, before the change, after it
    {"Color", undraw, allocateColor},
    {"Color", releaseColor, redraw},
    {"EraseMode", eraseModeCheck, redraw},
    {"LineSmoothing", undraw, lineSmoothingChanged},
    {"LineSmoothing", nullptr, redraw},
    {"LineStyle", undraw, redraw},
    {"LineWidth", undraw, redraw},
    {"Marker", undraw, redraw},
    {"MarkerSize", undraw, redraw},
    {"MarkerEdgeColor", undraw, allocateMeshColor},
    {"MarkerEdgeColor", releaseMeshColor, redraw},
    {"MarkerFaceColor", undraw, allocateMeshColor},
    {"MarkerFaceColor", releaseMeshColor, redraw},
    {"Parent", plot::releaseFixedColors<colorsOf>, plot::takeFixedColors<colorsOf>},
    {"XData", undraw, dataChanged<plot::xDimension>},
    {"XData", nullptr, redraw},
    {"XData", nullptr, line::keepStreamCapacity},
    {"YData", undraw, dataChanged<plot::yDimension>},
    {"YData", nullptr, redraw},
    {"YData", nullptr, line::keepStreamCapacity},
    {"ZData", undraw, dataChanged<plot::zDimension>},
    {"ZData", nullptr, redraw},
};

// ---- Before drawing ----

void refreshSelectionHandles(GObject_tag* object, const LineData& line) {
    // The member is already null when the old handles are freed, so it never points to freed ones.
    // They go even if the line is no longer selected.
    freeSelectionHandles(std::exchange(object->selectionHandles, nullptr));
    if (!object->selected || !object->selectionHighlight) return;
    constexpr int handleSteps = 15;
    std::vector<Real_point3> places;
    // The indices come from the length of XData and are used for y and z as well, so the lengths
    // must have been checked before. Without ZData the handles lie at z = 0.
    for (int i : plot::highlightedPlaces(line.x->count, handleSteps))
        places.push_back({line.x->data[i], line.y->data[i], line.z->count ? line.z->data[i] : 0});
    object->selectionHandles = newDataPointHandles(object, places.data(), static_cast<int>(places.size()));
}

void warnOfLengths(const LineData& line) {
    const int nx = line.x->count, ny = line.y->count, nz = line.z->count;
    // Lengths 3, 3 and 2 give the first message. Lengths 3 and 2 without ZData give the second,
    // which does not mention z.
    if (nz > 0)
        dqWarningMsgIdAndTxt("ZEVRA:qv:line:XDataYDataAndZDataLengthsMustBeEqual",
                             "line XData length (%d), YData length (%d),\nand ZData length (%d) must be equal", nx, ny,
                             nz);
    else
        dqWarningMsgIdAndTxt("ZEVRA:qv:line:XDataAndYDataLengthsMustBeEqual",
                             "line XData length (%d) and YData length (%d) must be equal", nx, ny);
}

bool isOkToRender(GObject_tag* object, int warns) {
    const LineData* line = lineDataOf(object);
    if (!line) return false;
    // This happens before the test for visibility, so a hidden line gets a place for its colour
    // too.
    if (Color_tag* color = line->color.get(); color && !gotten(color)) plot::takeColorPlaces(object, {&color, 1});
    if (!object->visible) return false;
    if (!line->isConsistent()) {
        // A hidden line has already returned, so it never causes a warning about its lengths.
        if (warns) warnOfLengths(*line);
        return false;
    }
    // Handles need data of equal lengths, so they are renewed only after that check. The margin
    // computed in the transform takes their size into account.
    refreshSelectionHandles(object, *line);
    return true;
}

// ---- The class ----

const ClassDescriptor lineClass = {
    .name = "line",
    .id = &LINE_object,
    .rows = rows,
    .privateRecord = privateRecordOf<LineData>(),
    .methods = {.transform = line::transform,
                .destroy = [](GObject_tag* object) { plot::releaseColorPlaces(object, colorsOf(object)); },
                .objectInRect = line::isInRect,
                .render = line::paint,
                .zBufferRenderer = line::drawIntoBuffer,
                .okToRender = isOkToRender,
                .getSubobjPoly = line::outlineOf,
                .drawnMargin = get_line_marker_margin},
    .listeners = listeners,
    .defaultParent = line_default_parent,
    .hasQuietStart = true,
    .initialise = [](GObject_tag* object) { plot::startInUnitSquare(object, 2); },
    .badPropertyId = "ZEVRA:qv:line:BadProperty",
};
const ClassRegistration registration(lineClass);
const DrawnColorsRegistration colorsOnPages(&LINE_object, drawnColors);

// Tells the shared marker code how the markers of a line look, without showing it the record. The
// pointers are borrowed. The second block of the transformed data holds the sample index of each
// point, the same list by which LinePainter leaves out points that clipping inserted.
const plot::MarkerRegistration markers(&LINE_object, [](GObject_tag* object) -> plot::MarkerLook {
    const LineData* line = lineDataOf(object);
    if (!line) return {};
    return {.marker = line->marker,
            .size = line->markerSize,
            .lineWidth = line->lineWidth,
            .face = line->markerFaceColor.get(),
            .edge = line->markerEdgeColor.get(),
            .autoEdge = line->color.get(),
            .secondBlock = plot::MarkerLook::SecondBlock::dataIndices};
});

// Without a record this returns the shared empty vector rather than null, so the data getters
// below can be read without a separate case.
const NReals* dataOf(GObject_tag* object, NumbersPtr LineData::*member) {
    const LineData* line = lineDataOf(object);
    return line ? (line->*member).get() : &noNumbers;
}

}  // namespace

GObject_tag* create_line_object() { return goCreateObject(LINE_object); }
GObject_tag* line_default_parent(GObject_tag* candidate) { return plot::givenOrCurrentAxes(candidate); }

// The setters go through the property and not straight to the record, so that the listeners above
// update the limits and redraw the line. The cast only satisfies the general signature.
void set_line_xdata(GObject_tag* line, const NReals* value) { goSetPointer(line, "XData", const_cast<NReals*>(value)); }
void set_line_ydata(GObject_tag* line, const NReals* value) { goSetPointer(line, "YData", const_cast<NReals*>(value)); }
void set_line_zdata(GObject_tag* line, const NReals* value) { goSetPointer(line, "ZData", const_cast<NReals*>(value)); }
void set_line_color(GObject_tag* line, const Color_tag* value) {
    goSetPointer(line, "Color", const_cast<Color_tag*>(value));
}
void set_line_marker(GObject_tag* line, int marker) { goSetInt(line, "Marker", marker); }
void set_line_linestyle(GObject_tag* line, int style) { goSetInt(line, "LineStyle", style); }
int get_line_marker(GObject_tag* line) { return lineDataOf(line) ? lineDataOf(line)->marker : int(MARKER_NONE); }
int get_line_linestyle(GObject_tag* line) { return lineDataOf(line) ? lineDataOf(line)->lineStyle : int(LINE_NONE); }
const NReals* get_line_xdata(GObject_tag* line) { return dataOf(line, &LineData::x); }
const NReals* get_line_ydata(GObject_tag* line) { return dataOf(line, &LineData::y); }
const NReals* get_line_zdata(GObject_tag* line) { return dataOf(line, &LineData::z); }
const Color_tag* get_line_color(GObject_tag* line) {
    return lineDataOf(line) ? lineDataOf(line)->color.get() : nullptr;
}
// The value is as of the last transform, so a new marker size or line width shows here only after
// the next one.
int get_line_marker_margin(GObject_tag* line) { return lineDataOf(line) ? lineDataOf(line)->drawnMargin : 0; }
