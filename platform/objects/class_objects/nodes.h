// The node types of the class object system.
#pragma once

#include <memory>

#include "platform/objects/class_objects/classes.h"

namespace vzob {

struct InstanceNode : VZOInterface {};

struct ClassNode : VZOInterface {
    explicit ClassNode(VZOClass* c) : described(c) {}
    VZOClass* described;
};

struct PropertyNode : VZOInterface {
    explicit PropertyNode(VZOPropInfo* p) : info(p) {}
    VZOTypeConversion* conversion();  // to and from host arrays; null for none
    std::unique_ptr<VZOPropInfo> info;

private:
    VZOTypeConversion* conversion_ = nullptr;
    unsigned asOf_ = 0;
};

struct MethodNode : VZOInterface {
    explicit MethodNode(VZOMethodBase* m) : method(m) {}
    std::unique_ptr<VZOMethodBase> method;
};

template <class Node>
Node* asNode(const VZOInterfacePtr& i) {
    return dynamic_cast<Node*>(i.get());
}

}  // namespace vzob
