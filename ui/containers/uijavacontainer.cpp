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

// The data type of Java objects. Its values are global references; an empty array stands for none.
void* copyReference(const void* reference, PropertyRecord*) {
    return xzjNewGlobalRef(static_cast<xzjObject*>(const_cast<void*>(reference)));
}
void freeReference(void* reference, PropertyRecord*) { xzjDeleteGlobalRef(static_cast<xzjObject*>(reference)); }
bool isSameReference(PropertyValue a, PropertyValue b, PropertyRecord*) { return a.p == b.p; }
PropertyValue referenceFromArray(dqArray_tag* array, PropertyRecord*) { return qJava2jObject(array); }
std::optional<PropertyValue> checkedReference(dqArray_tag* array, PropertyRecord* record) {
    const PropertyValue reference = referenceFromArray(array, record);
    return reference.p || dqHoldsNothing(array) ? std::optional(reference) : std::nullopt;
}
dqArray_tag* referenceToArray(xzjObject* reference) { return jObject2qJava(xzjNewGlobalRef(reference)); }
const bool hasJavaObjectType =
    (propSetTypeEntry({DataType::javaObject, StorageKind::pointer, fetchAndConvert<referenceToArray>,
                       convertAndStore<checkedReference>, nullptr, copyReference, freeReference, isSameReference,
                       isSameReference, referenceFromArray}),
     true);

constexpr PropertyRow rows[] = {
    onOffRow<&JavaContainer::opaque>("Opaque"),
    row<DataType::javaObject>("JavaPeer", field<&JavaContainer::javaPeer>).access(canSet).status(hidden),
    row<DataType::javaObject>("FigureChild", field<&JavaContainer::figureChild>).access(canSet).status(hidden),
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
    if (!ggo_visible(container) || !peer) return false;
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
                                            .setUp = setUpClass,
                                            .description = "uijavacontainer object"};
const ClassRegistration registration(javaContainerClass);
const GatewaySlot slot("uijavacontainer", qvUijavacontainer);

}  // namespace
}  // namespace qv
