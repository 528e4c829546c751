#include "ui/toolbars/tool_display_manager.h"

#include "include/internal/root_services.h"
#include "ui/bar_objects.h"
#include "ui/toolbars/tool_objects.h"

using namespace qv;

namespace {

constexpr PropertyHook toggleHooks[] = {
    afterSet<&DisplayManager::cdataChanged>("CData"),
    afterSet<&DisplayManager::enableChanged>("Enable"),
    afterSet<&DisplayManager::separatorChanged>("Separator"),
    afterSet<&DisplayManager::tooltipStringChanged>("TooltipString"),
    afterSet<&DisplayManager::visibleChanged>("Visible"),
    afterSet<&DisplayManager::stateChanged>("State"),  // last, so that the other tools can leave it out
};
constexpr std::span<const PropertyHook> pushHooks = std::span(toggleHooks).first(std::size(toggleHooks) - 1);

}  // namespace

void UIToolbarToolDisplayManager::performAction(void* eventData) {
    const Use use(this);
    // OnCallback and OffCallback also run for a State that a program sets. That leaves the current figure as it is.
    if (getObject()) ui::queuePlainCallback(getObject(), {}, "ClickedCallback", prepareQueuedMenuCallback);
    DisplayManager::performAction(eventData);
    fireUipushtoolClickedCallback(getObject());  // null when OnCallback has deleted the tool
}

bool UIToolbarToolDisplayManager::takesActions() const {
    return ui::toolOf(getObject()).enable && BarDisplayManager::takesActions();
}

void UIToolbarToolDisplayManager::attachToObject(void* clientData) {
    const int classId = getObject()->classId;
    const bool toggles = classId == UITOGGLETOOL_object || classId == UITOGGLESPLITTOOL_object;
    const bool hasMenu = classId == UISPLITTOOL_object || classId == UITOGGLESPLITTOOL_object;
    qbdSetAttachment(getObject()->qbi, clientData);
    registerPropertyHooks(classId, toggles ? std::span<const PropertyHook>(toggleHooks) : pushHooks);
    installObjectListeners(clientData, hasMenu ? ChildEvents::addedAndRemoved : ChildEvents::none);
}

void UIToolbarToolDisplayManager::objectDestroyed(QBInterface*, void*) {
    unrender(getParentDisplayManager(getObject()));
    detach();
}

void UISplittoolDisplayManager::finishMenuAction() { commitAllDatabaseUpdates(); }
