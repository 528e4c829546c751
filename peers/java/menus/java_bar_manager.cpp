#include "peers/java/menus/java_bar_manager.h"

#include "peers/java/conversions/java_conversions.h"
#include "ui/display_managers/display_manager_factory.h"

namespace qv::javaPeers {
namespace {
constexpr int inWindow = 1;
}

bool isSplitTool(const GObject_tag* object) {
    return object && (object->classId == UISPLITTOOL_object || object->classId == UITOGGLESPLITTOOL_object);
}

java::Ref translated(const char* text, TextUse use) {
    return java::Ref(StringJavaConversion().toJavaTranslated(text, int(use), inWindow));
}

void sendInitialProperties(JavaViewContainer& view, int row, const PackedProperties& numbers, const NStrings& texts,
                           TextUse use, const PeerImage& image) {
    const java::Ref strings(NStringsJavaConversion().toJavaTranslated(&texts, int(use), inWindow));
    callPeer(view, row, {numbers.doubles(), strings, image.pixels, image.width, image.height});
}

DisplayManagerPtr newJavaManager(QBInterface* object) {
    return makeDisplayManager(graphicsObjectOf(object), Toolkit::java);
}

}  // namespace qv::javaPeers
