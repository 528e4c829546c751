// The class of lights. A light is never drawn; the axes reads it when it renders surfaces and patches.
#include "include/gateways.h"
#include "include/internal/plot_services.h"
#include "object_model/redraw.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/common/shared_property_rows.h"

using namespace qv;

namespace {

// The property rows write these fields through pointers to members, and the getters at the end of
// the file lend them to the code that lights surfaces. Nothing else holds the light's state, so
// freeing the record frees all of it.
struct LightData {
    Real_point3 position = {};  // in data coordinates; a direction if the light is infinite
    ColorPtr color;
    int style = LIGHT_INFINITE;
    TextPtr displayName;
    plot::AnnotationSlot annotation;
};
LightData* lightDataOf(const GObject_tag* light) { return static_cast<LightData*>(light->privateData); }

constexpr PropertyEnumEntry styleWords[] = {word("infinite", LIGHT_INFINITE), word("local", LIGHT_LOCAL)};
constexpr PropertyEnumTable styleTable = enumTable(styleWords);
// With the factory style this is a direction, 45 degrees up from the x axis towards z. Its length
// is about 1.41, so readers of the position do not get a unit vector. The row below keeps its
// address, so it needs static storage.
constexpr Real_point3 factoryPosition = {1, 0, 1};

constexpr PropertyRow rows[] = {
    plot::displayName<&LightData::displayName>.status(hidden),
    plot::annotation<&LightData::annotation>.status(hidden),
    row<DataType::point3>("Position", field<&LightData::position>).factory(&factoryPosition),
    row<DataType::color>("Color", field<&LightData::color>).factory(&whiteColor),
    row<DataType::enumeration>("Style", field<&LightData::style>).values(styleTable),
};
static_assert(namesAreUnique(rows));

// A light affects every lit object of its axes.
void redrawAxes(const PropertyChange& change) {
    // A light without an axes has nothing to redraw. Otherwise the axes is redrawn with its
    // children, because the light itself leaves no pixels that could be renewed.
    GObject_tag* axes = get_parent_axes(change.object);
    if (!axes) return;
    GO_InvalObject(axes);
    GO_RequestRedraw(axes, REDRAW_WITH_CHILDREN);
}
constexpr ListenerBinding listeners[] = {
    {"Position", nullptr, redrawAxes},
    {"Color", nullptr, redrawAxes},
    {"Style", nullptr, redrawAxes},
};

// The class and the light command share this constant, so both ways of making a light choose its
// parent alike.
constexpr DefaultParentFcn* light_default_parent = plot::currentAxes;

const ClassDescriptor lightClass = {
    .name = "light",
    .id = &LIGHT_object,
    .rows = rows,
    .privateRecord = privateRecordOf<LightData>(),
    .methods = {.destroy = [](GObject_tag*) {},  // the private record owns everything
                .objectInRect = [](GObject_tag*, const zkrect*) { return false; },
                .okToRender = [](GObject_tag*, int) { return false; }},
    .listeners = listeners,
    .defaultParent = light_default_parent,
    .hasQuietStart = true,
    .initialise = [](GObject_tag* object) { plot::startFlat(object, 1); },
    .badPropertyId = "ZEVRA:qv:light:BadProperty",
};
const ClassRegistration registration(lightClass);

}  // namespace

// Returns a borrowed pointer to the first of three consecutive doubles in the record, or null
// without a record. It is valid only as long as the light, and later changes of Position show
// through it.
const double* get_light_position(GObject_tag* light) {
    return lightDataOf(light) ? &lightDataOf(light)->position.x : nullptr;
}
Color_tag* get_light_color(GObject_tag* light) {
    return lightDataOf(light) ? lightDataOf(light)->color.get() : nullptr;
}
int get_light_style(GObject_tag* light) { return lightDataOf(light) ? lightDataOf(light)->style : LIGHT_INFINITE; }

void qvLight(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    plot::runPlotCommand({LIGHT_object, light_default_parent, Draw::never}, nlhs, plhs, nrhs, prhs);
}
