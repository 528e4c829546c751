#include "ui/toolbars/toolbar_display_manager.h"

#include <ranges>

#include "figure/window/menu_updates.h"
#include "include/internal/menu_services.h"
#include "object_model/class_tests.h"

void UIToolbarDisplayManager::attachToObject(void* clientData) {
    static constexpr qv::PropertyHook hooks[] = {qv::afterSet<&DisplayManager::visibleChanged>("Visible")};
    qbdSetAttachment(getObject()->qbi, clientData);
    qv::registerPropertyHooks(UITOOLBAR_object, hooks);
    installObjectListeners(clientData, ChildEvents::addedAndRemoved);
}

void UIToolbarDisplayManager::objectDestroyed(QBInterface*, void*) {
    unrender(nullptr);
    detach();
}

void UIToolbarDisplayManager::childAdded(QBInterface* child, void*) {
    GObject_tag* tool = qv::graphicsObjectOf(child);
    GObject_tag* figure = isToolObject(tool) ? get_parent_figure(tool) : nullptr;
    if (!figure || !gf_MenuUpdateEnabled(figure->handle) || !isRendered()) return;
    const MenuUpdateScope held(figure, false);
    if (!getDisplayManager(tool)) setDisplayManager(tool, createToolDisplayManager(child));
    renderBelow(getDisplayManager(tool));
}

void updateToolBarPeers(GObject_tag* figure) {
    std::vector<qv::ObjectRef> toolbars;
    qv::forEachChild(figure, [&](GObject_tag* child) {
        if (child->classId == UITOOLBAR_object) toolbars.emplace_back(child);
    });
    for (const qv::ObjectRef& toolbar : toolbars | std::views::reverse) {
        auto* manager = dynamic_cast<UIToolbarDisplayManager*>(getDisplayManager(toolbar.get()));
        const DisplayManager::Use use(manager);
        if (manager) manager->updateToolbar();
    }
}
