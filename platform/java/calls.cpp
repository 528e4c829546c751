// Calls of Java methods. JNI checks no types and a wrong one corrupts memory, so receiver, arguments and result are
// checked here.
#include "platform/java/calls.h"

#include <atomic>
#include <cstdarg>

#include "platform/core/saturate.h"
#include "platform/java/jni_access.h"

namespace java {
namespace {

using Kind = xzjMethod::Kind;

void (*observer)(const char* method, const char* signature) = nullptr;

// Runs on either thread. An exception stays pending; an object is a local reference.
jvalue invoke(JNIEnv* java, const xzjMethod& method, jobject receiver, const jvalue* arguments) {
    const auto either = [&](auto onObject, auto onClass) {
        return method.kind == Kind::statical ? (java->*onClass)(method.owner, method.id, arguments)
                                             : (java->*onObject)(receiver, method.id, arguments);
    };
    if (method.kind == Kind::constructor) return {.l = java->NewObjectA(method.owner, method.id, arguments)};
    switch (method.result) {
        case 'L':
            return {.l = either(&JNIEnv::CallObjectMethodA, &JNIEnv::CallStaticObjectMethodA)};
        case 'Z':
            return {.j = either(&JNIEnv::CallBooleanMethodA, &JNIEnv::CallStaticBooleanMethodA)};
        case 'B':
            return {.j = either(&JNIEnv::CallByteMethodA, &JNIEnv::CallStaticByteMethodA)};
        case 'C':
            return {.j = either(&JNIEnv::CallCharMethodA, &JNIEnv::CallStaticCharMethodA)};
        case 'S':
            return {.j = either(&JNIEnv::CallShortMethodA, &JNIEnv::CallStaticShortMethodA)};
        case 'I':
            return {.j = either(&JNIEnv::CallIntMethodA, &JNIEnv::CallStaticIntMethodA)};
        case 'J':
            return {.j = either(&JNIEnv::CallLongMethodA, &JNIEnv::CallStaticLongMethodA)};
        case 'F':
            return {.d = either(&JNIEnv::CallFloatMethodA, &JNIEnv::CallStaticFloatMethodA)};
        case 'D':
            return {.d = either(&JNIEnv::CallDoubleMethodA, &JNIEnv::CallStaticDoubleMethodA)};
        default:
            either(&JNIEnv::CallVoidMethodA, &JNIEnv::CallStaticVoidMethodA);
            return {.j = 0};
    }
}

// A call that the event thread makes for the interpreter. An interrupt may end the wait before the call is made, so it
// has references of its own, and whichever thread lets go last deletes them.
struct ForwardedCall {
    const xzjMethod* method;
    jobject receiver;
    std::vector<jvalue> arguments;
    std::atomic<jlong> number = 0;  // the bits of a primitive result
    std::atomic<int> users = 2;

    void release(JNIEnv* java) {
        if (--users > 0) return;
        if (receiver) java->DeleteGlobalRef(receiver);
        for (size_t i = 0; i < arguments.size(); ++i)
            if (method->parameters[i].type == 'L' && arguments[i].l) java->DeleteGlobalRef(arguments[i].l);
        delete this;
    }
};

jobject runForwardedCall(JNIEnv* java, jclass, jlong address) {
    auto* call = reinterpret_cast<ForwardedCall*>(address);
    const jvalue result = invoke(java, *call->method, call->receiver, call->arguments.data());
    const bool isObject = call->method->result == 'L';
    if (!isObject) call->number = result.j;
    call->release(java);
    return isObject ? result.l : nullptr;
}

jvalue invokeOnEventThread(const xzjMethod& method, jobject receiver, std::vector<jvalue> arguments) {
    JNIEnv* java = environment();
    static const jclass host = systemClass(hostClassName);
    static const jmethodID forward = java->GetStaticMethodID(host, "forwardCall", "(J)Ljava/lang/Object;");
    for (size_t i = 0; i < arguments.size(); ++i)
        if (method.parameters[i].type == 'L') arguments[i].l = java->NewGlobalRef(arguments[i].l);
    auto* call = new ForwardedCall{&method, java->NewGlobalRef(receiver), std::move(arguments)};
    jvalue result = {.l = java->CallStaticObjectMethod(host, forward, reinterpret_cast<jlong>(call))};
    if (method.result != 'L') result.j = call->number;
    call->release(java);
    return result;
}

bool isReal(char type) { return type == 'F' || type == 'D'; }

jvalue toArgument(char type, const Value& value) {
    switch (type) {
        case 'Z':
            return {.z = value.toBool()};
        case 'B':
            return {.b = jbyte(value.integer)};
        case 'C':
            return {.c = jchar(value.integer)};
        case 'S':
            return {.s = jshort(value.integer)};
        case 'I':
            return {.i = jint(value.integer)};
        case 'J':
            return {.j = value.integer};
        case 'F':
            return {.f = jfloat(value.real)};
        case 'D':
            return {.d = value.real};
        default:
            return {.l = raw(value.object.get())};
    }
}

bool fits(const xzjMethod::Parameter& parameter, const Value& value) {
    if (parameter.type != 'L') return value.isNumber;
    return !value.isNumber && environment()->IsInstanceOf(raw(value.object.get()), parameter.objectClass);
}

Value refuse(const xzjMethod& method, const std::string& what) {
    reportException("java.lang.IllegalArgumentException: " + method.name + method.signature + " cannot " + what + ".");
    return {};
}

std::vector<Value> readArguments(const xzjMethod& method, va_list list) {
    std::vector<Value> values;
    values.reserve(method.parameters.size());
    for (const xzjMethod::Parameter& parameter : method.parameters) {
        if (parameter.type == 'L')
            values.emplace_back(va_arg(list, xzjObject*));
        else if (parameter.type == 'J')
            values.emplace_back(va_arg(list, int64_t));
        else if (isReal(parameter.type))
            values.emplace_back(va_arg(list, double));
        else
            values.emplace_back(va_arg(list, int));
    }
    return values;
}

Value callWithList(Kind kind, char result, xzjObject* receiver, xzjMethod* method, va_list list) {
    if (!receiver || !method) return {};
    if (method->kind != kind || (result != 'V' && result != method->result))
        return refuse(*method, "be called in this way");
    return call(method, receiver, readArguments(*method, list));
}

}  // namespace

Value::Value(double value) : integer(qv::saturate<int64_t>(value)), real(value), isNumber(true) {}

Value call(xzjMethod* method, xzjObject* receiver, std::span<const Value> values) {
    if (!method || (method->kind == Kind::instance && !receiver)) return {};
    if (method->kind != Kind::instance) receiver = nullptr;
    if (receiver && !environment()->IsInstanceOf(raw(receiver), method->owner))
        return refuse(*method, "be called on a " + getJavaObjectClassName(receiver));
    if (values.size() != method->parameters.size()) return refuse(*method, "take this number of arguments");
    std::vector<jvalue> arguments(values.size());
    for (size_t i = 0; i < values.size(); ++i) {
        const Value& value = values[i];
        if (!fits(method->parameters[i], value))
            return refuse(*method, "take a " + (value.object ? getJavaObjectClassName(value.object.get())
                                                             : "value of this type"));
        arguments[i] = toArgument(method->parameters[i].type, value);
    }

    if (observer) observer(method->name.c_str(), method->signature.c_str());
    const jvalue result = method->onEventThread ? invokeOnEventThread(*method, raw(receiver), std::move(arguments))
                                                : invoke(environment(), *method, raw(receiver), arguments.data());
    if (takeException()) return {};
    if (method->result == 'L') return Ref(adopt(result.l));
    return isReal(method->result) ? Value(result.d) : Value(int64_t(result.j));
}

bool startCalls() {
    return registerNatives(hostClassName,
                           {{"runForwardedCall", "(J)Ljava/lang/Object;", reinterpret_cast<void*>(runForwardedCall)}});
}

}  // namespace java

void xzjObserve(void (*observe)(const char*, const char*)) { java::observer = observe; }

// A macro, because only the variadic function itself can open its list.
#define DEFINE_CALL(Result, name, kind, letter, result)                                                \
    Result name(xzjObject* receiver, xzjMethod* method, ...) {                                         \
        va_list list;                                                                                  \
        va_start(list, method);                                                                        \
        java::Value value = java::callWithList(xzjMethod::Kind::kind, letter, receiver, method, list); \
        va_end(list);                                                                                  \
        return static_cast<Result>(value.result);                                                      \
    }

DEFINE_CALL(xzjObject*, xzjCreateObject, constructor, 'L', object.release())
DEFINE_CALL(void, xzjCallVoidMethod, instance, 'V', integer)
DEFINE_CALL(xzjObject*, xzjCallObjectMethod, instance, 'L', object.release())
DEFINE_CALL(int, xzjCallIntMethod, instance, 'I', integer)
DEFINE_CALL(bool, xzjCallBooleanMethod, instance, 'Z', integer)
DEFINE_CALL(double, xzjCallDoubleMethod, instance, 'D', real)
DEFINE_CALL(uint16_t, xzjCallCharMethod, instance, 'C', integer)
DEFINE_CALL(int8_t, xzjCallByteMethod, instance, 'B', integer)
DEFINE_CALL(int16_t, xzjCallShortMethod, instance, 'S', integer)
DEFINE_CALL(int64_t, xzjCallLongMethod, instance, 'J', integer)
DEFINE_CALL(float, xzjCallFloatMethod, instance, 'F', real)
DEFINE_CALL(void, xzjCallStaticVoidMethod, statical, 'V', integer)
DEFINE_CALL(xzjObject*, xzjCallStaticObjectMethod, statical, 'L', object.release())
DEFINE_CALL(int, xzjCallStaticIntMethod, statical, 'I', integer)
DEFINE_CALL(bool, xzjCallStaticBooleanMethod, statical, 'Z', integer)
DEFINE_CALL(double, xzjCallStaticDoubleMethod, statical, 'D', real)
DEFINE_CALL(uint16_t, xzjCallStaticCharMethod, statical, 'C', integer)
DEFINE_CALL(int8_t, xzjCallStaticByteMethod, statical, 'B', integer)
DEFINE_CALL(int16_t, xzjCallStaticShortMethod, statical, 'S', integer)
DEFINE_CALL(int64_t, xzjCallStaticLongMethod, statical, 'J', integer)
DEFINE_CALL(float, xzjCallStaticFloatMethod, statical, 'F', real)
