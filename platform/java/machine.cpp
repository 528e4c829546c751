#include "platform/java/machine.h"

#include <unistd.h>

#include <clocale>
#include <condition_variable>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <thread>

#include "platform/core/errors.h"
#include "platform/core/forked_child.h"
#include "platform/core/messages.h"
#include "platform/core/services.h"
#include "platform/core/stack_guard.h"
#include "platform/core/utilities.h"
#include "platform/java/installation.h"
#include "platform/java/jni_access.h"
#include "platform/java/program_machine.h"
#include "platform/window/display_link.h"
#include "platform/window/events/queue.h"

namespace java {
namespace {

struct Machine {
    std::string jar, failure;
    bool tried = false, showsWindows = false;
    bool startedByParent = false;  // and this process was forked from it
};
Machine& machine() {
    static auto& only = *new Machine;
    return only;
}
JNIEnv* interpreterEnvironment = nullptr;

// A machine that fails to start ends the process. So a thread of its own creates it, and the hooks that the machine
// calls on its way out hold that thread for ever.
struct Creation {
    std::mutex lock;
    std::condition_variable changed;
    bool ended = false;
    JavaVM* made = nullptr;
    std::string output;  // what the machine printed meanwhile
};
Creation& creation() {
    static auto& only = *new Creation;
    return only;
}

// Returns true if the machine runs.
bool endCreation(JavaVM* made) {
    const std::lock_guard lock(creation().lock);
    if (!std::exchange(creation().ended, true)) creation().made = made;
    creation().changed.notify_all();
    return creation().made;
}

void onAbort() {
    if (endCreation(nullptr)) return;
    for (;;) pause();
}

// System.exit arrives on a thread of Java's, where our destructors must not run.
void onExit(jint status) {
    onAbort();
    std::fflush(nullptr);
    _exit(status);
}

jint onPrint(FILE* stream, const char* format, va_list arguments) {
    std::unique_lock lock(creation().lock);
    if (creation().made) {
        lock.unlock();
        const int length = std::vfprintf(stream, format, arguments);
        std::fflush(stream);
        return length;
    }
    char text[1024];
    const int length = std::vsnprintf(text, sizeof text, format, arguments);
    creation().output += text;
    return length;
}

using CreateFunction = decltype(&JNI_CreateJavaVM);

void createOnThisThread(CreateFunction create, std::vector<std::string> texts) {
    std::vector<JavaVMOption> options = {{const_cast<char*>("vfprintf"), reinterpret_cast<void*>(onPrint)},
                                         {const_cast<char*>("abort"), reinterpret_cast<void*>(onAbort)},
                                         {const_cast<char*>("exit"), reinterpret_cast<void*>(onExit)}};
    for (std::string& text : texts) options.push_back({text.data(), nullptr});
    JavaVMInitArgs arguments = {JNI_VERSION_10, jint(options.size()), options.data(), JNI_FALSE};
    JavaVM* made = nullptr;
    void* unused = nullptr;
    if (create(&made, &unused, &arguments) != JNI_OK) made = nullptr;
    if (made) made->DetachCurrentThread();
    endCreation(made);
}

JavaVM* createMachine(CreateFunction create, bool headless) {
    const std::string locale = std::setlocale(LC_ALL, nullptr);
    utCatchClosedPipes(nullptr);
    // The machine would call a handler that it finds, also at the program's very end, when it no longer can.
    struct sigaction onClosedPipe;
    sigaction(SIGPIPE, nullptr, &onClosedPipe);
    signal(SIGPIPE, SIG_IGN);
    std::thread(createOnThisThread, create, machineOptions(machine().jar, headless)).detach();
    std::unique_lock lock(creation().lock);
    creation().changed.wait(lock, [] { return creation().ended; });
    sigaction(SIGPIPE, &onClosedPipe, nullptr);
    std::setlocale(LC_ALL, locale.c_str());  // the machine took the user's, which may write 1.5 as "1,5"
    return creation().made;
}

std::string outputInBrackets() {
    const std::lock_guard lock(creation().lock);
    std::string line = creation().output;
    while (!line.empty() && (line.back() == '\n' || line.back() == '.')) line.pop_back();
    for (size_t end; (end = line.find('\n')) != std::string::npos;) line.replace(end, 1, "; ");
    return line.empty() ? "" : " (" + line + ")";
}

bool startHostClass() {
    jboolean (*isInterruptPending)(JNIEnv*, jclass) = [](JNIEnv* caller, jclass) -> jboolean {
        return isInterpreterThread(caller) && utIsInterruptPending();
    };
    jboolean (*isDisplayLost)(JNIEnv*, jclass) = [](JNIEnv*, jclass) -> jboolean {
        return machine().showsWindows && displayLost();
    };
    jboolean (*isAwaited)(JNIEnv*, jclass) = [](JNIEnv*, jclass) -> jboolean { return isPressAwaited(); };
    return registerNatives(hostClassName, {{"isInterruptPending", "()Z", reinterpret_cast<void*>(isInterruptPending)},
                                           {"isDisplayLost", "()Z", reinterpret_cast<void*>(isDisplayLost)},
                                           {"isPressAwaited", "()Z", reinterpret_cast<void*>(isAwaited)}});
}

// A forked child has none of the machine's threads, and would sooner or later wait for one.
void leaveToParent() {
    interpreterEnvironment = nullptr;
    machine().showsWindows = false;
    machine().startedByParent = true;
}

const std::string neededJava = ". Java 17 or later is needed (package default-jre)";

// These return the reason of a failure, or an empty text.
std::string make(JavaVM*& made) {
    const Installation found = findInstallation();
    if (found.library.empty()) return "no Java machine was found under JAVA_HOME or PATH";
    if (access(machine().jar.c_str(), R_OK) != 0) return "zevra.jar is missing from the data folder";
    const auto create = reinterpret_cast<CreateFunction>(
        utFindSymbolInLibrary(utLoadLibrary(found.library.c_str(), nullptr), "JNI_CreateJavaVM"));
    if (!create) return utGetLibraryError();
    machine().showsWindows = found.hasWindows && displayConnected();
    made = createMachine(create, !machine().showsWindows);
    return made ? "" : "the Java machine did not start" + outputInBrackets();
}

std::string enter(JavaVM* found, bool isPrograms) {
    JNIEnv* caller = nullptr;
    JavaVMAttachArgs thread = {JNI_VERSION_10, const_cast<char*>("interpreter"), nullptr};
    if (found->AttachCurrentThread(reinterpret_cast<void**>(&caller), &thread) != JNI_OK)
        return "the Java machine takes no more threads";
    if (isPrograms) {
        if (std::string problem = joinProgram(found, caller, machine().jar); !problem.empty()) return problem;
        machine().showsWindows = displayConnected() && !isHeadless(caller);
    }
    // Java does not notice that the server knows another program's memory by the number of ours, and would show that.
    if (machine().showsWindows && !displaySharesMemory()) setenv("NO_AWT_MITSHM", "1", 0);
    interpreterEnvironment = caller;
    measureStackAgain();
    if (startHostClass() && startCalls() && startEventChannel() && startArrayReferences() && startInterfaceObjects() &&
        startWindowManager() && startToolkitConnection()) {
        qv::inForkedChild(leaveToParent);
        return "";
    }
    interpreterEnvironment = nullptr;
    return "zevra.jar cannot be read by this Java machine" + neededJava;
}

std::string load() {
    JavaVM* found = machineOfProgram();
    const bool isPrograms = found;
    const std::string problem = isPrograms ? "" : make(found);
    return found ? enter(found, isPrograms) : problem + neededJava;
}

}  // namespace

void setJar(const std::string& path) { machine().jar = path; }
bool isRunning() { return interpreterEnvironment; }
bool canShowWindows() { return isRunning() && machine().showsWindows; }

void refuseForkedChild() {
    if (machine().startedByParent)
        dqErrorMsgIdAndTxt("ZEVRA:Java:ForkedChild", "Java runs in the process from which this one was forked.");
}

bool start() {
    refuseForkedChild();
    if (!isRunning() && svJavaUseJVM() && !std::exchange(machine().tried, true)) machine().failure = load();
    return isRunning();
}

std::string whyNotAvailable() {
    if (!svJavaUseJVM()) return "Java is not available: the program was started with -nojvm.";
    return "Java is not available: " + machine().failure + ".";
}

JNIEnv* environment() { return interpreterEnvironment || start() ? interpreterEnvironment : nullptr; }
bool isInterpreterThread(JNIEnv* caller) { return caller == interpreterEnvironment; }

void flushEventThread() {
    static StaticMethod flush("com/tavrin/qv/util/QVUtils", "flushQVPeerQueue", "()V");
    if (isRunning()) flush();
}

bool registerNatives(const char* className, std::initializer_list<Native> natives) {
    std::vector<JNINativeMethod> methods;
    for (const Native& native : natives)
        methods.push_back({const_cast<char*>(native.name), const_cast<char*>(native.signature), native.function});
    const Local<jclass> owner(environment()->FindClass(className));
    if (dropException()) return false;
    environment()->RegisterNatives(owner, methods.data(), jint(methods.size()));
    return !dropException();
}

}  // namespace java

void xzjInit() {
    if (!java::start()) dqErrorMsgIdAndTxt("ZEVRA:Java:NotAvailable", "%s", java::whyNotAvailable().c_str());
}
