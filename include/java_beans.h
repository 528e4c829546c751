// Java classes as graphics classes. The commands hregister and hcreate are in gateways.h.
#pragma once

#include "include/export.h"

// Returns the number of the class of that name. If there is none, the Java class of that name is registered first; a
// failure raises a host error.
QV_EXPORT int qvRegisterJavaClass(const char* javaClassName);

// Gives up one reference that a Java value held on a bean object. With the last one an object without a parent is
// deleted. A handle of anything else is ignored.
QV_EXPORT void qvDestroyJavaObject(double handle);
