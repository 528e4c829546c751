// Lets get and set work on plain Java objects: at its first use a bean object is made to represent the Java object. It
// lives while Java values refer to it, or while it has a parent.
#include "bridges/dictionary_bridge.h"
#include "include/internal/java_beans.h"
#include "include/java_beans.h"
#include "object_model/object_creation.h"
#include "peers/java/beans/bean_interface.h"
#include "peers/java/beans/bean_object.h"
#include "platform/java/host_values.h"

using namespace qv::beans;

namespace {

constexpr double noHandle = -1;
constexpr int deprecated = 1;  // of the switch EnableJavaAsGObject

BeanObject* makeWrapper(xzjObject* javaObject, const char* className) {
    const BeanClassRecord* record = findBeanClass(qvRegisterJavaClass(className));
    BeanObject* wrapper = record ? createBeanObject(newBeanRecord(*record), javaObject) : nullptr;
    if (!wrapper) return nullptr;
    wrapper->isWrapper = true;
    GObject_tag* objects[] = {wrapper};
    goApplyCreationArgs(objects, 1, 0, nullptr, nullptr, nullptr);
    return asBean(objects[0]);
}

}  // namespace

double javaObjectToBeanHandle(const dqArray_tag* value) {
    const java::Ref javaObject(qJava2jObject(value));
    if (!javaObject) return noHandle;
    const int index = beanIndexOf(javaObject.get());
    BeanObject* bean = index > 0 ? beanAt(index) : makeWrapper(javaObject.get(), dqClassNameOf(value));
    if (!bean) return noHandle;
    ++bean->referenceCount;
    const double handle = bean->handle;
    if (svFindFeatureEntry("EnableJavaAsGObject")->value == deprecated)
        dqWarningMsgIdAndTxt("ZEVRA:qv:JavaSet", "Deprecated use of get/set on a Java object.");
    return handle;
}

void qvDestroyJavaObject(double handle) {
    BeanObject* bean = asBean(static_cast<GObject_tag*>(handle2pointer(handle)));
    if (!bean || --bean->referenceCount != 0 || ggo_parent(bean)) return;
    bean->isReleased = true;
    qbdDestroyObject(bean);
}

namespace {

void registerConverter() {
    ojSetExternalDoubleConverter(javaObjectToBeanHandle);
    ojSetExternalDoubleDestroyListener(qvDestroyJavaObject);
}
bool isWrapper(const GObject_tag* object) {
    return utInstanceOf(Bean_class, object->classId) && static_cast<const BeanObject*>(object)->isWrapper;
}
const qv::HookRegistration converterHook(registerJavaObjectConverter, registerConverter);
const qv::HookRegistration wrapperHook(isBeanForJavaObject, isWrapper);

}  // namespace
