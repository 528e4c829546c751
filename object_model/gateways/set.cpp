// The command set: set(h, settings...) changes properties; set(h) and set(h, name) list the possible values.
#include <vector>

#include "object_model/gateways/forwarded_calls.h"
#include "object_model/object_ref.h"
#include "object_model/properties/defaults.h"
#include "object_model/redraw.h"
#include "object_model/values/conversion.h"
#include "platform/core/exceptions.h"

namespace {

void applySettings(GObject_tag** objects, int objectCount, dqArray_tag** args, int argCount) {
    qv::PropertySettings settings(objects, objectCount, argCount, args);
    qv::RedrawScope scope;
    qv::redrawState.insideSet = true;
    settings.applyTo(objects);
}

void reportPossibleValues(GObject_tag* object, dqArray_tag* name, int nlhs, dqArray_tag** plhs) {
    if (!utInstanceOf(GObject_class, object->classId)) return;
    const std::string text = qv::textOf(name);
    if (nlhs == 0) return printSetHelp(object, name ? text.c_str() : nullptr);
    if (!name) {
        plhs[0] = HO_SetInfo(object, nullptr);
        return;
    }
    qv::FoundProperty property(object, text.c_str());
    plhs[0] = property.get() ? HO_SetInfo(object, property.get()) : nullptr;
}

}  // namespace

// Listeners of one object's change may delete the next one.
void goSetOnObjects(GObject_tag** objects, int objectCount, PropertyRef** refs, dqArray_tag** values, int count) {
    const std::vector<qv::ObjectRef> targets(objects, objects + objectCount);
    Tavrin::System::MacroCleanup cleanup;
    qv::RedrawScope scope;
    for (size_t j = 0; j < targets.size(); ++j) {
        GObject_tag* object = targets[j].record();
        const size_t first = j * static_cast<size_t>(count);
        if (object)
            HO_SetProperties(object, refs + first, values + first, count);
        else
            qv::refuseSetting("ZEVRA:set:BadHandle2", "Invalid handle");
    }
}

void qvSet(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::checkArgumentCounts({.minInputs = 1}, nlhs, nrhs);
    dqArray_tag* handles = prhs[0];
    if (!qv::forwardCall("set", handles, nlhs, plhs, nrhs - 1, prhs + 1))
        qv::setProperties(handles, nlhs, plhs, nrhs - 1, prhs + 1);
}

void qv::setProperties(dqArray_tag* handles, int nlhs, dqArray_tag** plhs, int argCount, dqArray_tag** args) {
    runGateway({}, nlhs, argCount, [&] {
        const int count = dqCount(handles);
        const bool asksForOne = argCount == 1 && dqIs(args[0], dqCHAR);
        if (argCount == 0 && count > 1)
            dqErrorMsgIdAndTxt("ZEVRA:set:VectorNotAllowed", "Vector of handles not permitted for set(h)");
        if (asksForOne && count != 1)
            dqErrorMsgIdAndTxt("ZEVRA:set:BadHandleType",
                               "Handle must be a scalar when using set to retrieve information");
        if (count == 0) {
            if (nlhs > 0) plhs[0] = dqCreateDoubleMatrix(0, 0, 0);
            return;
        }
        GObject_tag** objects = Matrix_to_HObjectArray(handles);
        if (argCount == 0 || asksForOne)
            reportPossibleValues(objects[0], asksForOne ? args[0] : nullptr, nlhs, plhs);
        else
            applySettings(objects, count, args, argCount);
    });
}
