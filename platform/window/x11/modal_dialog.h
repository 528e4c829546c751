// The frame of the window system's dialogs: a window with room for contents, above a button that accepts (Return) and
// one that cancels (Escape). While it exists no other window takes input. Includes X and Motif.
//
//   if (!displayConnected()) return 0;
//   ModalDialog dialog(title, "OK");
//   XtVaCreateManagedWidget("red", xmScaleWidgetClass, dialog.contents(), ...);
//   if (!dialog.run()) return 0;
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/window/modality.h"
#include "platform/window/x11/widget_handle.h"

class dqFont;

class ModalDialog {
public:
    // Needs a display. A dialog that another one opens gives the keyboard back to it.
    ModalDialog(const char* title, const char* acceptLabel, const ModalDialog* opener = nullptr);
    ~ModalDialog();

    Widget contents() const { return contents_; }    // a form widget
    void placeAt(int x, int y) { place_ = {x, y}; }  // of the top left corner; otherwise the dialog is centred
    void startWithFocusOn(Widget widget) { firstFocus_ = widget; }

    // Shows the dialog and processes events, so figures repaint and callbacks may run. Returns true when the user
    // accepts; false when the dialog is cancelled or closed, after an interrupt, and when the display is lost. The
    // dialog stays up, so a caller that refuses the input can run it again.
    bool run();
    void accept() { answer_ = true; }  // for a double click in the contents
    bool wasAcceptedByKey() const { return acceptedByKey_; }

private:
    void show();
    void takeKeyboard();
    static void onFocus(Widget, XtPointer dialog, XEvent*, Boolean*);
    static void onButton(Widget, XtPointer dialog, XtPointer details);
    static void onClose(Widget, XtPointer dialog, XtPointer);

    ModalDialogScope holdsOthersOff_;
    WidgetHandle shell_;
    Widget box_ = nullptr, contents_ = nullptr, firstFocus_ = nullptr;
    std::optional<std::pair<int, int>> place_;
    std::optional<bool> answer_;
    bool acceptedByKey_ = false;
};

void setWidgetLabel(Widget, const char* resource, std::string_view text);  // of a compound-string resource
Widget makeField(Widget parent, const char* name);                         // for a line of text
std::string textOfField(Widget);
void fillList(Widget list, const std::vector<std::string>& names);
std::vector<int> selectedRows(Widget list);  // from 0
int onThisScreen(int length);                // in pixels; the given length is for 96 dots an inch
void fillForm(Widget child);                 // attaches all four sides

// The other two dialogs of dialogs.h; cancelled without a display
int showColorDialog(double* red, double* green, double* blue, const char* title);
int showFontDialog(WinRec*, bool given, dqFont*, const char* title);
