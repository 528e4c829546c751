// Class objects in host arrays, and calls of their methods.
#include <algorithm>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/core/arrays/arrays.h"
#include "platform/objects/class_objects.h"

using namespace vzob;

class vzob::VZOClient {};

VZOClient* VZOGetPublicClient() {
    static auto* client = new VZOClient;
    return client;
}

namespace {

VZOInterface* nodeOf(const void* element) { return static_cast<VZOInterface*>(const_cast<void*>(element)); }

void retain(void* element) { VZOInterfacePtr(nodeOf(element)).detach(); }
void release(void* element) { VZOInterfacePtr::adopt(nodeOf(element)); }

std::string text(const void* element) {
    const VZOClass* const c = nodeOf(element)->getClass();
    return c ? c->getFullName() : "class member";
}

// Converts with the class's own method "double"; null if there is none or it returns nothing.
dqArray_tag* toDouble(const dqArray_tag* a) {
    dqArray_tag* input = const_cast<dqArray_tag*>(a);  // methods take non-const inputs but only read them
    dqArray_tag* output = nullptr;
    return omCallMethod("double", 1, &output, 1, &input) ? output : nullptr;
}

const dqElementOps* opsOfClass(const char* className) {
    static auto* all = new std::unordered_map<const char*, std::unique_ptr<dqElementOps>>;
    const char* const name = VZONameID(className).c_str();
    std::unique_ptr<dqElementOps>& ops = (*all)[name];
    if (!ops)
        ops.reset(new dqElementOps{.className = name,
                                   .subclassName = nullptr,
                                   .retain = retain,
                                   .release = release,
                                   .equal = [](const void* x, const void* y) { return x == y; },
                                   .text = text,
                                   .toDouble = toDouble});
    return ops.get();
}

bool holdsClassObjects(const dqArray_tag* a) {
    const dqElementOps* const ops = dqElementOpsOf(a);
    return ops && ops->retain == retain;
}

VZOMethodBase* methodOf(const dqArray_tag* a, const char* name) {
    const VZOInterfacePtr first = omGetArrayElement(a, 0);
    VZOClass* const c = first ? first->getClass() : nullptr;
    return c ? vzoiToMethod(c->findMethods(name).nextElement()) : nullptr;
}

}  // namespace

dqArray_tag* omCreateVZOBMatrix(int rows, int columns, const char* className) {
    return dqMakeObjects(rows, columns, dqOPAQUE, opsOfClass(className));
}
dqArray_tag* omCreateVZOBEmpty() { return omCreateVZOBMatrix(0, 0, "handle"); }

VZOInterfacePtr omGetArrayElement(const dqArray_tag* a, int index) {
    return VZOInterfacePtr(holdsClassObjects(a) ? nodeOf(dqObjectAt(a, index)) : nullptr);
}

void omSetArrayElement(dqArray_tag* a, int index, const VZOInterfacePtr& element) {
    if (!holdsClassObjects(a)) dqErrorMsgIdAndTxt("ZEVRA:class:NotObjects", "The array does not hold class objects.");
    dqPutObject(a, index, element.get());
}

bool omHasMethod(const dqArray_tag* a, const char* name) { return methodOf(a, name); }

bool omCallMethod(const char* name, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    VZOMethodBase* const method = nrhs > 0 ? methodOf(prhs[0], name) : nullptr;
    if (!method) return false;
    std::vector<VZOValue> outputs(static_cast<size_t>(std::max(nlhs, 1))), inputs(static_cast<size_t>(nrhs));
    for (size_t k = 0; k < inputs.size(); ++k) inputs[k].p = prhs[k];
    method->invoke(VZOGetPublicClient(), nlhs, outputs.data(), nrhs, inputs.data());
    for (size_t k = 0; k < outputs.size(); ++k) plhs[k] = static_cast<dqArray_tag*>(outputs[k].p);
    return true;
}
