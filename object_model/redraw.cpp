// When objects are drawn: marking the place of normal ones for the next repaint, erasing and drawing animated ones at
// once, and laying objects out before they are drawn.
#include "object_model/redraw.h"

#include "bridges/dictionary_bridge.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "object_model/object_deletion.h"
#include "object_model/object_ref.h"
#include "platform/objects/dictionary/delivery.h"

qv::RedrawState qv::redrawState;

qv::ChangeBatch::~ChangeBatch() {
    if (std::uncaught_exceptions() == exceptions_) return;
    FirstError lost;  // the original error takes precedence
    lost.guard([this] { finish(); });
}

qv::DrawModeScope::DrawModeScope(GObject_tag* object, int mode)
    : window_(gf_window(get_parent_figure(object))), use_(window_) {
    wm_SetDrawMode(window_, mode, goGetBackgroundColor(object));
}

namespace {

using qv::redrawState;

// The figure, window and axes around an object. They are found once and passed down to its descendants.
struct Surroundings {
    GObject_tag* figure;
    WinRec* window;
    GObject_tag* axes;  // nearest one above the object
    bool hidden;        // ContentsVisible of the axes is off

    static Surroundings of(GObject_tag* object) {
        GObject_tag* figure = get_parent_figure(object);
        WinRec* window = gf_window(figure);
        if (!window) return {figure, nullptr, nullptr, false};  // typical for an object under construction
        GObject_tag* axes = get_parent_axes(object);
        return {figure, window, axes, axes && !get_axis_contentsvisible(axes)};
    }
    Surroundings below(GObject_tag* object) const {
        if (object->classId != AXES_object) return *this;
        return {figure, window, object, !get_axis_contentsvisible(object)};
    }
};

bool hasChildren(const GObject_tag* object) { return object->qbi && object->qbi->getChildCount() > 0; }

// Drawing notifies listeners of new bounds, and they may delete any object. So with `draws` a snapshot is walked.
void forChildren(GObject_tag* object, const Surroundings& around, bool draws,
                 void (*act)(GObject_tag*, const Surroundings&)) {
    if (!hasChildren(object)) return;
    const Surroundings below = around.below(object);
    const auto visit = [&](GObject_tag* child) { act(child, around.figure ? below : Surroundings::of(child)); };
    if (!draws) return qv::forEachChild(object, visit);
    for (const qv::ObjectRef& child : qv::childrenOf(object))
        if (child) visit(child.get());
}

// An animated object is drawn on its own, unless a repaint is pending anyway. A group has no pixels of its own to erase
// and draw, so its changes always repaint its children.
bool isDrawnApart(const GObject_tag* object, WinRec* window) {
    const bool isGroup = object->classId == GROUP_object || object->classId == TRANSFORM_object;
    return object->eraseMode != ERASE_NORMAL && !isGroup && !wm_IsExposePending(window);
}

void drawNow(GObject_tag* object, WinRec* window) {
    const WindowUse use(window);
    draw_animated_object_now(object);
    wm_Flush(window);
}

void eraseNow(GObject_tag* object, WinRec* window) {
    if (object->eraseMode == ERASE_NONE) return;
    const qv::DrawModeScope mode(object, object->eraseMode);
    drawNow(object, window);
}

// The bounds of a horizontal or vertical line have no area, but the line covers pixels.
zkrect withArea(zkrect r) {
    if (r.right == r.left && r.bottom > r.top) ++r.right;
    if (r.bottom == r.top && r.right > r.left) ++r.bottom;
    return r;
}

zkrect withMargin(GObject_tag* object, const zkrect& r) {
    const int by = object->methods && object->methods->drawnMargin ? object->methods->drawnMargin(object) : 0;
    return {r.top - by, r.left - by, r.bottom + by, r.right + by};
}

// Selection handles may lie anywhere, also outside the axes, and are inverted into the window. They stay whole and
// leave no trace only if all that lies under their old and their new places is repainted.
void invalidateForHandles(GObject_tag* object, const Surroundings& around) {
    if (!object->selected || !object->selectionHighlight) return;
    zkrect all;
    wm_GetDrawableRect(around.window, &all);
    figureInvalidateRect(around.figure, &all);
}

void invalidateBounds(GObject_tag* object, const Surroundings& around) {
    zkrect place = withArea(object->bounds);
    if (around.axes && object->clipping && !guiSectRect(&place, &around.axes->bounds, &place)) return;
    place = withMargin(object, place);
    figureInvalidateRect(around.figure, &place);
}

// Animated descendants are invalidated like normal ones: they move with their ancestor, and one erase cannot serve
// several.
void invalidate(GObject_tag* object, const Surroundings& around) {
    if (object->classId == UIMENU_object || around.hidden || !around.window) return;
    if (object->visible) invalidateForHandles(object, around);
    if (object->visible && !object->invalidated) {
        if (!goUsesQV2(around.figure)) invalidateBounds(object, around);
        wm_CauseExpose(around.window);
        object->invalidated = true;
    }
    if (object == around.figure) return;
    forChildren(object, around, false, invalidate);
}

// Returns false if the object is drawn on its own, now or later. Its children need no request then.
bool requestOwnRedraw(GObject_tag* object, const Surroundings& around) {
    if (!around.window || !object->visible || around.hidden) return true;
    if (isDrawnApart(object, around.window)) {
        if (!redrawState.immediateDraw) {
            wm_Flush(around.window);
            return false;
        }
        if (goCanDrawImmediately(object)) {
            drawNow(object, around.window);
            return false;
        }
    }
    invalidateForHandles(object, around);
    set_current_Window(around.window);
    wm_CauseExpose(around.window);
    return true;
}

void requestRedraw(GObject_tag* object, const Surroundings& around) {
    object->redrawRequested = true;
    if (!requestOwnRedraw(object, around)) return;
    forChildren(object, around, redrawState.immediateDraw, requestRedraw);
}

}  // namespace

zkrect qv::drawnBounds(GObject_tag* object) {
    const zkrect& r = object->bounds;
    const int row = r.bottom == r.top, column = r.right == r.left;  // as in withArea, and for a single point too
    return withMargin(object, {r.top, r.left, r.bottom + row, r.right + column});
}

void GO_InvalObject(GObject_tag* object) {
    if (!object || object->classId == UIMENU_object) return;
    // After the first of many changes there is nothing more to mark, and so no need to look for the figure.
    if (object->invalidated && object->eraseMode == ERASE_NORMAL && !object->selected && !hasChildren(object)) return;
    const Surroundings around = Surroundings::of(object);
    if (around.window && !around.hidden && isDrawnApart(object, around.window)) {
        if (!redrawState.eraseArmed) return;
        const bool erasable = object->visible && goCanDrawImmediately(object);
        if (erasable) eraseNow(object, around.window);
        if (erasable || !object->visible) {
            redrawState.eraseArmed = false;
            return;
        }
    }
    invalidate(object, around);
}

void qv::markForRepaint(GObject_tag* object) { invalidate(object, Surroundings::of(object)); }

void GO_RequestRedraw(GObject_tag* object, int request) {
    if (!object) return;
    if (request & REDRAW_WITH_CHILDREN)
        requestRedraw(object, Surroundings::of(object));
    else
        object->redrawRequested = false;
}

void qv::redrawAtOnce(GObject_tag* object) {
    const RedrawScope scope(redrawState.eraseArmed, true);
    GO_RequestRedraw(object, REDRAW_WITH_CHILDREN);
}

int GO_DrawObject(GObject_tag* object, int primitive, TransformedData* data, void* passThrough) {
    if (!object || !object->methods || qbdIsObjectBeingDeleted(object)) return 0;
    GObject_tag* top = goGetRootAncestor(object);
    if (!top || top->classId != ROOT_object) return 0;
    if (object->eraseMode != ERASE_XOR) return object->methods->render(object, primitive, data, passThrough);

    const qv::DrawModeScope mode(object, DRAW_XOR);
    return object->methods->render(object, primitive, data, passThrough);
}

int GO_RenderObject(GObject_tag* figure) {
    const qv::ObjectRef ref(figure);
    commitAllDatabaseUpdates();
    if (!ref) return 0;
    struct Pass {
        explicit Pass(const qv::ObjectRef& figure) : figure(figure) { wm_StartDrawing(gf_window(figure.record())); }
        ~Pass() { wm_FinishDrawing(gf_window(figure.record())); }
        const qv::ObjectRef& figure;
    };
    int result;
    {
        const Pass pass(ref);
        result = GO_DrawObject(figure, 1, nullptr, nullptr);
    }
    goValidateDescendents(ref.get());
    return result;
}

bool GO_ValidateObject(GObject_tag* object) {
    if (!object) return false;
    const qv::ObjectRef ref(object);
    const bool okToRender = GO_OkToRender(object, CHECK_AND_WARN);
    GO_PreValidate(object, okToRender);
    if (!ref) return false;
    if (GO_Validate(object, okToRender) && ref && object->methods && object->methods->validateChildren)
        object->methods->validateChildren(object);
    return static_cast<bool>(ref);
}

void goSetSelectionHighlight(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    object->selectionHighlight = value.asInt() & 1;
    if (object->selected) GO_RequestRedraw(object, REDRAW_WITH_CHILDREN);
}
