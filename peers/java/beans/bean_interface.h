// The calls into ZevraBeanInterface.java and ClassInfoServer.java.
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

int beanIndexOf(xzjObject*);  // 0 if it has no bean object

}  // namespace qv::beans
