// One cache for the classes, methods and fields that peers look up. Failures are remembered too, as null. Results are
// borrowed and live as long as the process.
#pragma once

#include <string>

#include "platform/java/bridge.h"

xzjClass* findJavaClassCached(const char* className);
xzjMethod* getJavaMethodCached(const char* className, const char* name, const char* signature);
xzjMethod* getJavaStaticMethodCached(const char* className, const char* name, const char* signature);
xzjMethod* getJavaConstructorCached(const char* className, const char* signature);
xzjField* getJavaStaticFieldCached(const char* className, const char* name, const char* type);

// The key is the arguments of a lookup, joined without a separator.
void* lookupJavaCache(const std::string& key, bool* found);
