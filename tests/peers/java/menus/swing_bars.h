// Looks at the Swing components of menus and tools, and at the calls that their peers receive.
#pragma once

#include <string>

#include "platform/java/calls.h"
#include "platform/java/frames.h"
#include "ui/display_managers/display_manager.h"
#include "ui/display_managers/java_peers.h"

namespace swing {

// Calls a method of the object's own class.
inline java::Value ask(const java::Ref& object, const char* name, const char* signature,
                       java::Arguments arguments = {}) {
    const java::Ref type(object ? xzjGetObjectClass(object.get()) : nullptr);
    return type ? java::call(xzjGetMethod(type.get(), name, signature), object.get(), arguments) : java::Value();
}
inline std::string textOf(const java::Ref& object, const char* method) {
    return java::textOf(ask(object, method, "()Ljava/lang/String;").object.get());
}
inline bool is(const java::Ref& object, const char* className) {
    return object && java::isInstance(object.get(), java::Ref(xzjFindClass(className)).get());
}
inline bool isShowing(const java::Ref& component) { return ask(component, "isShowing", "()Z").toBool(); }
inline java::Ref childOf(const java::Ref& container, int index) {
    if (index >= ask(container, "getComponentCount", "()I").toInt()) return {};
    return ask(container, "getComponent", "(I)Ljava/awt/Component;", {index}).object;
}
inline java::Ref popupOf(const java::Ref& menu) {
    return ask(menu, "getPopupMenu", "()Ljavax/swing/JPopupMenu;").object;
}
inline std::string labelOf(const java::Ref& button) {
    const std::string text = textOf(button, "getText");
    return text.empty() ? textOf(button, "getToolTipText") : text;
}

inline bool focusOwnerIs(const char* className) {
    static java::StaticMethod keyboard("java/awt/KeyboardFocusManager", "getCurrentKeyboardFocusManager",
                                       "()Ljava/awt/KeyboardFocusManager;");
    return is(ask(keyboard().object, "getFocusOwner", "()Ljava/awt/Component;").object, className);
}

// Null for an object without a peer.
inline java::Ref componentOf(GObject_tag* object) {
    java::flushEventThread();
    const JavaViewContainer* view = javaViewOf(getDisplayManager(object));
    return ask(java::Ref::share(view ? view->getPeer() : nullptr), "getComponent", "()Ljava/awt/Component;").object;
}
inline java::Ref canvasOf(WinRec* window) {
    java::flushEventThread();
    return ask(java::Ref::share(QKV_getFigurePeer(window)), "getComponent", "()Ljava/awt/Component;").object;
}
inline java::Ref menuBarOf(WinRec* window) {
    const java::Ref pane = ask(canvasOf(window), "getRootPane", "()Ljavax/swing/JRootPane;").object;
    return ask(pane, "getJMenuBar", "()Ljavax/swing/JMenuBar;").object;
}

// The visible entries as a line: "File[Open | (Save)] Zoom*". A bar separates, parentheses mean disabled, a star
// pressed, and braces hold the two buttons of a split tool. A tool goes by its tool tip.
inline std::string entriesOf(const java::Ref& container) {
    std::string line;
    for (int i = 0; const java::Ref entry = childOf(container, i); ++i) {
        if (!ask(entry, "isVisible", "()Z").toBool()) continue;
        std::string text = is(entry, "javax/swing/AbstractButton") ? labelOf(entry)
                           : is(entry, "javax/swing/Box")          ? "{" + entriesOf(entry) + "}"
                                                                   : "|";
        if (is(entry, "javax/swing/JButton") && ask(entry, "isSelected", "()Z").toBool()) text += "*";
        if (!ask(entry, "isEnabled", "()Z").toBool()) text = "(" + text + ")";
        if (is(entry, "javax/swing/JMenu")) text += "[" + entriesOf(popupOf(entry)) + "]";
        line += (line.empty() ? "" : " ") + text;
    }
    return line;
}

// Notes the calls of methods whose name contains one of the words, while it exists.
class Calls {
public:
    Calls(std::initializer_list<const char*> words) {
        words_.assign(words.begin(), words.end());
        line_.clear();
        xzjObserve([](const char* method, const char*) {
            for (const std::string& word : words_)
                if (std::string_view(method).find(word) != std::string_view::npos)
                    return void(line_ += (line_.empty() ? "" : " ") + std::string(method));
        });
    }
    ~Calls() { xzjObserve(nullptr); }
    std::string take() { return std::exchange(line_, {}); }

private:
    static inline std::vector<std::string> words_;
    static inline std::string line_;
};

}  // namespace swing
