// Where containers lie in their window.
#include "include/internal/figure_services.h"
#include "ui/containers/uicontainer.h"

using qv::containerOf;

const zkrect* getUiContainerPixelPosition(GObject_tag* object) {
    if (!isContainerObject(object)) return nullptr;
    qv::Container& container = containerOf(object);
    container.pixelRect = qv::uiPixelRect(object, container.position);
    return &container.pixelRect;
}

const zkrect* getUiContainerInnerPixelPosition(GObject_tag* object) {
    if (!isContainerObject(object)) return nullptr;
    qv::Container& container = containerOf(object);
    container.innerPixelRect = *getUiContainerPixelPosition(object);
    return &container.innerPixelRect;
}

const zevraRect* getUiContainerPosition(GObject_tag* object) {
    UnitPos& position = containerOf(object).position;
    const std::optional<zkrect> reference = position.pending ? qv::uiReferenceRect(object) : std::nullopt;
    return getUnitPosPosition(gf_window(get_parent_figure(object)), &position, reference ? &*reference : nullptr);
}

int getUiContainerUnits(GObject_tag* object) { return containerOf(object).position.getUnits(); }

void clipRectToUiContainers(GObject_tag* object, zkrect* rect) {
    if (!getUiContainerPixelPosition(ggo_parent(object))) return;  // brings the rectangles of all above it up to date
    for (GObject_tag* above = ggo_parent(object); isContainerObject(above); above = ggo_parent(above))
        if (above->clipping) guiSectRect(rect, &containerOf(above).pixelRect, rect);
}
