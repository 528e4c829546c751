// The flow and grid layouts: from plain numbers, and as containers apply them.
#include <climits>

#include "tests/ui/containers/container_test.h"
#include "ui/containers/flow_layout.h"
#include "ui/containers/grid_layout.h"

using namespace qv;
using Rects = std::vector<zkrect>;

namespace {

// Tests the layouts at two levels. The plain tests call flowLayout, gridShape and gridLayout with
// numbers and compare rectangles, without a figure. The Layouts tests build real containers in f,
// where drawnow applies a layout, and check positions, warnings and pixels. Many of these let a
// ResizeFcn change or delete things while the layout is being applied, and check that it settles
// and shows the right result.
constexpr FlowLimits anySize;
// Limits only the width; the height keeps its default limits.
constexpr FlowLimits wide(double min, double max) { return {{min, max}, {}}; }

// Margins lie around and between the children, and the rest is shared equally. With 300 pixels,
// three children and a margin of 2, 300 - 4 * 2 = 292 remain, which gives 98, 97 and 97. The first
// child goes to the right end for leftToRight and to the left end for rightToLeft. A square
// container with automatic direction stacks its children, the first at the bottom.
TEST(FlowLayout, SharesTheLength) {
    using enum FlowDirection;
    const struct {
        const char* name;
        int width, height;
        FlowDirection direction;
        double margin;
        // A child whose share breaks a limit is fixed at that limit and the others share what is
        // left, again and again. With 300 pixels and maxima of 20 and 120, each share is 100, so
        // only the first is fixed; the next share is 280 / 2 = 140, which now exceeds 120, and the
        // third child gets 160. Fractions are cut off, so 50.9 counts as 50 and a margin of 0.5 as
        // 0. A minimum across the flow may reach beyond the container, and a NaN maximum sets no
        // limit.
        std::vector<FlowLimits> children;
        Rects expected;
    } cases[] = {
        {"the first gets the odd pixel",
         300,
         100,
         leftToRight,
         2,
         {anySize, anySize, anySize},
         {{2, 200, 98, 298}, {2, 101, 98, 198}, {2, 2, 98, 99}}},
        {"reversed", 100, 50, rightToLeft, 2, {anySize, anySize}, {{2, 2, 48, 49}, {2, 51, 48, 98}}},
        {"auto in a square", 100, 100, automatic, 2, {anySize, anySize}, {{51, 2, 98, 98}, {2, 2, 49, 98}}},
        {"autoreverse in a square", 100, 100, autoReverse, 2, {anySize, anySize}, {{2, 2, 49, 98}, {51, 2, 98, 98}}},
        {"a maximum", 300, 10, automatic, 0.5, {wide(2, 50.9), anySize}, {{0, 250, 10, 300}, {0, 0, 10, 250}}},
        {"a minimum", 160, 10, automatic, 0.5, {wide(120, INFINITY), anySize}, {{0, 40, 10, 160}, {0, 0, 10, 40}}},
        {"a maximum that counts once another is fixed",
         300,
         10,
         automatic,
         0.5,
         {wide(2, 20), wide(2, 120), anySize},
         {{0, 280, 10, 300}, {0, 160, 10, 280}, {0, 0, 10, 160}}},
        {"all fixed", 300, 10, automatic, 2, {wide(2, 50), wide(2, 30)}, {{2, 34, 8, 84}, {2, 2, 8, 32}}},
        {"limits across",
         300,
         100,
         automatic,
         2,
         {{{}, {2, 30}}, {{}, {150, NAN}}},
         {{2, 151, 32, 298}, {2, 2, 152, 149}}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(flowLayout(c.width, c.height, c.direction, c.margin, c.children), c.expected) << c.name;
}

// The container is a single pixel, so margins and minimum sizes cannot fit. Sizes may be wrong in
// such a case, but no edge may pass its opposite one.
TEST(FlowLayout, InvertsNoRectangle) {
    const FlowLimits children[] = {anySize, wide(-1e300, -5), wide(1e300, 1e300), {{NAN, NAN}, {-INFINITY, -1}}};
    for (const double margin : {1.0, 500.0, 1e300})
        for (const zkrect& r : flowLayout(1, 1, FlowDirection::leftToRight, margin, children))
            EXPECT_TRUE(r.left <= r.right && r.top <= r.bottom) << r << " with margin " << margin;
}

TEST(GridLayout, DerivesItsShape) {
    const struct {
        // NaN asks for the number to be derived from the children: 7 children in 2 rows need 4
        // columns. If both are NaN, 5 children give 3 rows of 2.
        double rows, columns;
        int children;
        // Drops rows and columns that would stay empty: 10 children in a 4 by 4 grid need 3 rows,
        // and 3 children need one row of 3 columns.
        bool eliminate;
        // Empty when no grid is possible. Fractions are cut off, so 4.9 means 4 rows, while 0.5
        // means none and gives no shape.
        std::optional<GridShape> expected;
    } cases[] = {
        {NAN, 3, 7, false, {{3, 3}}},   {2, NAN, 7, false, {{2, 4}}}, {NAN, NAN, 5, false, {{3, 2}}},
        {NAN, NAN, 1, false, {{1, 1}}}, {4.9, 4, 3, false, {{4, 4}}}, {4, 4, 3, true, {{1, 3}}},
        {4, 4, 10, true, {{3, 4}}},     {0.5, 2, 3, false, {}},       {2, -1, 3, true, {}},
        {INFINITY, NAN, 3, false, {}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(gridShape(c.rows, c.columns, c.children, c.eliminate), c.expected) << c.rows << " by " << c.columns;
}

// The width of 202 less three margins of 2 leaves 196. Weights 1 and 3 split it into 49 and 147,
// and equal columns get 98 each. Weights of the wrong count, or with a negative, infinite or NaN
// entry, or a sum of zero, fall back to equal columns. The third child has no cell and gets an
// empty rectangle.
TEST(GridLayout, UsesWeightsThatGiveProportions) {
    const Rects equal = {{2, 2, 48, 100}, {2, 102, 48, 200}, {}};
    EXPECT_EQ(gridLayout(202, 50, {1, 2}, 2, std::vector{1.0, 3.0}, {}, 3),
              (Rects{{2, 2, 48, 51}, {2, 53, 48, 200}, {}}));
    for (const std::vector<double>& weights :
         {std::vector<double>{NAN}, {1, 2, 3}, {3, -1}, {0, 0}, {1, INFINITY}, {1, NAN}})
        EXPECT_EQ(gridLayout(202, 50, {1, 2}, 2, weights, {}, 3), equal);
    // The margins alone exceed what an int can hold, and still the child gets an empty rectangle
    // at the first corner.
    EXPECT_EQ(gridLayout(202, 50, {INT_MAX, INT_MAX}, 2, {}, {}, 1), (Rects{{2, 2, 2, 2}}));
}

using Layouts = ContainerTest;

// Three columns share 300 - 4 * 15 = 240 pixels, so each is 80 wide and starts 95 after the
// previous one: 16, 111, 206. The hidden panel takes no cell and keeps its position, so c follows
// a directly.
TEST_F(Layouts, GridPlacesChildrenInTheirOwnUnits) {
    it.run(
        "g = uigridcontainer(f, 'GridSize', [1 3], 'Margin', 15); a = axes('Parent', g, 'Units', 'pixels');"
        "hidden = uipanel(g, 'Visible', 'off'); c = uicontainer(g); p = uipanel(g, 'Units', 'pixels'); drawnow");
    EXPECT_EQ(it.value("get(a, 'OuterPosition')"), "[16 16 80 170]");
    EXPECT_EQ(it.value("round(getpixelposition(c))"), "[111 16 80 170]");
    EXPECT_EQ(it.value("get(p, 'Position')"), "[206 16 80 170]");
    EXPECT_EQ(it.value("get(hidden, 'Position')"), "[0 0 1 1]");

    it.watch("c");
    // Events of the first layout are dropped, so the next check sees only what the redraw sends.
    it.takeEvents();
    it.run("set(g, 'BackgroundColor', 'r'); drawnow");
    EXPECT_EQ(it.takeEvents(), std::vector<std::string>{}) << "it is in its place already";
    it.run("set(f, 'Position', [10 10 360 200]); drawnow");
    // At 360 pixels each column is 100 wide, and the third starts at 16 + 2 * 115 = 246.
    EXPECT_EQ(it.value("get(p, 'Position')"), "[246 16 100 170]");
}

TEST_F(Layouts, GridWarnsOfWhatDoesNotFit) {
    it.run(
        "g = uigridcontainer(f, 'GridSize', [1 2], 'HorizontalWeight', [1 2 3], 'VerticalWeight', zeros(1, 0));"
        "uipanel(g); axes('Parent', g); last = uipanel(g, 'Units', 'pixels'); drawnow");
    std::vector<HostError> warnings = it.takeWarnings();
    // Only the first three warnings are compared. If there were fewer, resize would add empty ones
    // and the comparison would fail.
    warnings.resize(3);
    EXPECT_EQ(
        warnings,
        (std::vector<HostError>{
            {"ZEVRA:qv:uigridlayout:WidthDoesNotMatchWeightsSize", "Grid Layout Width 2 does not match weights size 3"},
            {"ZEVRA:qv:uigridlayout:HeightDoesNotMatchWeightsSize",
             "Grid Layout Height 1 does not match weights size 0"},
            {"ZEVRA:qv:uigridlayout:ChildrenDoNotFit", "There are 3 children to layout in a 2x1 grid."}}));
    // The empty rectangle at the top left corner reads as [1 201 0 0], since positions count from
    // the bottom of the 200 pixel figure and start at 1.
    EXPECT_EQ(it.value("get(last, 'Position')"), "[1 201 0 0]");
}

// Only the first panel has a cell. Once moved to f, the others must read their default sizes, not
// the empty rectangle the grid had for them.
TEST_F(Layouts, WhatHadNoRoomHasASizeElsewhere) {
    it.run(
        "g = uigridcontainer(f, 'GridSize', [1 1]); uipanel(g); a = axes('Parent', g); p = uipanel(g, 'Units', "
        "'pixels');"
        "u = uicontrol(g); drawnow; set([a p u], 'Parent', f);");
    EXPECT_EQ(it.value("{get(a, 'OuterPosition') get(p, 'Position') get(u, 'Position')}"),
              "{[0 0 1 1] [1 1 300 200] [20 20 60 20]}");
}

// The limits exist as properties only while the parent is a flow container. This follows them
// through setting, reset to the default, leaving the container, creation and a round trip through
// a structure.
TEST_F(Layouts, FlowChildrenHaveLimitsWhileTheyAreInIt) {
    it.run("w = uiflowcontainer(f); a = uicontrol(w); b = uicontrol(w);");
    EXPECT_EQ(it.value("get(a, 'HeightLimits')"), "[2 Inf]");
    it.run("drawnow; set(a, 'WidthLimits', [10 50], 'Tag', 'a'); drawnow");
    EXPECT_EQ(it.value("get(a, 'Position')"), "[3 3 50 196]") << "they have changed after the first layout";
    it.run("set([a b], struct('HeightLimits', [2 80]))");
    EXPECT_EQ(it.value("get([a b], {'Tag' 'WidthLimits' 'HeightLimits'})"), "{'a' [10 50] [2 80]; '' [2 Inf] [2 80]}");
    EXPECT_EQ(it.errorOf("set(a, 'HeightLimits', 'high')").identifier, "ZEVRA:qv:propswch:PropertyError");
    it.run("set(a, 'HeightLimits', 'default')");
    it.run("set(w, 'Children', [a; b]); set(w, 'Margin', 3); drawnow");
    // Now a is first in Children and so lies at the right end: 300 - 3 - 50 = 247, read as 248.
    EXPECT_EQ(it.value("get(a, 'Position')"), "[248 4 50 194]");
    it.run("set(a, 'Parent', f)");
    EXPECT_NE(it.errorOf("get(a, 'WidthLimits')").text, "");
    // The axes call names HeightLimits before Parent, so the limit must be accepted although the
    // parent that gives it a meaning comes later.
    it.run("c = uicontrol(w, 'WidthLimits', [5 6]); d = axes({'HeightLimits' 'Parent'}, {[7 8] w})");
    EXPECT_EQ(it.value("get([c d], {'WidthLimits' 'HeightLimits'})"), "{[5 6] [2 Inf]; [2 Inf] [7 8]}");
    // The copy is made in f, where the limits do not apply, but it must bring them along: once in
    // w it is 6 pixels wide, its maximum.
    it.run("e = struct2handle(handle2struct(c), f); set(e, 'Parent', w); drawnow, p = get(e, 'Position');");
    EXPECT_EQ(it.value("{get(e, 'WidthLimits') p(3)}"), "{[5 6] 6}");
    EXPECT_EQ(it.errorOf("uicontrol(f, 'WidthLimits', [5 6])").text, "Invalid uicontrol property: 'WidthLimits'.");
}

TEST_F(Layouts, FollowANewOrderOfChildren) {
    for (const std::string container : {"uiflowcontainer(f)", "uigridcontainer(f, 'GridSize', [1 2])"}) {
        it.run("w = " + container +
               "; a = uicontrol(w); b = uicontrol(w); drawnow; before = get([a b], 'Position');"
               "set(w, 'Children', [a; b]); drawnow");
        // Comparing [b a] with the earlier [a b] shows that the two controls have swapped places
        // exactly.
        EXPECT_EQ(it.value("same(get([b a], 'Position'), before)"), "true") << container;
    }
}

// The picture is that of the same change by a script after the layout.
TEST_F(Layouts, ShowAtOnceWhatAResizeFcnChanges) {
    const char* changes[] = {
        "set(b, 'Visible', 'off')",
        "if ishandle(b), delete(b); end",
        "if count(get(w, 'Children')) < 3, uipanel(w, 'BackgroundColor', 'g'); end",
        "set(w, 'Children', [a; b])",
        "set(w, 'Margin', 20)",
        "set(w, 'BackgroundColor', 'm')",
        "set(b, 'BackgroundColor', 'c')",
        "set(a, 'Title', 'T', 'BorderWidth', 5, 'BorderType', 'line')",
        "set(l, 'LineWidth', 9)",
        "set(x, 'XLim', [0 5])",
        "set(f, 'Color', 'm')",
        "set(w, 'FlowDirection', 'topdown')",
        "set(b, 'WidthLimits', [2 30])",
        "set(w, 'GridSize', [2 1])",
    };
    for (const std::string container : {"uiflowcontainer(f, ", "uigridcontainer(f, 'GridSize', [1 3], "})
        for (const std::string change : changes) {
            const bool isFlow = container.find("flow") != std::string::npos;
            // Skips changes to properties the container does not have: GridSize for a flow,
            // FlowDirection and the limits for a grid.
            if ((isFlow && change.find("GridSize") != std::string::npos) ||
                (!isFlow && (change.find("Flow") != std::string::npos || change.find("Limits") != std::string::npos)))
                continue;
            // Builds the whole scene anew for each picture, so the two pictures differ only in
            // when the change happens. Only the script passed in draws it.
            const auto picture = [&](const std::string& script) {
                it.run(
                    "delete(get(f, 'Children')); set(f, 'Color', 'k'); x = axes('Position', [0 0 0.1 0.1]); "
                    "l = line([0 1], [0 1]); w = " +
                    container +
                    "'Position', [0.1 0.1 0.9 0.9]); "
                    "a = uipanel(w, 'BackgroundColor', 'r'); b = uipanel(w, 'BackgroundColor', 'b'); " +
                    script);
                return it.pixels("f").pixels;
            };
            std::string quoted = change;
            // Doubles each quote, because the change becomes a string inside a script: 'off' turns
            // into ''off''. Stepping by 2 passes over both quotes, otherwise the loop would never
            // end.
            for (size_t at = 0; (at = quoted.find('\'', at)) != std::string::npos; at += 2) quoted.insert(at, 1, '\'');
            const auto during = picture("set(a, 'ResizeFcn', '" + quoted + "'); drawnow");
            EXPECT_TRUE(during == picture("drawnow; " + change + "; drawnow")) << container << change;
        }
}

// Each call sets another margin, which changes the size of a and so calls for the next one. The
// drawing must give up after a limited number of rounds, and a later drawnow must not start them
// again.
TEST_F(Layouts, EndAlthoughAResizeFcnNeverAgrees) {
    it.run(
        "w = uiflowcontainer(f); n = 0; a = uipanel(w, 'ResizeFcn', 'n = n + 1; set(w, ''Margin'', 2 + n)'); drawnow");
    EXPECT_GT(it.number("n"), 1);
    EXPECT_LT(it.number("n"), 20);
    it.run("before = n; drawnow; pause(0.01)");
    EXPECT_EQ(it.value("n == before"), "true");
}

// A position set by a script lasts only until the next drawnow, where the layout restores its own,
// although nothing about the container has changed.
TEST_F(Layouts, PutControlsBackThatWereMoved) {
    for (const char* container : {"uiflowcontainer", "uigridcontainer"})
        for (const char* child : {"uicontrol(w)", "uitable(w)", "uipanel(w)"}) {
            it.run("w = " + std::string(container) + "(f); h = " + child +
                   "; drawnow; before = get(h, 'Position');"
                   "set(h, 'Position', [0.1 0.1 0.1 0.1]); drawnow");
            EXPECT_EQ(it.value("get(h, 'Position')"), it.value("before")) << container << child;
            // Removes the container with its child, so the next round starts with an empty f.
            it.run("delete(w)");
        }
}

// Each deed runs while the layout still has panels to place, and may delete or move the panel, its
// siblings, the container or the whole figure. The figure h is new in each round because some
// deeds destroy it, while f stays as a place to move to.
TEST_F(Layouts, SurviveWhatAResizeFcnDoes) {
    for (const char* command : {"uiflowcontainer(h)", "uigridcontainer(h, 'GridSize', [2 2])"})
        for (const char* deed : {"delete(gcbo)", "delete(get(g, ''Children''))", "delete(g)", "delete(h)",
                                 "set(get(g, ''Children''), ''Parent'', f)", "set(g, ''Parent'', f)", "drawnow"}) {
            SCOPED_TRACE(std::string(command) + ": " + deed);
            // The flag is set before the deed, which may delete the very object whose callback is
            // running. Quotes in the deeds are doubled already, as they end up inside this string.
            it.run(std::string("ran = 0; h = figure; g = ") + command +
                   "; for k = 1:3, uipanel(g, 'ResizeFcn', 'ran = 1; " + deed + "'); end; drawnow");
            EXPECT_EQ(it.number("ran"), 1);
        }
}

}  // namespace
