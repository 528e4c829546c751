// Counted records around global references, and the host objects that are kept alive for Java.
#include <unordered_map>

#include "platform/java/jni_access.h"

namespace java {
namespace {

std::unordered_map<int64_t, std::shared_ptr<void>>& keptThings() {
    static auto& all = *new std::unordered_map<int64_t, std::shared_ptr<void>>;
    return all;
}

}  // namespace

Ref borrow(jobject object) {
    const jobject global = object ? environment()->NewGlobalRef(object) : nullptr;
    return Ref(global ? new xzjObject{global} : nullptr);
}

xzjObject* adopt(jobject local) { return borrow(Local(local)).release(); }

jclass systemClass(const char* name) {
    const Local<jclass> found(environment()->FindClass(name));
    return static_cast<jclass>(environment()->NewGlobalRef(found));
}

jclass asClass(xzjClass* object) {
    if (!object) return nullptr;
    static const jclass classes = systemClass("java/lang/Class");
    return environment()->IsInstanceOf(object->global, classes) ? static_cast<jclass>(object->global) : nullptr;
}

bool isInstance(xzjObject* object, xzjClass* wanted) {
    const jclass type = object ? asClass(wanted) : nullptr;
    return type && environment()->IsInstanceOf(object->global, type);
}

std::string getJavaObjectClassName(xzjObject* object) {
    if (!object) return "";
    static const jmethodID getName =
        environment()->GetMethodID(systemClass("java/lang/Class"), "getName", "()Ljava/lang/String;");
    const Local<jclass> type(environment()->GetObjectClass(object->global));
    const Local<jstring> name(environment()->CallObjectMethod(type, getName));
    return dropException() ? "" : utf8Of(name);
}

int64_t keepForJava(std::shared_ptr<void> thing) {
    static int64_t lastNumber = 0;
    keptThings().emplace(++lastNumber, std::move(thing));
    return lastNumber;
}

std::shared_ptr<void> keptForJava(int64_t number) {
    const auto found = keptThings().find(number);
    return found == keptThings().end() ? nullptr : found->second;
}

void releaseKept(int64_t number) {
    const std::shared_ptr<void> last = keptForJava(number);  // ends after the table is in order
    keptThings().erase(number);
}

}  // namespace java

xzjObject* xzjNewGlobalRef(xzjObject* object) {
    if (object) ++object->count;
    return object;
}

void xzjReleaseObject(xzjObject* object) {
    if (!object || --object->count > 0) return;
    if (java::isRunning()) java::environment()->DeleteGlobalRef(object->global);
    delete object;
}

void xzjDeleteGlobalRef(xzjObject* object) { xzjReleaseObject(object); }
void xzjReleaseClass(xzjClass* object) { xzjReleaseObject(object); }
