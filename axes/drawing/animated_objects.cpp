// Draws animated objects (EraseMode background, xor or none) and selection handles straight into the window: at once
// when they change, and again over each finished frame.
#include <optional>

#include "axes/drawing/child_order.h"
#include "axes/update_steps.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "include/internal/render_services.h"
#include "include/internal/selection_handles.h"
#include "object_model/class_tests.h"
#include "object_model/redraw.h"
#include "platform/window/drawing/clip_kept.h"

namespace qv::axes {
namespace {

enum class Force { no, yes };  // yes: draws the whole object, regardless of the window's clip region

// Makes the repainted area the figure's invalid region until the end of the scope, because markers are clipped to that
// region. What is invalidated meanwhile is drawn at once, and not again with the next frame.
class InvalidRegionKept {
public:
    InvalidRegionKept(GObject_tag* figure, const ClipRegion* repainted) : figure_(figure) {
        if (const ClipRegion* region = gf_InvalidRegion(figure)) old_ = *region;
        if (!repainted) return;
        if (!old_) sf_InvalidRegion(figure, wm_CreateClipRegion(gf_window(figure)));
        *gf_InvalidRegion(figure) = *repainted;
    }
    ~InvalidRegionKept() {
        GObject_tag* figure = figure_.get();
        ClipRegion* region = gf_InvalidRegion(figure);
        if (!region) return;
        if (old_) {
            *region = *old_;
        } else {
            sf_InvalidRegion(figure, nullptr);
            wm_DestroyClipRegion(gf_window(figure), region);
        }
    }
    InvalidRegionKept(const InvalidRegionKept&) = delete;

private:
    ObjectRef figure_;
    std::optional<ClipRegion> old_;
};

// Returns false if the object has no handles.
bool drawSelectionHandlesNow(GObject_tag* object, Force force) {
    if (!object->selectionHandles) return false;
    const ObjectRef ref(object);
    // An update pass in the middle of projecting the handles would replace them.
    if (GObject_tag* axes = get_parent_axes(object)) updateAxisRenderData(axes);
    if (!ref || !object->selectionHandles || !object->visible || !goParentAxesContentsVisible(object)) return false;
    GObject_tag* figure = get_parent_figure(object);
    WinRec* window = gf_window(figure);
    zkrect place = computeSelectionHandleBounds(object->selectionHandles);
    if (place.left > place.right) return true;  // none of them has a pixel
    if (force == Force::yes) {
        // In the middle of a draw the region must grow by no more than this: nothing else has been erased.
        if (ClipRegion* invalid = gf_InvalidRegion(figure))
            invalid->add(place);
        else
            figureInvalidateRect(figure, &place);
        wm_SetClipRegion(window, gf_InvalidRegion(figure));
    }
    drawSelectionHandles(object->selectionHandles, window);
    guiUnionRect(&place, &object->pixelBounds, &object->bounds);  // PixelBounds stay those of the object itself
    return true;
}

void drawFaces(GObject_tag* object, const ClipRegion* clip) {
    std::vector<DepthSortEntry> faces;
    const ObjectRef ref(object);
    const TransformedPtr transformed = transformFaces(object, 0, faces);
    if (!ref) return;
    const zkrect bounds = drawnBounds(object);
    if (clip && !clip->meets(bounds)) return;
    ObjList own{object, transformed.get(), object->classId == LINE_object && lineHasOneColor(object)};
    sortFaces(faces, &own);

    std::optional<DrawModeScope> mode;
    if (object->eraseMode == ERASE_XOR) mode.emplace(object, DRAW_XOR);
    for (const DepthSortEntry& face : faces) {
        if (utIsInterruptPending() || !ref) return;
        object->methods->render(object, face.subobject, transformed.get(), nullptr);
    }
}

void drawWhole(GObject_tag* object, const ClipRegion* clip) {
    const ObjectRef ref(object);
    const TransformedPtr transformed(GO_GetTransformedData(object, 0, nullptr));
    if (!ref) return;
    const zkrect bounds = drawnBounds(object);
    if (!clip || clip->meets(bounds)) GO_DrawObject(object, wholeObject, transformed.get(), nullptr);
}

void drawAnimatedObject(GObject_tag* object, Force force) {
    GObject_tag* axes = get_parent_axes(object);
    WinRec* window = axes ? gf_window(get_parent_figure(axes)) : nullptr;
    if (!window || !axesDataOf(axes).contentsVisible) return;
    const AxesDataHold records(axes);
    AxisRenderData& data = *records->renderData;
    const ObjectRef ref(object);
    data.sortMode = childOrder(data, {{ref}});
    set_drawing_projection(records->projection);

    const ClipKept clipped(window);
    std::optional<ClipRegion> region;
    if (object->clipping) region.emplace().add(data.plotBoxRect);
    if (force == Force::no && clipped.region()) {
        if (region)
            region->intersect(*clipped.region());
        else
            region = *clipped.region();
    }
    const ClipRegion* clip = region ? &*region : nullptr;
    wm_SetClipRegion(window, clip);

    if (force == Force::yes) object->redrawRequested = true;
    // The pieces of a wide line overlap, and drawn with xor, they would cancel each other out.
    const bool isXorLine = object->classId == LINE_object && object->eraseMode == ERASE_XOR;
    if (data.sortMode == ORDER_BY_FACE && !isXorLine)
        drawFaces(object, clip);
    else
        drawWhole(object, clip);
    if (ref) {
        object->redrawRequested = false;
        drawSelectionHandlesNow(object, Force::no);
    }
    ws_FlushDriverQueue();
}

class OverlayWalk {
public:
    OverlayWalk(GObject_tag* figure, WhichAnimatedKids which)
        : figure_(figure), window_(gf_window(figure)), drawsAll_(which == ANIMATED_ALL) {}

    void drawAnimatedKids(GObject_tag* parent, const ClipRegion* clip) {
        GObject_tag* axes = parent->classId == AXES_object ? parent : get_parent_axes(parent);
        const std::vector<ObjectRef> children = childrenOf(parent);
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            if (*child) visit(*child, axes, clip);
    }

private:
    void visit(const ObjectRef& child, GObject_tag* axes, const ClipRegion* clip);
    void draw(GObject_tag* child, GObject_tag* axes, const ClipRegion* clip);
    bool isAnimated(const GObject_tag* child, const GObject_tag* axes) const {
        return axes && (drawsAll_ ? child->eraseMode != ERASE_NORMAL : child->eraseMode == ERASE_XOR);
    }

    GObject_tag* figure_;
    WinRec* window_;
    const bool drawsAll_;
};

void OverlayWalk::visit(const ObjectRef& child, GObject_tag* axes, const ClipRegion* clip) {
    GObject_tag* object = child.get();
    if (isMenuOrToolbarObject(object)) return;
    if (isContainerObject(object) && !object->visible) return;  // it hides all that lies in it
    if (isGroup(object)) {
        const AxesDataHold records(axes);
        const ObjectTransform transform(*records->renderData, object);
        return drawAnimatedKids(object, clip);
    }
    std::optional<InvalidRegionKept> invalid;
    std::optional<ClipKept> clipped;
    if (object->classId == AXES_object) {
        clip = clipped.emplace(window_).region();
        invalid.emplace(figure_, clip);
    }
    // Objects that are not animated have warned already, when they were drawn with the axes.
    if (GO_OkToRender(object, isAnimated(object, axes) ? CHECK_AND_WARN : CHECK_SILENTLY)) draw(object, axes, clip);
    if (child) drawAnimatedKids(child.get(), clip);
}

void OverlayWalk::draw(GObject_tag* object, GObject_tag* axes, const ClipRegion* clip) {
    // What was inverted outside the repainted area is still there: drawn once more, it would vanish.
    const bool isInverted = !isAnimated(object, axes) || object->eraseMode == ERASE_XOR;
    const Force force = object->redrawRequested || (drawsAll_ && !isInverted) ? Force::yes : Force::no;
    if (!isAnimated(object, axes)) {
        if (!object->selectionHandles) return;
        const ObjectRef ref(object);
        const ClipKept clipped(window_);
        if (drawSelectionHandlesNow(object, force)) GO_RequestRedraw(ref.get(), REDRAW_DONE);
        return;
    }
    drawAnimatedObject(object, force);
    wm_SetClipRegion(window_, clip);
}

}  // namespace
}  // namespace qv::axes

int renderAnimatedKids(GObject_tag* parent, WhichAnimatedKids which, const ClipRegion* clip) {
    GObject_tag* figure = get_parent_figure(parent);
    if (gf_window(figure)) qv::axes::OverlayWalk(figure, which).drawAnimatedKids(parent, clip);
    return 0;
}

void draw_animated_object_now(GObject_tag* object) {
    const qv::ObjectRef ref(object);
    const qv::axes::TransformsAbove transforms(object);
    if (ref) qv::axes::drawAnimatedObject(object, qv::axes::Force::yes);
}
