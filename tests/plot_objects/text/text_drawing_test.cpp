// What texts look like in the painters' window and in the depth buffer, and where a click hits them.
#include "include/internal/figure_services.h"
#include "include/render_buffer.h"
#include "object_model/redraw.h"
#include "platform/window/screens.h"
#include "plot_objects/text/text_object.h"
#include "tests/plot_objects/plot_test.h"

namespace {

constexpr uint32_t yellow = 0xffff00, red = 0xff0000, blue = 0x0000ff;

struct Ink {
    // With no pixel found, left and top stay huge, right and bottom stay -1 and count stays 0, so
    // the first pixel that matches sets all four sides.
    int left = INT32_MAX, top = INT32_MAX, right = -1, bottom = -1, count = 0;
};
// Counts the pixels that yellow text on black covers, including partly covered ones.
double yellowIn(const HostPicture& picture) {
    double covered = 0;
    // Only the green byte counts: 0xffff00 adds 1 and a half covered 0x808000 adds 128/255, about
    // 0.5, while pure red or blue adds nothing.
    for (const uint32_t pixel : picture.pixels) covered += (pixel >> 8 & 255) / 255.0;
    return covered;
}
// Pixels whose colour is nearer to this one than to the black behind it
Ink inkOf(const HostPicture& picture, uint32_t color) {
    Ink ink;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const uint32_t pixel = picture.at(x, y);
            // Compares the top bit of each channel. For yellow the masked value is 0x808000, so
            // 0x909000 matches, but 0x707000 is nearer to black and gives 0.
            if ((pixel & 0x808080) != (color & 0x808080)) continue;
            ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x), std::max(ink.bottom, y),
                   ink.count + 1};
        }
    return ink;
}

}  // namespace

struct TextDrawing : PlotTest {
    // At one pixel per point, margins and line widths in points are also pixel counts, which the
    // expected positions below rely on. The black figure is what yellowIn and inkOf measure
    // against.
    TextDrawing() {
        ws_SetScreenPixelsPerPoint(1);
        it.run("set(f, 'Color', [0 0 0]);");
    }
    // Earlier texts are deleted first, so the ink found later belongs to one text. The arguments
    // are pasted in before the colour pair and may therefore end with property pairs of their own.
    void draw(const std::string& arguments) {
        it.run("delete(findobj(a, 'Type', 'text')); h = text(" + arguments + ", 'Color', [1 1 0]); drawnow");
    }
    // The renderer stays set afterwards, so later pictures in the same test use it too.
    HostPicture with(const char* renderer) {
        it.run("set(f, 'Renderer', '" + std::string(renderer) + "')");
        return picture();
    }
    bool isHit(int x, int y) {
        // A zkrect runs top, left, bottom, right, so y comes first. Equal corners make it a single
        // point.
        const zkrect place = {y, x, y, x};
        return GO_ObjectInRect(object("h"), &place);
    }
    zkrect bounds() { return object("h")->bounds; }
};

TEST_F(TextDrawing, IsTheSameInBothRenderers) {
    for (const char* look :
         {"'plain'", "'x_{il}'", "'x^2_k \\alpha'", "{'two', 'lines'}, 'HorizontalAlignment', 'right'",
          "'turned', 'Rotation', 30", "'down', 'Rotation', 270, 'FontWeight', 'bold'",
          "'$\\frac{a}{b}$', 'Interpreter', 'latex'", "'$\\int f$', 'Interpreter', 'latex', 'FontSize', 40",
          "'$\\left(\\sqrt[3]{\\hat j}\\right)$', 'Interpreter', 'latex', 'FontSize', 20",
          "'$$\\sum_{i=1}^n f''$$', 'Interpreter', 'latex', 'Rotation', 90"}) {
        draw("70, 40, " + std::string(look));
        const HostPicture painted = with("painters"), buffered = with("zbuffer");
        const Ink window = inkOf(painted, yellow), buffer = inkOf(buffered, yellow);
        EXPECT_GT(window.count, 10) << look;
        // Smoothing differs between the renderers, so the covered area may differ by a tenth, and
        // the sides below by two pixels.
        EXPECT_NEAR(yellowIn(painted), yellowIn(buffered), yellowIn(painted) * 0.1) << look;
        for (const auto side : {&Ink::left, &Ink::top, &Ink::right, &Ink::bottom})
            EXPECT_NEAR(window.*side, buffer.*side, 2) << look;  // each is hinted in its own way
        // The one rectangle must hold the ink of both pictures. Its right and bottom lie just past
        // the last pixel: ink ending at column 99 needs right to be at least 100.
        const zkrect place = bounds();
        for (const Ink& ink : {window, buffer}) {
            EXPECT_LE(place.left, ink.left) << look;
            EXPECT_LE(place.top, ink.top) << look;
            EXPECT_GT(place.right, ink.right) << look;
            EXPECT_GT(place.bottom, ink.bottom) << look;
        }
    }
}

TEST_F(TextDrawing, HasABoxAndPiecesInTheirOwnColours) {
    for (const char* renderer : {"painters", "zbuffer"}) {
        draw("70, 40, '\\color{red}MMM', 'BackgroundColor', [0 0 1], 'EdgeColor', [0 1 0]");
        const HostPicture picture = with(renderer);
        const Ink edge = inkOf(picture, 0x00ff00), box = inkOf(picture, blue);
        EXPECT_GT(inkOf(picture, red).count, 10) << renderer;
        // Data x 70 falls on pixel column 90, and the factory margin of 2 points moves the frame
        // two pixels further left.
        EXPECT_EQ(edge.left, 90 - 2) << renderer;
        // Corners belong to two sides but count once. A frame 10 wide and 5 high has 2 * 10 + 2 *
        // 5 - 4 = 26 pixels, which is 2 * (9 + 4). A gap would give fewer and a thicker line more.
        EXPECT_EQ(edge.count, 2 * (edge.right - edge.left + edge.bottom - edge.top))
            << renderer << ": a closed frame of one pixel";
        EXPECT_GT(box.left, edge.left) << renderer;
        EXPECT_LT(box.bottom, edge.bottom) << renderer;
    }
}

TEST_F(TextDrawing, IsHiddenByWhatLiesInFrontOfIt) {
    // The thick line lies at z 0.5 across the text's place, so a text at z 0 is behind it and one
    // at 0.9 is in front. Fixed z limits keep both depths inside the axes.
    it.run(
        "set(a, 'ZLim', [-1 1]); line('Parent', a, 'XData', [60 100], 'YData', [40 40], 'ZData', [0.5 0.5], "
        "'LineWidth', 30, 'Color', [0 0 1]);");
    for (const char* renderer : {"painters", "zbuffer"}) {
        draw("70, 40, 0, 'MM'");
        EXPECT_EQ(inkOf(with(renderer), yellow).count, 0) << renderer;
        it.run("set(h, 'Position', [70 40 0.9])");
        EXPECT_GT(inkOf(with(renderer), yellow).count, 10) << renderer;
    }
    // The loop has left the z-buffer switched on, so this picture tests a text in normalized units
    // against stored depths.
    draw("0.4, 0.5, 'MM', 'sc'");
    EXPECT_GT(inkOf(picture(), yellow).count, 10) << "without a place in the data, in front of all";
}

TEST_F(TextDrawing, LeavesNothingBehindWhenHidden) {
    draw("70, 40, ''");
    // The axes may have pixels with green in them, so the measure is the sum with an empty text,
    // not zero. Equal pictures are added up in the same order, which makes the exact comparison
    // below sound.
    const double axesAlone = yellowIn(picture());
    for (const char* look : {"'\u1EA4\u1EB6g'", "'\u1EB2', 'FontName', 'Courier', 'FontWeight', 'bold'",
                             "'\u1EA4', 'Rotation', 180", "'$$\\int_{\\sum}^f$$', 'Interpreter', 'latex'"}) {
        draw("70, 40, " + std::string(look) + ", 'FontSize', 40");
        EXPECT_GT(inkOf(picture(), yellow).count, 10) << look;
        it.run("set(h, 'Visible', 'off'); drawnow");
        EXPECT_EQ(yellowIn(picture()), axesAlone) << look;
    }
}

TEST_F(TextDrawing, IsClippedOnlyOnRequest) {
    for (const char* renderer : {"painters", "zbuffer"}) {
        // Each round makes a new text, so clipping is off again. It starts near column 170 and
        // runs past the right side of the plot box, where clipping has to stop it by column 181.
        draw("150, 40, 'MMMMM'");
        EXPECT_GT(inkOf(with(renderer), yellow).right, 182) << renderer;
        it.run("set(h, 'Clipping', 'on')");
        EXPECT_LE(inkOf(with(renderer), yellow).right, 181) << renderer;
    }
}

TEST_F(TextDrawing, IsNotShownWithoutAStringOrAPlace) {
    for (const char* text :
         {"70, 40, ''", "70, 40, {}", "NaN, 40, 'a'", "70, Inf, 'a'", "70, 40, 'a', 'Visible', 'off'"}) {
        draw(text);
        EXPECT_FALSE(GO_OkToRender(object("h"), 1)) << text;
        // A large rectangle instead of a point, so that a miss can't come from aiming beside the
        // text.
        const zkrect everywhere = {0, 0, 100, 200};
        EXPECT_FALSE(GO_ObjectInRect(object("h"), &everywhere)) << text;
        EXPECT_EQ(inkOf(picture(), yellow).count, 0) << text;
    }
}

TEST_F(TextDrawing, IsHitWithinItsBox) {
    draw("70, 40, 'MMMMMM'");
    EXPECT_TRUE(isHit(95, 50));
    EXPECT_FALSE(isHit(85, 50));
    EXPECT_FALSE(isHit(95, 30));
    // The text now rises to the right from about (90, 50). The point (105, 35) is 15 right and 15
    // up, on its middle line, while (120, 50) is about 21 pixels away from that line.
    it.run("set(h, 'Rotation', 45); drawnow");
    EXPECT_TRUE(isHit(105, 35));
    EXPECT_FALSE(isHit(120, 50)) << "within the bounds, but not within the turned box";
    // Data x 165 falls on column 185, beyond the plot box, so the whole text is cut off although
    // the point is inside its unclipped box.
    it.run("set(h, 'Rotation', 0, 'Clipping', 'on', 'Position', [165 40]); drawnow");
    EXPECT_FALSE(isHit(190, 50)) << "clipped away";
}

TEST_F(TextDrawing, TakesRoomForItsEdgeAndAtLeastALittleAside) {
    // Every call starts again from margin 2 and line width 1, so the results don't build on each
    // other. A positive number means that the bounds moved out to the left or to the top.
    const auto growth = [&](const std::string& settings) {
        it.run("set(h, 'Rotation', 0, 'Margin', 2, 'LineWidth', 1); drawnow");
        const zkrect before = bounds();
        it.run("set(h, " + settings + "); drawnow");
        const zkrect now = bounds();
        return std::pair(before.left - now.left, before.top - now.top);
    };
    draw("70, 40, 'M'");
    EXPECT_EQ(growth("'LineWidth', 2"), std::pair(0, 0));
    EXPECT_EQ(growth("'LineWidth', 8"), std::pair(4, 4));
    // The smaller margin pulls the top in by one pixel, yet the left side moves out by one: the
    // two directions follow different rules.
    EXPECT_EQ(growth("'Margin', 1"), std::pair(1, -1));
}

TEST_F(TextDrawing, IsErasedWithLettersThatReachOutOfItsBox) {
    const HostPicture before = picture();
    for (const char* look : {"'jf', 'FontAngle', 'italic'", "'\\it jf'", "'Å'"}) {
        draw("70, 40, " + std::string(look) + ", 'FontSize', 40");
        // Without this check, a text that was never drawn would pass the comparison after erasing.
        EXPECT_NE(picture().pixels, before.pixels);
        it.run("set(h, 'String', '')");
        EXPECT_EQ(picture().pixels, before.pixels) << look;
    }
}

TEST_F(TextDrawing, LeavesTheFaceOffsetsOfTheBufferAsTheyWere) {
    draw("70, 40, 'M'");
    it.run("set(f, 'Renderer', 'zbuffer'); drawnow");
    RenderBuffer* buffer = gf_RenderBuffer(object("f"));
    // The buffer is used directly from here on, so the test has to stop if the figure has none.
    ASSERT_NE(buffer, nullptr);
    buffer->setFaceOffsetFactor(buffer, 3);
    buffer->setFaceOffsetBias(buffer, 4);
    // The transformed data belongs to the test, which frees it once the text is rendered.
    TransformedData* place = GO_GetTransformedData(object("h"), 0, nullptr);
    GO_ZBufferRenderObject(object("h"), place, buffer);
    freeTransformedData(place, false);
    EXPECT_EQ(buffer->getFaceOffsetFactor(buffer), 3);
    EXPECT_EQ(buffer->getFaceOffsetBias(buffer), 4);
}

TEST_F(TextDrawing, AnimatedTextsComeAndGoWithoutATrace) {
    draw("70, 40, 'abc', 'EraseMode', 'xor', 'BackgroundColor', [0 0 1]");
    it.run("set(h, 'Visible', 'off')");
    const HostPicture without = picture();
    it.run("set(h, 'Visible', 'on')");
    EXPECT_GT(inkOf(it.pixels("f"), blue).count, 10);
    // Moving, changing the string and hiding each have to take away what was drawn before. A
    // leftover from any of them would show up in the comparison with the picture taken while the
    // text was hidden.
    it.run("set(h, 'Position', [20 20]); set(h, 'String', 'longer'); set(h, 'Visible', 'off')");
    EXPECT_EQ(it.pixels("f").pixels, without.pixels);
}

struct AxisLabels : TextDrawing {};

TEST_F(AxisLabels, TakeTheirRoomFromThePlotBox) {
    // The outer position stays fixed to the whole figure, so a title of three lines can only get
    // its room by lowering the height of the plot box, the fourth number of Position.
    it.run(
        "b = axes('Parent', f, 'OuterPosition', [0 0 1 1], 'ActivePositionProperty', 'outerposition'); drawnow; p = "
        "get(b, 'Position');"
        "t = get(b, 'Title'); set(t, 'String', {'Three', 'lines', 'of title'}, 'Color', [1 1 0]); drawnow; q = get(b, "
        "'Position');");
    EXPECT_LT(it.number("q(4)"), it.number("p(4)"));
    EXPECT_EQ(it.value("get(t, 'HandleVisibility')"), "'off'");
    const Ink ink = inkOf(picture(), yellow);
    EXPECT_GE(ink.top, 0);
    EXPECT_GT(ink.count, 50);
}
