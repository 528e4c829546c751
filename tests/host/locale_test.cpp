// The library inside a program whose locale writes 1.5 as "1,5". All that it writes and reads keeps the point.
#include <clocale>
#include <cstdio>
#include <regex>

#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

namespace {

struct Written {
    std::string text;
    HostError error;
    std::string page, figure;
};

Written write() {
    TestHost& it = host();
    const ScratchFolder folder;
    Written result;
    result.text = it.printed(
        "x = [0.5 1e-7], show(sprintf('%g %.3f', 0.25, 1 / 3)), y = str2double('2.5e400') + 1.5e999\n"
        "f = figure('Renderer', 'painters'); plot([0.25 1.75], 'LineWidth', 1.5); set(get(gca, 'Title'), 'String', "
        "'\\alpha_{1.5}');"
        "drawnow; get(gca, 'YTickLabel')");
    result.error = it.errorOf("f = 1.5.5");
    it.run("print '" + folder / "page.svg" + "'; print '" + folder / "figure.fig" + "'; delete(f)");
    it.run("f = openfigure('" + folder / "figure.fig" + "'); w = get(findobj(f, 'Type', 'line'), 'LineWidth');");
    EXPECT_EQ(it.number("w"), 1.5);
    it.run("delete(f)");
    // Handles, and the numbers of images on pages, are new each time.
    result.page = std::regex_replace(folder.read("page.svg"), std::regex("(image|surface)[0-9]+"), "$1");
    result.figure = std::regex_replace(folder.read("figure.fig"), std::regex("'handle', [0-9.]+"), "'handle'");
    return result;
}

}  // namespace

TEST(Locale, OfTheProgramChangesNoNumber) {
    const ScratchFolder folder;
    folder.run("localedef -i de_DE -f UTF-8 ./comma");
    const Written usual = write();

    setenv("LOCPATH", (folder / "").c_str(), 1);
    ASSERT_TRUE(setlocale(LC_ALL, "comma"));
    char half[8];
    snprintf(half, sizeof half, "%g", 0.5);
    EXPECT_STREQ(half, "0,5");
    const Written again = write();
    EXPECT_EQ(again.text, usual.text);
    EXPECT_EQ(again.error, usual.error);
    EXPECT_EQ(again.page, usual.page);
    EXPECT_EQ(again.figure, usual.figure);
    snprintf(half, sizeof half, "%g", 0.5);
    EXPECT_STREQ(half, "0,5") << "the program keeps its locale";
    setlocale(LC_ALL, "C");
    unsetenv("LOCPATH");
}
