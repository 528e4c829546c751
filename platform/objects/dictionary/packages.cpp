#include <algorithm>
#include <cstring>

#include "platform/objects/dictionary/functions.h"

static std::vector<QBApplication*>& applications() {
    static auto* all = new std::vector<QBApplication*>;
    return *all;
}

template <class Named>
static Named* findNamed(const std::vector<Named*>& all, std::string_view name) {
    const auto at = std::ranges::find_if(all, [&](const Named* thing) { return thing->getName() == name; });
    return at == all.end() ? nullptr : *at;
}

static void mustBeFree(const void* taken, const char* name) {
    if (taken) throw new GenericException("'" + std::string(name) + "' is already defined.");
}

QBApplication::QBApplication(const char* name, bool) : name_(name) {}
void QBApplication::setJavaPackageName(const char* name) { javaPackageName_ = name; }

void QBApplication::addClass(QBClass* c) {
    mustBeFree(getClass(c->getName()), c->getName());
    classes_.push_back(c);
    c->package_ = this;
}

QBClass* QBApplication::getClass(const char* name) { return findNamed(classes_, name); }

QBClass* QBApplication::getClassFromFullName(const char* fullName) {
    const char* const dot = std::strrchr(fullName, '.');
    if (!dot) return nullptr;
    QBApplication* const package = findNamed(applications(), {fullName, size_t(dot - fullName)});
    return package ? package->getClass(dot + 1) : nullptr;
}

void QBApplicationManager::addApplication(QBApplication* a) {
    mustBeFree(getApplication(a->getName()), a->getName());
    applications().push_back(a);
}

QBApplication* QBApplicationManager::getApplication(const char* name) { return findNamed(applications(), name); }

QBApplication* qbFindPackageOnPath(const char* name) { return QBApplicationManager::getApplication(name); }

QBInterface* qbCallQConstructor(QBClass* c, int count, dqArray_tag** args) {
    return c->createObject(QBDatabaseClient::getExternalClient(), nullptr, args, count);
}
