// Patches in the depth buffer: each face with its edges, then the markers. A face is drawn as one triangle, as one mask
// if it lies at a single depth, or as the triangles that face_triangulation.h makes of it.
#include <algorithm>
#include <cmath>
#include <functional>
#include <new>

#include "include/internal/axes_services.h"
#include "platform/geometry/near_plane.h"
#include "plot_objects/common/mesh_zbuffer_ops.h"
#include "plot_objects/common/render_buffer_state.h"
#include "plot_objects/patch/face_triangulation.h"
#include "plot_objects/patch/patch_mesh.h"

namespace qv::patch {
namespace {

using plot::MeshColor;
using plot::MeshVertex;

Triple rowOf(const double* normals, size_t rows, int row) {
    return {normals[row], normals[row + rows], normals[row + 2 * rows]};
}

// Returns null if there are none, or if a listener has changed the data since they were checked.
const double* fittingNormals(const dqArray_tag* normals, int rows) {
    return normals && dqCount(normals) == int64_t{3} * rows ? dqReals(normals) : nullptr;
}

class BufferedPatch {
public:
    BufferedPatch(GObject_tag* object, const PatchPoints& points, RenderBuffer* buffer)
        : object_(object),
          data_(*patchDataOf(object)),
          points_(points),
          mesh_(data_, points),
          colors_(data_, &points),
          brush_(object, buffer, colors_.isIndexed(), points.reachesBehindCamera),
          draws_(buffer),
          faceMode_(plot::modeOf(data_.faceColor)),
          hasEdges_(draws_ && plot::hasEdges(data_)),
          // Masks and triangles round a shared edge differently, which blending would show as a seam.
          mayUseMasks_(draws_ && brush_.facesHaveOneColor() && (!brush_.blends() || mesh_.faceCount == 1)),
          markedVertices_(draws_ && data_.marker != MARKER_NONE ? points.vertexCount : 0) {}

    void draw();
    const uint8_t* markedVertices() const { return markedVertices_.data(); }  // those that some face uses

private:
    bool prepareVertices();
    void load(MeshVertex&, int vertex) const;
    void fillFace(int face);
    bool canBeFilled(const MeshColor& flat) const;
    bool isBehindCamera() const;
    std::span<const Triangle> splitFace();
    void lightFace(int face);
    bool fillAsMask(const MeshColor& flat);
    void drawPatchTriangleZBuffer(const Triangle&, const MeshColor& flat);
    void drawEdges(int face);
    int alphaCount() const { return static_cast<int>(alphas_.size()); }
    float alphaOf(int row) const { return alphas_.empty() ? 1 : alphas_[std::min(row, alphaCount() - 1)]; }

    GObject_tag* object_;
    PatchData& data_;
    const PatchPoints& points_;
    const PatchMesh mesh_;
    const PatchColors colors_;
    plot::MeshBrush brush_;
    const bool draws_;
    const int faceMode_;
    const bool hasEdges_, mayUseMasks_;
    const double *vertexNormals_ = nullptr, *faceNormals_ = nullptr;
    std::vector<uint8_t> markedVertices_;
    std::vector<Triple> litColors_;  // for each vertex, if the brush lights faces by their vertices
    std::vector<float> alphas_;      // for each row of FaceVertexAlphaData; empty if none is read

    // Reused for every face
    std::vector<int32_t> corners_;
    MeshVertex loaded_[3] = {};
    std::vector<Real_point3> outline_;
    std::vector<Real_point3> places_;
    FaceTriangulation triangulation_;
    plot::FaceLight light_;
};

bool BufferedPatch::prepareVertices() {
    if (draws_ && brush_.isLit()) {
        vertexNormals_ = fittingNormals(goGetVertexNormals(object_), mesh_.vertexCount);
        if (!vertexNormals_) return false;
        faceNormals_ = fittingNormals(object_->faceNormals, mesh_.faceCount);
    }
    if (brush_.needsAlphaData()) alphas_ = plot::alphasOf(object_, data_.alphas.get(), data_.alphaMapping);
    if (!vertexNormals_ || !brush_.isLitAtVertices()) return true;
    const int count = std::min(points_.vertexCount, mesh_.vertexCount);
    litColors_.reserve(count);
    MeshVertex vertex = {};
    for (int v = 0; v < count; ++v) {
        vertex.color = colors_[v];
        brush_.light(vertex, mesh_.place(v), rowOf(vertexNormals_, mesh_.vertexCount, v));
        litColors_.push_back(vertex.lit);
    }
    return true;
}

// Only the costly parts of a vertex are kept. A table of whole vertices takes longer to allocate than to draw.
inline void BufferedPatch::load(MeshVertex& vertex, int v) const {
    vertex.at = plot::vertexAt(points_[v]);
    vertex.color = colors_[v];
    vertex.alpha = alphaOf(v);
    if (!vertexNormals_) return;
    if (!litColors_.empty()) vertex.lit = litColors_[v];
    if (litColors_.empty() || hasEdges_)
        brush_.orient(vertex, mesh_.place(v), rowOf(vertexNormals_, mesh_.vertexCount, v));
}

void BufferedPatch::draw() {
    if (!prepareVertices()) return;
    for (int face = 0; face < mesh_.faceCount; ++face) {
        const int count = mesh_.cornerCount(face);
        corners_.resize(count);
        for (int k = 0; k < count; ++k) corners_[k] = mesh_.vertex(face, k);
        if (count >= 3) fillFace(face);
        if (hasEdges_) drawEdges(face);
        if (!markedVertices_.empty())
            for (int32_t v : corners_) markedVertices_[v] = 1;
    }
}

// Also true with FaceColor "none": such a face is not drawn, but the hit test needs its triangles.
bool BufferedPatch::canBeFilled(const MeshColor& flat) const {
    if (faceMode_ == plot::COLOR_FLAT && !plot::isColor(flat)) return false;
    return std::ranges::all_of(corners_, [&](int32_t v) {
        return !plot::isBreak(points_[v]) && (faceMode_ != plot::COLOR_INTERP || plot::isColor(colors_[v]));
    });
}

void BufferedPatch::fillFace(int face) {
    const MeshColor flat =
        faceMode_ == plot::COLOR_FLAT ? colors_[mesh_.rowOfFace(face, colors_.count())] : plot::noMeshColor;
    if (!canBeFilled(flat) || isBehindCamera()) return;
    if (draws_ && brush_.needsFaceNormals()) lightFace(face);
    if (!alphas_.empty()) brush_.setFlatAlpha(alphaOf(mesh_.rowOfFace(face, alphaCount())));
    if (corners_.size() == 3) return drawPatchTriangleZBuffer({corners_[0], corners_[1], corners_[2]}, flat);
    if (mayUseMasks_ && fillAsMask(flat)) return;
    for (const Triangle& triangle : splitFace()) drawPatchTriangleZBuffer(triangle, flat);
}

bool BufferedPatch::isBehindCamera() const {
    return points_.reachesBehindCamera &&
           std::ranges::all_of(corners_, [&](int32_t v) { return gui_objects::isBehindCamera(points_[v]); });
}

std::span<const Triangle> BufferedPatch::splitFace() {
    const auto place = [this](auto placeOf) {
        places_.clear();
        for (int32_t v : corners_) places_.push_back(placeOf(points_[v]));
    };
    if (points_.reachesBehindCamera) {
        // The places of some corners are mirrored. Times the depth, they lie in space.
        place([](const Real_point3& p) { return Real_point3{p.x * p.z, p.y * p.z, p.z}; });
        layFlat(places_);
        return triangulation_.split(corners_, places_);
    }
    // Triangles are drawn between whole pixels. If they were cut apart at the exact places, some could overlap there,
    // and a transparent face would show it.
    place([](const Real_point3& p) { return Real_point3{std::trunc(p.x), std::trunc(p.y), p.z}; });
    const std::span<const Triangle> triangles = triangulation_.split(corners_, places_);
    if (triangulation_.isComplete()) return triangles;
    place(std::identity());
    return triangulation_.split(corners_, places_);
}

// Flat lighting gives a face one tone, however many triangles it is cut into.
void BufferedPatch::lightFace(int face) {
    MeshVertex first;
    const int v = corners_[0];
    brush_.orient(first, mesh_.place(v), rowOf(vertexNormals_, mesh_.vertexCount, v));
    light_ = {first.place,
              faceNormals_ ? brush_.scaledNormal(rowOf(faceNormals_, mesh_.faceCount, face)) : first.normal};
}

bool BufferedPatch::fillAsMask(const MeshColor& flat) {
    const double depth = points_[corners_[0]].z;
    outline_.clear();
    for (int32_t v : corners_) {
        const Real_point3& p = points_[v];
        if (p.z != depth) return false;
        outline_.push_back(p);
    }
    data_.triangles.reset();  // this face would be missing from them
    brush_.drawFlatPolygon(outline_, depth, flat);
    return true;
}

void BufferedPatch::drawPatchTriangleZBuffer(const Triangle& triangle, const MeshColor& flat) {
    if (data_.triangles) data_.triangles->push_back(triangle);
    if (!draws_ || faceMode_ == plot::COLOR_NONE) return;
    for (size_t k = 0; k < 3; ++k) load(loaded_[k], triangle[k]);
    brush_.drawTriangle(loaded_[0], loaded_[1], loaded_[2], flat, brush_.needsFaceNormals() ? &light_ : nullptr);
}

// A flat edge has the alpha of its first vertex, as it has its colour. If vertices have none, it has that of the face.
void BufferedPatch::drawEdges(int face) {
    const bool isByVertex = alphaCount() == mesh_.vertexCount;
    for (size_t k = 0; k < corners_.size(); ++k) {
        MeshVertex &from = loaded_[0], &to = loaded_[1];
        load(from, corners_[k]);
        load(to, corners_[k + 1 < corners_.size() ? k + 1 : 0]);
        brush_.setFlatAlpha(isByVertex ? from.alpha : alphaOf(face));
        brush_.drawEdge(from, to, from.color);
    }
}

// Faces of three columns are their own triangles and need no storage.
void startTriangleStorage(PatchData& data) {
    data.triangles.reset();
    const PatchMesh mesh(data);
    if (mesh.columns <= 3 || mesh.faceCount == 0) return;
    try {
        data.triangles.emplace().reserve(static_cast<size_t>(mesh.columns - 2) * mesh.faceCount);
    } catch (const std::bad_alloc&) {
        data.triangles.reset();
        dqWarningMsgIdAndTxt("ZEVRA:qv:patch:CannotAllocateTriangleStorage",
                             "Unable to allocate triangle storage; Hit test may be inaccurate");
    }
}

}  // namespace
}  // namespace qv::patch

int renderPatchZBuffer(GObject_tag* object, TransformedData* transformed, RenderBuffer* buffer) {
    using namespace qv::patch;
    PatchData* data = patchDataOf(object);
    if (!data || !transformed) return 0;
    startTriangleStorage(*data);
    const PatchPoints& points = PatchPoints::of(transformed);
    BufferedPatch patch(object, points, buffer);
    if (!buffer) {
        patch.draw();
        return 0;
    }
    qv::plot::RenderBufferState state(buffer);
    qv::plot::prepareBufferForMesh(object, buffer, state);
    patch.draw();
    state.stopBlending();
    draw_object_markers(object, transformed, buffer, points.vertexCount, 1, patch.markedVertices());
    return 0;
}
