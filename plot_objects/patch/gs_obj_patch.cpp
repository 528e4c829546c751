// The class of patches and its properties.
#include "plot_objects/patch/gs_obj_patch.h"

#include <cmath>

#include "include/internal/print_services.h"
#include "include/property_access.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/patch/patch_mesh.h"

using namespace qv;

namespace {

// ---- Factory data: one triangle ----

void factoryMatrix(PropertyRecord* record, int rows, int columns, std::initializer_list<double> values) {
    // The copy below has no bound of its own, so there must not be more values than rows *
    // columns.
    dqArray_tag* made = dqCreateDoubleMatrix(rows, columns, 0);
    std::ranges::copy(values, dqEditReals(made));
    dqSetArrayScope(made, 0);
    record->factory = made;
}
void factoryFaces(PropertyRecord* record) { factoryMatrix(record, 1, 3, {1, 2, 3}); }
// The values run down the columns, first x and then y, which makes the corners (0,1), (1,1) and
// (0,0). Faces names them as 1, 2, 3 because it counts from 1.
void factoryVertices(PropertyRecord* record) { factoryMatrix(record, 3, 2, {0, 1, 0, 1, 1, 0}); }

// ---- Properties ----

template <ValueValidator* Before, ValueValidator* After = nullptr>
int storeAsDoubles(dqArray_tag* value, GObject_tag* object, PropertyRecord* record, DefaultNode* list, const char* name,
                   PropertyEnumTable* table) {
    // The validators are template arguments because the signature of a set-check has no place for
    // them. Of the rows below, only Faces gives a second one; for the others After is null.
    return Matrix_to_full_double_set_check_fcn(value, object, record, list, name, table, Before, After);
}

void storeFaces(GObject_tag* object, PropertyValue value, PropertyRecord* record) {
    PatchData* data = patchDataOf(object);
    if (!data) return;
    storeField(data->faces, value, record);
    // Must follow storeField, since it reads the indices from the new Faces.
    data->geometryChanged();
}

void storeVertices(GObject_tag* object, PropertyValue value, PropertyRecord* record) {
    PatchData* data = patchDataOf(object);
    if (!data) return;
    storeField(data->vertices, value, record);
    // The mesh is made after the new array is stored, so it describes that one. Four vertices in
    // two dimensions give the counts 4, 4, 0, and ZData is then empty; in three dimensions they
    // give 4, 4, 4. verticesNeeded stays as it is because it depends on Faces alone.
    const patch::PatchMesh mesh(*data);
    data->counts[0] = data->counts[1] = mesh.vertexCount;
    data->counts[2] = mesh.dimensions > 2 ? mesh.vertexCount : 0;
    data->triangles.reset();
}

// A property that is not stored: it is built from the stored arrays, and a set rewrites them.
template <dqArray_tag* (*Get)(GObject_tag*)>
constexpr PropertyRow viewRow(const char* name) {
    // The release frees what the get returned, so Get must make a new array and never hand out one
    // that the patch owns. With no stored value to compare with, the row uses alwaysUnequal. The
    // set and the check are left to the rows built on this one.
    return row<DataType::array>(name)
        .get([](GObject_tag* object, const PropertyRecord*) { return PropertyValue(Get(object)); })
        .release([](PropertyValue value, PropertyRecord*, GObject_tag*) { dqReleaseArray(value.as<dqArray_tag>()); })
        .equal(alwaysUnequal)
        .access(readOnlyAccess | canSet);
}

template <dqArray_tag* (*Get)(GObject_tag*), int Dimension>
constexpr PropertyRow coordinateRow(const char* name) {
    // As Dimension is a template argument, the setter captures nothing and can serve as a plain
    // function for all three coordinates.
    return viewRow<Get>(name)
        .set([](GObject_tag* object, PropertyValue value, PropertyRecord*) {
            patch::setCoordinates(object, Dimension, value.as<dqArray_tag>());
        })
        .check(Matrix_to_numeric_set_check_fcn);
}

void storeCData(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    patch::setCData(object, value.as<dqArray_tag>());
}

// Of the stored arrays listed here, Faces and Vertices have a set of their own because triangles,
// verticesNeeded and counts are derived from them. Colours and alphas go straight to their fields,
// as none of the three depends on them.
constexpr PropertyRow rows[] = {
    plot::alphaMapping,
    plot::annotation<&plot::MeshData::annotation>,
    viewRow<patch::getCData>("CData").set(storeCData).check(storeAsDoubles<patch::checkCDataShape>),
    plot::colorMapping,
    plot::displayName<&plot::MeshData::displayName>,
    row<DataType::array>("FaceVertexAlphaData", field<&PatchData::alphas>)
        .check(storeAsDoubles<patch::checkAlphaRowsShape>),
    row<DataType::array>("FaceVertexCData", field<&PatchData::colors>)
        .check(storeAsDoubles<patch::checkColorRowsShape>),
    plot::edgeAlpha,
    plot::edgeColor,
    plot::eraseMode,
    row<DataType::alphaSpec>("FaceAlpha", field<&plot::MeshData::faceAlpha>)
        .values(plot::edgeAlphaTable)
        .factory(&plot::opaque),
    row<DataType::colorSpec>("FaceColor", field<&plot::MeshData::faceColor>)
        .values(plot::edgeColorTable)
        .factory(&plot::whiteSpec),
    plot::faceOffsetFactor,
    plot::faceOffsetBias,
    row<DataType::array>("Faces", field<&PatchData::faces>)
        .set(storeFaces)
        .check(storeAsDoubles<patch::checkFacesShape, patch::checkFacesValues>)
        .initialise(factoryFaces),
    plot::lineSmoothing<&plot::MeshData::smoothing>,
    plot::lineStyle<&plot::MeshData::lineStyle>,
    plot::lineWidth<&plot::MeshData::lineWidth>,
    plot::marker<&plot::MeshData::marker>,
    plot::markerEdgeColor<&plot::MeshData::markerEdgeColor, plot::meshMarkerColorTable>,
    plot::markerFaceColor<&plot::MeshData::markerFaceColor, plot::meshMarkerColorTable>,
    plot::markerSize<&plot::MeshData::markerSize>,
    plot::parent,
    row<DataType::array>("Vertices", field<&PatchData::vertices>)
        .set(storeVertices)
        .check(storeAsDoubles<patch::checkVerticesShape>)
        .initialise(factoryVertices),
    coordinateRow<get_patch_XData, plot::xDimension>("XData"),
    coordinateRow<get_patch_YData, plot::yDimension>("YData"),
    coordinateRow<get_patch_ZData, plot::zDimension>("ZData"),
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
// Many rows come from shared definitions, so a name given twice is easy to overlook; here it stops
// the build.
static_assert(namesAreUnique(rows));

// ---- The class ----

constexpr auto* destroyPatchObject = plot::releaseMeshFixedColors;  // the private record frees the rest

const ClassDescriptor patchClass = {
    .name = "patch",
    .id = &PATCH_object,
    .rows = rows,
    .privateRecord = privateRecordOf<PatchData>(),
    .methods = {.transform = transformPatch,
                .destroy = destroyPatchObject,
                .objectInRect = patchObjectInRect,
                .computeNormals = computePatchNormalsMethod,
                .render = renderPatchPainters,
                .zBufferRenderer = renderPatchZBuffer,
                .okToRender = patchOkToRender,
                .getSubobjPoly = getPatchFacePolygon,
                .drawnMargin = get_patch_BoundsMargin},
    .listeners = patch::listeners,
    .defaultParent = patchDefaultParent,
    .hasQuietStart = true,
    .initialise = [](GObject_tag* object) { plot::startInUnitSquare(object, 1); },
    .setUp = plot::linkNormalMode,
    .badPropertyId = "ZEVRA:qv:patch:BadProperty",
};
// Objects at file level are initialised in the order of their definitions, so this has to stay
// below patchClass.
const ClassRegistration registration(patchClass);
const DrawnColorsRegistration colorsOnPages(&PATCH_object, plot::meshDrawnColors);

const plot::MarkerRegistration markers(&PATCH_object, [](GObject_tag* object) -> plot::MarkerLook {
    const PatchData* data = patchDataOf(object);
    if (!data) return {};
    plot::MarkerLook look = plot::meshMarkerLook(*data);
    const patch::PatchColors colors(*data, nullptr);
    // The colours are captured by value because the local object is gone when the function is
    // called. Indexed colours leave colorOfPoint as meshMarkerLook set it.
    if (!colors.isIndexed()) look.colorOfPoint = [colors](size_t vertex) { return colors[static_cast<int>(vertex)]; };
    return look;
});

// The result still belongs to the patch, so callers must not free it. It is null if the patch is
// being destroyed or the field is empty.
template <class Owner, class Pointer>
auto* pointerIn(GObject_tag* patch, Pointer Owner::*member) {
    const PatchData* data = patchDataOf(patch);
    return data ? (data->*member).get() : nullptr;
}

// The temporary array is freed on return, so the setter must not leave the patch pointing to it.
void setVector(GObject_tag* patch, void (*set)(GObject_tag*, dqArray_tag*), const NReals* values) {
    const ArrayPtr row(NReals_to_Matrix(values));
    set(patch, row.get());
}

}  // namespace

// Must run after each change of Faces. The faces 1 2 3 and 1 3 4 need 4 vertices, and no faces
// need 0. An index of 0 gives infinity, which no later index exceeds, so the result stays there. A
// NaN fails both comparisons and has no effect.
void PatchData::geometryChanged() {
    triangles.reset();
    verticesNeeded = 0;
    const patch::PatchMesh mesh(*this);
    for (double index : mesh.allIndices()) {
        if (index < 1) verticesNeeded = INFINITY;
        if (index > verticesNeeded) verticesNeeded = index;
    }
}

GObject_tag* createPatchObject() { return goCreateObject(PATCH_object); }
GObject_tag* patchDefaultParent(GObject_tag* candidate) { return plot::givenOrCurrentAxes(candidate); }

dqArray_tag* get_patch_Vertices(GObject_tag* patch) { return pointerIn(patch, &PatchData::vertices); }
dqArray_tag* get_patch_Faces(GObject_tag* patch) { return pointerIn(patch, &PatchData::faces); }
dqArray_tag* get_patch_FaceVertexAlphaData(GObject_tag* patch) { return pointerIn(patch, &PatchData::alphas); }
int get_patch_BoundsMargin(GObject_tag* patch) { return plot::meshDrawnMargin(patch); }

// The cast is there because the property system takes a pointer that is not const; the colour is
// passed on as it is.
void set_patch_FaceColor(GObject_tag* patch, const ColorSpec* color) {
    goSetPointer(patch, "FaceColor", const_cast<ColorSpec*>(color));
}
// The property is found by its name, so the text must match a row of the table. The set of that
// row then does the work: CData ends in patch::setCData, and the three coordinates end in
// patch::setCoordinates.
void set_patch_CData(GObject_tag* patch, dqArray_tag* values) { goSetPointer(patch, "CData", values); }
void set_patch_XData(GObject_tag* patch, dqArray_tag* values) { goSetPointer(patch, "XData", values); }
void set_patch_YData(GObject_tag* patch, dqArray_tag* values) { goSetPointer(patch, "YData", values); }
void set_patch_ZData(GObject_tag* patch, dqArray_tag* values) { goSetPointer(patch, "ZData", values); }
// These four wrap the values in a temporary array and then take the same way as the setters above.
// Listeners run within each call, so a caller that sets several in a row must expect the patch to
// be gone in between.
void set_patch_CData_vector(GObject_tag* patch, const NReals* values) { setVector(patch, set_patch_CData, values); }
void set_patch_XData_vector(GObject_tag* patch, const NReals* values) { setVector(patch, set_patch_XData, values); }
void set_patch_YData_vector(GObject_tag* patch, const NReals* values) { setVector(patch, set_patch_YData, values); }
void set_patch_ZData_vector(GObject_tag* patch, const NReals* values) { setVector(patch, set_patch_ZData, values); }
