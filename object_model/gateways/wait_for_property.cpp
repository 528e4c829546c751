// The command waitfor: handles events until an object is deleted, or until one of its properties changes or takes a
// given value.
#include <memory>

#include "bridges/dictionary_bridge.h"
#include "include/root.h"
#include "object_model/gateways/gateways.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/startup/library_startup.h"
#include "object_model/values/conversion.h"
#include "platform/core/exceptions.h"
#include "platform/java/frames.h"
#include "platform/window/display_link.h"
#include "platform/window/events/events.h"

namespace {

QBInterface* objectToWaitFor(dqArray_tag* value) {
    if (qv::isHandleObject(value))
        return dqCount(value) == 1 ? static_cast<QBInterface*>(dqObjectAt(value, 0)) : nullptr;
    GObject_tag* object = nullptr;
    return HObject_check(value, &object) || !object ? nullptr : object->qbi;
}

QBPropInfo* findProperty(QBInterface* object, const char* name) {
    try {
        return object->getProperty(name);
    } catch (AmbiguousPropertyException* ambiguous) {
        delete ambiguous;
    }
    propFindFailedError("Ambiguous", object->getDatabaseClass()->getName(), name);
    return nullptr;
}

// The condition on a property that ends the wait.
class WaitCondition {
public:
    WaitCondition(QBInterface* object, const char* name, const dqArray_tag* target)
        : object_(object), property_(findProperty(object, name)), untilEqual_(target != nullptr) {
        if (!property_) dqErrorMsgIdAndTxt("ZEVRA:waitfor:BadProperty1", "Invalid property");
        type_ = property_->getDataType(object);
        if (!type_) dqErrorMsgIdAndTxt("ZEVRA:waitfor:BadProperty2", "Invalid property");
        if (!type_->getZevraConversion()) dqErrorMsgIdAndTxt("ZEVRA:waitfor:BadProperty3", "Invalid property");
        target_ = target ? convert(target) : copyOfValue();
    }
    ~WaitCondition() { qbdtDestroy(type_, target_); }
    WaitCondition(const WaitCondition&) = delete;

    bool isMet() const {
        QBErrorStatus errors;
        void* value = object_->get(client(), property_, &errors);
        if (errors.hasError()) return !untilEqual_;  // an unreadable value counts as different
        const bool equal = type_->isEqual(value, target_);
        property_->releaseValue(client(), object_, value);
        return equal == untilEqual_;
    }

private:
    static QBDatabaseClient* client() { return QBDatabaseClient::getInternalClient(); }

    void* convert(const dqArray_tag* target) const {
        try {
            return qbdtConvertFromZevra(type_, target);
        } catch (Exception* e) {
            qv::raiseAsHostError(e, "ZEVRA:waitfor:ArrayConversionFailed");
        }
    }
    void* copyOfValue() const {
        QBErrorStatus errors;
        void* value = object_->get(client(), property_, &errors);
        if (errors.hasError())
            dqErrorMsgIdAndTxt("ZEVRA:waitfor:GetInternalClientFailed", "%s", errors.getLastMessage());
        void* copy = type_->copyValue(value);
        property_->releaseValue(client(), object_, value);
        return copy;
    }

    QBInterface* object_;
    QBPropInfo* property_;
    QBDataType* type_ = nullptr;
    void* target_ = nullptr;
    bool untilEqual_;
};

// Unlike other commands, this one does not defer interrupts: the user must be able to end the wait.
void waitforBuiltin(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    qv::checkArgumentCounts({.maxOutputs = 0, .minInputs = 1, .maxInputs = 3}, nlhs, nrhs);
    const QBInterfaceRef object(objectToWaitFor(prhs[0]));
    if (!object.get()) return;
    const qv::CallbacksAllowed callbacksRun;
    std::unique_ptr<WaitCondition> condition;
    if (nrhs > 1)
        condition =
            std::make_unique<WaitCondition>(object.get(), qv::textOf(prhs[1]).c_str(), nrhs > 2 ? prhs[2] : nullptr);
    ZJR_reset_double_click_timer();
    commitAllDatabaseUpdates();
    QKV_ReleaseKeys();
    Tavrin::System::MacroCleanup cleanup;
    bool isIdle = false;
    while (!qbiIsDestroyed(object.get()) && !(condition && condition->isMet())) {
        if (isIdle) refuseLostDisplay();
        isIdle = !ws_ProcessOneEventBlocking();
        utLongjmpIfInterruptPending();
    }
}
const qv::GatewaySlot slot("waitfor", waitforBuiltin);

}  // namespace
