// Random sessions in Java frames.
#include "tests/support/random_sessions.h"

#include "tests/support/frame_on_screen.h"

namespace {

// Plays random sessions of user input on Java frames to see that the program survives them. Frames
// supplies the input actions on top of FrameOnScreen, and after each session its TearDown fails on
// warnings about Java exceptions.
struct Frames : FrameOnScreen {
    void TearDown() override {
        for (const HostError& warning : it.takeWarnings())  // others are about values that do not fit a control
            EXPECT_NE(warning.identifier, "ZEVRA:Java:Exception") << warning;
        FrameOnScreen::TearDown();
    }
    void giveKeyboardTo(const std::string& figure) {
        it.run("figure(" + figure + ")");
        settle();
    }
    void closeByUser(const std::string& figure) {
        giveKeyboardTo(figure);
        // Alt+F4 goes to the window with the keyboard, so the figure must get it first.
        pressKey(XK_F4, XK_Alt_L);
    }
    void clickAndChoose(ScreenPoint point, unsigned button, KeySym key) {
        click(point, button);
        // Down enters an open menu or list, and Escape closes whatever the key has left open.
        for (const KeySym next : {KeySym(XK_Down), key, KeySym(XK_Escape)}) pressKey(next);
    }
};

using FrameSession = RandomSession<Frames>;

TEST_F(FrameSession, LeavesTheProgramAlive) { play(); }

}  // namespace
