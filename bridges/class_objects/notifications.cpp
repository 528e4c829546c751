// Notifies the listeners of a wrapper that a property was changed by handle.
#include <functional>

#include "bridges/class_objects/members.h"
#include "bridges/class_objects/wrapper.h"
#include "object_model/values/conversion.h"

namespace {

using vzob::VZOInterfacePtr;

// The data of one post-set event. fire keeps its instance on the stack, so dispose, which deletes
// the instance, is meant for the heap copies that copy makes.
class FigurePropertyChangedEventData final : public vzob::VZOPropertyEventData {
public:
    FigurePropertyChangedEventData(VZOInterfacePtr property, dqArray_tag* newValue, VZOInterfacePtr source)
        : property_(property), newValue_(newValue), source_(source) {}

    vzob::VZONameID getEventName() const override { return vzob::VZOInterface::getPostSetEvent(); }
    VZOInterfacePtr getProperty() const override { return property_; }
    // Null in a copy, so whoever keeps one has to read the value from the source.
    dqArray_tag* getNewValue() const override { return newValue_; }
    VZOInterfacePtr getSource() const override { return source_; }
    // Without the value, which lives only as long as the notification.
    VZOPropertyEventData* copy() const override {
        return new FigurePropertyChangedEventData(property_, nullptr, source_);
    }
    void dispose() override { delete this; }

private:
    VZOInterfacePtr property_;
    dqArray_tag* newValue_;
    VZOInterfacePtr source_;
};

// Takes a function in place of a finished value, so that the array is made only once a wrapper and
// a property are found, and inside the call frame that frees it.
void fire(GObject_tag* object, const char* name, const std::function<dqArray_tag*(vzob::VZOPropInfo&)>& newValue) {
    const VZOInterfacePtr wrapper = goGetVZOWrapper(object);
    const VZOInterfacePtr property = wrapper ? wrapper->findProperty(name) : VZOInterfacePtr();
    if (!property) return;
    const dqCallFrame frame;  // frees the value
    FigurePropertyChangedEventData data(property, newValue(*vzob::VZOPropInfoPtrHelper::getObject(property)), wrapper);
    // A listener may delete the object, so nothing after this call may use it.
    wrapper->fireEvent(VZOGetPublicClient(), data.getEventName(), &data);
}

}  // namespace

void notifyVZOLogicalPropertyChanged(GObject_tag* object, const char* name, bool value) {
    fire(object, name, [=](auto&) { return dqCreateLogicalScalar(value); });
}

void notifyVZOColorPropertyChanged(GObject_tag* object, const char* name, const Color_tag* color) {
    // The lambda holds just the pointer. That is enough, because fire calls it before it returns.
    if (color) fire(object, name, [=](auto&) { return Color_to_Matrix(color); });
}

void notifyVZOPropertyChangedAny(GObject_tag* object, const char* name, PropertyValue value) {
    fire(object, name, [=](vzob::VZOPropInfo& info) {
        // Looks up the conversion that the property registered under "any" and the ID of its data
        // type. toGeneral then turns the stored form into a host array.
        auto* conversion = vzob::VZOTypeRepository::getConversion("any", info.getDataType().getID().c_str());
        return static_cast<dqArray_tag*>(conversion->toGeneral(qv::wrappers::toSlot(value)).p);
    });
}
