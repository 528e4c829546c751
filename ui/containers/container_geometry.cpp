// The pixel geometry of containers.
#include "include/internal/figure_services.h"
#include "platform/core/pass_memory.h"
#include "platform/objects/dictionary/interface.h"
#include "ui/containers/uicontainer.h"
#include "ui/display_managers/container_display_manager.h"

using qv::containerOf;

namespace {

struct Counting {
    explicit Counting(int& count) : count(++count) {}
    Counting(const Counting&) = delete;
    ~Counting() { --count; }
    int& count;
};

// A place depends on all containers above. While a figure is drawn, each place is computed once: parents come before
// their children, so deep nesting costs no more than many neighbours. Returns 0 if places must be computed anew.
uint64_t periodOfPlaces() {
    const uint64_t period = PassMemory::period();
    return period ? period + QBInterface::sTreeChanges : 0;  // both only grow
}

}  // namespace

const zkrect* getUiContainerPixelPosition(GObject_tag* object) {
    if (!isContainerObject(object)) return nullptr;
    qv::Container& container = containerOf(object);
    const uint64_t period = periodOfPlaces();
    if (period && container.pixelRectHolds == period) return &container.pixelRect;
    container.pixelRect = qv::uiPixelRect(object, container.position);
    container.pixelRectHolds = period;
    return &container.pixelRect;
}

const zkrect* getUiContainerInnerPixelPosition(GObject_tag* object) {
    if (!isContainerObject(object)) return nullptr;
    qv::Container& container = containerOf(object);
    // This is a nested call, made while a panel measures its title. The rectangle has just been computed, and computing
    // it again would double the work at each level of nesting.
    if (container.innerRectGuard > 0) return &container.pixelRect;

    const uint64_t period = periodOfPlaces();
    if (period && container.innerPixelRectHolds == period) return &container.innerPixelRect;
    zkrect inner = *getUiContainerPixelPosition(object);
    if (ContainerDisplayManager* manager = uicontainerGetDisplayManager(object)) {
        const Counting guard(container.innerRectGuard);
        manager->adjustInnerRect(&inner);
    }
    container.innerPixelRectHolds = period;
    return &(container.innerPixelRect = inner);
}

const zevraRect* getUiContainerPosition(GObject_tag* object) {
    UnitPos& position = containerOf(object).position;
    const std::optional<zkrect> reference = position.pending ? qv::uiReferenceRect(object) : std::nullopt;
    return getUnitPosPosition(gf_window(get_parent_figure(object)), &position, reference ? &*reference : nullptr);
}

int getUiContainerUnits(GObject_tag* object) { return containerOf(object).position.getUnits(); }

void clipRectToUiContainers(GObject_tag* object, zkrect* rect) {
    if (!getUiContainerPixelPosition(ggo_parent(object))) return;  // also updates the rectangles of all its ancestors
    for (GObject_tag* above = ggo_parent(object); isContainerObject(above); above = ggo_parent(above))
        if (above->clipping) guiSectRect(rect, &containerOf(above).pixelRect, rect);
}

bool getContainerClip(GObject_tag* object, zkrect* clip) {
    const bool isContainer = isContainerObject(object);
    if (isContainer && !object->clipping) return false;
    GObject_tag* innermost = isContainer ? object : ggo_parent(object);
    const zkrect* place =
        isContainer ? getUiContainerPixelPosition(innermost) : getUiContainerInnerPixelPosition(innermost);
    if (!place) return false;
    *clip = *place;
    clipRectToUiContainers(innermost, clip);
    return true;
}
