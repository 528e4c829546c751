// get and set also reach objects that are not this library's: dictionary handle objects, Java objects, and properties
// that somebody added to one instance. Their own methods handle such calls.
#pragma once

#include "object_model/gateways/gateways.h"

// Classifies the objects and the named properties. Bit 0 of the result is set if any belongs to this library, bit 1 if
// any does not.
int isQV1GetSetCall(dqArray_tag* handles, int argCount, dqArray_tag** args);

namespace qv {
// Calls the objects' own "get" or "set" method. Returns false if the library has to handle the call; a Java object in
// `handles` may then have been replaced by its graphics handle.
bool forwardCall(const char* method, dqArray_tag*& handles, int nlhs, dqArray_tag** plhs, int argCount,
                 dqArray_tag** args);
}  // namespace qv
