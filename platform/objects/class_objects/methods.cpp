#include <string>

#include "platform/objects/class_objects.h"

namespace vzob {

VZOMethodSignature::~VZOMethodSignature() = default;

VZOMethodSignature* VZOMethodSignature::createMethodSignature() {
    struct Signature : VZOMethodSignature {
        struct Argument {
            std::string type, name;
        };
        void addInput(const char* type) override { addNamedInput(type, ""); }
        void addNamedInput(const char* type, const char* name) override { inputs.push_back({type, name}); }
        void addOutput(const char* type) override { addNamedOutput(type, ""); }
        void addNamedOutput(const char* type, const char* name) override { outputs.push_back({type, name}); }
        void setOpenInput() override { open = true; }
        std::vector<Argument> inputs, outputs;
        bool open = false;
    };
    return new Signature;
}

VZOMethodInfo::~VZOMethodInfo() = default;

VZOMethodBase::VZOMethodBase(VZONameID definingClass, VZONameID name, int access, const char* description,
                             VZOMethodSignature* s)
    : definingClass_(definingClass), name_(name), access_(access), description_(description), signature_(s) {}
VZOMethodBase::~VZOMethodBase() = default;
VZONameID VZOMethodBase::getName() const { return name_; }
const char* VZOMethodBase::getDescription() const { return description_; }
int VZOMethodBase::getMemberAccess() const { return access_; }
VZOMethodSignature* VZOMethodBase::getMethodSignature() const { return signature_.get(); }

void* VZOMethodBase::getObject(VZOValue firstInput) {
    const VZOInterfacePtr instance = omGetArrayElement(static_cast<const dqArray_tag*>(firstInput.p), 0);
    return instance ? instance->getInstanceData("handle") : nullptr;
}

static VZONavigation& navigation() {
    constexpr auto nowhere = [](VZOInterface*) { return VZOInterfacePtr(); };
    static VZONavigation installed{nowhere, nowhere, nowhere, nowhere, nowhere};
    return installed;
}

void vzoSetNavigation(const VZONavigation& n) {
    using N = VZONavigation;
    for (const auto entry : {&N::up, &N::down, &N::lastDown, &N::left, &N::right})
        navigation().*entry = n.*entry ? n.*entry : [](VZOInterface*) { return VZOInterfacePtr(); };
}
const VZONavigation& vzoGetNavigation() { return navigation(); }

}  // namespace vzob
