/*
 * Creates, finds and destroys the wrappers of dictionary objects. qbdInterfaceToGObject returns
 * the wrapper attached to an object or makes one, and then hands the object to the class's
 * initialise method through the variable beingWrapped. From then on the wrapper holds a reference
 * to the object, and the object knows the wrapper by an attachment and a listener. Destroying the
 * wrapper cuts these links before it destroys the object.
 */
#include "bridges/wrapped_dictionary_class.h"
#include "object_model/startup/class_catalogue.h"
#include "object_model/startup/library_startup.h"
#include "object_model/values/conversion.h"
#include "platform/objects/dictionary/delivery.h"

namespace {

// A dictionary object keeps its wrapper as an attachment.
int wrapperKey() {
    // Taken from the shared counter once, so all wrappers use the same key.
    static const int key = ++QBInterface::sNextUniqueAttachmentKey;
    return key;
}

// The object for which a wrapper is being made
QBInterface* beingWrapped = nullptr;
// Clears the variable even if making the wrapper throws. Otherwise the next wrapper could adopt
// the wrong object.
struct BeingWrapped {
    explicit BeingWrapped(QBInterface* i) { beingWrapped = i; }
    ~BeingWrapped() { beingWrapped = nullptr; }
};

void dictionaryObjectDestroyed(QBInterface*, void* wrapper, void*, bool) {
    qbdDestroyObject(static_cast<GObject_tag*>(wrapper));
}

void initDictionaryObjectWrapper(GObject_tag* wrapper, const QBInterfaceRef& object) {
    auto& wrapped = *static_cast<qv::WrappedObject*>(wrapper->privateData);
    wrapped.object = object;
    wrapped.destroyedListener.reset(qbdNewDestroyedListener(object.get(), dictionaryObjectDestroyed, wrapper));
    object.get()->setAttachment(wrapperKey(), wrapper);
    wrapper->hasZeroZ = true;
}

GObject_tag* wrap(QBInterface* i, const qv::ObjectClass& wrapperClass) {
    BeingWrapped scope(i);
    GObject_tag* wrapper = qv::makeObject(wrapperClass);
    // Activation has to wait until the wrapper is completely made.
    if (wrapper) qbiActivate(wrapper->qbi);  // else a listener deleted it
    return wrapper;
}

// Returns the graphics handle of a dictionary object.
void dictionaryObjectHandleBuiltin(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    GObject_tag* object = MatrixToQBDGObject(prhs[0]);
    plhs[0] = object ? Real_to_Matrix(object->handle) : dqCreateDoubleMatrix(0, 0, 0);
}
const qv::GatewaySlot slot("dictionaryhandle", dictionaryObjectHandleBuiltin);

}  // namespace

void qv::createDictionaryObjectWrapper(GObject_tag* wrapper) {
    // Taken and cleared in one step, so another wrapper made during this initialisation does not
    // adopt the same object.
    QBInterfaceRef object(std::exchange(beingWrapped, nullptr));
    if (!object.get()) {
        QBInterface* made = qbcCreateObject(wrappedClassOf(wrapper), nullptr);
        object = QBInterfaceRef(made);
        // The QBInterfaceRef holds a reference of its own, so the one from the creation is given
        // back. Otherwise the object could outlive its wrapper.
        qbiReleaseReference(made);
    }
    if (!object.get())
        dqErrorMsgIdAndTxt("ZEVRA:qv:qbd_interface:CannotInstantiateClass", "%s class can not be instantiated",
                           utGetClassName(wrapper->classId));
    initDictionaryObjectWrapper(wrapper, object);
}

// Also destroys the dictionary object, unless its own destruction led here.
void qv::destroyDictionaryObjectWrapper(GObject_tag* wrapper) {
    auto& wrapped = *static_cast<WrappedObject*>(wrapper->privateData);
    // Goes first, so that destroying the object below does not call dictionaryObjectDestroyed for
    // a wrapper that is already being destroyed.
    wrapped.destroyedListener.reset();
    // The local reference keeps the object alive to the end of this function, while the wrapper no
    // longer refers to it.
    QBInterfaceRef object = std::exchange(wrapped.object, QBInterfaceRef());
    if (!object.get()) return;
    // From here on, qbdInterfaceToGObject cannot return the dying wrapper.
    object.get()->setAttachment(wrapperKey(), nullptr);
    FirstError lost;  // the wrapper is deleted even after an error
    lost.guard([&] { qbiDestroy(object.get()); });
}

GObject_tag* qbdInterfaceToGObject(QBInterface* i) {
    QBClass* dictionaryClass = i && !qbiIsDestroyed(i) ? i->getDatabaseClass() : nullptr;
    if (!dictionaryClass) return nullptr;
    // Looked up before anything is made, so an object keeps a single wrapper. Objects that already
    // belong to a graphics object return that one and are not wrapped.
    if (void* wrapper = i->getAttachment(wrapperKey())) return static_cast<GObject_tag*>(wrapper);
    if (GObject_tag* own = qv::graphicsObjectOf(i)) return own;
    const qv::ObjectClass* wrapperClass = qv::wrapperClassOf(dictionaryClass);
    // Null when the name of the dictionary class is already taken by another class.
    return wrapperClass ? wrap(i, *wrapperClass) : nullptr;
}
