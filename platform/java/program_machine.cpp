#include "platform/java/program_machine.h"

#include <dlfcn.h>

#include <jvmti.h>

namespace java {

JavaVM* machineOfProgram() {
    void* library = dlopen("libjvm.so", RTLD_LAZY | RTLD_NOLOAD);
    void* function = library ? dlsym(library, "JNI_GetCreatedJavaVMs") : nullptr;
    JavaVM* found = nullptr;
    jsize count = 0;
    if (function) reinterpret_cast<decltype(&JNI_GetCreatedJavaVMs)>(function)(&found, 1, &count);
    return count > 0 ? found : nullptr;
}

std::string joinProgram(JavaVM* machine, JNIEnv* caller, const std::string& jar) {
    // Swing's own thread must never wait for the interpreter, and here it would be the interpreter.
    const jclass threads = caller->FindClass("java/lang/Thread"),
                 swings = caller->FindClass("java/awt/EventDispatchThread");
    if (!swings) {
        caller->ExceptionClear();
        return "this Java program has no Swing";
    }
    const jmethodID current = caller->GetStaticMethodID(threads, "currentThread", "()Ljava/lang/Thread;");
    if (caller->IsInstanceOf(caller->CallStaticObjectMethod(threads, current), swings))
        return "the library was started on Swing's own thread";
    jvmtiEnv* tools = nullptr;
    if (machine->GetEnv(reinterpret_cast<void**>(&tools), JVMTI_VERSION_1_2) != JNI_OK ||
        tools->AddToSystemClassLoaderSearch(jar.c_str()) != JVMTI_ERROR_NONE)
        return "zevra.jar cannot be added to this Java program";
    return "";
}

bool isHeadless(JNIEnv* caller) {
    const jclass screens = caller->FindClass("java/awt/GraphicsEnvironment");
    return caller->CallStaticBooleanMethod(screens, caller->GetStaticMethodID(screens, "isHeadless", "()Z"));
}

}  // namespace java
