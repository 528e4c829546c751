#include "ui/containers/uijavacontainer.h"

#include "object_model/startup/library_startup.h"
#include "platform/java/calls.h"
#include "platform/java/frames.h"
#include "platform/java/host_values.h"
#include "ui/containers/container_rows.h"
#include "ui/display_managers/display_manager_factory.h"

dqArray_tag* uijavacontainerGetPrintImage(GObject_tag* container) {
    static java::Method getFigureComponent(qv::figureChildClass, "getFigureComponent", "()Ljava/awt/Component;");
    const java::Ref component = getFigureComponent(qv::javaContainerOf(container).figureChild.get()).object;
    const zkrect place = *getUiContainerPixelPosition(container);
    dqArray_tag* image = nullptr;
    QKV_GetPrintImage(component.get(), place.right - place.left, place.bottom - place.top, &image);
    return image;
}

namespace qv {
namespace {

// Unlike other properties of Java objects, these two take no plain value that could be converted to one.
std::optional<PropertyValue> checkedReference(dqArray_tag* array) {
    const PropertyValue reference = qJava2jObject(array);
    return reference.p || dqHoldsNothing(array) ? std::optional(reference) : std::nullopt;
}
template <auto Member>
constexpr PropertyRow referenceRow(const char* name) {
    return row<DataType::javaObject>(name, field<Member>)
        .check(convertAndStore<checkedReference>)
        .access(canSet)
        .status(hidden);
}

constexpr PropertyRow rows[] = {
    onOffRow<&JavaContainer::opaque>("Opaque"),
    referenceRow<&JavaContainer::javaPeer>("JavaPeer"),
    referenceRow<&JavaContainer::figureChild>("FigureChild"),
    container::backgroundColor,
    container::parent,
    container::position,
    container::units,
    container::resizeFcn,
    container::selected,
    plainVisibleRow,
};

bool uijavacontainerOkToRender(GObject_tag* container, int flag) {
    return uicontainerOkToRender(container, flag) && javaContainerOf(container).opaque;
}

bool uijavacontainerIsDrawable(GObject_tag* container) {
    xzjObject* peer = javaContainerOf(container).javaPeer.get();
    if (!container->visible || !peer) return false;
    const java::Ref peerClass(xzjGetObjectClass(peer));
    return xzjCallBooleanMethod(peer, xzjGetMethod(peerClass.get(), "isVisible", "()Z"));
}

class QvjavacomponentGetPrintImage final : public QBMethodInfo {
public:
    QvjavacomponentGetPrintImage() {
        setName("getPrintImage");
        auto* signature = new QBMethodSignature("dqArray");
        signature->addArgument(QBInterfaceType::getType());
        addSignature(signature);
    }
    void invoke(QBMethodSignature*, int& nlhs, dqArray_tag** plhs, int count, void** arguments) override {
        GObject_tag* container = count == 1 ? graphicsObjectOf(static_cast<QBInterface*>(arguments[0])) : nullptr;
        if (!container || container->classId != UIJAVACONTAINER_object || toolkitOf(container) != Toolkit::java)
            dqErrorMsgIdAndTxt("ZEVRA:Qvjavacomponent:getPrintImage",
                               "getPrintImage must be called on a valid qvjavacomponent handle");
        nlhs = std::max(nlhs, 1);
        plhs[0] = uijavacontainerGetPrintImage(container);
    }
};

void setUpClass(QBClass* containers) {
    setUpContainerClass(containers);
    containers->addMethod(new QvjavacomponentGetPrintImage);
}

void qvUijavacontainer(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runContainerCommand(UIJAVACONTAINER_object, nlhs, plhs, nrhs, prhs);
}

constexpr GObjectMethodTable methods = [] {
    GObjectMethodTable table = containerMethods(nullptr);
    table.okToRender = uijavacontainerOkToRender;
    table.isDrawable = uijavacontainerIsDrawable;
    table.validateChildren = nullptr;
    return table;
}();

const ClassDescriptor javaContainerClass = {.name = "qvjavacomponent",
                                            .id = &UIJAVACONTAINER_object,
                                            .rows = rows,
                                            .record = objectRecordOf<JavaContainer>(),
                                            .methods = methods,
                                            .listeners = container::selectionListeners,
                                            .defaultParent = uiDefaultParent,
                                            .initialise = startAsFlatPrimitive,
                                            .setUp = setUpClass,
                                            .description = "uijavacontainer object"};
const ClassRegistration registration(javaContainerClass);
const GatewaySlot slot("uijavacontainer", qvUijavacontainer);

}  // namespace
}  // namespace qv
