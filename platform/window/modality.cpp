#include "platform/window/modality.h"

#include <algorithm>

#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

// In the order in which they were shown
std::vector<const WinRec*> modalWindows;
std::vector<const ModalDialogScope*> dialogs;

ScreenPeer* screenPeerOf(const WinRec* window) {
    return isLiveWindow(window) && window->system ? dynamic_cast<ScreenPeer*>(window->system->peer.get()) : nullptr;
}

bool isModal(const WinRec* window) {
    return isLiveWindow(window) && window->appearance.style == modalWindowStyle && window->appearance.shown;
}

}  // namespace

void updateModality() {
    const std::vector<WinRec*> windows = openWindows();  // restoring one window may delete others
    std::erase_if(modalWindows, [](const WinRec* window) { return !isModal(window); });
    for (const WinRec* window : windows)
        if (isModal(window) && std::ranges::find(modalWindows, window) == modalWindows.end())
            modalWindows.push_back(window);
    const WinRec* front = modalWindows.empty() ? nullptr : modalWindows.back();
    for (const WinRec* window : windows)
        if (ScreenPeer* peer = screenPeerOf(window)) peer->setHeldOff(front && window != front);
}

void raiseModalWindow() {
    if (!dialogs.empty()) return dialogs.back()->takeKeyboard_();
    if (ScreenPeer* peer = modalWindows.empty() ? nullptr : screenPeerOf(modalWindows.back())) peer->takeKeyboard();
}

ModalDialogScope::ModalDialogScope(std::function<void()> takeKeyboard) : takeKeyboard_(std::move(takeKeyboard)) {
    dialogs.push_back(this);
    updateModality();
}

ModalDialogScope::~ModalDialogScope() {
    std::erase(dialogs, this);
    updateModality();
}

bool ModalDialogScope::isOpen() { return !dialogs.empty(); }
bool ModalDialogScope::isInFront() const { return !dialogs.empty() && dialogs.back() == this; }
