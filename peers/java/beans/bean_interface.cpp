/*
 * Finds the Java classes and methods through which beans are created, described and linked, and
 * keeps them for the life of the process. `initBeanInterfaceCache` is the way in: it starts Java
 * before the first lookup and hands out the shared ids, which `beanIndexOf` uses too.
 * `findBeanTypeClass` keeps a separate table, filled one type code at a time as codes are asked
 * for.
 */
#include "peers/java/beans/bean_interface.h"

#include <array>

const BeanInterfaceCache& initBeanInterfaceCache() {
    // Must precede the static below, whose first initialization already needs a running machine.
    xzjInit();
    static const BeanInterfaceCache cache = [] {
        xzjClass* type = xzjFindClass("com/tavrin/jqe/bean/ZevraBeanInterface");
        const auto method = [type](const char* name, const char* signature) {
            return xzjGetMethod(type, name, signature);
        };
        return BeanInterfaceCache{
            .javaClass = type,
            .constructor = xzjGetConstructor(type, "(Ljava/lang/String;Ljava/lang/String;)V"),
            .getBeanClass = method("getBeanClass", "()Ljava/lang/Class;"),
            .makeBeanInstance = method("makeBeanInstance", "(I)Ljava/lang/Object;"),
            .addBeanInstance = method("addBeanInstance", "(Ljava/lang/Object;I)V"),
            .removeBeanInstance = method("removeBeanInstance", "(IZZ)V"),
            .getBeanIndex = xzjGetStaticMethod(type, "getBeanIndex", "(Ljava/lang/Object;)I"),
            .getPropInfos = method("getPropInfos", "()[Lcom/tavrin/jqe/bean/PropInfo;"),
            .getEventInfos = method("getEventInfos", "()[Lcom/tavrin/jqe/bean/EventInfo;"),
            .getMethodInfos = method("getMethodInfos", "()[Lcom/tavrin/jqe/bean/MethodInfo;"),
            .canChildParentRelationshipExist =
                method("canChildParentRelationshipExist", "(Ljava/lang/Object;Ljava/lang/Object;)Z"),
            .setBeanParent = method("setBeanParent", "(Ljava/lang/Object;Ljava/lang/Object;)V"),
        };
    }();
    return cache;
}

// The range check protects the table, which has one place per code below `firstOtherClass`.
xzjClass* findBeanTypeClass(BeanTypeCode code) {
    static java::StaticMethod getClassName(qv::beans::classInfoServer, "getClassName", "(I)Ljava/lang/String;");
    static std::array<xzjClass*, size_t(BeanTypeCode::firstOtherClass)> classes{};
    if (code <= BeanTypeCode::none || code >= BeanTypeCode::firstOtherClass) return nullptr;
    xzjClass*& known = classes[size_t(code)];
    // Only a class that was found is remembered; after a null result the next call asks Java
    // again.
    if (!known) known = xzjFindClass(java::textOf(getClassName({int(code)}).object.get()).c_str());
    return known;
}

// `getBeanIndex` is static, hence the null in place of an object.
int qv::beans::beanIndexOf(xzjObject* object) {
    return java::call(initBeanInterfaceCache().getBeanIndex, nullptr, {object}).toInt();
}
