// Properties of a surface are set one after another, so that their sizes may disagree for a while. Their combination
// is checked before each drawing.
#include <algorithm>
#include <utility>

#include "include/internal/axes_services.h"
#include "include/internal/selection_handles.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/surface/surface_grid.h"

namespace qv::surface {
namespace {

using namespace plot;

// A third dimension is left out on purpose: M-by-N-by-3 colours compare equal to an M-by-N grid.
struct Size {  // the first two dimensions
    int rows, columns;
    explicit Size(const dqArray_tag* array) : rows(dqDims(array)[0]), columns(dqDims(array)[1]) {}
    Size(int rows, int columns) : rows(rows), columns(columns) {}
    bool operator==(const Size&) const = default;
    // Rows and columns are judged separately. For a grid of 5 by 4 this accepts 5 by 4 and 4 by 3,
    // but also 5 by 3 and 4 by 4.
    bool isForVerticesOrFaces(const Size& grid) const {
        return (rows == grid.rows || rows == grid.rows - 1) && (columns == grid.columns || columns == grid.columns - 1);
    }
};

// Gathers what the rules ask about, for the length of one check. The members are initialised in
// the order of declaration, so data must stay before grid, and grid before size. The object needs
// its private data and a parent axes, which surface_ok_to_render tests first.
struct Candidate {
    GObject_tag* object;
    const SurfaceData& data;
    const SurfaceGrid grid;
    const Size size, colors, alphas;
    const int face, edge;  // modes of the colours

    explicit Candidate(GObject_tag* object)
        : object(object),
          data(*surfaceDataOf(object)),
          grid(data),
          size(grid.rows, grid.columns),
          colors(data.colors.get()),
          alphas(data.alpha.get()),
          face(modeOf(data.faceColor)),
          edge(modeOf(data.edgeColor)) {}

    // True if either the faces or the edges use the mode; rules for the faces alone read face
    // instead.
    bool colorsAre(ColorMode mode) const { return face == mode || edge == mode; }
    bool alphasAre(AlphaMode mode) const { return usesAlphaMode(data, mode); }
    // Texture does not count here, and this decides which of the two rules on the class of CData
    // applies.
    bool usesColors() const { return colorsAre(COLOR_FLAT) || colorsAre(COLOR_INTERP); }
    bool colorsAreOf(std::initializer_list<dqClassID> kinds) const {
        const dqArray_tag* values = data.colors.get();
        // Besides the listed classes, an empty array without a class passes.
        return std::ranges::count(kinds, dqClassOf(values)) || (dqIs(values, dqNO_CLASS) && dqHoldsNothing(values));
    }
    bool markersUseColors() const { return data.marker != MARKER_NONE && markerColorsComeFromData(data); }
    bool isLit() const { return get_axis_light_count(get_parent_axes(object)) > 0; }
    // The rules call this only after isLit, so a surface without lights never asks for normals.
    const dqArray_tag* normals() const { return goGetVertexNormals(object); }
};

// Only the first rule that fails is reported. A rule without a text fails silently.
struct Rule {
    // A plain function pointer, so the lambdas in the table cannot capture anything.
    bool (*isBroken)(const Candidate&);
    const char *id = nullptr, *text = nullptr;
};
const char* const textureAlphaText =
    "FaceAlpha Texture is only possible if FaceColor is Texture and if size(AlphaData) equals size(CData)";
// The order is part of the logic. Silent rules for empty or invisible surfaces come early, so that
// these give no warning about sizes. The existence of places is settled before the size of the
// grid is judged. Among the normals, the null test comes before the count of dimensions, and that
// before the third dimension is read.
const Rule rules[] = {
    {[](const Candidate& s) { return s.colors == Size(0, 0) && s.size.rows == 0; }},
    {[](const Candidate& s) { return !s.object->visible; }},
    {[](const Candidate& s) { return !s.grid.hasPlaces; }, "ZEVRA:qv:surface:MatrixDimensionsMustAgree",
     "Matrix dimensions must agree, not rendering mesh"},
    {[](const Candidate& s) { return s.size.rows == 1 || s.size.columns == 1; },
     "ZEVRA:qv:surface:ZMustNotBeScalarOrVector", "Z must not be a scalar or vector, not rendering surface"},
    {[](const Candidate& s) { return s.size.rows == 0 || s.size.columns == 0; }},
    {[](const Candidate& s) {
         // One face or edge mode of flat or interpolated colour is enough. A uint8 texture on the
         // faces therefore fails here if the edges take flat colours from the data.
         return s.usesColors() && !s.colorsAreOf({dqDOUBLE, dqSINGLE});
     },
     "ZEVRA:qv:surface:CDataMustBeDoubleOrSingleUnlessTextureData",
     "CData must be double or single unless it is used only as a texture data"},
    {[](const Candidate& s) {
         // Covers textures, but also surfaces whose faces and edges take no colour from CData at
         // all.
         return !s.usesColors() && !s.colorsAreOf({dqDOUBLE, dqUINT8});
     },
     "ZEVRA:qv:surface:CDataMustBeDoubleOrUint8", "CData must be double or uint8."},
    {[](const Candidate& s) { return s.colorsAre(COLOR_INTERP) && s.colors != s.size; },
     "ZEVRA:qv:surface:CDataSizeMustEqualZDataSizeForInterpolatedShading",
     "size(CData) must equal size(ZData) for interpolated shading"},
    {[](const Candidate& s) { return s.alphasAre(ALPHA_INTERP) && s.alphas != s.size; },
     "ZEVRA:qv:surface:AlphaDataSizeMustEqualZDataSizeForInterpolatedAlpha",
     "size(AlphaData) must equal size(ZData) for interpolated alpha"},
    {[](const Candidate& s) { return s.markersUseColors() && s.colors != s.size; },
     "ZEVRA:qv:surface:CDataSizeMustEqualZDataSizeForMarkerFlatColoring",
     "size(CData) must equal size(ZData) for marker flat coloring"},
    {[](const Candidate& s) { return s.colorsAre(COLOR_FLAT) && !s.colors.isForVerticesOrFaces(s.size); },
     "ZEVRA:qv:surface:CDataSizeMustEqualZDataSizeForFlagShading",
     "size(CData) must equal size(ZData) or size(ZData)-1 for flat shading"},
    {[](const Candidate& s) { return s.alphasAre(ALPHA_FLAT) && !s.alphas.isForVerticesOrFaces(s.size); },
     "ZEVRA:qv:surface:AlphaDataSizeMustEqualZDataSizeForFlatAlpha",
     "size(AlphaData) must equal size(ZData) or size(ZData)-1 for flat alpha"},
    {[](const Candidate& s) { return s.face == COLOR_TEXTURE && (s.colors.rows == 0 || s.colors.columns == 0); }},
    {[](const Candidate& s) {
         // A transparency texture needs a colour texture with the same rows and columns; the third
         // dimension of RGB colours plays no part.
         return s.data.faceAlpha.mode == ALPHA_TEXTURE && (s.face != COLOR_TEXTURE || s.colors != s.alphas);
     },
     "ZEVRA:qv:surface:FaceAlphaTextureNotPossible1", textureAlphaText},
    {[](const Candidate& s) {
         // The reverse case: a textured face may not take flat or interpolated transparency from
         // the data.
         return s.face == COLOR_TEXTURE &&
                (s.data.faceAlpha.mode == ALPHA_FLAT || s.data.faceAlpha.mode == ALPHA_INTERP);
     },
     "ZEVRA:qv:surface:FaceAlphaTextureNotPossible2", textureAlphaText},
    {[](const Candidate& s) { return dqDimCount(s.data.colors.get()) > 2 && isLeftToPainters(s.object); },
     "ZEVRA:qv:surface:RGBCDataNotSupported", "RGB CData not yet supported in Painter's mode"},
    {[](const Candidate& s) { return s.isLit() && !s.normals(); }, "ZEVRA:qv:surface:NotEnoughMemoryForNormals",
     "There was not enough memory for normals. Not rendering"},
    {[](const Candidate& s) { return s.isLit() && dqDimCount(s.normals()) != 3; },
     "ZEVRA:qv:surface:VertexNormalsDimensionsMustBe3", "The number of dimensions for VertexNormals must be 3 "},
    {[](const Candidate& s) { return s.isLit() && (Size(s.normals()) != s.size || dqDims(s.normals())[2] != 3); },
     "ZEVRA:qv:surface:BadVertexNormalsSize", "size(VertexNormals) must equal size(ZData)x 3 "},
    {[](const Candidate& s) { return s.isLit() && s.object->faceNormals && dqDimCount(s.object->faceNormals) != 2; },
     "ZEVRA:qv:surface:FaceNormalsDimensionsMustBe2", "The number of dimensions for FaceNormals must be 2 "},
    {[](const Candidate& s) {
         // Two normals for each cell of the grid: 5 by 4 vertices make 4 * 3 = 12 cells, and (2 *
         // 5 - 2) * (4 - 1) = 24 rows of three numbers.
         return s.isLit() && s.object->faceNormals &&
                Size(s.object->faceNormals) != Size((2 * s.size.rows - 2) * (s.size.columns - 1), 3);
     },
     "ZEVRA:qv:surface:BadFaceNormalsSize", "size(FaceNormals) must equal 2(m-1)(n-1) x 3"},
};

void refreshSelectionHandles(GObject_tag* object, const SurfaceGrid& grid) {
    // The old handles go in every case, and the pointer is null before the early return, so no
    // freed handles stay with the object.
    freeSelectionHandles(std::exchange(object->selectionHandles, nullptr));
    if (!object->selected || !object->selectionHighlight) return;
    constexpr int handleSteps = 2;  // first, middle and last
    std::vector<Real_point3> places;
    // Three places in each direction make nine handles on a grid that is large enough.
    for (int c : highlightedPlaces(grid.columns, handleSteps))
        for (int r : highlightedPlaces(grid.rows, handleSteps)) {
            const auto [x, y, z] = grid.place(r, c);
            places.push_back({x, y, z});
        }
    object->selectionHandles = newDataPointHandles(object, places.data(), static_cast<int>(places.size()));
}

}  // namespace

// Not a mere question: success also rebuilds the selection handles, from the grid that was just
// checked. A failure leaves the old handles as they are. The rules are tried in order and the
// search ends at the first broken one.
bool surface_ok_to_render(GObject_tag* object, int warns) {
    // Candidate reads the private data, and its isLit the axes, without testing either for null.
    if (!surfaceDataOf(object) || !get_parent_axes(object)) return false;
    const Candidate surface(object);
    const auto* broken = std::ranges::find_if(rules, [&](const Rule& rule) { return rule.isBroken(surface); });
    if (broken == std::end(rules)) {
        refreshSelectionHandles(object, surface.grid);
        return true;
    }
    // A rule without an id stays silent even when warnings are wanted. The text goes through "%s",
    // so that a percent sign in it would not be read as a format.
    if (warns && broken->id) dqWarningMsgIdAndTxt(broken->id, "%s", broken->text);
    return false;
}

// Looks at CData alone, before it is stored. Whether it fits ZData, and whether its class suits
// the colour modes, is left to the rules above, since the other properties may still change.
int surface_cdata_set_check(dqArray_tag* value, GObject_tag* object, PropertyRecord* record, DefaultNode* list,
                            const char* name, PropertyEnumTable* table) {
    return Matrix_to_shared_Matrix_set_check_fcn(
        value, object, record, list, name, table, [](const dqArray_tag* colors) {
            checkNumeric(colors);
            const int dimensions = dqDimCount(colors);
            // 10 by 10 and 10 by 10 by 3 pass, 10 by 10 by 4 does not. The third dimension is read
            // only when there is one.
            if (dimensions > 3 || (dimensions == 3 && dqDims(colors)[2] != 3))
                dqErrorMsgIdAndTxt("ZEVRA:qv:surface:BadCDataDimensions",
                                   "CData must be an M-by-N matrix or M-by-N-by-3 array");
            return 0;
        });
}

}  // namespace qv::surface
