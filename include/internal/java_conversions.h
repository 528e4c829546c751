// What the dictionary's data types need of peers/java/conversions/.
#pragma once

#include <memory>

#include "platform/java/host_values.h"

struct PropertyRecord;

// Returns null for a property whose values have no Java form. Does not start the Java machine.
std::unique_ptr<JavaConversion> makeJavaConversion(const PropertyRecord*);
