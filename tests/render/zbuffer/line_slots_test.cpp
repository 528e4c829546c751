/*
 * Draws lines through the function pointers of a render buffer and compares the pixels, mostly as
 * pictures of letters. Plain lines come first, then lines that blend colours or table rows, dashed
 * lines and lit lines. The small buffers start black and at the farthest depth, so a first line
 * isn't hidden. Dashed lines depend on the order of calls: the position in the pattern runs on
 * from line to line until resetLineStyle.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "include/internal/render_services.h"
#include "tests/render/test_buffer.h"

namespace {

using Ends = TriVertex[2];

std::string pixels(const TestBuffer& buffer, int row = 0) {
    std::string text;
    for (int x = 0; x < buffer->width; ++x) {
        char one[16];
        std::snprintf(one, sizeof one, "%s%06x", x ? " " : "", buffer.pixel(x, row));
        text += one;
    }
    return text;
}

TEST(LineFlat, DrawsFromPixelToPixel) {
    const struct {
        const char* name;
        TriVertex a, b;
        std::string picture;
    } cases[] = {
        {"on a row", {1.7, 1.9, 0}, {4.2, 1.9, 0}, rows({"......", ".RRRR.", "......", "......"})},
        {"backwards", {4.2, 1.9, 0}, {1.7, 1.9, 0}, rows({"......", ".RRRR.", "......", "......"})},
        {"in a column", {2.5, 3.5, 0}, {2.5, 0.5, 0}, rows({"..R...", "..R...", "..R...", "..R..."})},
        {"diagonal", {0.5, 0.5, 0}, {3.5, 3.5, 0}, rows({"R.....", ".R....", "..R...", "...R.."})},
        {"to the left", {5.5, 0.5, 0}, {0.5, 2.5, 0}, rows({"....RR", "..RR..", "RR....", "......"})},
        {"steep", {1.5, 0.5, 0}, {2.5, 3.5, 0}, rows({".R....", ".R....", "..R...", "..R..."})},
        {"a point", {2.1, 2.2, 0}, {2.9, 2.8, 0}, rows({"......", "......", "..R...", "......"})},
        {"corner to corner", {0, 0, 0}, {6, 4, 0}, rows({"R.....", ".RR...", "...RR.", ".....R"})},
        {"less than half a pixel inside", {0, 0.4, 0}, {6, 0.4, 0}, rows({"......", "......", "......", "......"})},
        {"on the far border", {6, 0, 0}, {6, 4, 0}, rows({"......", "......", "......", "......"})},
        {"right through", {-50, 2.5, 0}, {50, 2.5, 0}, rows({"......", "......", "RRRRRR", "......"})},
        {"through two corners", {-4.5, 6.5, 0}, {10.5, -2.5, 0}, rows({".....R", "...RR.", ".RR...", "R....."})},
        {"one end outside", {3.5, 1.5, 0}, {-3, 1.5, 0}, rows({"......", "RRRR..", "......", "......"})},
        {"passing a corner", {-3, 2, 0}, {3, -4, 0}, rows({"......", "......", "......", "......"})},
        {"left of everything", {-3, 0, 0}, {-1, 3, 0}, rows({"......", "......", "......", "......"})},
        {"in front of the near plane", {0.5, 0.5, -1}, {5.5, 0.5, -1}, rows({"......", "......", "......", "......"})},
        {"through the near plane", {0.5, 0.5, -100}, {5.5, 0.5, 100}, rows({"...RRR", "......", "......", "......"})},
        {"NaN", {NAN, 0.5, 0}, {5.5, 0.5, 0}, rows({"......", "......", "......", "......"})},
        {"NaN depth", {0.5, 0.5, 0}, {5.5, 0.5, NAN}, rows({"......", "......", "......", "......"})},
        {"infinite", {0.5, 0.5, 0}, {INFINITY, 0.5, 0}, rows({"......", "......", "......", "......"})},
        {"huge", {-1e300, 1.5, 0}, {1e300, 1.5, 0}, rows({"......", "RRRRRR", "......", "......"})},
        {"too huge to compute with",
         {-1e300, 1e300, 0},
         {1e300, -1e300, 0},
         rows({"......", "......", "......", "......"})},
    };
    for (const auto& c : cases) {
        const TestBuffer buffer(6, 4);
        buffer->drawLineFlat(buffer, &c.a, &c.b, red, 1);
        EXPECT_EQ(buffer.picture(), c.picture) << c.name;
    }
}

TEST(LineFlat, StepsItsDepthAndIsHiddenByNearerPixels) {
    const TestBuffer buffer(4, 1);
    // The depth step of 10 / 3 is cut to 3, which gives 100, 103, 106 and 109. The line at 106
    // loses to the first two, draws over the equal third and is nearer than the fourth.
    const Ends line{{0.5, 0.5, 100}, {3.5, 0.5, 110}}, behind{{0.5, 0.5, 106}, {3.5, 0.5, 106}};
    buffer->drawLineFlat(buffer, &line[0], &line[1], red, 1);
    for (int x = 0; x < 4; ++x) EXPECT_EQ(buffer.depth(x, 0), 100u + 3 * x);
    buffer->drawLineFlat(buffer, &behind[0], &behind[1], blue, 1);
    EXPECT_EQ(buffer.picture(), "RRBB\n");
    // Covers the equal 106 in column 2, but its 109 is behind the 106 that the blue line left in
    // column 3.
    buffer->drawLineFlatIndex(buffer, &line[0], &line[1], 1, 1);
    EXPECT_EQ(buffer.picture(), "GGGB\n");
}

TEST(LineFlat, PerspectiveMixesPlacesWithDepthsAtTheNearPlane) {
    const TestBuffer buffer(6, 4);
    // The ends are weighted with their depths. A plain mean would cut the line at 3,2.5 and lose
    // the pixel in row 1.
    const Ends line{{0.5, 1.5, -1}, {5.5, 3.5, 1}};
    set_drawing_projection(1);
    buffer->drawLineFlat(buffer, &line[0], &line[1], red, 1);
    // The projection isn't tied to this buffer, so it is put back right after the drawing.
    set_drawing_projection(0);
    EXPECT_EQ(buffer.picture(),
              rows({"......", "..R...", "...RR.", ".....R"}));  // from (-0.5 + 5.5) / 2, (-1.5 + 3.5) / 2
}

TEST(WideLines, LeanUpAndToTheLeft) {
    // A wide row gains pixels above and below, a wide column to its left and right, and a point
    // counts as a row. With an even width the extra one lies above or to the left. Widths below 1
    // draw as 1.
    const struct {
        const char* name;
        Ends ends;
        int width;
        std::string picture;
    } cases[] = {
        {"row, 2", {{1.5, 2.5, 0}, {3.5, 2.5, 0}}, 2, rows({".....", ".RRR.", ".RRR.", ".....", "....."})},
        {"row, 3", {{1.5, 2.5, 0}, {3.5, 2.5, 0}}, 3, rows({".....", ".RRR.", ".RRR.", ".RRR.", "....."})},
        {"column, 2", {{2.5, 1.5, 0}, {2.5, 3.5, 0}}, 2, rows({".....", ".RR..", ".RR..", ".RR..", "....."})},
        {"point, 3", {{2.5, 2.5, 0}, {2.5, 2.5, 0}}, 3, rows({".....", "..R..", "..R..", "..R..", "....."})},
        {"0", {{1.5, 2.5, 0}, {3.5, 2.5, 0}}, 0, rows({".....", ".....", ".RRR.", ".....", "....."})},
        {"-5", {{1.5, 2.5, 0}, {3.5, 2.5, 0}}, -5, rows({".....", ".....", ".RRR.", ".....", "....."})},
        {"NaN", {{NAN, 2.5, 0}, {3.5, 2.5, 0}}, 3, rows({".....", ".....", ".....", ".....", "....."})},
    };
    for (const auto& c : cases) {
        const TestBuffer buffer(5, 5);
        buffer->drawLineFlat(buffer, &c.ends[0], &c.ends[1], red, static_cast<int16_t>(c.width));
        EXPECT_EQ(buffer.picture(), c.picture) << c.name;
    }
}

TEST(WideLines, FillADiagonalBand) {
    const TestBuffer buffer(9, 9);
    const Ends line{{1.5, 1.5, 0}, {7.5, 7.5, 0}};
    // At 45 degrees a band 4 wide measures about 5.7 down a column; the inner columns are filled 5
    // deep without gaps.
    buffer->drawLineFlat(buffer, &line[0], &line[1], red, 4);
    EXPECT_EQ(buffer.picture(), rows({
                                    "..R......",
                                    ".RRR.....",
                                    "RRRRR....",
                                    ".RRRRR...",
                                    "..RRRRR..",
                                    "...RRRRR.",
                                    "....RRRRR",
                                    ".....RRRR",
                                    "......RR.",
                                }));
}

TEST(LineInterp, BlendsTheColorsOfItsEnds) {
    const double reds[] = {1, 0}, greens[] = {0, 0}, blues[] = {0, 1};
    const double redsBack[] = {0, 1}, bluesBack[] = {1, 0};
    const TriColorSet colors{reds, greens, blues, 1, 2}, back{redsBack, greens, bluesBack, 1, 2};
    const Ends line{{0.5, 0.5, 0}, {4.5, 0.5, 0}}, cut{{-4.5, 0.5, 0}, {5.5, 0.5, 0}};
    const TestBuffer buffer(5, 2);
    buffer->drawLineInterp(buffer, &line[0], &line[1], &colors, 1);
    // Channels are truncated: three quarters of 255 is 191.25, hence bf, and a quarter gives 3f.
    EXPECT_EQ(pixels(buffer), "ff0000 bf003f 7f007f 3f00bf 0000ff");
    buffer.clear();
    buffer->drawLineInterp(buffer, &line[1], &line[0], &back, 1);
    EXPECT_EQ(pixels(buffer), "ff0000 bf003f 7f007f 3f00bf 0000ff");

    // Cut at both borders, at half and at nine tenths of its way.
    for (bool reversed : {false, true}) {
        buffer.clear();
        buffer->drawLineInterp(buffer, &cut[reversed], &cut[!reversed], reversed ? &back : &colors, 1);
        // The colours must be those of the whole line, a tenth of the way a pixel: red falls from
        // 7f to 19. A new blend over the visible part would run from ff to 00.
        EXPECT_EQ(pixels(buffer), "7f007f 660099 4c00b2 3300cb 1900e5") << reversed;
    }
    buffer.clear();
    // Both ends are the same point but have different colours, and nothing is drawn.
    buffer->drawLineInterp(buffer, &line[0], &line[0], &colors, 1);
    EXPECT_EQ(buffer.pixel(0, 0), 0u);
}

TEST(LineInterpIndex, LooksEachPixelUp) {
    const Ends line{{0.5, 0.5, 0}, {5.5, 0.5, 0}};
    // From row 0 to 2 over six pixels the step is 0.4, and truncating gives rows 0 0 0 1 1 2. Rows
    // outside the table are held to its first and last, and NaN draws nothing.
    const struct {
        double atA, atB;
        const char* picture;
    } cases[] = {
        {0, 2, "RRRGGB\n"},    {2, 0, "BGGRRR\n"},   {2.9, 2.9, "BBBBBB\n"},
        {-7, 1e9, "RBBBBB\n"}, {NAN, 1, "......\n"}, {1, NAN, "......\n"},
    };
    for (const auto& c : cases) {
        TestBuffer buffer(6, 1);
        // The channels lie one after another, length numbers each. With three rows instead of
        // four, green starts at number 3, so the colours have to be packed anew.
        buffer.colors.length = 3;
        const double three[] = {1, 0, 0, 0, 1, 0, 0, 0, 1};
        std::copy_n(three, 9, buffer.colors.channels);
        buffer->drawLineInterpIndex(buffer, &line[0], &line[1], c.atA, c.atB, 1);
        EXPECT_EQ(buffer.picture(), c.picture) << c.atA << " to " << c.atB;
    }
}

TEST(LineStyled, RunsItsPatternOnAlongAPolyline) {
    const Ends line{{0.5, 0.5, 0}, {19.5, 0.5, 0}};
    const TestBuffer buffer(20, 2);
    const auto firstRow = [&] { return buffer.picture().substr(0, 20); };
    // Clears the pixels but not the position in the pattern, so successive calls continue the
    // dashes.
    const auto draw = [&](int style, int from, int to) {
        buffer.clear();
        buffer->drawLineStyled(buffer, &line[from], &line[to], &lineStylePatterns[style], red, nullptr, 1);
        return firstRow();
    };
    buffer->resetLineStyle(buffer);
    // Pattern 1 is 4 off and 10 on. The line advances the position by 19 and not 20, since its
    // last pixel is shared with the next line's first; 19 - 14 leaves 5.
    EXPECT_EQ(draw(1, 0, 1), "....RRRRRRRRRR....RR");
    EXPECT_EQ(draw(4, 0, 1), "....................");  // changes nothing
    EXPECT_EQ(draw(1, 0, 1), "RRRRRRRRR....RRRRRRR");  // goes on at position 5
    buffer->resetLineStyle(buffer);
    EXPECT_EQ(draw(1, 1, 0), "RR....RRRRRRRRRR....");  // counts from its first end
    buffer->resetLineStyle(buffer);
    EXPECT_EQ(draw(2, 0, 1), "R....R....R....R....");
    buffer->resetLineStyle(buffer);
    EXPECT_EQ(draw(3, 0, 1), "RRRRRRRRRR....R....R");

    // What is clipped away counts too, so that dashes stay in their places wherever a line is cut.
    const Ends beyond{{-30, 0.5, 0}, {49, 0.5, 0}}, outside{{0, 9, 0}, {14, 9, 0}};
    // The border pixel where the line enters lies 30 from the end it starts at, and 30 is 2 into
    // the pattern of 14: two more off, then ten on. The line outside is 14 long, one whole
    // pattern, so it leaves the dashes where they were.
    for (int from : {0, 1}) {
        buffer->resetLineStyle(buffer);
        buffer->drawLineStyled(buffer, &outside[0], &outside[1], &lineStylePatterns[1], red, nullptr, 1);
        buffer.clear();
        buffer->drawLineStyled(buffer, &beyond[from], &beyond[1 - from], &lineStylePatterns[1], red, nullptr, 1);
        EXPECT_EQ(firstRow(), from ? "RRRR....RRRRRRRRRR.." : "..RRRRRRRRRR....RRRR");
        // The 79 steps of the long line end at position 9, so five pixels are still on.
        EXPECT_EQ(draw(1, 0, 1).substr(0, 10), "RRRRR....R");
    }
    buffer->resetLineStyle(buffer);
}

TEST(LineStyled, AllPassesOfAWideLineStartAlike) {
    const TestBuffer buffer(8, 3);
    const Ends line{{0.5, 1.5, 0}, {7.5, 1.5, 0}};
    buffer->resetLineStyle(buffer);
    // Row 0 colours the dashes, and NaN in place of a second row leaves the gaps unpainted.
    buffer->drawLineStyledIndex(buffer, &line[0], &line[1], &lineStylePatterns[1], 0, NAN, 3);
    EXPECT_EQ(buffer.picture(), rows({"....RRRR", "....RRRR", "....RRRR"}));
    // Goes on at position 7: seven pixels on, then a gap that leaves the red of column 7. That
    // pixel is character 16 of the picture, as a row takes 9.
    buffer->drawLineStyled(buffer, &line[0], &line[1], &lineStylePatterns[1], green, nullptr, 1);
    EXPECT_EQ(buffer.picture(), rows({"....RRRR", "GGGGGGG.", "....RRRR"}).replace(16, 1, "R"));
    buffer->resetLineStyle(buffer);
}

TEST(LineStyled, KeepsItsDashesWhereItIsClipped) {
    const zkrect window = {10, 10, 30, 50};
    const Ends lines[] = {
        {{2.5, 20.5, 0}, {57.5, 20.5, 0}}, {{5.5, 2.5, 0}, {40.5, 37.5, 0}}, {{20, 38, 0}, {20, 1, 0}}};
    for (const Ends& line : lines)
        for (int16_t width : {1, 4, 9}) {
            const TestBuffer whole(60, 40), clipped(60, 40);
            RenderBufferSetClipRect(clipped, &window);
            for (const TestBuffer* buffer : {&whole, &clipped}) {
                (*buffer)->resetLineStyle(*buffer);
                (*buffer)->drawLineStyled(*buffer, &line[0], &line[1], &lineStylePatterns[1], red, nullptr, width);
            }
            // The comparison stays inside the window and allows one differing pixel for a line and
            // width.
            int differences = 0;
            for (int y = window.top; y < window.bottom; ++y)
                for (int x = window.left; x < window.right; ++x)
                    differences += whole.pixel(x, y) != clipped.pixel(x, y);
            EXPECT_LE(differences, 1) << "from " << line[0].x << ' ' << line[0].y << ", width " << width;
        }
}

// ---- Lit lines ----

// A white light straight above; edges that face up get full light, others only the ambient quarter.
struct LitScene {
    Color_tag white{};
    RenderLight light{{0, 0, 1}, &white, 0};
    RenderMaterial material{0, RenderMaterial::reverselit, 0.25, 0.75, 0, 1, 10};
    RenderViewInfo view{&white, {0, 0, 1}, 0};
    RenderLightList lights{&light, 1};
    // The normal turns from straight up at the first end to sideways at the second, so brightness
    // falls from 0.25 + 0.75 to 0.25 along the line. The third entries stay empty, as a line has
    // two ends.
    LitPrimitiveGeometry geometry{{{0, 0, 0}, {1, 0, 0}, {}}, {{0, 0, 1}, {1, 0, 0}, {}}, {0, 0, 1}};
    Ends ends{{0.5, 0.5, 0}, {4.5, 0.5, 0}};

    LitScene() { white.red = white.green = white.blue = 1; }
};

TEST(LitLines, FollowTheLightingMode) {
    constexpr double gray[] = {1, 1, 1}, halves[] = {0.5, 0.5};
    const TriColorSet halfWhite{halves, halves, halves, 1, 2};
    using Draw = std::function<void(const TestBuffer&, const LitScene&, const TriVertex*, const TriVertex*, int16_t)>;
    // Mode 0 leaves the colour alone. Mode 1 lights once with the mean normal, 45 degrees from the
    // light: 0.25 + 0.75 * 0.707 is 0.78, or c6; blended colours stay unlit there. Mode 2 lights
    // the ends and blends, 30 hexadecimal a pixel from ff to 3f. Mode 3 turns the normal pixel by
    // pixel and so reaches c6 in the middle.
    const struct {
        const char* name;
        Draw draw;
        const char* expected[4];  // by lighting mode: the channels of the five pixels, all three alike
    } cases[] = {
        {"flat",
         [&](const TestBuffer& b, const LitScene& s, const TriVertex* from, const TriVertex* to, int16_t width) {
             b->drawLitLineFlat(b, from, to, gray, width, &s.geometry, &s.material, &s.view, &s.lights);
         },
         {"ff ff ff ff ff", "c6 c6 c6 c6 c6", "ff cf 9f 6f 3f", "ff f5 c6 7c 3f"}},
        {"blended",
         [&](const TestBuffer& b, const LitScene& s, const TriVertex* from, const TriVertex* to, int16_t width) {
             b->drawLitLineInterp(b, from, to, &halfWhite, width, &s.geometry, &s.material, &s.view, &s.lights);
         },
         {"7f 7f 7f 7f 7f", "7f 7f 7f 7f 7f", "7f 67 4f 37 1f", "7f 7a 63 3e 1f"}},
        {"table rows",
         [&](const TestBuffer& b, const LitScene& s, const TriVertex* from, const TriVertex* to, int16_t width) {
             b->drawLitLineInterpIndex(b, from, to, 3, 3, width, &s.geometry, &s.material, &s.view, &s.lights);
         },
         {"ff ff ff ff ff", "c6 c6 c6 c6 c6", "ff cf 9f 6f 3f", "ff f5 c6 7c 3f"}},
        {"dashed",
         [&](const TestBuffer& b, const LitScene& s, const TriVertex* from, const TriVertex* to, int16_t width) {
             b->resetLineStyle(b);
             b->drawLitLineStyled(b, from, to, &lineStylePatterns[2], gray, nullptr, width, &s.geometry, &s.material,
                                  &s.view, &s.lights);
         },
         {"ff 00 00 00 00", "c6 00 00 00 00", "ff 00 00 00 00", "ff 00 00 00 00"}},
    };
    for (const auto& c : cases)
        for (int mode = 0; mode < 4; ++mode)
            for (int width : {1, 2}) {
                LitScene scene;
                scene.material.lightingMode = mode;
                const TestBuffer buffer(5, 2);
                scene.ends[0].y = scene.ends[1].y = 1.5;
                c.draw(buffer, scene, &scene.ends[0], &scene.ends[1], static_cast<int16_t>(width));
                std::string channels;
                for (int x = 0; x < 5; ++x) {
                    char one[16];
                    // Row 1 for width 1 and row 0 for width 2, because a second row of pixels goes
                    // above the first and has to be lit alike.
                    std::snprintf(one, sizeof one, "%s%02x", x ? " " : "", buffer.pixel(x, 2 - width) & 255);
                    channels += one;
                }
                EXPECT_EQ(channels, c.expected[mode]) << c.name << ", mode " << mode << ", width " << width;
            }
}

TEST(LitLines, OfOneColorShowAsPointsExceptByThePixel) {
    for (int mode = 0; mode < 4; ++mode) {
        LitScene scene;
        scene.material.lightingMode = mode;
        const TestBuffer buffer(2, 1);
        buffer->drawLitLineFlatIndex(buffer, &scene.ends[0], &scene.ends[0], 0, 1, &scene.geometry, &scene.material,
                                     &scene.view, &scene.lights);
        // Modes 2 and 3 blend from end to end and draw nothing for a line without length. Modes 0
        // and 1 need no blend and paint one pixel; mode 1 still takes the mean of the two normals,
        // hence c6.
        const uint32_t expected[] = {0xff0000, 0xc60000, 0, 0};
        EXPECT_EQ(buffer.pixel(0, 0), expected[mode]) << mode;
    }
}

TEST(LitLines, HighlightsOfTableRowsTakeTheLightsOrTheRowsColor) {
    // Ambient and diffuse light give red 0.75, and the highlight of 0.5 takes it past 1, which is
    // limited to ff. Green and blue show the highlight's colour: half of white is 7f, the row's
    // red adds nothing, and the mixture gives 3f.
    const struct {
        double reflectance;
        uint32_t pixel;
    } cases[] = {{1, 0xff7f7f}, {0, 0xff0000}, {0.5, 0xff3f3f}};
    for (const auto& c : cases) {
        LitScene scene;
        scene.material = {RenderMaterial::gouraud, RenderMaterial::reverselit, 0.25, 0.5, 0.5, c.reflectance, 10};
        const TestBuffer buffer(5, 1);
        buffer->drawLitLineInterpIndex(buffer, &scene.ends[0], &scene.ends[1], 0, 0, 1, &scene.geometry,
                                       &scene.material, &scene.view, &scene.lights);
        EXPECT_EQ(buffer.pixel(0, 0), c.pixel) << c.reflectance;
    }
}

}  // namespace
