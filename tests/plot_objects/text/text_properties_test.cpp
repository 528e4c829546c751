// Texts as objects: their properties, what they refuse, their units, and the command that makes them.
#include "include/internal/plot_services.h"
#include "object_model/redraw.h"
#include "plot_objects/text/text_object.h"
#include "tests/plot_objects/plot_test.h"

// Each test starts with a text h in data units that hasn't been drawn yet; tests that need its
// place on the screen call drawnow first.
struct Texts : PlotTest {
    Texts() { it.run("h = text(40, 30, 'abc');"); }
    std::string property(const std::string& name) { return it.value("get(h, '" + name + "')"); }
    // The numbers are copied into the vector, so they stay as they were when later commands change
    // the text.
    std::vector<double> numbers(const std::string& expression) {
        const dqArray_tag* values = it.array(expression);
        return {dqReals(values), dqReals(values) + dqCount(values)};
    }
    std::string after(const std::string& settings, const std::string& name) {
        it.run("set(h, " + settings + ")");
        return property(name);
    }
};

TEST_F(Texts, HaveTheirFactoryValues) {
    // Values are written as the interpreter prints them, so strings keep their quotes.
    const struct {
        const char *property, *value;
    } rows[] = {
        {"BackgroundColor", "'none'"},
        {"Clipping", "'off'"},
        {"Color", "[1 1 1]"},
        {"DisplayName", "''"},
        {"EdgeColor", "'none'"},
        {"EraseMode", "'normal'"},
        {"Editing", "'off'"},
        {"DVI", "[]"},
        {"DVIMode", "'auto'"},
        {"FontAngle", "'normal'"},
        {"FontName", "'Helvetica'"},
        {"FontSize", "10"},
        {"FontUnits", "'points'"},
        {"FontWeight", "'normal'"},
        {"HorizontalAlignment", "'left'"},
        {"LineStyle", "'-'"},
        {"LineWidth", "0.5"},
        {"Margin", "2"},
        {"Position", "[0 0 0]"},
        {"Rotation", "0"},
        {"String", "''"},
        {"Units", "'data'"},
        {"Interpreter", "'tex'"},
        {"VerticalAlignment", "'middle'"},
    };
    // Called without arguments, the command replaces the h of the fixture, whose string and
    // position are no factory values.
    it.run("h = text;");
    for (const auto& row : rows) EXPECT_EQ(property(row.property), row.value) << row.property;
    // NaN as a limit keeps the text out when the axes choose their limits from the data.
    EXPECT_TRUE(std::isnan(object("h")->dataLimits.values[0])) << "no part of automatic limits";
    EXPECT_EQ(it.value("get(get(get(h, 'Annotation'), 'LegendInformation'), 'IconDisplayStyle')"), "'on'");
}

TEST_F(Texts, KeepValuesInTheirOwnForm) {
    // Rotations are brought into the range from 0 up to but not including 360: -90 becomes 270 and
    // 720 becomes 0. A position of two numbers gets z 0. A line break splits a string into rows of
    // a character matrix, whereas a cell array stays one but is turned into a column. All rows
    // work on the same text.
    const struct {
        const char *settings, *property, *value;
    } cases[] = {
        {"'Rotation', -90", "Rotation", "270"},
        {"'Rotation', 720", "Rotation", "0"},
        {"'Rotation', 360.5", "Rotation", "0.5"},
        {"'Position', [5 6]", "Position", "[5 6 0]"},
        {"'String', sprintf('one\\ntwo')", "String", "['one'; 'two']"},
        {"'String', {'one', 'two'}", "String", "{'one'; 'two'}"},
        {"'String', 'one'", "String", "'one'"},
        {"'Editing', 'on'", "Editing", "'on'"},
    };
    for (const auto& c : cases) EXPECT_EQ(after(c.settings, c.property), c.value) << c.settings;
    // None of the settings above may warn, so the first warning read below belongs to
    // FontUnderline.
    EXPECT_TRUE(it.takeWarnings().empty());
    // Setting this property is accepted without an error, but the value stays off and a warning
    // says so.
    EXPECT_EQ(after("'FontUnderline', 'on'", "FontUnderline"), "'off'");
    EXPECT_EQ(it.takeWarnings().at(0),
              (HostError{"ZEVRA:Plexiview:NonfunctionalProperty:FontUnderline",
                         "text FontUnderline is non-functional, and will be removed in a future release."}));
}

TEST_F(Texts, RefuseBadValuesAndKeepTheOldOnes) {
    // An empty identifier means that it isn't compared, and an empty text is found in every
    // message. Rows with one of them empty therefore test only the other.
    const struct {
        const char *property, *value, *identifier, *text;
    } cases[] = {
        {"FontSize", "0", "ZEVRA:qv:set_chck:ExpectedFinitePositive", "Value must be finite and greater than zero"},
        {"FontSize", "Inf", "ZEVRA:qv:set_chck:ExpectedFinitePositive", "Value must be finite and greater than zero"},
        {"LineWidth", "0", "ZEVRA:qv:set_chck:ExpectedFinitePositive", "Value must be finite and greater than zero"},
        {"Margin", "-1", "ZEVRA:qv:set_chck:ExpectedFinitePositive", "Value must be finite and greater than zero"},
        {"FontName", "['ab'; 'cd']", "ZEVRA:qv:set_chck:ExpectedSingleLineString",
         "Value must be a single-line string"},
        {"FontName", "3", "ZEVRA:qv:set_chck:Matrix_to_string_set_check_fcn:ExpectedString", "Value must be a string"},
        {"DisplayName", "3", "ZEVRA:qv:set_chck:Matrix_to_multi_line_string_set_check_fcn:ExpectedString",
         "Value must be a string"},
        {"Position", "[1 2 3 4]", "ZEVRA:qv:dt_conv:Expected2Or3ElementVector", ""},
        {"Rotation", "NaN", "ZEVRA:qv:set_chck:Matrix_to_Real_set_check_fcn:ExpectedFinite", "Value must be finite"},
        {"LineStyle", "'o'", "", "Bad value for"},
        {"Color", "'none'", "", "Bad value for"},
        {"Units", "'miles'", "", "Bad value for"},
    };
    for (const auto& c : cases) {
        // The old value is read anew for each row. As a refused value must not stick, the rows
        // don't influence each other although they share one text.
        const std::string old = property(c.property);
        const HostError error = it.errorOf("set(h, '" + std::string(c.property) + "', " + c.value + ")");
        EXPECT_TRUE(!*c.identifier || error.identifier == c.identifier) << c.property << ": " << error.identifier;
        EXPECT_NE(error.text.find(c.text), std::string::npos) << c.property << ": " << error.text;
        EXPECT_EQ(property(c.property), old) << c.property;
    }
}

TEST_F(Texts, StayOnTheirPixelWhenUnitsChange) {
    it.run("set(h, 'Position', [40.25 30.75 0.5]); drawnow");
    double before[3], now[3];
    text_to_pixel(object("h"), before);
    // Data units come up in the middle and again at the end, so the way back is tested from
    // characters and from points.
    for (const char* units :
         {"pixels", "normalized", "inches", "characters", "data", "centimeters", "points", "data"}) {
        it.run("set(h, 'Units', '" + std::string(units) + "')");
        // Both sides are truth values: z has to be zero in screen units and other than zero in
        // data units. The depth 0.5 must therefore be remembered while Position shows 0.
        EXPECT_EQ(numbers("get(h, 'Position')")[2] == 0, std::string(units) != "data") << units;
        text_to_pixel(object("h"), now);
        // Converting back and forth can turn 60 into 59.9999999, which would be cut to 59. The
        // small addition keeps it on pixel 60.
        EXPECT_EQ(std::trunc(now[0] + 1e-6), std::trunc(before[0])) << units;
        EXPECT_EQ(std::trunc(now[1] + 1e-6), std::trunc(before[1])) << units;
        // The depth on the screen is compared as a ratio, so the tolerance doesn't depend on its
        // scale.
        EXPECT_NEAR(now[2] / before[2], 1, 1e-9) << units;
    }
    // The place may move within its pixel on the way, so it comes back only to within one data
    // unit, while the depth returns almost exactly.
    EXPECT_NEAR(numbers("get(h, 'Position')")[0], 40.25, 1);
    EXPECT_NEAR(numbers("get(h, 'Position')")[2], 0.5, 1e-6);

    // NaN has no pixel to stay on, so there is nothing to convert, and the numbers must be left
    // alone.
    it.run("set(h, 'Position', [NaN 3]);");
    EXPECT_EQ(after("'Units', 'pixels'", "Position"), "[NaN 3 0]")
        << "without a place on the screen only the units change";
}

TEST_F(Texts, PlacedOnTheScreenComeToLieBeforeThePlotBox) {
    for (const char* view : {"'View', [0 90]", "'View', [30 30]", "'Projection', 'perspective'"}) {
        it.run(std::string("set(a, 'ZLim', [0 1], ") + view + ")");
        // The round before has left the text in data units. Units are set ahead of Position, so
        // that 0.5 is read as a fraction of the plot box and not as data.
        it.run("set(h, 'Units', 'normalized', 'Position', [0.5 0.5]); drawnow");
        double before[3], now[3];
        text_to_pixel(object("h"), before);
        it.run("set(h, 'Units', 'data')");
        text_to_pixel(object("h"), now);
        EXPECT_NEAR(now[0], before[0], 1) << view;
        EXPECT_NEAR(now[1], before[1], 1) << view;
        // A point in front of a turned box can lie outside the limits, so the ranges are wide: x
        // may be from -80 to 240, y from -40 to 120 and z from -0.5 to 1.5. They only catch places
        // that have run far away.
        const std::vector<double> place = numbers("get(h, 'Position')");
        EXPECT_NEAR(place[0], 80, 160) << view;
        EXPECT_NEAR(place[1], 40, 80) << view;
        EXPECT_NEAR(place[2], 0.5, 1) << view;
    }
}

TEST_F(Texts, HaveTheirFactoryPlaceAndSizeAfterAResetFromOtherUnits) {
    // The factory numbers are meant in data units and points. If the units went back after the
    // values, the usual conversion would turn the zeros and the 10 into something else.
    it.run("set(h, 'Units', 'pixels', 'Position', [7 8], 'FontUnits', 'pixels'); reset(h)");
    EXPECT_EQ(it.value("get(h, 'Position')"), "[0 0 0]");
    EXPECT_EQ(it.value("get(h, 'FontSize')"), "10");
}

TEST_F(Texts, NotifyListenersOfPositionsAndSizesThatNewUnitsChange) {
    it.watch("h");
    it.run("set(h, 'Units', 'normalized')");
    // A change of units in data space also rewrites the position, and listeners hear of the
    // position before the units.
    EXPECT_EQ(it.takeEvents(), (std::vector<std::string>{"set Position", "set Units"}));
    it.run("set(h, 'FontUnits', 'normalized')");
    EXPECT_EQ(it.takeEvents(), (std::vector<std::string>{"set FontSize", "set FontUnits"}));
    // A normalized font size is a share of the plot box, which is 81 pixels high. With one pixel
    // per point, 10 points become 10 / 81, about 0.123, and multiplying by 81 gives the pixels
    // back.
    EXPECT_NEAR(it.number("get(h, 'FontSize')") * 81, 10 * wm_PixelsPerPoint(nullptr), 0.2)
        << "of the height of the plot box";
}

TEST_F(Texts, MeasureTheirStrings) {
    it.run("drawnow");
    zkrect plain, edged;
    // Measured without an edge, as the base for the two edged measurements.
    get_text_pixel_extent(object("h"), &plain);
    const double ppp = wm_PixelsPerPoint(nullptr);
    for (const double width : {1, 2}) {
        it.run("set(h, 'EdgeColor', [1 0 0], 'LineWidth', " + std::to_string(width) + ")");
        get_text_pixel_extent(object("h"), &edged);
        // Half of a wide edge lies outside the box, and one more pixel is added before rounding
        // down. At one pixel per point, width 2 gives int(2 * 0.5 + 1) = 2, while an edge of width
        // 1 takes no extra room.
        const int wider = width > 1 ? int(width * ppp * 0.5 + 1) : 0;
        EXPECT_EQ(edged.left, plain.left - wider) << width;
        EXPECT_EQ(edged.bottom, plain.bottom + wider) << width;
    }
    // Back to the width that adds nothing, so Extent describes the text alone.
    it.run("set(h, 'LineWidth', 1)");
    const std::vector<double> extent = numbers("get(h, 'Extent')");
    EXPECT_NEAR(extent[0], 40, 1);
    // The copy has no drawn size to fall back on, so reading its extent has to work out the
    // normalized font size by itself.
    it.run("set(h, 'FontUnits', 'normalized'); copy = copyobj(h, a);");
    EXPECT_EQ(numbers("get(copy, 'Extent')"), extent) << "not drawn yet";
    it.run("delete(copy); set(h, 'FontUnits', 'points')");
    // On a reversed axis x values fall towards the right. The extent still begins at the left end
    // on the screen, and its width stays positive and unchanged.
    it.run("set(a, 'XDir', 'reverse'); drawnow");
    const std::vector<double> reversed = numbers("get(h, 'Extent')");
    EXPECT_NEAR(reversed[0], 40, 1) << "the left end, which has the higher value";
    EXPECT_EQ(reversed[2], extent[2]);
    // In a turned view a flat rectangle in data units can't describe the text, so even a longer
    // string leaves the stored extent alone.
    it.run("set(a, 'View', [30 30]); set(h, 'String', 'much longer')");
    EXPECT_EQ(numbers("get(h, 'Extent')"), reversed) << "keeps its last value in three dimensions";
    // Back in two dimensions the extent is measured again, and an empty string has no width.
    it.run("set(a, 'View', [0 90]); set(h, 'String', '')");
    EXPECT_EQ(numbers("get(h, 'Extent')")[2], 0);
}

TEST_F(Texts, HaveAnExtentAroundTheirPositionOnLogAxes) {
    for (const double sign : {1, -1}) {
        // Taking min and max keeps the limits rising for both signs: 1 to 1000, and -1000 to -1.
        it.run("s = " + std::to_string(sign) +
               "; lim = [min(s, 1000 * s) max(s, 1000 * s)];"
               "set(a, 'XLim', lim, 'YLim', lim, 'XScale', 'log', 'YScale', 'log');"
               "set(h, 'String', 'a', 'Position', s * [30 30], 'HorizontalAlignment', 'center'); drawnow");
        const std::vector<double> extent = numbers("get(h, 'Extent')");
        // A box from 25 with width 11 ends at 36, and the root of 25 * 36 is 30. On negative axes
        // both sides are negative, so their product is positive and the sign has to be put back.
        for (const int d : {0, 1})  // the middle of the box is the geometric mean of its sides
            EXPECT_NEAR(sign * std::sqrt(extent[d] * (extent[d] + extent[d + 2])), sign * 30, 8) << d;
    }
}

TEST_F(Texts, KeepTheSourceOfFullTexUntilTheStringChanges) {
    // The bytes stand in a column, so the number of rows is the length of the string. No closing
    // zero is relied on.
    const auto source = [&] {
        const dqArray_tag* dvi = it.array("get(h, 'DVI')");
        return std::string(static_cast<const char*>(dqElements(dvi)), static_cast<size_t>(dqRows(dvi)));
    };
    it.run("set(h, 'Interpreter', 'latex')");
    EXPECT_EQ(source(), "abc");
    // The same pointer twice shows that the array is kept and not built again for each question.
    // It is compared only as long as the string stays the same, since a new string may replace the
    // array.
    const dqArray_tag* kept = get_text_dvi(object("h"));
    EXPECT_EQ(get_text_dvi(object("h")), kept);
    it.run("set(h, 'DVIMode', 'manual')");
    EXPECT_EQ(get_text_dvi(object("h")), kept);
    // A new string replaces the source even though the mode is manual.
    it.run("set(h, 'String', 'x^2')");
    EXPECT_EQ(source(), "x^2");
    // The dollar sign is never closed, so the string can't be set as a formula. The source is kept
    // all the same, and exactly one warning may come of it, however often the text is asked.
    it.run("set(h, 'String', '$x')");
    EXPECT_EQ(source(), "$x") << "shown as it was written";
    EXPECT_EQ(it.takeWarnings(), (std::vector<HostError>{{"ZEVRA:tex", "Unable to interpret TeX string \"$x\""}}));
    // Only the latex interpreter has a source to keep, so leaving it empties the property.
    EXPECT_EQ(after("'Interpreter', 'tex'", "DVI"), "[]");
}

// No text is made beforehand, so whatever the tests find in the axes comes from the command
// itself.
struct TextCommand : PlotTest {};

TEST_F(TextCommand, TakesPlacesAndStrings) {
    // One place keeps a string with a bar as it is and takes a cell array as several lines of one
    // text. With two places the bar or the cells give each text its own string, and a single
    // string is repeated. For several texts, get answers with a cell for each.
    const struct {
        const char *call, *strings, *positions;
    } cases[] = {
        {"text(1, 2, 'a|b')", "'a|b'", "[1 2 0]"},
        {"text(1, 2, 3, 'a')", "'a'", "[1 2 3]"},
        {"text([1 2], [3 4], 'a|b')", "{'a'; 'b'}", "{[1 3 0]; [2 4 0]}"},
        {"text([1 2], [3 4], [5 6], 'a')", "{'a'; 'a'}", "{[1 3 5]; [2 4 6]}"},
        {"text([1 2], [3 4], {'a', 'b'}, 'Color', [1 0 0])", "{'a'; 'b'}", "{[1 3 0]; [2 4 0]}"},
        {"text(1, 2, {'a', 'b'})", "{'a'; 'b'}", "[1 2 0]"},
        {"text('String', 'a', 'Position', [1 2])", "'a'", "[1 2 0]"},
        {"text(1, 2, '')", "''", "[1 2 0]"},
    };
    for (const auto& c : cases) {
        it.run("h = " + std::string(c.call) + ";");
        EXPECT_EQ(it.value("get(h, 'String')"), c.strings) << c.call;
        EXPECT_EQ(it.value("get(h, 'Position')"), c.positions) << c.call;
    }
    // The short word after the string stands for normalized units and leaves the two coordinates
    // as they are.
    it.run("h = text(1, 2, 'a', 'sc', 'Color', [1 0 0]);");
    EXPECT_EQ(it.value("get(h, 'Units')"), "'normalized'");
    EXPECT_EQ(it.value("get(h, 'Position')"), "[1 2 0]");
    // No places make no texts, but the answer is still a column, with zero rows.
    EXPECT_EQ(it.value("size(text([], [], 'a'))"), "[0 1]");
    EXPECT_EQ(it.number("get(h, 'Parent')"), it.number("a"));
}

TEST_F(TextCommand, RefusesWhatDoesNotFitTogether) {
    // The rows cover wrong kinds, lengths that don't fit, wrong numbers of arguments and a bad
    // property. An empty identifier or text isn't checked.
    const struct {
        const char *call, *identifier, *text;
    } cases[] = {
        {"text(1, 2, 3)", "ZEVRA:qv:text:StringExpectedAfterNumerics",
         "String argument expected after 2 or 3 numeric arguments"},
        {"text([1 2], 3, 'a')", "ZEVRA:qv:text:XAndYMustBeSameLength", "X and Y must be the same length"},
        {"text([1 2], [3 4], 5, 'a')", "ZEVRA:qv:text:XAndYAndZMustBeSameLength",
         "X, Y, and Z must be the same length"},
        {"text([1 2 3], [4 5 6], {'a', 'b'})", "ZEVRA:qv:text:MissingCoordinates",
         "Each string specified must have a corresponding set of coordinates"},
        {"text([1 2; 3 4], 5, 'a')", "ZEVRA:qv:dt_conv:ExpectedColumnOrRowVector",
         "Value must be a column or row vector"},
        {"text(1, 'a')", "", "Not enough input arguments."},
        {"text(1, 2, 3, 4, 'a')", "", "Too many input arguments."},
        {"[h, k] = text(1, 2, 'a')", "", "Too many output arguments."},
        {"text(1, 2, 'a', 'FontSize', -1)", "ZEVRA:qv:set_chck:ExpectedFinitePositive", ""},
    };
    for (const auto& c : cases) {
        const HostError error = it.errorOf(c.call);
        EXPECT_TRUE(!*c.identifier || error.identifier == c.identifier) << c.call << ": " << error.identifier;
        EXPECT_NE(error.text.find(c.text), std::string::npos) << c.call << ": " << error.text;
    }
    // This matters most for the row with the bad FontSize: its places and string are fine, so the
    // call fails only on a property and has to take back any text it has made.
    EXPECT_EQ(it.value("size(findobj(a, 'Type', 'text'))"), "[0 1]") << "nothing is left behind";
}

TEST_F(TextCommand, SurvivesCallbacksThatDeleteWhatItMakes) {
    // Each callback deletes all texts in the axes, also those made earlier by the same call. The
    // command must still return three handles, and none of them may be valid. Quotes are doubled
    // because the callback is itself a quoted string.
    it.run("h = text([1 2 3], [1 2 3], 'a', 'CreateFcn', 'delete(findobj(a, ''Type'', ''text''))');");
    EXPECT_EQ(it.value("ishandle(h)"), "[false; false; false]");
    // Here the figure goes away with the axes and the new text while the command is still running.
    // Returning without a crash is the whole test, and it comes last because f and a are gone
    // afterwards.
    it.run("text(1, 1, 'a', 'CreateFcn', 'delete(f)');");
}
