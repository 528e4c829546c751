/*
 * Gives a child object two properties of its own that hold its limits, and reads them back as one
 * FlowLimits. The numbers live inside the property objects, so they last only as long as the
 * property stays on the child. Adding can take over the value of an ordinary property, and reading
 * falls back to the initial limits.
 */
#include "ui/display_managers/flow_child_limits.h"

#include <memory>

#include "bridges/dictionary_bridge.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_deletion.h"

namespace {

constexpr const char *widthName = "WidthLimits", *heightName = "HeightLimits";
constexpr qv::SizeLimits initialLimits;

// The value sits in the property object itself, so one instance serves one child and cannot be
// shared.
class ChildConstraint : public QBPropInfoTemplate {
public:
    explicit ChildConstraint(const char* name) : QBPropInfoTemplate(name, Real_pointDataType::getType()) {}

    // The cast only satisfies the signature. The constant is shared, so nobody may write through
    // this pointer.
    void* getFactoryDefault() override { return const_cast<qv::SizeLimits*>(&initialLimits); }
    void* getValue(QBDatabaseClient*, QBInterface*) override { return &limits; }
    void setValue(QBDatabaseClient*, QBInterface* child, void* value) override {
        // Setting null restores the initial limits.
        limits = value ? *static_cast<const qv::SizeLimits*>(value) : initialLimits;
        if (GObject_tag* container = qv::graphicsObjectOf(child->getParent())) GO_InvalObject(container);
    }

    qv::SizeLimits limits;
};
// Values cross the void* interface as Real_point and are read as SizeLimits, so the two must have
// the same size.
static_assert(sizeof(qv::SizeLimits) == sizeof(Real_point));

// The object may have an ordinary property of that name: from a script, or from a file into which it was saved without
// its container. Two numbers there become its limits; any other value stays.
void addConstraint(QBInterface* child, const char* name) {
    auto property = std::make_unique<ChildConstraint>(name);
    try {
        QBPropInfo* known = child->getInstanceProperty(name);
        if (known && !dynamic_cast<ChildConstraint*>(known)) {
            QBDataType* type = Real_pointDataType::getType();
            // The value is read before the old property is removed. If the conversion throws, the
            // old property is therefore still in place.
            void* limits = qbdtConvertFromZevra(type, goGetPropertyAsArray(qv::graphicsObjectOf(child), name));
            if (limits) property->limits = *static_cast<const qv::SizeLimits*>(limits);
            qbdtDestroy(type, limits);
            child->removeInstanceProperty(known);
        }
        child->addInstanceProperty(property.get());
        // The child takes the property over only once adding has succeeded. After an exception the
        // unique_ptr still frees it.
        property.release();
    } catch (Exception* e) {
        delete e;
    }
}

qv::SizeLimits limitsOf(QBInterface* child, const char* name) {
    // The cast gives null for a missing property and for an ordinary one of the same name, so both
    // yield the initial limits.
    const auto* property = dynamic_cast<ChildConstraint*>(child->getInstanceProperty(name));
    return property ? property->limits : initialLimits;
}

}  // namespace

void addFlowChildConstraintProperties(QBInterface* child) {
    for (const char* name : {widthName, heightName}) addConstraint(child, name);
}

void removeFlowChildConstraintProperties(QBInterface* child) {
    // Removing the property would discard the limits stored in it, and they have to outlive a
    // restack.
    if (qv::isBeingRestacked(child)) return;
    for (const char* name : {widthName, heightName})
        if (QBPropInfo* property = child->getInstanceProperty(name)) child->removeInstanceProperty(property);
}

qv::FlowLimits qv::flowLimitsOf(QBInterface* child) {
    return {limitsOf(child, widthName), limitsOf(child, heightName)};
}
