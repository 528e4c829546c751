// Patches: polygons (faces) that share a table of vertices.
// The properties are in gs_obj_patch.cpp and patch_data_views.cpp, the rules for consistent data in patch_checks.cpp,
// and the drawing in patch_zbuffer.cpp and patch_painters.cpp.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "include/internal/plot_services.h"
#include "object_model/object_class.h"
#include "plot_objects/common/mesh_data.h"

namespace qv::patch {
using Triangle = std::array<int32_t, 3>;  // vertices, counted from 0
}

struct PatchData : qv::plot::MeshData {
    ArrayPtr vertices, faces;  // full doubles, like the next two
    ArrayPtr colors, alphas;   // a row for each vertex, for each face, or for all; may be null
    int counts[3] = {};        // of the vertices that have an x, y and z; at 0 XData, YData or ZData is empty

    // The number of vertices that Faces needs, or infinity if an index is below 1. It is cached because every frame
    // checks several times whether the patch can be drawn.
    double verticesNeeded = 0;
    // The triangles of the last drawing into a depth buffer. Without them the hit test uses the faces.
    std::optional<std::vector<qv::patch::Triangle>> triangles;

    void geometryChanged();  // updates the two fields above
};
inline PatchData* patchDataOf(const GObject_tag* patch) {  // null once the patch is being destroyed
    return static_cast<PatchData*>(qv::plot::meshDataOf(patch));
}

GObject_tag* createPatchObject();  // without a parent
GObject_tag* patchDefaultParent(GObject_tag* candidate);

// These return the patch's own values.
dqArray_tag* get_patch_Vertices(GObject_tag* patch);
dqArray_tag* get_patch_Faces(GObject_tag* patch);
dqArray_tag* get_patch_FaceVertexAlphaData(GObject_tag* patch);
int get_patch_BoundsMargin(GObject_tag* patch);

// Setters for the plot command. They skip the set-checks, so arrays must be full doubles. Listeners run and may delete
// the patch. A null patch is ignored.
void set_patch_FaceColor(GObject_tag* patch, const ColorSpec*);
void set_patch_CData(GObject_tag* patch, dqArray_tag*);
void set_patch_XData(GObject_tag* patch, dqArray_tag*);
void set_patch_YData(GObject_tag* patch, dqArray_tag*);
void set_patch_ZData(GObject_tag* patch, dqArray_tag*);
void set_patch_CData_vector(GObject_tag* patch, const NReals*);
void set_patch_XData_vector(GObject_tag* patch, const NReals*);
void set_patch_YData_vector(GObject_tag* patch, const NReals*);
void set_patch_ZData_vector(GObject_tag* patch, const NReals*);

// Keeps the old limits while Faces names a vertex that does not exist.
void updatePatchExtents(GObject_tag*);

// The methods of the class
bool patchOkToRender(GObject_tag*, int warns);
void computePatchNormalsMethod(GObject_tag*);
TransformedData* transformPatch(GObject_tag*, int objectIndex, DepthSortEntry*);
DepthSortPolygon* getPatchFacePolygon(GObject_tag*, int face, TransformedData*);
int renderPatchPainters(GObject_tag*, int face, TransformedData*, void* passThrough);  // face -1: all faces
int renderPatchZBuffer(GObject_tag*, TransformedData*, RenderBuffer*);  // without a buffer: only stores the triangles
bool patchObjectInRect(GObject_tag*, const zkrect*);

namespace qv::patch {

// patch_checks.cpp
ValueValidator checkVerticesShape, checkFacesShape, checkFacesValues, checkCDataShape, checkColorRowsShape,
    checkAlphaRowsShape;
bool canBeDrawn(GObject_tag*);  // never warns

// patch_data_views.cpp. The getter returns a new array.
dqArray_tag* getCData(GObject_tag*);
void setCData(GObject_tag*, const dqArray_tag*);
void setCoordinates(GObject_tag*, int dimension, const dqArray_tag*);

// patch_listeners.cpp
extern const std::span<const ListenerBinding> listeners;

}  // namespace qv::patch
