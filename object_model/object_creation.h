// The steps of every creation command: make the object, find its parent, apply defaults and settings, run CreateFcn.
#pragma once

#include <functional>

#include "object_model/object_class.h"
#include "object_model/object_ref.h"

int countLeadingNonPropertyArgs(int count, dqArray_tag** args, int* settings, dqArray_tag*** first);

// Determines the parent first (for its class rule and defaults), then applies all pairs, Parent pairs last.
// Returns whether the arguments named a parent.
using AfterDefaults = void(GObject_tag*, void* argument);
bool goApplyCreationArgs(GObject_tag** objects, int objectCount, int argCount, dqArray_tag** args,
                         qv::DefaultParentFcn*, GObject_tag* candidate, AfterDefaults* = nullptr,
                         void* argument = nullptr, bool notify = true);

namespace qv {

enum class Draw { never, beforeCreateFcn, afterCreateFcn };
struct CreationCommand {
    int classId;
    DefaultParentFcn* defaultParent;
    Draw draw = Draw::beforeCreateFcn;
    // Applied to the new object before its settings: positional arguments, for example. May be empty.
    std::function<void(GObject_tag*)> prepare = {};
    GObject_tag* candidate = nullptr;  // passed to defaultParent
    bool emptyWhenDeleted = false;     // the result is [], not a dead handle, when CreateFcn deletes the object
    // Applied after the settings, when the object has its parent and before CreateFcn runs. May be empty.
    std::function<void(GObject_tag*, bool parentWasNamed)> finish = {};
};

// A whole creation command after its own arguments are checked. args are the property settings. Returns the object's
// handle value in plhs[0] when nlhs is not 0. On any error the half-made object is deleted and the error propagates.
void runCreationCommand(const CreationCommand&, int nlhs, dqArray_tag** plhs, int argCount, dqArray_tag** args);
// The same for callers inside the library. The result is empty if CreateFcn deleted the object. *handle is made before
// CreateFcn runs.
ObjectRef createObject(const CreationCommand&, int argCount, dqArray_tag** args, dqArray_tag** handle = nullptr);

}  // namespace qv
