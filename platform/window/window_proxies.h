// Proxies through which the platform queries the graphics library about its windows. The platform never looks inside a
// figure. Registration happens while shared libraries load.
#pragma once

#include <string>
#include <vector>

#include "platform/window/window_types.h"

struct _WidgetRec;  // a toolkit widget; the toolkit calls a pointer to it Widget

namespace gui_objects {

class FontProxy {
public:
    virtual ~FontProxy();
    virtual std::string getFixedWidthFamily() = 0;  // "FixedWidth", an alias for getFixedWidthFontName()
    virtual std::string getFixedWidthFontName() = 0;
    virtual void convertRect(WinRec*, double rect[4], int from, int to, const zkrect* reference) = 0;
};

// The order of the operations is fixed.
class WindowProxy {
public:
    virtual ~WindowProxy();
    int objectClass = 0;  // set by the derived class, which owns the font proxy
    FontProxy* fontProxy = nullptr;

    virtual GObject_tag* WinRecToObjectPtr(WinRec*) = 0;
    virtual WinRec* HandleToWinRec(double) = 0;
    virtual double WinRecToHandle(WinRec*) = 0;
    virtual WinRec* recreateWindow(WinRec*) = 0;
    virtual void* createPeerWindow(WinRec*) = 0;
    virtual void restoreWindow(WinRec*) = 0;  // controls and menus after a modal window closed
    virtual void invalWindow(WinRec*) = 0;
    virtual WinRec* getRootWindow() = 0;
    virtual void completeAllWindowUiUpdates(WinRec*) {}
    virtual void completeAllUiUpdates() {}
    virtual bool isObjectValid(WinRec*) = 0;
    virtual bool isObjectValid(double handle) = 0;
    virtual bool isVisible(WinRec*) = 0;
    virtual bool isResizable(WinRec*) = 0;
    virtual bool isBackingStore(WinRec*) = 0;
    virtual void setWindowStyle(WinRec*, int) = 0;
    virtual void setCursor(WinRec*, int) = 0;
    virtual void setVisible(WinRec*, int) = 0;
    virtual void setBackingStore(WinRec*, int) = 0;
    virtual void setLanguage(const char*) = 0;
    virtual Colortable_tag* getColorTablePtr(WinRec*) = 0;
    virtual int getWindowStyle(WinRec*) = 0;
    virtual Color_tag* getDefaultMenuForegroundColor(WinRec*) = 0;  // the caller owns it
    virtual Color_tag* getDefaultMenuBackgroundColor(WinRec*) = 0;  // the caller owns it
    virtual const zkrect* getPixelPositionFast(WinRec*) = 0;
    virtual const zkrect* getPixelOuterPositionFast(WinRec*) = 0;
    virtual int getCursor(WinRec*) = 0;
    virtual double getScreenPixelsPerInch() = 0;
    virtual bool hasToolbar(WinRec*) = 0;
    virtual void commitAllDatabaseUpdates() = 0;  // called by every pump pass
    virtual void finishTextEdit(WinRec*) = 0;
    virtual bool okToWaitForKeyOrButtonPress(const char** message) = 0;
    virtual bool okToKeepWaitingForKeyOrButtonPress(WinRec*, const char** message) = 0;
    virtual void abortWaitForKeyOrButtonPress(WinRec*) = 0;
    virtual WinRec* topWinRecFromVector(const std::vector<WinRec*>&) = 0;
};

struct WindowProxyRegistry {
    static void RegisterProxy(WindowProxy*);  // replaces an earlier one of the same object class
    static void UnregisterProxy(WindowProxy*);
    static WindowProxy* Find(int objectClass);  // null if none is registered
};

}  // namespace gui_objects

namespace zjr {

// The toolkit's calls into the graphics library about a window's widgets; reached by dynamic_cast from the registered
// window proxy. The order of the operations is fixed.
class ZJR_WindowProxy {
public:
    virtual ~ZJR_WindowProxy();
    // Reports the new size of the figure area, so that the controls can follow.
    virtual void windowResized(WinRec*, int width, int height, const zkrect*) = 0;
    virtual void calcWMOffsets(WinRec*) = 0;
    virtual void setAllCursors(WinRec*, int pointer) = 0;
    virtual int getXVisual(WinRec*) = 0;
    virtual std::string getDisplayString(WinRec*) = 0;
    virtual void instantiateMenus(WinRec*) = 0;
    virtual void completeAllWindowUiUpdates(WinRec*) = 0;
    virtual void terminateActiveEdit() = 0;  // see confirmTyping
    virtual void navigateNext(WinRec*, _WidgetRec*) = 0;
    virtual void navigatePrev(WinRec*, _WidgetRec*) = 0;
};

}  // namespace zjr

// Stores what is being typed, and queues the callbacks for it. Call it before an action of the user is looked at: the
// action should find what was typed and come after those callbacks, and listeners may delete what it is for.
void confirmTyping();

// The same for all windows, once, after the loss of the display: it takes the keyboard from every field, and a
// CloseRequestFcn may want to save what was typed.
void confirmTypingOnLostDisplay();
