// Surfaces as objects: the forms of their command, their properties, and the warnings when they cannot be drawn.
#include "include/internal/figure_services.h"
#include "object_model/redraw.h"
#include "plot_objects/surface/surface_object.h"
#include "tests/plot_objects/plot_test.h"

// Every test starts with h, a surface made without data in the axes a and shown by the depth
// buffer. The two helpers wrap the host's get and set for h. The argument of set is the whole list
// of property pairs, with the quotes of the host's language.
struct Surfaces : PlotTest {
    Surfaces() { it.run("set(f, 'Renderer', 'zbuffer'); h = surface('Parent', a);"); }
    std::string get(const char* property) { return it.value("get(h, '" + std::string(property) + "')"); }
    void set(const std::string& settings) { it.run("set(h, " + settings + ")"); }
};

TEST_F(Surfaces, StartAsThreeByThreeVertices) {
    const struct {
        const char *property, *value;
    } rows[] = {
        {"XData", "[1 2 3; 1 2 3; 1 2 3]"},
        {"YData", "[1 1 1; 2 2 2; 3 3 3]"},
        {"ZData", "[1 0 0; 0 1 0; 0 0 1]"},
        {"CData", "[1 0 0; 0 1 0; 0 0 1]"},
        {"AlphaData", "1"},
        {"FaceOffsetFactor", "1.5"},
        {"FaceOffsetBias", "0.0001"},
        {"LineSmoothing", "'off'"},
        {"EraseMode", "'normal'"},
        {"SpecularExponent", "10"},
        {"SpecularColorReflectance", "1"},
    };
    for (const auto& row : rows) EXPECT_EQ(get(row.property), row.value) << row.property;
    // Three by three vertices have 2 * 2 cells of two triangles each.
    EXPECT_EQ(object("h")->primitiveCount, 8);
    // The flag stands for Z being zero throughout, and the default has ones on its diagonal.
    EXPECT_FALSE(object("h")->hasZeroZ);
}

TEST_F(Surfaces, ListWhatTheirPropertiesMayBe) {
    const std::string listing = it.printed("set(h)");
    // The part before the first blank line is the surface's own, and its last line break is kept.
    // Without a blank line, npos + 1 wraps to 0 and the comparison fails on an empty text. Braces
    // mark the default, so this also pins the default choices.
    EXPECT_EQ(listing.substr(0, listing.find("\n\n") + 1),
              "\tAlphaData\n"
              "\tAlphaDataMapping: [ none | direct | {scaled} ]\n"
              "\tCData\n"
              "\tCDataMapping: [ direct | {scaled} ]\n"
              "\tDisplayName\n"
              "\tEdgeAlpha: [ flat | interp ] -or- {an Alpha}.\n"
              "\tEdgeColor: [ none | flat | interp ] -or- {a ColorSpec}.\n"
              "\tFaceAlpha: [ flat | interp | texturemap ] -or- {an Alpha}.\n"
              "\tFaceColor: [ none | {flat} | interp | texturemap ] -or- a ColorSpec.\n"
              "\tLineStyle: [ {-} | -- | : | -. | none ]\n"
              "\tLineWidth\n"
              "\tMarker: [ + | o | * | . | x | square | diamond | v | ^ | > | < | pentagram | hexagram | {none} ]\n"
              "\tMarkerEdgeColor: [ none | {auto} | flat ] -or- a ColorSpec.\n"
              "\tMarkerFaceColor: [ {none} | auto | flat ] -or- a ColorSpec.\n"
              "\tMarkerSize\n"
              "\tMeshStyle: [ {both} | row | column ]\n"
              "\tXData\n"
              "\tYData\n"
              "\tZData\n"
              "\tFaceLighting: [ none | {flat} | gouraud | phong ]\n"
              "\tEdgeLighting: [ {none} | flat | gouraud | phong ]\n"
              "\tBackFaceLighting: [ unlit | lit | {reverselit} ]\n"
              "\tAmbientStrength\n"
              "\tDiffuseStrength\n"
              "\tSpecularStrength\n"
              "\tSpecularExponent\n"
              "\tSpecularColorReflectance\n"
              "\tVertexNormals\n"
              "\tNormalMode: [ {auto} | manual ]\n");
    EXPECT_NE(it.printed("get(h)").find("\tAnnotation = "), std::string::npos);
    // Asking twice must give the same object and not a new one for each call.
    EXPECT_EQ(it.value("same(get(h, 'Annotation'), get(h, 'Annotation'))"), "true");
}

TEST_F(Surfaces, TakeTheirDataFromTheCommand) {
    // Four matrices of one size but different values, so that a property filled from the wrong
    // argument shows. Z has 4 rows and 5 columns, which is why X defaults to 1:5 and Y to a column
    // of 4.
    it.run("Z = reshape(1:20, 4, 5); C = Z * 2; X = Z + 100; Y = Z + 200;");
    const struct {
        const char *arguments, *x, *y, *z, *c;
    } cases[] = {
        {"Z", "1:5", "[1; 2; 3; 4]", "Z", "Z"},
        {"Z, C", "1:5", "[1; 2; 3; 4]", "Z", "C"},
        {"X, Y, Z", "X", "Y", "Z", "Z"},
        {"X, Y, Z, C", "X", "Y", "Z", "C"},
        {"1:5, [1; 2; 3; 4], Z", "1:5", "[1; 2; 3; 4]", "Z", "Z"},
        {"[1; 2; 3; 4; 5], 1:4, Z, C, 'Tag', 's'", "[1; 2; 3; 4; 5]", "1:4", "Z", "C"},
        {"Z, 'ZData', C", "1:5", "[1; 2; 3; 4]", "C", "Z"},
    };
    // Vectors are kept in the shape they were given, row or column. In the last case the pair
    // after Z replaces ZData, but CData has already come from the first argument and remains Z.
    for (const auto& c : cases) {
        it.run("h = surface(" + std::string(c.arguments) + ");");
        for (const auto& [property, value] : {std::pair{"XData", c.x}, {"YData", c.y}, {"ZData", c.z}, {"CData", c.c}})
            EXPECT_EQ(it.value("same(get(h, '" + std::string(property) + "'), " + value + ")"), "true")
                << c.arguments << ": " << property;
    }
}

TEST_F(Surfaces, LeaveNothingBehindWhenTheirCommandFails) {
    it.run("Z = reshape(1:20, 4, 5);");
    const struct {
        const char *call, *identifier;
    } cases[] = {
        {"surface('abc', Z, Z)", "ZEVRA:qv:surface:BadArguments"},
        {"surface(complex(Z, Z))", "ZEVRA:qv:surface:CannotBeComplex"},
        {"surface(Z, complex(Z, Z))", "ZEVRA:qv:surface:CannotBeComplex"},
        {"surface(1:5)", "ZEVRA:qv:surface:MustBeMatrix"},
        {"surface(Z, zeros(4, 5, 4))", "ZEVRA:qv:surface:BadCDataDimensions"},
        {"surface(Z, 'LineWidth', 0)", "ZEVRA:qv:set_chck:ExpectedFinitePositive"},
        {"surface(Z, 'CData', {1})", "ZEVRA:qv:set_chck:ExpectedNumeric"},
    };
    for (const auto& c : cases) EXPECT_EQ(it.errorOf(c.call).identifier, c.identifier) << c.call;
    // Z is 4 by 5 and needs 5 places in X and 4 in Y. The first call has a wrong X, the second a
    // wrong Y, the third a transposed matrix, and the last has none at all.
    const char* const sizes[] = {"surface(1:4, 1:4, Z)", "surface(1:5, 1:5, Z)", "surface(transpose(Z), 1:4, Z)",
                                 "surface([], [], Z)"};
    // The first wrong size is the measure for the others: all four must raise one and the same
    // error, and it must differ from that for too many arguments.
    const HostError tooMany = it.errorOf("surface(Z, Z, Z, Z, Z)"), wrongSize = it.errorOf(sizes[0]);
    EXPECT_NE(tooMany, wrongSize);
    EXPECT_NE(tooMany, HostError{});
    for (const char* call : sizes) EXPECT_EQ(it.errorOf(call), wrongSize) << call;
    // The only surface left is h from the constructor, so the failed calls have added none.
    EXPECT_EQ(it.value("size(findobj(f, 'Type', 'surface'))"), "[1 1]");
    // The surface is deleted by its own CreateFcn while the command is still at work on it. The
    // command must get through this and draw nothing afterwards.
    it.run("surface(Z, 'CreateFcn', 'delete(gcbo)'); drawnow");
    EXPECT_EQ(it.value("size(findobj(f, 'Type', 'surface'))"), "[1 1]") << "gone by its own wish";
}

TEST_F(Surfaces, WarnWhenTheyCannotBeDrawn) {
    const std::string textureText =
        "FaceAlpha Texture is only possible if FaceColor is Texture and if size(AlphaData) equals size(CData)";
    // The settings are valid one by one and clash only when the surface is to be drawn. For the
    // colours the size decides: Z(1:3, 1:4) has one colour per face and is enough for flat faces,
    // but not for interp or for markers, which need one per vertex. Z(1:2, 1:4) fits neither.
    const struct {
        const char *settings, *identifier;
        std::string text;
    } cases[] = {
        {"'XData', 1:4", "MatrixDimensionsMustAgree", "Matrix dimensions must agree, not rendering mesh"},
        {"'XData', [], 'YData', []", "MatrixDimensionsMustAgree", "Matrix dimensions must agree, not rendering mesh"},
        {"'ZData', 1:5, 'YData', 1", "ZMustNotBeScalarOrVector",
         "Z must not be a scalar or vector, not rendering surface"},
        {"'CData', uint8(Z)", "CDataMustBeDoubleOrSingleUnlessTextureData",
         "CData must be double or single unless it is used only as a texture data"},
        {"'CData', single(Z), 'FaceColor', 'texturemap'", "CDataMustBeDoubleOrUint8", "CData must be double or uint8."},
        {"'CData', Z(1:3, 1:4), 'FaceColor', 'interp'", "CDataSizeMustEqualZDataSizeForInterpolatedShading",
         "size(CData) must equal size(ZData) for interpolated shading"},
        {"'FaceAlpha', 'interp'", "AlphaDataSizeMustEqualZDataSizeForInterpolatedAlpha",
         "size(AlphaData) must equal size(ZData) for interpolated alpha"},
        {"'CData', Z(1:3, 1:4), 'Marker', 'o', 'MarkerFaceColor', 'flat'",
         "CDataSizeMustEqualZDataSizeForMarkerFlatColoring",
         "size(CData) must equal size(ZData) for marker flat coloring"},
        {"'CData', Z(1:2, 1:4)", "CDataSizeMustEqualZDataSizeForFlagShading",
         "size(CData) must equal size(ZData) or size(ZData)-1 for flat shading"},
        {"'EdgeAlpha', 'flat'", "AlphaDataSizeMustEqualZDataSizeForFlatAlpha",
         "size(AlphaData) must equal size(ZData) or size(ZData)-1 for flat alpha"},
        {"'FaceAlpha', 'texturemap', 'FaceColor', 'interp'", "FaceAlphaTextureNotPossible1", textureText},
        {"'FaceAlpha', 'interp', 'AlphaData', Z, 'FaceColor', 'texturemap'", "FaceAlphaTextureNotPossible2",
         textureText},
        {"'VertexNormals', zeros(4, 5)", "VertexNormalsDimensionsMustBe3",
         "The number of dimensions for VertexNormals must be 3 "},
        {"'VertexNormals', zeros(4, 5, 2)", "BadVertexNormalsSize", "size(VertexNormals) must equal size(ZData)x 3 "},
    };
    // The light makes the normals matter, so that bad ones are noticed. The surface g stays intact
    // beside h throughout.
    it.run("Z = reshape(1:20, 4, 5); light('Parent', a); g = surface('Parent', a);");
    for (const auto& c : cases) {
        // A fresh surface for every case, since the settings would otherwise add up and an earlier
        // fault could hide the one under test. It is drawn and its warnings are dropped before the
        // settings are made.
        it.run("delete(h); h = surface(Z, 'Parent', a); drawnow");
        it.takeWarnings();
        set(c.settings);
        // With 0 as second argument the check only answers, and with 1 it also warns. The silent
        // call comes first, so that a warning from it could not be taken for that of the second.
        EXPECT_FALSE(GO_OkToRender(object("h"), 0)) << c.settings;
        EXPECT_TRUE(it.takeWarnings().empty()) << c.settings;
        EXPECT_FALSE(GO_OkToRender(object("h"), 1)) << c.settings;
        // The whole list is compared, so a second warning for the same fault fails too.
        EXPECT_EQ(it.takeWarnings(),
                  (std::vector<HostError>{{"ZEVRA:qv:surface:" + std::string(c.identifier), c.text}}))
            << c.settings;
        const zkrect click = {50, 60, 50, 60};
        GO_ObjectInRect(object("h"), &click);  // must be safe with inconsistent data
        // Drawing the figure with the faulty h must not harm its neighbour g. The warnings it may
        // raise are dropped at the start of the next round.
        it.run("drawnow");
        EXPECT_TRUE(GO_OkToRender(object("g"), 1));
    }

    // True colours pass in the depth buffer, but the painters warn about the same surface. The
    // warnings are cleared after the change of renderer, so that just those of the last check
    // count.
    it.run("delete(h); h = surface(Z, zeros(4, 5, 3), 'Parent', a); drawnow");
    it.takeWarnings();
    EXPECT_TRUE(GO_OkToRender(object("h"), 1));
    it.run("set(f, 'Renderer', 'painters')");
    it.takeWarnings();
    GO_OkToRender(object("h"), 1);
    EXPECT_EQ(it.takeWarnings(), (std::vector<HostError>{{"ZEVRA:qv:surface:RGBCDataNotSupported",
                                                          "RGB CData not yet supported in Painter's mode"}}));
}

TEST_F(Surfaces, AreSilentWhenThereIsNothingToDraw) {
    // A hidden surface is not checked for matching sizes, and one without data is no mistake. Both
    // are refused for drawing, but without a warning even when warnings are asked for.
    for (const char* settings :
         {"'Visible', 'off', 'XData', 1:7", "'XData', [], 'YData', [], 'ZData', [], 'FaceColor', [1 0 0]",
          "'XData', [], 'YData', [], 'ZData', [], 'CData', []", "'FaceColor', 'texturemap', 'CData', []"}) {
        it.run("delete(h); h = surface('Parent', a); drawnow");
        it.takeWarnings();
        set(settings);
        it.run("drawnow");
        EXPECT_FALSE(GO_OkToRender(object("h"), 1)) << settings;
        EXPECT_TRUE(it.takeWarnings().empty()) << settings;
    }
}

TEST_F(Surfaces, FollowTheirData) {
    GObject_tag* surface = object("h");
    set("'XData', 1:5, 'YData', 1:4, 'ZData', zeros(4, 5)");
    // Only now is Z zero everywhere. The count follows too: 3 * 4 cells of two triangles are 24.
    EXPECT_TRUE(surface->hasZeroZ);
    EXPECT_EQ(surface->primitiveCount, 24);
    set("'CData', reshape(1:60, 4, 5, 3)");
    EXPECT_TRUE(surface->trueColor);
    // The fourth pair of limits, at index 3, belongs to the colours. True colours are not mapped
    // through the colormap, so the limits are 0 and 1 although the values run from 1 to 60.
    EXPECT_EQ(surface->dataLimits.low(3), 0);
    EXPECT_EQ(surface->dataLimits.high(3), 1);
    set("'CData', [7 NaN; -3 2]");
    EXPECT_FALSE(surface->trueColor);
    // NaN is passed over, which leaves -3 and 7. The limits are taken even though a 2 by 2 CData
    // does not fit the 4 by 5 vertices.
    EXPECT_EQ(surface->dataLimits.low(3), -3);
    EXPECT_EQ(surface->dataLimits.high(3), 7);
    set("'XData', NaN");
    // Limits with low above high mark an empty range. Code that reads them has to test for this
    // before it uses them.
    EXPECT_GT(surface->dataLimits.low(0), surface->dataLimits.high(0)) << "no finite value";
}

TEST_F(Surfaces, ComputeTheirNormals) {
    set("'XData', [0 1], 'YData', [0; 1], 'ZData', zeros(2, 2)");
    // The first four values are the x parts, the next four the y parts and the last four the z
    // parts: each vertex of the flat unit square points straight up.
    EXPECT_EQ(it.value("same(get(h, 'VertexNormals'), reshape([0 0 0 0 0 0 0 0 1 1 1 1], 2, 2, 3))"), "true");
    EXPECT_EQ(get("NormalMode"), "'auto'");
    set("'XData', [0 2]");
    // The normals are not brought to length 1. A cell of 2 by 1 gives a cross product of 2, which
    // also shows that automatic normals are computed anew when XData changes.
    EXPECT_EQ(it.value("max(max(get(h, 'VertexNormals')(:, :, 3)))"), "2") << "follow a change of the places";
    set("'XData', 1:4, 'YData', 1:3, 'ZData', [NaN 0 0 0; 0 0 0 0; 0 0 0 0]");
    // A missing vertex loses its own normal only. Its neighbours still get theirs from the cells
    // that are left.
    EXPECT_EQ(it.value("isnan(get(h, 'VertexNormals')(:, :, 1))"),
              "[true false false false; false false false false; false false false false]");

    set("'VertexNormals', ones(3, 4, 3)");
    // Giving the normals switches the mode to manual, and from then on a change of ZData must
    // leave them alone.
    EXPECT_EQ(get("NormalMode"), "'manual'");
    set("'ZData', zeros(3, 4)");
    EXPECT_EQ(it.value("same(get(h, 'VertexNormals'), ones(3, 4, 3))"), "true");
    it.run("light('Parent', a); set(h, 'EraseMode', 'xor'); drawnow");
    set("'NormalMode', 'auto'");
    EXPECT_EQ(it.value("get(h, 'VertexNormals')(1, 1, 3)"), "1");
    it.run("reset(h)");
    EXPECT_EQ(get("NormalMode"), "'auto'");
    // Normals from a default of the axes count as given by the user, so the new surface starts in
    // manual mode and does not compute its own.
    it.run("set(a, 'DefaultSurfaceVertexNormals', ones(3, 3, 3)); h = surface('Parent', a);");
    EXPECT_EQ(it.value("same(get(h, 'VertexNormals'), ones(3, 3, 3))"), "true");
    EXPECT_EQ(get("NormalMode"), "'manual'");
}

TEST_F(Surfaces, TakeTheirFixedColorsToAnotherFigure) {
    // Counts the places of the figure's colour table marked with 1, looking only at the first
    // fixedCount entries.
    const auto usedPlaces = [&](const char* figure) {
        const Colortable_tag* table = figure_get_ColortablePtr(object(figure));
        return std::count(table->fixedUsed, table->fixedUsed + table->fixedCount, 1);
    };
    // The surface has two fixed colours, one for its faces and one for the marker edges, and
    // 'none' for its edges takes no place. Everything is drawn before the places are first
    // counted.
    it.run(
        "f2 = figure; a2 = axes; set(h, 'FaceColor', [0.1 0.2 0.3], 'EdgeColor', 'none', 'MarkerEdgeColor', [0.3 0.2 "
        "0.1]); drawnow");
    const auto first = usedPlaces("f"), second = usedPlaces("f2");
    it.run("set(h, 'Parent', a2)");
    // Moving must release both places in the old figure and take two in the new one. If either
    // half were left out, places would leak in f or the colours would be missing in f2.
    EXPECT_EQ(usedPlaces("f"), first - 2);
    EXPECT_EQ(usedPlaces("f2"), second + 2);
    it.run("delete(h)");
    // Deleting releases the places in the figure where the surface is now, not where it was made.
    EXPECT_EQ(usedPlaces("f2"), second);
}
