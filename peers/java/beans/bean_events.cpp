// The events of beans. Java sends an event only while its callback property has something to run
// (ZevraCallbackInterface.java); a user event then brings it here.
#include "object_model/listeners/callbacks.h"
#include "peers/java/beans/bean_interface.h"
#include "peers/java/beans/bean_object.h"
#include "peers/java/beans/bean_rows.h"
#include "platform/java/event_channel.h"
#include "platform/java/host_values.h"
#include "platform/window/events/events.h"

namespace qv::beans {
namespace {

// The same number goes to `addCallback` for each listening bean and to the mapping in
// `startBeanEvents`; the two must agree for events to reach `handleBeanEvent`.
constexpr int beanEventType = 2;

// The methods are static ones, so calls through them pass null for the object. The fields belong
// to the CallbackData object that `getCallbackData` returns.
struct CallbackInterface {
    xzjMethod *getCallbackData, *addCallback, *removeCallback;
    xzjField *beanIndex, *callbackIndex, *eventData;
};

// Passes a found id or class through, so that a lookup can be checked where it is made. With null
// it raises the error and doesn't return.
template <class T>
T* required(T* found, const char* id, const char* text) {
    if (!found) dqErrorMsgIdAndTxt(id, "%s", text);
    return found;
}

CallbackInterface lookUpCallbackInterface() {
    const java::Ref callbacks(required(xzjFindClass("com/tavrin/jqe/bean/ZevraCallbackInterface"),
                                       "ZEVRA:qv:bean:SendEventToZevraNativeMethodNotRegistered",
                                       "native SendEventToZevraNativeMethod not registered. Class not found"));
    const auto method = [&](const char* name, const char* signature) {
        return xzjGetStaticMethod(callbacks.get(), name, signature);
    };
    CallbackInterface found;
    found.getCallbackData =
        required(method("getCallbackData", "(I)Lcom/tavrin/jqe/bean/CallbackData;"),
                 "ZEVRA:qv:bean:CannotFindGetCallbackDataMethod", "Cannot find getCallbackData method");
    found.addCallback = required(method("addCallback", "(Lcom/tavrin/jqe/bean/ZevraBeanInterface;III)V"),
                                 "ZEVRA:qv:bean:CannotFindAddCallbackMethod", "Cannot find addCallback method");
    found.removeCallback =
        required(method("removeCallback", "(Lcom/tavrin/jqe/bean/ZevraBeanInterface;II)V"),
                 "ZEVRA:qv:bean:CannotFindRemoveCallbackMethod", "Cannot find removeCallback method");
    const java::Ref data(required(xzjFindClass("com/tavrin/jqe/bean/CallbackData"),
                                  "ZEVRA:qv:bean:CannotFindCallbackDataClass", "Class CallbackData not found"));
    found.beanIndex = required(xzjGetField(data.get(), "beanIndex", "I"), "ZEVRA:qv:bean:CannotFindBeanIndexField",
                               "Cannot find beanIndex field");
    found.callbackIndex = required(xzjGetField(data.get(), "callbackIndex", "I"),
                                   "ZEVRA:qv:bean:CannotFindCallbackIndexField", "Cannot find callbackIndex field");
    found.eventData = required(xzjGetField(data.get(), "eventData", "Ljava/lang/Object;"),
                               "ZEVRA:qv:bean:CannotFindEventDataField", "Cannot find eventData field");
    return found;
}

// The first call does all the lookups and later ones share the result.
const CallbackInterface& callbackInterface() {
    static const CallbackInterface found = lookUpCallbackInterface();
    return found;
}

// One event on its way through the callback queue. While its callback runs, `data` and the object's slot are exchanged,
// so a callback that lets the same event in again finds its own data afterwards.
struct EventRecord {
    size_t event;
    JavaValue data;
    // Tells which side holds this event's data. Suppose B arrives while A's callback runs: the
    // slot goes from empty to A, then to B while B's record keeps A. The end of B puts A back, and
    // the end of A leaves the slot empty again.
    bool isInSlot = false;

    void exchangeWithSlot(GObject_tag* object) {
        std::swap(data, beanOf(object).eventData[event]);
        isInSlot = !isInSlot;
    }
};

void beforeCallback(GObject_tag* object, void* record) { static_cast<EventRecord*>(record)->exchangeWithSlot(object); }

// Takes ownership of the record and deletes it on every path. The object may be gone by now, and
// if `beforeCallback` did not run there is nothing to take back out of the slot.
void afterCallback(GObject_tag* object, void* argument) {
    const std::unique_ptr<EventRecord> record(static_cast<EventRecord*>(argument));
    if (object && record->isInSlot) record->exchangeWithSlot(object);
}

// `number` identifies the data that waits on the Java side. Between the sending and this call the
// bean may have been deleted or its callback changed, so each step is checked again and a stale
// event is dropped silently.
void handleBeanEvent(intptr_t number) {
    const CallbackInterface& calls = callbackInterface();
    const java::Ref waiting = java::call(calls.getCallbackData, nullptr, {int(number)}).object;
    if (!waiting) return;
    BeanObject* bean = beanAt(xzjGetIntField(waiting.get(), calls.beanIndex));
    const int event = xzjGetIntField(waiting.get(), calls.callbackIndex);
    // The cast also rejects negative numbers: -1 becomes the largest `size_t`, which is never
    // below the count of callbacks.
    if (!bean || size_t(event) >= bean->callbacks.size()) return;
    QCallback* callback = bean->callbacks[size_t(event)].get();
    if (!IsQCallbackExecutable(callback)) return;

    const java::Ref data(xzjGetObjectField(waiting.get(), calls.eventData));
    const BeanTypeCode code = beanPartOf(&bean->beanClass->eventDataRecord(event)).code;
    // The callback runs from the queue, after `data` has given up its reference here, so the array
    // gets a global reference of its own.
    dqArray_tag* value = jObject2qJava(xzjNewGlobalRef(data.get()));
    // The new EventRecord belongs to the queued callback from here on; `afterCallback` deletes it.
    goQueueCallback(bean, callback, bean->beanClass->callbackRecord(event).name, beforeCallback,
                    new EventRecord{size_t(event), {data, code}}, afterCallback, value);
}

// Serves the callback record and the data record alike, since both hold the event's position.
size_t eventOf(const PropertyRecord* record) { return size_t(beanPartOf(record).position); }

PropertyValue getCallback(GObject_tag* object, const PropertyRecord* record) {
    return beanOf(object).callbacks[eventOf(record)].get();
}

void setCallback(GObject_tag* object, PropertyValue value, PropertyRecord* record) {
    BeanObject& bean = beanOf(object);
    if (!bean.instance) return;  // the empty factory value of a new record
    CallbackPtr& stored = bean.callbacks[eventOf(record)];
    const bool listens = IsQCallbackExecutable(value.as<QCallback>());
    // Java hears only of a change between having something to run and having nothing. Replacing
    // one executable callback with another makes no call, so the bean isn't added twice.
    if (listens != IsQCallbackExecutable(stored.get())) {
        const java::Ref& beans = bean.beanClass->beanInterface;
        const int event = beanPartOf(record).position;
        java::checked([&] {
            return listens
                       ? java::call(callbackInterface().addCallback, nullptr, {beans, bean.index, event, beanEventType})
                       : java::call(callbackInterface().removeCallback, nullptr, {beans, bean.index, event});
        });
    }
    // Comes last because the comparison above needs the old callback. The object keeps a copy of
    // its own, and the caller's value stays the caller's.
    stored.reset(CopyQCallback(value.as<QCallback>()));
}

PropertyValue getEventData(GObject_tag* object, const PropertyRecord* record) {
    return &beanOf(object).eventData[eventOf(record)];
}

// A null pointer empties the slot.
void setEventData(GObject_tag* object, PropertyValue value, PropertyRecord* record) {
    beanOf(object).eventData[eventOf(record)] = value.p ? *value.as<JavaValue>() : JavaValue();
}

// No data gives an empty 0-by-0 matrix. Depth 0 means that objects in the fields of the event are
// not taken apart further.
dqArray_tag* eventDataToArray(const JavaValue* data) {
    return data ? javaObjectToStruct(data->value.object.get(), data->code, 0) : dqCreateDoubleMatrix(0, 0, 0);
}

}  // namespace

void startBeanEvents() {
    static bool isStarted = false;
    // Stands before the flag is set, so if a lookup raises an error the start isn't recorded as
    // done and no event is created.
    callbackInterface();
    if (!std::exchange(isStarted, true))
        jqeMapBeanEventTypeToHandle(beanEventType, ws_CreateUserEvent(handleBeanEvent));
}

// The empty name is replaced in `addRow`. One template does for all events, because the accessors
// find their event through the record they are given.
PropertyRow callbackTemplate() { return row<DataType::callback>("").get(getCallback).set(setCallback); }

PropertyRow eventDataTemplate() {
    return row<DataType::javaValue>("")
        .get(getEventData)
        .set(setEventData)
        .convert(fetchAndConvert<eventDataToArray>)
        .access(readOnlyAccess);
}

}  // namespace qv::beans
