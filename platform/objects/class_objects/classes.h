// Packages, classes and their members. A class is registered as a VZOClassInfo and built from it on first use. The
// classes "handle" (root of all) and "qvsetget" are built in and found by their bare name.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/objects/class_objects/instances.h"

namespace vzob {

class VZOClassInfo;
class VZOPackage;

class VZOPropInfo {
public:
    virtual ~VZOPropInfo();
    virtual const char* getName() const = 0;
    virtual const char* getDescription() const;  // both default ""
    virtual const char* getDetailedDescription() const;
    virtual VZODataTypePtr getDataType() const = 0;
    virtual int getSetAccess() const = 0;  // 0 public, 2 read-only for the public client
    virtual bool isDefaultable() const;    // the flags: default false
    virtual bool isResettable() const;
    virtual bool isTransient() const;
    virtual bool isCopied() const;
    virtual bool isObservable() const;
    virtual bool isInspected() const;
    virtual bool isAbortSet() const;
    virtual bool isVisible() const;
    virtual bool isObsolete() const;
    virtual VZOValue getValue(VZOInterface* instance) = 0;
    virtual void setValue(VZOInterface* instance, VZOValue v) = 0;
    virtual void releaseValue(VZOInterface* instance, VZOValue v);  // default nothing
};

class VZOPropInfoPtrHelper {
public:
    static VZOPropInfo* getObject(const VZOInterfacePtr& property);  // null for another kind
};

class VZOMethodSignature {
public:
    static VZOMethodSignature* createMethodSignature();  // deleted by its owner
    virtual ~VZOMethodSignature();
    virtual void addInput(const char* type) = 0;
    virtual void addNamedInput(const char* type, const char* name) = 0;
    virtual void addOutput(const char* type) = 0;
    virtual void addNamedOutput(const char* type, const char* name) = 0;
    virtual void setOpenInput() = 0;  // further inputs may follow
};

class VZOMethodInfo {
public:
    virtual ~VZOMethodInfo();
    virtual VZONameID getName() const = 0;
    virtual const char* getDescription() const = 0;
    virtual int getMemberAccess() const = 0;
    virtual VZOMethodSignature* getMethodSignature() const = 0;
    // Inputs and outputs hold host arrays in p. The method may raise nlhs from 0 to 1.
    virtual void invoke(VZOClient* c, int& nlhs, VZOValue* outputs, int nrhs, VZOValue* inputs) = 0;
};

class VZOMethodBase : public VZOMethodInfo {
public:
    VZOMethodBase(VZONameID definingClass, VZONameID name, int access, const char* description,
                  VZOMethodSignature* s);  // owns s
    ~VZOMethodBase() override;
    VZONameID getName() const override;
    const char* getDescription() const override;
    int getMemberAccess() const override;
    VZOMethodSignature* getMethodSignature() const override;
    static void* getObject(VZOValue firstInput);  // instance data of element 0; null for none

private:
    VZONameID definingClass_, name_;
    int access_;
    const char* description_;
    std::unique_ptr<VZOMethodSignature> signature_;
};

class VZOClassBuilder {
public:
    VZONameID getName() const;
    void addSuperClass(const char* name, int unused1, int unused2);  // callers pass 1 and 0
    void addProperty(VZOPropInfo* p);                                // owned
    void addMethod(VZOMethodBase* m);                                // owned

private:
    friend class VZOClass;
    explicit VZOClassBuilder(VZOClass& c) : class_(c) {}
    VZOClass& class_;
};

class VZOClass {
public:
    VZOClass(const VZOClass&) = delete;
    VZOClass& operator=(const VZOClass&) = delete;
    VZONameID getName() const;                                     // without the package
    const char* getFullName() const { return fullName_.c_str(); }  // "package.name"
    bool isA(const VZOClass* c) const;
    VZOInterfacePtr newInstance();
    VZOIterator findMethods(const char* name);  // own ones first, then inherited ones

private:
    friend class VZOClassBuilder;
    friend class VZOInterface;
    friend class VZOPackage;
    explicit VZOClass(const char* name);  // without an info: a built-in class
    VZOClass(VZOPackage& package, VZOClassInfo* info);
    void build();                                  // once; the info adds superclasses and members
    VZOInterfacePtr findProperty(VZONameID name);  // inherited ones too
    void addSuperClass(const char* name);
    bool isNamed(const VZONameID& name) const;  // this class or a superclass, with or without package
    bool isOkToDelete(VZOInterface* instance);
    std::string name_, fullName_;
    VZOPackage* package_ = nullptr;
    std::unique_ptr<VZOClassInfo> info_;
    bool built_ = false;
    VZOInterfacePtr node_;  // the class itself as a node
    std::vector<VZOClass*> superClasses_;
    std::unordered_map<const char*, VZOInterfacePtr> properties_;  // by interned name
    std::vector<VZOInterfacePtr> methods_;
};

class VZOClassInfo {  // owned by its package
public:
    virtual ~VZOClassInfo();
    virtual const char* getName() const = 0;
    virtual const char* getDescription() const = 0;
    virtual const char* getDetailedDescription() const = 0;
    virtual void build(VZOClassBuilder& b) = 0;  // called once, before the first instance or member lookup
    virtual bool isOkToDelete(int unused, VZOInterface* instance);  // called by deleteInstance; default true
};

class VZOPackageInfo {
public:
    virtual ~VZOPackageInfo();
    virtual const char* getName() const = 0;
    virtual const char* getDescription() const = 0;
    virtual const char* getDetailedDescription() const = 0;
};

class VZOPackage {
public:
    static VZOPackage* getPackage(const char* name);  // null before addPackage
    static void addPackage(VZOPackageInfo* info);     // owned
    void addClass(VZOClassInfo* info);                // owned
    void addDataType(VZODataType* t);                 // not owned; found as "package.type"
    VZOInterfacePtr findClass(const char* name);      // builds it on first use; empty for none
    static VZOInterfacePtr findClassByFullName(const char* fullName);

private:
    explicit VZOPackage(VZOPackageInfo* info);
    friend class VZOClass;
    std::unique_ptr<VZOPackageInfo> info_;
    std::string name_;
    std::unordered_map<const char*, std::unique_ptr<VZOClass>> classes_;  // by interned name
};

}  // namespace vzob
