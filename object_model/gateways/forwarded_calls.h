// get and set also reach objects that are not this library's: dictionary handle objects, Java objects, and properties
// that somebody added to one instance. Their own methods handle such calls.
#pragma once

#include "object_model/gateways/gateways.h"

// Of the objects, and of the properties that the arguments name: 1 when some are this library's, 2 when some are not,
// 3 for both and 0 for neither.
int isQV1GetSetCall(dqArray_tag* handles, int argCount, dqArray_tag** args);

namespace qv {
// Calls "get" or "set" of objects that have one of their own; false: the call is this library's, and `handles` may have
// become the number that stands for a Java object.
bool forwardCall(const char* method, dqArray_tag*& handles, int nlhs, dqArray_tag** plhs, int argCount,
                 dqArray_tag** args);
}  // namespace qv
