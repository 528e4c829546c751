// The callbacks of tools. A click on a toggle tool stores State first, so OnCallback or OffCallback runs before
// ClickedCallback.
#include "include/internal/root_services.h"
#include "include/menus.h"
#include "ui/bar_objects.h"
#include "ui/toolbars/tool_display_manager.h"
#include "ui/toolbars/tool_objects.h"

using namespace qv;
using namespace qv::ui;

void fireUipushtoolClickedCallback(GObject_tag* tool) {
    if (ObjectRef(tool))
        queuePlainCallback(tool, toolOf(tool).clickedCallback, "ClickedCallback", prepareQueuedMenuCallback);
}

void fireUitoggletoolStateCallback(GObject_tag* tool) {
    if (!ObjectRef(tool)) return;
    if (toolOf(tool).state)
        queuePlainCallback(tool, toolOf(tool).onCallback, "OnCallback");
    else
        queuePlainCallback(tool, toolOf(tool).offCallback, "OffCallback");
}

void goSplittoolMenuActivated(GObject_tag* tool) {
    const ObjectRef ref(tool);
    queuePlainCallback(tool, toolOf(tool).callback, "Callback", prepareQueuedMenuCallback);
    auto* manager = dynamic_cast<UISplittoolDisplayManager*>(getDisplayManager(ref.get()));
    const DisplayManager::Use use(manager);
    manager ? manager->finishMenuAction() : commitAllDatabaseUpdates();
}

void goTogglesplittoolMenuActivated(GObject_tag* tool) { goSplittoolMenuActivated(tool); }
