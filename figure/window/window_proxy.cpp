// Information about figures for the window layer, which does not know their records. For a window whose figure was
// deleted, the getters return 0.
#include "figure/window/window_proxy.h"

#include <algorithm>

#include "figure/figure_data.h"
#include "figure/properties/position.h"
#include "figure/window/java_frame.h"
#include "figure/window/ndm_figure.h"
#include "include/internal/text_editing.h"
#include "include/property_access.h"
#include "object_model/root/root_data.h"
#include "object_model/values/units.h"

namespace {

class FigureFontProxy : public gui_objects::FontProxy {
public:
    std::string getFixedWidthFamily() override { return "FixedWidth"; }
    std::string getFixedWidthFontName() override {
        // The root's data or the name in it may be missing, and the result is then an empty
        // string.
        const RootData* root = rootData();
        return root && root->fixedWidthFontName ? root->fixedWidthFontName.get() : "";
    }
    void convertRect(WinRec* window, double rect[4], int from, int to, const zkrect* reference) override {
        gsConvertZevraRect(window, rect, from, to, reference);
    }
};

// The pointer to member selects the field, so that the getters for resize, pointer and others
// share one test for a deleted figure. Those that return bool turn every nonzero value into true.
int figureInt(WinRec* window, int FigureData::*member) {
    const FigureData* data = figureData(win_to_figure(window));
    return data ? data->*member : 0;
}
// Sets by property name instead of writing the field that figureInt reads, so the change takes the
// same way as other property sets. Without a figure, nothing happens.
void setOnFigure(WinRec* window, const char* property, int value) {
    if (GObject_tag* figure = win_to_figure(window)) goSetInt(figure, property, value);
}

}  // namespace

namespace qv {

FigureWindowProxyBase::FigureWindowProxyBase() {
    objectClass = WINOBJ_FIGURE;
    // Owned by this object and deleted in its destructor.
    fontProxy = new FigureFontProxy;
}
FigureWindowProxyBase::~FigureWindowProxyBase() { delete fontProxy; }

// Figure and window
GObject_tag* FigureWindowProxyBase::WinRecToObjectPtr(WinRec* window) { return win_to_figure(window); }
WinRec* FigureWindowProxyBase::HandleToWinRec(double handle) {
    auto* object = static_cast<GObject_tag*>(handle2pointer(handle));
    // The message does not end the call: for an unknown handle, gf_window is still called, with
    // null.
    if (!object) utPrintf("invalid figure handle %lf\n", handle);
    return gf_window(object);
}
double FigureWindowProxyBase::WinRecToHandle(WinRec* window) {
    const GObject_tag* figure = win_to_figure(window);
    // The value for no figure is -1, because 0 is the handle of the root.
    return figure ? figure->handle : -1;
}
// A Java frame keeps its WinRec and just gets the figure's visual. Other windows are replaced, so
// the caller must go on with the returned pointer and drop the old one. The result is null if the
// window has no figure or the figure was deleted on the way.
WinRec* FigureWindowProxyBase::recreateWindow(WinRec* window) {
    GObject_tag* figure = win_to_figure(window);
    if (!figure) return nullptr;
    if (!QKV_IsJavaFrame(window)) return figureRecreateWindow(figure);
    QKV_SetVisual(window, figureDataOf(figure).xVisual);
    return window;
}
void* FigureWindowProxyBase::createPeerWindow(WinRec* window) { return QKV_CreatePeerWindow(window); }
void FigureWindowProxyBase::invalWindow(WinRec* window) {  // also while it is hidden
    zkrect all;
    wm_GetDrawableRect(window, &all);
    figureInvalidateRect(win_to_figure(window), &all);
}
WinRec* FigureWindowProxyBase::getRootWindow() { return get_root_window(get_root_object()); }
// The pointer becomes the answer: true as long as the window still leads to a figure.
bool FigureWindowProxyBase::isObjectValid(WinRec* window) { return win_to_figure(window); }
bool FigureWindowProxyBase::isObjectValid(double handle) { return handle2pointer(handle); }

// Properties
bool FigureWindowProxyBase::isVisible(WinRec* window) {
    const GObject_tag* figure = win_to_figure(window);
    // This is the figure's own visible flag. The window layer is not asked whether the window is
    // on the screen.
    return figure && figure->visible;
}
bool FigureWindowProxyBase::isResizable(WinRec* window) { return figureInt(window, &FigureData::resize); }
bool FigureWindowProxyBase::isBackingStore(WinRec* window) { return figureInt(window, &FigureData::backingStore); }
int FigureWindowProxyBase::getWindowStyle(WinRec* window) { return figureInt(window, &FigureData::windowStyle); }
int FigureWindowProxyBase::getCursor(WinRec* window) { return figureInt(window, &FigureData::pointer); }
void FigureWindowProxyBase::setWindowStyle(WinRec* window, int) {  // the requested style is ignored
    setOnFigure(window, "WindowStyle", STYLE_NORMAL);
}
void FigureWindowProxyBase::setCursor(WinRec* window, int pointer) { setOnFigure(window, "Pointer", pointer); }
void FigureWindowProxyBase::setVisible(WinRec* window, int on) { setOnFigure(window, "Visible", on); }
void FigureWindowProxyBase::setBackingStore(WinRec* window, int on) { setOnFigure(window, "BackingStore", on); }
void FigureWindowProxyBase::setLanguage(const char* language) { set_root_Language(get_root_object(), language); }
Colortable_tag* FigureWindowProxyBase::getColorTablePtr(WinRec* window) {
    return figure_get_ColortablePtr(win_to_figure(window));
}
Color_tag* FigureWindowProxyBase::getDefaultMenuForegroundColor(WinRec* window) {
    return gf_DefaultMenuForegroundColor(win_to_figure(window));
}
Color_tag* FigureWindowProxyBase::getDefaultMenuBackgroundColor(WinRec* window) {
    return gf_DefaultMenuBackgroundColor(win_to_figure(window));
}
const zkrect* FigureWindowProxyBase::getPixelPositionFast(WinRec* window) {
    return gf_PixelPositionFast(win_to_figure(window));
}
const zkrect* FigureWindowProxyBase::getPixelOuterPositionFast(WinRec* window) {
    return gf_PixelOuterPositionFast(win_to_figure(window));
}
// Read from the root, so the value is the same for all figures.
double FigureWindowProxyBase::getScreenPixelsPerInch() { return goGetDouble(get_root_object(), "ScreenPixelsPerInch"); }
bool FigureWindowProxyBase::hasToolbar(WinRec*) { return true; }

// Updates
void FigureWindowProxyBase::commitAllDatabaseUpdates() { ::commitAllDatabaseUpdates(); }
void FigureWindowProxyBase::finishTextEdit(WinRec* window) { stopEditingText(win_to_figure(window)); }

// Waits for a key or a button
namespace {
constexpr const char* allFiguresDeleted = "waitforbuttonpress exit because all figures have been deleted";
}
// Waiting makes sense only while the root has a figure. The message is written just when the
// answer is false, and the caller's pointer is otherwise left as it was.
bool FigureWindowProxyBase::okToWaitForKeyOrButtonPress(const char** message) {
    if (GObject_tag* root = get_root_object(); root && findFirstFigureChild(root)) return true;
    *message = allFiguresDeleted;
    return false;
}
// Unlike in the function above, the message is set before the tests, so it is also set when the
// answer is true. It has a meaning only together with false.
bool FigureWindowProxyBase::okToKeepWaitingForKeyOrButtonPress(WinRec* window, const char** message) {
    *message = allFiguresDeleted;
    GObject_tag* root = get_root_object();
    if (!root || !findFirstFigureChild(root)) return false;
    // Without a window, the wait goes on as long as any figure is left. With one, its own figure
    // must still exist: if Figure 1 is awaited and gets deleted, the wait ends even though Figure
    // 2 is open.
    return !window || ObjectRef(win_to_figure(window));
}
// Puts the pointer back to the arrow through the Pointer property, and does nothing if the
// window's figure is gone.
void FigureWindowProxyBase::abortWaitForKeyOrButtonPress(WinRec* window) { setCursor(window, POINTER_ARROW); }

// Returns the window of the first child of the root that is in the list. The order of the list
// itself has no influence: if the children have windows A, B and C, both {C, B} and {B, C} give B.
// The result is null for an empty list, without a root or when no window matches.
WinRec* FigureWindowProxyBase::topWinRecFromVector(const std::vector<WinRec*>& windows) {
    GObject_tag* root = get_root_object();
    WinRec* top = nullptr;
    if (root && !windows.empty())
        forEachChild(root, [&](GObject_tag* figure) {
            // The loop visits the remaining children even after a match. Their window is then
            // taken as null, so that the first match is kept.
            WinRec* window = top ? nullptr : gf_window(figure);
            if (window && std::ranges::find(windows, window) != windows.end()) top = window;
        });
    return top;
}

}  // namespace qv
