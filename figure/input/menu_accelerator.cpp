// Finds and chooses the menu that has an accelerator.
#include "figure/input/menu_accelerator.h"

#include <ranges>

#include "figure/input/input.h"
#include "include/internal/menu_services.h"
#include "include/internal/root_services.h"
#include "include/property_access.h"
#include "platform/window/window_proxies.h"

using qv::ObjectRef;

namespace {

// Searches a figure's menus depth first, from the last child to the first, for one whose
// Accelerator is the typed key, and activates it. A key that no menu claims goes to the figure's
// default handling. The search returns a bare pointer, so the entry point wraps it in a reference
// before peers are created and updates committed, and can tell afterwards whether the menu still
// exists.
bool hasAccelerator(GObject_tag* menu, const char* wanted) {
    void* text = goGetPointer(menu, "Accelerator");
    const bool same = text && utStrmatchi(static_cast<const char*>(text), wanted);
    if (text) goReleasePointer(menu, "Accelerator", text);
    return same;
}

}  // namespace

GObject_tag* menuWithAccelerator(GObject_tag* parent, int character) {
    // The code must fit one char of a string: 0 would make it empty, and 0x141 would be cut to
    // 0x41 and match "A".
    if (character <= 0 || character > 0xff) return nullptr;
    const char wanted[] = {static_cast<char>(character), '\0'};
    for (const ObjectRef& child : qv::childrenOf(parent) | std::views::reverse) {
        GObject_tag* menu = child.get();
        // Invisible and disabled menus are skipped together with their submenus.
        if (!menu || menu->classId != UIMENU_object || !menu->visible || !goGetInt(menu, "Enable")) continue;
        if (hasAccelerator(menu, wanted)) return menu;
        if (GObject_tag* found = menuWithAccelerator(menu, character)) return found;
    }
    return nullptr;
}

int figureAccelerator(WinRec* window, int character) {
    const ObjectRef figure(win_to_figure(window));
    if (!figure) return 0;
    GObject_tag* found = menuWithAccelerator(figure.get(), character);
    // A menu that already has a peer leaves this null, and the result is 0. The default keys are
    // not tried then, because found is still set.
    const ObjectRef menu(found && !menuHasPeer(found) ? found : nullptr);
    createMenuPeers(figure.get());
    commitAllDatabaseUpdates();
    if (!found && figure) return runDefaultFrameAccelerator(figure.get(), character);
    if (menu) confirmTyping();  // the key has left the keyboard where it was
    return menu ? goMenuActivated(menu.get()) : 0;
}
