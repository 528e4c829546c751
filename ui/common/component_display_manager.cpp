#include "ui/common/component_display_manager.h"

#include "include/internal/ui_containers.h"
#include "ui/common/component.h"

using qv::afterSet, qv::beforeGet, qv::beforeSet;

namespace {

constexpr qv::PropertyHook commonHooks[] = {
    afterSet<&DisplayManager::fontChanged>("FontAngle"),
    afterSet<&DisplayManager::fontChanged>("FontUnits"),
    afterSet<&DisplayManager::fontChanged>("FontSize"),
    afterSet<&DisplayManager::fontChanged>("FontName"),
    afterSet<&DisplayManager::fontChanged>("FontWeight"),
    beforeSet<&DisplayManager::foregroundColorChanging>("ForegroundColor"),
    afterSet<&DisplayManager::foregroundColorChanged>("ForegroundColor"),
    beforeSet<&DisplayManager::backgroundColorChanging>("BackgroundColor"),
    afterSet<&DisplayManager::backgroundColorChanged>("BackgroundColor"),
    afterSet<&DisplayManager::unitsChanged>("Units"),
    afterSet<&DisplayManager::positionChanged>("Position"),
    afterSet<&DisplayManager::enableChanged>("Enable"),
    beforeGet<&DisplayManager::extentQueried>("Extent"),
    afterSet<&DisplayManager::visibleChanged>("Visible"),
    afterSet<&DisplayManager::tooltipStringChanged>("TooltipString"),
};

}  // namespace

void ComponentDisplayManager::attach(void* clientData, std::span<const qv::PropertyHook> hooksOfClass) {
    qbdSetAttachment(getObject()->qbi, clientData);
    std::vector<qv::PropertyHook> hooks(std::begin(commonHooks), std::end(commonHooks));
    hooks.insert(hooks.end(), hooksOfClass.begin(), hooksOfClass.end());
    qv::registerPropertyHooks(getObject()->classId, hooks);
    destroyedListener = qv::listenForDestruction(getObject(), clientData);
}

void ComponentDisplayManager::objectDestroyed(QBInterface* source, void*) {
    destroyedListener.reset();
    qbdSetAttachment(source, nullptr);
}

zkrect ComponentDisplayManager::placeForPeer() {
    getUicontrolPixelPosition(getObject(), &placeOfPeer_);
    shownPart_ = partOf(placeOfPeer_);
    return placeOfPeer_;
}

void ComponentDisplayManager::followPlace(const zkrect& place) {
    const bool moved = std::exchange(placeOfPeer_, place) != place;
    const zkrect part = partOf(place);
    if (std::exchange(shownPart_, part) != part || moved) updatePosition();
}

zkrect ComponentDisplayManager::partOf(const zkrect& place) {
    zkrect part = place;
    clipRectToUiContainers(getObject(), &part);  // not to their inside: a panel's title lies on its border
    return part;
}
