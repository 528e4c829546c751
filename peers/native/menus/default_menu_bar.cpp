// The File, Window and Help menus of a native figure. They are widgets only, with no objects behind them. See
// default_menu_commands.cpp for what their items do.
#include <algorithm>

#include "figure/input/menu_accelerator.h"
#include "include/figures.h"
#include "include/internal/menu_services.h"
#include "include/internal/root_services.h"
#include "peers/default_menu_commands.h"
#include "peers/native/menus/menu_widgets.h"
#include "platform/window/display_link.h"

#include "peers/native/menus/menu_record.h"

#include <X11/StringDefs.h>
#include <Xm/CascadeB.h>
#include <Xm/PushB.h>
#include <Xm/RowColumn.h>

using namespace qv;
using namespace qv::native;

namespace {

// The menu commands reach the figure's window through these functions. Each takes the figure and
// looks its window up at the time of the call, since a command runs after its menu has closed and
// the window may have gone by then.
constexpr DefaultMenuToolkit motif = {
    .showPointer =
        [](GObject_tag* figure, int pointer) {
            if (const ZjrXWindow* window = xWindowOf(figure)) ZJR_ChangeAllCursors(window->window, pointer);
            ZJR_FlushAllDisplays();
        },
    .requestClose = [](GObject_tag* figure) { HandleWMClose(nullptr, xWindowOf(figure), nullptr); },
    .savedFile = [](GObject_tag* figure) -> const char* {
        const ZjrXWindow* window = xWindowOf(figure);
        return window ? window->savedFileName : nullptr;
    },
    .noteSavedFile =
        [](GObject_tag* figure, const char* path) {
            ZjrXWindow* window = xWindowOf(figure);
            if (!window) return;
            // The path is copied before the old name is freed, so a caller may pass the very
            // pointer that savedFile returned.
            utFree(std::exchange(window->savedFileName, utStrdup(path)));
            // createDefaultFigureMenuBar leaves the item insensitive; the first noted name enables
            // it.
            TurnWindowActive(window->saveItem, true);
        },
    .showAboutBox = [](GObject_tag* figure) { ZJR_ShowAboutBox(gf_window(figure)); },
    .showMessage = [](GObject_tag* figure, const char* text) { ZJR_ShowMessage(gf_window(figure), text); },
};

// New entries belong in the pulldown of a cascade, not in the cascade itself. With this, callers
// can pass either the menu bar or a cascade as the parent.
Widget paneOf(Widget parent) { return XmIsCascadeButton(parent) ? resourceOf<Widget>(parent, XmNsubMenuId) : parent; }

// With the persistence resource off, Xt counts references to converted resources and can free them
// with the widget. The Window menu replaces its items at each opening, so they would otherwise
// pile up.
WidgetArguments lookOf(const ZjrXWindow& window) {
    return MenuColors(window).resources().add(XtNinitialResourcesPersistent, False);
}

// In the menu bar it goes first, before the figure's own menus; elsewhere last.
Widget createMenuCascade(ZjrXWindow& window, Widget parent, const char* label, KeySym mnemonic = NoSymbol) {
    const Widget pane = paneOf(parent);
    // The pulldown has to exist first, because the cascade names it as its submenu when it is
    // created. Both have the same pane as parent, so destroying the cascade does not destroy the
    // pulldown: see destroyCascade.
    const Widget pulldown = createMenuPane(XmCreatePulldownMenu, window, pane, " ", lookOf(window));
    const WidgetArguments own = {{XmNsubMenuId, pulldown},
                                 {XmNpositionIndex, pane == window.menuBar ? 0 : XmLAST_POSITION},
                                 {XmNmnemonic, mnemonic}};
    const Widget cascade =
        lookOf(window).add(own).add(labelResources(label)).create(XmCreateCascadeButton, pane, "menu");
    XtAddEventHandler(cascade, ButtonReleaseMask, False, HandleBRelease, &window);
    XtManageChild(cascade);
    return cascade;
}

// The handler finds `data` in the item's XmNuserData.
Widget createMenuPushItem(const ZjrXWindow& window, Widget parent, const char* label, char accelerator,
                          ObjectHandler* handler, const void* data) {
    // Only the pointer is stored, so `data` has to stay valid for as long as a handler may use it.
    WidgetArguments resources = lookOf(window).add(labelResources(label)).add(XmNuserData, data);
    if (accelerator) resources.add(acceleratorResources(window, accelerator));
    const Widget item = resources.create(XmCreatePushButton, paneOf(parent), " ");
    addObjectCallback(item, XmNactivateCallback, handler, win_to_figure(window.window));
    XtManageChild(item);
    return item;
}

// A menu of the figure that has the same accelerator as a built-in item takes the key. The toolkit gives it to the
// first such item, so it is passed on here. Returns true when the built-in item has nothing left to do.
bool yieldAccelerator(GObject_tag* figure, char accelerator, XEvent* event) {
    // Index 0 asks for the keysym without Shift, so Ctrl+S and Ctrl+Shift+S both give 's' and
    // match only an accelerator stored in lower case. A choice by mouse has no key event and
    // leaves the built-in item to run.
    const bool wasTyped = accelerator && event && event->type == KeyPress && event->xkey.state & ControlMask &&
                          XLookupKeysym(&event->xkey, 0) == KeySym(accelerator);
    GObject_tag* own = wasTyped ? menuWithAccelerator(figure, accelerator) : nullptr;
    if (hasWorkingAccelerator(own)) menu_value_changed(get_menu_wsd(own)->item.get(), own, event);
    return own != nullptr;  // the figure handles the accelerators of menus that are not plain items
}

// The command runs once the menu has closed: it may open a dialog, or destroy the very item.
template <class Command, void (*Activate)(GObject_tag*, Command, const char*, const DefaultMenuToolkit&)>
Widget addItem(const ZjrXWindow& window, Widget parent, const DefaultMenuItem<Command>& item) {
    // The handler captures nothing, so that it converts to a plain function pointer. The command
    // is a template argument, and the table entry comes from the widget.
    const auto handler = [](Widget chosen, GObject_tag* owner, XEvent* cause) {
        const ObjectRef figure(owner);
        const auto* item = resourceOf<const DefaultMenuItem<Command>*>(chosen, XmNuserData);
        // This has to happen inside the callback, while the event is still there to look at; the
        // deferred part keeps only the figure and the table entry.
        if (yieldAccelerator(owner, item->accelerator, cause)) return;
        runAfterCallback([figure, item] {
            if (xWindowOf(figure.get())) Activate(figure.get(), item->command, item->label, motif);
        });
    };
    return createMenuPushItem(window, parent, item.label, item.accelerator, handler, &item);
}

// The pointer may be stale, as it comes from a menu item made earlier. It is first searched for by
// address among the current windows, and its fields are read only if it is found.
bool isOnScreen(const ZjrXWindow* record) {
    return std::ranges::count(get_x_windows(), record) > 0 && !record->beingDestroyed && record->shown;
}

void windowMenuItemActivate(Widget item, GObject_tag* owner, XEvent*) {
    // The choice is read from the widget now, because the item may be gone when the deferred part
    // runs. The chosen window may be gone, too, which is why isOnScreen is asked there and not
    // here.
    runAfterCallback([figure = ObjectRef(owner), chosen = resourceOf<const ZjrXWindow*>(item, XmNuserData)] {
        if (!xWindowOf(figure.get())) return;
        setRootCurrentFigureHandle(get_root_object(), figure.get());
        if (!isOnScreen(chosen)) return;
        if (!chosen->figureWindow)
            wm_ShowWindow(chosen->window);
        else if (GObject_tag* wanted = win_to_figure(chosen->window))
            set_root_CurrentFigure(get_root_object(), wanted);
    });
}

// Runs each time the Window menu is about to open, so titles and windows are those of that moment.
void rebuildWindowMenu(Widget cascade, GObject_tag* figure, XEvent*) {
    const ZjrXWindow* window = xWindowOf(figure);
    if (!window) return;
    for (const Widget item : childrenOfWidget(paneOf(cascade))) {
        // Within a callback Xt puts off the actual destruction. Unmanaging takes the old items out
        // of the layout at once, before the new ones come in.
        XtUnmanageChild(item);
        XtDestroyWidget(item);
    }
    // Only windows on the screen are counted. With a limit of 2 and the windows A, B (hidden), C
    // and D, A passes as 0, B is skipped uncounted, C passes as 1, and D is left out as 2.
    for (size_t count = 0; const ZjrXWindow* listed : get_x_windows())
        if (isOnScreen(listed) && count++ < mostWindowMenuItems)
            createMenuPushItem(*window, cascade, listed->title, 0, windowMenuItemActivate, listed);
}

// The pulldown is looked up first, because the cascade no longer names it once it is detached. The
// caller's variable ends up null, which lets createDefaultFigureMenuBar build the menus again.
void destroyCascade(Widget& cascade) {
    const Widget pulldown = paneOf(cascade);
    XtUnmanageChild(cascade);
    WidgetArguments{{XmNsubMenuId, nullptr}}.applyTo(cascade);
    XtDestroyWidget(pulldown);
    XtDestroyWidget(std::exchange(cascade, nullptr));
}

// Turning the menus on only notes the wish; completeMenus makes the widgets. Turning them off
// destroys them here.
void showMenuBar(WinRec* window, bool on) {
    ZjrXWindow* record = displayOpened() ? ZJR_RecToXWindow(window) : nullptr;
    if (!record || record->wantsBuiltinMenuBar == on) return;
    record->wantsBuiltinMenuBar = on;
    record->nativeChildrenChanged = true;
    if (on || !record->fileCascade || record->beingDestroyed) return;
    // The Save item goes with the File pulldown, so its pointer must not stay behind.
    record->saveItem = nullptr;
    for (Widget* cascade : {&record->fileCascade, &record->windowCascade, &record->helpCascade})
        destroyCascade(*cascade);
    // The built-in cascades have been unmanaged by now, so an entry that is still managed is a
    // menu of the figure itself and keeps the bar up.
    for (const Widget entry : childrenOfWidget(record->menuBar))
        if (XtIsManaged(entry)) return;
    hide_figure_menubar(window);
}
const HookRegistration hook(setDefaultFigureMenuBar, showMenuBar);

}  // namespace

// Needs the colours that showing the menu bar allocates, so completeMenus updates the figure's own
// menus first. A second call does nothing while the File cascade exists.
void createDefaultFigureMenuBar(ZjrXWindow* record) {
    ZjrXWindow& window = *record;
    GObject_tag* figure = win_to_figure(window.window);
    if (window.beingDestroyed || !figure || window.fileCascade || !window.colorTable || !window.menuColors[0]) return;

    // Each cascade goes to position 0 of the bar and pushes the earlier ones right. Made in the
    // order Help, Window, File, they read File, Window, Help.
    window.helpCascade = createMenuCascade(window, window.menuBar, "Help", 'H');
    for (const auto& item : helpItems) addItem<HelpItem, helpMenuActivate>(window, window.helpCascade, item);

    window.windowCascade = createMenuCascade(window, window.menuBar, "Window", 'W');
    addObjectCallback(window.windowCascade, XmNcascadingCallback, rebuildWindowMenu, figure);

    window.fileCascade = createMenuCascade(window, window.menuBar, "File", 'F');
    const Widget newCascade = createMenuCascade(window, window.fileCascade, "New");
    for (const auto& item : newItems) addItem<FileItem, fileMenuActivate>(window, newCascade, item);
    for (const auto& item : fileItems) {
        const Widget made = addItem<FileItem, fileMenuActivate>(window, window.fileCascade, item);
        if (item.command == FileItem::save) window.saveItem = made;
    }
    // A name kept from an earlier menu bar is dropped, so Save stays insensitive until a file name
    // is noted again.
    utFree(std::exchange(window.savedFileName, nullptr));
    XtSetSensitive(window.saveItem, False);
}
