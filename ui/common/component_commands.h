// The creation command and the dictionary methods of controls and tables, which differ only in their texts.
#pragma once

#include "object_model/graphics_object.h"

namespace qv::ui {

// name(parent, pairs...) creates an object, and name(h) gives the keyboard focus to an existing one.
void runComponentCommand(int classId, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

// Adds getPrintImage and getFORGEView. Their errors are named "ZEVRA:<component>:<method>".
void addComponentMethods(QBClass*, int classId, const char* component);

}  // namespace qv::ui
