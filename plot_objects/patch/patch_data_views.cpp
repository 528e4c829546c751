// XData, YData, ZData and CData, which show a patch as a list of polygons with a column for each face, and the
// geometry that other libraries read. All are derived from Faces, Vertices and FaceVertexCData.
#include <algorithm>
#include <cmath>

#include "axes/mapping/data_mapping.h"
#include "include/internal/figure_services.h"
#include "include/patches.h"
#include "object_model/object_ref.h"
#include "platform/geometry/patch_corners.h"
#include "plot_objects/patch/patch_mesh.h"

using namespace qv;
using namespace qv::patch;

namespace {

// A face with fewer corners than Faces has columns repeats its last one.
dqArray_tag* coordinatesOf(GObject_tag* object, int dimension, double withoutVertex) {
    const PatchData* data = patchDataOf(object);
    if (!data || !data->faces || data->counts[dimension] < 1) return nullptr;
    const PatchMesh mesh(*data);
    // A flat patch has no z, so ZData is null and not a matrix of zeros.
    if (dimension >= mesh.dimensions) return nullptr;
    // Faces has a row for each face, the result a column. Matrices are stored by columns, so the
    // loops can write the elements one after another.
    dqArray_tag* result = dqCreateDoubleMatrix(mesh.columns, mesh.faceCount, 0);
    double* out = dqEditReals(result);
    for (int face = 0; face < mesh.faceCount; ++face) {
        const int corners = mesh.cornerCount(face);
        // Set anew for each face, so that nothing carries over from the face before. A face
        // without corners keeps this value in its whole column.
        double value = withoutVertex;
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
    // An earlier event may already have deleted the patch, and patchDataOf must not be asked then.
    if (!patch) return false;
    // The event carries a copy because a listener may replace the stored array.
    const ArrayPtr value(dqCreateSharedCopyNotOnArrayList((patchDataOf(patch.get())->*member).get()));
    send(patch.interface(), patch.interface()->getProperty(property), value.get(), 1);
    return static_cast<bool>(patch);
}

// Serves for pre-set and post-set events alike. If a listener to Faces deletes the patch, the
// event for Vertices is not sent.
bool announceGeometry(decltype(qbiSendPropertyPreSetEvent)* send, const ObjectRef& patch) {
    return announce(send, patch, "Faces", &PatchData::faces) && announce(send, patch, "Vertices", &PatchData::vertices);
}

// What a conversion changes, until the patch takes it over. The conversion may run out of memory halfway.
class ChangedGeometry : public gui_objects::PatchCorners {
public:
    // Works on copies, so the patch keeps its old geometry if the conversion fails before storeIn.
    explicit ChangedGeometry(const PatchData& data) : PatchCorners{{copyOf(data.faces), copyOf(data.vertices), {}}} {
        std::ranges::copy(data.counts, counts);
    }
    // Releases what was not handed over. After storeIn both pointers are null and the arrays
    // belong to the patch.
    ~ChangedGeometry() {
        dqReleaseArray(faces);
        dqReleaseArray(vertices);
    }
    // A copy would release the same arrays a second time.
    ChangedGeometry(const ChangedGeometry&) = delete;

    void storeIn(PatchData& data) {
        data.faces.reset(std::exchange(faces, nullptr));
        data.vertices.reset(std::exchange(vertices, nullptr));
        std::ranges::copy(counts, data.counts);
        // Called last, when faces, vertices and counts belong together again.
        data.geometryChanged();
    }

private:
    static dqArray_tag* copyOf(const ArrayPtr& array) {
        return array ? dqCreateSharedCopyNotOnArrayList(array.get()) : nullptr;
    }
};

// A row for each new vertex, taken from its old one.
ArrayPtr spread(const dqArray_tag* values, const std::vector<int>& oldVertices) {
    const int rows = dqRows(values), columns = dqGetN(values), count = static_cast<int>(oldVertices.size());
    dqArray_tag* result = dqCreateDoubleMatrix(count, columns, 0);
    dqSetArrayScope(result, 0);
    double* out = dqEditReals(result);
    // Old rows {0, 2, 2, -1} of a 3-by-2 array give elements 0, 2, 2 and NaN for the first column
    // and 3, 5, 5 and NaN for the second. A negative entry stands for a vertex without an old one.
    for (int column = 0; column < columns; ++column)
        for (int v : oldVertices) *out++ = v < 0 ? NAN : dqReals(values)[v + static_cast<size_t>(column) * rows];
    return ArrayPtr(result);
}

void spreadProperty(const ObjectRef& patch, const char* property, ArrayPtr PatchData::*member,
                    const std::vector<int>& oldVertices) {
    // Counted before the event, to be compared with what the listeners leave behind.
    const int rows = rowsOf(patchDataOf(patch.get())->*member);
    if (!announce(qbiSendPropertyPreSetEvent, patch, property, member)) return;
    // Fetched only after the event, since a listener may have exchanged the array.
    ArrayPtr& values = patchDataOf(patch.get())->*member;
    // The old vertex numbers do not suit an array of another length. It stays as the listener set
    // it, and no post-set event follows.
    if (rowsOf(values) != rows) return;  // a listener has replaced them
    values = spread(values.get(), oldVertices);
    announce(qbiSendPropertyPostSetEvent, patch, property, member);
}

// After corners have got vertices of their own, each keeps the colour, alpha and normal that it had.
void spreadVertexData(const ObjectRef& patch, int oldCount, const std::vector<int>& oldVertices) {
    // An empty list means that no corner got a vertex of its own, so the data still fit.
    if (oldVertices.empty() || !patch) return;
    const PatchData& data = *patchDataOf(patch.get());
    // A single row applies to the whole patch and is not spread. If vertices and faces are equal
    // in number, the length does not tell whose data these are, so the mode decides: with 4 of
    // each, 4 colours stay as they are for flat faces but are spread for interpolated ones.
    const auto isByVertex = [&](const ArrayPtr& values, bool isReadByFace) {
        return rowsOf(values) == oldCount && oldCount > 1 && !(isReadByFace && oldCount == rowsOf(data.faces));
    };
    // Only normals set by hand are carried over.
    if (const dqArray_tag* normals = patch.get()->normalMode == MODE_MANUAL ? goGetVertexNormals(patch.get()) : nullptr;
        normals && dqRows(normals) == oldCount)
        goStoreComputedNormals(patch.get(), spread(normals, oldVertices).get());
    // Both decisions are made before the first event, because its listeners may change the modes
    // or the arrays.
    const bool spreadsColors = isByVertex(data.colors, plot::modeOf(data.faceColor) == plot::COLOR_FLAT);
    const bool spreadsAlphas = isByVertex(data.alphas, data.faceAlpha.mode == plot::ALPHA_FLAT);
    if (spreadsColors) spreadProperty(patch, "FaceVertexCData", &PatchData::colors, oldVertices);
    // The listeners to the colours may have deleted the patch.
    if (spreadsAlphas && patch) spreadProperty(patch, "FaceVertexAlphaData", &PatchData::alphas, oldVertices);
}

dqArray_tag* CData_to_FaceVertexCData(const dqArray_tag* value) {
    const int dimensions = value ? dqDimCount(value) : 2;
    if (dimensions > 3 || (dimensions == 3 && dqDims(value)[2] != 3))
        dqErrorMsgIdAndTxt("ZEVRA:qv:patch:CData_to_FaceVertexCData:BadMatrixDimensions",
                           "CData must be an M-by-N matrix or M-by-N-by-3 array");
    // A 4-by-5-by-3 array has 60 elements and gives 20 rows of 3; a 4-by-5 matrix gives 20 rows of
    // 1.
    const int columns = dimensions == 3 ? 3 : 1, count = dqReals(value) ? dqCount(value) : 0;
    dqArray_tag* colors = dqCreateDoubleMatrix(count / columns, columns, 0);
    // No reordering is needed. The planes lie one after another in memory, as the columns of the
    // result do, so the first plane becomes the first column.
    std::copy_n(dqReals(value), count, dqEditReals(colors));
    dqSetArrayScope(colors, 0);
    return colors;
}

// Returns the row of colour or alpha data that belongs to a corner, or nothing if the data fit neither vertices nor
// faces.
std::optional<int> rowOfCorner(const PatchMesh& mesh, const ArrayPtr& values, int face, int corner) {
    // An array without columns has nothing to read, however many rows it reports.
    const int rows = columnsOf(values) > 0 ? rowsOf(values) : 0;
    if (rows == 1) return 0;
    // Tested before the faces, so data that fit both are read by vertex.
    if (rows == mesh.vertexCount) return mesh.vertex(face, corner);
    if (rows == mesh.faceCount) return face;
    return std::nullopt;
}

Triple colorInRow(GObject_tag* object, int row) {
    const PatchData& data = *patchDataOf(object);
    // True colours need neither axes nor a colormap. Indexed ones need both, and without them the
    // result is noMeshColor.
    if (hasTrueColors(data)) return PatchColors(data, nullptr)[row];
    GObject_tag *axes = get_parent_axes(object), *figure = get_parent_figure(object);
    const Colortable_tag* table = axes && figure ? figure_get_ColortablePtr(figure) : nullptr;
    if (!table) return plot::noMeshColor;
    // Converts one value as a 1-by-1 array. Adding the row to the start is enough, as indexed
    // colours have a single column. The result is freed with dqFree when the function returns.
    const std::unique_ptr<double, Releaser<dqFree>> index(
        gs_cdata_to_colormap_index(dqReals(data.colors.get()) + row, 1, 1, axes, data.colorMapping));
    const plot::ColorPlanes texel(plot::MeshColors(nullptr, false, 1, 1, index.get()), table);
    const TriTexture color = texel.texture();
    // A value that maps to no pixel gives noMeshColor as well.
    return color.red && *index != noPixel ? Triple{*color.red, *color.green, *color.blue} : plot::noMeshColor;
}

}  // namespace

dqArray_tag* get_patch_XData(GObject_tag* patch) { return coordinatesOf(patch, 0, 0); }
dqArray_tag* get_patch_YData(GObject_tag* patch) { return coordinatesOf(patch, 1, 0); }
dqArray_tag* get_patch_ZData(GObject_tag* patch) { return coordinatesOf(patch, 2, 0); }
// Gives NaN for a face without corners, where XData, YData and ZData give 0, which could be a real
// coordinate.
dqArray_tag* get_patch_corners(GObject_tag* patch, int dimension) { return coordinatesOf(patch, dimension, NAN); }

bool patchHasGaps(GObject_tag* patch) {
    const PatchData* data = patchDataOf(patch);
    if (!data) return false;
    const PatchMesh mesh(*data);
    const std::span coordinates(dqReals(data->vertices.get()), static_cast<size_t>(mesh.vertexCount) * mesh.dimensions);
    // Indices are stored by columns, so the first faceCount of them are the first corners of the
    // faces. NaN there means a gap, while NaN further along a row does not count. Without columns
    // there are no indices to take, even if there are rows.
    const auto firstIndices = mesh.allIndices().first(mesh.columns > 0 ? mesh.faceCount : 0);
    const auto isFinite = [](double value) { return std::isfinite(value); };
    // A vertex that is not finite counts even if no face uses it.
    return !std::ranges::all_of(coordinates, isFinite) || !std::ranges::all_of(firstIndices, isFinite);
}

namespace {

// Comes after the pre-set events of Faces and Vertices, and sends the post-set ones.
void storeGeometry(const ObjectRef& patch, ChangedGeometry& geometry) {
    // Must be read before storeIn replaces Vertices, since spreadVertexData recognizes data by
    // vertex from the old count.
    const int oldCount = rowsOf(patchDataOf(patch.get())->vertices);
    geometry.storeIn(*patchDataOf(patch.get()));
    spreadVertexData(patch, oldCount, geometry.oldVertices);
    // Spreading sends events, and a listener may have deleted the patch.
    if (!patch) return;
    // The count and the extents are brought up to date before the post-set events, so that
    // listeners find them matching the new geometry.
    patch.get()->primitiveCount = rowsOf(patchDataOf(patch.get())->faces);
    updatePatchExtents(patch.get());
    announceGeometry(qbiSendPropertyPostSetEvent, patch);
}

}  // namespace

void qv::patch::setCoordinates(GObject_tag* object, int dimension, const dqArray_tag* value) {
    // Notices if a listener deletes the object during the events below.
    const ObjectRef patch(object);
    if (!announceGeometry(qbiSendPropertyPreSetEvent, patch)) return;
    // Copied after the pre-set events, so it includes what their listeners changed.
    ChangedGeometry geometry(*patchDataOf(object));
    // The full conversion runs only if moveCorners reports that it could not apply the new
    // coordinates.
    if (!gui_objects::moveCorners(geometry, value, dimension))
        gui_objects::convert_XYZ_to_FaceVertex(geometry, value, dimension);
    storeGeometry(patch, geometry);
}

dqArray_tag* qv::patch::getCData(GObject_tag* object) {
    const PatchData* data = patchDataOf(object);
    if (!data) return nullptr;
    return gui_objects::convert_FaceVertexCData_to_CData(rowsOf(data->vertices), data->faces.get(), data->colors.get());
}

void qv::patch::setCData(GObject_tag* object, const dqArray_tag* value) {
    const ObjectRef patch(object);
    ChangedGeometry geometry(*patchDataOf(object));
    // The new colours are worked out before any event is sent, so a value of the wrong shape
    // raises its error while the patch is still unchanged. Null means that the plain conversion
    // below is to be used.
    ArrayPtr colors(gui_objects::colorsFromCorners(geometry, value, patchDataOf(object)->colors.get()));
    if (colors)
        dqSetArrayScope(colors.get(), 0);
    else
        colors.reset(CData_to_FaceVertexCData(value));
    // The geometry is stored only if corners got vertices of their own. Otherwise Faces and
    // Vertices stay as they are and send no events.
    if (!geometry.oldVertices.empty() && announceGeometry(qbiSendPropertyPreSetEvent, patch))
        storeGeometry(patch, geometry);
    if (!announce(qbiSendPropertyPreSetEvent, patch, "FaceVertexCData", &PatchData::colors)) return;
    // Comes after storeGeometry, which spreads the colours the patch holds at that time. New
    // colours stored earlier could be taken for those of the old vertices and spread too.
    patchDataOf(object)->colors = std::move(colors);
    announce(qbiSendPropertyPostSetEvent, patch, "FaceVertexCData", &PatchData::colors);
}

int getNumFaces(GObject_tag* patch) { return patchDataOf(patch) ? rowsOf(patchDataOf(patch)->faces) : 0; }

int getNumVertices(GObject_tag* patch, int face) {
    return patchDataOf(patch) ? PatchMesh(*patchDataOf(patch)).cornerCount(face) : 0;
}

// Returns 0 if the corner has a place and 1 if not. Outputs that cannot be determined stay NaN.
int getPatchVertexData(GObject_tag* patch, int face, int corner, double* x, double* y, double* z, double* red,
                       double* green, double* blue, double* alpha) {
    *x = *y = *z = *red = *green = *blue = *alpha = NAN;
    // Covers objects that are not patches too, as they have 0 corners.
    if (corner < 0 || corner >= getNumVertices(patch, face)) return 1;
    const PatchData& data = *patchDataOf(patch);
    const PatchMesh mesh(data);
    // tuple_cat turns the array into a tuple, which tie can take apart.
    std::tie(*x, *y, *z) = std::tuple_cat(mesh.place(mesh.vertex(face, corner)));
    // Colours that fit neither vertices nor faces stay NaN without changing the returned value.
    if (const auto row = rowOfCorner(mesh, data.colors, face, corner))
        std::tie(*red, *green, *blue) = std::tuple_cat(colorInRow(patch, *row));
    if (const auto row = rowOfCorner(mesh, data.alphas, face, corner)) *alpha = dqReals(data.alphas.get())[*row];
    // A NaN coordinate gives 1 although colour and alpha may have been filled in.
    return std::isnan(*x) || std::isnan(*y) || std::isnan(*z);
}
