// The widgets of one control, and what the files of this folder share. Includes X and Motif, so include it last.
#pragma once

#include <optional>

#include "figure/figure_data.h"
#include "include/native_controls.h"
#include "ui/controls/uicontrol.h"

#include "peers/native/widget_arguments.h"

// Freed by the destroy callback of its widget, which the toolkit may defer until the current event has been handled.
struct UicontrolWsd {
    Widget main = nullptr;
    Widget outer = nullptr;  // the scrolled window around a list
    qv::ObjectRef owner, figure;
    UicontrolStyle style = UicontrolStyle::pushbutton;

    qv::native::WidgetArguments* pending = nullptr;  // collects the resources while the widget is being made
    bool removed = false;                            // callbacks that still come are ignored
    bool shown = false;                              // managed and set up by a restack
    bool mapped = true;
    bool isWhole = true;          // no container cuts off a part of it
    bool armed = false;           // a button is held down
    bool isTabSelection = false;  // Tab has selected the text of an edit field
    bool valueEcho = false;       // a list is storing its own selection in Value
    int selectionType = SELECT_NORMAL;
    int pressedItem = 0;                   // the list item under the last press
    std::optional<int> pendingListboxTop;  // applied once the list has items

    enum Shade { topShadow, bottomShadow, select, shadeCount };
    Color_tag shades[shadeCount] = {};  // computed from BackgroundColor
    Pixmap pixmap = None;               // the CData image
    XftFont* font = nullptr;            // as last given to the widget
    XRectangle place = {};              // likewise

    Widget outermost() const { return outer ? outer : main; }
    qv::ui::Control& control() const { return qv::ui::controlOf(owner.record()); }
    ZjrXWindow* window() const;  // null once the figure or its window has gone
    void set(const qv::native::WidgetArguments& resources) const { qv::native::setOrDefer(main, pending, resources); }
};

namespace qv::native {

// Returns the record of a control; null when it has no widgets or the display is lost.
UicontrolWsd* widgetsOf(GObject_tag*);
inline bool takesKeyboard(UicontrolStyle style) {
    return style != UicontrolStyle::text && style != UicontrolStyle::frame;
}

constexpr int staticTextMargin = 3;  // pixels above and beside the text
constexpr int shadowThickness = 2;   // pixels
constexpr int highlightThickness = 1;

// control_actions.cpp. The client data of the callbacks is the record.
void connectActions(UicontrolWsd&);
void onPopupItem(Widget, XtPointer record, XtPointer);
void commitEditOf(UicontrolWsd&);  // does nothing unless it is the pending edit; runs user code
void forgetEditOf(const UicontrolWsd&);

// control_widgets.cpp. For changes that the toolkit does not show on what is there.
void replaceWidgets(GObject_tag* control);
bool keepsOldImage(const UicontrolWsd&);  // a disabled slider does

// control_look.cpp
class WholeChange {  // A change of a control's widgets appears only when it is complete.
public:
    explicit WholeChange(GObject_tag* control);
    ~WholeChange();
    WholeChange(const WholeChange&) = delete;

private:
    qv::ObjectRef control_;
};
WidgetArguments colorResources(const UicontrolWsd&);
DeviceFont* fittingFont(const UicontrolWsd&);  // the control's font, or one that shows its text better in its place
void cutOffControl(UicontrolWsd&);             // where it reaches beyond the containers around it, as is an axes
void releaseShades(UicontrolWsd&);

// control_stacking.cpp. The figure may be null; the controls in its containers are included.
void restoreControlsAfterModal(GObject_tag* figure);  // applies Enable again after a modal window has closed
void moveControls(GObject_tag* figure);               // after the window was resized
void changeControlCursors(GObject_tag* figure, int pointer);
void moveControlFocus(Widget from, bool following);  // to a sibling that follows or precedes it in Children

// control_state.cpp
void showPointerOn(const UicontrolWsd&, int pointer);

// control_text.cpp
std::string textOfWidget(Widget);
enum class Entry { byTab, byProgram };
void giveKeyboardTo(GObject_tag* control, Entry);
WidgetArguments alignmentResource(const UicontrolWsd&);
WidgetArguments labelResources(const UicontrolWsd&, const NStrings&);  // none for styles without a label
void showStrings(UicontrolWsd&, const NStrings&);                      // for the other styles

// list_control.cpp
void setListItems(UicontrolWsd&, const NStrings&);
void chooseScrollBars(const UicontrolWsd&);
void selectListItems(const UicontrolWsd&, std::span<const double> positions);
void notePressInList(UicontrolWsd&, int y);
void showListValue(const UicontrolWsd&);
std::vector<double> selectedListItems(const UicontrolWsd&);

// popup_control.cpp
void completePopupMenu(UicontrolWsd&, const WidgetArguments& common);
void disconnectPopupMenu(const UicontrolWsd&);
MotifString labelOf(Widget);
bool hasLabel(Widget, const MotifString&);
Widget pulldownOf(const UicontrolWsd&);
std::vector<Widget> popupItems(const UicontrolWsd&);
Widget popupItemAt(const UicontrolWsd&, int position);  // from 1; the last one beyond the end, null before the start
void ui_BuildPopupMenuItems(UicontrolWsd&, const NStrings&);
void layOutPopupMenu(const UicontrolWsd&);

}  // namespace qv::native
