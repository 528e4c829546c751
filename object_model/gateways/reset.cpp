// The command reset. See properties/default_passes.cpp for how the values are restored.
#include "object_model/gateways/gateways.h"
#include "object_model/values/conversion.h"

void resetBuiltin(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.maxOutputs = 0, .minInputs = 1, .maxInputs = 1}, nlhs, nrhs, [&] {
        if (dqHoldsNothing(prhs[0])) return;
        GObject_tag* object = Matrix_to_GObject(prhs[0]);
        if (!object)
            dqErrorMsgIdAndTxt("ZEVRA:reset:BadHandle", "Invalid argument -- please use a valid object handle");
        HO_Reset(object);
    });
}
