// Each property of a graphics class has a dictionary data type of its own: it converts the property's values from and
// to host arrays, compares, copies and lists them, as the property's record says.
#pragma once

#include <memory>

#include "object_model/properties/record.h"
#include "platform/objects/dictionary.h"

// The type is registered in the type repository as "<class><property>Type" until it is destroyed.
std::unique_ptr<QBDataType> makePropertyDataType(PropertyRecord* record, const char* className);
