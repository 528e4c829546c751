// Registers and removes bean classes: the command hregister.
#include "peers/java/beans/bean_class.h"

#include <map>
#include <unordered_map>

#include "bridges/dictionary_bridge.h"
#include "include/internal/root_services.h"
#include "include/java_beans.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"
#include "object_model/startup/class_catalogue.h"
#include "peers/java/beans/bean_interface.h"
#include "peers/java/beans/bean_object.h"

using namespace qv::beans;

namespace {

// Owns the class records. parts leads from a row of a built class to its Java getter and setter;
// both sides are addresses of vector elements, so neither the rows nor the parts may be resized
// once buildGraphicsClass has entered them.
struct Tables {
    std::map<int, std::unique_ptr<BeanClassRecord>> classes;
    std::vector<std::unique_ptr<BeanClassRecord>> removed;  // still in use when they were removed
    std::unordered_map<const PropertyRecord*, const BeanPropertyRecord*> parts;
};
Tables& tables() {
    // Allocated once and never destroyed, so the tables remain usable during program exit.
    static auto& all = *new Tables;
    return all;
}

void removeDefaultsOfClass(GObject_tag* holder, int classNumber) {
    // The keys are collected first, because defaultsRemove changes the list that the loop walks.
    std::vector<std::string> keys;
    for (DefaultNode* node = holder->defaults->next; node && node->record; node = node->next)
        if (node->classId == classNumber) keys.push_back(node->key);
    for (const std::string& key : keys) defaultsRemove(key.c_str(), holder->defaults);
    // Children can hold defaults for the class too, so the walk from the root goes down the whole
    // tree.
    qv::forEachChild(holder, [=](GObject_tag* child) { removeDefaultsOfClass(child, classNumber); });
}

bool freeRemovedClass(const std::unique_ptr<BeanClassRecord>& record) {
    // A class still in use stays in the removed list and is tried again when another class is
    // destroyed.
    if (qv::isInUse(*record->objectClass)) return false;
    for (size_t i = 0; i < record->parts.size(); ++i) {
        PropertyRecord& row = record->objectClass->rows[i];
        // buildObjectClass starts from record->rows. A factory pointer that differs from the one
        // there was put in by readFactoryValues, is a copy owned by this row, and must be freed
        // here.
        const bool wasRead = row.factory.p != record->rows[i].record.factory.p;
        if (wasRead) propFreeValue(&row, row.factory);
        // The map is keyed by the row's address, so the entry has to go before the rows are freed.
        tables().parts.erase(&row);
    }
    qv::freeForgottenClass(record->objectClass);
    return true;
}

void destroyBeanClassRecord(BeanClassRecord* record) {
    const int classNumber = record->classNumber;
    removeDefaultsOfClass(get_root_object(), classNumber);
    goForgetClassParentRecord(classNumber);
    utUnregisterObjectClass(classNumber);
    record->beanInterface = record->javaClass = {};
    auto entry = tables().classes.extract(classNumber);
    // The record leaves classes in either case, so findBeanClass no longer finds it. Without an
    // object class, after a registration that failed early, it is freed when entry goes out of
    // scope; otherwise it waits in removed until the class is out of use.
    if (record->objectClass) tables().removed.push_back(std::move(entry.mapped()));
    std::erase_if(tables().removed, freeRemovedClass);
}

// The descriptor points into the record, at its name and class number. The record must therefore
// stay at its address while the descriptor is in use, which the unique_ptr in Tables provides.
qv::ClassDescriptor descriptorOf(BeanClassRecord& record, void (*creator)(GObject_tag*)) {
    return {.name = record.name.c_str(),
            .id = &record.classNumber,
            .rows = record.rows,
            .record = qv::objectRecordOf<BeanObject>(),
            .methods = {.transform = [](GObject_tag*, int, DepthSortEntry*) -> TransformedData* { return nullptr; },
                        .destroy = [](GObject_tag*) {},
                        .objectInRect = [](GObject_tag*, const zkrect*) { return false; },
                        .okToRender = [](GObject_tag*, int) { return false; }},
            .defaultParent = [](GObject_tag* candidate) { return candidate ? candidate : get_root_object(); },
            .hasQuietStart = true,
            .initialise = creator};
}

void buildGraphicsClass(BeanClassRecord& record) {
    try {
        record.objectClass = &qv::buildObjectClass(record.descriptor, GObject_class);
    } catch (Exception* e) {
        qv::raiseAsHostError(e, "ZEVRA:qv:bean:CannotRegisterBean2");
    }
    std::vector<PropertyRecord>& rows = record.objectClass->rows;
    // Relies on the bean's own rows coming first in the built class, in the order of record.parts.
    // beanPartOf depends on these entries, so they must exist before readFactoryValues calls a
    // getter.
    for (size_t i = 0; i < record.parts.size(); ++i) tables().parts[&rows[i]] = &record.parts[i];
    // A Java property whose name ends in "Mode" is not the auto or manual switch of another one.
    for (PropertyRecord& row : rows) row.modeLink = row.reverseLink = nullptr;
}

// Takes the factory values from a newly made bean, which is destroyed again. No bean is made when
// no row needs a value.
void readFactoryValues(BeanClassRecord& record) {
    const auto needsValue = [](const PropertyRecord& row) {
        return row.access & (qv::factoryAtCreation | qv::canReset);
    };
    const std::span rows(record.objectClass->rows.data(), size_t(record.propertyCount));
    if (std::ranges::none_of(rows, needsValue)) return;
    const qv::UnfinishedObject fresh(createBeanObject(newBeanRecord(record), nullptr));
    for (PropertyRecord& row : rows) {
        // The object is tested again for each row, because a getter runs Java code that may have
        // deleted it.
        if (!needsValue(row) || !fresh.get()) continue;
        const PropertyValue value = row.rawGet(fresh.get(), &row);
        // The row keeps a copy of its own, so the value that the getter made can be released
        // straight after.
        row.factory = propCopyValue(&row, value);
        if (row.release) row.release(value, &row, fresh.get());
    }
    if (fresh.get()) qbdDestroyObject(fresh.get());
}

void registerOrRemove(int nrhs, dqArray_tag** prhs) {
    const std::string name = qv::textOf(prhs[0]), kind = qv::textOf(prhs[1]);
    if (utStrmatchi(kind.c_str(), "clear")) return removeBeanClass(name);
    if (!utStrmatchi(kind.c_str(), "bean"))
        dqErrorMsgIdAndTxt("ZEVRA:qv:bean:CannotCreateClass", "Don't know how to create a %s class", kind.c_str());
    const std::string extra = nrhs > 3 ? qv::textOf(prhs[3]) : "";
    // Without a third input the class name is also the Java class name. An empty fourth input
    // counts as absent.
    registerBeanClass(name, nrhs > 2 ? qv::textOf(prhs[2]) : name, extra.empty() ? nullptr : extra.c_str(),
                      newBeanObjectOfClass);
}

}  // namespace

// Gives null for a number that does not belong to a bean class, which is how removeBeanClass
// recognizes built-in classes.
BeanClassRecord* qv::beans::findBeanClass(int classNumber) {
    const auto found = tables().classes.find(classNumber);
    return found == tables().classes.end() ? nullptr : found->second.get();
}

// The row must belong to a bean class that is built and not yet freed; for another row, at throws
// std::out_of_range.
const BeanPropertyRecord& qv::beans::beanPartOf(const PropertyRecord* record) { return *tables().parts.at(record); }

int registerBeanClass(const std::string& name, const std::string& javaClassName, const char* extra,
                      void (*creator)(GObject_tag*)) {
    const BeanInterfaceCache& calls = initBeanInterfaceCache();
    if (Bean_class == -1) Bean_class = utRegisterObjectClass("Bean", GObject_class, nullptr);
    if (utGetClassNum(name.c_str()) != -1)
        dqErrorMsgIdAndTxt("ZEVRA:qv:bean:ClassAlreadyRegistered", "The class '%s' is already registered",
                           name.c_str());

    const int classNumber = utRegisterObjectClass(name.c_str(), Bean_class, nullptr);
    // The reference stays valid when other classes are added, since the map holds a pointer to the
    // record.
    BeanClassRecord& record = *(tables().classes[classNumber] = std::make_unique<BeanClassRecord>());
    record.name = name;
    record.classNumber = classNumber;
    // If a step below throws, this undoes the registration: defaults, class number and table
    // entry. It has to follow the table entry, because destroyBeanClassRecord extracts that entry.
    std::unique_ptr<BeanClassRecord, qv::Releaser<destroyBeanClassRecord>> rollBack(&record);

    if (!name.empty()) record.beanInterface = java::call(calls.constructor, nullptr, {extra, javaClassName}).object;
    if (!record.beanInterface)
        dqErrorMsgIdAndTxt("ZEVRA:qv:bean:CannotRegisterBean1", "Unable to register bean %s", javaClassName.c_str());
    record.javaClass = java::call(calls.getBeanClass, record.beanInterface.get()).object;
    // The order is fixed: the description fills the rows that the descriptor takes, the class is
    // built from the descriptor, and the factory values need a built class to make their object
    // from.
    readDescription(record);
    record.descriptor = descriptorOf(record, creator);
    buildGraphicsClass(record);
    readFactoryValues(record);
    return rollBack.release()->classNumber;
}

void removeBeanClass(const std::string& name) {
    const int classNumber = utGetClassNum(name.c_str());
    if (classNumber == -1) return;
    BeanClassRecord* record = findBeanClass(classNumber);
    if (!record)
        dqErrorMsgIdAndTxt("ZEVRA:qv:bean:CannotRemoveBuiltinClass", "Can not remove the built-in class '%s'",
                           name.c_str());
    // Tested before anything is changed, so a refused removal leaves the class fully registered.
    if (hasObjects(*record))
        dqErrorMsgIdAndTxt("ZEVRA:qv:bean:CannotRemoveClass",
                           "Can not remove the '%s' class because '%s' objects exist", name.c_str(), name.c_str());
    destroyBeanClassRecord(record);
}

int qvRegisterJavaClass(const char* javaClassName) {
    const int known = utGetClassNum(javaClassName);
    // Asking again for a known name returns the existing number, whichever way that class was
    // registered.
    return known != -1 ? known : registerBeanClass(javaClassName, javaClassName, nullptr, newBeanObjectOfClass);
}

void qvHregister(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.minInputs = 1, .maxInputs = 4}, nlhs, nrhs, [&] {
        // With one input the command just answers whether the name is registered; further inputs
        // register or remove a class.
        if (nrhs > 1) return registerOrRemove(nrhs, prhs);
        plhs[0] = dqCreateLogicalScalar(utGetClassNum(qv::textOf(prhs[0]).c_str()) != -1);
    });
}
