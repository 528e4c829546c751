// Groups and transforms: what they pass to their children, their limits, their pictures, and clicks.
#include "include/texts.h"
#include "tests/plot_objects/plot_test.h"

namespace {

constexpr uint32_t red = 0xff0000, green = 0x00ff00;

// `shift(x, y)` gives a matrix that moves by x and y: the offsets stand in its last column.
struct Groups : PlotTest {
    Groups() { it.run("shift = @(x, y) [1 0 0 x; 0 1 0 y; 0 0 1 0; 0 0 0 1];"); }
    // The first `count` of the limits kept for an object, in the order least x, greatest x, least
    // y, greatest y, then z.
    std::vector<double> limits(const char* name, int count) {
        const double* values = object(name)->dataLimits.values;
        return {values, values + count};
    }
};
using Limits = std::vector<double>;

TEST_F(Groups, CheckTheirArguments) {
    EXPECT_EQ(it.errorOf("qvgroup(1)").text, "Not enough input arguments.");
    EXPECT_EQ(it.errorOf("qvtransform(1, 2, 3)").text, "Too many input arguments.");
    EXPECT_EQ(it.errorOf("qvtransform('Matrix', zeros(3, 3))").identifier, "ZEVRA:qv:qvtransform:BadMatrixDimensions");
    // The failed calls have left no half-made object in the axes.
    EXPECT_EQ(it.value("get(a, 'Children')"), "[]");
    EXPECT_EQ(it.value("get(get(get(qvgroup, 'Annotation'), 'LegendInformation'), 'IconDisplayStyle')"), "'off'");
}

TEST_F(Groups, PassVisibleAndSelectedDown) {
    // The line starts out hidden, yet ends up visible: a group hands each change of the property
    // down and overwrites what the child had.
    it.run(
        "g = qvgroup; t = qvtransform('Parent', g); l = line('Parent', t, 'Visible', 'off');"
        "set(g, 'Visible', 'off'); set(g, 'Visible', 'on', 'Selected', 'on')");
    EXPECT_EQ(it.value("get(l, {'Visible', 'Selected'})"), "{'on' 'on'}");
    it.run("image(1, 'Parent', t);");
    EXPECT_EQ(it.value("ishandle([g t l])"), "[true true false]") << "newplot spares the groups around the image";
}

TEST_F(Groups, MethodsEditTheMatrix) {
    it.run("t = qvtransform; before = get(t, 'Matrix');");
    // Puts the transform's interface into a script variable, so that its methods can be called as
    // functions.
    inSetVariable("h", QBInterfaceType::getType()->getZevraConversion()->valueToArray(object("t")->qbi));
    // Each method multiplies from the right, so the offset 1, 2, 3 is neither scaled nor turned;
    // from the left it would end as -4, 2, 6. A rotation about an axis of length zero changes
    // nothing. The comparison with 0 also demands an exact quarter turn, without the rounding of
    // cos(pi / 2).
    it.run("translate(h, 1, 2, 3); scale(h, 2, 2, 2); rotate(h, 90, 0, 0, 1); rotate(h, 9, 0, 0, 0); update(h);");
    EXPECT_EQ(it.number("max(max(abs(get(t, 'Matrix') - [0 -2 0 1; 2 0 0 2; 0 0 2 3; 0 0 0 1])))"), 0);
    it.run("setidentity(h)");
    EXPECT_EQ(it.value("get(t, 'Matrix')"), it.value("before"));
}

TEST_F(Groups, LimitsAreThoseOfTheTransformedChildren) {
    // The matrix maps x to 10 - y and y to x, so the line from 1 to 2 and 3 to 4 covers 6 to 7 and
    // 1 to 2. The empty line, the hidden one and the text add nothing.
    it.run(
        "g = qvgroup; t = qvtransform('Parent', g); l = line([1 2], [3 4], 'Parent', t);"
        "line([], [], 'Parent', t); line([9 9], [9 9], 'Parent', t, 'Visible', 'off'); text(50, 50, 'x', 'Parent', t);"
        "set(t, 'Matrix', [0 -1 0 10; 1 0 0 0; 0 0 1 0; 0 0 0 1]);");
    EXPECT_EQ(limits("g", 6), (Limits{6, 7, 1, 2, 0, 0}));
    it.run("set(a, 'YLimMode', 'auto')");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[1 2]");
    // A single pixel centred on x = 20 reaches 20.5, which the matrix turns into y.
    it.run("image('CData', 1, 'XData', 20, 'YData', 3.5, 'Parent', t);");
    EXPECT_EQ(it.value("get(a, 'YLim') >= [0 20.5]"), "[true true]") << "a new child moves the axes' limits";
    // Asking for the limits brings them up to date. A group with nothing in it then holds infinity
    // in every place, the lower limits included.
    it.run("delete(get(t, 'Children')); get(a, 'YLim');");
    EXPECT_EQ(limits("g", 10), Limits(10, INFINITY));
}

// `g` is a group and `t` a transform that moves x by 100. Their lines lie from 1 to 3 and in front of 100.
TEST_F(Groups, LimitsOfTheAxesHoldWhatShows) {
    // Each change starts from the same two lines. On a logarithmic axis, values that are not
    // positive are left out, so 0.5 is the least and gives 0.1, and the matrix works on the
    // logarithms: a shift by 3 turns 1 to 10 into 1000 to 10000. With the inexact cosine the line
    // is only about 1e-16 wide and counts as a single point at 0, hence -1 to 1. When nothing
    // counts, the limits are 0 to 1.
    const struct {
        const char *change, *limits;
    } cases[] = {
        {"", "[0 120]"},
        {"delete(g)", "[100 102]"},
        {"delete(t); line([-3 0.5 8], 1:3, 'Parent', g); set(a, 'XScale', 'log')", "[0.1 10]"},
        {"delete([g; get(t, 'Children')]); line([1 10], [0 1], 'Parent', t); set(t, 'Matrix', shift(3, 0));"
         "set(a, 'XScale', 'log')",
         "[1000 10000]"},
        {"delete([g; get(t, 'Children')]); line([1 2], [0 0], 'Parent', t); c = cos(pi / 2);"
         "set(t, 'Matrix', [c -1 0 0; 1 c 0 0; 0 0 1 0; 0 0 0 1])",
         "[-1 1]"},
        {"set(t, 'XLimInclude', 'off')", "[1 3]"},
        {"set(t, 'Visible', 'off')", "[1 3]"},
        {"set([g t], 'Visible', 'off'); line([5 6], [0 1], 'Parent', g); drawnow; set(g, 'Visible', 'on')", "[1 6]"},
        {"set([g t], 'XLimInclude', 'off')", "[0 1]"},
    };
    for (const auto& c : cases) {
        it.run(
            "delete(get(a, 'Children')); set(a, 'XScale', 'linear', 'XLimMode', 'auto'); g = qvgroup;"
            "t = qvtransform('Matrix', shift(100, 0)); line([1 3], [0 1], 'Parent', g); line([0 2], [0 1], 'Parent', "
            "t);"
            "drawnow;" +
            std::string(c.change) + "; drawnow");
        EXPECT_EQ(it.value("get(a, 'XLim')"), c.limits) << c.change;
    }
    it.run("surface([0 9; 9 9], 'Parent', qvgroup('CLimInclude', 'off'));");
    EXPECT_EQ(it.value("get(a, 'CLim')"), "[0 1]");
}

TEST_F(Groups, CountForTheLimitsLikeTheirChildren) {
    it.run("set(a, 'XLimMode', 'auto', 'YLimMode', 'auto'); lifted = [1 0 0 0; 0 1 0 0; 0 0 1 7; 0 0 0 1];");
    for (const std::string child :
         {"line([2 4], [3 5], 'Parent', p)", "line([2 4], [3 5], [6 NaN], 'Parent', p)",
          "set(line([2 4], [3 5], [6 7], 'Parent', p), 'XData', [], 'YData', [], 'ZData', [])",
          "patch([2 4 4], [3 3 5], 'r', 'Parent', p)", "patch('Vertices', [2 4 6; 3 5 7], 'Faces', [], 'Parent', p)",
          "surface(4 + [0 1; 2 3], 'Parent', p)", "image('CData', [1 2; 3 4], 'Parent', p)",
          "rectangle('Position', [2 3 4 5], 'Parent', p)", "text(2, 3, 'x', 'Parent', p)"}) {
        // Builds the same child in the given parent, next to a line that is always there, and
        // returns all five limits. The result for the axes themselves is the measure for a group
        // and for a transform nested in one.
        const auto limitsIn = [&](const std::string& parent) {
            it.run("delete(get(a, 'Children')); line([1 2], [1 2], [4 5]); p = " + parent + "; " + child + ";");
            return it.value("get(a, {'XLim' 'YLim' 'ZLim' 'CLim' 'ALim'})");
        };
        const std::string expected = limitsIn("a");
        EXPECT_EQ(limitsIn("qvgroup"), expected) << child;
        EXPECT_EQ(limitsIn("qvtransform('Parent', qvgroup)"), expected) << child;
    }
    // The matrix lifts flat data from 0 to z = 7, and a single value gets limits one to either
    // side.
    it.run("delete(get(a, 'Children')); line([2 4], [3 5], 'Parent', qvtransform('Matrix', lifted))");
    EXPECT_EQ(it.value("get(a, 'ZLim')"), "[6 8]");
}

TEST_F(Groups, LimitsOfTheAxesFollowOneTransformAmongMany) {
    // Only the last of forty transforms changes, after the limits have been worked out once. Its
    // line then tops out at 1 + 19 + 10 = 30, the others at 11, so a stale limit would show.
    it.run(
        "set(a, 'YLimMode', 'auto'); g = qvtransform('Matrix', shift(0, 10));"
        "for k = 1:40, t = qvtransform('Parent', g); line([1 2], [0 1], 'Parent', t); end; drawnow;"
        "set(t, 'Matrix', shift(0, 19))");
    EXPECT_EQ(it.value("max(get(a, 'YLim'))"), "30");
}

TEST_F(Groups, DrawTheirChildrenWhereTheMatricesPutThem) {
    // One object of each kind, placed relative to x and y, so the same scene can be drawn with the
    // offset in its data or in matrices.
    const auto scene = [](const std::string& x, const std::string& y, const std::string& parent) {
        return "x = " + x + "; y = " + y + "; p = " + parent +
               "; image('CData', reshape([0 1 0], 1, 1, 3), 'XData', [5 10] + x, 'YData', [5 10] + y, 'Parent', p);"
               "rectangle('Position', [20 + x, y, 20, 20], 'FaceColor', 'g', 'Parent', p);"
               "patch([0 30 30] + x, [0 0 15] + y, 'r', 'Parent', p); text(x, y + 30, 'text', 'Parent', p);"
               "line([0 40] + x, [25 10] + y, 'Color', 'r', 'Marker', 'o', 'Parent', p);"
               "line([0 40] + x, [28 28] + y, 'Color', 'r', 'EraseMode', 'xor', 'Parent', p);";
    };
    for (const char* mode :
         {"set(f, 'Renderer', 'painters');", "set(a, 'DrawMode', 'fast');", "set(f, 'Renderer', 'zbuffer');"}) {
        it.run(mode + scene("60.25", "20.25", "a"));
        const HostPicture expected = picture();
        // The matrices are set only after a first drawing, so what is shown already has to move.
        // The shifts add up to 60 and 20, which with 0.25 in the data equals the 60.25 and 20.25
        // used above.
        it.run("delete(get(a, 'Children')); t = qvtransform; u = qvtransform('Parent', qvgroup('Parent', t));" +
               scene("0.25", "0.25", "u") + "drawnow; set(t, 'Matrix', shift(50, 5)); set(u, 'Matrix', shift(10, 15))");
        // Guards against two empty pictures that agree.
        EXPECT_GT(expected.count(green), 100);
        EXPECT_TRUE(picture().pixels == expected.pixels) << mode;
        // The line moves away and back without the rest being redrawn, so it has to erase itself
        // without a trace.
        it.run("l = findobj(u, 'EraseMode', 'xor'); set(l, 'YData', [1 1]); set(l, 'YData', [28.25 28.25])");
        EXPECT_TRUE(picture().pixels == expected.pixels) << mode << " after an animated change";
        it.run("delete(t)");
    }
}

TEST_F(Groups, MoveAnimatedChildrenWhateverTheirOwnEraseMode) {
    it.run(
        "t = qvtransform('EraseMode', 'xor');"
        "patch([10 30 30 10], [10 10 30 30], 'r', 'EraseMode', 'xor', 'Parent', t);");
    for (const std::string renderer : {"painters", "zbuffer"}) {
        it.run("set(f, 'Renderer', '" + renderer + "'); set(t, 'Matrix', shift(0, 0)); drawnow;");
        // The patch goes from 10 to 30 over to 70 to 90. The first pixel lies in its new place,
        // the second in the old one, which must have been cleared.
        it.run("set(t, 'Matrix', shift(60, 0))");
        EXPECT_EQ(picture().at(100, 70), red) << renderer;
        EXPECT_NE(picture().at(40, 70), red) << renderer;
    }
}

TEST_F(Groups, HoldSeries) {
    // The columns make two lines with x from 1 to 2 and y from 1 to 5, which the matrix moves to
    // 11 to 12 and 6 to 10. The newest child comes first.
    it.run(
        "set(a, 'NextPlot', 'add', 'YLimMode', 'auto'); g = qvgroup;"
        "t = qvtransform('Parent', g, 'Matrix', shift(10, 5)); h = plot(t, [1 2; 3 5]);");
    EXPECT_EQ(it.value("get(t, 'Children') == [h(2); h(1)]"), "[true; true]");
    EXPECT_EQ(limits("g", 4), (Limits{11, 12, 6, 10}));
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[6 10]");
}

TEST_F(Groups, AMatrixThatChangesDepthSortsByDepth) {
    // The green patch is created later and covers the red one while both lie at z = 0. The matrix
    // then lifts the red one to 2, so the order of creation must give way to depth.
    it.run(
        "set(a, 'ZLim', [-5 5]); t = qvtransform; patch([10 50 50 10], [10 10 50 50], 'r', 'Parent', t);"
        "patch([0 60 60 0], [0 0 60 60], 'g'); set(t, 'Matrix', [1 0 0 0; 0 1 0 0; 0 0 1 2; 0 0 0 1]);");
    for (const std::string renderer : {"painters", "zbuffer"}) {
        it.run("set(f, 'Renderer', '" + renderer + "')");
        EXPECT_EQ(picture().at(50, 60), red) << renderer;
    }
}

TEST_F(Groups, AMatrixCanScaleThroughItsLastElement) {
    it.run(
        "t = qvtransform; line([10 90], [30 70], 'Color', 'r', 'LineWidth', 4, 'Parent', t);"
        "patch([20 60 40], [60 60 99], 'g', 'Parent', t);");
    for (const std::string renderer : {"painters", "zbuffer"}) {
        // Halves all coordinates in the usual way, as the measure for the matrix below, whose last
        // element 2 has the same effect because the result is divided by it.
        it.run("set(f, 'Renderer', '" + renderer + "'); set(t, 'Matrix', [0.5 0 0 0; 0 0.5 0 0; 0 0 0.5 0; 0 0 0 1])");
        const HostPicture expected = picture();
        EXPECT_GT(expected.count(red), 50) << renderer;
        it.run("set(t, 'Matrix', [1 0 0 0; 0 1 0 0; 0 0 1 0; 0 0 0 2])");
        EXPECT_TRUE(picture().pixels == expected.pixels) << renderer;
    }
}

TEST_F(Groups, AScaledTransformKeepsTheOrderOfItsFlatChildren) {
    it.run(
        "t = qvtransform('Matrix', [2 0 0 0; 0 2 0 0; 0 0 2 0; 0 0 0 1]);"
        "line([0 60], [15 15], 'Color', 'g', 'LineWidth', 4, 'Parent', t);"
        "patch([5 25 25 5], [5 5 25 25], 'r', 'Parent', t); line([0 60], [10 10], 'Color', 'g', 'LineWidth', 4, "
        "'Parent', t)");
    // The second matrix also lifts all children by 1. They still share one depth, so the order of
    // creation decides: line, patch, line.
    for (const std::string matrix : {"get(t, 'Matrix')", "get(t, 'Matrix') + [0 0 0 0; 0 0 0 0; 0 0 0 1; 0 0 0 0]"}) {
        it.run("set(t, 'Matrix', " + matrix + ")");
        EXPECT_EQ(picture().at(50, 60), red) << "the line below the patch, with " << matrix;
        EXPECT_EQ(picture().at(50, 70), green) << "the line above it, with " << matrix;
    }
}

// The light stands outside the transform, so the children are lit like data that lie where the matrix puts them.
TEST_F(Groups, LightTheirChildrenWhereTheMatrixPutsThem) {
    // `row` applies one row of a matrix to the corners by hand, so a cone can be drawn from moved
    // data and compared with one moved by a transform. One light is infinitely far away, the other
    // stands near the cone, so both directions and positions matter.
    it.run(
        "set(f, 'Renderer', 'zbuffer'); set(a, 'ZLim', [-200 200]);"
        "light('Position', [2 1 1]); light('Position', [150 10 50], 'Style', 'local', 'Color', 'g');"
        "v = [0 0 0; 30 0 10; 30 30 25; 0 30 15; 15 15 60]; row = @(m, r) m(r, 1) * v(:, 1) + m(r, 2) * v(:, 2) + "
        "m(r, 3) * v(:, 3) + m(r, 4);"
        "cone = @(v, way, parent) patch('Vertices', v, 'Faces', [1 2 5; 2 3 5; 3 4 5; 4 1 5], 'FaceColor', "
        "[0.8 0.8 0.8], 'EdgeColor', 'none', 'FaceLighting', way, 'BackFaceLighting', 'lit', 'Parent', parent);");
    // A quarter turn, an uneven scaling and a turn that also enlarges. Under the uneven one,
    // normals do not follow the matrix as points do.
    for (const std::string matrix :
         {"[0 -1 0 80; 1 0 0 20; 0 0 1 0; 0 0 0 1]", "[2 0 0 30; 0 1 0 5; 0 0 0.5 0; 0 0 0 1]",
          "[1 0 1 20; 0 1 0 20; -1 0 1 0; 0 0 0 1]"})
        for (const std::string way : {"flat", "gouraud", "phong"}) {
            it.run("m = " + matrix + "; h = cone([row(m, 1) row(m, 2) row(m, 3)], '" + way + "', a);");
            const HostPicture expected = picture();
            it.run("delete(h); h = qvtransform('Matrix', m); cone(v, '" + way + "', h);");
            const HostPicture shown = picture();
            // The greatest difference in any color channel of any pixel; up to 3 of 255 is
            // accepted as rounding.
            int farthest = 0;
            for (size_t i = 0; i < shown.pixels.size(); ++i)
                for (int shift : {0, 8, 16})
                    farthest = std::max(farthest, std::abs(int(shown.pixels[i] >> shift & 255) -
                                                           int(expected.pixels[i] >> shift & 255)));
            EXPECT_LE(farthest, 3) << way << ", " << matrix;
            it.run("delete(h)");
        }
}

TEST_F(Groups, KeepTextsInPlaceWhenTheirUnitsChangeOrTheyAreEdited) {
    // The twin has the matrix's shift in its own position, 10 + 60 and 10 + 20, so both texts must
    // have the same bounds.
    it.run(
        "t = qvtransform('Matrix', shift(60, 20)); h = text(10, 10, 'abc', 'Color', 'r', 'Parent', t);"
        "twin = text(70, 30, 'abc', 'Visible', 'off');");
    zkrect editor, expected;
    GetObjectTextBounds(object("h"), "abc", &editor);
    GetObjectTextBounds(object("twin"), "abc", &expected);
    EXPECT_TRUE(editor == expected);
    const HostPicture before = picture();
    for (const std::string units : {"pixels", "data"}) {
        // Changing the background and back forces a redraw with the new units.
        it.run("set(h, 'Units', '" + units + "'); set(a, 'Color', 'b'); drawnow; set(a, 'Color', 'k');");
        EXPECT_TRUE(picture().pixels == before.pixels) << units;
    }
    // The position is again that within the transform, not 70, 30. It is rounded because it went
    // through pixels.
    EXPECT_EQ(it.value("round(get(h, 'Position'))"), "[10 10 0]");
}

TEST_F(Groups, AreHitThroughTheirChildrenOrOnTheirArea) {
    // The lines cannot be hit themselves, so a click on one goes to the transform. The points lie
    // on the lower line, between the two lines, and left of where the matrix puts them.
    it.run(
        "t = qvtransform('Matrix', shift(60, 0)); l = line([0 40], [10 10], 'Parent', t, 'HitTest', 'off');"
        "m = line([0 40], [60 60], 'Parent', t, 'HitTest', 'off'); drawnow");
    const char* hits = "[hittest(f, [100 20]) hittest(f, [100 45]) hittest(f, [40 20])] == t";
    EXPECT_EQ(it.value(hits), "[true false false]");
    it.run("set(t, 'HitTestArea', 'on')");
    EXPECT_EQ(it.value(hits), "[true true false]");
    // The area spans only what shows, so without the lower line it shrinks to the upper one, and
    // the first two points fall outside.
    it.run("set(l, 'Visible', 'off')");
    EXPECT_EQ(it.value(hits), "[false false false]");
}

TEST_F(Groups, SurviveDeepNestingAndOddMatrices) {
    // 500 groups and 500 transforms inside each other, which drawing, visibility, hits and limits
    // all have to pass through.
    it.run(
        "top = qvtransform; p = top; for k = 1:500, p = qvtransform('Parent', qvgroup('Parent', p)); end;"
        "line([10 50], [10 10], 'Color', 'r', 'Parent', p); rectangle('Parent', p); image('Parent', p, 'CData', 1);");
    EXPECT_GT(picture().count(red), 35);
    it.run("set(top, 'Visible', 'off'); set(top, 'Visible', 'on'); hittest(f, [100 50]); set(a, 'YLimMode', 'auto');");
    // Every element gets the value, the last one included, so the division by it meets zero, NaN
    // and overflow. No picture is expected; the drawing only has to come to an end.
    for (const std::string value : {"0", "NaN", "Inf", "1e300"})
        for (const std::string renderer : {"painters", "zbuffer"})
            it.run("set(f, 'Renderer', '" + renderer + "'); set(top, 'Matrix', zeros(4, 4) + " + value + "); drawnow");
}

}  // namespace
