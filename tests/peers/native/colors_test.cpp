// The colours of native widgets on the screen, which has 16, 24 or 30 bits a pixel.
#include "tests/support/local_loops.h"

#include <X11/keysym.h>

namespace {

// The script's [1 0.6 0.2] times 255 is 255, 153, 51, or ff 99 33. The grey is expected where
// nothing sets a colour.
constexpr uint32_t orange = 0xff9933, grey = 0xf0f0f0;

struct NativeColors : InLocalLoops {
    // With 5 bits, neighbouring values of a colour are 8 apart.
    int tolerance() { return DefaultDepth(display, DefaultScreen(display)) < 24 ? 5 : 0; }
    // Compares red, green and blue separately, since a tolerance on the packed number would mean
    // little. The blue 51 of orange rounds to 6 of 31 steps, about 49 of 255, and passes within 5.
    void expectColor(uint32_t seen, uint32_t wanted, const char* what) {
        for (const int shift : {16, 8, 0})
            EXPECT_NEAR(int(seen >> shift & 255), int(wanted >> shift & 255), tolerance()) << what << " at " << shift;
    }
    // Searches the tree below root by Xt name. Comparing with a std::string compares the
    // characters, not the pointers.
    static Widget named(Widget root, const std::string& name) {
        return findWidget(root, [&](Widget widget) { return XtName(widget) == name; });
    }
};

}  // namespace

TEST_F(NativeColors, AreTheSameAtEveryDepth) {
    it.run(
        "orange = [1 0.6 0.2]; square = zeros(16, 16, 3); for i = 1:3, square(:, :, i) = orange(i); end,"
        "set(f, 'Color', orange, 'MenuBar', 'none');"
        "uicontrol('Style', 'text', 'BackgroundColor', orange, 'Position', [101 1 50 50]);"
        "uicontrol('Style', 'text', 'Position', [201 1 50 50]);"
        "uicontrol('CData', square, 'Position', [301 1 50 50]); uipushtool(uitoolbar, 'CData', square);"
        "uimenu(uimenu('Label', 'Menu'), 'Label', 'Item'); drawnow");
    expectColor(pixelAt(inFigure(1, 1)), orange, "figure");
    expectColor(pixelAt(inFigure(125, 25)), orange, "control");
    expectColor(pixelAt(inFigure(225, 25)), grey, "control without a colour of its own");
    expectColor(pixelAt(inFigure(325, 25)), orange, "image of a button");
    expectColor(pixelAt(inWidget(named(windowOf("f")->top, "tool"))), orange, "icon of a tool");
    // Near the end of the bar, away from the label.
    expectColor(pixelAt(inWidget(windowOf("f")->menuBar, 0.9)), grey, "menu bar");

    // Rows of cdata count from the top, so end - 25 is the height at which the two controls were
    // probed on the screen, and the columns 125 and 225 hit the orange one and the grey one.
    it.run("frame = getframe(f); seen = double(frame.cdata(end - 25, [125 225], :));");
    for (int channel = 0; channel < 3; ++channel) {
        const std::string index = std::to_string(channel + 1);
        EXPECT_NEAR(it.number("seen(1, 1, " + index + ")"), orange >> (16 - 8 * channel) & 255, tolerance());
        EXPECT_NEAR(it.number("seen(1, 2, " + index + ")"), grey >> (16 - 8 * channel) & 255, tolerance());
    }

    click(inWidget(labelled(windowOf("f")->menuBar, "Menu")));
    expectColor(pixelAt(inWidget(labelled(windowOf("f")->shell, "Item"), 0.9, 0.9)), grey, "open menu");
    pressKey(XK_Escape);

    // uisetcolor returns only when its dialog is closed, so the checks are handed over before it
    // is called. The last one probes bare dialog beside the button and then closes it with Escape.
    meanwhile({[&] { expectColor(pixelAt(middleOf(named(dialogs(), "sample"))), orange, "sample in a dialog"); },
               [&] {
                   ScreenPoint button = middleOf(labelled(dialogs(), "Cancel"));
                   expectColor(pixelAt({button.x - 100, button.y}), grey, "dialog");
                   sendKey(XK_Escape);
               }});
    it.run("uisetcolor(orange);");
}
