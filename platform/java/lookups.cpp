// Classes, methods and fields by name. A method is described once, with the classes that its arguments must have.
#include <map>

#include "platform/java/jni_access.h"

using namespace java;

struct xzjField {
    jfieldID id;
    jclass owner;
    char type;
    bool isStatic;
};

namespace {

using Kind = xzjMethod::Kind;

char letterOf(char first) { return first == '[' ? 'L' : first; }

// Null for what is no class, and for a primitive type, which has no members and which JNI does not accept.
jclass classWithMembers(xzjClass* object) {
    const jclass type = asClass(object);
    if (!type) return nullptr;
    static const jclass objects = systemClass("java/lang/Object");
    return environment()->IsAssignableFrom(type, objects) ? type : nullptr;
}

// Calls a static method of Host that takes one object. The checked calls cannot be used: they need the lookups.
jobject askHost(const char* name, const char* signature, jobject argument) {
    static const jclass host = systemClass(hostClassName);
    const jmethodID method = environment()->GetStaticMethodID(host, name, signature);
    const jobject result = environment()->CallStaticObjectMethod(host, method, argument);
    return dropException() ? nullptr : result;
}

jclass keptClass(jobject local) { return static_cast<jclass>(environment()->NewGlobalRef(Local(local))); }

jclass declaringClass(jobject member) {
    return keptClass(askHost("declaringClass", "(Ljava/lang/reflect/Member;)Ljava/lang/Class;", member));
}

// A lookup initializes the class. For a component that is done on the event thread first, because two threads that
// initialize Swing's classes at once can deadlock.
bool prepareComponentClass(jclass type) {
    static const jclass host = systemClass(hostClassName);
    static const jmethodID method =
        environment()->GetStaticMethodID(host, "prepareComponentClass", "(Ljava/lang/Class;)Z");
    const bool isComponent = environment()->CallStaticBooleanMethod(host, method, type);
    return !dropException() && isComponent;
}

// The signature is well formed, since the machine found a method by it.
void readSignature(xzjMethod& method, jobjectArray types) {
    const std::string& signature = method.signature;
    size_t at = 1;
    while (signature[at] != ')') {
        const char letter = letterOf(signature[at]);
        const auto index = jsize(method.parameters.size());
        const jclass type = letter == 'L' ? keptClass(environment()->GetObjectArrayElement(types, index)) : nullptr;
        dropException();
        method.parameters.push_back({letter, type});
        at = signature.find_first_not_of('[', at);
        at = (signature[at] == 'L' ? signature.find(';', at) : at) + 1;
    }
    method.result = method.kind == Kind::constructor ? 'L' : letterOf(signature[at + 1]);
}

xzjMethod* findMethod(xzjClass* object, const char* name, const char* signature, Kind kind) {
    const jclass type = classWithMembers(object);
    if (!type || !name || !signature || (name[0] == '<' && kind != Kind::constructor)) return nullptr;
    JNIEnv* java = environment();
    const bool isStatic = kind == Kind::statical, ofComponent = prepareComponentClass(type) && !isStatic;
    const jmethodID id =
        isStatic ? java->GetStaticMethodID(type, name, signature) : java->GetMethodID(type, name, signature);
    if (dropException() || !id) return nullptr;

    static auto& known = *new std::map<std::pair<jmethodID, bool>, xzjMethod>;
    if (const auto found = known.find({id, ofComponent}); found != known.end()) return &found->second;
    const Local reflected(java->ToReflectedMethod(type, id, isStatic));
    if (dropException()) return nullptr;
    const Local<jobjectArray> types(
        askHost("parameterTypes", "(Ljava/lang/reflect/Executable;)[Ljava/lang/Class;", reflected));
    xzjMethod method = {id, kind, declaringClass(reflected), name, signature, {}, 'V', false};
    if (!types || !method.owner) return nullptr;
    static const jclass objects = systemClass("java/lang/Object");
    method.onEventThread = ofComponent && !java->IsSameObject(method.owner, objects);
    readSignature(method, types);
    return &known.emplace(std::pair(id, ofComponent), std::move(method)).first->second;
}

xzjField* findField(xzjClass* object, const char* name, const char* signature, bool isStatic) {
    const jclass type = classWithMembers(object);
    if (!type || !name || !signature) return nullptr;
    JNIEnv* java = environment();
    prepareComponentClass(type);
    const jfieldID id =
        isStatic ? java->GetStaticFieldID(type, name, signature) : java->GetFieldID(type, name, signature);
    if (dropException() || !id) return nullptr;

    // Instance fields of different classes may have the same id.
    static auto& known = *new std::multimap<jfieldID, xzjField>;
    for (auto [field, end] = known.equal_range(id); field != end; ++field)
        if (field->second.isStatic == isStatic && field->second.type == letterOf(signature[0]) &&
            java->IsAssignableFrom(type, field->second.owner))
            return &field->second;
    const Local reflected(java->ToReflectedField(type, id, isStatic));
    const jclass owner = dropException() ? nullptr : declaringClass(reflected);
    return owner ? &known.emplace(id, xzjField{id, owner, letterOf(signature[0]), isStatic})->second : nullptr;
}

bool canRead(xzjObject* object, const xzjField* field, char type, bool isStatic) {
    if (!object || !field) return false;
    if (field->type == type && field->isStatic == isStatic &&
        (isStatic || environment()->IsInstanceOf(raw(object), field->owner)))
        return true;
    reportException("java.lang.IllegalArgumentException: A " + getJavaObjectClassName(object) + " has no such field.");
    return false;
}

}  // namespace

xzjClass* xzjFindClass(const char* name) {
    const Ref text(xzjCreateString(name));
    return text ? adopt(askHost("findClass", "(Ljava/lang/String;)Ljava/lang/Class;", raw(text.get()))) : nullptr;
}

xzjClass* xzjGetObjectClass(xzjObject* object) {
    return object ? adopt(environment()->GetObjectClass(raw(object))) : nullptr;
}

bool xzjIsAssignableFrom(xzjClass* from, xzjClass* to) {
    return asClass(from) && asClass(to) && environment()->IsAssignableFrom(asClass(from), asClass(to));
}

xzjMethod* xzjGetMethod(xzjClass* type, const char* name, const char* signature) {
    return findMethod(type, name, signature, Kind::instance);
}
xzjMethod* xzjGetStaticMethod(xzjClass* type, const char* name, const char* signature) {
    return findMethod(type, name, signature, Kind::statical);
}
xzjMethod* xzjGetConstructor(xzjClass* type, const char* signature) {
    xzjMethod* found = findMethod(type, "<init>", signature, Kind::constructor);
    return found && environment()->IsSameObject(found->owner, raw(type)) ? found : nullptr;
}

xzjField* xzjGetField(xzjClass* type, const char* name, const char* signature) {
    return findField(type, name, signature, false);
}
xzjField* xzjGetStaticField(xzjClass* type, const char* name, const char* signature) {
    return findField(type, name, signature, true);
}

int xzjGetIntField(xzjObject* object, xzjField* field) {
    return canRead(object, field, 'I', false) ? environment()->GetIntField(raw(object), field->id) : 0;
}
bool xzjGetBooleanField(xzjObject* object, xzjField* field) {
    return canRead(object, field, 'Z', false) && environment()->GetBooleanField(raw(object), field->id);
}
xzjObject* xzjGetObjectField(xzjObject* object, xzjField* field) {
    return canRead(object, field, 'L', false) ? adopt(environment()->GetObjectField(raw(object), field->id)) : nullptr;
}
int xzjGetStaticIntField(xzjClass* type, xzjField* field) {
    return canRead(type, field, 'I', true) ? environment()->GetStaticIntField(field->owner, field->id) : 0;
}
