// The File, Window and Help menus of a Java frame on a display. As in a native figure, they are peers with no objects
// behind them. See default_menu_commands.h for what their items do.
#include <functional>
#include <list>
#include <map>
#include <ranges>

#include "figure/window/native_record.h"
#include "include/internal/menu_services.h"
#include "include/internal/root_services.h"
#include "peers/default_menu_commands.h"
#include "peers/java/menus/java_bar_manager.h"
#include "peers/java/menus/menu_peer_methods.h"
#include "platform/java/frames.h"
#include "platform/window/display_link.h"
#include "platform/window/events/queue.h"
#include "platform/window/window.h"
#include "platform/window/window_proxies.h"

using namespace qv;
using namespace qv::javaPeers;

namespace {

// One menu or menu item, which stands for itself instead of for an object. The constructor makes
// its peer and adds it to the parent's; the entries below it sit in its own list.
class BuiltinMenu final : public DefaultJavaViewContainer {
public:
    // Runs when an item is chosen, which may delete it, or when a menu is about to open.
    using Action = std::function<void(BuiltinMenu&)>;

    BuiltinMenu(xzjObject* parent, java::Method& addToParent, const std::string& label, Action action)
        : parent_(parent), addToParent_(addToParent), action_(std::move(action)) {
        createPeerView(nullptr);
        callPeer(*this, menuPeer::setLabel, {translated(label.c_str(), TextUse::menu)});
    }
    BuiltinMenu& add(const std::string& label, Action action) {
        return items.emplace_back(getPeer(), menuPeer::addToMenu, label, std::move(action));
    }

    void onPeerAction(xzjObject*) override {
        // The copy keeps the function alive while it runs, even if it deletes this item and
        // action_ with it. An empty action, as for New, does nothing.
        if (const Action action = action_) action(*this);
    }
    xzjObject* createPeer(DisplayManager*) override {
        // True for what hangs below another menu, false for what goes straight into the figure's
        // bar.
        return menuPeer::create({&addToParent_ != &menuPeer::addToFigure}).release();
    }
    void attachPeer(DisplayManager*) override { callPeer(*this, addToParent_, {parent_}); }
    void detachPeer(DisplayManager*) override { callPeer(*this, menuPeer::removeMenu); }
    void updatePeer(bool) override {}
    JavaEventMap getEventMap() override { return {{"MenuAction", invokePeerActionHandler}}; }

    // A list, because menus can't be copied and the references that add returns must survive later
    // additions.
    std::list<BuiltinMenu> items;

private:
    // Borrowed, and read only while attaching: removeMenu needs no parent.
    xzjObject* parent_;
    java::Method& addToParent_;
    Action action_;
};

// Kept for each figure that shows these menus. The entry goes when the figure is destroyed or
// stops showing them, and savedFile goes with it.
struct DefaultMenus {
    ListenerPtr figureDestroyed;
    java::Ref frame;  // in which the menus are; a figure's window can be made anew
    std::list<BuiltinMenu> menus;
    std::string savedFile;
};
std::map<const void*, DefaultMenus>& menusByFigure() {
    static auto& all = *new std::map<const void*, DefaultMenus>;
    return all;
}
DefaultMenus* menusOf(GObject_tag* figure) {
    const auto found = menusByFigure().find(figure);
    return found == menusByFigure().end() ? nullptr : &found->second;
}

constexpr DefaultMenuToolkit frameToolkit = {
    .showPointer = [](GObject_tag* figure, int pointer) { wm_ChangeCursor(gf_window(figure), pointer); },
    .requestClose =
        [](GObject_tag* figure) {
            // The close is queued, so this call does not itself destroy the figure whose menu
            // asked for it.
            UI_EventRecord close(gf_window(figure));
            close.initializeWindowEvent(UIEV_CLOSE);
            queueEvent(close);
        },
    .savedFile =
        [](GObject_tag* figure) {
            const DefaultMenus* bar = menusOf(figure);
            // Borrowed from the entry: the pointer holds until the next noteSavedFile or until the
            // entry is erased.
            return bar && !bar->savedFile.empty() ? bar->savedFile.c_str() : nullptr;
        },
    .noteSavedFile =
        [](GObject_tag* figure, const char* path) {
            if (DefaultMenus* bar = menusOf(figure)) bar->savedFile = path;
        },
    .showAboutBox = [](GObject_tag* figure) { runFrameMenuCommand(gf_window(figure), "HelpAbout"); },
    .showMessage =
        [](GObject_tag* figure, const char* text) {
            static java::StaticMethod show("com/tavrin/qv/peer/MenuCommands", "showMessage",
                                           "(Lcom/tavrin/qv/peer/FigurePeer;Ljava/lang/String;)V");
            show({QKV_getFigurePeer(gf_window(figure)), text});
        },
};

void activate(GObject_tag* figure, const DefaultMenuItem<FileItem>& item) {
    fileMenuActivate(figure, item.command, item.label, frameToolkit);
}
void activate(GObject_tag* figure, const DefaultMenuItem<HelpItem>& item) {
    helpMenuActivate(figure, item.command, item.label, frameToolkit);
}
// Save needs a file that has been noted for the figure before; the other commands are available at
// all times.
bool isAvailable(GObject_tag* figure, FileItem command) {
    return command != FileItem::save || frameToolkit.savedFile(figure);
}

// The type of item picks the activate overload, so File, New and Help items share this code. The
// function keeps its own copy of item.
BuiltinMenu& addItem(BuiltinMenu& menu, GObject_tag* figure, const auto& item) {
    BuiltinMenu& made = menu.add(item.label, [figure, item](BuiltinMenu&) { activate(figure, item); });
    if (item.accelerator) callPeer(made, menuPeer::setAccelerator, {std::string(1, item.accelerator)});
    return made;
}

// Items are made when their menu first opens, so that a figure appears sooner.
void fillFileMenu(BuiltinMenu& menu, GObject_tag* figure) {
    if (menu.items.empty()) {
        BuiltinMenu& newMenu = menu.add("New", nullptr);
        for (const auto& item : newItems) addItem(newMenu, figure, item);
        for (const auto& item : fileItems) addItem(menu, figure, item);
    }
    // Skips New, which was added first: fileItems[0] belongs to the second entry, and from there
    // both lists advance together. This runs at each opening because Save becomes available once a
    // file is noted.
    auto made = std::next(menu.items.begin());
    for (const auto& item : fileItems) callPeer(*made++, menuPeer::setEnable, {isAvailable(figure, item.command)});
}

void fillHelpMenu(BuiltinMenu& menu, GObject_tag* figure) {
    if (!menu.items.empty()) return;
    for (const auto& item : helpItems) addItem(menu, figure, item);
}

// Doubles each ampersand, since a single one marks a mnemonic in a menu label: R&D becomes R&&D.
std::string withoutMnemonic(std::string_view text) {
    std::string label;
    for (const char c : text) label.append(c == '&' ? 2 : 1, c);
    return label;
}

void fillWindowMenu(BuiltinMenu& menu, GObject_tag*) {
    menu.items.clear();
    for (const ObjectRef& listed : allFigures() | std::views::reverse) {
        // Hidden figures do not count towards the limit, and once it is reached the remaining
        // figures are passed over. An item tests its figure again when chosen, since that can be
        // closed or hidden while the menu is open.
        if (!listed || !listed.get()->visible || menu.items.size() == mostWindowMenuItems) continue;
        menu.add(withoutMnemonic(figureWindowTitle(listed.get())), [listed](BuiltinMenu&) {
            if (listed && listed.get()->visible) set_root_CurrentFigure(get_root_object(), listed.get());
        });
    }
}

constexpr struct {
    const char* label;
    void (*fill)(BuiltinMenu&, GObject_tag* figure);
} defaultMenus[] = {{"&File", fillFileMenu}, {"&Window", fillWindowMenu}, {"&Help", fillHelpMenu}};

void forgetFigure(QBInterface*, void* figure, void*, bool) { menusByFigure().erase(figure); }

// Brings the menus into line with the figure. They stay untouched while the frame is the same, are
// built again in a new frame, and are dropped when there is no frame or display, when the bar is
// off or when the figure is modal.
void updateMenus(GObject_tag* figure) {
    const FigureData& data = figureDataOf(figure);
    const bool show = data.menuBar != BAR_NONE && data.windowStyle != STYLE_MODAL;
    xzjObject* frame = QKV_getFigurePeer(gf_window(figure));
    if (!show || !frame || !displayConnected()) return forgetFigure(nullptr, figure, nullptr, false);
    DefaultMenus& bar = menusByFigure()[figure];
    if (bar.frame.get() == frame) return;
    bar.figureDestroyed.reset(qbdNewDestroyedListener(figure->qbi, forgetFigure, figure));
    bar.frame = java::Ref::share(frame);
    bar.menus.clear();
    for (const auto& [label, fill] : defaultMenus) {
        BuiltinMenu& menu = bar.menus.emplace_back(frame, menuPeer::addToFigure, label,
                                                   [figure, fill](BuiltinMenu& opening) { fill(opening, figure); });
        // The size already counts the new menu, so File gets 1, Window 2 and Help 3.
        callPeer(menu, menuPeer::setPosition, {int(bar.menus.size())});  // before the figure's own menus
    }
}

// True means that the key has been dealt with. Zero is turned away first, since it marks an item
// without an accelerator and could match one. The key for Save gives false as long as no file is
// noted.
bool runAccelerator(GObject_tag* figure, int character) {
    if (!menusOf(figure) || character == 0) return false;
    const auto* item = std::ranges::find(fileItems, character, &DefaultMenuItem<FileItem>::accelerator);
    if (item == std::end(fileItems) || !isAvailable(figure, item->command)) return false;
    const ObjectRef ref(figure);
    confirmTyping();  // the key has left the keyboard where it was
    // The figure may be gone after confirmTyping; the key still counts as handled.
    if (ref) activate(figure, *item);
    return true;
}

const HookRegistration menusHook(updateDefaultFrameMenus, updateMenus);
const HookRegistration acceleratorHook(runDefaultFrameAccelerator, runAccelerator);

}  // namespace

void runFrameMenuCommand(WinRec* window, const char* option) {
    static java::StaticMethod run("com/tavrin/qv/peer/MenuCommands", "run",
                                  "(Lcom/tavrin/qv/peer/FigurePeer;Ljava/lang/String;)V");
    if (xzjObject* frame = QKV_getFigurePeer(window)) run({frame, option});
}
