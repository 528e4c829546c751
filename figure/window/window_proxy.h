// The operations that the window layer calls for the windows of figures.
#pragma once

#include "include/internal/figure_services.h"

namespace qv {

// Answers the window layer by finding the figure behind a WinRec, and then reads its data or sets
// its properties. The class adds no data members, so nothing here has to be updated when a window
// is recreated or a figure is deleted: each call looks the figure up again.
class FigureWindowProxyBase : public gui_objects::WindowProxy {
public:
    FigureWindowProxyBase();
    ~FigureWindowProxyBase() override;
    // A copy would hold the same fontProxy, and both destructors would delete it.
    FigureWindowProxyBase(const FigureWindowProxyBase&) = delete;

    GObject_tag* WinRecToObjectPtr(WinRec*) override;
    WinRec* HandleToWinRec(double) override;
    double WinRecToHandle(WinRec*) override;
    WinRec* recreateWindow(WinRec*) override;
    void* createPeerWindow(WinRec*) override;
    void invalWindow(WinRec*) override;
    WinRec* getRootWindow() override;
    bool isObjectValid(WinRec*) override;
    // Tests whether the handle leads to an object, without checking that this is a figure. The
    // overload above starts from a window instead.
    bool isObjectValid(double handle) override;
    bool isVisible(WinRec*) override;
    bool isResizable(WinRec*) override;
    bool isBackingStore(WinRec*) override;
    void setWindowStyle(WinRec*, int) override;
    void setCursor(WinRec*, int) override;
    void setVisible(WinRec*, int) override;
    void setBackingStore(WinRec*, int) override;
    void setLanguage(const char*) override;
    Colortable_tag* getColorTablePtr(WinRec*) override;
    int getWindowStyle(WinRec*) override;
    Color_tag* getDefaultMenuForegroundColor(WinRec*) override;
    Color_tag* getDefaultMenuBackgroundColor(WinRec*) override;
    const zkrect* getPixelPositionFast(WinRec*) override;
    const zkrect* getPixelOuterPositionFast(WinRec*) override;
    int getCursor(WinRec*) override;
    double getScreenPixelsPerInch() override;
    bool hasToolbar(WinRec*) override;
    void commitAllDatabaseUpdates() override;
    void finishTextEdit(WinRec*) override;
    bool okToWaitForKeyOrButtonPress(const char** message) override;
    bool okToKeepWaitingForKeyOrButtonPress(WinRec*, const char** message) override;
    void abortWaitForKeyOrButtonPress(WinRec*) override;
    // The list may hold windows in any order, since the order of the root's children decides.
    WinRec* topWinRecFromVector(const std::vector<WinRec*>&) override;
};

}  // namespace qv
