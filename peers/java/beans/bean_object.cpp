// The life of bean objects and their place in the tree: the command hcreate, and the property Parent.
#include "peers/java/beans/bean_object.h"

#include <map>

#include "bridges/dictionary_bridge.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_creation.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/set_checks.h"
#include "peers/java/beans/bean_interface.h"
#include "peers/java/beans/bean_rows.h"

using namespace qv::beans;

namespace {

// Stored as the handle when Parent is set to an empty value.
constexpr double noParent = -1;

// The table is never destroyed, so a bean that is deleted while the program shuts down can still
// remove itself.
std::map<int, BeanObject*>& beansByIndex() {
    static auto& table = *new std::map<int, BeanObject*>;
    return table;
}
int nextIndex = 1;  // the smallest free one

// With 1, 2 and 4 in use the result is 3, and the search then passes 4 and stops at 5. If 2 is
// freed later, the destructor moves `nextIndex` back to 2.
int takeIndex(BeanObject* bean) {
    const int index = nextIndex;
    beansByIndex()[index] = bean;
    while (beansByIndex().contains(nextIndex)) ++nextIndex;
    return index;
}

// `method` selects one of the cached ids. The bean's `beanClass` must be set, since the call goes
// to that class's interface object.
java::Value callInterface(const BeanObject& bean, xzjMethod* BeanInterfaceCache::*method, java::Arguments arguments) {
    return java::call(initBeanInterfaceCache().*method, bean.beanClass->beanInterface.get(), arguments);
}

[[noreturn]] void raiseCannotCreate(const char* className) {
    dqErrorMsgIdAndTxt("ZEVRA:qv:bean:CannotCreateObject", "Unable to create %s object", className);
}

// An object lies within itself. The walk up the parents ends with false at null.
bool liesWithin(const GObject_tag* object, const GObject_tag* ancestor) {
    return object && (object == ancestor || liesWithin(ggo_parent(object), ancestor));
}

}  // namespace

// The check that `beanOf` leaves out: that one casts without looking at the class.
BeanObject* qv::beans::asBean(GObject_tag* object) {
    return object && utInstanceOf(Bean_class, object->classId) ? &beanOf(object) : nullptr;
}

BeanObject* qv::beans::beanAt(int index) {
    const auto found = beansByIndex().find(index);
    return found == beansByIndex().end() ? nullptr : found->second;
}

// Wrappers and other beans without a parent are in no tree, so a search from the root would miss them.
bool qv::beans::hasObjects(const BeanClassRecord& record) {
    return std::ranges::any_of(beansByIndex(), [&](const auto& entry) { return entry.second->beanClass == &record; });
}

// The caller owns the result and passes it to `createBeanObject`. The record points into the
// object class, so the class must outlive it; `hasObjects` tells whether beans still use it.
GObject_tag* qv::beans::newBeanRecord(const BeanClassRecord& beanClass) {
    auto record = std::make_unique<BeanObject>();
    record->objectClass = beanClass.objectClass;
    record->methods = &beanClass.objectClass->methods;
    record->propertyMap = beanClass.objectClass->map;
    GO_InitObject(record.get());
    return record.release();
}

// The steps depend on each other: the class is needed for the event counts and for calls to Java,
// and the index must be taken before Java is told of it. A given object that isn't an instance of
// the bean's class leaves `instance` null, which ends in the deletion below.
BeanObject* createBeanObject(GObject_tag* record, xzjObject* javaObject) {
    const qv::UnfinishedObject unfinished(record);
    startBeanEvents();
    BeanObject& bean = beanOf(record);
    bean.hasZeroZ = true;
    bean.beanClass = findBeanClass(bean.classId);
    bean.index = takeIndex(&bean);
    bean.callbacks.resize(size_t(bean.beanClass->eventCount));
    bean.eventData.resize(size_t(bean.beanClass->eventCount));
    if (!javaObject) {
        bean.instance = callInterface(bean, &BeanInterfaceCache::makeBeanInstance, {bean.index}).object;
    } else if (java::isInstance(javaObject, bean.beanClass->javaClass.get())) {
        callInterface(bean, &BeanInterfaceCache::addBeanInstance, {javaObject, bean.index});
        bean.instance = java::Ref::share(javaObject);
    }
    if (bean.instance) return &bean;
    qbdDestroyObject(record);
    return nullptr;
}

void newBeanObjectOfClass(GObject_tag* record) {
    // Read beforehand, because a failed creation deletes the record.
    const char* className = utGetClassName(record->classId);
    if (!createBeanObject(record, nullptr)) raiseCannotCreate(className);
}

BeanObject::~BeanObject() {
    if (instance) callInterface(*this, &BeanInterfaceCache::removeBeanInstance, {index, !isReleased, false});
    // A record that failed before it took an index still has 0. Nothing is erased then, so
    // `nextIndex` can't drop below 1.
    if (beansByIndex().erase(index)) nextIndex = std::min(nextIndex, index);
}

int qv::beans::checkBeanParent(dqArray_tag* value, GObject_tag* object, PropertyRecord* record, DefaultNode*,
                               const char*, PropertyEnumTable*) {
    if (dqHoldsNothing(value)) return storeChecked(noParent, object, record, nullptr, record->name);
    const ObjectRef child(object);
    GObject_tag* parent = Matrix_to_GObject(value);
    // Refuses loops in the tree. If B is a child of A, setting A's parent to B climbs from B to A
    // and is refused, as is making A its own parent.
    if (!parent || !child.record() || liesWithin(parent, object)) return valueRefused;
    const BeanObject &bean = beanOf(object), *parentBean = asBean(parent);
    // The Java side has the final say. A parent that isn't a bean is passed to it as null.
    const java::Value allowed = callInterface(bean, &BeanInterfaceCache::canChildParentRelationshipExist,
                                              {bean.instance, parentBean ? parentBean->instance : java::Ref()});
    return allowed.toBool() ? storeChecked(parent->handle, object, record, nullptr, record->name) : valueRefused;
}

void qv::beans::setBeanParent(GObject_tag* object, PropertyValue handle, PropertyRecord* record) {
    // Made before the move, so that it can tell afterwards whether the object still exists.
    const ObjectRef child(object);
    goReparentByHandle(object, handle, record);
    // The parent is read from the tree after the move. Java is told only if it is a bean too.
    const BeanObject* parent = child ? asBean(ggo_parent(object)) : nullptr;
    if (parent && parent->instance)
        callInterface(beanOf(object), &BeanInterfaceCache::setBeanParent, {beanOf(object).instance, parent->instance});
}

void qvHcreate(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({}, nlhs, nrhs, [&] {
        const int leading = countLeadingNonPropertyArgs(nrhs, prhs, nullptr, nullptr);
        qv::checkArgumentCounts({.minInputs = 1, .maxInputs = 1}, nlhs, leading);
        const std::string name = qv::textOf(prhs[0]);
        const int classNumber = utGetClassNum(name.c_str());
        if (classNumber == -1)
            dqErrorMsgIdAndTxt("ZEVRA:qv:bean:ClassNotRegistered", "No Plexiview class '%s' registered - use hregister",
                               name.c_str());
        const BeanClassRecord* record = findBeanClass(classNumber);
        // The name may belong to a registered class that isn't a bean class, which gets a
        // different error from an unknown name.
        if (!record) raiseCannotCreate(name.c_str());
        // The class name is used up here, so the property arguments start at the second input.
        qv::runCreationCommand({classNumber, record->descriptor.defaultParent, qv::Draw::never}, nlhs, plhs, nrhs - 1,
                               prhs + 1);
    });
}
