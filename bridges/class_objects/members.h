// What a class of the package "qflvzob" is built from.
#pragma once

#include <bit>
#include <memory>

#include "object_model/properties/record.h"
#include "platform/objects/class_objects.h"

namespace qv::wrappers {

void addProperty(vzob::VZOClassBuilder&, PropertyRecord*);
void addMethods(vzob::VZOClassBuilder&);
std::unique_ptr<vzob::VZOTypeConversion> newConversion(PropertyRecord*);  // between host arrays and the row's values

// Both kinds of value are one slot with the same layout.
inline PropertyValue fromSlot(vzob::VZOValue value) { return std::bit_cast<PropertyValue>(value); }
inline vzob::VZOValue toSlot(PropertyValue value) { return std::bit_cast<vzob::VZOValue>(value); }

[[noreturn]] void refuseValue(const char* text = "Error converting property value.");

constexpr int quietErrors = -1;  // for a dqContext: errors pass to the caller, and are not printed on the way

}  // namespace qv::wrappers
