// Creates and destroys wrappers, and navigates from a wrapper to its parent, children and siblings.
#include "bridges/class_objects/wrapper.h"

#include "bridges/dictionary_bridge.h"
#include "object_model/object_class.h"

using qv::wrappers::objectOf;
using vzob::VZOInterface;
using vzob::VZOInterfacePtr;

namespace {

VZOInterfacePtr sceneViewerOf(const GObject_tag* object) {
    return object ? goGetSceneViewerPtr(object) : VZOInterfacePtr();
}

// A parent's scene viewer follows the last child, and comes before the first.
VZOInterfacePtr neighbour(VZOInterface* wrapper, QBInterface* (*side)(QBInterface*)) {
    // If the parent has a viewer V and the children A and B, the right neighbour of B and the left
    // neighbour of A are both V. A sibling without a wrapper counts as none.
    QBInterface* node = getWrapperQBInterface(wrapper);
    if (!node) return {};
    const VZOInterfacePtr sibling = getQBInterfaceWrapper(side(node));
    return sibling ? sibling : sceneViewerOf(ggo_parent(objectOf(wrapper)));
}

}  // namespace

// The dot belongs to the test: "qflvzob.figure" passes, but a package whose name merely starts the
// same way does not. The object is kept as instance data under the short class name, and this is
// null once destroyVZOWrapper has cleared it.
GObject_tag* qv::wrappers::objectOf(const VZOInterface* wrapper) {
    const vzob::VZOClass* own = wrapper ? wrapper->getClass() : nullptr;
    if (!own || !std::string_view(own->getFullName()).starts_with("qflvzob.")) return nullptr;
    return static_cast<GObject_tag*>(wrapper->getInstanceData(getVZOClassName(wrapper)));
}

dqArray_tag* qv::wrappers::arrayOf(const VZOInterfacePtr& instance) {
    if (!instance) return omCreateVZOBEmpty();
    dqArray_tag* array = omCreateVZOBMatrix(1, 1, instance->getClass()->getFullName());
    omSetArrayElement(array, 0, instance);
    return array;
}

vzob::VZONameID getVZOClassName(const VZOInterface* instance) { return instance->getClass()->getName(); }

// The class must already be registered, because the result of findClass is used untested.
// className is also the key of the instance data, so it must equal the name that getVZOClassName
// returns. The data is set before the object gets its wrapper, so nobody finds a wrapper without
// its object.
void createVZOWrapper(GObject_tag* object, const char* className) {
    if (goGetVZOWrapper(object)) return;
    const VZOInterfacePtr wrapper = vzob::vzoiToClass(getQflvzobPackage()->findClass(className))->newInstance();
    wrapper->setInstanceData(className, object);
    goSetVZOWrapper(object, wrapper);
}

// The instance data is cleared first, so code that runs during the deletion sees a wrapper without
// an object. The local pointer is still needed for deleteInstance after the object's field has
// been emptied.
void destroyVZOWrapper(GObject_tag* object) {
    const VZOInterfacePtr wrapper = goGetVZOWrapper(object);
    if (!wrapper) return;
    wrapper->setInstanceData(getVZOClassName(wrapper.get()), nullptr);
    goSetSceneViewerPtr(object, {});
    goSetVZOWrapper(object, {});
    wrapper->deleteInstance(0);
}

// Unlike in destroyVZOWrapper, objectOf still finds the object during the deletion, so
// isOkToDelete answers false for the root.
void deleteVZOWrapperInstance(GObject_tag* object) {
    if (const VZOInterfacePtr wrapper = goGetVZOWrapper(object)) wrapper->deleteInstance(0);
}

bool isSceneViewerContainer(const VZOInterfacePtr& instance) {
    const GObject_tag* object = objectOf(instance.get());
    return object && object->objectClass->descriptor->holdsSceneViewer;
}

QBInterface* getWrapperQBInterface(VZOInterface* wrapper) {
    const GObject_tag* object = objectOf(wrapper);
    return object ? ggo_qbi(object) : nullptr;
}

// A plain dictionary object has no graphics object behind it and gives an empty pointer.
VZOInterfacePtr getQBInterfaceWrapper(QBInterface* node) {
    const GObject_tag* object = node ? qv::graphicsObjectOf(node) : nullptr;
    return object ? goGetVZOWrapper(object) : VZOInterfacePtr();
}

// The viewer comes before the children. With a viewer V and the children A and B, this returns V,
// while getWrapperLastDown returns B and falls back on V if there is no last child.
VZOInterfacePtr getWrapperDown(VZOInterface* wrapper) {
    if (const VZOInterfacePtr viewer = sceneViewerOf(objectOf(wrapper))) return viewer;
    QBInterface* node = getWrapperQBInterface(wrapper);
    return getQBInterfaceWrapper(node ? node->getFirstDown() : nullptr);
}

VZOInterfacePtr getWrapperLastDown(VZOInterface* wrapper) {
    QBInterface* node = getWrapperQBInterface(wrapper);
    const VZOInterfacePtr last = getQBInterfaceWrapper(node ? node->getLastDown() : nullptr);
    return last ? last : sceneViewerOf(objectOf(wrapper));
}

VZOInterfacePtr getWrapperLeft(VZOInterface* wrapper) { return neighbour(wrapper, qbiGetPreviousSibling); }
VZOInterfacePtr getWrapperRight(VZOInterface* wrapper) { return neighbour(wrapper, qbiGetNextSibling); }
