// The colour and font dialogs, driven by real keys.
#include "tests/support/local_loops.h"

#include <X11/keysym.h>

namespace {

struct Choosers : InLocalLoops {
    // Returns the command's value. The keys are pressed while its dialog waits.
    std::string answer(const std::string& command, std::vector<KeySym> keys) {
        for (KeySym key : keys) meanwhile({[=, this] { sendKey(key); }});
        return it.value(command);
    }
};

}  // namespace

TEST_F(Choosers, ChooseAColor) {
    EXPECT_EQ(answer("uisetcolor([0 0.3 0]) * 255", {XK_Right, XK_Right, XK_Tab, XK_Tab, XK_End, XK_Return}),
              "[2 76.5 255]");
    EXPECT_EQ(answer("uisetcolor", {XK_Left, XK_Escape}), "0");
}

TEST_F(Choosers, ChooseAFont) {
    it.run("t = text(0, 0, 'a', 'FontName', 'Times', 'FontSize', 2);");
    EXPECT_EQ(answer("uisetfont(t)", {XK_Up, XK_Escape}), "0");
    // A size that is no number is refused, and typed again.
    answer("uisetfont(t)", {XK_Tab, XK_Down, XK_Down, XK_Tab, XK_Down, XK_Tab, XK_x, XK_Return, XK_1, XK_4, XK_Return});
    EXPECT_EQ(it.value("get(t, {'FontName' 'FontWeight' 'FontAngle' 'FontSize'})"), "{'Times' 'bold' 'italic' 14}");
}
