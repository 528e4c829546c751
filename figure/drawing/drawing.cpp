// Draws a figure's children into its window: by the painters, by the Z-buffer, or not at all. Only what was invalidated
// since the last draw is repainted.
#include "figure/drawing/drawing.h"

#include <exception>
#include <optional>
#include <ranges>

#include "figure/window/native_record.h"
#include "figure/window/ndm_figure.h"
#include "include/internal/axes_services.h"
#include "include/internal/render_services.h"
#include "include/internal/root_services.h"
#include "include/internal/ui_containers.h"
#include "include/render_buffer.h"
#include "object_model/class_tests.h"
#include "platform/core/pass_memory.h"
#include "platform/window/drawing/row_length.h"

using qv::ObjectRef;

namespace {

// Adds one to the bottom and right edges, so {0, 0, 99, 199} becomes {0, 0, 100, 200}.
constexpr zkrect withLastRowAndColumn(const zkrect& r) { return {r.top, r.left, r.bottom + 1, r.right + 1}; }

// Searches depth first for an object that may need the colour table. Menus are passed over
// together with all that is below them.
bool showsTableColors(GObject_tag* object) {
    bool found = false;
    qv::forEachChild(object, [&](GObject_tag* child) {
        // This return leaves only the lambda: once something is found, the remaining children are
        // still visited, but their subtrees are not searched.
        if (found || child->classId == UIMENU_object) return;
        found = child->classId == PATCH_object || child->classId == SURFACE_object || child->classId == IMAGE_object ||
                showsTableColors(child);
    });
    return found;
}

// Scope of one draw of a figure: clips the window to the invalid region, and clears that region at the end.
class FigureDraw {
public:
    // The members are initialised before this body runs, so beginFigureDraw can already use
    // figure_ and the two regions.
    explicit FigureDraw(GObject_tag* figure) : figure_(figure) { beginFigureDraw(figure); }
    ~FigureDraw() { endFigureDraw(); }
    // A copy would run endFigureDraw a second time and destroy the invalid region twice.
    FigureDraw(const FigureDraw&) = delete;

    void clipToInvalid() const { wm_SetClipRegion(window(), &repainted_); }
    void eraseBackground() const {
        // A figure without a colour is not erased, nor is one that was deleted during the draw.
        if (!figure_ || !figureDataOf(figure_.get()).color) return;
        const zkrect all = withLastRowAndColumn(area);
        wm_EraseRect(window(), &all);
    }
    WinRec* window() const { return gf_window(figure_.record()); }  // null once the figure is deleted
    GObject_tag* figure() const { return figure_.get(); }

    zkrect area{};

private:
    void beginFigureDraw(GObject_tag* figure) {
        WinRec* window = this->window();
        wm_SetLineJoin(window, JOIN_ROUND);
        wm_GetDrawableRect(window, &area);
        if (const Color_tag* background = gf_FigureColorEntry(figure)) wm_SetBGColorPtr(window, background);
        // Takes the crosshair off before anything is painted. The same call in endFigureDraw
        // brings it back, so the two have to stay paired.
        figureUpdatePointer(figure, nullptr);

        const ClipRegion* clip = wm_GetClipRegion(window);
        // The region to repaint is the invalid region joined with the clip the window already has.
        // The whole window is taken only if there is neither.
        if (const ClipRegion* invalid = gf_InvalidRegion(figure))
            repainted_ = *invalid;
        else if (!clip)
            repainted_.add(wholeWindow());
        if (clip) repainted_.add(*clip);
        // Copied before the colormap can enlarge the region, so the clip that endFigureDraw leaves
        // on the window lacks that addition.
        clipAfterwards_ = repainted_;
        clipToInvalid();
        if (showsTableColors(figure)) {
            wm_InstallWindowColormap(window, figure_get_ColortablePtr(figure));  // may ask for more to be painted
            if (const ClipRegion* enlarged = wm_GetClipRegion(window)) repainted_.add(*enlarged);
            clipToInvalid();
        }
        // All that is erased has to be drawn again: axes and markers clip themselves to this region.
        if (!gf_InvalidRegion(figure)) sf_InvalidRegion(figure, wm_CreateClipRegion(window));
        // A window that was made while UseQV2 was on has no regions.
        if (ClipRegion* invalid = gf_InvalidRegion(figure)) *invalid = repainted_;
        // drawChildren raises this number by one for each object it draws, so every draw has to
        // start from zero.
        ws_SetCurrentAxis(0);
    }

    void endFigureDraw() {
        ws_SetCurrentAxis(0);
        WinRec* window = this->window();
        // Without a window there is no region or clip left to restore.
        if (!window) return;
        figureUpdatePointer(figure_.record(), nullptr);
        wm_SetClipRegion(window, &clipAfterwards_);
        wm_DestroyClipRegion(window, gf_InvalidRegion(figure_.record()));
        // The pointer is cleared right after the region is destroyed; otherwise the next draw
        // would copy a region that no longer exists.
        sf_InvalidRegion(figure_.record(), nullptr);
        if (!figure_) return;
        GO_RequestRedraw(figure_.get(), REDRAW_DONE);
        const zkrect all = withLastRowAndColumn(area);
        // More uncaught exceptions than at the start mean that this draw is being left by one.
        // Comparing with the stored count, not with zero, keeps a draw that began during unwinding
        // from counting as failed. This has to follow the destruction of the old region, or the
        // new invalidation would be lost with it.
        if (std::uncaught_exceptions() > exceptions_)
            figureInvalidateRect(figure_.get(), &all);  // for the next drawing
    }

    // Moves the window's screen rectangle to the origin: {100, 50, 400, 650} becomes {0, 0, 300,
    // 600}.
    zkrect wholeWindow() const {
        zkrect onScreen;
        wm_GetWindowRect(window(), &onScreen);
        return {0, 0, onScreen.bottom - onScreen.top, onScreen.right - onScreen.left};
    }

    ObjectRef figure_;
    ClipRegion repainted_, clipAfterwards_;
    int exceptions_ = std::uncaught_exceptions();
    // As a member it lasts until the destructor's body has run, so endFigureDraw is still covered
    // by it.
    const PassMemory memory_{PassMemory::on};
};

// An interruption is handed up through each level of drawChildren, which ends the whole walk.
enum class Walk { finished, interrupted };

// Last child first, so that the first one comes to lie on top. `draw` returns whether a container's children follow.
template <class Draw>
Walk drawChildren(GObject_tag* parent, const Draw& draw) {
    for (const ObjectRef& ref : qv::childrenOf(parent) | std::views::reverse) {
        GObject_tag* child = ref.get();
        // Drawing an earlier sibling can delete this one, so each reference is tested when its
        // turn comes.
        if (!child) continue;
        bool walksOn = true;  // beans and wrappers are not drawn, but their children are
        if (!isBeanOrWrapperObject(child)) {
            const bool isContainer = isContainerObject(child);
            ws_SetCurrentAxis(ws_GetCurrentAxis() + 1);
            // Only containers are walked further from here. For axes and other objects, whatever
            // lies below is left to the call that draws them.
            walksOn = draw(child, isContainer) && isContainer;
        }
        // The reference is tested again because draw may have deleted the child. The interrupt is
        // polled after a child, not before, so at least one is handled at each level that has any.
        if (walksOn && ref && drawChildren(child, draw) == Walk::interrupted) return Walk::interrupted;
        if (utIsInterruptPending()) return Walk::interrupted;
    }
    return Walk::finished;
}

// Draws straight to the window, or to the offscreen buffer if figureRenderPainters has turned it
// on.
Walk drawChildrenPainters(GObject_tag* parent) {
    return drawChildren(parent, [](GObject_tag* child, bool isContainer) {
        // A container that may not be rendered hides its whole subtree, since false stops the
        // descent.
        if (isContainer && !GO_OkToRender(child, CHECK_AND_WARN)) return false;
        const ObjectRef ref(child);
        GO_DrawObject(child, 0, nullptr, nullptr);
        // An object with selection handles keeps its redraw request. The reference comes first in
        // the test, as the child may be gone after drawing.
        if (ref && !child->selectionHandles) GO_RequestRedraw(child, REDRAW_DONE);
        return static_cast<bool>(ref);
    });
}

Walk drawChildrenZBuffer(GObject_tag* parent, RenderBuffer* buffer) {
    return drawChildren(parent, [buffer](GObject_tag* child, bool isContainer) {
        if (isContainer && !child->visible) return false;
        const ObjectRef ref(child);
        // Depths are comparable only within one axes or container. Clearing them lets a later one
        // cover an earlier one, whatever depths that one has left behind.
        if (isContainer || child->classId == AXES_object) {
            buffer->clearDepth(buffer);
            zkrect clip;
            // Null removes the clip of the container before, so it must be passed on and not
            // skipped.
            RenderBufferSetContainerClip(buffer, getContainerClip(child, &clip) ? &clip : nullptr);
        }
        GO_ZBufferRenderObject(child, nullptr, buffer);
        if (ref) GO_RequestRedraw(child, REDRAW_DONE);
        return static_cast<bool>(ref);
    });
}

// Goes down through containers and stops at axes, which work out their own places. References are
// held because laying out one child may delete others.
void invalidateNewPlacesBelow(GObject_tag* parent) {
    for (const ObjectRef& child : qv::childrenOf(parent)) {
        if (!child) continue;
        if (child.get()->classId == AXES_object)
            invalidateNewPlaces(child.get());
        else if (isContainerObject(child.get()))
            invalidateNewPlacesBelow(child.get());
    }
}

// One unchanged axes at any depth makes the result false. A figure with no axes at all gives true.
bool isEachAxesChanged(GObject_tag* parent) {
    bool isEach = true;
    qv::forEachChild(parent, [&](GObject_tag* child) {
        if (child->classId == AXES_object)
            isEach = isEach && child->redrawRequested;
        else if (isContainerObject(child))
            isEach = isEach && isEachAxesChanged(child);
    });
    return isEach;
}

// Adds the new places of changed objects to the invalid region before the first pixel is drawn. To find them, the
// objects are laid out once more, which would be in vain where no axes can be left out.
void invalidateNewPlaces(const ObjectRef& figure) {
    // If there is no invalid region yet, nothing is added here: beginFigureDraw then falls back to
    // the window's clip or the whole window.
    if (gf_InvalidRegion(figure.get()) && isEachAxesChanged(figure.get())) {
        zkrect all;
        wm_GetDrawableRect(gf_window(figure.get()), &all);
        figureInvalidateRect(figure.get(), &all);
    }
    invalidateNewPlacesBelow(figure.get());
}

// Sends drawing to the offscreen buffer for the length of a scope and copies the result to the
// window at its end.
class OffscreenDrawing {
public:
    explicit OffscreenDrawing(const FigureDraw& draw) : draw_(draw) { wm_SetOffscreenDrawing(draw.window(), true); }
    ~OffscreenDrawing() {
        // The clip is lifted so that the copy is not limited by it. Whoever draws afterwards has
        // to set the clip again. The copy must come before offscreen drawing is turned off.
        wm_SetClipRegion(draw_.window(), nullptr);
        wm_BlitOffscreenBuffer(draw_.window());
        wm_SetOffscreenDrawing(draw_.window(), false);
    }
    OffscreenDrawing(const OffscreenDrawing&) = delete;

private:
    // Held by reference, so the FigureDraw must outlive this object.
    const FigureDraw& draw_;
};

}  // namespace

int figureRenderPainters(GObject_tag* figure, int, TransformedData*, void* renderBuffer) {
    const utInterruptMode deferred(0);
    const ObjectRef ref(figure);
    // Must come before FigureDraw, which copies the invalid region to make its clip: places added
    // later would be cut off. The layout may also delete the figure, hence the test that follows.
    invalidateNewPlaces(ref);
    if (!ref) return 0;
    const FigureDraw draw(figure);
    Walk walk;
    {
        // The block ends the offscreen drawing, and so copies the picture, before the clip is set
        // again and animated objects are drawn on top.
        std::optional<OffscreenDrawing> offscreen;
        if (figureDataOf(figure).doubleBuffer) offscreen.emplace(draw);
        draw.eraseBackground();
        if (auto* buffer = static_cast<RenderBuffer*>(renderBuffer))
            buffer->resize(buffer, 0, 0);  // its memory is not needed now
        walk = drawChildrenPainters(figure);
    }
    draw.clipToInvalid();
    // Animated objects are left out after an interruption, as the picture below them is
    // incomplete.
    if (walk == Walk::finished && draw.figure()) renderAnimatedKids(figure, ANIMATED_XOR_ONLY, nullptr);
    return 0;
}

int figureRenderZBuffer(GObject_tag* figure, TransformedData*, RenderBuffer* buffer) {
    // Reported before the figure is laid out or its window touched.
    if (!buffer) dqErrorMsgIdAndTxt("ZEVRA:Figure:Renderer", "Internal error: render buffer does not exist");
    const utInterruptMode deferred(0);
    const ObjectRef ref(figure);
    invalidateNewPlaces(ref);
    if (!ref) return 0;
    const FigureDraw draw(figure);
    const int width = draw.area.right - draw.area.left, height = draw.area.bottom - draw.area.top;
    // Returning here still runs the destructor of FigureDraw, so the invalid region is cleared
    // although nothing was drawn.
    if (width <= 0 || height <= 0) return 0;
    const int rowLength = rowLengthFor(width);
    buffer->resize(buffer, rowLength, height);
    // A failed resize shows only in the dimensions the buffer ends up with, so these are compared
    // with what was asked for.
    if (buffer->width != rowLength || buffer->height != height) {
        dqWarningMsgIdAndTxt("ZEVRA:Figure:Renderer", "Insufficient memory to render %d-by-%d Z-buffer", width, height);
        return 0;
    }
    buffer->clearColor(buffer, &gf_BackgroundColor(figure)->red);
    // The result is ignored on purpose of the flow below: after an interruption, what has been
    // rendered so far is still copied to the window.
    drawChildrenZBuffer(figure, buffer);
    if (!draw.figure()) return 0;
    // Limits the copy to the region being repainted, whatever clip the children have left on the
    // window.
    draw.clipToInvalid();
    // The frame has to match the buffer's rows, not the window. If a width of 101 gave a row
    // length of 104, the frame would reach 3 columns past the drawable area.
    zkrect frame = draw.area;
    frame.right = frame.left + rowLength;  // the last columns lie outside the window
    buffer->blit(buffer, &frame);
    renderAnimatedKids(figure, ANIMATED_ALL, nullptr);
    return 0;
}

// For figures with nothing to draw: only the background is painted. The clip is lifted first, so
// the whole area is erased and not just the invalid part; the end of FigureDraw sets a clip again.
void figureRenderNone(GObject_tag* figure) {
    const utInterruptMode deferred(0);
    const FigureDraw draw(figure);
    wm_SetOffscreenDrawing(draw.window(), false);
    wm_SetClipRegion(draw.window(), nullptr);
    draw.eraseBackground();
}

void transformChildrenIfVisible(GObject_tag* parent) {
    // A figure's own visibility does not matter here, while any other invisible parent leaves its
    // children untransformed.
    if (parent->classId != FIGURE_object && !parent->visible) return;
    for (const ObjectRef& child : qv::childrenOf(parent) | std::views::reverse)
        if (child) GO_TransformObject(child.get());
}

TransformedData* figureTransform(GObject_tag* figure, int, DepthSortEntry*) {
    // Remembers the drawable area this rendering is made for.
    if (FigureNativeRecord* record = figureNativeRecord(figure))
        wm_GetDrawableRect(record->window, &record->lastRenderedPosition);
    const PassMemory memory(PassMemory::on);
    transformChildrenIfVisible(figure);
    return nullptr;
}

// Goes through the whole tree, also below objects that have nothing pending themselves.
void transformTreeDiscard(GObject_tag* object) {
    const ObjectRef ref(object);
    object->invalidated = false;
    if (object->redrawRequested) {
        if (ggo_parent(object) && GO_OkToRender(object, CHECK_SILENTLY)) GO_TransformObject(object);
        // The request is dropped even if the object could not be transformed, but only if it has
        // survived the transformation.
        if (ref) object->redrawRequested = false;
    }
    if (!ref) return;
    for (const ObjectRef& child : qv::childrenOf(object))
        if (child) transformTreeDiscard(child.get());
}

void validateContainerChildren(GObject_tag* parent) {
    // The first child that fails to validate ends the loop, and its later siblings are left as
    // they are.
    for (const ObjectRef& child : qv::childrenOf(parent))
        if (child && !GO_ValidateObject(child.get())) return;
}

void figureValidateChildren(GObject_tag* figure) {
    const PassMemory memory(PassMemory::on);
    validateContainerChildren(figure);
}

int figurePreValidate(GObject_tag* figure, int okToRender) {
    // Pending updates are committed only while the engine is idle, not while it is missing or
    // being switched. Figures with UseQV2 are exempt from that test. The argument is passed back
    // unchanged.
    if (gf_window(figure) && wm_IsExposePending(gf_window(figure)) &&
        (get_figure_UseQV2(figure) || gf_RenderEngineState(figure) == EngineState::idle))
        commitUpdatesBeforeDrawing();
    return okToRender;
}

// A position in inches, points or characters now covers other pixels.
void figureScreenChanged(GObject_tag* figure) {
    WinRec* window = gf_window(figure);
    if (!window) return;
    wm_SetFontCache(window, getRootFontCacheSet());
    const int units = get_figure_PositionUnitPos(figure)->units;
    // Normalized and pixel positions keep their pixels, so a repaint is enough. In other units the
    // window is resized to the rectangle that ActivePositionProperty selects.
    if (units == UNITS_NORMALIZED || units == UNITS_PIXELS) return GO_InvalObject(figure);
    if (get_figure_ActivePositionProperty(figure) == ACTIVE_OUTER_POSITION)
        applyFigureWindowRect(figure, FigureRect::outer, *gf_PixelOuterPositionFast(figure));
    else
        applyFigureWindowRect(figure, FigureRect::inner, *gf_PixelPositionFast(figure));
}
