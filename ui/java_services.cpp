#include "ui/java_services.h"

#include <utility>

#include "include/internal/ui_containers.h"
#include "platform/java/machine.h"
#include "ui/display_managers/display_manager.h"

namespace qv {
namespace {

JavaServices* installed = nullptr;

}  // namespace

JavaServices& javaServices() {
    static auto& withoutJava = *new JavaServices;  // objects are still deleted while the process ends
    return installed ? *installed : withoutJava;
}

JavaServices* setJavaServices(JavaServices* services) { return std::exchange(installed, services); }

}  // namespace qv

xzjObject* javaPeerOf(GObject_tag* object) {
    DisplayManager* manager = getDisplayManager(object);
    return manager && manager->isRendered() ? qv::javaServices().peerOf(manager) : nullptr;
}

// Whatever the switch says now: the frames that were made while it was on are still there.
void flushJavaPeerQueue() { java::flushEventThread(); }
