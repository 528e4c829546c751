// Feature switches: named settings that the parts of the system register while they are loaded.
#include <map>

#include "platform/core/services.h"

namespace {

// The map's nodes never move: callers keep pointers to the entries.
std::map<std::string, svFeatureEntry>& features() {
    static auto& all = *new std::map<std::string, svFeatureEntry>;
    return all;
}

}  // namespace

void svRegisterFeature(const char* name, int value, void (*changed)(int), dqGateway gateway) {
    auto [place, isNew] = features().try_emplace(name);
    place->second = {place->first.c_str(), value, changed, gateway};
}

svFeatureEntry* svFindFeatureEntry(const char* name) {
    auto found = features().find(name ? name : "");
    return found == features().end() ? nullptr : &found->second;
}

bool svIsFeatureEnabled(const char* name) {
    const svFeatureEntry* feature = svFindFeatureEntry(name);
    return feature && feature->value != 0;
}

void svFeatureGateway(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    char name[200] = "";
    dqCopyString(prhs[0], name, sizeof name);
    svFeatureEntry* feature = svFindFeatureEntry(name);
    if (!feature) dqErrorMsgIdAndTxt("ZEVRA:unknownFeature", "An unknown feature was specified.");
    if (feature->gateway) return feature->gateway(nlhs, plhs, nrhs - 1, prhs + 1);
    if (nrhs > 2) dqErrMsg(StandardError::tooManyInputs);
    if (nrhs == 1 || nlhs > 0) plhs[0] = dqMakeDouble(feature->value);
    if (nrhs == 1) return;
    double value = dqFirstValue(prhs[1]);
    if (!(value >= -2147483648.0 && value <= 2147483647.0)) dqErrMsg(StandardError::integerOutOfRange);
    feature->value = int(value);
    if (feature->changed) feature->changed(feature->value);
}
