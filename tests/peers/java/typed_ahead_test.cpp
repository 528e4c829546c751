// What is typed in a frame faster than the program answers.
#include "tests/support/frame_on_screen.h"

namespace {

struct TypedAhead : FrameOnScreen {
    static constexpr KeySym accent = XK_dead_acute;

    // The edit fields h, which has the keyboard, and g
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(FrameOnScreen::SetUp());
        KeySym symbol = accent;
        XChangeKeyboardMapping(display, 253, 1, &symbol, 1);
        it.run(
            "h = uicontrol('Style', 'edit', 'Position', [21 201 100 24]); g = uicontrol('Style', 'edit', 'Position', "
            "[21 101 100 24]); drawnow; uicontrol(h)");
        awaitKeyboardIn("h");
    }
};

// The keyboard moves between the accent and its letter, as when a callback opens the next page.
TEST_F(TypedAhead, KeepsAnAccentThatTheKeyboardLeaves) {
    for (const std::string from : {"h", "b"})
        for (const std::string move : {"uicontrol(g)", "uicontrol(g); delete(from)"}) {
            SCOPED_TRACE(from + ", " + move);
            it.run("b = uicontrol('Position', [21 21 100 24]); from = copyobj(" + from +
                   ", f); drawnow; uicontrol(from)");
            awaitKeyboardIn("from");
            pressKey(accent);
            it.run(move);
            awaitAnswers();
            for (const KeySym key : {XK_e, XK_Return}) pressKey(key);
            EXPECT_TRUE(becomes("get(g, 'String')", "'é'"));
            it.run("delete(b); set(g, 'String', '')");
        }
}

}  // namespace
