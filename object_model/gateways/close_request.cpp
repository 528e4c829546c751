// The command that asks a figure to close: it sends the event that its CloseRequestFcn answers.
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"

namespace {

void closeRequestBuiltin(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::checkArgumentCounts({.minInputs = 1, .maxInputs = 1}, nlhs, nrhs);
    const svFeatureEntry* sender = svFindFeatureEntry("qvsend");  // its command sends events as if a user had made them
    if (!sender || !sender->gateway) dqErrorMsgIdAndTxt("ZEVRA:qv:NotAvailable", "This command is not available yet.");
    dqArray_tag* inputs[] = {prhs[0], dqMakeText("CloseRequestFcn")};
    sender->gateway(nlhs, plhs, 2, inputs);
}
const qv::GatewaySlot slot("sendcloserequest", closeRequestBuiltin);

}  // namespace
