// The arithmetic of sliders and the wrapping of static text.
#include <gtest/gtest.h>

#include <cmath>

#include "peers/native/controls/slider_scale.h"
#include "peers/native/controls/word_wrap.h"

using namespace qv::native;

// Checks the integer arithmetic of slider positions and the breaking of text into lines without a
// widget: values go to positions and back, and a predicate that counts bytes stands in for a font.
TEST(SliderScale, SpreadsItsStepsOverTheIntegers) {
    const SliderScale scale(0, 1, {0.01, 0.1});
    // The 100 steps and a page of 10 take 110 increments, and one is left to spare: 2147483647 /
    // 111 = 19346699, and 110 * 19346699 = 2128136890 still fits an int.
    const int increment = 2147483647 / 111;
    EXPECT_EQ(scale.increment(), increment);
    EXPECT_EQ(scale.page(), 10 * increment);
    EXPECT_EQ(scale.maximum(), 110 * increment);
    EXPECT_DOUBLE_EQ(scale.valueAt(increment), 0.01);
    for (int step = 0; step <= 100; ++step) EXPECT_EQ(scale.positionOf(step / 100.0), step * increment) << step;
    EXPECT_EQ(scale.positionOf(NAN), 0);
}

TEST(SliderScale, ReachesBothEndsWithAnySteps) {
    for (const double max : {7.0, 1.7e308})
        for (const Real_point step : {Real_point{0, 1}, {1e-300, 1e-300}, {1, INFINITY}, {0.3, 1e300}, {1, 1e-300}}) {
            const SliderScale scale(-max, max, step);
            SCOPED_TRACE(testing::Message() << max << " in steps of " << step.x << " and " << step.y);
            EXPECT_GE(std::min(scale.increment(), scale.page()), 1);
            // Added in 64 bits, as a sum beyond the limit would overflow an int before it could be
            // compared.
            EXPECT_LE(int64_t(scale.lastPosition()) + scale.page(), 2147483647);
            EXPECT_EQ(scale.valueAt(scale.positionOf(-max)), -max);
            EXPECT_EQ(scale.valueAt(scale.positionOf(max)), max);
            EXPECT_NEAR(scale.valueAt(scale.positionOf(0)) / max, 0, 0.01);
        }
}

TEST(WordWrap, BreaksAtBlanksOrElseBetweenCharacters) {
    using Lines = std::vector<std::string_view>;
    const auto within = [](size_t bytes) { return [bytes](std::string_view line) { return line.size() <= bytes; }; };
    EXPECT_EQ(wrapWords("one two   three", within(7), 9), (Lines{"one two", "three"}));
    EXPECT_EQ(wrapWords("  a abcdefg", within(5), 9), (Lines{"  a", "abcde", "fg"}));
    // Where nothing fits, each line still takes one whole character, two bytes for ü and three for
    // €.
    EXPECT_EQ(wrapWords("ü€", within(0), 9), (Lines{"ü", "€"}));
    // The last argument limits the number of lines, so c is dropped.
    EXPECT_EQ(wrapWords("a b c", within(1), 2), (Lines{"a", "b"}));
}
