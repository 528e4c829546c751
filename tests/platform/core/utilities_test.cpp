/*
 * Exercises the shared utilities: word lookup, the class registry, interrupts, message catalogues,
 * console output, QR factors, powers, regular expressions and pointer sets. Several of these keep
 * state outside the test, such as registered classes, the interrupt flags, the error mode and the
 * console sink. Tests that change the flags, the mode or the sink therefore put them back before
 * they end. The numeric and set tests work on local data.
 */
#include "platform/core/utilities.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/core/errors.h"
#include "platform/core/exceptions.h"

namespace {

TEST(EnumeratedStrings, FindWordsAndUniqueAbbreviations) {
    utEnumEntry entries[] = {{"none", 0, 0, nullptr, nullptr},
                             {"normal", 1, 0, "a:b", "old word"},
                             {"normalized", 2, 0, nullptr, nullptr},
                             {"pixel", 3, 0, nullptr, nullptr},
                             {"pixels", 3, 0, nullptr, nullptr}};
    utEnumTable table = {5, entries, nullptr};
    const struct {
        const char* text;
        // An exact word wins over a longer one, so "normal" is 1 although "normalized" starts the
        // same. "nor" fits words with different values and gives -2. "pix" also fits two words,
        // but both mean 3, so it is not ambiguous.
        int value, result;
    } cases[] = {{"NONE", 0, 1}, {"normal", 1, 1}, {"normali", 2, 1}, {"nor", -2, 2},
                 {"pix", 3, 1},  {"", -1, 0},      {"pixelss", -1, 0}};
    for (const auto& c : cases) {
        int result;
        EXPECT_EQ(utEnumStrs_string_to_EnumValue(&table, c.text, &result, nullptr, nullptr), c.value) << c.text;
        EXPECT_EQ(result, c.result) << c.text;
    }
    const char *id, *text;
    utEnumStrs_string_to_EnumValue(&table, "Normal", nullptr, &id, &text);
    EXPECT_STREQ(text, "old word");
    utEnumStrs_string_to_EnumValue(&table, "nor", nullptr, &id, &text);
    EXPECT_EQ(id, nullptr);
    EXPECT_STREQ(utEnumStrs_EnumValue_to_string(&table, 3), "pixel");
    EXPECT_EQ(utEnumStrs_EnumValue_to_string(&table, 9), nullptr);
}

TEST(ObjectClasses, KeepTheirIds) {
    const int root = utRegisterObjectClass("TestRoot", -1, nullptr);
    const int leaf = utRegisterObjectClass("TestLeaf", root, [] { return static_cast<void*>(nullptr); });
    const int bean = utRegisterObjectClass("TestBean", leaf, nullptr);
    // A name that is already registered, in whatever case, gives back its old number; the parent
    // passed the second time does not matter.
    EXPECT_EQ(utRegisterObjectClass("testleaf", -1, nullptr), leaf);
    EXPECT_TRUE(utInstanceOf(root, bean));
    EXPECT_FALSE(utInstanceOf(bean, root));
    EXPECT_FALSE(utInstanceOf(-1, root));

    utEnumTable* words = utGetQRVClassesEnumStrs();
    EXPECT_EQ(utEnumStrs_string_to_EnumValue(words, "testbean", nullptr, nullptr, nullptr), bean);
    utUnregisterObjectClass(bean);
    // The table keeps its address when a class goes away, so a caller may hold on to the pointer,
    // while the word itself is no longer found.
    EXPECT_EQ(utGetQRVClassesEnumStrs(), words);
    EXPECT_EQ(utEnumStrs_string_to_EnumValue(words, "testbean", nullptr, nullptr, nullptr), -1);
    EXPECT_EQ(utGetClassNum("TestBean"), -1);
    EXPECT_STREQ(utGetClassName(bean), "");
    // A number is not handed out again: the same name gets a higher one after it was unregistered.
    EXPECT_GT(utRegisterObjectClass("TestBean", leaf, nullptr), bean);
}

TEST(Interrupts, WaitWhileDeferred) {
    {
        // The mode lasts as long as this object, so the block must end before the pending
        // interrupt can be thrown below. Until then the request is kept, not dropped.
        utInterruptMode off(0);
        utSetInterruptPending(1);
        EXPECT_NO_THROW(utInterruptState::ThrowUserInterruptIfEnabled());
        EXPECT_TRUE(utIsInterruptPending());
    }
    utClearInterruptHandled();
    EXPECT_THROW(utLongjmpIfInterruptPending(), Tavrin::System::InterruptException);
    EXPECT_TRUE(utIsInterruptHandled());
    // The throw has used up the request, so nothing is left to handle.
    EXPECT_FALSE(utHandlePendingInterrupt());
    utClearInterruptHandled();
}

std::string message(size_t limit, int id, ...) {
    // The old content shows whether an unknown number really empties the buffer instead of leaving
    // it untouched.
    char buffer[100] = "old";
    va_list arguments;
    va_start(arguments, id);
    ut_vsprintm(buffer, limit, id, arguments);
    va_end(arguments);
    return buffer;
}

TEST(Messages, AreFoundByBareAndFullNumber) {
    static const utMessageKey oldKeys[] = {{1, 47}}, keys[] = {{1, 48}, {2, 48}};
    static const char* const oldTexts[] = {"Old message"};
    static const char* const texts[] = {"No %s", "Two"};
    static const utMessageCatalogue old = {1, 47, oldKeys, oldTexts, oldTexts, "old", {}};
    static const utMessageCatalogue primary = {2, 48, keys, texts, texts, "test", {}};
    utAddMessageCatalogue(&old);
    utAddMessageCatalogue(&primary);
    EXPECT_EQ(message(100, 1, "axes"), "No axes");
    // A full number is the catalogue number times 65536 plus the message number. The limit of 5
    // includes the closing zero, which leaves four characters, "No a".
    EXPECT_EQ(message(5, 48 * 65536 + 1, "axes"), "No a");
    EXPECT_EQ(message(100, 47 * 65536 + 1), "Old message");
    EXPECT_EQ(message(100, 3), "");
}

TEST(Console, TextGoesToTheSink) {
    std::string text;
    utSetConsoleSink(&text);
    dqSetLastErrIdAndMsg("a:b", "Reason");
    Tavrin::QException::PrintErrorMessage("a:b", "Error while evaluating %s %s", "figure", "Callback");
    // The call returns the previous mode, which is needed to restore it after the silent message.
    const int mode = dqSetErrorMode(-1);
    Tavrin::QException::PrintErrorMessage("", "Silent");
    dqSetErrorMode(mode);
    dqWarningMsgIdAndTxt("", "%s", "100%");
    // The sink points to a local string, so it must be detached before that string goes away.
    utSetConsoleSink(nullptr);
    EXPECT_EQ(text, "Error while evaluating figure Callback\nReason\nWarning: 100%\n");
}

TEST(QR, ARotationIsItsOwnOrthogonalFactor) {
    const double c = std::cos(2.5), s = std::sin(2.5);
    // The values are stored column by column, so the first column is (c, s, 0). Q is fixed only up
    // to the signs of its columns; expecting the rotation itself also demands a positive diagonal
    // in R.
    const double rotation[] = {c, s, 0, -s * c, c * c, s, s * s, -c * s, c};
    double q[9], tau[3];
    std::copy_n(rotation, 9, q);
    xzDgeqrf(3, 3, q, 3, tau);
    xzDorgqr(3, 3, 3, q, 3, tau);
    for (int i = 0; i < 9; ++i) EXPECT_NEAR(q[i], rotation[i], 1e-14) << i;

    double scaled[9];  // multiplying by an upper triangle with a positive diagonal does not change Q
    for (int i = 0; i < 3; ++i) {
        // The columns are the rotation times the triangle with rows (2, 1, 0), (0, 3, 1) and (0,
        // 0, 1).
        scaled[i] = 2 * rotation[i];
        scaled[3 + i] = rotation[i] + 3 * rotation[3 + i];
        scaled[6 + i] = rotation[3 + i] + rotation[6 + i];
    }
    xzDgeqrf(3, 3, scaled, 3, tau);
    xzDorgqr(3, 3, 3, scaled, 3, tau);
    for (int i = 0; i < 9; ++i) EXPECT_NEAR(scaled[i], rotation[i], 1e-14) << i;
}

TEST(Numbers, IntegerPowers) {
    const struct {
        double base, exponent, power;
    } cases[] = {{2, 10, 1024}, {2, -2, 0.25}, {-3, 3, -27}, {0, 0, 1}, {1, 1e300, 1}, {2, 1e300, INFINITY}};
    for (const auto& c : cases) EXPECT_EQ(mu::DoubleScalarIntPower(c.base, c.exponent), c.power) << c.exponent;
}

TEST(Text, RegularExpressions) {
    EXPECT_TRUE(utRegexp("^ax\\d", "ax1"));
    EXPECT_FALSE(utRegexp("^x", "ax1"));
    EXPECT_FALSE(utRegexp("(", "("));
    // A matcher that called itself for each repetition would need a million nested calls here.
    EXPECT_TRUE(utRegexp("^(a|b)*c$", (std::string(1000000, 'a') + "c").c_str()));
}

TEST(Sets, KeepTheOrderOfInsertion) {
    int a, b, c;
    Set_tag* set = utCreateSet();
    for (int* p : {&a, &b, &c}) EXPECT_TRUE(utAddToSet(set, p));
    EXPECT_FALSE(utAddToSet(set, &a));
    EXPECT_TRUE(utRemoveFromSet(set, &b));
    EXPECT_FALSE(utRemoveFromSet(set, &b));
    EXPECT_EQ(utGetSetCount(set), 2);
    // Removing b moves c from index 2 to 1, and the index past the end gives null.
    EXPECT_EQ(utGetSetElement(set, 1), &c);
    EXPECT_EQ(utGetSetElement(set, 2), nullptr);
    utDestroySet(set);
}

}  // namespace
