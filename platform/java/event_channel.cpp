/*
 * Drains a queue that Java's threads fill and hands each message to the receiver for its kind.
 * Java calls the native wake, which raises an eventfd; the event loop then runs receiveMessages,
 * which takes messages until none is left or a limit is reached. The receivers defined here only
 * queue a call or post a user event. The channel must be started before Java can wake it, while
 * receivers may be set earlier, even during static initialization.
 */
#include "platform/java/event_channel.h"

#include <sys/eventfd.h>

#include <map>

#include "platform/core/errors.h"
#include "platform/java/jni_access.h"
#include "platform/window/display_link.h"
#include "platform/window/events/queue.h"

namespace java {
namespace {

constexpr char channelClass[] = "com/tavrin/qv/util/EventChannel";

int descriptor = -1;

std::map<int, int>& userEvents() {
    // Never destroyed, so it stays usable while the process exits.
    static auto& byType = *new std::map<int, int>;
    return byType;
}

void receiveWarning(Message& message) {
    // The text is taken out now, because the message is gone when the queued call runs.
    queueCall([text = textOf(message.data.get())] { dqWarningMsgIdAndTxt("ZEVRA:Java:Exception", "%s", text.c_str()); },
              nullptr);
}

void receiveRelease(Message& message) {
    queueCall([number = message.target] { releaseKept(number); }, nullptr);
}

void receiveUserEvent(Message& message) {
    const auto found = userEvents().find(int(message.target));
    // A type that was not mapped to a user event is dropped silently.
    if (found != userEvents().end()) ws_PostUserEvent(found->second, message.numbers.at(0));
}

// Kinds after the first three start without a receiver. constinit fills the table before any
// dynamic initializer runs; otherwise this could overwrite what an earlier setReceiver stored.
constinit Receiver receivers[size_t(MessageKind::count)] = {receiveWarning, receiveRelease, receiveUserEvent};

// Runs on the Java thread that sends, so it touches nothing but the descriptor. Several wakes
// before a read add up to one.
void wake(JNIEnv*, jclass) { eventfd_write(descriptor, 1); }

// Plain JNI, so that an observer of the bridge sees only the calls that the library makes.
bool receiveOne() {
    JNIEnv* java = environment();
    static const jclass channel = systemClass(channelClass);
    static const jclass messages = systemClass("com/tavrin/qv/util/EventChannel$Message");
    static const jmethodID take = java->GetStaticMethodID(channel, "take", "()Ljava/lang/Object;");
    static const jfieldID kind = java->GetFieldID(messages, "kind", "I");
    static const jfieldID target = java->GetFieldID(messages, "target", "J");
    static const jfieldID numbers = java->GetFieldID(messages, "numbers", "[I");
    static const jfieldID data = java->GetFieldID(messages, "data", "Ljava/lang/Object;");

    const Local taken(java->CallStaticObjectMethod(channel, take));
    // A failed take ends the round just as an empty queue does.
    if (takeException() || !taken) return false;
    const Local<jintArray> array(java->GetObjectField(taken, numbers));
    Message message = {java->GetLongField(taken, target), std::vector<int>(java->GetArrayLength(array)),
                       Ref(adopt(java->GetObjectField(taken, data)))};
    java->GetIntArrayRegion(array, 0, jsize(message.numbers.size()), message.numbers.data());
    // Must precede the receiver, since most JNI calls are forbidden while an exception is pending.
    dropException();
    // Without a receiver the message is discarded, but the result is still true, so the ones
    // behind it are taken.
    if (const Receiver receive = receivers[java->GetIntField(taken, kind)]) receive(message);
    return true;
}

}  // namespace

bool setReceiver(MessageKind kind, Receiver receiver) {
    receivers[size_t(kind)] = receiver;
    return true;
}

void receiveMessages() {
    constexpr int mostAtOnce = 10000;  // a thread that sends without a pause must not hold the interpreter here
    eventfd_t count;
    // Reading resets the count before the queue is emptied, so a message that arrives during the
    // loop raises the descriptor again. With nothing raised the read fails at once, as the
    // descriptor does not block.
    if (!isRunning() || eventfd_read(descriptor, &count) != 0) return;
    for (int i = 0; i < mostAtOnce; ++i)
        if (!receiveOne()) return;
    // The limit was reached and messages may be left, so the descriptor is raised again; they
    // would otherwise wait for the next wake.
    eventfd_write(descriptor, 1);
}

bool startEventChannel() {
    descriptor = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    if (descriptor < 0 || !registerNatives(channelClass, {{"wake", "()V", reinterpret_cast<void*>(wake)}}))
        return false;
    ws_WatchDescriptor(descriptor, receiveMessages);
    return true;
}

}  // namespace java

void jqeMapBeanEventTypeToHandle(int type, int userEvent) { java::userEvents()[type] = userEvent; }
