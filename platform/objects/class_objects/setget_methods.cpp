#include "platform/objects/class_objects/setget_methods.h"

#include "platform/core/core.h"
#include "platform/objects/class_objects.h"

namespace vzob {
namespace {

const dqArray_tag* arrayIn(VZOValue input) { return static_cast<const dqArray_tag*>(input.p); }

std::string nameIn(VZOValue input) {
    char* characters = dqArrayToString(arrayIn(input));
    if (!characters) dqErrorMsgIdAndTxt("ZEVRA:class:NoProperty", "A property name has to be a string.");
    std::string name = characters;
    dqFree(characters);
    return name;
}

class GetMethod : public VZOMethodBase {
public:
    GetMethod()
        : VZOMethodBase("qvsetget", "get", 0, "Returns a property's value.",
                        VZOMethodSignature::createMethodSignature()) {}

    void invoke(VZOClient* client, int& nlhs, VZOValue* outputs, int nrhs, VZOValue* inputs) override {
        if (nlhs > 1) dqErrMsg(StandardError::tooManyOutputs);
        if (nrhs != 2) dqErrMsg(nrhs < 2 ? StandardError::notEnoughInputs : StandardError::tooManyInputs);
        if (dqCount(arrayIn(inputs[0])) != 1)
            dqErrorMsgIdAndTxt("ZEVRA:class:NotOneObject", "Properties are read from one object at a time.");
        const std::string name = nameIn(inputs[1]);
        outputs[0].p = omGetArrayElement(arrayIn(inputs[0]), 0)->getPropertyArray(client, name.c_str());
        if (!outputs[0].p)
            dqErrorMsgIdAndTxt("ZEVRA:class:NoProperty", "This object has no property '%s'.", name.c_str());
        nlhs = 1;
    }
};

class SetMethod : public VZOMethodBase {
public:
    SetMethod()
        : VZOMethodBase("qvsetget", "set", 0, "Sets properties.", VZOMethodSignature::createMethodSignature()) {}

    void invoke(VZOClient* client, int& nlhs, VZOValue*, int nrhs, VZOValue* inputs) override {
        if (nlhs > 0) dqErrMsg(StandardError::tooManyOutputs);
        if (nrhs < 3 || nrhs % 2 == 0) dqErrMsg(StandardError::notEnoughInputs);
        for (int i = 0; i < dqCount(arrayIn(inputs[0])); ++i)
            if (const VZOInterfacePtr object = omGetArrayElement(arrayIn(inputs[0]), i))
                for (int k = 1; k < nrhs; k += 2)
                    object->setPropertyArray(client, nameIn(inputs[k]).c_str(), arrayIn(inputs[k + 1]));
    }
};

}  // namespace

std::vector<VZOMethodBase*> newSetGetMethods() { return {new GetMethod, new SetMethod}; }

}  // namespace vzob
