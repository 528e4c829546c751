// A patch's arrays are checked twice. A set rejects an array of the wrong shape. Since the arrays are set one after
// another and may disagree for a while, their combination is checked before each drawing.
#include <algorithm>
#include <cmath>
#include <utility>

#include "include/internal/axes_services.h"
#include "include/internal/selection_handles.h"
#include "plot_objects/patch/patch_mesh.h"

namespace qv::patch {

// ---- One array ----

int checkVerticesShape(const dqArray_tag* value) {
    // The calls that raise an error do not come back here, so a later check can rely on the
    // earlier ones.
    checkNumeric(value);
    if (dqDimCount(value) > 2)
        dqErrorMsgIdAndTxt("ZEVRA:qv:patch:VerticesMustBe2D", "Patch Vertices must be 2 dimensional");
    // An array without rows passes only as 0-by-0, so 0-by-3 is rejected. With rows, the width
    // decides: 5-by-2 and 5-by-3 pass, 5-by-4 does not.
    const int rows = dqRows(value), columns = dqGetN(value);
    if (rows == 0 ? columns != 0 : columns != 2 && columns != 3)
        dqErrorMsgIdAndTxt("ZEVRA:qv:patch:VerticesMustHave2To3Columns",
                           "Vertices array must have at least 2 and at most 3 columns (or be empty)");
    return 0;
}

// Looks at shape and type only. The range of the indices is left to checkFacesValues and to the
// rule on verticesNeeded below.
int checkFacesShape(const dqArray_tag* value) {
    if (dqDimCount(value) > 2)
        dqErrorMsgIdAndTxt("ZEVRA:qv:patch:BadFaceDimensions", "Patch Faces must be 2 dimensional");
    return checkNumeric(value);
}

// Checks the lower bound alone. The upper one depends on Vertices, which may be set later, so it
// waits for the check before drawing. NaN passes, because comparing it with 1 gives false.
int checkFacesValues(const dqArray_tag* value) {
    if (std::any_of(dqReals(value), dqReals(value) + dqCount(value), [](double index) { return index < 1; }))
        dqErrorMsgIdAndTxt("ZEVRA:qv:patch:BadFaceValues", "Faces values must be >= 1.0");
    return 0;
}

// A third dimension must hold exactly three planes: 4-by-5-by-3 passes, 4-by-5-by-2 does not. A
// plain matrix may have any size.
int checkCDataShape(const dqArray_tag* value) {
    checkDoubleOrFloat(value);
    if (dqDimCount(value) > 3 || (dqDimCount(value) == 3 && dqDims(value)[2] != 3))
        dqErrorMsgIdAndTxt("ZEVRA:qv:patch:CData_matrix_check:BadMatrixDimensions",
                           "CData must be an M-by-N matrix or M-by-N-by-3 array");
    return 0;
}

int checkColorRowsShape(const dqArray_tag* value) {
    // Widths 0, 1 and 3 pass. Width 0 lets the colours be emptied; flat faces that would then need
    // them are caught by the rules below.
    const int columns = dqGetN(value);
    if (dqDimCount(value) != 2 || (columns > 1 && columns != 3))
        dqErrorMsgIdAndTxt("ZEVRA:qv:patch:BadFaceVertexCDataDimensions",
                           "FaceVertexCData must be an Mx1 vector (indexed colors) or Mx3 matrix (RGB colors)");
    return checkNumeric(value);
}

// The width must be 1 even without rows, so 0-by-1 passes and 0-by-0 does not.
int checkAlphaRowsShape(const dqArray_tag* value) {
    if (dqGetN(value) != 1)
        dqErrorMsgIdAndTxt("ZEVRA:qv:patch:BadFaceVertexAlphaDataDimensions",
                           "FaceVertexAlphaData must be an Mx1 vector of Alpha Values, or Alpha Map indices.");
    return checkNumeric(value);
}

namespace {

using namespace plot;

// ---- The arrays together ----

struct Candidate {
    GObject_tag* object;
    const PatchData& data;
    // The members are initialized in the order of their declaration. The mesh and colorRows must
    // stay above coloredVertices, since countColoredVertices reads both.
    const PatchMesh mesh;
    const int colorRows, alphaRows;
    const int coloredVertices;  // how many rows of colours the vertices need
    const int face, edge;       // modes of the colours

    // The object must have patch data, because the result of patchDataOf is dereferenced at once.
    // Both callers test that first.
    explicit Candidate(GObject_tag* object)
        : object(object),
          data(*patchDataOf(object)),
          mesh(data),
          colorRows(rowsOf(data.colors)),
          alphaRows(rowsOf(data.alphas)),
          coloredVertices(countColoredVertices()),
          face(modeOf(data.faceColor)),
          edge(modeOf(data.edgeColor)) {}

    // One or two points set through XData are padded to the factory's triangle with NaN, which needs no colour.
    int countColoredVertices() const {
        // Padding is considered only for exactly three vertices and at most two colours. With
        // three or more colours, each vertex counts even if it is NaN. For example, one point
        // padded with two NaN vertices and given one colour counts as 1, so the colour fits.
        if (colorRows > 2 || mesh.vertexCount != 3) return mesh.vertexCount;
        int count = 0;
        for (int v = 0; v < 3; ++v)
            count += std::ranges::none_of(mesh.place(v), [](double c) { return std::isnan(c); });
        return count;
    }
    bool hasPlaces() const { return mesh.dimensions == 2 || mesh.dimensions == 3; }
    // Compares with coloredVertices and not with vertexCount, so that a padded point needs no
    // colours for its padding.
    bool colorsFitVertices() const { return colorRows == coloredVertices; }
    // Flat faces accept a colour for each face, a single one for all, or one for each vertex that
    // needs it.
    bool colorsFitFaces() const { return colorRows == mesh.faceCount || colorRows == 1 || colorsFitVertices(); }
    // The same choice for alphas, but counted against all vertices, padding included.
    bool alphasFitFaces() const {
        return alphaRows == mesh.faceCount || alphaRows == 1 || alphaRows == mesh.vertexCount;
    }
    // A patch without axes counts as unlit, and its normals are then not examined.
    bool isLit() const {
        GObject_tag* axes = get_parent_axes(object);
        return axes && get_axis_light_count(axes) > 0;
    }
    const dqArray_tag* normals() const { return goGetVertexNormals(object); }
    const dqArray_tag* faceNormals() const { return object->faceNormals; }
};

// Dereferences nothing itself, but the rules call it only after they have found the normals to
// exist and to have two dimensions.
bool isThreeWide(const dqArray_tag* normals, int rows) { return dqRows(normals) == rows && dqGetN(normals) == 3; }

using Lengths = std::array<int, 3>;
struct Rule {
    // Returns true if the patch must not be drawn. It may assume that the rules above it in the
    // table hold.
    bool (*isBroken)(const Candidate&);
    const char *id = nullptr, *text = nullptr;       // null: the rule fails silently
    // Null if the text has no numbers. Otherwise the values must come in the order of the
    // placeholders in the text.
    Lengths (*lengths)(const Candidate&) = nullptr;  // the numbers in the text
    // Gives the warning even if the caller of patchOkToRender asked for none.
    bool alwaysWarns = false;
};

// Only the first rule that fails is reported.
const Rule rules[] = {
    {[](const Candidate& p) { return !p.object->visible || (!p.hasPlaces() && p.mesh.vertexCount == 0); }},
    {[](const Candidate& p) { return !p.hasPlaces(); }, "ZEVRA:qv:patch:VerticesArrayMustHave2To3Columns",
     "Vertices array must have at least 2 and at most 3 columns - not rendering"},
    {[](const Candidate& p) { return p.data.verticesNeeded > p.mesh.vertexCount; },
     "ZEVRA:qv:patch:BadValuesInPatchFaces", "Values in patch Faces must be in [1 : rows(Vertices)] - not rendering"},
    {[](const Candidate& p) { return p.mesh.vertexCount == 0 || p.mesh.columns == 0; }},
    {[](const Candidate& p) { return p.face == COLOR_FLAT && (p.colorRows == 0 || columnsOf(p.data.colors) == 0); },
     "ZEVRA:qv:patch:CannotUseFaceVertexCDataOfSize0",
     "Patch FaceVertexCData of size 0 cannot be used with Flat shading"},
    {[](const Candidate& p) { return p.face == COLOR_FLAT && !p.colorsFitFaces(); },
     "ZEVRA:qv:patch:PatchFaceVertexCDataLengthMustEqual1",
     "Patch FaceVertexCData length (%d) must equal 1, Vertices length (%d), or Faces length (%d) for flat FaceColor",
     [](const Candidate& p) {
         // With 5 colours, 8 vertices and 6 faces the text reads "length (5) must equal 1,
         // Vertices length (8), or Faces length (6)".
         return Lengths{p.colorRows, p.mesh.vertexCount, p.mesh.faceCount};
     }},
    {.isBroken = [](const Candidate& p) { return hasTrueColors(p.data) && isLeftToPainters(p.object); },
     .id = "ZEVRA:qv:patch:RGBColorDataNotSupported",
     .text = "RGB color data not yet supported in Painter's mode",
     .alwaysWarns = true},
    {[](const Candidate& p) { return (p.face == COLOR_INTERP || p.edge == COLOR_INTERP) && !p.colorsFitVertices(); },
     "ZEVRA:qv:patch:ColorDataNotSetForInterpolatedShading", "Color Data is not set for Interpolated shading"},
    {[](const Candidate& p) { return p.edge == COLOR_FLAT && !p.colorsFitVertices(); },
     "ZEVRA:qv:patch:PatchFaceVertexCDataLengthMustEqualVerticesLength",
     "Patch FaceVertexCData length (%d) must equal Vertices length (%d) for flat EdgeColor",
     [](const Candidate& p) {
         // Gives the number that was compared, not the number of rows in Vertices. One padded
         // point with two colours is reported as 2 against 1. The third length stays 0 and has no
         // placeholder.
         return Lengths{p.colorRows, p.coloredVertices};
     }},
    {[](const Candidate& p) { return usesAlphaMode(p.data, ALPHA_FLAT) && p.alphaRows == 0; },
     "ZEVRA:qv:patch:CannotUsePatchFaceVertexAlphaDataSize0",
     "Patch FaceVertexAlphaData of size 0 cannot be used with Flat Alpha."},
    {[](const Candidate& p) { return usesAlphaMode(p.data, ALPHA_FLAT) && !p.alphasFitFaces(); },
     "ZEVRA:qv:patch:PatchFaceVertexAlphaCDataLengthMustEqual1",
     "Patch FaceVertexAlphaData length (%d) must equal 1, Vertices length (%d), or Faces length (%d) for flat Alpha.",
     [](const Candidate& p) {
         return Lengths{p.alphaRows, p.mesh.vertexCount, p.mesh.faceCount};
     }},
    {[](const Candidate& p) { return usesAlphaMode(p.data, ALPHA_INTERP) && p.alphaRows != p.mesh.vertexCount; },
     "ZEVRA:qv:patch:AlphaDataNotSetForInterpolatedShading", "Alpha Data is not set for Interpolated shading"},
    // This holds with Marker "none" too.
    {[](const Candidate& p) { return markerColorsComeFromData(p.data) && !p.colorsFitVertices(); },
     "ZEVRA:qv:patch:ColorDataNotSetForMarkerFlatColoring", "Color Data is not set for marker flat coloring"},
    {[](const Candidate& p) { return p.isLit() && !p.normals(); }, "ZEVRA:qv:patch:NotEnoughMemoryForNormals",
     "There was not enough memory for normals. Not rendering"},
    {[](const Candidate& p) { return p.isLit() && dqDimCount(p.normals()) != 2; },
     "ZEVRA:qv:patch:VertexNormalsMustHave2Dimensions1", "VertexNormals must have 2 dimensions"},
    {[](const Candidate& p) { return p.isLit() && !isThreeWide(p.normals(), p.mesh.vertexCount); },
     "ZEVRA:qv:patch:BadVertexNormalsSize", "size(VertexNormals) must equal rows(vertices) x 3 "},
    {[](const Candidate& p) { return p.isLit() && p.faceNormals() && dqDimCount(p.faceNormals()) != 2; },
     "ZEVRA:qv:patch:VertexNormalsMustHave2Dimensions2", "VertexNormals must have 2 dimensions"},
    {[](const Candidate& p) { return p.isLit() && p.faceNormals() && !isThreeWide(p.faceNormals(), p.mesh.faceCount); },
     "ZEVRA:qv:patch:BadFaceNormalsSize", "size(FaceNormals) must equal rows(faces) x 3"},
};

// The order of the table matters. A hidden or empty patch stops at a silent rule before anything
// can warn, and the rules on the size of the normals are reached only once a missing array has
// been ruled out. A new rule belongs below those it depends on.
const Rule* firstBrokenRule(const Candidate& patch) {
    const Rule* broken = std::ranges::find_if(rules, [&](const Rule& rule) { return rule.isBroken(patch); });
    return broken == std::end(rules) ? nullptr : broken;
}

// ---- Selection handles ----

bool liesOnLimits(const Candidate& patch, const Triple& place) {
    // A vertex with a NaN or infinite coordinate gets no handle in a large patch.
    if (!std::ranges::all_of(place, [](double c) { return std::isfinite(c); })) return false;
    auto& limits = patch.object->dataLimits;
    // One coordinate on a limit is enough. With x from 0 to 10 and y from 0 to 5, (10, 3)
    // qualifies and (4, 2) does not. The loop stops at the patch's own dimensions, so the third
    // coordinate of a flat patch is not compared. The comparison is exact; being near a limit does
    // not count.
    for (int d = 0; d < patch.mesh.dimensions; ++d)
        if (place[d] == limits.low(d) || place[d] == limits.high(d)) return true;
    return false;
}

// A small patch has a handle at every vertex, a large one only at those on the box of its data limits.
std::vector<Real_point3> handlePlaces(const Candidate& patch) {
    constexpr int mostVerticesOfSmallPatch = 16;
    const PatchMesh& mesh = patch.mesh;
    std::vector<Real_point3> places;
    const auto add = [&](const Triple& p) { places.push_back({p[0], p[1], p[2]}); };
    // Takes 16 vertices as small and 17 as large. The small case adds vertices that no face uses
    // as well; the large one visits only corners of faces.
    if (mesh.vertexCount <= mostVerticesOfSmallPatch) {
        for (int v = 0; v < mesh.vertexCount; ++v) add(mesh.place(v));
        return places;
    }
    // Faces share vertices, so each vertex is marked at its first visit and gets one handle at
    // most.
    std::vector<bool> isSeen(mesh.vertexCount);
    for (int face = 0; face < mesh.faceCount; ++face)
        for (int k = 0, corners = mesh.cornerCount(face); k < corners; ++k) {
            // The index is used without a test. That holds because handles are made only after the
            // rules have found every index within Vertices.
            const int v = mesh.vertex(face, k);
            if (!isSeen[v] && liesOnLimits(patch, mesh.place(v))) add(mesh.place(v));
            isSeen[v] = true;
        }
    return places;
}

}  // namespace

// Applies the same rules as patchOkToRender, but gives no warning and leaves the handles and
// primitiveCount alone.
bool canBeDrawn(GObject_tag* object) { return patchDataOf(object) && !firstBrokenRule(Candidate(object)); }

}  // namespace qv::patch

bool patchOkToRender(GObject_tag* object, int warns) {
    using namespace qv::patch;
    if (!patchDataOf(object)) return false;
    // Comes before the checks, so that a patch that is rejected or no longer selected does not
    // keep handles from an earlier drawing.
    freeSelectionHandles(std::exchange(object->selectionHandles, nullptr));
    const Candidate patch(object);
    if (const Rule* broken = firstBrokenRule(patch)) {
        // All three numbers are always passed on; those that a text does not use are 0.
        const Lengths n = broken->lengths ? broken->lengths(patch) : Lengths();
        if (broken->id && (warns || broken->alwaysWarns))
            dqWarningMsgIdAndTxt(broken->id, broken->text, n[0], n[1], n[2]);
        return false;
    }
    // Written only once the patch has passed, so a rejected patch keeps its former count.
    object->primitiveCount = patch.mesh.faceCount;
    if (object->selected && object->selectionHighlight) {
        const std::vector<Real_point3> places = handlePlaces(patch);
        object->selectionHandles = newDataPointHandles(object, places.data(), static_cast<int>(places.size()));
    }
    return true;
}
