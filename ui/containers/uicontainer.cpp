// The class uicontainer, and the methods and the creation command that its subclasses share with it.
#include "ui/containers/uicontainer.h"

#include <ranges>

#include "figure/drawing/drawing.h"
#include "figure/figure_events.h"
#include "include/internal/axes_services.h"
#include "include/internal/print_services.h"
#include "include/internal/selection_handles.h"
#include "object_model/gateways/gateways.h"
#include "object_model/listeners/fixed_color.h"
#include "object_model/object_creation.h"
#include "object_model/startup/library_startup.h"
#include "platform/window/drawing/rectangles.h"
#include "ui/containers/container_rows.h"
#include "ui/display_managers/container_display_manager.h"

using qv::containerOf;
using qv::ObjectRef;

namespace {

bool usesQV2(GObject_tag* container) { return goUsesQV2(get_parent_figure(container)); }

int uicontainerPreValidate(GObject_tag* container, int okToRender) {
    DisplayManager* manager = usesQV2(container) ? getDisplayManager(container) : nullptr;
    const DisplayManager::Use use(manager);
    if (manager && okToRender)
        manager->render(getParentDisplayManager(container));
    else if (manager)
        manager->unrender(getParentDisplayManager(container));
    return okToRender;
}

// The dictionary method "update". It does nothing, and exists so that host code can call it on a container too.
class UiContainerUpdateMI final : public QBMethodInfo {
public:
    UiContainerUpdateMI() {
        setName("update");
        auto* signature = new QBMethodSignature;
        signature->addArgument(QBInterfaceType::getType());
        addSignature(signature);
    }
    void invoke(QBMethodSignature*, int&, dqArray_tag**, int, void**) override {}
};

// Returns the parent among the leading arguments, or null when there is none.
GObject_tag* parseContainerCreationArgs(int leading, dqArray_tag** args) {
    if (leading > 1) dqErrMsg(StandardError::tooManyInputs);
    if (leading < 0) dqErrMsg(StandardError::notEnoughInputs);
    if (leading == 0) return nullptr;
    if (!dqHoldsNumbers(args[0]) && !qv::isHandleObject(args[0]))
        dqErrorMsgIdAndTxt("ZEVRA:Uicontainer:InvalidInputArgument",
                           "Arguments may only include parent handle and param/value pairs");
    GObject_tag* parent = Matrix_to_GObject(args[0]);
    if (!isFigureObject(parent) && !isContainerObject(parent))
        dqErrorMsgIdAndTxt("ZEVRA:Uicontainer:InvalidParent",
                           "Parent handle must be a figure or uicontainer or uibuttongroup.");
    return parent;
}

void finishContainerCreation(const ObjectRef& container) {
    GObject_tag* figure = container ? get_parent_figure(container.get()) : nullptr;
    if (!figure) return;
    if (container.get()->selectionHandles && container.get()->visible) wm_CauseExpose(gf_window(figure));
    GO_InvalObject(figure);
}

void qvUicontainer(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runContainerCommand(UICONTAINER_object, nlhs, plhs, nrhs, prhs);
}

}  // namespace

TransformedData* uicontainerTransform(GObject_tag* container, int, DepthSortEntry*) {
    if (!goIsParentFigureLive(container)) return nullptr;
    const ObjectRef ref(container);
    const bool isVisible = container->visible;
    transformChildrenIfVisible(container);
    ContainerDisplayManager* manager = ref ? uicontainerGetDisplayManager(container) : nullptr;
    const DisplayManager::Use use(manager);
    // The containers in a visible one have just been transformed, and have shown or hidden their own children.
    using Depth = ContainerDisplayManager::Depth;
    if (manager) manager->setChildrenShown(isVisible, isVisible ? Depth::children : Depth::descendants);
    return nullptr;
}

void uicontainerReleaseFields(GObject_tag* container) {
    deallocateFixedColor(container, uicontainerGetBackgroundColor(container));
    qv::uiObjectDestroy(container);
}

bool uicontainerObjectInRect(GObject_tag* container, const zkrect* rect) {
    const zkrect* place = getUiContainerPixelPosition(container);  // also after a move that is not drawn yet
    if (guiSectRect(rect, place)) return true;
    return std::ranges::any_of(qv::childrenOf(container),
                               [rect](const ObjectRef& child) { return GO_ObjectInRect(child.get(), rect); });
}

// The same font has other pixels now.
void uicontainerScreenChanged(GObject_tag* container) {
    DisplayManager* manager = getDisplayManager(container);
    const DisplayManager::Use use(manager);
    if (manager) manager->fontChanged();
}

bool uicontainerOkToRender(GObject_tag* container, int) { return usesQV2(container) || isVisibleUpToFigure(container); }

void uicontainerValidateChildren(GObject_tag* container) { validateContainerChildren(container); }

bool uicontainerValidate(GObject_tag* container, int okToRender) {
    const ObjectRef ref(container);
    const zkrect place = *getUiContainerPixelPosition(container);
    sgo_bounds(container, &place);
    if (!ref) return false;
    rebuildSelectionHandles(container, okToRender,
                            [](GObject_tag* c, zkrect* rect) { *rect = *getUiContainerPixelPosition(c); });
    if (SelectionHandles* handles = container->selectionHandles) setSelectionHandleFrame(handles, place);
    if (ContainerDisplayManager* manager = uicontainerGetDisplayManager(container)) {
        const DisplayManager::Use use(manager);
        manager->fitTitleToHeight();
    }
    if (!ref) return false;
    // No event reports a new border, title or parent, or that a container further up has moved.
    if (*getUiContainerInnerPixelPosition(container) != containerOf(container).axesReference)
        qv::recomputeChildAxes(container);
    return true;
}

namespace qv {

void recomputeChildAxes(GObject_tag* container) {
    containerOf(container).axesReference = *getUiContainerInnerPixelPosition(container);
    for (const ObjectRef& child : childrenOf(container) | std::views::reverse) {
        if (!child || child.get()->classId != AXES_object) continue;
        GO_InvalObject(child.get());
        if (child) recompute_axis_render_data(child.get());
        GO_RequestRedraw(child.get(), REDRAW_WITH_CHILDREN);
    }
}

void setUpContainerClass(QBClass* containers) {
    addExistingResizeEvent(containers->getName());
    containers->addMethod(new UiContainerUpdateMI);
}

void runContainerCommand(int classId, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runCreationGateway(classId, {}, nlhs, nrhs, prhs, [&] {
        int settingCount = 0;
        dqArray_tag** settings = nullptr;
        const int leading = countLeadingNonPropertyArgs(nrhs, prhs, &settingCount, &settings);
        const CreationCommand command = {.classId = classId,
                                         .defaultParent = uiDefaultParent,
                                         .draw = Draw::never,
                                         .candidate = parseContainerCreationArgs(leading, prhs),
                                         .emptyWhenDeleted = true};
        finishContainerCreation(createObject(command, settingCount, settings, nlhs > 0 ? plhs : nullptr));
    });
}

namespace {

constexpr PropertyRow rows[] = {
    onOffRow<&GObject_tag::clipping>("Clipping").factory(1).status(overridesCommon),
    container::backgroundColor,
    container::parent,
    container::position,
    container::resizeFcn,
    container::selected,
    container::units,
    plainVisibleRow,
    container::javaFrame,
};

constexpr GObjectMethodTable methods = [] {
    GObjectMethodTable table = containerMethods(uicontainerValidate);
    table.getSubobjPoly = [](GObject_tag*, int, TransformedData*) -> DepthSortPolygon* { return nullptr; };
    table.preValidate = uicontainerPreValidate;
    return table;
}();

const ClassDescriptor containerClass = {.name = "uicontainer",
                                        .id = &UICONTAINER_object,
                                        .rows = rows,
                                        .record = objectRecordOf<Container>(),
                                        .methods = methods,
                                        .defaultParent = uiDefaultParent,
                                        .initialise = startAsFlatPrimitive,
                                        .setUp = setUpContainerClass,
                                        .description = "uicontainer object",
                                        .holdsSceneViewer = true};
const ClassRegistration registration(containerClass);
const DrawnColorsRegistration colorsOnPages(&UICONTAINER_object, [](GObject_tag* container) {
    return DrawnColors{.ground = uicontainerGetBackgroundColor(container)};
});
const GatewaySlot slot("uicontainer", qvUicontainer);

}  // namespace
}  // namespace qv
