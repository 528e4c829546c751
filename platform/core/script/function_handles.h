// Access to the parts of function handles, for saving and loading them. Defined in calls.cpp.
#pragma once

#include <string>

struct dqArray_tag;

bool inIsFunctionHandle(const dqArray_tag*);  // exactly one, made by the interpreter
std::string inFunctionHandleText(const dqArray_tag* handle);
dqArray_tag* inCapturedValues(const dqArray_tag* handle);  // a struct with a field for each captured variable
// Captures the fields of the struct and nothing from the workspace. Raises an error for text that is no function
// handle, and runs nothing.
dqArray_tag* inRebuildFunctionHandle(const std::string& text, const dqArray_tag* captured);
