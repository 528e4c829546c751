// Runs callbacks, and queues those of input that comes while a non-interruptible one is running.
#include "object_model/listeners/callbacks.h"

#include <cstring>
#include <deque>
#include <memory>

#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "object_model/object_ref.h"
#include "object_model/startup/library_startup.h"
#include "object_model/values/owned_values.h"
#include "platform/core/error_advice.h"
#include "platform/core/exceptions.h"
#include "platform/core/script/calls.h"

namespace {

constexpr unsigned callbackRunning = 16;  // of the host's graphics status

enum Status { ran = 0, failed = 2, debuggerQuit = 3, interrupted = 4 };

bool busy = false;  // a non-interruptible callback is running
int depth = 0;
uint64_t lastNumber = 0;

// One request to run something for an object, with all that it owns.
class Invocation {
public:
    Invocation(GObject_tag* object, QCallback* callback, const char* name, InternalFunction* function, void* argument,
               FreeArgument* freeArgument, dqArray_tag* eventData)
        : object(object),
          classId(object->classId),
          busyAction(object->busyAction),
          callback(GetQCallbackReference(callback)),
          name(name ? name : ""),
          function(function),
          argument(argument),
          eventData(eventData),
          number(++lastNumber),
          freeArgument_(freeArgument) {}
    ~Invocation() {
        if (freeArgument_)
            freeArgument_(object.record(), argument);
        else
            utFree(argument);
        dqReleaseArray(eventData);
    }
    Invocation(const Invocation&) = delete;

    bool isEmpty() const { return !callback && !function; }
    void keepForLater() {  // the property may get another value, and the current host call ends
        callback.reset(CopyQCallback(callback.get()));
        if (eventData) dqSetArrayScope(eventData, 0);
    }

    const qv::ObjectRef object;
    const int classId, busyAction;
    CallbackPtr callback;
    const char* const name;
    InternalFunction* const function;
    void* const argument;
    dqArray_tag* const eventData;
    const uint64_t number;  // in order of arrival
    bool isPress = false;

private:
    FreeArgument* const freeArgument_;
};

// The queue is never destroyed, so that no queued argument is released after the host has shut down.
std::deque<std::unique_ptr<Invocation>>& waiting() {
    static auto& queue = *new std::deque<std::unique_ptr<Invocation>>;
    return queue;
}
void dropWaiting() {
    while (!waiting().empty()) waiting().pop_front();  // one by one: releasing an argument may run code that queues
}

// Sets the busy flag, the depth and the host's graphics status while a callback value runs.
class RunningCallback {
public:
    RunningCallback(const Invocation& call, bool interruptible) : wasBusy_(busy) {
        if (!interruptible) busy = true;
        ++depth;
        const unsigned status = inGetGraphicsStatus();
        marked_ = !(status & callbackRunning) && std::strcmp(call.name, "WindowButtonMotionFcn") != 0;
        if (marked_) inSetGraphicsStatus(status | callbackRunning);
    }
    ~RunningCallback() {
        if (marked_) inSetGraphicsStatus(inGetGraphicsStatus() & ~callbackRunning);
        --depth;
        busy = wasBusy_;
    }
    RunningCallback(const RunningCallback&) = delete;

private:
    bool wasBusy_, marked_;
};

// Returns false if the user interrupted it; the callback value must not run then.
bool runInternalFunction(const Invocation& call) {
    if (!call.function) return true;
    utInterruptState::ThrowUserInterruptIfEnabled();
    GObject_tag* object = call.object.record();
    if (!object) return true;
    {
        utInterruptMode deferred(0);
        call.function(object, call.argument);
    }
    return !utHandlePendingInterrupt();
}

Status runValue(const Invocation& call) {
    GObject_tag* object = call.object.record();
    if (!object || !IsQCallbackExecutable(call.callback.get())) return ran;
    RunningCallback running(call, object->interruptible);
    dqArray_tag* handle = objectToHandleArray(object);
    const int result = ExecuteQCallback(call.callback.get(), handle, call.eventData);
    dqReleaseArray(handle);
    return result == 0 ? ran : failed;
}

void report(Status status, const Invocation& call) {
    if (status == failed && call.callback->wasExceptionCaughtAndSaved()) return;
    const std::string identifier = status == failed ? dqGetLastErrId() : "";
    std::string format = status == failed ? "Error while evaluating %s %s" : "Interrupt while evaluating %s %s";
    if (identifier.empty()) format += '.';
    constexpr int reportToConsole = 1;
    const int oldMode = dqSetErrorMode(reportToConsole);
    Tavrin::QException::PrintErrorMessage(identifier.c_str(), format.c_str(), utGetClassName(call.classId), call.name);
    // The host adds the reason only to an error with an identifier.
    if (status == failed && identifier.empty()) utPrintError("%s\n", dqReportOf(dqGetLastErrMsg()).c_str());
    if (status == failed && !call.callback->errorPlace().empty())
        utPrintError("  in %s\n", call.callback->errorPlace().c_str());
    dqSetErrorMode(oldMode);
}

Status goEvaluateCallback(const Invocation& call) {
    if (qvIsShuttingDown()) return ran;
    if (utIsInterruptPending()) {  // it stays pending, for the interrupted command to handle
        dropWaiting();
        return interrupted;
    }
    utClearInterruptHandled();
    Status status = runInternalFunction(call) ? runValue(call) : ran;
    if (qvIsShuttingDown()) return status;
    if (utIsInterruptHandled()) {
        dropWaiting();
        status = interrupted;
        // It ends the script or command that led here, too. An idle program that handles events goes on.
        utSetInterruptPending(script::isRunning() || !utIsInterruptEnabled());
    } else if (inIsDebuggerQuit()) {
        status = debuggerQuit;
    }
    if (status == failed || status == interrupted) report(status, call);
    return status;
}

struct Input {
    qv::ObjectRef object;
    std::string callback;
};
// The input whose callback is running, or has left a modal window in front of its figure.
Input& lastAnswered() {
    static auto& input = *new Input;
    return input;
}

bool isBehindModal(const qv::ObjectRef& object) {
    GObject_tag* figure = object ? get_parent_figure(object.get()) : nullptr;
    return figure && isBehindModalWindow(figure);
}

bool opensAgain(const Invocation& call) {
    return call.isPress && lastAnswered().callback == call.name && qv::hasOpenedModalWindow(call.object.record());
}

void answerInput(const Invocation& call) {
    if (opensAgain(call)) return;
    if (isBehindModal(call.object)) return void(goEvaluateCallback(call));
    struct Answer {
        const Invocation& call;
        const Input before = std::exchange(lastAnswered(), {call.object, call.name});
        ~Answer() {
            if (!isBehindModal(call.object)) lastAnswered() = before;
        }
    } const answer{call};
    goEvaluateCallback(call);
}

// A callback that handles events runs the queue inside itself, and the callbacks that this runs do the same. Beyond
// some depth the rest is left to the outer ones, so that a long queue cannot use up the stack.
constexpr int deepestRun = 7;
int nestedRuns = 0;

void remindEventLoop();

// What is queued meanwhile is left to the next events, so that steady input cannot hold up a program that only pauses.
void runWaiting() {
    if (busy || waiting().empty() || nestedRuns == deepestRun) return;
    struct Run {
        Run() { ++nestedRuns; }
        ~Run() {
            --nestedRuns;
            remindEventLoop();
        }
    } const run;
    const uint64_t last = waiting().back()->number;
    while (!waiting().empty() && waiting().front()->number <= last && !inIsDebuggerQuit()) {
        const std::unique_ptr<Invocation> next = std::move(waiting().front());
        waiting().pop_front();
        remindEventLoop();  // this one may wait for what a later one does
        if (next->object.record()) answerInput(*next);
    }
}

// An interrupt also ends the enclosing callback.
void endEnclosingCallback() {
    if (depth > 0 && utIsInterruptHandled()) throw Tavrin::System::InterruptException();
}

// Makes the event loop run the queue, also when no input comes.
void remindEventLoop() {
    static bool isReminded = false;
    if (busy || isReminded || waiting().empty()) return;
    static const int event = svWS_CreateUserEvent([](intptr_t) {
        isReminded = false;
        utClearInterruptHandled();
        runWaiting();
        endEnclosingCallback();
    });
    isReminded = true;
    svWS_PostUserEvent(event, 0);
}

}  // namespace

qv::CallbacksAllowed::CallbacksAllowed() : wasBusy_(std::exchange(busy, false)) { remindEventLoop(); }
qv::CallbacksAllowed::~CallbacksAllowed() { busy = wasBusy_; }

int goCallbackDepth() { return depth; }

bool qv::hasOpenedModalWindow(GObject_tag* object) {
    return object && lastAnswered().object.record() == object && isBehindModal(lastAnswered().object);
}

int goCallInternalCallback(GObject_tag* object, QCallback* callback, const char* name,
                           void (*function)(GObject_tag*, void*), void* argument,
                           void (*freeArgument)(GObject_tag*, void*), dqArray_tag* eventData) {
    const Invocation call(object, callback, name, function, argument, freeArgument, eventData);
    if (call.isEmpty()) return 1;
    const bool ok = goEvaluateCallback(call) == ran;
    remindEventLoop();
    return ok;
}

int goQueueCallback(GObject_tag* object, QCallback* callback, const char* name, InternalFunction* function,
                    void* argument, FreeArgument* freeArgument, dqArray_tag* eventData, qv::CausedBy cause) {
    auto call = std::make_unique<Invocation>(object, callback, name, function, argument, freeArgument, eventData);
    if (call->isEmpty()) return 0;
    call->isPress = cause == qv::CausedBy::press;
    if (opensAgain(*call)) return depth;
    utClearInterruptHandled();
    if (!busy && (waiting().empty() || nestedRuns == deepestRun)) {
        answerInput(*call);
    } else if (!busy || call->busyAction != BUSY_CANCEL) {
        call->keepForLater();
        waiting().push_back(std::move(call));
        runWaiting();
    }
    call.reset();
    runWaiting();  // what has come meanwhile
    endEnclosingCallback();
    return depth;
}

void goRunCreateFcn(GObject_tag* object) {
    if (!object->createFcn) return;
    goCallInternalCallback(object, object->createFcn, "CreateFcn", nullptr, nullptr, nullptr,
                           dqCreateDoubleMatrix(0, 0, 0));
}
