// The commands of uimenufcn. In a native figure they work on the clipboard and the selection of its text widgets.
#include <algorithm>
#include <string_view>

#include "include/internal/menu_services.h"
#include "peers/default_menu_commands.h"
#include "platform/core/core.h"

#include "platform/window/x11/toolkit.h"

#include <X11/Xatom.h>
#include <Xm/Text.h>
#include <Xm/TextF.h>

namespace {

// Both classes will do, since the XmText functions used below also work on text fields. A null
// widget stays null.
Widget asText(Widget widget) { return widget && (XmIsText(widget) || XmIsTextField(widget)) ? widget : nullptr; }
Time lastEventTime(Widget widget) { return XtLastTimestampProcessed(XtDisplay(widget)); }

// Null when the selection is not that of a text widget of this program.
Widget selectionOwner(const ZjrXWindow& record) {
    // The owner may be a window of another program, for which XtWindowToWidget finds no widget.
    // Only the display of the record counts, so the text may also be in another figure.
    Display* display = XtDisplay(record.work);
    const Window owner = XGetSelectionOwner(display, XA_PRIMARY);
    return owner == None ? nullptr : asText(XtWindowToWidget(display, owner));
}

// The edit box is the second choice. It outlives an edit but is unmanaged in between, so it counts
// only while managed.
Widget textWithKeyboard(const ZjrXWindow& record) {
    if (const Widget focused = asText(XtGetKeyboardFocusWidget(record.shell)); focused && XtIsManaged(focused))
        return focused;
    return record.editBox && XtIsManaged(record.editBox) ? record.editBox : nullptr;
}

// Cut, copy and clear go by the owner of the selection. Paste and select all go by the keyboard,
// because they need no earlier selection.
void editCut(const ZjrXWindow& record) {
    if (const Widget text = selectionOwner(record)) XmTextCut(text, lastEventTime(text));
}
void editCopy(const ZjrXWindow& record) {
    if (const Widget text = selectionOwner(record)) XmTextCopy(text, lastEventTime(text));
}
void editClear(const ZjrXWindow& record) {
    if (const Widget text = selectionOwner(record)) XmTextRemove(text);
}
void editPaste(const ZjrXWindow& record) {
    if (const Widget text = textWithKeyboard(record)) XmTextPaste(text);
}
// Makes the text the owner of the primary selection, so a following EditCopy finds it there.
void editSelectAll(const ZjrXWindow& record) {
    if (const Widget text = textWithKeyboard(record))
        XmTextSetSelection(text, 0, XmTextGetLastPosition(text), lastEventTime(text));
}

// Serves both the lookup by name and the printed list. A null run leaves the work to
// runFrameMenuCommand.
constexpr struct Option {
    const char* name;
    void (*run)(const ZjrXWindow&);
} options[] = {
    {"EditCut", editCut},
    {"EditCopy", editCopy},
    {"EditClear", editClear},
    {"EditPaste", editPaste},
    {"EditSelectAll", editSelectAll},
    {"WindowCommandWindow", nullptr},  // uimenufcn shows that window itself
    {"HelpAbout", [](const ZjrXWindow& record) { ZJR_ShowAboutBox(record.window); }},
};

void runOption(WinRec* window, const char* name) {
    const std::string_view given = name ? name : "";
    if (const Option* option = std::ranges::find(options, given, &Option::name); option != std::end(options)) {
        const ZjrXWindow* record = ZJR_x_connected() ? ZJR_RecToXWindow(window) : nullptr;  // none for a Java frame
        if (record && option->run) option->run(*record);
        // Runs for a known option even without a native record, so a Java frame gets its command
        // too.
        runFrameMenuCommand(window, name);
        return;
    }
    // An empty or null name prints just the list. An unknown one is named first; case matters, so
    // "editcut" is unknown.
    if (!given.empty()) utPrintf("unrecognized uiMenuFcn option '%s'\n", name);
    utPrintf("supported uiMenuFcn options on this platform:\n");
    for (const Option& option : options) utPrintf("%s\n", option.name);
}
const qv::HookRegistration hook(runUiMenuFcnOption, runOption);

}  // namespace
