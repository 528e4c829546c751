// The calls into ZevraBeanInterface.java and ClassInfoServer.java, and the reading of their records.
#pragma once

#include "peers/java/conversions/java_value.h"

struct BeanInterfaceCache {
    xzjClass* javaClass;
    xzjMethod *constructor, *getBeanClass;
    xzjMethod *makeBeanInstance, *addBeanInstance, *removeBeanInstance, *getBeanIndex;
    xzjMethod *getPropInfos, *getEventInfos, *getMethodInfos;
    xzjMethod *canChildParentRelationshipExist, *setBeanParent;
};
// Starts the machine and looks the methods up, once. Raises "ZEVRA:Java:NotAvailable" without Java.
const BeanInterfaceCache& initBeanInterfaceCache();

xzjClass* findBeanTypeClass(BeanTypeCode);  // borrowed; null for `none` and from `firstOtherClass` on

namespace qv::beans {

inline constexpr char classInfoServer[] = "com/tavrin/jqe/bean/ClassInfoServer";

int beanIndexOf(xzjObject*);  // 0 if no bean object stands for it

// An instance field, for static variables: it is looked up at its first use.
class JavaField {
public:
    constexpr JavaField(const char* className, const char* name, const char* type)
        : class_(className), name_(name), type_(type) {}
    xzjField* get() { return found_ ? found_ : found_ = xzjGetField(class_.get(), name_, type_); }
    int intOf(xzjObject* object) { return xzjGetIntField(object, get()); }
    bool boolOf(xzjObject* object) { return xzjGetBooleanField(object, get()); }
    java::Ref objectOf(xzjObject* object) { return java::Ref(xzjGetObjectField(object, get())); }

private:
    java::Class class_;
    const char *name_, *type_;
    xzjField* found_ = nullptr;
};

}  // namespace qv::beans
