/*
 * Lays out short texts as glyph runs and checks the order, form, width and pixels that come out.
 * The fixture holds one font, which layOutRun turns into clusters and glyphs; runMask then makes
 * pixels of a run, and measureRun must agree with the run's advance. Expected results are written
 * as code points, so the tests hold whichever font is installed under a family name.
 */
#include "platform/window/text/shaping.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "platform/window/text/fonts.h"

namespace {

struct Shaping : testing::Test {
    dqFont named;
    DeviceFont* font = uiGetDeviceFont(nullptr, &named);
    // The characters of each cluster, from left to right
    std::string drawn(std::string_view text) const {
        const GlyphRun run = layOutRun(font, text, 0);
        EXPECT_EQ(run.text, text);
        std::string order;
        for (const GlyphCluster& cluster : run.clusters) order += run.text.substr(cluster.start, cluster.bytes) + "|";
        return order;
    }
};

}  // namespace

TEST_F(Shaping, PutsLettersInTheOrderAndFormInWhichTheyAreRead) {
    // In the third text the first letter is Hebrew, so the line runs from right to left and its
    // last character is drawn leftmost, while the digits of 12 keep their order.
    const struct {
        const char *text, *clusters;
    } cases[] = {
        {"plain \u2713", ""},  // not shaped: a glyph for each character
        {"a \u05D0\u05D1\u05D2 b", "a| |\u05D2|\u05D1|\u05D0| |b|"},
        {"\u05D0 12 (a)", ")|a|(| |1|2| |\u05D0|"},
        {"n\u0302x", "n\u0302|x|"},         // a mark belongs to its letter
        {"\u0644\u0627", "\u0644\u0627|"},  // these two are drawn as one
    };
    for (const auto& c : cases) EXPECT_EQ(drawn(c.text), c.clusters) << c.text;

    // An Arabic letter changes its shape with its neighbours: both glyphs of the pair must differ
    // from each other, and the first from the letter standing alone.
    const GlyphRun joined = layOutRun(font, "\u0628\u0628", 0), alone = layOutRun(font, "\u0628", 0);
    EXPECT_NE(joined.glyphs[0].index, alone.glyphs[0].index);
    EXPECT_NE(joined.glyphs[0].index, joined.glyphs[1].index);
}

TEST_F(Shaping, MeasuresWhatItDraws) {
    for (const char* text : {"\u05D0\u05D1 abc", "\u0645\u0631\u062D\u0628\u0627", "x\u0304\u0302", "\u05D0\u0378"}) {
        const GlyphRun level = layOutRun(font, text, 0), turned = layOutRun(font, text, 90);
        EXPECT_GT(level.advance, 0) << text;
        EXPECT_EQ(measureRun(font, text), level.advance) << text;
        ASSERT_EQ(turned.glyphs.size(), level.glyphs.size()) << text;
        for (size_t i = 0; i < level.glyphs.size(); ++i) {
            // A quarter turn carries (dx, dy) to (dy, -dx): 640 to the right becomes -640 in dy.
            EXPECT_EQ(turned.glyphs[i].dy, -level.glyphs[i].dx) << text;
            EXPECT_EQ(turned.glyphs[i].dx, level.glyphs[i].dy) << text;
        }
    }
}

TEST_F(Shaping, DrawsAWordAlikeInAllItsSpellings) {
    const std::vector<std::string> spellings[] = {
        {"VATÉ", "VATE\u0301"},
        {"Việt", "Vie\u0323\u0302t", "Vie\u0302\u0323t", "Vi\u00EA\u0323t"},
        {"Å", "A\u030A", "\u212B"},
        {"\u05E9\u05C1", "\uFB2A"},
        {"\u0439", "\u0438\u0306"},
        {"\uD55C\uAE00", "\u1112\u1161\u11AB\u1100\u1173\u11AF"},
        {"\u304C", "\u304B\u3099"},
        {"VAT", "VA\u200BT", "\uFEFFVAT", "VA\u00ADT", "VAT\uFE0F"},  // with marks that are invisible
    };
    for (const char* family : {"Helvetica", "Times"})
        for (const auto& words : spellings) {
            named.setName(family);
            DeviceFont* drawn = uiGetDeviceFont(nullptr, &named);
            const TextMask usual = runMask(layOutRun(drawn, words[0], 0));
            // Without this, two empty masks would pass as equal.
            EXPECT_FALSE(usual.coverage.empty()) << words[0];
            for (const std::string& word : words) {
                EXPECT_TRUE(runMask(layOutRun(drawn, word, 0)).coverage == usual.coverage) << family << " " << word;
                EXPECT_EQ(measureRun(drawn, word), measureRun(drawn, words[0])) << family << " " << word;
            }
        }
}

TEST_F(Shaping, ReordersForToolkitsThatCannot) {
    EXPECT_EQ(inVisualOrder("plain"), "plain");
    EXPECT_EQ(inVisualOrder("a \u05D0\u05D1"), "a \u05D1\u05D0");
    EXPECT_EQ(inVisualOrder("\u0644\u0627"), "\uFEFB");
    EXPECT_EQ(inVisualOrder("re\u0301sume\u0301"), "résumé");
    EXPECT_EQ(inVisualOrder("\u2764\uFE0F"), "\u2764");
}
