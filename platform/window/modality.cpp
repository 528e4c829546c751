/*
 * Keeps one list, modals, of the modal windows and dialogs that are open, and derives from it
 * which windows are held off. updateModality brings the windows in the list up to date and then
 * tells each screen peer its state, while ModalDialogScope adds and removes its own entry. The end
 * of the list is the front, which decides who gets the keyboard when raiseModalWindow is called.
 */
#include "platform/window/modality.h"

#include <algorithm>

#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

struct Modal {  // one or the other
    const WinRec* window;
    const ModalDialogScope* dialog;
    bool operator==(const Modal&) const = default;
};
std::vector<Modal> modals;  // in the order in which they were shown

ScreenPeer* screenPeerOf(const WinRec* window) {
    // The liveness test must come first, since callers pass pointers whose window may have been
    // deleted meanwhile.
    return isLiveWindow(window) && window->system ? dynamic_cast<ScreenPeer*>(window->system->peer.get()) : nullptr;
}

bool isModal(const WinRec* window) {
    return isLiveWindow(window) && window->appearance.style == modalWindowStyle && window->appearance.shown;
}

const WinRec* lastModalWindow() {
    const WinRec* last = nullptr;
    // Dialogs are passed over, so a modal window behind a dialog is still found.
    for (const Modal& modal : modals)
        if (modal.window) last = modal.window;
    return last;
}

}  // namespace

bool isHeldOff(const WinRec* window) {
    const WinRec* last = lastModalWindow();
    // With modal window A, then a dialog, then modal window B in the list, A is held off and B is
    // not. Once B is gone the dialog is last, and every window is held off.
    return ModalDialogScope::anyIsInFront() || (last && window != last);
}

void updateModality() {
    const std::vector<WinRec*> windows = openWindows();  // restoring one window may delete others
    // Entries of dialogs stay until their scope ends. Windows that were deleted, hidden or given
    // another style go here, before their pointers are used below.
    std::erase_if(modals, [](const Modal& modal) { return !modal.dialog && !isModal(modal.window); });
    for (const WinRec* window : windows)
        if (isModal(window) && std::ranges::find(modals, Modal{window, nullptr}) == modals.end())
            modals.push_back({window, nullptr});
    // Only compared from here on, so it does no harm if a handler run by setHeldOff deletes this
    // window.
    const WinRec* last = lastModalWindow();
    for (const WinRec* window : windows)
        if (ScreenPeer* peer = screenPeerOf(window)) peer->setHeldOff(last && window != last);
}

void raiseModalWindow() {
    if (modals.empty()) return;
    if (const ModalDialogScope* dialog = modals.back().dialog) return dialog->takeKeyboard_();
    if (ScreenPeer* peer = screenPeerOf(modals.back().window)) peer->takeKeyboard();
}

ModalDialogScope::ModalDialogScope(std::function<void()> takeKeyboard) : takeKeyboard_(std::move(takeKeyboard)) {
    modals.push_back({nullptr, this});
    updateModality();
}

ModalDialogScope::~ModalDialogScope() {
    // Erased by value, as a modal window shown later may stand behind this entry in the list.
    std::erase(modals, Modal{nullptr, this});
    updateModality();
}

bool ModalDialogScope::anyIsInFront() { return !modals.empty() && modals.back().dialog; }
bool ModalDialogScope::isInFront() const { return !modals.empty() && modals.back().dialog == this; }
