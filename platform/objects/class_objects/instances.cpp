// Instances: their properties, data, listeners and deletion.
#include "platform/objects/class_objects/instances.h"

#include <algorithm>

#include "platform/core/errors.h"
#include "platform/objects/class_objects.h"
#include "platform/objects/class_objects/nodes.h"

namespace vzob {

VZOEventData::~VZOEventData() = default;
VZOInterface::~VZOInterface() = default;

VZOInterfacePtr VZOIterator::nextElement() { return hasMoreElements() ? methods_[next_++] : VZOInterfacePtr(); }

VZOInterfacePtr VZOInterface::findProperty(const char* name) {
    return class_ ? class_->findProperty(VZONameID(name)) : VZOInterfacePtr();
}

static VZOPropInfo& infoOf(const VZOInterfacePtr& property) {
    if (VZOPropInfo* const info = VZOPropInfoPtrHelper::getObject(property)) return *info;
    dqErrorMsgIdAndTxt("ZEVRA:class:NoProperty", "This object has no such property.");
}

VZOValue VZOInterface::getProperty(VZOClient*, const VZOInterfacePtr& property) {
    return infoOf(property).getValue(this);
}
void VZOInterface::releaseProperty(const VZOInterfacePtr& property, VZOValue v) {
    infoOf(property).releaseValue(this, v);
}

void VZOInterface::setProperty(VZOClient* c, const VZOInterfacePtr& property, VZOValue v) {
    VZOPropInfo& info = infoOf(property);
    if (c == VZOGetPublicClient() && info.getSetAccess() == 2)
        dqErrorMsgIdAndTxt("ZEVRA:class:ReadOnlyProperty", "Property '%s' is read-only.", info.getName());
    info.setValue(this, v);
}

static VZOTypeConversion& conversionOf(PropertyNode& property) {
    if (VZOTypeConversion* const conversion = property.conversion()) return *conversion;
    dqErrorMsgIdAndTxt("ZEVRA:class:NoConversion", "Property '%s' cannot be read or set as an array.",
                       property.info->getName());
}

dqArray_tag* VZOInterface::getPropertyArray(VZOClient* c, const char* name) {
    const VZOInterfacePtr hold(this), property = findProperty(name);
    if (!property) return nullptr;
    VZOTypeConversion& conversion = conversionOf(*asNode<PropertyNode>(property));
    const struct Read {
        VZOInterface* instance;
        const VZOInterfacePtr& property;
        VZOValue value;
        ~Read() { instance->releaseProperty(property, value); }
    } read{this, property, getProperty(c, property)};
    return static_cast<dqArray_tag*>(conversion.toGeneral(read.value).p);
}

void VZOInterface::setPropertyArray(VZOClient* c, const char* name, const dqArray_tag* a) {
    const VZOInterfacePtr hold(this), property = findProperty(name);
    if (!property) dqErrorMsgIdAndTxt("ZEVRA:class:NoProperty", "This object has no property '%s'.", name);
    VZOValue array;
    array.p = const_cast<dqArray_tag*>(a);  // a value has no const form; conversions only read it
    const struct Converted {
        VZODataType* type;
        VZOValue value;
        ~Converted() {
            if (type) type->destroy(value);
        }
    } converted{infoOf(property).getDataType().get(), conversionOf(*asNode<PropertyNode>(property)).toSpecific(array)};
    setProperty(c, property, converted.value);
}

void VZOInterface::setInstanceData(const VZONameID& className, void* data) {
    if (class_ && class_->isNamed(className)) data_ = data;
}
void* VZOInterface::getInstanceData(const VZONameID& className) const {
    return class_ && class_->isNamed(className) ? data_ : nullptr;
}

void VZOInterface::deleteInstance(int) {
    const VZOInterfacePtr hold(this);
    if (deleted_ || !class_ || !class_->isOkToDelete(this)) return;
    deleted_ = true;
    for (Listener& l : listeners_) l.call = nullptr;
    forgetRemovedListeners();
}

// Calls the listeners registered at the start. Removed ones leave an empty entry until the outermost delivery ends.
void VZOInterface::fireEvent(VZOClient*, const VZONameID& event, VZOEventData* data) {
    const VZOInterfacePtr hold(this);
    const struct Delivery {
        VZOInterface& source;
        explicit Delivery(VZOInterface& i) : source(i) { ++i.deliveries_; }
        ~Delivery() {
            --source.deliveries_;
            source.forgetRemovedListeners();
        }
    } delivery(*this);
    for (size_t k = 0, count = listeners_.size(); k < count; ++k) {
        const Listener l = listeners_[k];
        if (l.call && l.event == event) l.call(this, data, l.context);
    }
}

void VZOInterface::forgetRemovedListeners() {
    if (deliveries_ == 0) std::erase_if(listeners_, [](const Listener& l) { return !l.call; });
}

void VZOInterface::addEventListener(const VZONameID& event, VZOEventCallback f, void* context) {
    const auto isThere = [&](const Listener& l) { return l.event == event && l.call == f && l.context == context; };
    if (!deleted_ && std::ranges::none_of(listeners_, isThere)) listeners_.push_back({event, f, context});
}

void VZOInterface::removeEventListener(const VZONameID& event, VZOEventCallback f, void* context) {
    for (Listener& l : listeners_)
        if (l.event == event && l.call == f && l.context == context) l.call = nullptr;
    forgetRemovedListeners();
}

VZONameID VZOInterface::getPostSetEvent() {
    static const VZONameID name("PropertyPostSet");
    return name;
}

}  // namespace vzob
