#include "figure/window/menu_updates.h"

#include <ranges>

#include "figure/window/child_peers.h"
#include "figure/window/guards.h"
#include "figure/window/java_frame.h"
#include "include/internal/menu_services.h"
#include "include/internal/root_services.h"

bool gf_MenuUpdateEnabled(double figureHandle) {
    FigureNativeRecord* record = lookupFigureRecord(figureHandle);
    if (!record || !record->window) return false;
    if (record->menuUpdatesAllowed.value_or(!QKV_IsJavaFrame(record->window))) return true;
    record->menuRebuildDeferred = true;
    markRootUpdatePending();
    return false;
}

void sf_MenuUpdateEnabled(double figureHandle, bool enabled) {
    if (FigureNativeRecord* record = lookupFigureRecord(figureHandle)) record->menuUpdatesAllowed = enabled;
}

void rebuildFigureMenus(GObject_tag* figure, bool render) {
    FigureNativeRecord* record = figureNativeRecord(figure);
    if (!record) return;
    record->menuRebuildDeferred = false;
    if (!record->window || !QKV_IsJavaFrame(record->window)) return;

    const qv::ObjectRef ref(figure);
    const FigureResizeSkipGuard quiet(figure);
    const MenuUpdateScope allowed(figure, true);
    updateDefaultFrameMenus(figure);
    for (const qv::ObjectRef& child : qv::childrenOf(figure) | std::views::reverse)
        if (child && (child.get()->classId == UIMENU_object || child.get()->classId == UITOOLBAR_object))
            (render ? addChildSubtreePeers : removeChildSubtreePeers)(child.interface());
    if (ref) updateToolBarPeers(figure);
}
