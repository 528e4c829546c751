// How the command post reaches Java peers. Objects whose display manager has one need no code of their own: the peer's
// class overrides `simulate` (see Peer.java and PostedInput.java).
#pragma once

#include "include/posted_input.h"

struct xzjObject;

namespace qv::javaPeers {
// Returns once the peer's events are queued. Raises an error for input that the peer never takes.
void postToPeer(xzjObject* peer, const PostedInput&);
}  // namespace qv::javaPeers
