#include "ui/display_managers/java_peers.h"

#include "include/figures.h"
#include "include/internal/ui_containers.h"
#include "object_model/class_tests.h"
#include "platform/java/frames.h"
#include "ui/display_managers/display_manager.h"

JavaViewContainer* javaViewOf(DisplayManager* manager) { return dynamic_cast<JavaViewContainer*>(manager); }

xzjObject* javaPeerOf(GObject_tag* object) {
    const JavaViewContainer* view = javaViewOf(getDisplayManager(object));
    return view ? view->getPeer() : nullptr;
}

xzjObject* getContainerJavaPeer(GObject_tag* object) {
    GObject_tag* figure = object ? get_parent_figure(object) : nullptr;
    xzjObject* figurePeer = QKV_getFigurePeer(gf_window(figure));
    if (!figurePeer || object == figure || (isContainerObject(object) && !goUsesQV2(figure))) return figurePeer;
    return javaPeerOf(object);
}

// The feature switch "JavaFrames" is not tested: frames that were created while it was on may still exist.
void flushJavaPeerQueue() { java::flushEventThread(); }
