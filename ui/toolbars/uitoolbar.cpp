// The class uitoolbar: a row of tools at the top of a figure.
#include "include/property_access.h"
#include "object_model/startup/library_startup.h"
#include "platform/java/host_values.h"
#include "platform/objects/dictionary/delivery.h"
#include "ui/bar_objects.h"
#include "ui/display_managers/java_peers.h"
#include "ui/toolbars/tool_objects.h"

using namespace qv;
using namespace qv::ui;

namespace {

constexpr PropertyRow rows[] = {plainVisibleRow, javaContainerRow};

// Listeners are notified that the bar is hidden. Their errors are ignored, because the deletion cannot be undone.
void uitoolbarDestroy(GObject_tag* toolbar) {
    const bool wasVisible = toolbar->visible;
    FirstError ignored;
    ignored.guard([&] { goSetInt(toolbar, "Visible", 0); });
    toolbar->visible = wasVisible;
    uiObjectDestroy(toolbar);
}

constexpr GObjectMethodTable methods = [] {
    GObjectMethodTable table = barMethods;
    table.destroy = uitoolbarDestroy;
    return table;
}();

const ClassDescriptor toolbarClass = {
    .name = "uitoolbar",
    .id = &UITOOLBAR_object,
    .rows = rows,
    .record = objectRecordOf<UIObject>(),
    .methods = methods,
    .defaultParent = uiDefaultParent,
    .initialise = startAsFlatPrimitive,
    .description = "uitoolbar object",
};
const ClassRegistration registration(toolbarClass);

void qvUitoolbar(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runBarCommand({UITOOLBAR_object, uiDefaultParent}, "Invalid object handle", nlhs, plhs, nrhs, prhs);
}
const GatewaySlot slot("uitoolbar", qvUitoolbar);

}  // namespace

GObject_tag* uitoolDefaultParent(GObject_tag* candidate) {
    if (candidate) return candidate;
    GObject_tag* figure = uiDefaultParent(nullptr);
    if (GObject_tag* toolbar = goFindVisibleChildOfClass(figure, UITOOLBAR_object)) return toolbar;
    const ObjectRef made = createObject({UITOOLBAR_object, uiDefaultParent, Draw::never, {}, figure}, 0, nullptr);
    if (!made) dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:BadParent", "Invalid parent");  // its CreateFcn deleted it
    return made.get();
}

PropertyValue qv::ui::getJavaContainer(GObject_tag* object, const PropertyRecord*) {
    xzjObject* peer = getContainerJavaPeer(object);
    return static_cast<const void*>(peer ? jObject2qJava(xzjNewGlobalRef(peer)) : nullptr);
}
