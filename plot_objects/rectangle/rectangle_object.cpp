// The class of rectangles: its properties, how it reacts to their changes, and its command.
#include "plot_objects/rectangle/rectangle_object.h"

#include <array>

#include "include/gateways.h"
#include "include/internal/axes_services.h"
#include "include/internal/print_services.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/common/fixed_colors.h"
#include "plot_objects/common/plot_class.h"

using namespace qv;

namespace {

// ---- Properties ----

NReals* checkedCurvature(dqArray_tag* value) {
    // Refuses in two ways: a wrong count returns null, a value out of range raises an error. An
    // accepted array passes to the caller.
    NumbersPtr numbers(Matrix_to_NReals(value));
    if (!numbers || numbers->count < 1 || numbers->count > 2) return nullptr;
    // Asking for what is allowed, and not for what is forbidden, also refuses NaN, for which both
    // comparisons are false.
    if (!std::all_of(numbers->data, numbers->data + numbers->count, [](double c) { return c >= 0 && c <= 1; }))
        dqErrorMsgIdAndTxt("ZEVRA:qv:rectangle:OutsideCurvatureRange",
                           "Curvature values must be between 0 and 1 inclusive");
    return numbers.release();
}

constexpr double zeros[2] = {};
// NReals wants a pointer to writable numbers, but these are constant and must never be written.
// Two zeros make shapeOf return a plain rectangle.
constexpr NReals noCurvature = {2, const_cast<double*>(zeros)};
constexpr zevraRect unitSquare = {0, 0, 1, 1};

constexpr PropertyRow rows[] = {
    plot::displayName<&RectangleData::displayName>,
    plot::annotation<&RectangleData::annotation>,
    row<DataType::realVector>("Curvature", field<&RectangleData::curvature>)
        .factory(&noCurvature)
        .check(convertAndStore<checkedCurvature>),
    plot::eraseMode,
    row<DataType::colorOrNone>("FaceColor", field<&RectangleData::faceColor>).values(noColorTable),
    row<DataType::colorOrNone>("EdgeColor", field<&RectangleData::edgeColor>).values(noColorTable).factory(&blackColor),
    plot::lineStyle<&RectangleData::lineStyle>,
    plot::lineWidth<&RectangleData::lineWidth>,
    plot::parent,
    row<DataType::position>("Position", field<&RectangleData::position>).factory(&unitSquare),
};
// Stops the build if a property is listed twice.
static_assert(namesAreUnique(rows));

// ---- Reactions ----

std::array<Color_tag*, 2> colorsOf(GObject_tag* object) {
    const RectangleData* rectangle = rectangleDataOf(object);
    // Returns two null colours once the private data are gone, so the destroy method and the
    // Parent listeners can call this without a test of their own.
    if (!rectangle) return {};
    return {rectangle->edgeColor.get(), rectangle->faceColor.get()};
}

// Widens the limits to both ends of each side: position 2, 1, 3, 4 reports x from 2 to 5 and y
// from 1 to 5. With a negative width or height the second end is the smaller one. The axes hear of
// the change only after both directions are updated.
void positionChanged(const PropertyChange& change) {
    const auto* place = change.current.as<const zevraRect>();
    if (!place) return;
    const double x[] = {place->x, place->x + place->width}, y[] = {place->y, place->y + place->height};
    plot::updateLimits(change.object, plot::xDimension, x, 2);
    plot::updateLimits(change.object, plot::yDimension, y, 2);
    axis_child_data_changed(change.object);
}

// A property that needs two steps on one side of the change has two rows, whose order matters. For
// a colour that is undraw, then release the old one; after the change, allocate the new one, then
// redraw. Position updates the limits before its redraw, and Parent installs the colour table
// before taking colours from it.
constexpr ListenerBinding listeners[] = {
    // property, before the change, after it
    {"Curvature", undraw, redraw},
    {"EraseMode", eraseModeCheck, redraw},
    {"FaceColor", undraw, allocateColor},
    {"FaceColor", releaseColor, redraw},
    {"EdgeColor", undraw, allocateColor},
    {"EdgeColor", releaseColor, redraw},
    {"LineStyle", undraw, redraw},
    {"LineWidth", undraw, redraw},
    {"Parent", plot::releaseFixedColors<colorsOf>, plot::installColorTable},
    {"Parent", nullptr, plot::takeFixedColors<colorsOf>},
    {"Position", undraw, positionChanged},
    {"Position", nullptr, redraw},
};

DrawnColors drawnColors(GObject_tag* object) {
    const RectangleData& rectangle = *rectangleDataOf(object);
    // A filled rectangle reports that it hides what lies behind and names no line colour. Without
    // a face the edge colour is reported, which may be null.
    if (rectangle.faceColor) return {.coversGround = true};
    return {.lines = {rectangle.edgeColor.get()}};
}

// ---- The class ----

constexpr DefaultParentFcn* rectangle_default_parent = plot::givenOrCurrentAxes;

// Ties the drawing functions to the class. What transform returns is the data that render,
// zBufferRenderer and getSubobjPoly later read as four corners.
const ClassDescriptor rectangleClass = {
    .name = "rectangle",
    .id = &RECTANGLE_object,
    .rows = rows,
    .privateRecord = privateRecordOf<RectangleData>(),
    .methods = {.transform = rectangle::transform,
                .destroy = [](GObject_tag* object) { plot::releaseColorPlaces(object, colorsOf(object)); },
                .objectInRect = rectangle::isInRect,
                .render = rectangle::paint,
                .zBufferRenderer = rectangle::drawIntoBuffer,
                .okToRender = rectangle::isOkToRender,
                .getSubobjPoly = rectangle::outlineOf},
    .listeners = listeners,
    .defaultParent = rectangle_default_parent,
    .hasQuietStart = true,
    .initialise = [](GObject_tag* object) { plot::startInUnitSquare(object, 2); },
    .badPropertyId = "ZEVRA:qv:rectangle:BadProperty",
};
// Registers the class while the program starts, so it must stay below rectangleClass, which it
// refers to.
const ClassRegistration registration(rectangleClass);
const DrawnColorsRegistration colorsOnPages(&RECTANGLE_object, drawnColors);

}  // namespace

// Uses the same default parent as the class, so that the command and other ways of creating a
// rectangle agree.
void qvRectangle(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    plot::runPlotCommand({RECTANGLE_object, rectangle_default_parent}, nlhs, plhs, nrhs, prhs);
}
