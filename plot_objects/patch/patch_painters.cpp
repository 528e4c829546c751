// Patches in the figure's window: all faces in their order, or one at a time where the axes sorts them by depth.
#include <algorithm>
#include <boost/container/small_vector.hpp>

#include "include/internal/figure_services.h"
#include "plot_objects/common/mesh_painter_records.h"
#include "plot_objects/patch/patch_mesh.h"

namespace qv::patch {
namespace {

class PaintedPatch {
public:
    PaintedPatch(GObject_tag* object, const PatchPoints& points)
        : points_(points), mesh_(*patchDataOf(object), points), painter_(object) {}

    int faceCount() const { return mesh_.faceCount; }
    void drawPatchFacePainters(int face);

private:
    // A sorted patch is set up anew for each face, so the usual small faces must not allocate.
    template <class T>
    using PerCorner = boost::container::small_vector<T, 8>;

    void hideMissingCorners();

    const PatchPoints& points_;
    const PatchMesh mesh_;
    plot::MeshPainter painter_;
    PerCorner<Real_point3> corners_;
    PerCorner<double> rows_;
    PerCorner<uint8_t> isShown_, edgeIsShown_;
};

// A corner without a pixel hides its two edges. It moves onto a shown corner, so that clipping sees no false edge.
void PaintedPatch::hideMissingCorners() {
    const size_t count = corners_.size();
    Real_point3 shown = corners_[std::ranges::find(isShown_, 1) - isShown_.begin()];
    edgeIsShown_.resize(count);
    for (size_t k = 0; k < count; ++k) {
        if (isShown_[k]) shown = corners_[k];
        corners_[k] = shown;
        edgeIsShown_[k] = isShown_[k] && isShown_[(k + 1) % count];
    }
}

void PaintedPatch::drawPatchFacePainters(int face) {
    const int count = mesh_.cornerCount(face);
    corners_.resize(count);
    rows_.resize(count);
    isShown_.resize(count);
    int shownCount = 0;
    for (int k = 0; k < count; ++k) {
        const int v = mesh_.vertex(face, k);
        corners_[k] = points_[v];
        rows_[k] = points_.colormapRows()[v];
        shownCount += isShown_[k] = !plot::isBreak(points_[v]);
    }
    if (shownCount == 0) return;
    const bool isWhole = shownCount == count;
    if (!isWhole) hideMissingCorners();
    const int flatRow = mesh_.rowOfFace(face, points_.colorCount);
    painter_.paint({.corners = {corners_.data(), corners_.size()},
                    .rows = rows_.data(),
                    .flatRow = flatRow < points_.colorCount ? points_.colormapRows()[flatRow] : noPixel,
                    .visibleEdges = isWhole ? nullptr : edgeIsShown_.data(),
                    .markedCorners = isWhole ? nullptr : isShown_.data(),
                    .isFilled = isWhole,
                    .hasNeighbours = mesh_.faceCount > 1});
}

}  // namespace
}  // namespace qv::patch

int renderPatchPainters(GObject_tag* object, int face, TransformedData* transformed, void*) {
    using namespace qv::patch;
    PatchData* data = patchDataOf(object);
    if (!data || !transformed || !gf_window(get_parent_figure(object))) return 0;
    data->triangles.reset();  // the painters fill whole faces, and the hit test follows what was drawn
    PaintedPatch patch(object, PatchPoints::of(transformed));
    if (face >= 0)
        patch.drawPatchFacePainters(face);
    else
        for (int each = 0; each < patch.faceCount() && !utIsInterruptPending(); ++each)
            patch.drawPatchFacePainters(each);
    return 0;
}
