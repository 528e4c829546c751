// Get and set of one property of one object, for callers other than the interpreter.
#include "include/internal/figure_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/properties/set_checks.h"
#include "object_model/redraw.h"

int GO_Set(GObject_tag* object, const char* name, dqArray_tag* value) {
    if (!name) return qv::valueRefused;
    qv::FoundProperty property(object, name);
    return property.isProperty() ? HO_SetPropertyValue(object, property.get(), value) : qv::valueRefused;
}

dqArray_tag* goGetPropertyAsArray(GObject_tag* object, const char* name) {
    if (!name) return HO_GetProperty(object, nullptr);
    qv::FoundProperty property(object, name);
    return property.get() ? HO_GetProperty(object, property.get()) : nullptr;
}

dqArray_tag* gsDoQfxGet(double handle, const char* name) {
    GObject_tag* object = qv::objectOfHandle(handle, GObject_class);
    return object ? goGetPropertyAsArray(object, name) : nullptr;
}

int gsDoQfxSet(double handle, const char* name, dqArray_tag* value) {
    GObject_tag* object = qv::objectOfHandle(handle, GObject_class);
    if (!object) return 1;
    qv::RedrawScope scope(true, true);
    if (GObject_tag* figure = get_parent_figure(object)) set_current_Window(gf_window(figure));
    GO_Set(object, name, value);
    return 0;
}
