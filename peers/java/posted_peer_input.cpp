/*
 * Carries posted input from an object to its Java peer. The slot is given workPeerOf, which finds
 * the peer and leaves the rest to postToPeer. There the input is packed into one Java object and
 * offered, and a text that comes back is raised as an error.
 */
#include "peers/java/posted_peer_input.h"

#include "figure/input/posted_input.h"
#include "include/internal/ui_containers.h"
#include "platform/core/errors.h"
#include "platform/java/calls.h"
#include "platform/java/frames.h"
#include "platform/java/host_values.h"

namespace qv::javaPeers {
namespace {

java::Ref describe(const PostedInput& input) {
    static java::Constructor create("com/tavrin/qv/peer/PostedInput", "(Ljava/lang/String;ZLjava/lang/Object;[[DIIC)V");
    // Input without a key gets a default record, so the last three arguments always have a source.
    // The record is a named local because details refers into it.
    UI_EventRecord key = input.key ? *input.key : UI_EventRecord();
    const UI_EventRecord::Details& details = key.details();
    return create({input.kind, input.value != nullptr,
                   java::Ref(input.value ? javaConvertZevraToClosestJavaObject(input.value) : nullptr),
                   java::Ref(input.cells ? qNumericArray2jDouble_ND(input.cells, "[[D") : nullptr),
                   ukey_to_jkey(details.keyCode), umodifiers_to_jmodifiers(details.modifiers), details.keyChar});
}

// False tells the caller that the object has no peer. Input that the peer refuses raises an error
// instead.
bool workPeerOf(GObject_tag* object, const PostedInput& input) {
    xzjObject* peer = javaPeerOf(object);
    if (peer) postToPeer(peer, input);
    return peer;
}
const PostedInputSlot slot(workPeerOf);

}  // namespace

void postToPeer(xzjObject* peer, const PostedInput& input) {
    static java::Method offer("com/tavrin/qv/peer/Peer", "offerPostedInput",
                              "(Lcom/tavrin/qv/peer/PostedInput;)Ljava/lang/String;");
    // Null means accepted. The "%s" keeps percent signs in the refusal from being read as a
    // format.
    if (const java::Ref refusal = offer(peer, {describe(input)}).object)
        dqErrorMsgIdAndTxt("ZEVRA:post:BadArgument", "%s", java::textOf(refusal.get()).c_str());
}

}  // namespace qv::javaPeers
