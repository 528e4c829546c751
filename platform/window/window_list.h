// Peer creation, and the notifications that the event loop sends to open windows. Private to this layer.
#pragma once

#include <memory>

#include "platform/window/window_peer.h"
#include "platform/window/window_types.h"
#include "platform/window/windows.h"

std::unique_ptr<WindowPeer> makeMemoryPeer(const zkrect&);
std::unique_ptr<WindowPeer> makeMotifPeer(WinRec*);  // null without a display

// The window system, or an injected event, moved or resized the window. The hooks are notified of it in reportGeometry.
void windowMoved(WinRec*, const zkrect& inner, const zkrect& outer);
bool reportGeometry();       // true when a hook was called
bool requestClose(WinRec*);  // runs the close hook, unless it is already running
