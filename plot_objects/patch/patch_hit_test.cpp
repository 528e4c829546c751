// The hit test of patches.
#include <algorithm>

#include "axes/axes_data.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "object_model/redraw.h"
#include "platform/geometry/near_plane.h"
#include "platform/window/drawing/rectangles.h"
#include "plot_objects/common/clicked_face.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/patch/patch_mesh.h"

namespace qv::patch {
namespace {

// Feeds the click's ClickedFace with the triangles that the last drawing stored or, without them,
// with whole faces and their markers. It only borrows the patch data and the points, so it must be
// used up before either changes.
class ClickOnPatch {
public:
    ClickOnPatch(GObject_tag* object, const PatchPoints& points, Spoint2 click)
        : data_(*patchDataOf(object)),
          points_(points),
          window_(gf_window(get_parent_figure(object))),
          click_(click),
          hit_(click, data_.lineWidth, axesDataOf(get_parent_axes(object)).projection) {}

    // Returns the depth of the nearest triangle, face or marker that is hit.
    std::optional<double> depth() {
        if (data_.triangles)
            for (const Triangle& triangle : *data_.triangles) testFace(triangle);
        else
            testFaces();
        return hit_.depth();
    }

private:
    void testFaces() {
        const PatchMesh mesh(data_, points_);
        std::vector<int32_t> corners;
        for (int face = 0; face < mesh.faceCount; ++face) {
            corners.resize(mesh.cornerCount(face));
            for (size_t k = 0; k < corners.size(); ++k) corners[k] = mesh.vertex(face, static_cast<int>(k));
            // A true result says that the face could be tested, not that the click hit it. A
            // marker that reaches beyond the outline can therefore still be hit.
            if (testFace(corners) && data_.marker != MARKER_NONE) testMarkers(corners);
        }
    }

    // Returns false if a corner has no pixel, or nothing lies in front of the camera.
    bool testFace(std::span<const int32_t> corners) {
        outline_.clear();
        for (int32_t v : corners) {
            // Stored triangles come from an earlier drawing and may name vertices that the present
            // points lack, so the range is checked before the point is read.
            if (v >= points_.vertexCount || plot::isBreak(points_[v])) return false;
            outline_.push_back(points_[v]);
        }
        if (points_.reachesBehindCamera) outline_ = gui_objects::partInFront(outline_);
        if (outline_.empty()) return false;
        hit_.add(outline_);
        return true;
    }

    void testMarkers(std::span<const int32_t> corners) {
        for (int32_t v : corners) {
            const Real_point3& p = points_[v];
            // A mirrored place would put the marker where none is seen.
            if (points_.reachesBehindCamera && gui_objects::isBehindCamera(p)) continue;
            if (geoIsPtInMarkerTerritory(window_, click_, data_.marker, saturate<int>(data_.markerSize),
                                         saturate<int>(data_.lineWidth),
                                         {saturate<int16_t>(p.x), saturate<int16_t>(p.y)}))
                hit_.add(p.z);
        }
    }

    const PatchData& data_;
    const PatchPoints& points_;
    WinRec* window_;
    const Spoint2 click_;
    plot::ClickedFace hit_;
    std::vector<Real_point3> outline_;
};

}  // namespace
}  // namespace qv::patch

// A rectangle with any extent is answered by the bounds alone, while a single point is tested
// against the drawn shapes.
bool patchObjectInRect(GObject_tag* object, const zkrect* rect) {
    using namespace qv;
    GObject_tag* axes = plot::axesWithCurrentBounds(object);
    // Outside the axes' small bounds, only an object without clipping can be hit.
    if (!axes || (object->clipping && !guiSectRect(rect, get_axis_smallbounds(axes)))) return false;
    if (!guiSectRect(rect, &object->bounds) || !patch::canBeDrawn(object)) return false;
    if (rect->left != rect->right || rect->top != rect->bottom) return true;

    // The reference is taken before the transform, which can run listeners that delete the object,
    // and is checked after it.
    const ObjectRef ref(object);
    const TransformedPtr transformed(GO_GetTransformedData(object, -1, nullptr));
    if (!transformed || !ref) return false;
    const Spoint2 click = {saturate<int16_t>(rect->left), saturate<int16_t>(rect->top)};
    const auto depth = patch::ClickOnPatch(object, patch::PatchPoints::of(transformed.get()), click).depth();
    // A miss leaves the old hitDepth in place, so it means something only after a true result.
    if (depth) object->hitDepth = *depth;
    return depth.has_value();
}
