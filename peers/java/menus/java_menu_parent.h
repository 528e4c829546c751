// What the Java display managers of menus and context menus share.
#pragma once

#include "peers/java/menus/java_bar_manager.h"
#include "ui/menus/menu_display_manager.h"
#include "ui/menus/menu_order.h"

namespace qv::javaPeers {

class JavaMenuParent : public JavaBarManager<UIMenuDisplayManager> {
public:
    using JavaBarManager::JavaBarManager;

    // Items get their peers only now, so that a Callback can fill a menu just before it opens.
    void finishMenuAction() override {
        const Use use(this);
        for (const ObjectRef& child : ui::menusInDisplayOrder(getObject()))
            if (child) createMenuPeerTree(child.interface(), this);
        UIMenuDisplayManager::finishMenuAction();
    }
    DisplayManagerPtr createChildDisplayManager(QBInterface* child) override { return newJavaManager(child); }
    JavaEventMap getEventMap() override { return {{"MenuAction", invokePeerActionHandler}}; }
};

}  // namespace qv::javaPeers
