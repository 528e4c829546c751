// The package "qflvzob" and its classes. The class object system builds a class when it is first needed.
#include <algorithm>
#include <cstring>

#include "bridges/class_objects/members.h"
#include "bridges/class_objects/wrapper.h"
#include "object_model/object_class.h"
#include "object_model/properties/class_property_map.h"

namespace qv::wrappers {
namespace {

constexpr const char* packageName = "qflvzob";

class QVVZOPackageInfo : public vzob::VZOPackageInfo {
    const char* getName() const override { return packageName; }
    const char* getDescription() const override { return "Plexiview package"; }
    const char* getDetailedDescription() const override { return getDescription(); }
};

// Describes one graphics class to the class object system. Names and texts are read from the
// descriptor on demand, and the members are added when build is called.
class QFLVZOClassInfo : public vzob::VZOClassInfo {
public:
    explicit QFLVZOClassInfo(const ObjectClass& objectClass) : class_(objectClass) {}

private:
    const char* getName() const override { return class_.descriptor->name; }
    const char* getDescription() const override { return class_.descriptor->description; }
    const char* getDetailedDescription() const override { return getDescription(); }

    void build(vzob::VZOClassBuilder& builder) override {
        builder.addSuperClass("qvsetget", 1, 0);
        // A copy, so that sorting by name leaves the order in the class's own map alone. strcmp
        // puts capitals before small letters: "Tag" comes before "alpha".
        std::vector<PropertyRecord*> records = class_.map->records;
        std::ranges::sort(records, [](auto* a, auto* b) { return std::strcmp(a->name, b->name) < 0; });
        for (PropertyRecord* record : records) addProperty(builder, record);
        addMethods(builder);
    }

    // Protects the root as long as its wrapper still leads to it. destroyVZOWrapper clears the
    // instance data first, so the object is null here and even the root's wrapper may go.
    bool isOkToDelete(int, vzob::VZOInterface* instance) override {
        const GObject_tag* object = objectOf(instance);
        return !object || object->classId != ROOT_object;
    }

    // Only a reference: the class must outlive this info, as build may run long after the
    // registration.
    const ObjectClass& class_;
};

vzob::VZOInterfacePtr wrapperOfParent(vzob::VZOInterface* wrapper) {
    const GObject_tag* object = objectOf(wrapper);
    const GObject_tag* parent = object ? ggo_parent(object) : nullptr;
    return parent ? goGetVZOWrapper(parent) : vzob::VZOInterfacePtr();
}

}  // namespace
}  // namespace qv::wrappers

using namespace qv::wrappers;

vzob::VZOPackage* getQflvzobPackage() { return vzob::VZOPackage::getPackage(packageName); }

// The first call also adds the package and sets the navigation functions. The package must exist
// before addClass, and before a property is built, since that adds its data type to it.
void registerVZOClass(const qv::ObjectClass& objectClass) {
    if (!getQflvzobPackage()) {
        vzob::VZOPackage::addPackage(new QVVZOPackageInfo);
        vzob::vzoSetNavigation({wrapperOfParent, getWrapperDown, getWrapperLastDown, getWrapperLeft, getWrapperRight});
    }
    getQflvzobPackage()->addClass(new QFLVZOClassInfo(objectClass));
}
