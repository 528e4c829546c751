/*
 * Sorts the arguments of the creation commands for menus, tool bars and tools, hands them to the
 * shared creation code, and queues these objects' callbacks, with an optional preparing step.
 */
#include "ui/bar_objects.h"

#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"

namespace qv::ui {
namespace {

GObject_tag* leadingParent(dqArray_tag* argument, int classId, const char* badParentText) {
    GObject_tag* parent = Matrix_to_GObject(argument);
    // Being a live object is not enough: the parent's class must be built in and accept classId as
    // a child.
    if (parent && IsBuiltinGraphicsClass(parent->classId) && goIsValidChildClass(classId, parent->classId))
        return parent;
    const std::string id = std::string("ZEVRA:") + utGetClassName(classId) + ":BadHandle";
    dqErrorMsgIdAndTxt(id.c_str(), "%s", badParentText);
}

}  // namespace

void runBarCommand(CreationCommand command, const char* badParentText, int nlhs, dqArray_tag** plhs, int nrhs,
                   dqArray_tag** prhs) {
    runCreationGateway(command.classId, {}, nlhs, nrhs, prhs, [&] {
        int settingCount = 0;
        dqArray_tag** settings = nullptr;
        const int leading = countLeadingNonPropertyArgs(nrhs, prhs, &settingCount, &settings);
        // Without a text the limit is zero, so a leading argument fails here and leadingParent()
        // is never reached with a null text.
        checkArgumentCounts({.maxInputs = badParentText ? 1 : 0}, nlhs, leading);
        if (leading == 1) command.candidate = leadingParent(prhs[0], command.classId, badParentText);
        command.draw = Draw::never;
        runCreationCommand(command, nlhs, plhs, settingCount, settings);
    });
}

void queuePlainCallback(GObject_tag* object, const CallbackPtr& callback, const char* name, InternalFunction* prepare) {
    goQueueCallback(object, callback.get(), name, prepare, nullptr, nullptr, dqCreateDoubleMatrix(0, 0, 0),
                    CausedBy::press);
}

}  // namespace qv::ui

void prepareQueuedMenuCallback(GObject_tag* object, void*) {
    // An object outside any figure leaves the current figure as it is.
    if (GObject_tag* figure = get_parent_figure(object)) setRootCurrentFigureHandle(get_root_object(), figure);
}
