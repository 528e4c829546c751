// The border and the title of panels in native figures.
#include "include/ui_objects.h"
#include "peers/native/containers/panel_border.h"
#include "tests/ui/containers/container_test.h"

namespace {

using NativePanel = ContainerTest;

// The panel is 12 pixels wide and high, one letter for each pixel. With a width of 2, etched
// borders take two bands of 2 on each side and leave 4 of background; the others take one band and
// leave 8.
TEST_F(NativePanel, HasBandsInItsTwoColours) {
    // A row and a column through the middle look the same: s shadow, h highlight, . background
    const std::pair<const char*, std::string> cases[] = {
        {"none", "............"},      {"etchedin", "sshh....sshh"},   {"etchedout", "hhss....hhss"},
        {"beveledin", "ss........hh"}, {"beveledout", "hh........ss"}, {"line", "hh........hh"},
    };
    it.run(
        "p = uipanel(f, 'Units', 'pixels', 'Position', [11 179 12 12], 'BorderWidth', 2, 'BackgroundColor', 'r',"
        "'ShadowColor', 'b');");
    for (const std::string renderer : {"painters", "zbuffer"})
        for (const auto& [type, expected] : cases) {
            it.run("set(f, 'Renderer', '" + renderer + "'); set(p, 'BorderType', '" + type + "'); drawnow");
            // Each cut is 14 pixels long, one more than the panel at both ends, so the black of
            // the figure must frame it as '|'. That catches a border drawn too far out or too far
            // in.
            const HostPicture picture = it.pixels("f");
            for (const HostPicture& cut : {picture.part(9, 15, 14, 1), picture.part(15, 9, 1, 14)}) {
                std::string seen = cut.drawnWith({{0, '|'}, {0xff0000, '.'}, {0x0000ff, 's'}, {0xffffff, 'h'}});
                // The upright cut has one pixel in a line. Without the line ends it reads like the
                // level one.
                std::erase(seen, '\n');
                EXPECT_EQ(seen, "|" + expected + "|") << type << " by " << renderer;
            }
        }
}

// The rectangles are top, left, bottom, right; the amounts are for the top, the bottom and both
// sides. Too large an amount stops where the edges meet: the top at the old bottom 110, the sides
// halfway between 20 and 220. 1ll << 32 would be 0 if it were cut to 32 bits, and nothing would
// shrink.
TEST(PanelBorder, ShrinksToNothingButNoFurther) {
    EXPECT_EQ(qv::shrunk({10, 20, 110, 220}, 30, 2, 2), (zkrect{40, 22, 108, 218}));
    EXPECT_EQ(qv::shrunk({10, 20, 110, 220}, 1ll << 32, 2, 1ll << 32), (zkrect{110, 120, 110, 120}));
}

TEST_F(NativePanel, BorderKeepsItsPointsInStepAndIsCopiedWithoutColours) {
    Color_tag shade = {};
    uipanel::PaintersPanelBorder border({}, nullptr);
    border.setShadowColor(&shade);
    border.setWidth(2);
    // The right edge 40000 does not fit the 16-bit coordinates of an X point, so 32767 is expected
    // in its place. The inner points lie two bands of 2 further in: 20 becomes 24, 10 becomes 14
    // and 110 becomes 106.
    border.setRect({10, 20, 110, 40000});
    const uipanel::PaintersPanelBorder copy(border);
    EXPECT_EQ(border.getShadowColor(), &shade);
    EXPECT_EQ(copy.getShadowColor(), nullptr);

    std::string printed;
    utSetConsoleSink(&printed);
    copy.printPoints();
    // The sink is the address of a local string, so it is taken back before that goes out of
    // scope.
    utSetConsoleSink(nullptr);
    EXPECT_TRUE(printed.starts_with("Pt: 0 (20 110)\nPt: 1 (20 10)\nPt: 2 (32767 10)\n")) << printed;
    EXPECT_TRUE(printed.ends_with("Pt: 9 (24 14)\nPt: 10 (32767 14)\nPt: 11 (32767 106)\n")) << printed;
}

// Saving with 'all' includes the hidden control of the title. Restoring must not put a second one
// beside it. ShowHiddenHandles lets Children count it and is then switched off again.
TEST_F(NativePanel, HasOneTitleAfterItWasSavedWithAllObjects) {
    it.run(
        "p = uipanel(f, 'Title', 'a'); drawnow; p = struct2handle(handle2struct(p, 'all'), f, 'all'); drawnow;"
        "set(0, 'ShowHiddenHandles', 'on'); titles = count(get(p, 'Children')); set(0, 'ShowHiddenHandles', 'off');");
    EXPECT_EQ(it.value("titles"), "1");
}

TEST_F(NativePanel, PutsItsTitleOnTheOuterEdge) {
    // Another control takes the place of the title, which deletes the old one. Its fixed 40 by 31
    // pixels make the numbers below independent of fonts.
    it.run(
        "p = uipanel(f, 'Units', 'pixels', 'Position', [1 1 105 100], 'Title', 'a'); t = uicontrol(p, 'Style', 'text');"
        "old = get(p, 'TitleHandle'); set(p, 'TitleHandle', t); set(t, 'Position', [1 1 40 31]);");
    EXPECT_EQ(it.number("ishandle(old)"), 0);
    // The inner rectangle gives up 31 pixels on the side of the title and 2 on the others: 100 +
    // 31 = 131 and 200 - 2 = 198, or 102 and 200 - 31 = 169. Positions count from its lower left
    // corner. It is 67 high, so a title at 68 sits right above it and one at -30 ends right below
    // it.
    const struct {
        const char *where, *place;
        zkrect inner;
    } cases[] = {
        {"lefttop", "[10 68 40 31]", {131, 2, 198, 103}},
        {"righttop", "[51 68 40 31]", {131, 2, 198, 103}},
        {"centerbottom", "[30 -30 40 31]", {102, 2, 169, 103}},
    };
    for (const auto& c : cases) {
        it.run(std::string("set(p, 'TitlePosition', '") + c.where + "'); drawnow");
        EXPECT_EQ(it.value("get(t, 'Position')"), c.place) << c.where;
        EXPECT_EQ(*getUiContainerInnerPixelPosition(object("p")), c.inner) << c.where;
    }
    zkrect border = {100, 0, 200, 105};
    UipanelOffsetBorderForTitle(object("p"), &border);
    // The title is at the bottom now, and the border runs through its middle: half of 31, rounded
    // up, is 16, and 200 - 16 = 184.
    EXPECT_EQ(border.bottom, 184);
}

TEST_F(NativePanel, KeepsALongTitleWithinItsSides) {
    it.run(
        "p = uipanel(f, 'Units', 'pixels', 'Title', 'A title that is longer than its panel'); t = get(p, "
        "'TitleHandle');");
    // Gives the left edge and the width of the title in a panel of that width. The drawnow lets
    // the layout happen before they are read.
    const auto spanIn = [&](const char* width) {
        it.run("set(p, 'Position', [11 11 " + std::string(width) + " 80]); drawnow; at = get(t, 'Position');");
        return it.value("at([1 3])");
    };
    const std::string whole = spanIn("380");
    for (const char* where : {"lefttop", "centertop", "rightbottom"}) {
        it.run(std::string("set(p, 'TitlePosition', '") + where + "')");
        // A title that fills the room has no play, so the three positions give the same place.
        EXPECT_EQ(spanIn("100"), "[10 76]") << where;
    }
    it.run("set(p, 'TitlePosition', 'lefttop')");
    EXPECT_EQ(spanIn("380"), whole) << "all of it, as soon as there is room";
}

TEST_F(NativePanel, LeavesNoRoomForATitleThatIsGone) {
    it.run("p = uipanel(f); a = axes('Parent', p); drawnow; before = getpixelposition(a);");
    it.run("set(p, 'Title', 'a'); drawnow");
    EXPECT_EQ(it.value("same(getpixelposition(a), before)"), "false");
    it.run("set(p, 'Title', ''); drawnow");
    // The axes must get back exactly the room they had, although the panel once had a title.
    EXPECT_EQ(it.value("same(getpixelposition(a), before)"), "true");
}

TEST_F(NativePanel, LeavesRoomForItsTitleAtOnceAndAtAnyResolution) {
    for (const std::string font : {"'FontSize', 12", "'FontUnits', 'normalized', 'FontSize', 0.3"}) {
        const std::string make =
            "p = uipanel(f, 'Units', 'pixels', 'Position', [11 11 200 100], 'Title', 'Panel', " + font + ");";
        // The first panel is laid out at the usual resolution and has to adapt. The one made
        // afterwards knows only 144, and both must look the same.
        it.run(make + "usual = get(0, 'ScreenPixelsPerInch'); drawnow; set(0, 'ScreenPixelsPerInch', 144)");
        const HostPicture changed = it.pixels("f");
        it.run("delete(p);" + make);
        EXPECT_EQ(it.pixels("f").pixels, changed.pixels) << font;
        it.run("set(f, 'Color', 'g', 'Color', get(0, 'DefaultFigureColor'))");  // draws it once more
        EXPECT_EQ(it.pixels("f").pixels, changed.pixels) << font;
        // The resolution belongs to the root and outlasts the panel. Left at 144, it would be
        // taken for the usual one in the next round.
        it.run("set(0, 'ScreenPixelsPerInch', usual); delete(p)");
    }
}

// The font follows the height of the panel, and the room for the contents follows the font. After
// shrinking and growing back, not a pixel may remain of the smaller layout.
TEST_F(NativePanel, PlacesItsContentsBelowATitleThatGrowsWithIt) {
    it.run(
        "p = uipanel(f, 'Position', [0.1 0.1 0.8 0.8], 'Title', 'a', 'FontUnits', 'normalized', 'FontSize', 0.2);"
        "a = axes('Parent', p, 'Position', [0 0 1 1], 'Color', 'r'); drawnow; before = pixels(f);"
        "set(p, 'Position', [0.1 0.1 0.2 0.2]); drawnow; set(p, 'Position', [0.1 0.1 0.8 0.8]); drawnow");
    EXPECT_EQ(it.value("same(pixels(f), before)"), "true");
}

TEST_F(NativePanel, KeepsItsTitleInAHiddenControl) {
    it.run(
        "set(f, 'DefaultUicontrolEnable', 'off');"  // defaults for controls do not concern it
        "p = uipanel(f, 'Title', 'Sizes', 'FontUnits', 'inches', 'FontSize', 0.25, 'ForegroundColor', 'b');"
        "t = get(p, 'TitleHandle'); drawnow");
    // 0.25 inches are 18 points, at 72 to the inch.
    EXPECT_EQ(it.value("get(t, {'Style', 'String', 'FontSize', 'ForegroundColor', 'Enable', 'Visible'})"),
              "{'text' 'Sizes' 18 [0 0 1] 'on' 'on'}");
    EXPECT_EQ(dqCount(it.array("get(p, 'Children')")), 0);
    // An empty title hides its control but keeps it. If the control has been deleted, the next
    // title makes a new one, and a copied panel has one as well.
    it.run("set(p, 'Title', ''); drawnow");
    EXPECT_EQ(it.value("get(t, 'Visible')"), "'off'");
    it.run("delete(t); set(p, 'Title', 'Again'); q = copyobj(p, f); drawnow");
    EXPECT_EQ(it.value("get(get(q, 'TitleHandle'), {'String', 'Visible'})"), "{'Again' 'on'}");
}

// The callback runs while the panel is still setting up its title, and it deletes the title or a
// panel, sets another title, or moves the control away. Each script only has to get through
// without an error. The quotes are doubled because the deed is placed inside a quoted string.
TEST_F(NativePanel, SurvivesTheCreateFcnOfItsTitle) {
    for (const std::string deed : {"delete(gcbo)", "delete(p)", "set(p, ''Title'', ''b'')", "set(gcbo, ''Parent'', f)"})
        it.run("p = uipanel(f, 'DefaultUicontrolCreateFcn', '" + deed + "'); set(p, 'Title', 'a'); drawnow");
}

}  // namespace
