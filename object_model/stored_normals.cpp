// The normals of patches and surfaces: given by the user, or computed again whenever the data change.
#include "include/internal/axes_services.h"
#include "object_model/object_deletion.h"
#include "object_model/object_ref.h"
#include "object_model/properties/engine.h"
#include "object_model/redraw.h"

namespace {

// Redraws around the change only if the axes has a light, since normals have no effect otherwise.
template <class Change>
void changeInLight(GObject_tag* object, Change change) {
    GObject_tag* axes = get_parent_axes(object);
    const bool lit = axes && get_axis_light_count(axes) > 0;
    if (lit) GO_InvalObject(object);
    change();
    if (lit) GO_RequestRedraw(object, REDRAW_WITH_CHILDREN);
}

}  // namespace

void goSetNormalMode(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    if (object->normalMode == value.asInt()) return;
    object->normalMode = value.asInt();
    if (object->normalMode != MODE_AUTO) return;
    goClearVertexNormals(object);
    goClearFaceNormals(object);
    GO_InvalObject(object);
    GO_RequestRedraw(object, REDRAW_WITH_CHILDREN);
}

void goSetVertexNormals(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    changeInLight(object, [&] {
        qv::replaceArray(object->vertexNormals, value.as<dqArray_tag>());
        if (qv::DefaultsBeingApplied::now()) return;
        object->normalMode = MODE_MANUAL;
        goClearFaceNormals(object);
    });
}

void goStoreComputedNormals(GObject_tag* object, dqArray_tag* normals) {
    qv::replaceArray(object->vertexNormals, normals);
}
void goSetFaceNormalsCache(GObject_tag* object, dqArray_tag* normals) {
    qv::replaceArray(object->faceNormals, normals);
}
