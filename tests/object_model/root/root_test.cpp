// The root's properties, as scripts see them.
#include "include/internal/root_services.h"
#include "tests/support/test_host.h"

// Each row saves the old value in the script variable "old", sets the new one, reads it back and
// restores the old one, because the host outlives the test.
TEST(Root, KeepsTheSettingsOfTheSession) {
    TestHost& it = host();
    // "read" differs from "value" where the root alters what it is given. 'DE_de' comes back in
    // lower case while 'C' keeps its capital, and a Language of 40 characters is cut to its first
    // 32.
    const struct {
        const char *property, *value, *read;
    } cases[] = {
        {"ShowHiddenHandles", "'on'", "'on'"},
        {"Format", "'long'", "'long'"},
        {"FormatSpacing", "'compact'", "'compact'"},
        {"Echo", "'off'", "'off'"},
        {"RecursionLimit", "300", "300"},
        {"ErrorMessage", "'no'", "'no'"},
        {"ScreenDepth", "5", "5"},
        {"BlackAndWhite", "'on'", "'on'"},
        {"Language", "'C'", "'C'"},
        {"Language", "'DE_de'", "'de_de'"},
        {"Language", "'0123456789012345678901234567890123456789'", "'01234567890123456789012345678901'"},
        {"FixedWidthFontName", "'Monospace'", "'Monospace'"},
        {"Tag", "'top'", "'top'"},
        {"UserData", "{1 2}", "{1 2}"},
    };
    for (const auto& c : cases) {
        const std::string name = "'" + std::string(c.property) + "'", get = "get(0, " + name + ")";
        it.run("old = " + get + "; set(0, " + name + ", " + c.value + ")");
        EXPECT_EQ(it.value(get), c.read) << c.property;
        it.run("set(0, " + name + ", old)");
    }
    // The loop has put BlackAndWhite back to its old value, so this pins what it reads once the
    // depth is 0.
    it.run("set(0, 'ScreenDepth', 0)");
    EXPECT_EQ(it.value("get(0, 'BlackAndWhite')"), "'off'");
}

TEST(Root, MeasuresTheScreenInItsUnits) {
    TestHost& it = host();
    // Counts on Units being 'pixels' at the start, since s serves as the pixel size in the
    // comparisons below.
    it.run("s = get(0, 'ScreenSize'); ppi = get(0, 'ScreenPixelsPerInch');");
    EXPECT_EQ(it.value("s(1:2)"), "[1 1]");
    // Monitor positions start at 0 where ScreenSize starts at 1. The host evaluates the expected
    // side too, so both texts are formatted alike.
    EXPECT_EQ(it.value("get(0, 'MonitorPositions')"), it.value("[0 0 s(3) s(4)]"));
    it.run("set(0, 'Units', 'inches'); t = get(0, 'ScreenSize');");
    // A width of 1920 pixels at 96 per inch must read as 20 inches. The tolerance absorbs the
    // rounding of the division.
    EXPECT_EQ(it.value("abs(t(3) - s(3) / ppi) < 1e-9"), "true");
    it.run("set(0, 'Units', 'normalized')");
    EXPECT_EQ(it.value("get(0, 'ScreenSize')"), "[0 0 1 1]");
    // The pointer is set in normalized units and read in pixels, so one value passes through both
    // conversions. The script also leaves Units at 'pixels' again.
    it.run("set(0, 'PointerLocation', [0.5 0.5]); set(0, 'Units', 'pixels'); p = get(0, 'PointerLocation');");
    // Whole pixels that count from 1 may miss the exact middle by one: for a width of 1000,
    // anything from 499 to 501 passes.
    EXPECT_EQ(it.value("abs(p - s(3:4) / 2) <= 1"), "[true true]");
    // Writing back what was just read must not move the pointer; an offset applied in only one
    // direction would show here.
    it.run("set(0, 'PointerLocation', p)");
    EXPECT_EQ(it.value("get(0, 'PointerLocation')"), it.value("p"));
    it.run("set(0, 'PointerLocation', [1e300 NaN])");  // stops at the edge
}

TEST(Root, RefusesWhatItCannotBe) {
    TestHost& it = host();
    // Handle 0 is a real object but no figure, and 77.5 is no object at all. Both give the same
    // identifier with different messages, so the whole error is compared.
    const struct {
        const char* script;
        HostError error;
    } cases[] = {
        {"set(0, 'TerminalProtocol', 'x')", {"ZEVRA:TerminalSupport", "Terminal mode is no longer supported"}},
        {"set(0, 'CurrentFigure', 0)",
         {"ZEVRA:Root:ValidFigureHandle",
          "root handle passed to 'CurrentFigure' property - valid figure handle required"}},
        {"set(0, 'CurrentFigure', 77.5)",
         {"ZEVRA:Root:ValidFigureHandle", "Argument specified must be a valid figure handle"}},
        {"set(0, 'ScreenPixelsPerInch', 0)",
         {"ZEVRA:qv:set_chck:ExpectedFinitePositive", "Value must be finite and greater than zero"}},
        {"delete(0)", {"ZEVRA:qv:qbd_interface:CannotDelete", "Root object may not be deleted"}},
    };
    for (const auto& c : cases) EXPECT_EQ(it.errorOf(c.script), c.error) << c.script;
    // For this and for ScreenSize any error will do: an empty HostError means that the script
    // succeeded.
    EXPECT_NE(it.errorOf("set(0, 'RecursionLimit', -1)"), HostError{});
    it.takeWarnings();  // it warns as well
    EXPECT_NE(it.errorOf("set(0, 'ScreenSize', [1 1 2 2])"), HostError{});
    // An empty matrix is the accepted way to have no current figure, unlike the handles refused
    // above.
    it.run("set(0, 'CurrentFigure', [])");
    EXPECT_EQ(it.value("get(0, 'CurrentFigure')"), "[]");
    // These two terminal properties can still be read, although setting TerminalProtocol is
    // refused.
    EXPECT_EQ(it.value("{get(0, 'TerminalOneWindow') get(0, 'TerminalShowGraphCommand')}"), "{'on' ''}");
}
