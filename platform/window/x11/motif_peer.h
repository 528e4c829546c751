// The peer of a window on the display: a Motif shell around the drawing area, and the pixels shown there.
#pragma once

#include "platform/window/modality.h"
#include "platform/window/x11/screen_image.h"
#include "platform/window/x11/toolkit.h"

class MotifPeer : public ScreenPeer {
public:
    MotifPeer(WinRec*, zjrDisplayInformation*);
    ~MotifPeer() override;
    void show(bool) override;
    void raise() override;
    void setRect(const zkrect&, bool outer) override;
    void setTitle(const char*) override;
    void setStyle(int) override;
    void setHeldOff(bool) override;
    void takeKeyboard() override;
    void setResizable(bool) override;
    void setCursor(int pointer) override;
    void present(const zkrect& damage) override;
    void getRects(zkrect* inner, zkrect* outer) override;
    bool isMapped() override { return record.everMapped; }
    void setColorTable(Colortable_tag* table) override { record.colorTable = table; }
    WmToolbar* makeToolbar() override;
    void finishLayout() override;
    void dropLayout() override;
    void offerKeyToMenus(const UI_EventRecord&) override;

    // Sends a part that the server has lost, unless it was sent after the server had handled the request with this
    // number. A window full of controls is exposed at hundreds of places when it is resized, all of them before the new
    // picture arrives.
    void presentLost(const zkrect& part, unsigned long request);

    void refreshPlace();  // reports the window's position to the layer, once the display has settled
    void placeChanged() { placeIsStale_ = true; }
    void layOut();  // the window grows or shrinks around the drawing area when its bars have changed
    void queueLayout() { layoutQueued_ = true; }
    void switchWidgets();  // off while the window is held off

    ZjrXWindow record;
    bool figureHasKeyboard = false;  // because the user or a script gave it to the figure, not to a control

private:
    void applySizeHints();
    void takeRealSize();
    void chooseLayer();
    zkrect changesIn(const zkrect& part) const;
    void send(const zkrect& part);  // or the whole picture, if its size is new
    static void onResize(Widget, XtPointer peer, XtPointer);

    ScreenImage image_;
    std::vector<uint32_t> sent_;  // what the window shows, unless the image knows it
    zkrect sentBounds_{};         // likewise
    struct {
        zkrect part{};
        unsigned long request = 0;  // the number of the first request that copied it
    } presented_;
    bool placeIsStale_ = false, layoutQueued_ = false, frameSeen_ = false, isAbove_ = false;
    bool widgetsAreOff_ = false;
    int barsHeight_ = 0;  // as last arranged
    zkrect requested_{};
    long requestTime_ = 0;  // 0: no request to the window manager is pending
};

std::vector<ZjrXWindow*>& xWindowList();
bool isXWindow(const ZjrXWindow*);                               // false for null and for one whose window is gone
MotifPeer* motifPeerOf(const WinRec*);                           // null for a window without widgets
bool isBlocked(const ZjrXWindow&);                               // by a modal window or dialog
void focusShell(Widget shell);                                   // gives it the keyboard if it is on the screen
void raiseShell(Widget shell);                                   // and asks for the keyboard
void appearAbove(Widget shell, bool);                            // all others; for a window that is not mapped yet
void keepPixelsOfControls(Widget work);                          // even where they are covered; before any is made
void captureControls(WinRec*, const zkrect&, uint32_t* pixels);  // lays the controls over pixels of the buffer
zjr::ZJR_WindowProxy* widgetProxy(const WinRec*);                // the proxy that lays out its controls, or null
void refreshWindowPlaces();                                      // after a batch of events; also does queued layouts

// The bars above the drawing area: window_bars.cpp
enum class BarKind { menus, tools };
Widget createBar(const ZjrXWindow&, BarKind);  // unmanaged, below the bars made before
// What an entry of a tool bar wants to be. The bar follows when its height is next needed, for all entries at once:
// each change lays out the whole bar, and the server then asks for a picture of every button that has moved.
enum class BarEntry : intptr_t { hidden, shown, deleted };
void requestEntry(Widget, BarEntry);
int heightOfBars(const ZjrXWindow&, int width);  // that they need in a window of this width
int arrangeBars(const ZjrXWindow&);              // the drawing area gets the rest of the window; returns their height

// Input of the drawing area, translated into queued events: key_events.cpp, pointer_events.cpp
void installKeyHandlers(ZjrXWindow*);
void removeKeyHandlers(ZjrXWindow*);
void installPointerHandlers(ZjrXWindow*);
void removePointerHandlers(ZjrXWindow*);
void watchPresses(Display*);                // on any widget, to confirm what was typed before
bool isPressed(const ZjrXWindow&);          // whether a widget in it waits for the release of a button of the pointer
Cursor cursorOf(ZjrXWindow*, int pointer);  // also the custom one, made from the window's data
