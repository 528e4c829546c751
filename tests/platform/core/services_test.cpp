/*
 * Tests what surrounds the interpreter: reading variables from data files, named feature switches,
 * the diary that keeps console output, and number formats. Switches, diary and format belong to
 * the whole process, so a test that changes them affects later ones unless it sets them back.
 */
#include <fstream>
#include <sstream>

#include "tests/platform/core/script/run.h"
#include "tests/support/scratch_folder.h"

namespace {

std::string writeFile(const std::string& name, const std::string& text) {
    std::string path = testing::TempDir() + "/" + name;
    std::ofstream(path) << text;
    return path;
}

int lastChange = 0;

}  // namespace

// A data file looks like a script but is not run as one: only literals, with struct and the like
// to build them, are accepted. One other statement spoils the whole file, so "a = 1; show('runs')"
// gives not even a, and prints nothing.
TEST(Services, DataFilesHoldLiteralsOnly) {
    const struct {
        const char* text;
        const char* classes;
    } cases[] = {
        {"a = [struct('type', 'x', 'children', []), struct('type', 'y', 'children', {1, 2})];\nb = {1, -2.5; "
         "'x', uint8(3)};",
         "struct cell "},
        {"a = struct([]);", "struct "},
        {"a = 1; b = show('runs');", ""},
        {"a = 1; show('runs')", ""},
        {"a = @show;", ""},
        {"a = a1;", ""},
        {"a = 1; b = (", ""},
    };
    for (const auto& each : cases) {
        dqCallFrame frame;
        std::string output, classes;
        utSetConsoleSink(&output);
        vltFile* file = vltOpen(writeFile("data.fig", each.text).c_str(), "r");
        ASSERT_TRUE(file);
        while (dqArray_tag* value = vltGetNextVariable(file)) classes += dqClassNameOf(value) + std::string(" ");
        vltClose(file);
        utSetConsoleSink(nullptr);
        EXPECT_EQ(classes, each.classes) << each.text;
        EXPECT_EQ(output, "") << each.text;
    }
    EXPECT_EQ(vltOpen("/nowhere/data.fig", "r"), nullptr);
    EXPECT_EQ(vltOpen(writeFile("data.fig", "a = 1").c_str(), "w"), nullptr);
}

TEST(Services, FeatureSwitches) {
    inRegisterFunction("feature", svFeatureGateway);
    svRegisterFeature(
        "TestSwitch", 1, [](int value) { lastChange = value; }, nullptr);
    const svFeatureEntry* entry = svFindFeatureEntry("TestSwitch");
    EXPECT_EQ(printed("feature('TestSwitch')"), "ans = 1");
    EXPECT_EQ(printed("feature('TestSwitch', 5)"), "");
    EXPECT_EQ(lastChange, 5);
    EXPECT_EQ(entry->value, 5);
    // Registering the name again replaces the value and the handlers within the same entry, so a
    // pointer obtained earlier stays valid.
    svRegisterFeature("TestSwitch", 0, nullptr,
                      [](int, dqArray_tag** plhs, int nrhs, dqArray_tag**) { plhs[0] = dqMakeDouble(nrhs); });
    EXPECT_EQ(svFindFeatureEntry("TestSwitch"), entry);
    EXPECT_FALSE(svIsFeatureEnabled("TestSwitch"));
    // This kind of handler gets the arguments after the name, here 7 and 8, so it counts 2.
    EXPECT_EQ(printed("feature('TestSwitch', 7, 8)"), "ans = 2");
    EXPECT_EQ(printed("feature('NoSwitch')"), "error ZEVRA:unknownFeature: An unknown feature was specified.");
}

// Turning the diary on appends to the file, which is why "old" survives. Output printed after it
// is turned off is left out.
TEST(Services, TheDiaryKeepsWhatIsPrinted) {
    std::string path = writeFile("diary", "old\n");
    nmSetDiaryFile(path.c_str());
    nmDiaryFcn("on");
    EXPECT_TRUE(nmIsDiaryEnabled());
    printed("x = 1");
    nmDiaryFcn("off");
    printed("x = 2");
    std::stringstream text;
    text << std::ifstream(path).rdbuf();
    EXPECT_EQ(text.str(), "old\nx = 1\n");
    nmSetDiaryFile("/nowhere/diary");
    EXPECT_THROW(nmDiaryFcn("on"), Tavrin::QException);
    // A file that cannot be opened must not leave the diary switched on.
    EXPECT_FALSE(nmIsDiaryEnabled());
}

TEST(Services, ADiaryThatCannotBeWrittenIsRemembered) {
    const ScratchFolder folder;
    const std::string path = folder / "diary";
    {
        const FileSizeLimit limit(100);
        EXPECT_EQ(nmUnwrittenDiary(), nullptr);
        nmSetDiaryFile(path.c_str());
        nmDiaryFcn("on");
        // The numbers from 1 to 100 have 192 digits even without blanks, more than the limit lets
        // the file take.
        printed("x = 1:100");
        nmSetDiaryFile((folder / "other").c_str());
        nmDiaryFcn("off");
    }
    // The loss is remembered under the file it happened in, although another one was chosen before
    // the diary was turned off.
    EXPECT_EQ(nmUnwrittenDiary(), path);
}

// Whole numbers keep their short form beside fractions in formats 1 and 2, while 3 gives both four
// decimals and an exponent. Format 9 prints like 1.
TEST(Services, NumberFormats) {
    const struct {
        int format;
        const char* text;
    } cases[] = {{1, "ans = [3.1416 100000]"},
                 {2, "ans = [3.14159265358979 100000]"},
                 {3, "ans = [3.1416e+00 1.0000e+05]"},
                 {5, "ans = [3.1416 1e+05]"},
                 {9, "ans = [3.1416 100000]"}};
    for (const auto& each : cases) {
        SetPrtfmt(each.format);
        EXPECT_EQ(printed("[pi 1e5]"), each.text) << each.format;
    }
    SetPrtfmt(1);
}
