// A modal window or dialog keeps all other windows from being used while it is on the screen, whichever toolkit shows
// them. Of several the one that was shown last stands in front. For the sources of this layer and for Java frames.
#pragma once

#include <functional>

#include "platform/window/window_peer.h"

inline constexpr int modalWindowStyle = 1;

// The peer of a window that the user can reach.
class ScreenPeer : public WindowPeer {
public:
    virtual void setHeldOff(bool) = 0;  // may run handlers; also called when nothing has changed
    virtual void takeKeyboard() { raise(); }
};

void updateModality();    // after a window was shown, hidden or destroyed, or has changed its style
void raiseModalWindow();  // when the user tries to use a blocked window

// Marks a dialog of the X toolkit as open. The toolkit blocks its own windows; other peers check anyIsInFront(). A
// modal window that a callback shows meanwhile stands in front of the dialog, which may have to wait for it.
class ModalDialogScope {
public:
    static bool anyIsInFront();
    explicit ModalDialogScope(std::function<void()> takeKeyboard);  // for raiseModalWindow
    ~ModalDialogScope();
    ModalDialogScope(const ModalDialogScope&) = delete;
    bool isInFront() const;

private:
    friend void raiseModalWindow();
    const std::function<void()> takeKeyboard_;
};
