// When a figure's window is repainted, and which part of it.
#include "figure/drawing/drawing.h"
#include "figure/drawing/renderer.h"
#include "figure/window/guards.h"
#include "figure/window/native_record.h"
#include "include/internal/axes_services.h"
#include "include/internal/control_services.h"
#include "include/internal/text_editing.h"
#include "include/internal/ui_containers.h"
#include "include/property_access.h"
#include "object_model/class_tests.h"
#include "platform/core/script/calls.h"
#include "platform/window/drawing/rectangles.h"

using qv::ObjectRef;

namespace {

// Engines that draw around native controls have to know where these are.
void updateControlTemplate(GObject_tag* figure, WinRec* window) {
    GraphicsContextObject* context = gwr_GraphicsContextObject(window);
    if (!context || !context->needsControlTemplate()) return;
    zkrect all;
    wm_GetDrawableRect(window, &all);
    ClipRegion region;
    region.add(all);
    makeControlTemplate(figure, &region, 0, 0);
    wm_SetControlTemplateRegion(window, &region);
}

// Callbacks of the layout, such as a ResizeFcn, may change what has been laid out already. One that changes something
// each time must not go on for ever. Returns whether the figure is still alive.
bool layOut(const ObjectRef& figure) {
    constexpr int mostRounds = 8;
    for (int round = 0; round < mostRounds; ++round) {
        const uint64_t before = script::commandCount();
        if (!GO_ValidateObject(figure.get())) return false;
        if (script::commandCount() == before) break;
    }
    return true;
}

// Listeners that run meanwhile may change what was drawn before them. Then a second drawing follows, but never a third.
void drawWithChanges(const ObjectRef& figure, WinRec* window) {
    const uint64_t before = script::commandCount();
    renderFigure(figure.get());
    if (!figure || script::commandCount() == before || wm_GetPrintingFlag(window) || !layOut(figure)) return;
    zkrect all;
    wm_GetDrawableRect(window, &all);
    figureInvalidateRect(figure.get(), &all);
    renderFigure(figure.get());
}

}  // namespace

void figureInvalidateRect(GObject_tag* figure, const zkrect* rect) {
    WinRec* window = gf_window(figure);
    if (!window || !rect) return;
    set_current_Window(window);
    if (!gf_InvalidRegion(figure)) sf_InvalidRegion(figure, wm_CreateClipRegion(window));
    ClipRegion* invalid = gf_InvalidRegion(figure);
    wm_UnionRectRegion(window, rect, invalid);
    // Each rectangle slows down every later addition and everything that is drawn, so many give way to their box.
    constexpr size_t mostRectangles = 32;
    if (invalid && invalid->rectangles().size() > mostRectangles) invalid->add(invalid->box());
}

bool figurePreExpose(WinRec* window) {
    if (isAxesUpdateRunning()) return false;  // called from a listener of the axes; the expose stays pending
    return layOut(ObjectRef(win_to_figure(window)));
}

void figureExpose(WinRec* window) {
    const ObjectRef figure(win_to_figure(window));
    if (!figure) return;
    GObject_tag* object = figure.get();
    if (FigureNativeRecord& record = *figureNativeRecord(object);
        record.exposeHolds > 0 && !wm_GetPrintingFlag(window)) {
        record.exposeRequestedWhileHeld = true;
        return;
    }
    const FigureInExposeGuard inExpose(object);
    if (!get_figure_UseQV2(object)) {
        const int renderer = figureDataOf(object).renderer;
        if (!wm_IsExposePending(window)) {
            if (renderer == ENGINE_PAINTERS || renderer == ENGINE_ZBUFFER)
                renderAnimatedKids(object, ANIMATED_XOR_ONLY, nullptr);
        } else {
            set_current_Window(window);
            updateControlTemplate(object, window);
            drawWithChanges(figure, window);
            qv::moveEditorToText(figure.get());  // the renderers skip a text that is being edited
        }
    }
    if (figure) goValidateDescendents(object);
}

void figureCommitWindow(GObject_tag* figure) {
    WinRec* window = gf_window(figure);
    if (window && goIsLiveObject(figure) && !wm_IsBeingDestroyed(window)) wm_CommitUpdates(window);
}

int makeControlTemplate(GObject_tag* parent, ClipRegion* region, int horizontalOffset, int verticalOffset) {
    int added = 0;
    const auto add = [&](zkrect rect) {
        guiOffsetRect(&rect, horizontalOffset, verticalOffset);
        region->add(rect);
        ++added;
    };
    qv::forEachChild(parent, [&](GObject_tag* child) {
        zkrect occupied;
        if (child->classId == UIJAVACONTAINER_object) {
            const zkrect* place = getUiContainerPixelPosition(child);
            if (place && child->visible && !goGetInt(child, "Opaque")) add(*place);
        } else if (isControlOrTableObject(child)) {
            if (child->visible && getUicontrolDrawnPixelRect(child, &occupied)) add(occupied);
        } else if (isContainerObject(child)) {
            added += makeControlTemplate(child, region, horizontalOffset, verticalOffset);
        }
    });
    return added;
}
