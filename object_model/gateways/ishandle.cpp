// The command ishandle.
#include <algorithm>

#include "object_model/gateways/gateways.h"

namespace {

dqArray_tag* makeLogical(const dqArray_tag* sizeOf) {
    const int dims[] = {dqRows(sizeOf), dqGetN(sizeOf)};
    return dqMakeNumeric(2, dims, dqLOGICAL, 0);
}

template <class Test>
dqArray_tag* testEach(const dqArray_tag* values, Test isHandle) {
    dqArray_tag* results = makeLogical(values);
    const int count = dqCount(values);
    auto* result = count ? static_cast<uint8_t*>(dqEditElements(results)) : nullptr;
    for (int i = 0; i < count; ++i) result[i] = isHandle(i);
    return results;
}

bool anyTrue(const dqArray_tag* logicals) {
    const auto* values = static_cast<const uint8_t*>(dqElements(logicals));
    return values && std::any_of(values, values + dqCount(logicals), [](uint8_t value) { return value != 0; });
}

dqArray_tag* areNumbersHandles(const dqArray_tag* numbers) {
    dqArray_tag* results = testEach(numbers, [&](int i) { return handle2pointer(dqReals(numbers)[i]) != nullptr; });
    if (anyTrue(results) && svIsFeatureEnabled("QV2EarlyWarnings"))
        dqWarningMsgIdAndTxt(
            "ZEVRA:qv:isHandle:qv2:double",
            "ishandle is being obsoleted with QV2/VZOB handles.  Use isqvhandle during the transion period.");
    return results;
}

void askClassObjects(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    inCallFcn(std::max(nlhs, 1), plhs, nrhs, prhs, "isqvhandle");
    if (anyTrue(plhs[0]))
        dqWarningMsgIdAndTxt("ZEVRA:qv:isHandle:vzob",
                             "ishandle should not be used with VZOB handles. Use 'isa' instead");
}

}  // namespace

void qvIshandle(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::checkArgumentCounts({.minInputs = 1, .maxInputs = 1}, nlhs, nrhs);
    const dqArray_tag* value = prhs[0];
    if (dqReals(value) && !dqHasSparseStore(value))
        plhs[0] = areNumbersHandles(value);
    else if (dqIs(value, dqJAVA))
        plhs[0] = testEach(value, [](int) { return true; });
    else if (qv::isHandleObject(value))
        plhs[0] =
            testEach(value, [&](int i) { return !qbiIsDestroyed(static_cast<QBInterface*>(dqObjectAt(value, i))); });
    else if (dqIs(value, dqOPAQUE))
        askClassObjects(nlhs, plhs, nrhs, prhs);
    else
        plhs[0] = makeLogical(value);
}
