// The library inside a program with a locale. Numbers keep their point, and names may be written in any case.
#include <clocale>
#include <cstdio>
#include <regex>

#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

namespace {

// The program's locale while one exists. Made here, because few machines have more than their own.
class ProgramLocale {
public:
    // Compiles the locale into the scratch folder and makes it the locale of the whole process.
    // The slash in ./made has localedef write a directory there, and LOCPATH has to point to that
    // folder before setlocale looks for "made".
    explicit ProgramLocale(const std::string& source) {
        folder_.run("localedef -i " + source + " -f UTF-8 ./made");
        setenv("LOCPATH", (folder_ / "").c_str(), 1);
        EXPECT_TRUE(setlocale(LC_ALL, "made")) << source;
    }
    // Goes back to "C" while the folder still exists, because members are destroyed after this
    // body.
    ~ProgramLocale() {
        setlocale(LC_ALL, "C");
        unsetenv("LOCPATH");
    }
    ProgramLocale(const ProgramLocale&) = delete;

private:
    const ScratchFolder folder_;
};

struct Written {
    std::string text;
    HostError error;
    std::string page, figure;
};

// Runs the same script each time it is called, so two results can be compared as plain text.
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
    // The / binds more tightly than +, so the path is complete before it is put between the
    // quotes.
    it.run("print '" + folder / "page.svg" + "'; print '" + folder / "figure.fig" + "'; delete(f)");
    it.run("f = openfigure('" + folder / "figure.fig" + "'); w = get(findobj(f, 'Type', 'line'), 'LineWidth');");
    EXPECT_EQ(it.number("w"), 1.5);
    it.run("delete(f)");
    // Handles, and the numbers of images on pages, are new each time.
    result.page = std::regex_replace(folder.read("page.svg"), std::regex("(image|source-|surface)[0-9]+"), "$1");
    // 'handle', 3.5 becomes 'handle' here, so a new number makes no difference.
    result.figure = std::regex_replace(folder.read("figure.fig"), std::regex("'(handle|special)', [0-9.]+"), "'$1'");
    return result;
}

}  // namespace

TEST(Locale, OfTheProgramChangesNoNumber) {
    const Written usual = write();
    const ProgramLocale comma("de_DE");
    // Shows that the C library really writes a comma now. Without this, equal results could also
    // mean that the locale never took effect.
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
}

// There "I" is not the capital of "i".
TEST(Locale, OfTurkeyKnowsEveryNameInAnyCase) {
    TestHost& it = host();
    const ProgramLocale turkish("tr_TR");
    // The capitals here contain I, whose small letter in Turkish has no dot, so a comparison that
    // follows the locale would not find UNITS or INCHES.
    it.run("f = figure('UNITS', 'INCHES', 'Visible', 'OFF'); h = line(1:2, 1:2, 'HandleVisibili', 'on');");
    const struct {
        const char *expression, *value;
    } cases[] = {
        {"get(f, 'units')", "'inches'"},
        {"get(h, 'HANDLEVISIBILI')", "'on'"},
        {"get(plot(1:2, 'COLOR', 'WHITE'), 'Color')", "[1 1 1]"},
        {"get(plot(1:2, 'LINEWIDTH', 3), 'linewidth')", "3"},
        {"get(0, 'FactoryUicontrolStyle')", "'pushbutton'"},
        {"get(uicontrol('STYLE', 'LISTBOX'), 'Style')", "'listbox'"},
        {"get(uitable('Data', {true}, 'ColumnFormat', {'LOGICAL'}), 'Visible')", "'on'"},
    };
    for (const auto& each : cases) EXPECT_EQ(it.value(each.expression), each.value) << each.expression;
    it.run("delete(f)");
}
