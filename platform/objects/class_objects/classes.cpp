// Packages and classes. A class is built on first use.
#include "platform/objects/class_objects/classes.h"

#include <cstring>

#include "platform/core/errors.h"
#include "platform/objects/class_objects.h"
#include "platform/objects/class_objects/nodes.h"
#include "platform/objects/class_objects/setget_methods.h"

namespace vzob {

VZOPropInfo::~VZOPropInfo() = default;
const char* VZOPropInfo::getDescription() const { return ""; }
const char* VZOPropInfo::getDetailedDescription() const { return ""; }
bool VZOPropInfo::isDefaultable() const { return false; }
bool VZOPropInfo::isResettable() const { return false; }
bool VZOPropInfo::isTransient() const { return false; }
bool VZOPropInfo::isCopied() const { return false; }
bool VZOPropInfo::isObservable() const { return false; }
bool VZOPropInfo::isInspected() const { return false; }
bool VZOPropInfo::isAbortSet() const { return false; }
bool VZOPropInfo::isVisible() const { return false; }
bool VZOPropInfo::isObsolete() const { return false; }
void VZOPropInfo::releaseValue(VZOInterface*, VZOValue) {}

VZOPropInfo* VZOPropInfoPtrHelper::getObject(const VZOInterfacePtr& property) {
    const auto* node = asNode<PropertyNode>(property);
    return node ? node->info.get() : nullptr;
}
VZOClass* vzoiToClass(const VZOInterfacePtr& c) {
    const auto* node = asNode<ClassNode>(c);
    return node ? node->described : nullptr;
}
VZOMethodBase* vzoiToMethod(const VZOInterfacePtr& m) {
    const auto* node = asNode<MethodNode>(m);
    return node ? node->method.get() : nullptr;
}

VZOClassInfo::~VZOClassInfo() = default;
bool VZOClassInfo::isOkToDelete(int, VZOInterface*) { return true; }
VZOPackageInfo::~VZOPackageInfo() = default;

VZONameID VZOClassBuilder::getName() const { return class_.getName(); }
void VZOClassBuilder::addSuperClass(const char* name, int, int) { class_.addSuperClass(name); }
void VZOClassBuilder::addProperty(VZOPropInfo* p) {
    const VZOInterfacePtr node(new PropertyNode(p));
    class_.properties_[VZONameID(p->getName()).c_str()] = node;
}
void VZOClassBuilder::addMethod(VZOMethodBase* m) { class_.methods_.emplace_back(new MethodNode(m)); }

VZOClass::VZOClass(const char* name) : name_(name), fullName_(name), built_(true), node_(new ClassNode(this)) {}
VZOClass::VZOClass(VZOPackage& package, VZOClassInfo* info)
    : name_(info->getName()),
      fullName_(package.name_ + "." + name_),
      package_(&package),
      info_(info),
      node_(new ClassNode(this)) {}

VZONameID VZOClass::getName() const { return VZONameID(name_.c_str()); }

void VZOClass::build() {
    if (built_) return;
    built_ = true;  // set first: the info may look this class up again
    try {
        VZOClassBuilder builder(*this);
        info_->build(builder);
        if (superClasses_.empty()) addSuperClass("handle");
    } catch (...) {
        superClasses_.clear();
        properties_.clear();
        methods_.clear();
        built_ = false;
        throw;
    }
}

void VZOClass::addSuperClass(const char* name) {
    VZOInterfacePtr found = std::strcmp(name, name_.c_str()) == 0 ? VZOInterfacePtr() : package_->findClass(name);
    if (!found) found = VZOPackage::findClassByFullName(name);
    VZOClass* const c = vzoiToClass(found);
    if (!c || c->isA(this))
        dqErrorMsgIdAndTxt("ZEVRA:class:BadSuperclass", "Class '%s' cannot derive from '%s'.", getFullName(), name);
    superClasses_.push_back(c);
}

bool VZOClass::isA(const VZOClass* c) const {
    if (c == this) return true;
    for (const VZOClass* super : superClasses_)
        if (super->isA(c)) return true;
    return false;
}

bool VZOClass::isNamed(const VZONameID& name) const {
    if (name_ == name.c_str() || fullName_ == name.c_str()) return true;
    for (const VZOClass* super : superClasses_)
        if (super->isNamed(name)) return true;
    return false;
}

bool VZOClass::isOkToDelete(VZOInterface* instance) { return !info_ || info_->isOkToDelete(0, instance); }

VZOInterfacePtr VZOClass::newInstance() {
    build();
    VZOInterfacePtr made(new InstanceNode);
    made->class_ = this;
    return made;
}

VZOInterfacePtr VZOClass::findProperty(VZONameID name) {
    build();
    const auto own = properties_.find(name.c_str());
    if (own != properties_.end()) return own->second;
    for (VZOClass* super : superClasses_)
        if (VZOInterfacePtr inherited = super->findProperty(name)) return inherited;
    return {};
}

VZOIterator VZOClass::findMethods(const char* name) {
    build();
    std::vector<VZOInterfacePtr> found;
    for (const VZOInterfacePtr& m : methods_)
        if (vzoiToMethod(m)->getName() == VZONameID(name)) found.push_back(m);
    for (VZOClass* super : superClasses_)
        for (VZOIterator inherited = super->findMethods(name); inherited.hasMoreElements();)
            found.push_back(inherited.nextElement());
    return VZOIterator(std::move(found));
}

namespace {

std::unordered_map<const char*, VZOPackage*>& packages() {
    static auto* all = new std::unordered_map<const char*, VZOPackage*>;
    return *all;
}
std::unordered_map<const char*, VZODataType*>& dataTypes() {
    static auto* all = new std::unordered_map<const char*, VZODataType*>;
    return *all;
}
template <class Map>
auto findIn(const Map& map, const char* name) {
    const auto at = map.find(VZONameID(name).c_str());
    return at == map.end() ? nullptr : &*at->second;
}

}  // namespace

VZODataType* VZODataTypePtr::get() const { return findIn(dataTypes(), id_.c_str()); }

VZOPackage::VZOPackage(VZOPackageInfo* info) : info_(info), name_(info->getName()) {}
VZOPackage* VZOPackage::getPackage(const char* name) { return findIn(packages(), name); }

void VZOPackage::addPackage(VZOPackageInfo* info) {
    std::unique_ptr<VZOPackage> made(new VZOPackage(info));
    if (!packages().emplace(VZONameID(info->getName()).c_str(), made.get()).second)
        dqErrorMsgIdAndTxt("ZEVRA:class:NameTaken", "'%s' is already defined.", made->name_.c_str());
    made.release();
}

void VZOPackage::addClass(VZOClassInfo* info) {
    std::unique_ptr<VZOClass> made(new VZOClass(*this, info));
    const char* const name = made->getName().c_str();
    if (!classes_.try_emplace(name, std::move(made)).second)
        dqErrorMsgIdAndTxt("ZEVRA:class:NameTaken", "'%s' is already defined.", name);
}

void VZOPackage::addDataType(VZODataType* t) {
    dataTypes()[VZONameID((name_ + "." + t->getName()).c_str()).c_str()] = t;
}

VZOInterfacePtr VZOPackage::findClass(const char* name) {
    VZOClass* const c = findIn(classes_, name);
    if (!c) return {};
    c->build();
    return c->node_;
}

VZOInterfacePtr VZOPackage::findClassByFullName(const char* fullName) {
    const char* const dot = std::strrchr(fullName, '.');
    if (dot) {
        VZOPackage* const package = getPackage(std::string(fullName, dot).c_str());
        return package ? package->findClass(dot + 1) : VZOInterfacePtr();
    }
    static auto* handle = new VZOClass("handle");
    static VZOClass* const setget = [] {
        auto* made = new VZOClass("qvsetget");
        made->superClasses_ = {handle};
        for (VZOMethodBase* method : newSetGetMethods()) made->methods_.emplace_back(new MethodNode(method));
        return made;
    }();
    for (VZOClass* c : {handle, setget})
        if (c->name_ == fullName) return c->node_;
    return {};
}

}  // namespace vzob
