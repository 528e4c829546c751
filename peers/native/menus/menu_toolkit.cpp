/*
 * Supplies what the menu sources need from Motif and X: the live window record of an object,
 * colours, panes, and resource lists for labels and keys. Colours and texts come back as
 * WidgetArguments, which the caller either sets on a live widget or adds to those of one being
 * made. Calls from the toolkit reach a handler through an ObjectRef, so a handler is skipped once
 * its object has gone.
 */
#include "include/figures.h"
#include "include/native_controls.h"
#include "include/ui_objects.h"
#include "platform/core/name_case.h"
#include "platform/window/display_link.h"
#include "platform/window/window.h"

#include "peers/native/menus/menu_toolkit.h"

#include <X11/StringDefs.h>
#include <X11/XKBlib.h>

namespace qv::native {
namespace {

// ColorPtr takes over whichever colour is used, so the result is a copy by value. The fallback is
// called just when `made` is null.
Color_tag valueOf(Color_tag* made, Color_tag* (*fallback)()) {
    const ColorPtr color(made ? made : fallback());
    return {color->red, color->green, color->blue, 0, 0, packedColor(*color)};
}

struct ObjectCallback {
    ObjectHandler* handler;
    ObjectRef object;
};

}  // namespace

ZjrXWindow* xWindowOf(GObject_tag* object) {
    ZjrXWindow* record = object && displayOpened() ? ZJR_RecToXWindow(gf_window(get_parent_figure(object))) : nullptr;
    return record && !record->beingDestroyed ? record : nullptr;
}

MenuColors::MenuColors(GObject_tag* figure) {
    colors[background] = valueOf(gf_DefaultMenuBackgroundColor(figure), DefaultUIControlBGColor);
    colors[foreground] = valueOf(gf_DefaultMenuForegroundColor(figure), DefaultUIControlFGColor);
    // Derives both shadows and the select colour from the background, which must therefore be
    // filled in first.
    ZJR_CalcControlColors(&colors[background], &colors[topShadow], &colors[bottomShadow], &select);
}

MenuColors::MenuColors(const ZjrXWindow& record) {
    // Copies by index, so Role must match the order of the record's array. `select` keeps its zero
    // value here, and resources() does not read it.
    for (size_t role = 0; role < colors.size(); ++role) colors[role] = *record.menuColors[role];
}

WidgetArguments MenuColors::resources() const {
    return {{XtNbackground, colors[background]},
            {XtNforeground, colors[foreground]},
            {XmNtopShadowColor, colors[topShadow]},
            {XmNbottomShadowColor, colors[bottomShadow]},
            {XmNarmColor, colors[background]}};
}

Widget createMenuPane(Widget (*make)(Widget, char*, Arg*, Cardinal), const ZjrXWindow& record, Widget parent,
                      const char* name, WidgetArguments resources) {
    // A window with a visual other than its parent's needs a colormap of that visual, or X refuses
    // it with BadMatch.
    if (record.colormap) resources.add(XtNcolormap, record.colormap);
    const Widget pane = resources.add(XtNvisual, record.display->getVisual()).create(make, parent, name);
    // A shell copies its parent's sensitivity only at creation, and would stay insensitive after a modal window closes.
    for (const Widget widget : {XtParent(pane), pane}) WidgetArguments{{XtNancestorSensitive, True}}.applyTo(widget);
    return pane;
}

WidgetArguments labelResources(const char* label) {
    constexpr size_t longest = 1000;  // bytes; the width of a widget has to fit 16 bits
    // Null and "" both become one blank, which is not translated. The cut comes after translation,
    // since that can change the length.
    std::string shown = std::string(label && *label ? svXlate(label) : " ").substr(0, longest);
    std::ranges::replace(shown, '\t', ' ');
    return WidgetArguments().addLabel(XmNlabelString, shown);
}

// For printable ASCII the key symbol equals the character code: 'F' is 70 and gives symbol 70.
KeySym mnemonicSymbol(int character) { return character > ' ' && character <= '~' ? character : NoSymbol; }

WidgetArguments acceleratorResources(const ZjrXWindow& record, char key) {
    // The key 0 of a menu without an accelerator ends here too. Both resources are cleared, so an
    // earlier accelerator disappears from a live item.
    if (key < ' ' || key > '~') return WidgetArguments{{XmNaccelerator, nullptr}}.addLabel(XmNacceleratorText, "");
    // The key is named, because a character such as ':' or ',' means something else in a translation.
    Display* display = record.display->getXDisplay();
    const KeySym symbol = static_cast<KeySym>(smallLetter(key));
    const KeyCode code = XKeysymToKeycode(display, symbol);
    // Compares with what the key gives unshifted. 'S' becomes 's', which its key gives directly:
    // "Ctrl<Key>s". On a US keyboard ':' shares the key of ';', so it becomes "Ctrl
    // Shift<Key>colon".
    const bool needsShift = code != 0 && XkbKeycodeToKeysym(display, code, 0, 0) != symbol;
    const std::string translation = std::string(needsShift ? "Ctrl Shift<Key>" : "Ctrl<Key>") + XKeysymToString(symbol);
    // Quark strings last as long as the process, and equal texts share one. A pointer into
    // `translation` would dangle as soon as this function returns.
    const char* lasting = XrmQuarkToString(XrmStringToQuark(translation.c_str()));  // the list only borrows it
    // If no key of the keyboard gives the symbol, the text is still shown but no accelerator is
    // installed.
    return WidgetArguments{{XmNaccelerator, code != 0 ? lasting : nullptr}}.addLabel(XmNacceleratorText,
                                                                                     std::string("<Ctrl>-") + key);
}

void addObjectCallback(Widget widget, const char* callback, ObjectHandler* handler, GObject_tag* object) {
    auto* data = new ObjectCallback{handler, ObjectRef(object)};  // the widget owns it
    XtAddCallback(
        widget, callback,
        [](Widget source, XtPointer data, XtPointer details) {
            // A copy, because the handler may destroy the widget, and `data` with it, while the
            // call is running.
            const ObjectCallback call = *static_cast<ObjectCallback*>(data);
            XEvent* cause = details ? static_cast<XmAnyCallbackStruct*>(details)->event : nullptr;
            ws_RunHandler([&] {
                ui_CommitPendingEdit();  // an accelerator has left the keyboard where it was
                // The object is tested after the commit, since that can run code which deletes it.
                if (call.object) call.handler(source, call.object.get(), cause);
            });
        },
        data);
    XtAddCallback(
        widget, XmNdestroyCallback,
        [](Widget, XtPointer data, XtPointer) { delete static_cast<ObjectCallback*>(data); }, data);
}

void runAfterCallback(std::function<void()> call) {
    using Call = std::function<void()>;
    // The unique_ptr owns the function before it runs, so it is freed even if the call throws.
    SetCallbackFcn(
        nullptr, [](void* data) { (*std::unique_ptr<Call>(static_cast<Call*>(data)))(); }, nullptr,
        new Call(std::move(call)));
}

}  // namespace qv::native
