/*
 * Makes one graphics class for each plain dictionary class and finds it again later. The first
 * request turns the readable properties into rows, registers a class number and builds the class
 * from a descriptor, and later requests reach it through the class name. The map from class
 * numbers to wrapper classes is shared by all the lookups here, which use it to tell wrappers from
 * other objects.
 */
#include "bridges/wrapped_dictionary_class.h"

#include <cstring>
#include <unordered_map>
#include <vector>

#include "bridges/dictionary_rows.h"
#include "object_model/class_tests.h"
#include "object_model/startup/class_catalogue.h"

namespace qv {
namespace {

// Starts from a copy of the common property's record, so its functions are reused. The copy drops
// the link to the dictionary info, which belongs to the original, and gets its own access.
PropertyRow treeRow(const char* name, uint32_t access) {
    PropertyRow row;
    for (const PropertyRecord& common : goGetCommonPropertyList())
        if (std::strcmp(common.name, name) == 0) row.record = common;
    row.record.dictionaryInfo = nullptr;
    row.record.access = access;
    return row.status(overridesCommon);
}

std::vector<PropertyRow> rowsFor(QBClass* wrapped) {
    std::vector<PropertyRow> rows;
    // The class's own Children and Parent are left out, since the rows added below stand for the
    // graphics tree. Properties that cannot be read get no row.
    for (QBPropInfo* property : wrapped->getProperties())
        if (qbpiGetExternalGetAccess(property) && !utStrmatchi(property->getName(), "Children") &&
            !utStrmatchi(property->getName(), "Parent"))
            rows.push_back(rowOfWrappedProperty(property));
    rows.push_back(treeRow("Children", canSet | isInspected));
    rows.push_back(treeRow("Parent", canSet | abortsSet | isObserved | convertsInternally | isInspected));
    return rows;
}

// A wrapper is inside a rectangle if one of its visible children is.
bool dictionaryWrapperObjectInRect(GObject_tag* wrapper, const zkrect* rect) {
    for (GObject_tag* child = firstChild(wrapper); child; child = nextSibling(child))
        if (child->visible && GO_ObjectInRect(child, rect)) return true;
    return false;
}

GObject_tag* wrapperDefaultParent(GObject_tag*) { return nullptr; }

// The order of the members matters, because the descriptor's initialiser reads `wrapped` and
// `rows`. It also keeps the address of `id`, so an instance must not move; the map therefore holds
// it by pointer.
struct WrapperClass {  // never freed
    explicit WrapperClass(QBClass* wrapped) : wrapped(wrapped), rows(rowsFor(wrapped)) {}
    QBClass* wrapped;
    std::vector<PropertyRow> rows;
    int id = -1;
    ClassDescriptor descriptor = {
        .name = wrapped->getName(),
        .id = &id,
        .rows = rows,
        .privateRecord = privateRecordOf<WrappedObject>(),
        .methods = {.transform = [](GObject_tag*, int, DepthSortEntry*) -> TransformedData* { return nullptr; },
                    .destroy = destroyDictionaryObjectWrapper,
                    .objectInRect = dictionaryWrapperObjectInRect,
                    .okToRender = [](GObject_tag*, int) { return false; }},
        .defaultParent = wrapperDefaultParent,
        .initialise = createDictionaryObjectWrapper,
    };
};

// Created on first use and never destroyed, so it also works during static initialisation and at
// exit.
std::unordered_map<int, std::unique_ptr<WrapperClass>>& wrapperClasses() {
    static auto& classes = *new std::unordered_map<int, std::unique_ptr<WrapperClass>>;
    return classes;
}

}  // namespace

const ObjectClass* wrapperClassOf(QBClass* wrapped) {
    static const int base = utRegisterObjectClass("qbd", GObject_class, nullptr);
    int known = utGetClassNum(wrapped->getName());
    if (known != -1) {
        auto found = wrapperClasses().find(known);
        // A known name is accepted only if it was registered for this same dictionary class. A
        // built-in graphics class or another dictionary class of that name gives null.
        return found != wrapperClasses().end() && found->second->wrapped == wrapped ? objectClassOf(known) : nullptr;
    }
    auto made = std::make_unique<WrapperClass>(wrapped);
    WrapperClass& wrapper = *made;
    wrapper.id = utRegisterObjectClass(wrapped->getName(), base, nullptr);
    // Moving the owner leaves the instance where it is, so `wrapper` stays valid. The lookups by
    // class number already find it while the class is being built.
    wrapperClasses()[wrapper.id] = std::move(made);
    return &buildObjectClass(wrapper.descriptor, GObject_class);
}

// Throws std::out_of_range for an object that is not a wrapper, so ask isWrapper first when in
// doubt.
QBClass* wrappedClassOf(const GObject_tag* wrapper) { return wrapperClasses().at(wrapper->classId)->wrapped; }
bool isWrapper(const GObject_tag* object) { return wrapperClasses().contains(object->classId); }

}  // namespace qv

bool isBeanOrWrapperClass(int classId) {
    return utInstanceOf(Bean_class, classId) || qv::wrapperClasses().contains(classId);
}
