// Callback values: keeping, comparing and running them.
#include "platform/core/callbacks.h"

#include <utility>

#include "platform/core/arrays/arrays.h"
#include "platform/core/exceptions.h"
#include "platform/core/script/error_place.h"
#include "platform/core/script/interpreter.h"
#include "platform/core/utilities.h"

namespace {

dqArray_tag* (*getCallbackObject)() = nullptr;
void (*setCallbackObject)(dqArray_tag*) = nullptr;

// Makes an object the root's callback object and restores the previous one at the end.
class CallbackObject {
public:
    explicit CallbackObject(dqArray_tag* handle)
        : old_(getCallbackObject ? dqCreateSharedCopyNotOnArrayList(getCallbackObject()) : nullptr) {
        if (setCallbackObject) setCallbackObject(handle);
    }
    ~CallbackObject() {
        if (setCallbackObject) setCallbackObject(old_);
        dqReleaseArray(old_);
    }
    CallbackObject(const CallbackObject&) = delete;
    CallbackObject& operator=(const CallbackObject&) = delete;

private:
    dqArray_tag* old_;
};

void consumeInterrupt() {
    utSetInterruptPending(1);  // an InterruptException can be thrown without a pending interrupt
    utHandlePendingInterrupt();
}

}  // namespace

QCallback::QCallback(const dqArray_tag* value) : value_(dqCreateSharedCopyNotOnArrayList(value)) {}
QCallback::~QCallback() { dqReleaseArray(value_); }

bool QCallback::wasExceptionCaughtAndSaved() const { return saved_ != nullptr; }

void QCallback::setSaveException(bool on) {
    saveException_ = on;
    if (!on) saved_ = nullptr;
}

std::exception_ptr QCallback::takeSavedException() { return std::exchange(saved_, nullptr); }

QCallback* MatrixToQCallback(const dqArray_tag* value) {
    const bool runs = dqIs(value, dqCHAR) || dqIs(value, dqFUNCTION) || dqIs(value, dqCELL);
    return value && (runs || dqHoldsNothing(value)) ? new QCallback(value) : nullptr;
}

dqArray_tag* QCallbackToMatrix(const QCallback* callback) {
    return callback ? dqCreateSharedCopy(callback->value_) : dqMakeText("");
}

QCallback* CopyQCallback(const QCallback* callback) { return callback ? new QCallback(callback->value_) : nullptr; }

QCallback* GetQCallbackReference(QCallback* callback) {
    if (callback) ++callback->references_;
    return callback;
}

void DestroyQCallback(QCallback* callback) {
    if (callback && --callback->references_ == 0) delete callback;
}

bool CompareQCallback(const QCallback* a, const QCallback* b) {
    if (!a || !b) return a == b;
    return dqAreMatricesEqualNanOptional(a->value_, b->value_, 1);
}

bool IsQCallbackExecutable(const QCallback* callback) { return callback && !dqHoldsNothing(callback->value_); }

int ExecuteQCallback(QCallback* callback, dqArray_tag* handle, dqArray_tag* eventData) {
    if (!IsQCallbackExecutable(callback)) return 0;
    GetQCallbackReference(callback);  // the code that runs may replace the property that holds it
    callback->saved_ = nullptr;
    int result = 1;
    try {
        dqCallFrame frame;
        CallbackObject object(handle);
        utInterruptMode allowed(1);  // the library often defers interrupts here, but user code must stay interruptible
        inRunCallbackValue(callback->value_, handle, eventData);
        result = 0;
    } catch (...) {
        try {
            dqThrowHostError();
        } catch (const Tavrin::System::InterruptException&) {
            consumeInterrupt();
        } catch (const Tavrin::System::IException& e) {
            const auto* error = dynamic_cast<const Tavrin::QException*>(&e);
            dqSetLastErrIdAndMsg(error ? error->identifier() : "", e.what());
            callback->errorPlace_ = script::errorPlace();
            if (callback->saveException_) callback->saved_ = std::current_exception();
        }
    }
    DestroyQCallback(callback);
    return result;
}

void QCallbackRegisterGetCallbackObjectFcn(dqArray_tag* (*get)()) { getCallbackObject = get; }
void QCallbackRegisterSetCallbackObjectFcn(void (*set)(dqArray_tag*)) { setCallbackObject = set; }
