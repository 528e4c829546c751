#include "platform/objects/class_objects/values.h"

#include <string>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "platform/objects/class_objects/nodes.h"

namespace vzob {

VZONameID::VZONameID(const char* name) {
    static auto* names = new std::unordered_set<std::string>;
    name_ = names->emplace(name ? name : "").first->c_str();
}

VZOInterfacePtr::VZOInterfacePtr(VZOInterface* i) : i_(i) {
    if (i_) ++i_->references_;
}
VZOInterfacePtr::~VZOInterfacePtr() {
    if (i_ && --i_->references_ == 0) delete i_;
}
VZOInterfacePtr& VZOInterfacePtr::operator=(const VZOInterfacePtr& o) {
    VZOInterfacePtr copy(o);
    std::swap(i_, copy.i_);
    return *this;
}

Enumeration::~Enumeration() = default;
bool Enumeration::hasMoreElements() { return false; }
VZOValue Enumeration::nextElement() { return {}; }

VZODataType::~VZODataType() = default;
Enumeration* VZODataType::getPossibleValues() { return new Enumeration; }
VZOValue VZODataType::getDefaultValue() { return {}; }
const char* VZODataType::getCategory() const { return "Fundamental"; }
int VZODataType::getBitSize() const { return 8 * getStorageSize(); }
int VZODataType::compare(VZOValue a, VZOValue b) { return isEqual(a, b) ? 0 : 2; }

VZOTypeConversion::~VZOTypeConversion() = default;

namespace {

struct Pair {
    const char *general, *specific;  // interned
    bool operator==(const Pair&) const = default;
};
struct PairHash {
    size_t operator()(const Pair& p) const {
        return std::hash<const void*>()(p.general) * 31 + std::hash<const void*>()(p.specific);
    }
};
std::unordered_map<Pair, VZOTypeConversion*, PairHash>& conversions() {
    static auto* all = new std::unordered_map<Pair, VZOTypeConversion*, PairHash>;
    return *all;
}
Pair pairOf(const char* general, const char* specific) {
    return {VZONameID(general).c_str(), VZONameID(specific).c_str()};
}
unsigned changes = 1;

}  // namespace

void VZOTypeRepository::addConversion(const char* general, const char* specific, VZOTypeConversion* c) {
    conversions()[pairOf(general, specific)] = c;
    ++changes;
}
VZOTypeConversion* VZOTypeRepository::getConversion(const char* general, const char* specific) {
    const auto at = conversions().find(pairOf(general, specific));
    return at == conversions().end() ? nullptr : at->second;
}
void VZOTypeRepository::removeConversion(const char* general, const char* specific) {
    conversions().erase(pairOf(general, specific));
    ++changes;
}

VZOTypeConversion* PropertyNode::conversion() {
    if (asOf_ != changes) {
        conversion_ = VZOTypeRepository::getConversion("any", info->getDataType().getID().c_str());
        asOf_ = changes;
    }
    return conversion_;
}

}  // namespace vzob
