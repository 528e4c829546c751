// What the sources of this folder share below the bridge. No other folder includes jni.h.
#pragma once

#include <jni.h>

#include <memory>
#include <optional>
#include <vector>

#include "platform/java/calls.h"

struct xzjObject {
    jobject global;
    int count = 1;
    int arrays = 0;                     // host arrays that hold it; each has one count
    std::optional<double> handle = {};  // the graphics handle that it stands for
};

struct xzjMethod {
    enum class Kind { instance, statical, constructor };
    struct Parameter {
        char type;           // the letter of the signature; 'L' also for arrays
        jclass objectClass;  // null for a primitive
    };
    jmethodID id;
    Kind kind;
    jclass owner;
    std::string name, signature;
    std::vector<Parameter> parameters;
    char result;
    bool onEventThread;
};

namespace java {

inline constexpr char hostClassName[] = "com/tavrin/qv/util/Host";

JNIEnv* environment();  // of the interpreter thread; starts the machine, and is null if that fails
bool isInterpreterThread(JNIEnv*);

// No native frame ever returns on the interpreter thread, so a local reference lives until it is deleted.
template <class T = jobject>
class Local {
public:
    explicit Local(jobject local) : local_(static_cast<T>(local)) {}
    Local(const Local&) = delete;
    ~Local() {
        if (local_) environment()->DeleteLocalRef(local_);
    }
    operator T() const { return local_; }

private:
    T local_;
};

xzjObject* adopt(jobject local);  // deletes the local reference; null for null
Ref borrow(jobject);              // for the arguments of native methods
inline jobject raw(const xzjObject* object) { return object ? object->global : nullptr; }
jclass systemClass(const char* name);  // a global reference, for static variables
jclass asClass(xzjClass*);             // null for an object that is no class
std::string utf8Of(jstring);
char primitiveArrayType(xzjObject*);  // the element's letter; 0 for other objects
bool isObjectArray(xzjObject*);

// Clears a pending exception and reports it. Returns true if there was one.
bool takeException();
bool dropException();  // the same without a report
void reportException(const std::string& text);

// Native methods
struct Native {
    const char *name, *signature;
    void* function;
};
bool registerNatives(const char* className, std::initializer_list<Native>);
void throwIntoJava(JNIEnv*, const char* className, const std::string& text);
void throwCaughtIntoJava(JNIEnv*);  // inside catch (...)

// Runs the body of a native method that reaches the library, and returns its object as a local reference.
template <class Body>
jobject runNative(JNIEnv* caller, Body body) {
    if (!isInterpreterThread(caller)) {
        caller->ThrowNew(caller->FindClass("java/lang/IllegalStateException"), "Not on the interpreter thread");
        return nullptr;
    }
    try {
        const Ref result = body();
        return result ? caller->NewLocalRef(raw(result.get())) : nullptr;
    } catch (...) {
        throwCaughtIntoJava(caller);
        return nullptr;
    }
}

// What a HostReference stands for is kept under its number until Java releases or collects it.
int64_t keepForJava(std::shared_ptr<void>);
std::shared_ptr<void> keptForJava(int64_t number);  // null once it is released
void releaseKept(int64_t number);

// Steps of the start, each in the source of its subject. They return false if the jar does not fit.
bool startCalls();
bool startEventChannel();
bool startArrayReferences();
bool startInterfaceObjects();
bool startWindowManager();
bool startToolkitConnection();

}  // namespace java
