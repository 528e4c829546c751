#include "platform/window/modality.h"

#include <algorithm>

#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

int openDialogs = 0;

ScreenPeer* screenPeerOf(const WinRec* window) {
    return isLiveWindow(window) && window->system ? dynamic_cast<ScreenPeer*>(window->system->peer.get()) : nullptr;
}

bool holdsOthersOff(const WinRec* window) {
    return window->appearance.style == modalWindowStyle && window->appearance.shown;
}

}  // namespace

void updateModality() {
    const std::vector<WinRec*> windows = openWindows();  // restoring one window may delete others
    const bool anyIsModal = std::ranges::any_of(windows, holdsOthersOff);
    for (const WinRec* window : windows)
        if (ScreenPeer* peer = screenPeerOf(window)) peer->setHeldOff(anyIsModal && !holdsOthersOff(window));
}

void raiseModalWindows() {
    for (const WinRec* window : openWindows())
        if (ScreenPeer* peer = holdsOthersOff(window) ? screenPeerOf(window) : nullptr) peer->takeKeyboard();
}

bool ModalDialogScope::isOpen() { return openDialogs > 0; }

ModalDialogScope::ModalDialogScope() {
    ++openDialogs;
    updateModality();
}

ModalDialogScope::~ModalDialogScope() {
    --openDialogs;
    updateModality();
}
