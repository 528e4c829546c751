/*
 * Keeps a list with one window proxy for each object class and finds proxies by that class. The
 * list only borrows its pointers, so a proxy has to be unregistered before it is deleted.
 * confirmTyping uses the same lookup to reach the figure proxy and ends its active edit inside a
 * handler.
 */
#include "platform/window/window_proxies.h"

#include <algorithm>

#include "platform/window/events/events.h"

namespace gui_objects {

FontProxy::~FontProxy() = default;
WindowProxy::~WindowProxy() = default;

namespace {

// Made on first use and never destroyed: proxies are registered and unregistered while libraries are loaded and
// unloaded.
std::vector<WindowProxy*>& proxies() {
    static auto& registered = *new std::vector<WindowProxy*>;
    return registered;
}

}  // namespace

void WindowProxyRegistry::RegisterProxy(WindowProxy* proxy) {
    if (!proxy) return;
    // The class is read here, so it must be set before registration.
    std::erase_if(proxies(), [&](const WindowProxy* known) { return known->objectClass == proxy->objectClass; });
    proxies().push_back(proxy);
}

void WindowProxyRegistry::UnregisterProxy(WindowProxy* proxy) { std::erase(proxies(), proxy); }

WindowProxy* WindowProxyRegistry::Find(int objectClass) {
    for (WindowProxy* proxy : proxies())
        if (proxy->objectClass == objectClass) return proxy;
    return nullptr;
}

}  // namespace gui_objects

zjr::ZJR_WindowProxy::~ZJR_WindowProxy() = default;

void confirmTyping() {
    // The cast gives null both without a proxy and for one that lacks the toolkit interface;
    // nothing happens then.
    auto* proxy = dynamic_cast<zjr::ZJR_WindowProxy*>(gui_objects::WindowProxyRegistry::Find(WINOBJ_FIGURE));
    if (proxy) ws_RunHandler([proxy] { proxy->terminateActiveEdit(); });
}
