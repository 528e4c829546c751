// The printed object, and its drawing on a page.
#include "figure/print/print_proxy.h"

#include "bridges/dictionary_bridge.h"
#include "figure/drawing/renderer.h"
#include "figure/figure_data.h"
#include "figure/properties/position.h"
#include "include/internal/print_services.h"
#include "include/internal/text_editing.h"
#include "include/property_access.h"
#include "include/root.h"
#include "object_model/redraw.h"
#include "platform/core/scope_end.h"

using qv::FigureDocumentProxy;
using qv::ObjectRef;

namespace {

// Also for a target with as many pixels as the last one: its inches may be different.
void layOutForTarget(const ObjectRef& figure) {
    // The reference is tested anew before each step, because a step can end with the figure
    // deleted, and a raw pointer would not show that.
    if (figure) wm_ResizeFcn(gf_window(figure.get()));
    if (figure) recomputeAxesBelow(figure.get());
    if (figure) GO_TransformObject(figure.get());
}

void invalidateWholeTarget(GObject_tag* figure) {
    zkrect all{};
    wm_GetDrawableRect(gf_window(figure), &all);
    figureInvalidateRect(figure, &all);
    wm_SetExposePending(gf_window(figure), 1);
}

// Keeps the exact positions: the window reports whole pixels, which would round a Position in other units.
class FigureOnScreen final : public hardcopy::ScreenState {
public:
    explicit FigureOnScreen(GObject_tag* figure)
        : figure_(figure), position_(figureDataOf(figure).position), outer_(figureDataOf(figure).outerPosition) {}

    void restore() override {
        if (!figure_) return;
        FigureData& data = figureDataOf(figure_.get());
        // The saved values carry their units with them. If Units was changed meanwhile, writing
        // them back would undo that change, so the present position stays.
        if (data.position.units == position_.units) {
            data.position = position_;
            data.outerPosition = outer_;
        }
        // Works from the position just restored. From here on data must not be used, as the figure
        // may be gone; the steps below ask figure_ again.
        layOutForTarget(figure_);
        if (figure_) updateFigureRenderer(figure_.get());
        if (figure_) invalidateWholeTarget(figure_.get());
        if (figure_) figureCommitWindow(figure_.get());
    }

private:
    ObjectRef figure_;
    UnitPos position_, outer_;
};

bool registerProxy(int classId) {
    auto proxy = std::make_unique<FigureDocumentProxy>();
    // On success the registry keeps the raw pointer, so the unique_ptr has to let go of it. On
    // failure release is not reached and the proxy is deleted here.
    return hardcopy::PrintableDocumentProxyRegistry::registerPDP(classId, proxy.get()) && proxy.release();
}

}  // namespace

void registerFigurePrintProxies() {
    static bool hasFigures = false, hasAxes = false;
    // Repeated calls register nothing twice. A registration that failed is tried again at the next
    // call, and the axes wait until the figures have succeeded.
    if (!hasFigures) hasFigures = registerProxy(FIGURE_object);
    if (hasFigures && !hasAxes) hasAxes = registerProxy(AXES_object);
}

void FigureDocumentProxy::setObject(GObject_tag* object) {
    object_ = ObjectRef(object);
    // Cleared before the checks, so that after either error no figure of an earlier object is
    // left. A null object empties both references.
    figure_ = {};
    if (!object) return;
    if (object->classId != FIGURE_object && object->classId != AXES_object)
        dqErrorMsgIdAndTxt("ZEVRA:qv:FigureDocumentProxy:BadArguments1",
                           "Plexiview object specified must be a Figure or Axes");
    figure_ = ObjectRef(object->classId == FIGURE_object ? object : get_parent_figure(object));
    if (!figure_)
        dqErrorMsgIdAndTxt("ZEVRA:qv:FigureDocumentProxy:CannotFindParent", "Cannot determine parent Figure for Axes");
}

// Asks for object_ rather than figure_: when the printed axes has been deleted, there is no window
// to draw on, even if its figure still exists.
WinRec* FigureDocumentProxy::getWindow() { return object_ ? gf_window(figure()) : nullptr; }

const char* FigureDocumentProxy::getClassName() {
    if (object_ && getObject()->classId == FIGURE_object) return "Figure";
    return object_ && getObject()->classId == AXES_object ? "Axes" : "GObject";
}

GObject_tag* FigureDocumentProxy::objectFromWindow(WinRec* window) {
    const int owner = window ? gwr_ObjectClass(window) : -1;
    return owner == WINOBJ_FIGURE || owner == FIGURE_object ? win_to_figure(window) : nullptr;
}

GObject_tag* FigureDocumentProxy::objectFromHandle(double handle) {
    return graphicsObjectOf(qvHandleToQBInterface(handle));
}

void FigureDocumentProxy::printName() {
    utPrintf("qv::FigureDocumentProxy%08x", static_cast<unsigned>(reinterpret_cast<uintptr_t>(this)));
}

void FigureDocumentProxy::runPrintDriverFile(const char* text) {
    const dqCallFrame frame;
    dqArray_tag* arguments[] = {dqMakeDouble(figure()->handle), dqMakeText(text)};
    // An error in printdmfile is trapped and shown as a warning, so it does not end the printing.
    if (inCallFcnWithTrap(0, nullptr, 2, arguments, "printdmfile"))
        dqWarningMsgIdAndTxt("ZEVRA:print:DriverFile", "%s", dqGetLastErrMsg());
}

void FigureDocumentProxy::finishTextEditing() { qv::stopEditingText(figure()); }
void FigureDocumentProxy::commitUpdates() { commitAllDatabaseUpdates(); }
void FigureDocumentProxy::prepareForDrawing() { layOutForTarget(figure_); }

void FigureDocumentProxy::prepareRenderer() {
    prepareForDrawing();
    // The layout may have deleted the figure, so it is tested once more.
    if (figure_) updateFigureRenderer(figure());
}

std::unique_ptr<qv::PaperColors> FigureDocumentProxy::colorsOnPage() const {
    return hasWhiteBackground_ ? std::make_unique<qv::PaperColors>(figure()) : nullptr;
}

void FigureDocumentProxy::drawObjectNow() {
    prepareForDrawing();
    // Asked after the layout, which can delete the object or its figure.
    if (!getWindow()) return;
    invalidateWholeTarget(figure());  // an axes draws only within the invalid region
    wm_SetLineJoin(getWindow(), JOIN_ROUND);
    // Made after the layout that PaperColors depends on, and held to the end of the method, so
    // that the colours of the screen come back after the drawing and not before.
    const auto colors = colorsOnPage();
    GO_DrawObject(getObject(), 1, nullptr, nullptr);
}

void FigureDocumentProxy::redrawNow() {
    WinRec* window = getWindow();
    if (!window) return;
    const WindowUse use(window);
    {
        // Puts the flag back when the inner block is left, by an exception too. It keeps the
        // window pointer itself, because the resize can delete the figure and getWindow would then
        // give null.
        const AtScopeEnd restore(
            [window, wasValid = wm_IsWindowValid(window)] { wm_SetWindowValid(window, wasValid); });
        wm_SetWindowValid(window, false);  // the expose below is to be the only drawing
        wm_ResizeFcn(window);
        wm_SetExposePending(window, 1);
        commitAllDatabaseUpdates();
    }
    if (figure_) updateFigureRenderer(figure());
    // Nothing is drawn if the figure went away during the resize or the choice of renderer, or if
    // it cannot be validated.
    if (!figure_ || !GO_ValidateObject(figure())) return;
    invalidateWholeTarget(figure());
    set_current_Window(getWindow());
    const auto colors = colorsOnPage();
    // Draws by way of the window, and so the figure, where drawObjectNow draws just the printed
    // object, which may be a single axes.
    wm_ExposeFcn(getWindow());
}

std::unique_ptr<hardcopy::ScreenState> FigureDocumentProxy::keepScreenState() {
    // The positions are copied at this moment, so this has to be called before the figure is
    // resized for the page.
    return std::make_unique<FigureOnScreen>(figure());
}

int FigureDocumentProxy::chooseRenderer(int threshold) {
    return chooseFigureRenderer(figure(), threshold, DrawnOn::page);
}
int FigureDocumentProxy::determineRenderer(int threshold) {
    return determineFigureRenderer(figure(), threshold, DrawnOn::page);
}
// Painters counts as needing none; a threshold that leads to another renderer gives true.
bool FigureDocumentProxy::needsRenderer(int threshold) { return determineRenderer(threshold) != ENGINE_PAINTERS; }
int FigureDocumentProxy::getCurrentRenderer() { return get_figure_CurrentRenderer(figure()); }
void FigureDocumentProxy::setRenderer(int renderer) { goSetInt(figure(), "Renderer", renderer); }
int FigureDocumentProxy::getRendererMode() { return goGetInt(figure(), "RendererMode"); }
void FigureDocumentProxy::setRendererMode(int mode) { goSetInt(figure(), "RendererMode", mode); }
int FigureDocumentProxy::getXVisualMode() { return goGetInt(figure(), "XVisualMode"); }
void FigureDocumentProxy::setXVisualMode(int mode) { goSetInt(figure(), "XVisualMode", mode); }
