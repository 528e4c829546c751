// The class of surfaces and its properties.
#include "plot_objects/surface/surface_object.h"

#include "include/internal/print_services.h"
#include "plot_objects/common/fixed_colors.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/surface/surface_grid.h"

using namespace qv;

namespace {

// ---- Factory data: three by three vertices ----

template <class ValueAt>
void factoryMatrix(PropertyRecord* record, int size, ValueAt valueAt) {
    // Fills a square matrix column by column, the order in which arrays are stored, and leaves it
    // in the record as the factory value.
    dqArray_tag* made = dqCreateDoubleMatrix(size, size, 0);
    double* value = dqEditReals(made);
    for (int c = 0; c < size; ++c)
        for (int r = 0; r < size; ++r) *value++ = valueAt(r, c);
    dqSetArrayScope(made, 0);
    record->factory = made;
}
// Rows of 1 2 3: x grows with the column, as it does for surface(Z) without X.
void columnNumbers(PropertyRecord* record) {
    factoryMatrix(record, 3, [](int, int c) { return c + 1; });
}
// Columns of 1 2 3: y grows with the row. Together with columnNumbers and identity this gives
// XData, YData and ZData of equal size, so the factory surface passes goesWithGrid.
void rowNumbers(PropertyRecord* record) {
    factoryMatrix(record, 3, [](int r, int) { return r + 1; });
}
// The comparison becomes 1 on the diagonal and 0 elsewhere. It serves as both heights and colours,
// just as Z stands in for a C that is not given.
void identity(PropertyRecord* record) {
    factoryMatrix(record, 3, [](int r, int c) { return r == c; });
}
// A single value, so AlphaData does not have the size of the grid by default.
void one(PropertyRecord* record) {
    factoryMatrix(record, 1, [](int, int) { return 1; });
}

// Describes one data property. Member selects the field of SurfaceData, and the factory function
// runs on the record to build an array, which cannot be a compile-time constant like the factory
// values of FaceAlpha and FaceColor.
template <auto Member>
constexpr PropertyRow dataRow(const char* name, void (*factory)(PropertyRecord*)) {
    return row<DataType::array>(name, field<Member>).check(Matrix_to_numeric_set_check_fcn).initialise(factory);
}

// ---- Properties ----

constexpr PropertyEnumEntry faceAlphaWords[] = {word("flat", plot::ALPHA_FLAT), word("interp", plot::ALPHA_INTERP),
                                                word("texturemap", plot::ALPHA_TEXTURE)};
// The texturemap value has an effect beyond painting: newSurfacePoints looks for it to decide
// whether whole-number colormap rows are stored behind the points.
constexpr PropertyEnumEntry faceColorWords[] = {word("none", plot::COLOR_NONE), word("flat", plot::COLOR_FLAT),
                                                word("interp", plot::COLOR_INTERP),
                                                word("texturemap", plot::COLOR_TEXTURE)};
constexpr PropertyEnumEntry meshStyleWords[] = {word("both", SurfaceData::both), word("row", SurfaceData::row),
                                                word("column", SurfaceData::column)};
constexpr PropertyEnumTable faceAlphaTable = enumTable(faceAlphaWords), faceColorTable = enumTable(faceColorWords),
                            meshStyleTable = enumTable(meshStyleWords);

// Rows taken from plot:: are written once for several classes, so a change there reaches beyond
// surfaces. Rows spelled out here differ in their words, field or factory value.
constexpr PropertyRow rows[] = {
    dataRow<&SurfaceData::alpha>("AlphaData", one),
    plot::alphaMapping,
    plot::annotation<&plot::MeshData::annotation>,
    dataRow<&SurfaceData::colors>("CData", identity).check(surface::surface_cdata_set_check),
    plot::colorMapping,
    plot::displayName<&plot::MeshData::displayName>,
    plot::edgeAlpha,
    plot::edgeColor,
    plot::eraseMode,
    row<DataType::alphaSpec>("FaceAlpha", field<&plot::MeshData::faceAlpha>)
        .values(faceAlphaTable)
        .factory(&plot::opaque),
    row<DataType::colorSpec>("FaceColor", field<&plot::MeshData::faceColor>)
        .values(faceColorTable)
        .factory(&plot::flatColor),
    plot::faceOffsetFactor,
    plot::faceOffsetBias,
    plot::lineSmoothing<&plot::MeshData::smoothing>,
    plot::lineStyle<&plot::MeshData::lineStyle>,
    plot::lineWidth<&plot::MeshData::lineWidth>,
    plot::marker<&plot::MeshData::marker>,
    plot::markerEdgeColor<&plot::MeshData::markerEdgeColor, plot::meshMarkerColorTable>,
    plot::markerFaceColor<&plot::MeshData::markerFaceColor, plot::meshMarkerColorTable>,
    plot::markerSize<&plot::MeshData::markerSize>,
    row<DataType::enumeration>("MeshStyle", field<&SurfaceData::meshStyle>).values(meshStyleTable),
    plot::parent,
    dataRow<&SurfaceData::x>("XData", columnNumbers),
    dataRow<&SurfaceData::y>("YData", rowNumbers),
    dataRow<&SurfaceData::z>("ZData", identity),
    plot::faceLighting,
    plot::edgeLighting,
    plot::backFaceLighting,
    plot::ambientStrength,
    plot::diffuseStrength,
    plot::specularStrength,
    plot::specularExponent,
    plot::specularColorReflectance,
    plot::vertexNormals,
    plot::normalMode,
};
// A property listed twice stops the build instead of leaving two rows for one name.
static_assert(namesAreUnique(rows));

// ---- The class ----

constexpr auto* surface_destroy = plot::releaseMeshFixedColors;  // the private record frees the rest

// Ties the functions of the other surface sources to the class. Some depend on each other:
// updateExtents sets the primitiveCount that the transform obeys, the listeners keep it current,
// and getSubobjPoly reads the block that the transform returned. Replacing one of them means
// keeping to the same piece numbers and block layout.
const ClassDescriptor surfaceClass = {
    .name = "surface",
    .id = &SURFACE_object,
    .rows = rows,
    .privateRecord = privateRecordOf<SurfaceData>(),
    .methods = {.transform = surface::surface_transform,
                .destroy = surface_destroy,
                .objectInRect = surface::surface_object_in_rect,
                .computeNormals = surface::surface_compute_normals,
                .render = surface::surface_render,
                .zBufferRenderer = surface::surface_zbuffer_render,
                .okToRender = surface::surface_ok_to_render,
                .getSubobjPoly = surface::surface_subobj_poly,
                .drawnMargin = get_surface_BoundsMargin},
    .listeners = surface::listeners,
    .defaultParent = surface_default_parent,
    .hasQuietStart = true,
    .initialise = surface::updateExtents,
    .setUp = plot::linkNormalMode,
    .badPropertyId = "ZEVRA:qv:surface:BadProperty",
};
// Must stay below surfaceClass, since objects in one source file are initialised in the order of
// their definitions.
const ClassRegistration registration(surfaceClass);
const DrawnColorsRegistration colorsOnPages(&SURFACE_object, plot::meshDrawnColors);

// Supplies the look of the markers. An object without surface data gets an empty look.
const plot::MarkerRegistration markers(&SURFACE_object, [](GObject_tag* object) -> plot::MarkerLook {
    const SurfaceData* data = surfaceDataOf(object);
    if (!data) return {};
    plot::MarkerLook look = plot::meshMarkerLook(*data);
    // Colours by point are offered for true colours alone, as colormap rows exist only in
    // transformed points and none are at hand here.
    if (object->trueColor)
        look.colorOfPoint = [colors = surface::colorsOf(*data, nullptr), rows = dqRows(data->z.get())](size_t point) {
            // Turns a vertex number back into row and column. With 3 rows, point 7 is row 1,
            // column 2, because 1 + 3 * 2 = 7. The lambda keeps its own copies of colors and rows,
            // since it is called after this function has returned.
            return colors(static_cast<int>(point % rows), static_cast<int>(point / rows));
        };
    return look;
});

}  // namespace

// Used by the surface command as well as by the class, so both choose the parent in the same way.
GObject_tag* surface_default_parent(GObject_tag* candidate) { return plot::givenOrCurrentAxes(candidate); }

int get_surface_BoundsMargin(GObject_tag* surface) { return plot::meshDrawnMargin(surface); }
