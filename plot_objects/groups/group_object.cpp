// The class qvgroup: plot objects that are shown, selected and hit as one.
#include "include/gateways.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/groups/group_behaviour.h"

using namespace qv;

namespace {

constexpr PropertyRow rows[] = {group::annotation,  group::displayName, plot::eraseMode,
                                group::hitTestArea, group::selected,    group::visible};
static_assert(namesAreUnique(rows));

// Visible has two entries because each holds one reaction after the change: the limits are
// refreshed, and the object is redrawn. undraw comes before the change, while the old state still
// tells what is on the screen.
constexpr ListenerBinding listeners[] = {
    // property, before the change, after it
    {"EraseMode", eraseModeCheck, redraw},
    {"Selected", nullptr, group::selectChildren},
    {"Visible", undraw, group::refreshLimits},
    {"Visible", nullptr, redraw},
};

// The descriptor and the command both use this constant, so they choose the parent by the same
// rule.
constexpr DefaultParentFcn* group_default_parent = plot::givenOrCurrentAxes;

const ClassDescriptor groupClass = {
    .name = "qvgroup",
    .id = &GROUP_object,
    .rows = rows,
    .privateRecord = privateRecordOf<GroupData>(),
    .methods = group::methods,
    .listeners = listeners,
    .defaultParent = group_default_parent,
    .hasQuietStart = true,
    .initialise = group::start,
    .setUp = group::addUpdateMethod,
    .badPropertyId = "ZEVRA:qv:group:BadProperty",
};
// Must stay below groupClass: objects in one source file are initialised in order, and this one
// takes the finished descriptor.
const ClassRegistration registration(groupClass);

}  // namespace

void qvGroup(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    group::runCommand(GROUP_object, group_default_parent, nlhs, plhs, nrhs, prhs);
}
