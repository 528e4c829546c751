// The way from Java's threads to the interpreter. Java puts a message into one queue and raises a descriptor that the
// event loop watches; the messages then join the loop's own queue, in order. The other end is EventChannel.java.
#pragma once

#include <vector>

#include "platform/java/calls.h"

// Names the user event (ws_CreateUserEvent) that EventChannel.sendUserEvent posts for this type.
void jqeMapBeanEventTypeToHandle(int type, int userEvent);

namespace java {

// In the order of EventChannel.Kind.
enum class MessageKind { warning, released, userEvent, peerEvent, frameInput, frameGeometry, echo, count };

struct Message {
    int64_t target;  // the number of the peer or of what else the message is about
    std::vector<int> numbers;
    Ref data;
};

// A receiver only queues: it may be called from inside the window toolkit and must not run user code.
using Receiver = void (*)(Message&);
bool setReceiver(MessageKind, Receiver);  // returns true, for static initializers

void receiveMessages();  // takes what has arrived; the event loop does this by itself

}  // namespace java
