// What all commands share at the boundary to the host: argument counts, held interrupts, host errors, and the reading
// of text and handles.
#include "object_model/gateways/gateways.h"

#include <algorithm>
#include <cstring>

#include "include/internal/root_services.h"
#include "object_model/properties/value_advice.h"
#include "platform/core/exceptions.h"

namespace qv {

// Every command comes through here, so this is where a program that forgot to start the library learns it.
void checkArgumentCounts(const ArgumentCounts& counts, int nlhs, int nrhs) {
    if (!get_root_object())
        dqErrorMsgIdAndTxt("ZEVRA:qv:NotInitialized",
                           "The graphics library has not been started: call qvInitialize(1) first.");
    if (nlhs < counts.minOutputs || nlhs > counts.maxOutputs) dqErrMsg(StandardError::tooManyOutputs);
    if (nrhs > counts.maxInputs) dqErrMsg(StandardError::tooManyInputs);
    if (nrhs < counts.minInputs) dqErrMsg(StandardError::notEnoughInputs);
}

void runGateway(const ArgumentCounts& counts, int nlhs, int nrhs, const std::function<void()>& body) {
    checkArgumentCounts(counts, nlhs, nrhs);
    utInterruptMode deferred(0);
    try {
        body();
    } catch (...) {
        dqThrowHostError();
    }
}

void runCreationGateway(int classId, const ArgumentCounts& counts, int nlhs, int nrhs, dqArray_tag** prhs,
                        const std::function<void()>& body) {
    runGateway(counts, nlhs, nrhs, [&] {
        try {
            body();
        } catch (const Tavrin::QException&) {
            adviseOnMissingValue(classId, nrhs, prhs);
            throw;
        }
    });
}

std::string textOf(const dqArray_tag* array) {
    if (dqIs(array, dqCHAR) && dqRows(array) == 1) {  // the usual case needs no copy in between
        const std::string_view row(static_cast<const char*>(dqElements(array)), dqCount(array));
        return std::string(row.substr(0, row.find('\0')));
    }
    char* characters = dqArrayToString(array);
    std::string text = characters ? characters : "";
    dqFree(characters);
    return text;
}

bool isHandleObject(const dqArray_tag* value) {
    return dqIs(value, dqOPAQUE) && std::strcmp(dqSubclassNameOf(value), "handle") == 0;
}

GObject_tag* objectOfHandle(double handle, int classId) {
    void* object = handle2pointer(handle);
    return object && utInstanceOf(classId, get_any_object_type(object)) ? static_cast<GObject_tag*>(object) : nullptr;
}

void settleLayouts(const dqArray_tag* handles) {
    const auto hasLayout = [](double handle) {
        return objectOfHandle(handle, FIGURE_object) || objectOfHandle(handle, AXES_object);
    };
    if (std::any_of(dqReals(handles), dqReals(handles) + dqCount(handles), hasLayout)) commitUpdatesBeforeDrawing();
}

}  // namespace qv
