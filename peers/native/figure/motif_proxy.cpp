// The operations that the Motif toolkit layer calls for the widgets in a figure's window.
#include "figure/properties/position.h"
#include "figure/window/native_record.h"
#include "figure/window/ndm_figure.h"
#include "figure/window/window_proxy.h"
#include "peers/native/menus/menu_widgets.h"

#include "peers/native/controls/control_record.h"

using namespace qv::native;

namespace qv {
namespace {

// Answers calls from the toolkit layer by finding the figure or native record of a window and
// passing the work to the controls and menus. Either lookup can give null, and most methods then
// do nothing. The object registers itself for as long as it lives.
class ZJR_FigureWindowProxy final : public FigureWindowProxyBase, public zjr::ZJR_WindowProxy {
public:
    ZJR_FigureWindowProxy() { gui_objects::WindowProxyRegistry::RegisterProxy(this); }
    ~ZJR_FigureWindowProxy() override { gui_objects::WindowProxyRegistry::UnregisterProxy(this); }

    void windowResized(WinRec* window, int width, int height, const zkrect*) override {
        const ZjrXWindow* record = ZJR_RecToXWindow(window);
        if (!record) return;
        // The area gets its new size before the controls are moved within it.
        XtVaSetValues(record->figureArea, XmNwidth, width, XmNheight, height, nullptr);
        if (XtIsManaged(record->top)) moveControls(win_to_figure(window));
    }

    void restoreWindow(WinRec* window) override {
        if (GObject_tag* figure = win_to_figure(window)) restoreControlsAfterModal(figure);
        // Looked up again, in case restoring the controls has removed the figure.
        if (GObject_tag* figure = win_to_figure(window)) restoreMenusAfterModal(figure);
    }

    void calcWMOffsets(WinRec* window) override {
        GObject_tag* figure = win_to_figure(window);
        ZjrXWindow* record = ZJR_RecToXWindow(window);
        if (!figure || !record) return;
        zkrect place = *(record->outerPosition ? gf_PixelOuterPositionFast : gf_PixelPositionFast)(figure);
        int dx = 0, dy = 0;
        // An inner position is that of the drawing area, but the shell is what gets placed. With
        // an offset dy of 30, a top of 100 becomes 70. An outer position needs no shift.
        if (!record->outerPosition) ZJR_GetWorkWindowOffset(record, &dx, &dy);
        guiOffsetRect(&place, -dx, -dy);
        ZJR_Set_WM_Offsets(record->shell, &place, record->windowStyle, record->resizeStyle, record->outerPosition);
    }

    void setAllCursors(WinRec* window, int pointer) override {
        GObject_tag* figure = win_to_figure(window);
        if (!figure) return;
        // Built first, because the controls and the menu bar are given the pointer next.
        if (pointer == POINTER_CUSTOM) buildFigureCustomPointer(figure);
        changeControlCursors(figure, pointer);
        changeMenuBarCursor(figure, pointer);
    }

    int getXVisual(WinRec* window) override {
        const FigureData* data = figureData(win_to_figure(window));
        return data ? data->xVisual : 0;
    }
    std::string getDisplayString(WinRec* window) override {
        const FigureData* data = figureData(win_to_figure(window));
        // A std::string must not be made from a null pointer, so a missing display name becomes an
        // empty string.
        return data && data->xDisplay ? data->xDisplay.get() : "";
    }
    void instantiateMenus(WinRec*) override {}

    void completeAllWindowUiUpdates(WinRec* window) override {
        completeUpdates(window);
        // Waits until the X server has handled the requests made so far. False keeps the events
        // that are already queued.
        if (const ZjrXWindow* record = ZJR_RecToXWindow(window)) XSync(record->display->getXDisplay(), False);
    }
    void completeAllUiUpdates() override {
        const std::vector<ZjrXWindow*> records = get_x_windows();
        // The loop runs over a copy of the list. Each pointer is first sought in the current list,
        // and only then followed, since its record may be gone.
        for (const ZjrXWindow* record : records)  // completing one may delete another
            if (std::ranges::count(get_x_windows(), record) && record->nativeChildrenChanged && record->realized)
                completeUpdates(record->window);
    }

    void terminateActiveEdit() override { ui_CommitPendingEdit(); }
    void navigateNext(WinRec*, Widget from) override { moveControlFocus(from, false); }
    void navigatePrev(WinRec*, Widget from) override { moveControlFocus(from, true); }

private:
    static void completeUpdates(WinRec* window) {
        // Updates may come in while a window closes, when there is nothing left to arrange.
        if (!ObjectRef(win_to_figure(window)) || wm_IsBeingDestroyed(window)) return;
        ui_RestackControls(win_to_figure(window));
        completeMenus(win_to_figure(window));
        // Cleared after the menus, or completeAllUiUpdates would find the window unfinished every
        // time. Geometry comes last, when controls and menus are in place.
        if (ZjrXWindow* record = ZJR_RecToXWindow(window)) record->nativeChildrenChanged = false;  // menus set it again
        ZJR_ManageGeometry(window);
    }
};

ZJR_FigureWindowProxy proxy;

}  // namespace
}  // namespace qv
