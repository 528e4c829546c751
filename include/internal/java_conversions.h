// The function of peers/java/conversions/ that the dictionary's data types call.
#pragma once

#include <memory>

#include "include/internal/hook.h"
#include "platform/java/host_values.h"

struct PropertyRecord;

// Returns null for a property whose values have no Java form. Does not start the Java machine.
inline constinit qv::Hook<std::unique_ptr<JavaConversion>(const PropertyRecord*)> makeJavaConversion;
