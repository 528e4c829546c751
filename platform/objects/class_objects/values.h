// Names, values, references and data types of the class object system.
#pragma once

#include <cstdint>
#include <new>
#include <utility>

#include "platform/objects/type_code.h"

struct dqArray_tag;

namespace vzob {

class VZONameID {
public:
    VZONameID(const char* name = "");  // interned: equal names have equal addresses
    const char* c_str() const { return name_; }
    bool operator==(const VZONameID& o) const { return name_ == o.name_; }

private:
    const char* name_;
};

union VZOValue {  // one 64-bit slot, zero when default-made
    uint64_t bits = 0;
    int32_t i;
    double d;
    void* p;  // a whole pointer: fills the slot
};

class VZOOutOfMemoryException : public std::bad_alloc {};
class VZOClient;
class VZOClass;
class VZOPropInfo;
class VZOMethodBase;
class VZOEventData;
class VZOInterface;
class VZOClassBuilder;

class VZOInterfacePtr {  // holds a reference on a class, a property, a method or an instance
public:
    VZOInterfacePtr() = default;
    explicit VZOInterfacePtr(VZOInterface* i);  // adds a reference
    VZOInterfacePtr(const VZOInterfacePtr& o) : VZOInterfacePtr(o.i_) {}
    VZOInterfacePtr& operator=(const VZOInterfacePtr& o);
    ~VZOInterfacePtr();
    VZOInterface* get() const { return i_; }
    VZOInterface* operator->() const { return i_; }
    explicit operator bool() const { return i_; }
    void clear() { *this = VZOInterfacePtr(); }
    VZOInterface* detach() { return std::exchange(i_, nullptr); }  // passes the reference to the caller
    static VZOInterfacePtr adopt(VZOInterface* i) {                // takes over a detached reference
        VZOInterfacePtr made;
        made.i_ = i;
        return made;
    }

private:
    VZOInterface* i_ = nullptr;
};

class Enumeration {  // the possible values of a type; this base class has none
public:
    virtual ~Enumeration();
    virtual bool hasMoreElements();
    virtual VZOValue nextElement();
};

class VZODataType {
public:
    virtual ~VZODataType();
    virtual const char* getName() const = 0;   // without the package
    virtual Enumeration* getPossibleValues();  // new; default empty
    virtual VZOValue getDefaultValue();        // default zero
    virtual int getTypeCode() const = 0;       // a TypeCode
    virtual const char* getCategory() const;   // "Fundamental"
    virtual int getBitSize() const;
    virtual bool isEqual(VZOValue a, VZOValue b) = 0;
    virtual int compare(VZOValue a, VZOValue b);  // 0 equal, 2 different
    virtual int getStorageSize() const = 0;
    virtual VZOValue copy(VZOValue v) = 0;  // the duplicate, in the same form as v
    virtual void destroy(VZOValue v) = 0;
};

class VZODataTypePtr {  // a type by its full name
public:
    explicit VZODataTypePtr(const char* fullName) : id_(fullName) {}
    VZONameID getID() const { return id_; }  // the full name
    VZODataType* get() const;                // null when not registered

private:
    VZONameID id_;
};

class VZOTypeConversion {
public:
    virtual ~VZOTypeConversion();
    virtual VZOValue toGeneral(VZOValue v) = 0;   // from the second type of the pair to the first
    virtual VZOValue toSpecific(VZOValue v) = 0;  // the other way
};

// Conversions by a pair of type names, the general one first. The pair ("any", full name of a property's type) turns
// its values into host arrays and back.
class VZOTypeRepository {
public:
    static void addConversion(const char* general, const char* specific,
                              VZOTypeConversion* c);  // not owned; replaces an older one
    static VZOTypeConversion* getConversion(const char* general, const char* specific);  // null for none
    static void removeConversion(const char* general, const char* specific);             // nothing when absent
};

}  // namespace vzob
