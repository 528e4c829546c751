// The classes uipushtool, uitoggletool, uisplittool and uitogglesplittool. See tool_callbacks.cpp for what a click
// does.
#include "ui/toolbars/tool_objects.h"

#include "object_model/properties/set_checks.h"
#include "object_model/startup/library_startup.h"
#include "ui/bar_objects.h"
#include "ui/controls/uicontrol_setters.h"

using namespace qv;
using namespace qv::ui;

namespace {

void setCData(GObject_tag* tool, PropertyValue value, PropertyRecord* record) {
    storeField(toolOf(tool).cdata, value, record);
    if (!value.p) tool->trueColor = false;
}

constexpr PropertyRow callback = row<DataType::callback>("Callback", field<&Tool::callback>),
                      clickedCallback = row<DataType::callback>("ClickedCallback", field<&Tool::clickedCallback>),
                      onCallback = row<DataType::callback>("OnCallback", field<&Tool::onCallback>),
                      offCallback = row<DataType::callback>("OffCallback", field<&Tool::offCallback>),
                      cdata = row<DataType::array>("CData", field<&Tool::cdata>)
                                  .set(setCData)
                                  .check(convertAndStore<checkUicontrolCData>),
                      enable = onOffRow<&Tool::enable>("Enable").factory(1),
                      separator = onOffRow<&Tool::separator>("Separator"), state = onOffRow<&Tool::state>("State"),
                      tooltip = row<DataType::string>("TooltipString", field<&Tool::tooltip>),
                      requireJavaFigures = onOffRow<&Tool::requireJavaFigures>("RequireJavaFigures").status(hidden);

constexpr PropertyRow pushRows[] = {clickedCallback,   cdata, enable, separator, tooltip, plainVisibleRow,
                                    requireJavaFigures};
constexpr PropertyRow toggleRows[] = {clickedCallback, cdata, enable,  onCallback,     offCallback,
                                      separator,       state, tooltip, plainVisibleRow};
constexpr PropertyRow splitRows[] = {callback,         clickedCallback, cdata,   enable,
                                     javaContainerRow, separator,       tooltip, plainVisibleRow};
constexpr PropertyRow toggleSplitRows[] = {callback,    clickedCallback, cdata, enable,  javaContainerRow, onCallback,
                                           offCallback, separator,       state, tooltip, plainVisibleRow};

constexpr ClassDescriptor toolClass(const char* name, int* id, std::span<const PropertyRow> rows,
                                    const char* description) {
    return {.name = name,
            .id = id,
            .rows = rows,
            .record = objectRecordOf<Tool>(),
            .methods = barMethods,
            .defaultParent = uitoolDefaultParent,
            .initialise = startAsFlatPrimitive,
            .description = description};
}
constexpr ClassDescriptor classes[] = {
    toolClass("uipushtool", &UIPUSHTOOL_object, pushRows, "uipushtool object"),
    toolClass("uitoggletool", &UITOGGLETOOL_object, toggleRows, "uitoggletool object"),
    toolClass("uisplittool", &UISPLITTOOL_object, splitRows, "uisplittool object"),
    toolClass("uitogglesplittool", &UITOGGLESPLITTOOL_object, toggleSplitRows, "uitogglesplittool object"),
};
const ClassRegistration registrations[] = {ClassRegistration(classes[0]), ClassRegistration(classes[1]),
                                           ClassRegistration(classes[2]), ClassRegistration(classes[3])};

template <const int& ClassId>
void toolCommand(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    const bool isToggleTool = ClassId == UITOGGLETOOL_object;
    runBarCommand({.classId = ClassId, .defaultParent = uitoolDefaultParent, .emptyWhenDeleted = !isToggleTool},
                  isToggleTool ? "Invalid object handle" : "Invalid parent handle", nlhs, plhs, nrhs, prhs);
}
constexpr dqGateway qvUipushtool = toolCommand<UIPUSHTOOL_object>, qvUitoggletool = toolCommand<UITOGGLETOOL_object>,
                    qvUisplittool = toolCommand<UISPLITTOOL_object>,
                    qvUitogglesplittool = toolCommand<UITOGGLESPLITTOOL_object>;
const GatewaySlot slots[] = {{"uipushtool", qvUipushtool},
                             {"uitoggletool", qvUitoggletool},
                             {"uisplittool", qvUisplittool},
                             {"uitogglesplittool", qvUitogglesplittool}};

}  // namespace
