/*
 * Draws, measures and captures text through a window and compares the results with each other, so
 * hardly any expected pixel is written down. A TextWindow sets a font and a pen position, the wm_
 * calls draw into its buffer, and inkOf reads that buffer back as a bounding box and a count.
 * Later tests go below the window: they convert font units, build a small font in memory, and
 * check fallback fonts, synthetic styles, the font cache and the warning hook.
 */
#include "platform/window/text/fonts.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <utility>

#include "platform/core/core.h"
#include "platform/window/text/font_files.h"
#include "platform/window/text/glyphs.h"
#include "tests/platform/window/test_window.h"
#include "tests/support/scratch_folder.h"

namespace {

// The pen stands in the middle of the window, so text turned or aligned in any direction has room
// on each side and is not clipped before it is measured.
constexpr int width = 300, height = 260, anchorX = 150, anchorY = 130;

dqFont font(const char* name, double size, int units = dqFont::points) {
    dqFont made;
    made.setName(name);
    made.setUnits(units);
    made.setSize(size);
    return made;
}

struct Ink {
    // The box starts inside out, so the first pixel with ink sets its four sides. Without ink it
    // stays that way, with right below left and a count of 0.
    int left = width, top = height, right = -1, bottom = -1, count = 0;
};
Ink inkOf(WinRec* window) {
    Ink ink;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (wm_ReadPixel(window, x, y) != 0xffffff) {
                ink.left = std::min(ink.left, x);
                ink.right = std::max(ink.right, x);
                ink.top = std::min(ink.top, y);
                ink.bottom = std::max(ink.bottom, y);
                ++ink.count;
            }
    return ink;
}

struct TextWindow : TestWindow {
    TextWindow() : TestWindow(width, height) {
        dqFont helvetica = font("Helvetica", 20);
        wm_SetWindowFont(window, &helvetica);
        wm_MoveTo(window, anchorX, anchorY);
    }
    void clear() const {
        // The fields of a zkrect run top, left, bottom, right, hence height before width.
        const zkrect all = {0, 0, height, width};
        wm_EraseRect(window, &all);
    }
};

TEST(Text, ExtentHoldsWhatIsDrawnHoweverItIsTurnedAndAligned) {
    TextWindow test;
    for (int degrees : {0, 90, 180, 270, 45, -30})
        for (int h = H_LEFT; h <= H_RIGHT; ++h)
            for (int v = V_TOP; v <= V_BOTTOM; ++v) {
                // inkOf reads the whole buffer, so ink left over from the previous alignment would
                // widen the box.
                test.clear();
                wm_SetTextRotation(test.window, degrees);
                wm_SetTextAlignment(test.window, h, v);
                zkrect extent;
                // The extent is relative to the pen position, which is why anchorX and anchorY are
                // added to it below.
                wm_GetTextExtent(test.window, "HgxM", &extent);
                wm_DrawString(test.window, "HgxM");
                const Ink ink = inkOf(test.window);
                const auto where = testing::Message() << degrees << " degrees, alignment " << h << "," << v;
                EXPECT_GT(ink.count, 100) << where;
                // Inside, and not far inside: side bearings and the room above capitals are all that may be left over.
                EXPECT_GE(ink.left, anchorX + extent.left - 1) << where;
                EXPECT_LE(ink.right, anchorX + extent.right + 1) << where;
                EXPECT_GE(ink.top, anchorY + extent.top - 1) << where;
                EXPECT_LE(ink.bottom, anchorY + extent.bottom + 1) << where;
                EXPECT_LE(ink.left, anchorX + extent.left + 14) << where;
                EXPECT_GE(ink.right, anchorX + extent.right - 14) << where;
            }
}

TEST(Text, CapitalsStandOnTheBaselineAndReachTheCapHeight) {
    TextWindow test;
    wm_DrawString(test.window, "HE");
    const Ink ink = inkOf(test.window);
    // The baseline itself is the first row beneath the letters: with the pen at 130, the lowest
    // ink is in row 129.
    EXPECT_EQ(ink.bottom, anchorY - 1);
    EXPECT_NEAR(ink.top, anchorY - wm_StringCapHeight(test.window), 1);
    EXPECT_EQ(wm_LineSpacing(test.window), wm_StringHeight(test.window) + wm_StringDescent(test.window));
}

TEST(Text, DigitsFitIntoTheirLineAtAnySize) {
    TextWindow test;
    // Steps of a third of a point reach sizes that are no whole number of pixels, where rounding
    // the height down would cut off the round tops of digits.
    for (double size = 5; size < 16; size += 1. / 3) {
        test.clear();
        dqFont helvetica = font("Helvetica", size);
        wm_SetWindowFont(test.window, &helvetica);
        wm_DrawString(test.window, "0369");
        EXPECT_GE(inkOf(test.window).top, anchorY - wm_StringHeight(test.window)) << size << " points";
    }
}

TEST(Text, WidthsGrowWithTheSizeAlone) {
    TextWindow test;
    dqFont small = font("Times", 10), large = font("Times", 100);
    wm_SetWindowFont(test.window, &small);
    const int narrow = wm_StringWidth(test.window, "The quick brown fox");
    wm_SetWindowFont(test.window, &large);
    // narrow is a whole number of pixels, so an error of half a pixel in it becomes 5 when
    // multiplied by 10. The tolerance of 6 leaves room for that and for the rounding of the large
    // width.
    EXPECT_NEAR(wm_StringWidth(test.window, "The quick brown fox"), 10 * narrow, 6);
    // The third argument is the resolution in dots per inch. 960 is ten times the 96 of the
    // window, so 10 points here are as many pixels as 100 points there.
    PixelTarget page(100, 100, 960);
    wm_SetWindowFont(test.window, &small);
    wm_PushTarget(test.window, &page);  // the font follows the target's resolution without being set again
    EXPECT_NEAR(wm_StringWidth(test.window, "The quick brown fox"), 10 * narrow, 6);
    wm_PopTarget(test.window);
    EXPECT_EQ(wm_StringWidth(test.window, "The quick brown fox"), narrow);
}

TEST(Text, BytesThatAreNotUtf8CountAsLatin1) {
    TextWindow test;
    // A byte that does not belong to a valid sequence becomes the Latin-1 character of the same
    // number: a lone C3 is U+00C3, which is C3 83 in UTF-8. The last two cases have the shape of
    // UTF-8 but are an overlong form and a value beyond U+10FFFF, so their bytes count one by one.
    const struct {
        const char *text, *same;
    } cases[] = {
        {"\xE9t\xE9", "\xC3\xA9t\xC3\xA9"},
        {"a\xC3", "a\xC3\x83"},
        {"\xC0\x80", "\xC3\x80\xC2\x80"},
        {"\xF4\x90\x80\x80", "\xC3\xB4\xC2\x90\xC2\x80\xC2\x80"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(wm_StringWidth(test.window, c.text), wm_StringWidth(test.window, c.same)) << c.same;
    EXPECT_GT(wm_StringWidth(test.window, "\xF0\x9F\x98\x80"),
              0);  // even if no installed font has it, something is shown
    EXPECT_EQ(wm_StringWidth(test.window, ""), 0);
    EXPECT_EQ(wm_StringWidth(test.window, nullptr), 0);
    // Without a window there is still a font to measure with.
    EXPECT_GT(wm_StringWidth(nullptr, "screen"), 0);
}

// Whether some pixel without ink is enclosed by ink.
static bool hasHole(const TextMask& mask) {
    // Ink counts as reached from the start. The flood then enters from the four edges, and a pixel
    // that is still 0 afterwards can't be reached from outside, so it lies in a hole.
    std::vector<uint8_t> reached = mask.coverage;
    // The lambda gets itself as a parameter because it can't name itself while it is being
    // defined. The recursion may go as deep as the mask has blank pixels, which suits small
    // glyphs.
    const auto flood = [&](auto& self, int x, int y) -> void {
        // The bounds are tested before the index is used, and exchange marks the pixel while
        // testing it, so no pixel is spread from twice. Steps go sideways and up or down but not
        // diagonally: ink that touches only at corners still closes a ring.
        if (x < 0 || x >= mask.width || y < 0 || y >= mask.height || std::exchange(reached[y * mask.width + x], 1))
            return;
        for (const int step : {-1, 1}) self(self, x + step, y), self(self, x, y + step);
    };
    for (int x = 0; x < mask.width; ++x) flood(flood, x, 0), flood(flood, x, mask.height - 1);
    for (int y = 0; y < mask.height; ++y) flood(flood, 0, y), flood(flood, mask.width - 1, y);
    return std::ranges::count(reached, 0) > 0;
}

TEST(Text, SmallDigitsWithoutGreysStayClosedAndWithinTheirColumns) {
    TextWindow test;
    for (double size = 5; size < 12; size += 0.5) {
        dqFont helvetica = font("Helvetica", size);
        for (const char* digit : {"0", "8"})
            for (const int degrees : {0, 90}) {
                const GlyphRun run = layOutRun(uiGetDeviceFont(test.window, &helvetica), digit, degrees);
                const TextMask grey = runMask(run), plain = runMask(run, Shades::blackAndWhite);
                EXPECT_TRUE(hasHole(plain)) << digit << " at " << size << " points, " << degrees << " degrees";
                // The columns are compared for upright text only; for turned digits it is enough
                // that the hole stays open.
                if (degrees != 0) continue;
                // The black and white form may be narrower than the grey one but may not stick out
                // on either side, or neighbouring digits would run into each other.
                EXPECT_GE(plain.left, grey.left) << size;
                EXPECT_LE(plain.left + plain.width, grey.left + grey.width) << size;
            }
    }
}

TEST(Text, XorTwiceRestoresAndBitmapShowsTheSamePixels) {
    TextWindow test;
    const Color_tag white = {1, 1, 1, 0, 0, 0}, red = {1, 0, 0, 0, 0, 0};
    wm_SetFGColorPtr(test.window, &red);
    // The background colour is part of the XOR: the pen is combined with white, so red text on a
    // white window shows as plain red, and drawing it again gives white.
    wm_SetDrawMode(test.window, DRAW_XOR, &white);
    wm_SetTextAlignment(test.window, H_CENTER, V_MIDDLE);
    wm_SetTextRotation(test.window, 30);
    wm_DrawString(test.window, "ffAV");
    // The bitmap takes its angle as an argument, and it must equal the rotation set above for the
    // pixels to match.
    Bump_tag* bump = wm_DrawStringIntoBitmap(test.window, "ffAV", 30);
    ASSERT_TRUE(bump);
    int x, y, w, h, set = 0;
    // The offsets are the place of the pen inside the bitmap, so its top left pixel lies at
    // (anchorX - x, anchorY - y) in the window.
    GetBumpOffsets(bump, &x, &y);
    GetBumpSize(bump, &w, &h);
    for (int row = 0; row < h; ++row)
        for (int col = 0; col < w; ++col) {
            const bool on = GetBumpData(bump)[row * w + col];
            set += on;
            ASSERT_EQ(wm_ReadPixel(test.window, anchorX - x + col, anchorY - y + row), on ? 0xff0000u : 0xffffffu)
                << col << "," << row;
        }
    DestroyBump(bump);
    // The loop has looked inside the bitmap only. Equal counts show that the window has no ink
    // outside it.
    EXPECT_EQ(inkOf(test.window).count, set);
    EXPECT_GT(set, 50);
    wm_DrawString(test.window, "ffAV");
    EXPECT_EQ(inkOf(test.window).count, 0);
    EXPECT_FALSE(wm_DrawStringIntoBitmap(test.window, "", 0));
}

TEST(Fonts, UnitsChangeWithoutChangingTheSize) {
    dqFont f = font("Helvetica", 36);
    f.setUnits(dqFont::inches);
    // 36 points at 72 to the inch are half an inch.
    EXPECT_NEAR(f.getSize(), 0.5, 1e-12);
    f.setUnits(dqFont::centimeters);
    // An inch counts as 2.53807 centimetres here; the tolerance is too small for 2.54 to pass.
    EXPECT_NEAR(f.getSize(), 2.53807 / 2, 1e-12);
    f.setUnits(dqFont::pixels);
    // 36 points are 36 * 96 / 72 = 48 pixels.
    EXPECT_NEAR(f.getSize(), 48, 1e-9);
    f.setHeightReference(480, nullptr);
    f.setUnits(dqFont::normalized);
    // 48 pixels of a reference height of 480 are 0.1. With the reference doubled to 960, the same
    // 0.1 means 96 pixels, or 72 points.
    EXPECT_NEAR(f.getSize(), 0.1, 1e-12);
    EXPECT_FALSE(f.getHeightIndependentOfReference());
    f.setHeightReference(960, nullptr);
    EXPECT_NEAR(f.getPointSize(), 72, 1e-9);

    dqFont early = font("Helvetica", 36);
    // There is no reference yet to divide by. The size must be kept until one is set, and from
    // then on follow the reference as above.
    early.setUnits(dqFont::normalized);
    early.setHeightReference(480, nullptr);
    EXPECT_NEAR(early.getPointSize(), 36, 1e-9) << "converted before the reference was known";
    early.setHeightReference(960, nullptr);
    EXPECT_NEAR(early.getPointSize(), 72, 1e-9);
}

// A font of one glyph without an outline, which stands for the character and is said to have colours.
std::string colorFont(char32_t character) {
    // Writes the highest byte first, as font files need: number(2, 0x409) gives the bytes 04 and
    // 09.
    const auto number = [](int bytes, uint32_t value) {
        std::string text;
        while (bytes-- > 0) text += static_cast<char>(value >> 8 * bytes);
        return text;
    };
    const auto words = [&](std::initializer_list<uint32_t> values) {
        std::string text;
        for (const uint32_t value : values) text += number(2, value);
        return text;
    };
    // The tables stand in the order of their tags, capitals before small letters, as the directory
    // of a font file requires. A new table has to be put in its place.
    const std::pair<std::string, std::string> tables[] = {
        {"COLR", words({0, 1, 0, 14, 0, 20, 1, 1, 0, 1, 1, 0})},
        {"CPAL", words({0, 1, 1, 1, 0, 14, 0, 0, 0})},
        {"cmap", words({0, 1, 3, 10, 0, 12, 12, 0, 0, 28, 0, 0, 0, 1}) + number(4, character) + number(4, character) +
                     number(4, 1)},
        {"glyf", words({0})},
        {"head",
         words({1, 0, 1, 0, 0, 0, 0x5F0F, 0x3CF5, 0, 1000, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1000, 1000, 0, 8, 2, 0, 0})},
        {"hhea", words({1, 0, 800, 200, 0, 1000, 0, 0, 1000, 1, 0, 0, 0, 0, 0, 0, 0, 1})},
        {"hmtx", words({1000, 0, 0})},
        {"loca", words({0, 0, 0})},
        {"maxp", words({1, 0, 2, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0})},
        {"name", words({0, 1, 18, 3, 1, 0x409, 1, 8, 0, 'C', 'o', 'l', 'r'})},
    };
    std::string directory = words({1, 0, std::size(tables), 0, 0, 0}), contents;
    for (const auto& [tag, data] : tables) {
        // Offsets count from the start of the file: 12 bytes of header and 16 for each of the ten
        // entries put the first table at 172. It is 24 bytes long, so the second starts at 196.
        // The length is written without the padding.
        directory +=
            tag + number(4, 0) + number(4, 12 + 16 * std::size(tables) + contents.size()) + number(4, data.size());
        // Fills up to a multiple of four. The negated size wraps around as an unsigned number, so
        // 2 bytes of data get 2 zeros and 24 get none.
        contents += data + std::string(-data.size() % 4, '\0');
    }
    return directory + contents;
}

TEST(Fonts, AFontWithPicturesInPlaceOfOutlinesIsNotUsed) {
    const ScratchFolder folder;
    constexpr char32_t character = 0x10FFFD;  // in no other font
    folder.write("pictures.ttf", colorFont(character));
    addFontFolder((folder / "").c_str());
    dqFont helvetica = font("Helvetica", 20);
    const GlyphRun run = layOutRun(uiGetDeviceFont(nullptr, &helvetica), encodeUtf8({&character, 1}), 0);
    // The font in the folder has the character but nothing to draw for it. If it were chosen the
    // mask would be empty, so some ink shows that something else stands in.
    EXPECT_FALSE(runMask(run).coverage.empty());
}

TEST(Fonts, WhatStandsInForAFontDoesNotDependOnEarlierTexts) {
    // Made directly and not through uiGetDeviceFont, which may hand out the same font twice. The
    // two must be separate objects for one to have a past that the other lacks.
    const std::unique_ptr<DeviceFont> fresh(makeDeviceFont("Helvetica", 1, 0, 1280)),
        used(makeDeviceFont("Helvetica", 1, 0, 1280));
    layOutRun(used.get(), "\U0001D400", 0);  // only a font with serifs has it
    EXPECT_TRUE(runMask(layOutRun(used.get(), "ế", 0)).coverage == runMask(layOutRun(fresh.get(), "ế", 0)).coverage);
}

TEST(Fonts, AFamilyWithASingleStyleIsEmboldenedAndSlanted) {
    dqFont symbol = font("Symbol", 20);
    // Changes the shared symbol font, so weight and angle are both set on each call and nothing
    // carries over from the one before.
    const auto ink = [&](int weight, int angle) {
        symbol.setWeight(weight);
        symbol.setAngle(angle);
        return runMask(layOutRun(uiGetDeviceFont(nullptr, &symbol), "\u03B2", 0)).coverage;
    };
    const std::vector<uint8_t> plain = ink(1, 0);
    for (const int weight : {2, 3}) EXPECT_NE(ink(weight, 0), plain) << weight;
    for (const int angle : {1, 2}) EXPECT_NE(ink(1, angle), plain) << angle;
}

TEST(Fonts, AReplacedCacheLeavesNoDeadFontInAWindow) {
    TextWindow test;
    Set_tag* cache = utCreateSet();
    wm_SetFontCache(test.window, cache);
    const int before = wm_StringWidth(test.window, "text");
    dqFont other = font("Courier", 8);
    // This puts a device font into the window without a name, so the window holds a pointer into
    // the cache that is about to be emptied.
    wm_SetUnadjWindowFont(test.window, uiGetDeviceFont(test.window, &other));
    EXPECT_NE(wm_StringWidth(test.window, "text"), before);
    EXPECT_EQ(utGetSetCount(cache), 2);
    // The fonts go first and the set that lists them second. After this the window may not touch
    // the Courier font it was given.
    uiDestroyDeviceFontCache(cache);
    utDestroySet(cache);
    EXPECT_EQ(wm_StringWidth(test.window, "text"), before);  // back to the font that the window was given by name
}

void (*const keepWarning)(const char*, const char*) = [](const char*, const char* text) { hookLog += text; };

TEST(Fonts, AMissingFamilyIsReportedOnce) {
    TextWindow test;
    dqSetWarningHook(keepWarning);
    for (const double size : {10, 20}) {
        dqFont unknown = font("No Such Family", size);
        wm_SetWindowFont(test.window, &unknown);
        EXPECT_GT(wm_StringWidth(test.window, "x"), 0);
    }
    // Taken out before the log is checked, so that warnings from later tests do not end up in
    // hookLog.
    dqSetWarningHook(nullptr);
    const std::string log = takeLog();
    EXPECT_EQ(log.find("Font 'No Such Family' is not available"), 0u) << log;
    // The last "Font" is also the first, so the two sizes of the family led to one message.
    EXPECT_EQ(log.rfind("Font"), 0u) << log;
}

}  // namespace
