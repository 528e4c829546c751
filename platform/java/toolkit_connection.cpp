// The connection of Java's toolkit to the display: how the process survives its loss, and how it ends while Java's
// threads still use it.
#include <unistd.h>

#include <atomic>

#include "platform/core/forked_child.h"
#include "platform/java/jni_access.h"
#include "platform/window/display_link.h"

#include <jvmti.h>

namespace java {
namespace {

enum class Connection { none, opens, open };
std::atomic<Connection> connection = Connection::none;
JavaVM* machine = nullptr;
pid_t interpreterThread = 0;

// ---- Loss ----

// Java cannot collect garbage while a thread is inside a critical section, as when it copies from the screen.
thread_local int criticalSections = 0;
thread_local bool noticedLoss = false;
jniNativeInterface* plainJni = nullptr;

// Without a display the toolkit crashes sooner or later, so its threads stop for good where they notice the loss.
// Others go on: one that reads a class from a jar holds locks that the interpreter needs.
void stopThread() {
    noticedLoss = gettid() != interpreterThread;
    while (noticedLoss && criticalSections == 0) pause();
}

void* JNICALL enterCriticalSection(JNIEnv* caller, jarray array, jboolean* isCopy) {
    void* elements = plainJni->GetPrimitiveArrayCritical(caller, array, isCopy);
    if (elements) ++criticalSections;
    return elements;
}

void JNICALL leaveCriticalSection(JNIEnv* caller, jarray array, void* elements, jint mode) {
    plainJni->ReleasePrimitiveArrayCritical(caller, array, elements, mode);
    if (--criticalSections == 0 && noticedLoss) stopThread();
}

// The toolkit has a handler of its own for the loss, which ends the process. It sets it as soon as the connection is
// open, goes on talking to the server for long, and looks up a class in between. So that is where ours comes back.
thread_local bool opensConnection = false;
jclass JNICALL findClass(JNIEnv* caller, const char* name) {
    if (opensConnection) expectJavaConnection(stopThread);
    return plainJni->FindClass(caller, name);
}

bool changeFunctions() {
    jvmtiEnv* tools = nullptr;
    jniNativeInterface* changed = nullptr;
    if (machine->GetEnv(reinterpret_cast<void**>(&tools), JVMTI_VERSION_1_2) != JNI_OK ||
        tools->GetJNIFunctionTable(&plainJni) != JVMTI_ERROR_NONE ||
        tools->GetJNIFunctionTable(&changed) != JVMTI_ERROR_NONE)
        return false;
    changed->GetPrimitiveArrayCritical = enterCriticalSection;
    changed->ReleasePrimitiveArrayCritical = leaveCriticalSection;
    changed->FindClass = findClass;
    const jvmtiError failure = tools->SetJNIFunctionTable(changed);
    tools->Deallocate(reinterpret_cast<unsigned char*>(changed));
    return failure == JVMTI_ERROR_NONE;
}

// ---- Start and end ----

// A static method. Native code may also call those of classes that are not exported.
class PlainMethod {
public:
    PlainMethod(JNIEnv* caller, const char* className, const char* name, const char* signature)
        : caller_(caller),
          owner_(caller->FindClass(className)),
          method_(owner_ ? caller->GetStaticMethodID(owner_, name, signature) : nullptr) {}
    template <class Result, class... Arguments>
    Result operator()(Result (JNIEnv::*call)(jclass, jmethodID, ...), Arguments... arguments) const {
        return method_ ? (caller_->*call)(owner_, method_, arguments...) : Result();
    }

private:
    JNIEnv* caller_;
    jclass owner_;
    jmethodID method_;
};

void connectionOpens(JNIEnv*, jclass) {
    connection = Connection::opens;
    opensConnection = true;
    expectJavaConnection(stopThread);
}

// Also after a failure, and where the toolkit needs no display
void connectionOpened(JNIEnv* caller, jclass) {
    opensConnection = false;
    const PlainMethod getDisplay(caller, "sun/awt/X11/XToolkit", "getDisplay", "()J");
    const jlong display = getDisplay(&JNIEnv::CallStaticLongMethod);
    caller->ExceptionClear();
    if (display) adoptJavaConnection(reinterpret_cast<_XDisplay*>(display));
    connection = display ? Connection::open : Connection::none;
}

// Without this method of the toolkit's, the focus moves later.
void moveFocusAtOnce(JNIEnv* caller, jclass, jobject window, jboolean on) {
    const PlainMethod setAtOnce(caller, "sun/awt/SunToolkit", "setLWRequestStatus", "(Ljava/awt/Window;Z)V");
    setAtOnce(&JNIEnv::CallStaticVoidMethod, window, on);
    caller->ExceptionClear();
}

// The destructor of the X library frees its locks, but Java's threads go on. This one runs earlier, because we depend
// on that library, and after all that the program does at its end. It keeps the threads from X by taking the toolkit's
// lock for good. A thread that waits for a server without an answer never returns it, so the patience has an end.
__attribute__((destructor)) void keepJavaFromDisplay() {
    int patience = 1000;  // milliseconds
    const auto waits = [&] { return !displayLost() && patience-- > 0 && usleep(1000) == 0; };
    while (connection == Connection::opens && waits()) {
    }
    JNIEnv* caller = nullptr;
    if (connection != Connection::open ||
        machine->AttachCurrentThread(reinterpret_cast<void**>(&caller), nullptr) != JNI_OK)
        return;
    caller->ExceptionClear();
    const PlainMethod tryLock(caller, "sun/awt/SunToolkit", "awtTryLock", "()Z");
    while (!tryLock(&JNIEnv::CallStaticBooleanMethod) && waits()) {
    }
}

}  // namespace

bool startToolkitConnection() {
    environment()->GetJavaVM(&machine);
    interpreterThread = gettid();
    qv::inForkedChild([] { connection = Connection::none; });  // it does not have the toolkit's threads
    return changeFunctions() &&
           registerNatives(hostClassName,
                           {{"connectionOpens", "()V", reinterpret_cast<void*>(connectionOpens)},
                            {"connectionOpened", "()V", reinterpret_cast<void*>(connectionOpened)},
                            {"moveFocusAtOnce", "(Ljava/awt/Window;Z)V", reinterpret_cast<void*>(moveFocusAtOnce)}});
}

}  // namespace java
