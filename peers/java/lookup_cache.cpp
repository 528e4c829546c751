/*
 * Resolves Java classes and their members by name through the bridge and keeps each answer in one
 * process-wide map of untyped pointers. A lookup joins its texts to a key, asks lookupJavaCache
 * and goes to the bridge only on a miss. A member first resolves its class through the same map,
 * so one class lookup also serves the members looked up later.
 */
#include "peers/java/lookup_cache.h"

#include <unordered_map>

namespace {

using JavaLookupCache = std::unordered_map<std::string, void*>;

JavaLookupCache& cache() {
    static auto& byKey = *new JavaLookupCache;  // peers are still taken down at exit
    return byKey;
}

template <class LookUp>
auto cached(std::initializer_list<std::string_view> parts, LookUp lookUp) {
    std::string key;
    key.reserve(160);
    for (const std::string_view part : parts) key += part;
    bool found = false;
    void* value = lookupJavaCache(key, &found);
    // Here found decides and not value, since a stored null is an answer as well.
    if (!found) cache()[key] = value = lookUp();
    return static_cast<decltype(lookUp())>(value);
}

// A null class is never handed to the bridge: the member is then stored as null under its own key.
template <class Member, class... Texts>
Member* cachedMember(Member* (*lookUp)(xzjClass*, Texts...), const char* className, Texts... texts) {
    return cached({className, texts...}, [&] {
        xzjClass* owner = findJavaClassCached(className);
        return owner ? lookUp(owner, texts...) : nullptr;
    });
}

}  // namespace

void* lookupJavaCache(const std::string& key, bool* found) {
    const auto entry = cache().find(key);
    *found = entry != cache().end();
    return *found ? entry->second : nullptr;
}

xzjClass* findJavaClassCached(const char* className) {
    return cached({className}, [&] { return xzjFindClass(className); });
}
xzjMethod* getJavaMethodCached(const char* className, const char* name, const char* signature) {
    return cachedMember(xzjGetMethod, className, name, signature);
}
xzjMethod* getJavaStaticMethodCached(const char* className, const char* name, const char* signature) {
    return cachedMember(xzjGetStaticMethod, className, name, signature);
}
xzjMethod* getJavaConstructorCached(const char* className, const char* signature) {
    return cachedMember(xzjGetConstructor, className, signature);
}
xzjField* getJavaStaticFieldCached(const char* className, const char* name, const char* type) {
    return cachedMember(xzjGetStaticField, className, name, type);
}
