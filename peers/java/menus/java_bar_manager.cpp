/*
 * Recognises both kinds of split tool, with null counting as neither, and hands requests for Java
 * display managers to the shared factory.
 */
#include "peers/java/menus/java_bar_manager.h"

#include "ui/display_managers/display_manager_factory.h"

namespace qv::javaPeers {

bool isSplitTool(const GObject_tag* object) {
    return object && (object->classId == UISPLITTOOL_object || object->classId == UITOGGLESPLITTOOL_object);
}

DisplayManagerPtr newJavaManager(QBInterface* object) {
    return makeDisplayManager(graphicsObjectOf(object), Toolkit::java);
}

}  // namespace qv::javaPeers
