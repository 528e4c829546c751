// How a patch follows changes of its data: limits, flags and normals.
#include "include/internal/axes_services.h"
#include "platform/geometry/patch.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/common/mesh_listeners.h"
#include "plot_objects/patch/patch_mesh.h"

namespace qv::patch {
namespace {

using plot::onObject;

void placesChanged(GObject_tag* object) {
    plot::forgetAutomaticNormals(object);
    axis_child_data_changed(object);
}

void geometryChanged(GObject_tag* object) {
    if (!patchDataOf(object)) return;
    object->primitiveCount = rowsOf(patchDataOf(object)->faces);
    updatePatchExtents(object);
    placesChanged(object);
}

void zDataChanged(const PropertyChange& change) {
    GObject_tag* object = change.object;
    auto* z = change.current.as<dqArray_tag>();
    if (z && !dqHoldsNothing(z))
        plot::updateLimits(object, plot::zDimension, z);
    else
        object->dataLimits.low(plot::zDimension) = object->dataLimits.high(plot::zDimension) = 0;
    object->hasZeroZ = object->dataLimits.low(plot::zDimension) == 0 && object->dataLimits.high(plot::zDimension) == 0;
    placesChanged(object);
}

// The limits never come from CData, which reads as empty as long as the colours do not fit the faces.
void colorsChanged(GObject_tag* object) {
    const PatchData* data = patchDataOf(object);
    if (!data) return;
    object->trueColor = hasTrueColors(*data);
    if (data->colors) plot::updateColorLimits(object, data->colors.get());
    axis_child_data_changed(object);
}

void alphasChanged(GObject_tag* object) {
    if (dqArray_tag* alphas = get_patch_FaceVertexAlphaData(object))
        plot::updateLimits(object, plot::alphaDimension, alphas);
    axis_child_data_changed(object);
}

// A set of CData, XData, YData or ZData first sends the events of the arrays that it rewrites.
constexpr auto bindings = plot::withMeshListeners({
    // property, before the change, after it
    {"CData", undraw, redraw},
    {"FaceVertexAlphaData", undraw, onObject<alphasChanged>},
    {"FaceVertexAlphaData", nullptr, redraw},
    {"FaceVertexCData", undraw, onObject<colorsChanged>},
    {"FaceVertexCData", nullptr, redraw},
    {"Faces", undraw, onObject<geometryChanged>},
    {"Faces", nullptr, redraw},
    {"Vertices", undraw, onObject<geometryChanged>},
    {"Vertices", nullptr, redraw},
    {"XData", undraw, onObject<placesChanged>},
    {"XData", nullptr, redraw},
    {"YData", undraw, onObject<placesChanged>},
    {"YData", nullptr, redraw},
    {"ZData", undraw, zDataChanged},
    {"ZData", nullptr, redraw},
});

// Normals are computed while the patch is drawn, so storing them must not request a redraw.
class QVPatchProxy final : public gui_objects::PatchProxy {
public:
    explicit QVPatchProxy(GObject_tag* patch) : patch_(patch) {}

    dqArray_tag* getFaces() override { return get_patch_Faces(patch_); }
    dqArray_tag* getVertices() override { return get_patch_Vertices(patch_); }
    void setVertexNormals(dqArray_tag* normals) override { goStoreComputedNormals(patch_, normals); }
    dqArray_tag* getVertexNormals() override { return goGetVertexNormals(patch_); }
    void setFaceNormals(dqArray_tag* normals) override { goSetFaceNormalsCache(patch_, normals); }
    dqArray_tag* getFaceNormals() override { return patch_->faceNormals; }
    int getNormalMode() override { return patch_->normalMode; }
    void setNormalMode(int mode) override { patch_->normalMode = mode; }

private:
    GObject_tag* patch_;
};

}  // namespace

constinit const std::span<const ListenerBinding> listeners(bindings);

}  // namespace qv::patch

void computePatchNormalsMethod(GObject_tag* object) {
    qv::patch::QVPatchProxy proxy(object);
    gui_objects::computePatchNormals(proxy);
}

void updatePatchExtents(GObject_tag* object) {
    const PatchData* data = patchDataOf(object);
    if (!data || !data->faces || !data->vertices) return;
    try {
        const auto extents = gui_objects::computeFaceVertexExtents(data->faces.get(), data->vertices.get());
        object->hasZeroZ = extents.hasZeroZ();
        std::ranges::copy(extents.limits, object->dataLimits.values);
        std::ranges::copy(extents.nearZero, object->logDataLimits.values);
    } catch (const gui_objects::InvalidDataException&) {
        // Faces and Vertices are set one after the other, and the second set brings the limits up to date.
    }
}
