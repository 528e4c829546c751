// Positions in their six units.
#include "object_model/values/units.h"

#include <cstring>

#include "object_model/gateways/gateways.h"
#include "platform/window/window.h"
#include "tests/object_model/test_classes.h"

namespace {

// A box 200 wide and 100 high whose top is less than its bottom, so window rows count downwards
// here while positions count upwards.
constexpr zkrect reference = {.top = 0, .left = 0, .bottom = 100, .right = 200};
// With no width, a normalized position has nothing to be a fraction of.
constexpr zkrect noExtent = {.top = 0, .left = 0, .bottom = 100, .right = 0};

void expectRect(const zevraRect& r, const zevraRect& expected, const char* what) {
    EXPECT_DOUBLE_EQ(r.x, expected.x) << what;
    EXPECT_DOUBLE_EQ(r.y, expected.y) << what;
    EXPECT_DOUBLE_EQ(r.width, expected.width) << what;
    EXPECT_DOUBLE_EQ(r.height, expected.height) << what;
}

}  // namespace

// Pixel positions start at 1, but sizes have no offset. A left of 1 and width of 100 in a box 200
// wide therefore give (1 - 1) / 200 = 0 and 100 / 200 = 0.5. Codes outside the known units leave
// the four numbers as they are.
TEST(Units, Convert) {
    // The screen's resolution is asked for, so the expected pixels hold on a display of another
    // density.
    const double dots = wm_PixelWidthPerIn(nullptr);
    const struct {
        const char* what;
        int from, to;
        zevraRect rect, expected;
    } cases[] = {
        {"pixels to normalized", UNITS_PIXELS, UNITS_NORMALIZED, {1, 1, 100, 50}, {0, 0, 0.5, 0.5}},
        {"and back", UNITS_NORMALIZED, UNITS_PIXELS, {0, 0, 0.5, 0.5}, {1, 1, 100, 50}},
        {"an inch", UNITS_INCHES, UNITS_CENTIMETERS, {1, 1, 1, 1}, {2.53807, 2.53807, 2.53807, 2.53807}},
        {"72 points", UNITS_POINTS, UNITS_INCHES, {72, 0, 72, 36}, {1, 0, 1, 0.5}},
        {"inches to pixels", UNITS_INCHES, UNITS_PIXELS, {0, 1, 1, 2}, {1, dots + 1, dots, 2 * dots}},
        {"an unknown unit", UNITS_INCHES, 6, {1, 2, 3, 4}, {1, 2, 3, 4}},
        {"a negative one", -1, UNITS_INCHES, {1, 2, 3, 4}, {1, 2, 3, 4}},
    };
    for (const auto& c : cases) {
        double sides[] = {c.rect.x, c.rect.y, c.rect.width, c.rect.height};
        gsConvertZevraRect(nullptr, sides, c.from, c.to, &reference);
        expectRect({sides[0], sides[1], sides[2], sides[3]}, c.expected, c.what);
    }
    // This function counts pixels from 0, so the box that starts at 1 in the first case starts at
    // 0 here.
    double sides[] = {0, 0, 100, 50};
    gsConvertRect(nullptr, sides, UNITS_PIXELS, UNITS_NORMALIZED, &reference);  // from 0
    expectRect({sides[0], sides[1], sides[2], sides[3]}, {0, 0, 0.5, 0.5}, "pixels from 0");
}

TEST(Units, OfCharactersFollowTheControlFont) {
    objectHost();
    double width, height;
    getCharacterCellSize(nullptr, &width, &height);
    EXPECT_DOUBLE_EQ(height, 13);
    EXPECT_DOUBLE_EQ(width, 13 / 2.1);
}

// Changing units without a reference leaves the numbers alone and marks the conversion as pending.
// Reading with a usable reference completes it and clears the mark.
TEST(UnitPosition, IsConvertedWhenItIsRead) {
    WinRec* window = wr_Create();
    UnitPos position({0, 0, 0.5, 0.5}, UNITS_NORMALIZED);
    setUnitPosUnits(window, &position, UNITS_PIXELS, nullptr);
    expectRect(*getUnitPosPosition(window, &position, nullptr), {0, 0, 0.5, 0.5}, "without a reference");
    // The detour through inches must not lose the normalized origin of the numbers, or the last
    // read could not give {1, 1, 100, 50}.
    setUnitPosUnits(window, &position, UNITS_INCHES, nullptr);
    setUnitPosUnits(window, &position, UNITS_PIXELS, nullptr);
    expectRect(*getUnitPosPosition(window, &position, &noExtent), {0, 0, 0.5, 0.5}, "against nothing");
    expectRect(*getUnitPosPosition(window, &position, &reference), {1, 1, 100, 50}, "against a reference");
    EXPECT_FALSE(position.pending);
    wr_Destroy(window);
}

// Window pixels run from the top: the bottom is 100 - 0.2 * 100 = 80 and the top is 100 - 0.6 *
// 100 = 40. The right edge, 0.40001 * 200 = 80.002, is rounded to 80.
TEST(UnitPosition, TakesAndGivesWindowPixels) {
    UnitPos position({0.1, 0.2, 0.30001, 0.4}, UNITS_NORMALIZED);
    zkrect pixels;
    getUnitPosPixelRect(nullptr, &position, &reference, &pixels);
    EXPECT_EQ(pixels.left, 20);
    EXPECT_EQ(pixels.top, 40);
    EXPECT_EQ(pixels.right, 80);
    EXPECT_EQ(pixels.bottom, 80);

    // Setting the same pixels back must keep 0.30001. Recomputing from the rounded edges would
    // give 60 / 200 = 0.3 and make the position drift.
    setUnitPosPixelRect(nullptr, &position, &reference, &pixels);
    expectRect(position.rect, {0.1, 0.2, 0.30001, 0.4}, "the same place");
    // A real change is computed from the pixels: (120 - 20) / 200 = 0.5.
    pixels.right = 120;
    setUnitPosPixelRect(nullptr, &position, &reference, &pixels);
    expectRect(position.rect, {0.1, 0.2, 0.5, 0.4}, "wider");
}

TEST(UnitConversion, ChecksItsArguments) {
    TestHost& it = objectHost();
    // Calls the function with zeros as arguments and returns the number of the error thrown, or 0
    // if there was none. The arrays have room for the largest counts tried, 6 inputs and 2
    // outputs.
    const auto errorOf = [&](int inputs, int outputs) {
        dqArray_tag* arguments[6] = {};
        for (dqArray_tag*& a : arguments) a = dqMakeDouble(0);
        try {
            dqArray_tag* results[2] = {};
            qvConvertUnitsV7(outputs, results, inputs, arguments);
        } catch (const Tavrin::QException& e) {
            return e.number();
        }
        return 0;
    };
    dqCallFrame frame;
    EXPECT_EQ(errorOf(5, 2), 3);
    EXPECT_EQ(errorOf(6, 1), 1);
    EXPECT_EQ(errorOf(4, 1), 2);
    it.run("b = testbox;");
    dqArray_tag* arguments[] = {it.array("b"), it.array("1"), it.array("1"), it.array("1"), it.array("b")};
    dqArray_tag* result = nullptr;
    qvConvertUnitsV7(1, &result, 5, arguments);  // no window: zeros
    EXPECT_EQ(dqCount(result), 4);
    EXPECT_EQ(dqFirstValue(result), 0);
}
