// The commands getappdata, setappdata, isappdata and rmappdata, which store named values on an object.
#include "object_model/gateways/application_data.h"

#include "bridges/dictionary_bridge.h"
#include "object_model/gateways/gateways.h"
#include "object_model/values/conversion.h"

namespace {

constexpr int longestName = 63;

qv::ArgumentCounts countsOf(int mode) {
    switch (mode) {
        case getAppData:
            return {.minInputs = 1, .maxInputs = 2};
        case setAppData:
            return {.maxOutputs = 0, .minInputs = 3, .maxInputs = 3};
        case isAppData:
            return {.minInputs = 2, .maxInputs = 2};
        default:
            return {.maxOutputs = 0, .minInputs = 2, .maxInputs = 2};
    }
}

std::string nameIn(const dqArray_tag* value) {
    if (!dqIs(value, dqCHAR))
        dqErrorMsgIdAndTxt("ZEVRA:Plexiview:Appdata:InvalidName", "Second argument must be a string");
    if (dqCount(value) > longestName)
        dqErrorMsgIdAndTxt("ZEVRA:Plexiview:Appdata:LongName",
                           "The length of the specified string name exceeds the maximum limit of %d", longestName + 1);
    return qv::textOf(value);
}

// Returns a struct with at least one element, even if ApplicationData was set to an empty one.
dqArray_tag* writableData(GObject_tag* object) {
    if (dqCount(object->applicationData) == 0) {
        dqArray_tag* made = dqMakeStruct(1, 1, 0, nullptr);
        dqSetArrayScope(made, 0);
        dqReleaseArray(std::exchange(object->applicationData, made));
    }
    return object->applicationData;
}

void removeField(GObject_tag* object, const char* name) {
    if (dqFindField(ggo_ApplicationData(object), name) < 0)
        dqErrorMsgIdAndTxt("ZEVRA:Plexiview:Appdata:InvalidName",
                           "The specified string name does not exist in the appdata");
    qv::removeApplicationField(object, name);
}

void setField(GObject_tag* object, const char* name, const dqArray_tag* value) {
    if (!*name) dqErrorMsgIdAndTxt("ZEVRA:Plexiview:Appdata:InvalidName", "The name must not be empty");
    qv::setApplicationField(object, name, dqCreateSharedCopy(value));
}

void useAppData(dqArray_tag** plhs, int nrhs, dqArray_tag** prhs, int mode) {
    GObject_tag* object = Matrix_to_GObject(prhs[0]);
    if (!object) dqErrorMsgIdAndTxt("ZEVRA:qv:dt_conv:Matrix_to_GObject:BadHandle", "Invalid object handle");
    const dqArray_tag* data = ggo_ApplicationData(object);
    if (nrhs == 1) {
        plhs[0] = dqCreateSharedCopy(data);
        return;
    }
    const std::string name = nameIn(prhs[1]);
    switch (mode) {
        case getAppData:
            plhs[0] = Matrix_to_Matrix(qv::applicationField(object, name.c_str()));
            break;
        case setAppData:
            setField(object, name.c_str(), prhs[2]);
            break;
        case isAppData:
            plhs[0] = dqCreateLogicalScalar(dqFindField(data, name.c_str()) >= 0);
            break;
        default:
            removeField(object, name.c_str());
    }
}

}  // namespace

namespace qv {

const dqArray_tag* applicationField(const GObject_tag* object, const char* name) {
    return dqFieldAt(ggo_ApplicationData(object), 0, name);
}
void setApplicationField(GObject_tag* object, const char* name, dqArray_tag* value) {
    dqPutInField(writableData(object), 0, name, value);
}
void removeApplicationField(GObject_tag* object, const char* name) {
    const int field = dqFindField(ggo_ApplicationData(object), name);
    if (field >= 0) dqDropField(object->applicationData, field);
}

}  // namespace qv

void getSetAppData(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs, int mode) {
    utLongjmpIfInterruptPending();
    qv::runGateway(countsOf(mode), nlhs, nrhs, [&] { useAppData(plhs, nrhs, prhs, mode); });
    utLongjmpIfInterruptPending();
}
