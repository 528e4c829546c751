// The class uiflowcontainer: a container that arranges its children by flow_layout.h whenever it is validated.
#include "object_model/startup/library_startup.h"
#include "ui/containers/child_placement.h"
#include "ui/containers/container_rows.h"
#include "ui/display_managers/flow_child_limits.h"

namespace qv {
namespace {

struct FlowContainer : Container {
    FlowDirection direction = FlowDirection::automatic;
    double margin = 0;
};

constexpr PropertyEnumEntry directionWords[] = {
    word("auto", int(FlowDirection::automatic)),          word("autoreverse", int(FlowDirection::autoReverse)),
    word("lefttoright", int(FlowDirection::leftToRight)), word("topdown", int(FlowDirection::topDown)),
    word("righttoleft", int(FlowDirection::rightToLeft)), word("bottomup", int(FlowDirection::bottomUp))};
constexpr PropertyEnumTable directionTable = enumTable(directionWords);

constexpr PropertyRow rows[] = {
    container::backgroundColor,
    row<DataType::enumeration>("FlowDirection", field<&FlowContainer::direction>).values(directionTable),
    container::margin<&FlowContainer::margin>(),
    container::parent,
    container::position,
    container::units,
    container::resizeFcn,
    container::selected,
    plainVisibleRow,
    container::javaFrame,
};

bool layoutFlowContainer(GObject_tag* object, int okToRender) {
    const auto layout = [object](int width, int height, const std::vector<ObjectRef>& children) {
        const auto& flow = *static_cast<FlowContainer*>(object);
        std::vector<FlowLimits> limits;
        for (const ObjectRef& child : children) {
            FlowLimits& own = limits.emplace_back(flowLimitsOf(child.interface()));
            for (double* limit : {&own.width.min, &own.width.max, &own.height.min, &own.height.max})
                *limit = inDevicePixels(object, *limit);
        }
        return flowLayout(width, height, flow.direction, inDevicePixels(object, flow.margin), limits);
    };
    return validateWithLayout(object, okToRender, PlacingOrder::frontFirst, layout);
}

void qvUiflowcontainer(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runContainerCommand(UIFLOWCONTAINER_object, nlhs, plhs, nrhs, prhs);
}

const ClassDescriptor flowClass = {.name = "uiflowcontainer",
                                   .id = &UIFLOWCONTAINER_object,
                                   .rows = rows,
                                   .record = objectRecordOf<FlowContainer>(),
                                   .methods = containerMethods(layoutFlowContainer),
                                   .listeners = container::selectionListeners,
                                   .defaultParent = uiDefaultParent,
                                   .initialise = startAsFlatPrimitive,
                                   .addChildProperties = addFlowChildConstraintProperties,
                                   .description = "uiflowcontainer object",
                                   .holdsSceneViewer = true};
const ClassRegistration registration(flowClass);
const GatewaySlot slot("uiflowcontainer", qvUiflowcontainer);

}  // namespace
}  // namespace qv
