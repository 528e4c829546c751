// Errors about properties, and the switch that silences them while objects are copied or read from files.
#include <utility>

#include "object_model/properties/record.h"

namespace {

bool errorsEnabled = true;
const qv::SetErrorContext* currentSet = nullptr;

}  // namespace

bool goSetPropertyErrorsEnabled(bool on) { return std::exchange(errorsEnabled, on); }
bool goPropertyErrorsEnabled() { return errorsEnabled; }

void propFindFailedError(const char* lead, const char* className, const char* propertyName) {
    if (errorsEnabled)
        dqErrorMsgIdAndTxt("ZEVRA:qv:propswch:FindObjFailed", "%s %s property: '%s'.", lead, className, propertyName);
}
void propFindFailedErrorForClass(const char* lead, int classId, const char* propertyName) {
    propFindFailedError(lead, utGetClassName(classId), propertyName);
}

void propValueError(const char* detail) {
    if (!errorsEnabled) return;
    const char* lead = currentSet ? currentSet->lead : "Bad value for";
    const char* className = currentSet ? currentSet->className : "";
    const char* propertyName = currentSet ? currentSet->propertyName : "";
    dqErrorMsgIdAndTxt("ZEVRA:qv:propswch:PropertyError", "%s %s property: '%s'\n%s.", lead, className, propertyName,
                       detail);
}

void propWarnIfObsolete(const PropertyRecord* r, int classId) {
    if (r->status == qv::obsolete || (r->status == qv::earlyWarning && svIsFeatureEnabled("QV2EarlyWarnings")))
        dqWarningMsgIdAndTxt(r->warningId, r->warningText, utGetClassName(classId), r->name);
}

namespace qv {

void refuseSetting(const char* errorId, const char* text) {
    if (errorsEnabled) dqErrorMsgIdAndTxt(errorId, "%s", text);
}

SetErrorContext::SetErrorContext(const char* lead, const char* className, const char* propertyName)
    : lead(lead), className(className), propertyName(propertyName), outer_(std::exchange(currentSet, this)) {}
SetErrorContext::~SetErrorContext() { currentSet = outer_; }

}  // namespace qv
