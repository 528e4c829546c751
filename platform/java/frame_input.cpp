// Input in a frame, and input that the library makes up, as the window layer's events.
#include <memory>

#include "platform/java/calls.h"
#include "platform/java/frame_peer.h"
#include "platform/java/frames.h"
#include "platform/java/peer_wrappers.h"
#include "platform/window/events/queue.h"
#include "platform/window/window_proxies.h"

using namespace java;

namespace {

// As FigureInput.java sends it. The type is a UIEV_ number, and the modifiers are the host's.
struct Input {
    int type, x, y, modifiers;
    int what;   // the button, the Java key code, or the wheel's count
    int count;  // of clicks, or the wheel's amount
};

void queueKey(WinRec* window, const Input& input, const std::string& character) {
    const int key = jkey_to_ukey(input.what);
    // One key can give several bytes. Each becomes an event of its own with the same key and
    // modifiers, and all of them carry the whole character as typed text.
    for (const int byte : bytesOfKey(key, character)) {
        UI_EventRecord event(window);
        (event.*(input.type == UIEV_KEY_DOWN ? &UI_EventRecord::initializeKeyDown : &UI_EventRecord::initializeKeyUp))(
            key, byte, input.modifiers);
        event.setTypedText(character);
        queueDeviceEvent(event);
    }
}

// Until the menu's callback has run, keys wait for what it may open. A pump within it must not end that.
void queueAccelerator(const Message& message) {
    static Method take("com/tavrin/qv/peer/PeerEvent", "take", "()Ljava/lang/String;");
    // Everything is captured by value, because the message does not outlive the receiver. The
    // copied reference keeps the Java event alive until the call has run.
    const auto deliver = [frame = message.target, character = message.numbers.at(4), key = message.data] {
        // Marks the event as finished on every way out: after the callback, when the frame is
        // gone, and when something throws.
        const std::unique_ptr<xzjObject, void (*)(xzjObject*)> finish(key.get(), QKV_MarkEventFinished);
        take(key.get());
        confirmTyping();
        // Looked up at delivery, not when the call is queued, because earlier entries in the queue
        // may have closed the frame.
        const FramePeer* peer = FramePeer::withNumber(frame);
        if (!peer) return;
        UI_EventRecord event(peer->window());
        event.initializeAccelerator(character);
        // Dispatched directly instead of queued: the event would otherwise be marked finished
        // before the menu's callback had run.
        dispatchEvent(event);
    };
    queueCall(deliver, nullptr);
}

void receiveInput(Message& message) {
    // Comes before the search for the frame, since an accelerator must be marked finished even if
    // its frame no longer exists. Its fifth number is the character, not a button or key.
    if (message.numbers.at(0) == UIEV_ACCELERATOR) return queueAccelerator(message);
    const FramePeer* peer = FramePeer::withNumber(message.target);
    if (!peer) return;
    const std::vector<int>& numbers = message.numbers;
    // The order is that of the members of Input. A message with fewer than six numbers throws at
    // at().
    const Input input = {numbers.at(0), numbers.at(1), numbers.at(2), numbers.at(3), numbers.at(4), numbers.at(5)};
    UI_EventRecord event(peer->window());
    switch (input.type) {
        case UIEV_KEY_DOWN:
        case UIEV_KEY_UP:
            return queueKey(peer->window(), input, textOf(message.data.get()));
        case UIEV_BUTTON_DOWN:  // a third click starts anew
            // An even count makes a double click, so the clicks 1, 2, 3, 4 arrive as single,
            // double, single, double.
            event.initializeButtonDown(input.what, input.x, input.y, input.modifiers, input.count % 2 == 0);
            break;
        case UIEV_BUTTON_UP:
            event.initializeButtonUp(input.what, input.x, input.y, input.modifiers);
            break;
        case UIEV_MOTION:
            event.initializeButtonMotion(input.what, input.x, input.y, input.modifiers);
            break;
        case UIEV_SCROLL:
            // For the wheel, what holds the count and count holds the amount.
            event.initializeScrollWheel(input.x, input.y, input.modifiers, input.what, input.count);
            break;
        case UIEV_ACTIVATE:
            // A frame that is held off does not become active; the modal window is raised in its
            // place, and no event is queued.
            if (peer->isHeldOff()) return raiseModalWindow();
            [[fallthrough]];
        default:
            event.initializeWindowEvent(input.type);
    }
    // Queued ahead of the event, so that a callback of the event already finds the typed text
    // confirmed.
    if (comesAfterTyping(event)) queueCall(confirmTyping, nullptr);  // into texts; the frame has fired the rest
    queueDeviceEvent(event);
}

void fireTyping() {
    static StaticMethod fire("com/tavrin/qv/peer/InputPeer", "fireTyping", "()V");
    // The call below is static and so has no receiver whose absence would stop it. Without this
    // test it could start the machine although no frame exists.
    if (!FramePeer::exists()) return;
    fire();
    // Takes what Java has just sent at once, without waiting for the event loop to notice the
    // descriptor.
    receiveMessages();
}

// The comma expression sets the hook and the receiver while static variables are initialized, so
// no start function has to be called for them.
[[maybe_unused]] const bool installed =
    (fireTypingInFrames = fireTyping, setReceiver(MessageKind::frameInput, receiveInput));

// Takes a copy, because get_event_select_type wants a pointer that is not const. Only presses of a
// button get a selection type and only keys get key data; other events stay bare.
Ref describeForPeer(UI_EventRecord event) {
    constexpr int keyPressed = 401, keyReleased = 402;
    static Constructor create("com/tavrin/qv/peer/PeerEvent", "(Ljava/lang/String;)V");
    static Method withKey("com/tavrin/qv/peer/PeerEvent", "withKey", "(IIIC)Lcom/tavrin/qv/peer/PeerEvent;");
    static Method withSelectionType("com/tavrin/qv/peer/PeerEvent", "withSelectionType",
                                    "(I)Lcom/tavrin/qv/peer/PeerEvent;");
    const Ref made = create({"Simulated"});
    const UI_EventRecord::Details& details = event.details();
    if (event.getType() == UIEV_BUTTON_DOWN) withSelectionType(made.get(), {get_event_select_type(nullptr, &event)});
    if (event.getType() == UIEV_KEY_DOWN || event.getType() == UIEV_KEY_UP)
        withKey(made.get(), {event.getType() == UIEV_KEY_DOWN ? keyPressed : keyReleased, ukey_to_jkey(details.keyCode),
                             umodifiers_to_jmodifiers(details.modifiers), details.keyChar});
    return made;
}

}  // namespace

bool QKV_is_popup_trigger(WinRec*, UI_EventRecord* event) {
    if (!event || event->getType() != UIEV_BUTTON_DOWN) return false;
    const UI_EventRecord::Details& details = event->details();
    // Button 3 counts with any modifiers, button 1 only together with Control. Releases never
    // count.
    return details.button == 3 || (details.button == 1 && (details.modifiers & MOD_CONTROL));
}

// The peer gets the first chance. If it declines, or if it is null and so cannot answer, the event
// takes the ordinary way through the window layer. Without an event the result is null.
xzjObject* QKV_SimulateWindowEvent(WinRec*, xzjObject* peer, const UI_EventRecord* event) {
    static Method offer("com/tavrin/qv/peer/Peer", "offerSimulatedInput", "(Lcom/tavrin/qv/peer/PeerEvent;)Z");
    if (!event) return nullptr;
    Ref simulated = describeForPeer(*event);
    if (!offer(peer, {simulated}).toBool()) {
        ws_InjectEvent(*event);
        // Queued after the injection, so the mark follows the event. The lambda holds a count of
        // its own, and the caller may release the result earlier.
        queueCall([simulated] { QKV_MarkEventFinished(simulated.get()); }, nullptr);
    }
    // The caller owns this reference.
    return simulated.release();
}
