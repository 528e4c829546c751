// XData, YData, ZData and CData, which show a patch as a list of polygons with a column for each face, and the
// geometry that other libraries read. All are derived from Faces, Vertices and FaceVertexCData.
#include <algorithm>
#include <cmath>

#include "axes/mapping/data_mapping.h"
#include "include/internal/figure_services.h"
#include "include/patches.h"
#include "object_model/object_ref.h"
#include "platform/geometry/patch.h"
#include "plot_objects/patch/patch_mesh.h"

using namespace qv;
using namespace qv::patch;

namespace {

// A face with fewer corners than Faces has columns repeats its last one.
dqArray_tag* coordinatesOf(GObject_tag* object, int dimension) {
    const PatchData* data = patchDataOf(object);
    if (!data || !data->faces || data->counts[dimension] < 1) return nullptr;
    const PatchMesh mesh(*data);
    if (dimension >= mesh.dimensions) return nullptr;
    dqArray_tag* result = dqCreateDoubleMatrix(mesh.columns, mesh.faceCount, 0);
    double* out = dqEditReals(result);
    for (int face = 0; face < mesh.faceCount; ++face) {
        const int corners = mesh.cornerCount(face);
        double value = 0;
        for (int k = 0; k < mesh.columns; ++k) {
            if (k < corners) value = mesh.coordinate(mesh.vertex(face, k), dimension);
            *out++ = value;
        }
    }
    return result;
}

// Sends the pre-set or post-set event of a stored array. Returns false if a listener deleted the patch.
bool announce(decltype(qbiSendPropertyPreSetEvent)* send, const ObjectRef& patch, const char* property,
              ArrayPtr PatchData::*member) {
    if (!patch) return false;
    // The event carries a copy because a listener may replace the stored array.
    const ArrayPtr value(dqCreateSharedCopyNotOnArrayList((patchDataOf(patch.get())->*member).get()));
    send(patch.interface(), patch.interface()->getProperty(property), value.get(), 1);
    return static_cast<bool>(patch);
}

bool announceGeometry(decltype(qbiSendPropertyPreSetEvent)* send, const ObjectRef& patch) {
    return announce(send, patch, "Faces", &PatchData::faces) && announce(send, patch, "Vertices", &PatchData::vertices);
}

void convertCoordinates(PatchData& data, int dimension, const dqArray_tag* value) {
    gui_objects::FaceVertexDescriptor arrays = {data.faces.get(), data.vertices.get(), {}};
    std::ranges::copy(data.counts, arrays.counts);
    // The conversion destroys the arrays that it replaces, and may run out of memory between the two.
    struct TakeBack {
        PatchData& data;
        const gui_objects::FaceVertexDescriptor& arrays;
        ~TakeBack() {
            data.faces.reset(arrays.faces);
            data.vertices.reset(arrays.vertices);
            data.geometryChanged();
        }
    } const takeBack{data, arrays};
    if (dqArray_tag* faces = data.faces.release()) dqUnshareArray(faces);
    if (dqArray_tag* vertices = data.vertices.release()) dqUnshareArray(vertices);
    if (gui_objects::convert_XYZ_to_FaceVertex(arrays, value, dimension))
        data.counts[dimension] = arrays.counts[dimension];
}

dqArray_tag* CData_to_FaceVertexCData(const dqArray_tag* value) {
    const int dimensions = value ? dqDimCount(value) : 2;
    if (dimensions > 3 || (dimensions == 3 && dqDims(value)[2] != 3))
        dqErrorMsgIdAndTxt("ZEVRA:qv:patch:CData_to_FaceVertexCData:BadMatrixDimensions",
                           "CData must be an M-by-N matrix or M-by-N-by-3 array");
    const int columns = dimensions == 3 ? 3 : 1, count = dqReals(value) ? dqCount(value) : 0;
    dqArray_tag* colors = dqCreateDoubleMatrix(count / columns, columns, 0);
    std::copy_n(dqReals(value), count, dqEditReals(colors));
    dqSetArrayScope(colors, 0);
    return colors;
}

// Returns the row of colour or alpha data that belongs to a corner, or nothing if the data fit neither vertices nor
// faces.
std::optional<int> rowOfCorner(const PatchMesh& mesh, const ArrayPtr& values, int face, int corner) {
    const int rows = columnsOf(values) > 0 ? rowsOf(values) : 0;
    if (rows == 1) return 0;
    if (rows == mesh.vertexCount) return mesh.vertex(face, corner);
    if (rows == mesh.faceCount) return face;
    return std::nullopt;
}

Triple colorInRow(GObject_tag* object, int row) {
    const PatchData& data = *patchDataOf(object);
    if (hasTrueColors(data)) return PatchColors(data, nullptr)[row];
    GObject_tag *axes = get_parent_axes(object), *figure = get_parent_figure(object);
    const Colortable_tag* table = axes && figure ? figure_get_ColortablePtr(figure) : nullptr;
    if (!table) return plot::noMeshColor;
    const std::unique_ptr<double, Releaser<dqFree>> index(
        gs_cdata_to_colormap_index(dqReals(data.colors.get()) + row, 1, 1, axes, data.colorMapping));
    const plot::ColorPlanes texel(plot::MeshColors(nullptr, false, 1, 1, index.get()), table);
    const TriTexture color = texel.texture();
    return color.red && *index != noPixel ? Triple{*color.red, *color.green, *color.blue} : plot::noMeshColor;
}

}  // namespace

dqArray_tag* get_patch_XData(GObject_tag* patch) { return coordinatesOf(patch, 0); }
dqArray_tag* get_patch_YData(GObject_tag* patch) { return coordinatesOf(patch, 1); }
dqArray_tag* get_patch_ZData(GObject_tag* patch) { return coordinatesOf(patch, 2); }

bool patchHasGaps(GObject_tag* patch) {
    const PatchData* data = patchDataOf(patch);
    if (!data) return false;
    const PatchMesh mesh(*data);
    const std::span coordinates(dqReals(data->vertices.get()), static_cast<size_t>(mesh.vertexCount) * mesh.dimensions);
    const auto firstIndices = mesh.allIndices().first(mesh.columns > 0 ? mesh.faceCount : 0);
    const auto isFinite = [](double value) { return std::isfinite(value); };
    return !std::ranges::all_of(coordinates, isFinite) || !std::ranges::all_of(firstIndices, isFinite);
}

void qv::patch::setCoordinates(GObject_tag* object, int dimension, const dqArray_tag* value) {
    const ObjectRef patch(object);
    if (!announceGeometry(qbiSendPropertyPreSetEvent, patch)) return;
    PatchData& data = *patchDataOf(object);
    convertCoordinates(data, dimension, value);
    sgo_primitiveCount(object, rowsOf(data.faces));
    updatePatchExtents(object);
    announceGeometry(qbiSendPropertyPostSetEvent, patch);
}

dqArray_tag* qv::patch::getCData(GObject_tag* object) {
    const PatchData* data = patchDataOf(object);
    if (!data) return nullptr;
    return gui_objects::convert_FaceVertexCData_to_CData(rowsOf(data->vertices), data->faces.get(), data->colors.get());
}

void qv::patch::setCData(GObject_tag* object, const dqArray_tag* value) {
    const ObjectRef patch(object);
    if (!announce(qbiSendPropertyPreSetEvent, patch, "FaceVertexCData", &PatchData::colors)) return;
    patchDataOf(object)->colors.reset(CData_to_FaceVertexCData(value));
    announce(qbiSendPropertyPostSetEvent, patch, "FaceVertexCData", &PatchData::colors);
}

int getNumFaces(GObject_tag* patch) { return patchDataOf(patch) ? rowsOf(patchDataOf(patch)->faces) : 0; }

int getNumVertices(GObject_tag* patch, int face) {
    return patchDataOf(patch) ? PatchMesh(*patchDataOf(patch)).cornerCount(face) : 0;
}

int getPatchVertexData(GObject_tag* patch, int face, int corner, double* x, double* y, double* z, double* red,
                       double* green, double* blue, double* alpha) {
    *x = *y = *z = *red = *green = *blue = *alpha = NAN;
    if (corner < 0 || corner >= getNumVertices(patch, face)) return 1;
    const PatchData& data = *patchDataOf(patch);
    const PatchMesh mesh(data);
    std::tie(*x, *y, *z) = std::tuple_cat(mesh.place(mesh.vertex(face, corner)));
    if (const auto row = rowOfCorner(mesh, data.colors, face, corner))
        std::tie(*red, *green, *blue) = std::tuple_cat(colorInRow(patch, *row));
    if (const auto row = rowOfCorner(mesh, data.alphas, face, corner)) *alpha = dqReals(data.alphas.get())[*row];
    return std::isnan(*x) || std::isnan(*y) || std::isnan(*z);
}
