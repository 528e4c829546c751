// The window toolkit: display connection and Motif widgets around a figure's drawing area. It includes X and Motif,
// whose macros clash with common names: include it last, and only where widgets are made.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/window/text/fonts.h"
#include "platform/window/window_proxies.h"
#include "platform/window/window_types.h"
#include "platform/window/x11/connection_state.h"

#include <X11/Intrinsic.h>
#include <X11/Xft/Xft.h>
#include <Xm/Xm.h>

// Displays
class zjrDisplayInformation {
public:
    Display* getXDisplay() { return display_; }
    Visual* getVisual() { return visual_; }
    const char* getDisplayString() { return name_.c_str(); }
    Widget appShell();  // never shown; owns renditions and other display-wide resources

private:
    friend struct DisplayConnections;
    Display* display_ = nullptr;
    Visual* visual_ = nullptr;
    std::string name_;
    Widget shell_ = nullptr;
};
// Opened on first use, kept; null when it cannot be opened
zjrDisplayInformation* ZJR_GetDisplayInfo(const char* name, int);
zjrDisplayInformation* ZJR_GetRootDisplayInfo();  // never null; without X its display is null and its string empty
zjrDisplayInformation* ZJR_WinrecToDisplayInfo(WinRec*);
zjrDisplayInformation* ZJR_WidgetToDisplayInfo(Widget);
int ZJR_GetXDisplayVisualNumber(zjrDisplayInformation*);
int ZJR_GetVisualTypeOfDisplay(zjrDisplayInformation*);  // 2, true colour
int ZJR_GetDisplayDepth(zjrDisplayInformation*);
XtAppContext ZJR_GetAppContext();
void ZJR_DispatchEvent(XEvent*);  // dispatches as the pump does
// For a local loop: waits for the next event. Returns false after an interrupt, and when the display is lost.
bool ZJR_NextEvent(XEvent*);
void ZJR_FlushAllDisplays();
void ZJR_DeactivateScreenSaver();
void ZJR_SetResetForVisual(bool);     // this and the next are called around a display change
void ZJR_FixCtabForDisplay(WinRec*);  // clears "installed" of the window's colour table
void ZJR_CheckBackingstore(WinRec*);  // nothing to do: the buffer is retained

// Record of a figure window. Widget tree: shell > top > bars and work; work is exactly the drawable area.
struct ZjrXWindow {
    WinRec* window = nullptr;
    Widget shell = nullptr, top = nullptr, work = nullptr, figureArea = nullptr, popupParent = nullptr,
           editBox = nullptr, menuBar = nullptr, fileCascade = nullptr, windowCascade = nullptr, helpCascade = nullptr,
           saveItem = nullptr;
    Colormap colormap = 0;
    Colortable_tag* colorTable = nullptr;
    Color_tag* menuColors[4] = {};
    Cursor customCursor = 0;
    zjrDisplayInformation* display = nullptr;
    char *title = nullptr, *savedFileName = nullptr;
    int windowStyle = 0, resizeStyle = 1;
    bool beingDestroyed = false, realized = false, shown = false, everMapped = false, figureWindow = false,
         deactivated = false, nativeChildrenChanged = false, wantsBuiltinMenuBar = false, contextMenuUp = false,
         outerPosition = false,
         keyboardGiven = false;  // by the user or a script; until then the toolkit chooses a control
};
ZjrXWindow* wsd_to_x_window(WinSysData*);  // null for a window without Motif widgets
ZjrXWindow* shell_to_x_window(Widget);
ZjrXWindow* recordAround(Widget);  // of the nearest shell above it
ZjrXWindow* ZJR_RecToXWindow(WinRec*);
const std::vector<ZjrXWindow*>& get_x_windows();  // in order of creation
std::vector<Window> ZJR_WindowsIn(Widget);        // from the lowest to the topmost
bool ever_mapped(WinRec*);
void ZJR_GetWorkWindowOffset(ZjrXWindow*, int* dx, int* dy);  // work area inside the shell
// Geometry and hints for the window manager
void ZJR_Set_WM_Offsets(Widget shell, const zkrect*, int windowStyle, int resizeStyle, bool outer);
void ZJR_ManageGeometry(WinRec*);        // lays menu bar and work area out now, then clears a queued request
void ZJR_QueueConfigureWindow(WinRec*);  // the same at the next pump pass

// Widgets
void ZJR_ResetMotifColorCalculator();  // this and the next are called around widget creation; they nest
void ZJR_PutBackMotifColorCalculator();
// Lighter, darker, a little darker; select may be null
void ZJR_CalcControlColors(const Color_tag* background, Color_tag* top, Color_tag* bottom, Color_tag* select);
void ZJR_AllocateSystemFont(DeviceFont*);            // opens its Xft font on the display
XftFont* ZJR_XftFontOf(DeviceFont*);                 // null before the call above, and without a display
int ZJR_WidthInWidgets(XftFont*, std::string_view);  // pixels; more than in figures, as each letter is rounded
XmFontListEntry ZJR_CreateFontListEntry(XftFont*, zjrDisplayInformation*);
XmFontList ZJR_CreateFontList(DeviceFont*,
                              zjrDisplayInformation*);  // free with XmFontListFree; null without a display
void ZJR_SetDefaultFonts(Widget shell);       // for all widgets below it that are given none: menus, dialogs, tooltips
XmString ZJR_CreateString(std::string_view);  // any bytes, shown as UTF-8; free with XmStringFree
void ZJR_AddFallbackFont(Widget display, XtPointer, XtPointer);  // the display's callback for letters that a font lacks
void ZJR_GiveKeyboardTo(Widget);             // a control, or the drawing area to take the focus from the controls
void ZJR_TakeKeyboardFrom(Widget);           // before it can no longer have it; gives it to the figure
void ZJR_KeepKeyboardInFigure(ZjrXWindow*);  // if it is there; after controls have come or gone
// The receiver gets the keys that are typed into the widget, from the event queue and in place of the window's hooks.
void ZJR_ReceiveKeys(Widget, void (*receiver)(Widget, UI_EventRecord&));
// Runs the function as if an event were being handled: widgets that it destroys remain until it has returned.
void ZJR_RunAsEvent(const std::function<void()>&);
// Ends a press on any scroll bar in the widget. Call it before the widget is destroyed, hidden or disabled; otherwise
// the bar never gets the release, keeps repeating and keeps its keyboard grab, even after it is destroyed.
void ZJR_ReleaseScrollBars(Widget);
// Around a change of a widget: what it shows stays until the new picture is complete.
void ZJR_HoldPicture(Widget);
void ZJR_DrawAtOnce(Widget);
void ZJR_SendKeyToWidget(Widget, const UI_EventRecord&);  // presses and releases it, wherever the focus is
void ZJR_SetTooltip(Widget, const char*);                 // shown after 0.5 s
void ZJR_ClearTooltip(Widget);
void ZJR_tooltipCancel();
void ZJR_OverrideNavigationTranslations(Widget);  // Tab and Shift-Tab call the window proxy
// Control with A selects all, and with C, X and V it uses the clipboard. Other characters with Control or Alt do
// nothing, and Return works whatever is held. Pasted lines may end in any way, and become one in a field of one line.
void ZJR_UseCommonEditing(Widget text);
void ZJR_SetText(Widget, XmTextPosition from, XmTextPosition to, const std::string&);  // as it is, not as if pasted
void ZJR_SelectText(Widget);    // all of it, with the caret at the end; what is typed takes its place
void ZJR_AppendToText(Widget);  // puts the caret there; the next key does not replace what is selected
int ZJR_GetDblTime();           // milliseconds
void ZJR_SetWidgetUserData(Widget, void*);
void* ZJR_GetWidgetUserData(Widget);
void* AllocGenericWidgetData(GObject_tag* owner);  // the block goes into XmNuserData
GObject_tag* WidgetToData(Widget);
void FreeGenericWidgetData(Widget);
// Runs fn(data) after the widget callback has returned; dropped when the widget, if one is given, is destroyed first
void SetCallbackFcn(Widget, void (*fn)(void*), void*, void* data);
void TurnWindowActive(Widget, bool);  // false greys the widget out
void ClearButtondownOwner();
Cursor ZJR_PointerToCursor(zjrDisplayInformation*, int pointer);
void ZJR_ChangeCursor(Cursor, Display*, Window);
void ZJR_ChangeAllCursors(WinRec*, int pointer);  // the controls through the window proxy, and the figure area itself
XImage* ZJR_CreateImage(WinRec*, uint32_t* pixels, int w, int h, Colortable_tag*);  // takes a copy
void ZJR_DestroyImage(XImage*);
GC ZJR_DefaultGC(zjrDisplayInformation*);
void ZJR_ShowAboutBox(WinRec*);
void ZJR_ShowMessage(WinRec*, const char* text);  // nothing waits for the box

// Event handlers; client data is the window's record
void HandleEnter(Widget, XtPointer, XEvent*, Boolean*);
void HandleLeave(Widget, XtPointer, XEvent*, Boolean*);
void HandleMotion(Widget, XtPointer, XEvent*, Boolean*);
void HandleBRelease(Widget, XtPointer, XEvent*, Boolean*);
void HandleB3Propagate(Widget, XtPointer, XEvent*, Boolean*);
void HandleInput(Widget, XtPointer, XEvent*, Boolean*);
void HandleOptionMenuPopup(Widget, XtPointer, XtPointer);
void HandleOptionMenuPopdown(Widget, XtPointer, XtPointer);
void HandleWMClose(Widget, XtPointer, XtPointer);  // (null, record, null) asks the window to close
