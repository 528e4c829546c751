// The open windows, and what the event loop tells them. For the sources of this layer.
#pragma once

#include <memory>
#include <vector>

#include "platform/window/window_peer.h"
#include "platform/window/window_types.h"

const std::vector<WinRec*>& openWindows();           // the one raised last comes last

std::unique_ptr<WindowPeer> makeMemoryPeer(const zkrect&);
std::unique_ptr<WindowPeer> makeMotifPeer(WinRec*);  // null without a display

// The window system, or an injected event, gave the window this place. The hooks hear of it in reportGeometry.
void windowMoved(WinRec*, const zkrect& inner, const zkrect& outer);
bool reportGeometry();                               // true when a hook was called
bool requestClose(WinRec*);                          // runs the close hook, except while it runs already
