// Motif helpers shared by uimenus, context menus and the default menu bar. Includes X and Motif.
#pragma once

#include <array>
#include <functional>

#include "object_model/object_ref.h"
#include "object_model/values/owned_values.h"
#include "peers/native/menus/held_colors.h"
#include "peers/native/widget_arguments.h"

namespace qv::native {

// The record of the window that an object lies in. Null without a display, and while the window is being destroyed.
ZjrXWindow* xWindowOf(GObject_tag*);

// The figure's colours for menus, in the order of the window record's menuColors.
struct MenuColors {
    enum Role { background, topShadow, bottomShadow, foreground };
    explicit MenuColors(GObject_tag* figure);
    explicit MenuColors(const ZjrXWindow& withMenuColors);

    WidgetArguments resources() const;

    std::array<Color_tag, 4> colors;
    Color_tag select = {};
};

// A pulldown or popup menu, which takes input also when it is made behind a modal window.
Widget createMenuPane(Widget (*make)(Widget, char*, Arg*, Cardinal), const ZjrXWindow&, Widget parent, const char* name,
                      WidgetArguments);

// Any bytes are safe in these three.
WidgetArguments labelResources(const char* label);
KeySym mnemonicSymbol(int character);  // NoSymbol for a blank, and for what is not ASCII
WidgetArguments acceleratorResources(const ZjrXWindow&, char key);

// The handler runs inside ws_RunHandler, and only while the object is alive. Its event may be null.
using ObjectHandler = void(Widget, GObject_tag*, XEvent* cause);
void addObjectCallback(Widget, const char* callback, ObjectHandler*, GObject_tag*);
// Runs after the toolkit has returned, also when the calling widget is destroyed before that.
void runAfterCallback(std::function<void()>);

}  // namespace qv::native
