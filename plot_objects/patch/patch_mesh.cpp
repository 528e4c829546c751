// The views of patch_mesh.h, the projection of a patch, and the outlines of its faces for the painters' depth sort.
#include "plot_objects/patch/patch_mesh.h"

#include <algorithm>
#include <boost/numeric/conversion/cast.hpp>

#include "axes/mapping/data_mapping.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "object_model/redraw.h"
#include "platform/geometry/patch.h"

using namespace qv;
using namespace qv::patch;

int countFaceVertices(int face, int faceCount, int columns, const double* faces, int vertexCount) {
    using boost::numeric_cast;
    try {
        const unsigned row = numeric_cast<unsigned>(face), rows = numeric_cast<unsigned>(faceCount);
        // A row past the end has no corners, so callers may ask for a face that the data no longer
        // has.
        if (row >= rows) return 0;
        return numeric_cast<int>(gui_objects::howManyPatchVerticesAreOk(row, rows, numeric_cast<unsigned>(columns),
                                                                        faces, numeric_cast<unsigned>(vertexCount)));
    } catch (const boost::numeric::bad_numeric_cast&) {
        // This call has to leave the function, because no value is returned after it.
        dqErrMsg(StandardError::integerOutOfRange);
    }
}

namespace qv::patch {

PatchMesh::PatchMesh(const PatchData& data)
    : faceCount(rowsOf(data.faces)),
      columns(columnsOf(data.faces)),
      vertexCount(rowsOf(data.vertices)),
      dimensions(columnsOf(data.vertices)),
      faces_(dqReals(data.faces.get())),
      vertices_(dqReals(data.vertices.get())),
      usableVertices_(vertexCount) {}

PatchMesh::PatchMesh(const PatchData& data, const PatchPoints& points) : PatchMesh(data) {
    // The points may be older than the data. With 8 points and 10 vertices, a face 1 2 9 3 ends
    // after two corners, before vertex 9 is looked up.
    usableVertices_ = std::min(vertexCount, points.vertexCount);
}

// True colours are counted in the data, but colormap rows by the points they were computed with.
// Indexed colours without points count 0 rows, so each lookup gives noMeshColor.
PatchColors::PatchColors(const PatchData& data, const PatchPoints* points)
    : colormapRows_(points ? points->colormapRows() : nullptr),
      colors_(data.colors.get(), hasTrueColors(data),
              hasTrueColors(data) ? rowsOf(data.colors)
              : points            ? points->colorCount
                                  : 0,
              1, colormapRows_) {}

namespace {

template <class T>
using HostBlock = std::unique_ptr<T[], Releaser<dqFree>>;
template <class T>
HostBlock<T> newBlock(int count) {
    // An empty patch still gets a block with room for one element. The contents are not
    // initialised.
    return HostBlock<T>(static_cast<T*>(dqMalloc(sizeof(T) * std::max(count, 1))));
}

HostBlock<double> colormapRowsOf(const PatchData& data, int colorCount, int vertexCount, GObject_tag* axes) {
    HostBlock<double> rows(
        gs_cdata_to_colormap_index(dqReals(data.colors.get()), colorCount, 1, axes, data.colorMapping));
    // Painters read this block by vertex as well as by face, so it must cover both. Colours for 12
    // faces on 8 vertices stay as they are; 6 colours on 8 vertices get noPixel in rows 6 and 7.
    if (colorCount >= vertexCount) return rows;
    HostBlock<double> padded = newBlock<double>(vertexCount);
    std::fill_n(std::copy_n(rows.get(), colorCount, padded.get()), vertexCount - colorCount, noPixel);
    return padded;
}

PatchPoints* newPatchPoints(const PatchData& data, GObject_tag* axes) {
    const PatchMesh mesh(data);
    HostBlock<Real_point3> pixels = newBlock<Real_point3>(mesh.vertexCount);
    const axes::DataToPixel toPixel(*get_axis_render_data(axes));
    bool reachesBehindCamera = false;
    for (int v = 0; v < mesh.vertexCount; ++v) {
        const auto [x, y, z] = mesh.place(v);
        pixels[v] = toPixel(x, y, z);
        reachesBehindCamera |= toPixel.isBehindCamera(pixels[v]);
    }
    // Only a single column refers to the colormap. True colours count as 0 here, which fills the
    // whole second block with noPixel.
    const int colorCount = columnsOf(data.colors) == 1 ? rowsOf(data.colors) : 0;
    HostBlock<double> rows = colormapRowsOf(data, colorCount, mesh.vertexCount, axes);
    // This room is allocated while both blocks still have owners, so an exception here would not
    // leak them.
    void* room = dqMalloc(sizeof(PatchPoints));
    return new (room)
        PatchPoints{{pixels.release(), rows.release(), false}, mesh.vertexCount, colorCount, reachesBehindCamera};
}

// Returns the corners of a face that have a place, as far as they lie in front of the camera.
std::vector<Real_point3> outlineOf(const PatchMesh& mesh, int face, const PatchPoints& points) {
    std::vector<Real_point3> outline;
    const int corners = mesh.cornerCount(face);
    outline.reserve(corners);
    // A corner without a place is dropped and its neighbours are joined: A, gap, C, D becomes A,
    // C, D.
    for (int k = 0; k < corners; ++k)
        if (const Real_point3& p = points[mesh.vertex(face, k)]; !plot::isBreak(p)) outline.push_back(p);
    if (points.reachesBehindCamera) outline = gui_objects::partInFront(outline);
    return outline;
}

// Gives the key by which a face is sorted. A face without usable corners keeps noPixel. Mirrored
// corners would falsify the maximum, so the outline is built and cut first, but only when some
// vertex lies behind the camera.
double largestX(const PatchMesh& mesh, int face, const PatchPoints& points) {
    double x = noPixel;
    if (points.reachesBehindCamera)
        for (const Real_point3& p : outlineOf(mesh, face, points)) x = std::max(x, p.x);
    else
        for (int k = mesh.cornerCount(face); k-- > 0;) x = std::max(x, points[mesh.vertex(face, k)].x);
    return x;
}

}  // namespace
}  // namespace qv::patch

TransformedData* transformPatch(GObject_tag* object, int objectIndex, DepthSortEntry* entries) {
    const int entryCount = entries ? object->primitiveCount : 0;  // read now: listeners may change it
    const ObjectRef ref(object);
    GObject_tag* axes = get_parent_axes(object);
    // The update can run listeners, so the object is checked after it and before its figure is
    // asked for.
    if (!axes || updateAxisRenderData(axes) || !ref || !get_parent_figure(object)) return nullptr;

    // The data is fetched only now, so that points and mesh see what the listeners left behind.
    const PatchData& data = *patchDataOf(object);
    PatchPoints* points = newPatchPoints(data, axes);
    qv::TransformedPtr result(points);
    const PatchMesh mesh(data);
    // If the listeners reduced 5 faces to 3, entries 3 and 4 have no corners and get noPixel, so
    // the caller's array is still filled completely.
    for (int face = 0; face < entryCount; ++face) entries[face] = {objectIndex, largestX(mesh, face, *points), face};
    plot::storeMeshBounds(object, points->all(), points->reachesBehindCamera);
    return result.release();
}

DepthSortPolygon* getPatchFacePolygon(GObject_tag* object, int face, TransformedData* transformed) {
    if (!transformed || !patchDataOf(object)) return nullptr;
    const PatchPoints& points = PatchPoints::of(transformed);
    // The mesh is limited by the given points, since the patch may have received new data after
    // the transform.
    return plot::newOutline(outlineOf(PatchMesh(*patchDataOf(object), points), face, points));
}
