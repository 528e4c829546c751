// The command delete. See object_deletion.cpp for the steps of a deletion.
#include "bridges/dictionary_bridge.h"
#include "object_model/gateways/gateways.h"

void qvDelete(dqArray_tag* handles) { qbdDeleteHandles(handles); }

void deleteBuiltin(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    qv::checkArgumentCounts({.maxOutputs = 0, .minInputs = 1}, nlhs, nrhs);
    for (int i = 0; i < nrhs; ++i) qvDelete(prhs[i]);
}
