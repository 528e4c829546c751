/*
 * Sets up an axes record by hand and runs the steps of an update on it. The constructor links
 * object, data and render data; tests then change fields, call update(), and read the outcome
 * through pixel(), labels() and labelBoxes(). The writeback functions below store their values
 * straight in the same data, without comparing them or notifying anyone, and the geometry helpers
 * compute plain bounds.
 */
#include "tests/axes/plain_axes.h"

#include <algorithm>
#include <cmath>

#include "axes/properties/automatic_values.h"
#include "axes/tick_geometry.h"
#include "object_model/values/conversion.h"

// Ids of the warnings since the latest PlainAxes was constructed. The hook captures nothing, so it
// needs a global to write to.
std::vector<std::string> warnings;

PlainAxes::PlainAxes(std::initializer_list<double> limits)
    : render(*(data.renderData = std::make_unique<AxisRenderData>(&object))), window(wr_Create()) {
    object.privateData = &data;
    // One flat run of low and high for x, then y, then z. A shorter list leaves the other limits
    // as they were.
    std::copy(limits.begin(), limits.end(), render.renderLimits[0]);
    render.positionRect = {31, 73, 374, 507};  // of a figure of 560 by 420 pixels
    dqSetWarningHook([](const char* id, const char*) { warnings.push_back(id); });
    warnings.clear();
}

PlainAxes::~PlainAxes() {
    // `data` is a member and goes away with this object, so the record must not keep pointing to
    // it.
    object.privateData = nullptr;
    dqSetWarningHook(nullptr);
    wr_Destroy(window);
}

// Only stores the angles; the transforms follow at the next update() or computeTransform().
void PlainAxes::look(double azimuth, double elevation) { set_axis_view_values(&object, azimuth, elevation); }

void PlainAxes::update() {
    // Set anew each time, because computeTransform() may find that the axes cannot be drawn. In
    // that case the steps for limits and ticks are skipped and earlier results stay.
    render.renderable = true;
    render.plotBoxRect = render.positionRect;
    computeTransform(render.transforms);
    if (!render.renderable) return;
    nicefyAxesLimits(render, window);
    // The limits may have changed in the step before, and ticks must be placed with the transform
    // of the final limits.
    computeTransform(render.transforms);
    computeAxesTicks(render, window);
    computeTickLabels(render, window);
}

// Builds the mapping on each call, so it follows the current transforms.
Real_point3 PlainAxes::pixel(double x, double y, double z) const { return qv::axes::DataToPixel(render)(x, y, z); }

std::string PlainAxes::labels(int axis) const {
    std::string text;
    for (int i = 0; i < render.tickLabels[axis].getCount(); ++i)
        text += render.tickLabels[axis].getStringAt(i) + std::string(" ");
    // An exponent of 0 adds nothing; with 3, labels 0 1 2 read "0 1 2 x10^3".
    int exponent = render.tickLabelScaleFactorExponent[axis];
    return exponent ? text + "x10^" + std::to_string(exponent) : text;
}

std::vector<zkrect> PlainAxes::labelBoxes(int axis) const {
    std::vector<zkrect> boxes;
    for (int k = 0; k < render.numTicksInRange[axis]; ++k) {
        const Spoint2* tick = render.tickPixels[axis] + k * qv::axes::pointsPerTick;
        Spoint2 origin = tick[qv::axes::labelAnchor], corner = tick[qv::axes::labelCorner];
        // The anchor is the lower left of the label and the corner its upper right, stored in the
        // order top, left, bottom, right.
        boxes.push_back({corner.y, origin.x, origin.y, corner.x});
    }
    return boxes;
}

// Stand-ins that only store the value.
void writeback_axis_lim(GObject_tag* axes, int axis, double low, double high) {
    axesDataOf(axes).limits[axis][0] = low;
    axesDataOf(axes).limits[axis][1] = high;
}
void writeback_axis_ticks(GObject_tag* axes, int axis, TickList* ticks) {
    qv::axes::setTicks(*axesDataOf(axes).renderData, axis, TickListPtr(ticks));
}
void writeback_axis_ticklabels(GObject_tag* axes, int axis, const NStrings* labels) {
    axesDataOf(axes).renderData->tickLabels[axis] = *labels;
}
void writeback_axis_TickDir(GObject_tag* axes, int value) { axesDataOf(axes).tickDir = value; }
void writeback_axis_CameraViewAngle(GObject_tag* axes, double value) { axesDataOf(axes).cameraViewAngle = value; }
void writeback_axis_CameraUpVector(GObject_tag* axes, const Real_point3& p) { axesDataOf(axes).cameraUpVector = p; }
void writeback_axis_CameraPosition(GObject_tag* axes, const Real_point3& p) { axesDataOf(axes).cameraPosition = p; }
void writeback_axis_CameraTarget(GObject_tag* axes, const Real_point3& p) { axesDataOf(axes).cameraTarget = p; }
void set_axis_view_values(GObject_tag* axes, double azimuth, double elevation) {
    AxesData& data = axesDataOf(axes);
    data.view[0] = azimuth;
    data.view[1] = elevation;
    // Fractions are dropped first, so 90.6 counts as 90. A view of 0, 90 gives 2, and -37.5, 30
    // gives 3.
    data.dimension = std::fmod(std::trunc(azimuth), 90) == 0 && std::fmod(std::trunc(elevation), 90) == 0 ? 2 : 3;
}
// Reports a living axes without doing anything, so callers go on.
UpdateResult updateAxisRenderData(GObject_tag*) { return AXES_ALIVE; }
void placeAxisLabel(AxisRenderData&, int, const zkrect&, double) {}
void placeTitle(GObject_tag*, const zkrect&) {}

// Stand-ins for the object model, which these tests do not link.
void sgo_bounds(GObject_tag* object, const zkrect* rect) { object->bounds = *rect; }
// The bounds are lowest x, lowest y, highest x, highest y. The first point is read before the
// loop, so there must be at least one.
void computePoint3ListBounds(const Real_point3* points, double bounds[4], int count) {
    bounds[0] = bounds[2] = points[0].x;
    bounds[1] = bounds[3] = points[0].y;
    for (int i = 1; i < count; ++i) {
        bounds[0] = std::min(bounds[0], points[i].x);
        bounds[1] = std::min(bounds[1], points[i].y);
        bounds[2] = std::max(bounds[2], points[i].x);
        bounds[3] = std::max(bounds[3], points[i].y);
    }
}
void computePointListRect(const Spoint2* points, zkrect* rect, int count) {
    *rect = {points[0].y, points[0].x, points[0].y, points[0].x};
    for (int i = 1; i < count; ++i)
        *rect = {std::min<int>(rect->top, points[i].y), std::min<int>(rect->left, points[i].x),
                 std::max<int>(rect->bottom, points[i].y), std::max<int>(rect->right, points[i].x)};
}
// Reorders x, y, x, y to top, left, bottom, right and truncates towards zero: {10.9, -0.5, 20, 30}
// becomes {0, 10, 30, 20}.
void RealRect_to_Rect(zkrect* rect, const double r[4]) { *rect = {int(r[1]), int(r[0]), int(r[3]), int(r[2])}; }
