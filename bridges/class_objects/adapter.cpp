// The class uivzobadapter: a node under a figure that represents a scene viewer. It has only the common properties and
// draws nothing. Whoever creates one puts the viewer into its wrapper field, and the viewer is deleted with it.
#include "bridges/class_objects/wrapper.h"
#include "include/internal/root_services.h"
#include "object_model/object_class.h"

namespace {

GObject_tag* uivzobadapterDefaultParent(GObject_tag* given) {
    return given ? given : getCurrentFigureOrCreate(get_root_object());
}

TransformedData* uivzobadapterTransform(GObject_tag*, int, DepthSortEntry*) { return nullptr; }
void uivzobadapterDestroy(GObject_tag* object) { deleteVZOWrapperInstance(object); }
bool uivzobadapterObjectInRect(GObject_tag*, const zkrect*) { return false; }
void uivzobadapterScreenChanged(GObject_tag*) {}
int uivzobadapterRender(GObject_tag*, int, TransformedData*, void*) { return 0; }
int uivzobadapterZBufferRender(GObject_tag*, TransformedData*, RenderBuffer*) { return 0; }
bool uivzobadapterOkToRender(GObject_tag*, int) { return true; }

const qv::ClassDescriptor adapterClass = {
    .name = "uivzobadapter",
    .id = &UIVZOBADAPTER_object,
    .rows = {},
    .methods = {.transform = uivzobadapterTransform,
                .destroy = uivzobadapterDestroy,
                .objectInRect = uivzobadapterObjectInRect,
                .screenChanged = uivzobadapterScreenChanged,
                .render = uivzobadapterRender,
                .zBufferRenderer = uivzobadapterZBufferRender,
                .okToRender = uivzobadapterOkToRender},
    .defaultParent = uivzobadapterDefaultParent,
};
const qv::ClassRegistration registration(adapterClass);

}  // namespace
