// Host arrays to internal values and back.
#include "object_model/values/conversion.h"

#include <cerrno>
#include <climits>
#include <cmath>

#include "tests/object_model/test_classes.h"

namespace {

// Each test has its own frame, which lives until the test ends. Arrays made in a loop therefore
// pile up until then and need no release in between.
class ValueConversion : public testing::Test {
protected:
    dqCallFrame frame;  // frees the arrays
};

// The converter is a template argument, so every instance has the same signature and fits in one
// table, whatever its converter returns.
template <auto Convert>
HostError errorOf(const char* value) {
    // When nothing is thrown the result is an empty HostError, so a conversion that wrongly
    // succeeds fails the comparison.
    try {
        Convert(objectHost().array(value));
    } catch (const Tavrin::QException& e) {
        return {e.identifier(), e.what()};
    }
    return {};
}

// The values of an array in their order, after its size.
std::string shown(dqArray_tag* array) {
    // A row of 0.5 and 2 gives "1x2: 0.5 2", and an empty column gives "0x1:" with no space after
    // the colon.
    std::string text = std::to_string(dqRows(array)) + "x" + std::to_string(dqGetN(array)) + ":";
    for (int i = 0; i < dqCount(array); ++i) {
        char number[40];
        // Ten digits are just enough to show 2147483647 in full; a plain %g would print
        // 2.14748e+09.
        std::snprintf(number, sizeof number, " %.10g", dqReals(array)[i]);
        text += number;
    }
    return text;
}

// Through the internal form.
template <auto ToValue, auto ToArray, auto Free = utFree>
std::string roundTrip(const char* value) {
    // The caller owns the converted value, so it is freed here once its text is taken. Free must
    // suit the type: utFree does for a plain block, while number lists and colours have functions
    // of their own.
    auto* own = ToValue(objectHost().array(value));
    std::string text = shown(ToArray(own));
    Free(own);
    return text;
}

}  // namespace

TEST_F(ValueConversion, GoesThereAndBack) {
    // Integers are cut toward zero and stop at the largest int: 1.9 gives 1, -2.9 gives -2, 1e10
    // gives 2147483647. A list of ints comes back as a column and a list of reals as a row,
    // whichever way it went in. The one-based form adds 1, so [0 4] returns as 1 5. A missing
    // third coordinate becomes 0, and 70000 wraps to 70000 - 65536 = 4464. The text 'r--' holds
    // more than a colour and comes back empty.
    const struct {
        std::string (*trip)(const char*);
        const char *value, *expected;
    } cases[] = {
        {roundTrip<Matrix_to_Nints, NInts_to_Matrix, free_NInts>, "[1.9 -2.9 1e10]", "3x1: 1 -2 2147483647"},
        {roundTrip<Matrix_to_Nints, NInts_oneBased_to_Matrix, free_NInts>, "[0 4]", "2x1: 1 5"},
        {roundTrip<Matrix_to_Nints, NInts_to_Matrix, free_NInts>, "[]", "0x1:"},
        {roundTrip<Matrix_to_NReals, NReals_to_Matrix, free_NReals>, "[0.5; 2]", "1x2: 0.5 2"},
        {roundTrip<Matrix_to_NReals, NReals_to_Matrix, free_NReals>, "[]", "1x0:"},
        {roundTrip<Matrix_to_Rect, Rect_to_Matrix>, "[1.9 2 -3.9 1e300]", "1x4: 1 2 -3 2147483647"},
        {roundTrip<Matrix_to_zevraRect, zevraRect_to_Matrix>, "[1.5; 2; 3; 4]", "1x4: 1.5 2 3 4"},
        {roundTrip<Matrix_to_Real_point, Real_point_to_Matrix>, "[1.5 2]", "1x2: 1.5 2"},
        {roundTrip<Matrix_to_Real_point3, Real_point3_to_Matrix>, "[1 2]", "1x3: 1 2 0"},
        {roundTrip<Matrix_to_Real_point3, Real_point3_to_Matrix>, "[1 2 3]", "1x3: 1 2 3"},
        {roundTrip<Matrix_to_Point, Point_to_Matrix>, "[70000 1]", "1x2: 4464 1"},  // 16 bits a coordinate
        {roundTrip<Matrix_to_IncreasingPair, Real_point_to_Matrix>, "[-1 3]", "1x2: -1 3"},
        {roundTrip<Matrix_to_Color, Color_to_Matrix, destroy_ColorPtr>, "[1 0.5 0]", "1x3: 1 0.5 0"},
        {roundTrip<Matrix_to_Color, Color_to_Matrix, destroy_ColorPtr>, "'r--'", "0x0:"},
    };
    for (const auto& c : cases) EXPECT_EQ(c.trip(c.value), c.expected) << "for " << c.value;
}

TEST_F(ValueConversion, NamesWhatDoesNotFit) {
    // The id column leaves out the common prefix, which is added in the comparison.
    // Matrix_to_GObject reports under the name of Matrix_to_HObject. [0 0] is refused although 0
    // is a valid handle, because one handle is wanted, and [0 17.5] fails on its second element
    // only.
    const struct {
        HostError (*error)(const char*);
        const char *value, *id, *text;
    } cases[] = {
        {errorOf<Matrix_to_Real>, "'a'", "Matrix_to_Real:ExpectedNumeric1", "Value must be numeric"},
        {errorOf<Matrix_to_Real>, "{1}", "Matrix_to_Real:ExpectedNumeric2", "Value must be numeric"},
        {errorOf<Matrix_to_Real>, "[1 2]", "Matrix_to_Real:ExpectedScalar", "Value must be scalar"},
        {errorOf<Matrix_to_int>, "'a'", "Matrix_to_int:ExpectedNumeric", "Value must be numeric"},
        {errorOf<Matrix_to_int>, "[1 2]", "Matrix_to_int:ExpectedScalar", "Value must be a scalar"},
        {errorOf<Matrix_to_Nints>, "[1; 2]", "ExpectedRowVector", "Value must be a row vector"},
        {errorOf<Matrix_to_NReals>, "'ab'", "Matrix_to_NReals:ExpectedNumeric", "Value must be numeric"},
        {errorOf<Matrix_to_NReals>, "[1 2; 3 4]", "ExpectedColumnOrRowVector", "Value must be a column or row vector"},
        {errorOf<Matrix_to_Rect>, "[1 2 3]", "Matrix_to_Rect:Expected4ElementVector",
         "Value must be a 4 element vector"},
        {errorOf<Matrix_to_zevraRect>, "'abcd'", "Matrix_to_zevraRect:ExpectedNumeric", "Value must be numeric"},
        {errorOf<Matrix_to_Real_point>, "1", "Matrix_to_Real_point:Expected2ElementVector",
         "Value must be a 2 element vector"},
        {errorOf<Matrix_to_Real_point3>, "1", "Expected2Or3ElementVector", "Value must be a 2 or 3 element vector"},
        {errorOf<Matrix_to_Point>, "[1 2 3]", "Matrix_to_Point:Expected2ElementVector",
         "Value must be a 2 element vector"},
        {errorOf<Matrix_to_RGBColor>, "'red'", "ValueMustBe3ElementVector",
         "Color value must be a 3 element numeric vector"},
        {errorOf<Matrix_to_Color>, "[1 0]", "ValueMustBe3ElementVector",
         "Color value must be a 3 element numeric vector"},
        {errorOf<Matrix_to_Color>, "[2 0 0]", "BadColorValue",
         "Color value contains NaN, or element out of range 0.0 <= value <= 1.0"},
        {errorOf<Matrix_to_HObject>, "'a'", "Matrix_to_HObject:BadHandle", "Value must be a handle"},
        {errorOf<Matrix_to_HObject>, "[0 0]", "Matrix_to_HObject:BadHandle", "Invalid object handle"},
        {errorOf<Matrix_to_GObject>, "17.5", "Matrix_to_HObject:BadHandle", "Invalid object handle"},
        {errorOf<Matrix_to_HObjectArray>, "'a'", "ExpectedHandle", "Value must be a handle"},
        {errorOf<Matrix_to_HObjectArray>, "{0}", "Matrix_to_HObjectArray:BadHandle1", "Invalid object handle"},
        {errorOf<Matrix_to_HObjectArray>, "[0 17.5]", "Matrix_to_HObjectArray:BadHandle2", "Invalid handle"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.error(c.value), (HostError{std::string("ZEVRA:qv:dt_conv:") + c.id, c.text})) << "for " << c.value;

    // In turn: falling, not comparable, too long, and text of the right length. These errors come
    // from the property code, so their identifier lacks the prefix used above.
    for (const char* value : {"[2 1]", "[0 NaN]", "[1 2 3]", "'ab'"}) {
        EXPECT_EQ(errorOf<Matrix_to_IncreasingPair>(value).identifier, "ZEVRA:qv:propswch:PropertyError") << value;
        // While this object lives, the same bad values give null and no exception. It ends with
        // each pass of the loop, so the check above throws again for the next value.
        qv::PropertyErrorsOff off;
        EXPECT_EQ(Matrix_to_IncreasingPair(objectHost().array(value)), nullptr) << value;
    }
}

TEST_F(ValueConversion, StopsIntegersAtTheirEnds) {
    // The largest int itself is in range and sets no error; only values beyond it give ERANGE. NaN
    // gives INT_MAX too, and EDOM alone tells it from a large number.
    const struct {
        double value;
        int expected, error;
    } cases[] = {
        {3.7, 3, 0},
        {-3.7, -3, 0},
        {2147483647, INT_MAX, 0},
        {1e10, INT_MAX, ERANGE},
        {-1e10, INT_MIN, ERANGE},
        {NAN, INT_MAX, EDOM},
    };
    for (const auto& c : cases) {
        // A successful conversion need not clear errno, so a value left by the row before would
        // spoil the rows that expect 0.
        errno = 0;
        EXPECT_EQ(Matrix_to_int(dqMakeDouble(c.value)), c.expected) << c.value;
        EXPECT_EQ(errno, c.error) << c.value;
    }
}

TEST_F(ValueConversion, OfObjects) {
    // The expression is the command itself, so this makes a new box under the root.
    GObject_tag* box = objectOf("testbox");
    dqArray_tag* handles = dqCreateDoubleMatrix(1, 2, 0);
    // Only the second element is filled in. The first stays 0, which is the handle of the root.
    dqEditReals(handles)[1] = box->handle;
    GObject_tag** objects = Matrix_to_HObjectArray(handles);
    EXPECT_EQ(objects[0]->handle, 0);
    EXPECT_EQ(objects[1], box);
    EXPECT_EQ(Matrix_to_GObject(Handle_to_Matrix(box->handle)), box);
}

TEST_F(ValueConversion, OfText) {
    // 65 is the code of "A", but a number is not taken for text and gives null.
    EXPECT_EQ(Matrix_to_string(dqMakeDouble(65)), nullptr);
    EXPECT_TRUE(MatrixEqualsString(dqMakeText("Auto"), "Auto"));
    EXPECT_FALSE(MatrixEqualsString(dqMakeText("Auto"), "auto"));
    EXPECT_FALSE(MatrixEqualsString(dqMakeDouble(1), "1"));

    // A code above one byte gives two characters, high byte first: 0x4142 is 0x41 "A" and then
    // 0x42 "B". Code 0 gives empty text.
    const struct {
        int code;
        const char* text;
    } characters[] = {{0, ""}, {'a', "a"}, {0x4142, "AB"}};
    for (const auto& c : characters) EXPECT_TRUE(MatrixEqualsString(char_to_Matrix(c.code), c.text)) << c.code;

    // A writable array, since the text is changed in place. Blanks between the letters go as well
    // as those at the ends.
    char text[] = " a\tb \n";
    StripWhiteSpace(text);
    EXPECT_STREQ(text, "ab");
    // The result points at what the abbreviation leaves over, ignoring case: "FIG" leaves "ure" of
    // "Figure". Null counts as an empty abbreviation and leaves the whole word, while text longer
    // than the word gives null.
    EXPECT_STREQ(stringAbbreviates("FIG", "Figure"), "ure");
    EXPECT_STREQ(stringAbbreviates(nullptr, "Figure"), "Figure");
    EXPECT_EQ(stringAbbreviates("Figures", "Figure"), nullptr);
}

TEST_F(ValueConversion, OfKeys) {
    // Codes taken from different parts of the table, so an entry added or dropped in between
    // shifts at least one of them. 35 for "z" fits ten digits followed by the letters.
    const struct {
        const char* name;
        int code;
    } keys[] = {
        {"0", 0},       {"z", 35},      {"f24", 60},   {"home", 82},   {"delete", 84},
        {"pageup", 85}, {"insert", 87}, {"pause", 88}, {"slash", 119},
    };
    for (const auto& key : keys)
        EXPECT_EQ(Matrix_to_EnumStrs_EnumValue(dqMakeText(key.name), &keyNameTable), key.code) << key.name;

    // 0x7 sets all three low bits, so this fixes the order of the names but not which bit stands
    // for which.
    dqArray_tag* modifiers = KeyModifiers_to_Matrix(0x7);
    // Stops the test here when there are fewer, since the lines below read cells 0 to 2.
    ASSERT_EQ(dqCount(modifiers), 3);
    EXPECT_TRUE(MatrixEqualsString(dqCellAt(modifiers, 0), "shift"));
    EXPECT_TRUE(MatrixEqualsString(dqCellAt(modifiers, 1), "control"));
    EXPECT_TRUE(MatrixEqualsString(dqCellAt(modifiers, 2), "alt"));
}

TEST(LineSpec, HasAColorAStyleAndAMarkerInAnyOrder) {
    // The colour is written as one digit each for red, green and blue, and is empty when none is
    // given. "b" alone is blue and black needs "bla" or "k". The longer style wins: "--" is 1, not
    // "-" twice, and "-." is 3, not a line with a point marker. In "red." the point is a marker,
    // number 3.
    const struct {
        const char *text, *color;
        int style, marker;
    } cases[] = {
        // -1: not given
        {"r--o", "100", 1, 1},      {"black:", "000", 2, -1},
        {"bla", "000", -1, -1},     {"blue", "001", -1, -1},
        {"b", "001", -1, -1},       {"bx", "001", -1, 4},
        {"k", "000", -1, -1},       {"Yellow -. Pentagram", "110", 3, 11},
        {"s-", "", 0, 5},           {"red.", "100", -1, 3},
        {"square m", "101", -1, 5}, {"<c", "011", -1, 10},
        {"", "", -1, -1},
    };
    for (const auto& c : cases) {
        Color_tag* color = nullptr;
        // Set to -1 before each call, so that a number left from the row before cannot pass for a
        // result.
        int style = -1, marker = -1;
        EXPECT_TRUE(parseLineSpec(c.text, &color, &style, &marker)) << c.text;
        std::string rgb;
        // A null colour leaves the text empty, which tells "no colour" from black, "000".
        if (color)
            for (double part : {color->red, color->green, color->blue}) rgb += part == 1 ? '1' : '0';
        EXPECT_EQ(rgb, c.color) << c.text;
        EXPECT_EQ(style, c.style) << c.text;
        EXPECT_EQ(marker, c.marker) << c.text;
        destroy_ColorPtr(color);
    }
    // Two colours, two styles, a dash too many, two markers, an unknown letter, a digit, and a
    // tab, which is not skipped as a space is.
    for (const char* text : {"rg", "--:", "---", "ox", "e", "r1", "r\t"}) {
        Color_tag* color = nullptr;
        int style, marker;
        EXPECT_FALSE(parseLineSpec(text, &color, &style, &marker)) << text;
        // Even "rg", which begins with a good colour, leaves the pointer null, so after a failure
        // the caller has nothing to free.
        EXPECT_EQ(color, nullptr) << text;
    }
    int style, marker;
    // A null colour pointer means that no colour is allowed: "r" is then refused, while a style
    // with a marker still passes.
    EXPECT_FALSE(parseLineSpec("r", nullptr, &style, &marker));
    EXPECT_TRUE(parseLineSpec("--o", nullptr, &style, &marker));
}

TEST(DataLimits, OfValues) {
    double limits[2], nearZero[2];
    // NaN and infinity are passed over, so the range is -2 to 3. nearZero gets the negative and
    // the positive value closest to zero, -0.5 and 0.25, and 0 itself counts as neither.
    const double data[] = {NAN, -2, 3, -0.5, INFINITY, 0.25, 0};
    GetRealArrayMinAndMax(data, 7, limits, nearZero);
    EXPECT_EQ(limits[0], -2);
    EXPECT_EQ(limits[1], 3);
    EXPECT_EQ(nearZero[0], -0.5);
    EXPECT_EQ(nearZero[1], 0.25);
    GetRealArrayMinAndMax(data + 5, 1, limits, nearZero);  // one value is both
    EXPECT_EQ(limits[0], limits[1]);
    // Only the NaN is looked at. With nothing to count, the low limit is the largest real and the
    // high one its negative, so low above high means no data.
    GetRealArrayMinAndMax(data, 1, limits, nearZero);
    EXPECT_EQ(limits[0], utGetRealMax());
    EXPECT_EQ(limits[1], -utGetRealMax());
}

TEST(DataLimits, OfWhatLiesWithinTheOthers) {
    constexpr double most = std::numeric_limits<double>::max();
    struct Line {
        std::vector<double> x, y;
        bool closed;
        double low, high;
    };
    // The first line rises 4 over a width of 3, so it crosses x = 0 at 4/3 and x = 1 at 8/3. The
    // second starts inside at y = 1 and leaves at 2. The third lies outside, and in the fourth the
    // NaN keeps its ends from being joined, so both leave the limits empty. In the last, the
    // closing edge from (2, 3) to (-1, 0) crosses x = 0 at y = 1; without it the low limit would
    // be 3.
    const Line lines[] = {
        // x is limited to [0 1]; each row gives the resulting y limits
        {{-1, 2}, {0, 4}, false, 4.0 / 3, 8.0 / 3}, {{0.5, 2}, {1, 4}, false, 1, 2},
        {{2, 3}, {0, 9}, false, most, -most},       {{-1, NAN, 2}, {0, 0, 3}, false, most, -most},
        {{-1, -1, 2}, {0, 3, 3}, true, 1, 3},
    };
    for (const Line& line : lines) {
        // Three pairs, for x, y and z. The y and z pairs start reversed, as limits that hold no
        // data yet.
        double limits[] = {0, 1, most, -most, most, -most};
        const int flags[] = {1, 0, 0, 0, 0, 0};
        int count = static_cast<int>(line.x.size());
        NReals x = {count, const_cast<double*>(line.x.data())}, y = {count, const_cast<double*>(line.y.data())};
        ComputeConstrainedDataLimits(limits, flags, &x, &y, nullptr, line.closed);
        EXPECT_DOUBLE_EQ(limits[2], line.low) << "for line " << &line - lines;
        EXPECT_DOUBLE_EQ(limits[3], line.high) << "for line " << &line - lines;
    }
}

TEST(DataLimits, OfAFlatLineReachZeroOnlyWhereItIsSeen) {
    // The first two points lie outside the x and y limits of 0 to 1, the last two inside.
    double xs[] = {5, 4, 0.5, 0.6}, ys[] = {5, 5, 0.5, 0.6};
    const int flags[] = {1, 1, 1, 1, 0, 0};
    for (int count : {2, 4}) {
        double limits[] = {0, 1, 0, 1, 2, 3};
        const NReals x = {count, xs}, y = {count, ys};
        ComputeConstrainedDataLimits(limits, flags, &x, &y, nullptr, false);
        // Without z values the line lies at z = 0. With two points nothing is seen and the z
        // limits stay 2 to 3; with four, part of it is seen and the low limit drops to 0.
        EXPECT_EQ(limits[4], count == 2 ? 2 : 0);
        EXPECT_EQ(limits[5], 3);
    }
}

TEST(Rectangles, TurnOverAndBack) {
    const zkrect reference = {.top = 0, .left = 0, .bottom = 100, .right = 200},
                 rect = {.top = 10, .left = 20, .bottom = 40, .right = 70};
    zevraRect host;
    Rect_to_zevraRect(&rect, &host, &reference);
    // The host counts from 1 at the bottom left and stores a size: left 20 + 1 = 21, bottom 100 -
    // 40 + 1 = 61, width 70 - 20 = 50, height 40 - 10 = 30.
    EXPECT_EQ(shown(zevraRect_to_Matrix(&host)), "1x4: 21 61 50 30");
    zkrect back;
    zevraRect_to_Rect(&host, &back, &reference);
    EXPECT_EQ(shown(Rect_to_Matrix(&back)), "1x4: 20 10 70 40");

    // Edges stop ten short of the ends of an int: INT_MIN + 10 at the low end, where NaN goes too,
    // and INT_MAX - 10 at the high end. Others are cut to whole numbers, 1.9 to 1.
    const double edges[] = {NAN, -1e300, 1.9, INFINITY};
    RealRect_to_Rect(&back, edges);
    EXPECT_EQ(shown(Rect_to_Matrix(&back)), "1x4: -2147483638 -2147483638 1 2147483637");
}
