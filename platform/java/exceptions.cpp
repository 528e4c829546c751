// Java's exceptions as host errors and warnings, and ours as Java's.
#include "platform/core/errors.h"
#include "platform/java/jni_access.h"

namespace {

constexpr char exceptionIdentifier[] = "ZEVRA:Java:Exception";

struct State {
    // Unset means that nothing was thrown, which differs from an exception with an empty text.
    std::optional<std::string> text;
    bool awaited = false;  // a call of xzjErrorIfException will follow
    bool keepsText = false, prints = false;
};
State& state() {
    static auto& only = *new State;
    return only;
}

// Needs a thread without a pending exception, because it calls into Java itself. If that call
// throws too, a fixed sentence takes its place.
std::string describe(jthrowable thrown) {
    JNIEnv* java = java::environment();
    static const jclass host = java::systemClass(java::hostClassName);
    static const jmethodID method =
        java->GetStaticMethodID(host, "describe", "(Ljava/lang/Throwable;)Ljava/lang/String;");
    const java::Local<jstring> text(java->CallStaticObjectMethod(host, method, thrown));
    return java::dropException() ? "A Java exception occurred." : java::utf8Of(text);
}

}  // namespace

namespace java {

bool dropException() {
    if (!environment()->ExceptionCheck()) return false;
    environment()->ExceptionClear();
    return true;
}

bool takeException() {
    if (!environment()->ExceptionCheck()) return false;
    const Local<jthrowable> thrown(environment()->ExceptionOccurred());
    // The exception is fetched first and cleared second, and only then can describe call Java.
    environment()->ExceptionClear();
    reportException(describe(thrown));
    return true;
}

void reportException(const std::string& text) {
    // While an error check is awaited, the text is stored for it. If "A" and then "B" are
    // reported, keepsText leaves "A"; without it "B" wins.
    if (state().awaited && !(state().keepsText && state().text)) state().text = text;
    // Outside such a span nobody would collect the text, so it becomes a warning at once. Within
    // one it is shown only if printing is on.
    if (!state().awaited || state().prints) dqWarningMsgIdAndTxt(exceptionIdentifier, "%s", text.c_str());
}

void throwIntoJava(JNIEnv* caller, const char* className, const std::string& text) {
    const Ref type(xzjFindClass(className));
    const Value made = call(xzjGetConstructor(type.get(), "(Ljava/lang/String;)V"), nullptr, {text});
    // If the exception object could not be made, nothing is thrown and the caller's Java code
    // simply goes on.
    if (made.object) caller->Throw(static_cast<jthrowable>(raw(made.object.get())));
}

void throwCaughtIntoJava(JNIEnv* caller) {
    std::string text = "An error occurred in the graphics library.";
    try {
        dqThrowHostError();
    } catch (const std::exception& error) {
        text = error.what();
    } catch (...) {  // nothing may pass through Java's frames
    }
    throwIntoJava(caller, "java/lang/IllegalStateException", text);
}

}  // namespace java

// Also resets keepsText, so xzjDoNotOverwriteExceptionMessage has to come after this call. The
// printing flag survives.
void xzjClearExceptionError() { state() = {.text = {}, .awaited = true, .prints = state().prints}; }
void xzjDoNotOverwriteExceptionMessage() { state().keepsText = true; }

void xzjErrorIfException() {
    // The state is reset before the error is raised, since raising it leaves this function.
    // Otherwise awaited would stay set, and later exceptions would be stored instead of shown.
    const State before = std::exchange(state(), {.text = {}, .prints = state().prints});
    if (before.text) dqErrorMsgIdAndTxt(exceptionIdentifier, "%s", before.text->c_str());
}

bool xzjGetPrintExceptionsFlag() { return state().prints; }
void xzjSetPrintExceptionsFlag(bool on) { state().prints = on; }
