// Values of objects whose classes belong to other modules, straight from their records: no listener is notified of the
// read.
#pragma once

#include <utility>

#include "object_model/graphics_object.h"
#include "object_model/properties/class_property_map.h"

namespace qv {

// One property of many objects. It caches the property's record for the class that it saw last.
class ObjectValue {
public:
    explicit ObjectValue(const char* name) : name_(name) {}

    // The property's record; null when the class has no such property.
    PropertyRecord* recordOf(const GObject_tag* object) {
        if (std::exchange(classId_, object->classId) != object->classId &&
            classFindProperty(classId_, name_, &record_) != Match::found)
            record_ = nullptr;
        return record_;
    }
    // Borrowed from the object; 0 or null when it has none.
    PropertyValue of(GObject_tag* object) {
        const PropertyRecord* record = recordOf(object);
        return record && record->rawGet && !record->release ? record->rawGet(object, record) : PropertyValue();
    }

private:
    const char* name_;
    int classId_ = -1;
    PropertyRecord* record_ = nullptr;
};

}  // namespace qv
