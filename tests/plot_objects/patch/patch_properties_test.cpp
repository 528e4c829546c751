// The data of patches: what is accepted, how the views follow the stored arrays, and what keeps a patch from being
// drawn.
#include <cmath>

#include "bridges/dictionary_bridge.h"
#include "include/patches.h"
#include "tests/plot_objects/plot_test.h"

// The vertices in five climb by 1 for each 10 in x, so a coordinate tells its vertex: x = 20 is
// the third.
struct PatchProperties : PlotTest {
    PatchProperties() { it.run("h = patch; five = [0 0; 10 1; 20 2; 30 3; 40 4];"); }
    // names is script text: one quoted name, or several in braces for one combined answer.
    std::string get(const std::string& names) { return it.value("get(h, " + names + ")"); }
};

TEST_F(PatchProperties, StartAsOneWhiteTriangle) {
    EXPECT_EQ(get("{'Faces' 'Vertices' 'XData' 'ZData' 'CData' 'FaceColor' 'EdgeColor'}"),
              "{[1 2 3] [0 1; 1 1; 0 0] [0; 1; 0] [] [] [1 1 1] [0 0 0]}");
    EXPECT_TRUE(object("h")->hasZeroZ);
}

TEST_F(PatchProperties, RejectArraysOfTheWrongShape) {
    // The identifiers lack their common prefix, which the comparison puts in front. Vertices are
    // numbered from 1, hence the 0 among the bad face values.
    const struct {
        const char *setting, *id;
    } cases[] = {
        {"'Vertices', zeros(0, 2)", "patch:VerticesMustHave2To3Columns"},
        {"'Vertices', ones(4, 4)", "patch:VerticesMustHave2To3Columns"},
        {"'Vertices', reshape(1:8, 2, 2, 2)", "patch:VerticesMustBe2D"},
        {"'Faces', [1 0 2]", "patch:BadFaceValues"},
        {"'Faces', reshape(1:8, 2, 2, 2)", "patch:BadFaceDimensions"},
        {"'FaceVertexCData', ones(3, 2)", "patch:BadFaceVertexCDataDimensions"},
        {"'FaceVertexAlphaData', []", "patch:BadFaceVertexAlphaDataDimensions"},
        {"'CData', reshape(1:8, 2, 2, 2)", "patch:CData_matrix_check:BadMatrixDimensions"},
        {"'CData', int8(1)", "set_chck:ExpectedDoubleOrFloat"},
        {"'XData', {1}", "set_chck:ExpectedNumeric"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(it.errorOf("set(h, " + std::string(c.setting) + ")").identifier, "ZEVRA:qv:" + std::string(c.id));
    EXPECT_EQ(get("{'Faces' 'Vertices' 'FaceVertexCData'}"), "{[1 2 3] [0 1; 1 1; 0 0] []}");
}

TEST_F(PatchProperties, ShowFacesAsColumns) {
    // Each face becomes a column. The first stops at NaN and repeats its last corner: 0, 10, 20,
    // 20. Vertex 9 does not exist, so the second repeats 30 in the same way. A face that begins
    // with NaN becomes a column of zeros.
    it.run("set(h, 'Vertices', five, 'Faces', [1 2 3 NaN; 2 3 4 9; NaN 1 2 3])");
    EXPECT_EQ(get("'XData'"), "[0 10 0; 10 20 0; 20 30 0; 20 30 0]");
    // One face over all five vertices takes the five new x values, which would show in kept if it
    // still shared storage with the patch.
    it.run("kept = get(h, 'Vertices'); set(h, 'Faces', 1:5, 'XData', 5:9)");
    EXPECT_EQ(it.value("kept"), it.value("five")) << "a value that was read does not change";
    // Two columns of three make two faces with vertices of their own, numbered down the columns,
    // so CData is stored as 1, 3, 5, 2, 4, 6.
    it.run("set(h, 'XData', [1 4; 2 5; 3 6], 'YData', [0 0; 1 1; 0 0], 'ZData', ones(3, 2), 'CData', [1 2; 3 4; 5 6])");
    EXPECT_EQ(get("{'Faces' 'FaceVertexCData' 'CData'}"), "{[1 2 3; 4 5 6] [1; 3; 5; 2; 4; 6] [1 2; 3 4; 5 6]}");
    EXPECT_FALSE(object("h")->hasZeroZ);
    // One row, two faces, three channels: the first face gets 1, 3, 5 and the second 2, 4, 6.
    // Eighths stay below 1 and are exact in binary, so multiplying by 8 brings back whole numbers.
    it.run("set(h, 'CData', reshape(1:6, 1, 2, 3) / 8, 'ZData', [])");
    EXPECT_EQ(it.value("get(h, 'FaceVertexCData') * 8"), "[1 3 5; 2 4 6]");
    EXPECT_TRUE(object("h")->trueColor && object("h")->hasZeroZ);
}

TEST_F(PatchProperties, AnnounceTheArraysThatAViewRewrites) {
    it.watch("h");
    it.run("set(h, 'XData', [1 2 3], 'CData', 1)");
    // The stored arrays are announced before the view through which they are rewritten.
    EXPECT_EQ(it.takeEvents(),
              (std::vector<std::string>{"set Faces", "set Vertices", "set XData", "set FaceVertexCData", "set CData"}));
    it.run("delete(h)");
    it.takeEvents();
}

TEST_F(PatchProperties, SurviveAListenerThatDeletesThePatch) {
    const auto destroy = [](QBInterface* source, void*, void*, bool) {
        qbdDestroyObject(qv::graphicsObjectOf(source));
    };
    // The first name is the stored array whose listener strikes, the second the view that rewrites
    // this array when it is set.
    for (const auto& [heard, set] :
         {std::pair{"Faces", "XData"}, {"Vertices", "ZData"}, {"FaceVertexCData", "CData"}}) {
        it.run("h = patch;");
        qbdSetAttachment(object("h")->qbi, this);  // the listener skips objects without one
        // The listener belongs to the class, not to one patch, so it is deleted before the next
        // round works with another patch.
        QBListener* listener = qbdNewClassPreSetListener(object("h")->qbi->getDatabaseClass(), heard, destroy);
        // Whether the call reports an error is left open; it has to return, and the handle has to
        // be dead afterwards.
        it.errorOf("set(h, '" + std::string(set) + "', [1 2 3])");
        qbdDeleteListener(listener);
        EXPECT_EQ(it.value("ishandle(h)"), "false") << heard;
    }
}

TEST_F(PatchProperties, KeepTheColorsThatAListenerSetsMeanwhile) {
    it.run(
        "set(h, 'Vertices', five, 'Faces', [1 2 3; 3 4 5], 'FaceVertexCData', [1; 2; 3; 4; 5], 'FaceColor', 'interp')");
    static bool isFirst;
    // Set apart from the declaration, because the initializer of a static would run just once if
    // the test is repeated in one process.
    isFirst = true;
    qbdSetAttachment(object("h")->qbi, this);  // the listener skips objects without one
    QBListener* listener = qbdNewClassPreSetListener(object("h")->qbi->getDatabaseClass(), "FaceVertexCData",
                                                     [](QBInterface*, void*, void*, bool) {
                                                         // The set below makes the listener fire again. The
                                                         // flag is cleared before that, or the listener would
                                                         // call itself without end.
                                                         if (std::exchange(isFirst, false))
                                                             host().run("set(h, 'FaceVertexCData', 7)");
                                                     });
    // Column 2 begins with vertex 3, which also ends column 1. Moving it in one face alone gives
    // that face a vertex of its own, which needs a colour too. The rewritten colours must then not
    // replace the 7 that was set meanwhile.
    it.run("x = get(h, 'XData'); x(1, 2) = 0; set(h, 'XData', x)");
    qbdDeleteListener(listener);
    EXPECT_EQ(get("'FaceVertexCData'"), "7");
}

TEST_F(PatchProperties, GiveTheAxesItsLimits) {
    // Seven colours fit neither the five vertices nor the single face, yet they all go into the
    // colour limits.
    it.run("set(a, 'XLimMode', 'auto'); set(h, 'Vertices', five, 'Faces', [2 3 4], 'CData', [3 4 5 6 7 8 9])");
    EXPECT_EQ(it.value("get(a, {'XLim' 'CLim'})"), "{[10 30] [3 9]}") << "only the vertices in use; all colours";
    it.run("set(h, 'FaceVertexCData', ones(5, 3), 'Faces', [1 2 3]); l = get(a, 'XLim');");
    EXPECT_EQ(it.value("l"), "[0 20]") << "true colours count before another renderer is chosen";
    EXPECT_TRUE(it.takeWarnings().empty());
}

TEST_F(PatchProperties, CountOnlyWhereManualLimitsShowThem) {
    it.run("set(a, 'YLimMode', 'auto'); set(h, 'Vertices', [0 0; 120 0; 120 60])");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[0 60]");
    // The long side rises by 60 over 120, so at x = 40 it has reached 20, although no vertex lies
    // there.
    it.run("set(a, 'XLim', [0 40])");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[0 20]");
    it.run("set(h, 'Vertices', [0 0; 30 20; NaN 60])");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[0 20]") << "a vertex without an x does not show";
}

TEST_F(PatchProperties, AreTransparentWhileAnyOfThreePropertiesSaysSo) {
    for (const char* create : {"h = patch;", "h = surface;"}) {
        it.run(create + std::string("set(h, 'FaceAlpha', 0.5, 'EdgeAlpha', 0.5, 'LineSmoothing', 'on')"));
        // The three are switched off one after another, with the check before each step, so the
        // last one left must be enough by itself.
        for (const char* setting : {"'LineSmoothing', 'off'", "'EdgeAlpha', 1", "'FaceAlpha', 1"}) {
            EXPECT_TRUE(object("h")->transparent) << create << setting;
            it.run("set(h, " + std::string(setting) + ")");
        }
        EXPECT_FALSE(object("h")->transparent) << create;
    }
}

TEST_F(PatchProperties, ComputeNormalsUntilTheyAreGiven) {
    // n is read while the corners run counter-clockwise; the reverse order must turn the normals
    // around.
    it.run("set(h, 'Vertices', [0 0 0; 1 0 0; 0 1 0]); n = get(h, 'VertexNormals'); set(h, 'Faces', [1 3 2])");
    EXPECT_EQ(it.value("{n(1, :) get(h, 'NormalMode')}"), "{[0 0 1] 'auto'}");
    // n == n gives ones throughout, so equal sums mean that each of the new normals matches -n.
    EXPECT_EQ(it.value("sum(get(h, 'VertexNormals') == -n)"), it.value("sum(n == n)"));
    // Given normals switch the mode to 'manual', and the change of faces after them leaves them as
    // they are.
    it.run("set(h, 'VertexNormals', ones(3, 3), 'Faces', [1 2 3])");
    EXPECT_EQ(get("{'VertexNormals' 'NormalMode'}"), "{[1 1 1; 1 1 1; 1 1 1] 'manual'}");
}

TEST_F(PatchProperties, WarnOfArraysThatDisagree) {
    const struct {
        const char *settings, *warning;
    } cases[] = {
        {"'Faces', [1 2 6]", "Values in patch Faces must be in [1 : rows(Vertices)] - not rendering"},
        {"'FaceColor', 'flat'", "Patch FaceVertexCData of size 0 cannot be used with Flat shading"},
        {"'FaceColor', 'flat', 'CData', 1:3",
         "Patch FaceVertexCData length (3) must equal 1, Vertices length (5), or Faces length (2) for flat FaceColor"},
        {"'FaceVertexCData', [1 0 0]", "RGB color data not yet supported in Painter's mode"},
        {"'EdgeColor', 'interp', 'CData', 1:2", "Color Data is not set for Interpolated shading"},
        {"'EdgeColor', 'flat', 'CData', 1:2",
         "Patch FaceVertexCData length (2) must equal Vertices length (5) for flat EdgeColor"},
        {"'FaceAlpha', 'flat'", "Patch FaceVertexAlphaData of size 0 cannot be used with Flat Alpha."},
        {"'EdgeAlpha', 'flat', 'FaceVertexAlphaData', [1; 1; 1]",
         "Patch FaceVertexAlphaData length (3) must equal 1, Vertices length (5), or Faces length (2) for flat Alpha."},
        {"'FaceAlpha', 'interp'", "Alpha Data is not set for Interpolated shading"},
        {"'MarkerFaceColor', 'flat'", "Color Data is not set for marker flat coloring"},
    };
    it.run("set(f, 'Renderer', 'painters')");
    for (const auto& c : cases) {
        // Two faces and five vertices keep the permitted lengths 1, 2 and 5 apart, so three values
        // fit none of them. Flat edges do not take one colour per face, which is why two values
        // fail there.
        it.run("delete(h); h = patch('Vertices', five, 'Faces', [1 2 3; 3 4 5], " + std::string(c.settings) + ");");
        // Drops what making the patch may have warned of, so that the check alone accounts for the
        // one warning.
        it.takeWarnings();
        EXPECT_FALSE(GO_OkToRender(object("h"), 1)) << c.settings;
        const std::vector<HostError> warnings = it.takeWarnings();
        ASSERT_EQ(warnings.size(), 1u) << c.settings;
        EXPECT_EQ(warnings[0].text, c.warning);
    }
}

TEST_F(PatchProperties, AreReadByOtherLibraries) {
    it.run(
        "set(f, 'Colormap', [1 0 0; 0 0 1]); set(h, 'Vertices', five, 'Faces', [1 2 3 NaN; 2 3 4 5], 'CData', [1 2], "
        "'CDataMapping', 'direct', 'FaceVertexAlphaData', transpose(1:5)); drawnow");
    GObject_tag* patch = object("h");
    EXPECT_EQ(getNumFaces(patch), 2);
    // Faces count from 0 here. The NaN at the end of the first is no corner, and a face past the
    // last has 0 corners, while a negative number throws.
    EXPECT_EQ((std::array{getNumVertices(patch, 0), getNumVertices(patch, 1), getNumVertices(patch, 2)}),
              (std::array{3, 4, 0}));
    EXPECT_ANY_THROW(getNumVertices(patch, -1));
    std::array<double, 7> v;
    const auto read = [&](int face, int corner) {
        return getPatchVertexData(patch, face, corner, &v[0], &v[1], &v[2], &v[3], &v[4], &v[5], &v[6]);
    };
    EXPECT_EQ(read(1, 2), 0);
    // Position, then red, green and blue, then alpha. Corner 2 of face 1 is vertex 4, at (30, 3).
    // The face has colour 2, blue in the colormap, while alpha comes from the vertex.
    EXPECT_EQ(v, (std::array<double, 7>{30, 3, 0, 0, 0, 1, 4}));
    // The place filled up with NaN is reported by a result of 1 instead of 0.
    EXPECT_EQ(read(0, 3), 1);
}
