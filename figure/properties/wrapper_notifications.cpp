// A figure with UseQV2 on is drawn by host code, which listens to its wrapper for the changes that concern drawing.
#include "bridges/class_objects/wrapper.h"
#include "bridges/dictionary_bridge.h"
#include "figure/figure_data.h"
#include "figure/properties/handlers.h"

namespace {

using qv::PropertyChange;

bool usesQV2(const PropertyChange& change) { return get_figure_UseQV2(change.object); }

void notifyColor(const PropertyChange& change) {
    if (usesQV2(change)) notifyVZOColorPropertyChanged(change.object, "Color", change.next.as<Color_tag>());
}
void notifyColormap(const PropertyChange& change) {
    if (usesQV2(change)) notifyVZOPropertyChangedAny(change.object, "Colormap", change.next);
}
void notifyRenderer(const PropertyChange& change) {
    if (usesQV2(change)) notifyVZOLogicalPropertyChanged(change.object, "Renderer", change.next.asInt() != 0);
}

constexpr qv::ListenerBinding listeners[] = {
    {"Color", nullptr, notifyColor},
    {"Colormap", nullptr, notifyColormap},
    {"Renderer", nullptr, notifyRenderer},
};

}  // namespace

void attachWrapperNotifications(QBClass* figures) {
    qv::attachListeners(figures, listeners, "ZEVRA:qv:figure:BadProperty");
}
