#include "platform/java/peer_wrappers.h"

#include <map>
#include <unordered_map>

#include "platform/java/event_channel.h"
#include "platform/java/host_values.h"
#include "platform/objects/dictionary.h"
#include "platform/objects/dictionary/basic_types.h"
#include "platform/window/events/queue.h"
#include "platform/window/window_proxies.h"

using namespace java;

namespace {

constexpr char peerClassName[] = "com/tavrin/qv/peer/Peer", eventClassName[] = "com/tavrin/qv/peer/PeerEvent";

struct Wrapper {
    int64_t number;
    QBInterface* interface;  // holds no reference: the wrapper goes with the last one
};

std::unordered_map<int64_t, Wrapper>& wrappers() {
    static auto& byNumber = *new std::unordered_map<int64_t, Wrapper>;
    return byNumber;
}

class PeerClass : public QBClass {
public:
    PeerClass(const std::string& name, xzjObject* peer) : QBClass(name.c_str()) {
        static Method getEventNames(peerClassName, "getEventNames", "()[Ljava/lang/String;");
        const Ref names = getEventNames(peer).object;
        for (int i = 0; i < xzjGetArrayLength(names.get()); ++i)
            addEvent(new QBEventInfo(textOf(Ref(xzjGetObjectArrayElement(names.get(), i)).get()).c_str()));
    }
    void destroyInstance(QBInterface* interface) override {
        const int64_t number = static_cast<Wrapper*>(interface->getObject())->number;
        wrappers().erase(number);
    }
};

QBClass* classOf(xzjObject* peer) {
    static auto& classes = *new std::map<std::string, PeerClass>;
    const std::string name = getJavaObjectClassName(peer);
    return &classes.try_emplace(name, name, peer).first->second;
}

class JavaObjectType : public ConvertingType {
public:
    JavaObjectType() : ConvertingType("Java event") {}
    int getTypeCode() const override { return TypeCode::pointer; }
    int getStorageSize() const override { return sizeof(void*); }
    bool isEqual(const void* a, const void* b) override { return a == b; }
    void* copyValue(const void* value) override { return share(value); }
    void releaseValue(void* value) override { xzjReleaseObject(static_cast<xzjObject*>(value)); }
    void* arrayToValue(const dqArray_tag* array) override { return qJava2jObject(array); }
    dqArray_tag* valueToArray(const void* value) override { return jObject2qJava(share(value)); }

private:
    static xzjObject* share(const void* value) {
        return xzjNewGlobalRef(static_cast<xzjObject*>(const_cast<void*>(value)));
    }
};

struct PeerEvent : QBEvent {
    PeerEvent(QBInterface* source, QBEventInfo* info, xzjObject* event) : QBEvent(source, info, false), object(event) {}
    QBClass* getEventDataClass() override;
    xzjObject* object;
};

class JavaEventProperty : public QBPropInfoTemplate {
public:
    JavaEventProperty() : QBPropInfoTemplate("JavaEvent", new JavaObjectType) {
        setExternalSetAccess(false);
        setInternalSetAccess(false);
    }
    void* getValue(QBDatabaseClient*, QBInterface* data) override {
        auto* event = static_cast<PeerEvent*>(static_cast<QBEvent*>(data->getObject()));
        return event ? event->object : nullptr;
    }
};

QBClass* PeerEvent::getEventDataClass() {
    static QBClass* const dataClass = [] {
        auto* made = new QBClass("JavaEventData", HandleUtil::getClassOfEventData());
        made->addProperty(new JavaEventProperty);
        return made;
    }();
    return dataClass;
}

void deliver(int64_t number, xzjObject* javaEvent) {
    static Method take(eventClassName, "take", "()Ljava/lang/String;");
    const std::unique_ptr<xzjObject, void (*)(xzjObject*)> finish(javaEvent, QKV_MarkEventFinished);
    const std::string name = textOf(take(javaEvent).object.get());
    confirmTyping();
    const auto found = wrappers().find(number);
    if (found == wrappers().end()) return;
    const QBInterfaceRef source(found->second.interface);
    QBEventInfo* info = source.get()->getDatabaseClass()->getEvent(name.c_str());
    if (!info) return;
    PeerEvent event(source.get(), info, javaEvent);
    info->send(QBDatabaseClient::getInternalClient(), source.get(), event);
}

void receivePeerEvent(Message& message) {
    queueCall([number = message.target, event = message.data] { deliver(number, event.get()); }, nullptr);
}

[[maybe_unused]] const bool installed =
    (qbSetJavaWrapper(xzjWrapper), setReceiver(MessageKind::peerEvent, receivePeerEvent));

}  // namespace

QBInterface* xzjWrapper(xzjObject* peer) {
    static Class peers(peerClassName);
    static Method getNumber(peerClassName, "getNumber", "()J");
    if (!peers.has(peer)) return nullptr;
    const int64_t number = getNumber(peer).integer;
    const auto [place, isNew] = wrappers().try_emplace(number, Wrapper{number, nullptr});
    Wrapper& wrapper = place->second;
    if (!isNew) return wrapper.interface->getReference();
    wrapper.interface = new QBInterface(&wrapper, classOf(peer));
    wrapper.interface->setLifeState(QB_COMPLETE);
    return wrapper.interface;
}

void QKV_MarkEventFinished(xzjObject* event) {
    static Class events(eventClassName);
    static Method finish(eventClassName, "finish", "()V");
    if (events.has(event)) finish(event);
}
