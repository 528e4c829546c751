// The command findobj. It passes the starting objects and the depth to the dictionary's method "find", which does the
// search.
#include <cmath>
#include <vector>

#include "bridges/dictionary_bridge.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/values/conversion.h"

namespace {

// An argument of another type, such as text, is not a starting point. It is then the first search
// criterion, and the search starts at the root object.
bool isHandleLikeArg(const dqArray_tag* value) {
    return dqIs(value, dqDOUBLE) || dqIs(value, dqJAVA) || qv::isHandleObject(value);
}

dqArray_tag* startingObjects(dqArray_tag* handles) {
    GObject_tag** objects = Matrix_to_HObjectArray(handles);
    std::vector<QBInterface*> interfaces;
    for (int i = 0; i < dqCount(handles); ++i) interfaces.push_back(objects[i]->qbi);
    return qv::toHandleObjects(interfaces);
}

}  // namespace

void qvFindobj(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::checkArgumentCounts({}, nlhs, nrhs);
    int next = 0;
    // `next` moves on only if the first argument was taken as the start, so it is 1 or 0 from here
    // and marks the first argument not yet used.
    dqArray_tag* start = nrhs > 0 && isHandleLikeArg(prhs[0])
                             ? startingObjects(prhs[next++])
                             : qbdtConvertToZevra(QBInterfaceType::getType(), get_root_object_qbi());
    double depth = INFINITY;
    // "flat" counts only directly after the starting objects. Anywhere else it is passed on as a
    // criterion.
    if (next < nrhs && dqIs(prhs[next], dqCHAR) && utStrmatchi(qv::textOf(prhs[next]).c_str(), "flat")) {
        depth = 0;
        ++next;
    }
    // For (h, "flat", "Type", "line") the method receives h, "-depth", 0, "Type", "line". Without
    // "flat" the depth is infinite.
    std::vector<dqArray_tag*> arguments = {start, dqMakeText("-depth"), dqMakeDouble(depth)};
    arguments.insert(arguments.end(), prhs + next, prhs + nrhs);
    qbCallValueMethod("find", 1, plhs, static_cast<int>(arguments.size()), arguments.data());
    if (svIsFeatureEnabled("DoubleHandles")) plhs[0] = dqMustBeFullDouble(plhs[0]);
}
