// Finds the area that changes make necessary to repaint, before the first pixel is drawn. If the area grew during the
// drawing, texts would be drawn over themselves, and their soft edges would turn bolder each time.
#include <algorithm>
#include <optional>
#include <utility>

#include "axes/axes_object.h"
#include "axes/drawing/child_order.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "object_model/redraw.h"

namespace qv::axes {
namespace {

bool covers(const ClipRegion& region, const zkrect& place) {
    ClipRegion common;
    common.add(place);
    common.intersect(region);
    const auto& parts = common.rectangles();
    return parts.size() == 1 && guiAreRectsSameSize(&parts.front(), &place);
}

class ChangedPlaces {
public:
    ChangedPlaces(AxisRenderData& data, GObject_tag* figure) : data_(data), figure_(figure) {
        wm_GetDrawableRect(gf_window(figure), &window_);
    }

    void addAllOf(GObject_tag* axes) {
        if (isKnown(window_)) return;
        const ObjectRef ref(axes);
        addBelow(axes);
        if (ref && figure_) addSorted(axes);
    }

private:
    bool isKnown(const zkrect& place) const {
        const ClipRegion* known = gf_InvalidRegion(figure_.get());
        return !known || covers(*known, place);
    }

    void addBelow(GObject_tag* parent) {
        std::vector<ObjectRef> children;
        forEachChild(parent, [&children](GObject_tag* child) {
            if (child->redrawRequested || firstChild(child)) children.push_back(ObjectRef(child));
        });
        for (const ObjectRef& child : children) {
            if (!figure_) return;  // a listener has moved the axes away and deleted the figure
            if (!child || !GO_OkToRender(child.get(), CHECK_SILENTLY)) continue;
            if (IsClassGraphicalComponent(child.get()->classId)) add(child);
            if (!child) continue;
            const ObjectTransform transform(data_, child.get());
            addBelow(child.get());
        }
    }

    const zkrect& reachOf(GObject_tag* object) const {
        return object->clipping && !hasMarkers(object) ? data_.plotBoxRect : window_;
    }

    // When the painters sort the faces of all objects, each change may reverse the order of two others far away.
    void addSorted(GObject_tag* axes) {
        if (data_.sortMode != ORDER_BY_FACE || get_figure_CurrentRenderer(figure_.get()) != ENGINE_PAINTERS) return;
        std::optional<zkrect> all;
        forEachDrawn(axes, [&](GObject_tag* object) {
            zkrect place = drawnBounds(object);
            if (!guiSectRect(&place, &reachOf(object), &place)) return;
            if (all) guiUnionRect(&*all, &place, &place);
            all = place;
        });
        const ClipRegion* known = gf_InvalidRegion(figure_.get());
        if (all && known && known->meets(*all)) figureInvalidateRect(figure_.get(), &*all);
    }
    template <class Visit>
    static void forEachDrawn(GObject_tag* parent, const Visit& visit) {
        forEachChild(parent, [&](GObject_tag* child) {
            if (!child->visible) return;
            if (IsClassGraphicalComponent(child->classId)) visit(child);
            forEachDrawn(child, visit);
        });
    }

    void add(const ObjectRef& child) {
        GObject_tag* object = child.get();
        if (!object->redrawRequested || object->eraseMode == ERASE_XOR) return;
        const zkrect& reach = reachOf(object);
        if (isKnown(reach)) return;  // saves transforming the object
        GO_TransformObject(object);
        if (!child || !figure_) return;
        zkrect place = drawnBounds(object);
        if (guiSectRect(&place, &reach, &place)) figureInvalidateRect(figure_.get(), &place);
    }

    AxisRenderData& data_;
    const ObjectRef figure_;
    zkrect window_;
};

DataPlace placeOf(const AxisRenderData& data) {
    DataPlace now;
    std::copy_n(data.renderLimits[0], 2 * limitCount, now.limits[0]);
    std::copy_n(data.transforms.normRender.getPointer(), 16, now.toPixels);
    now.plotBox = data.plotBoxRect;
    return now;
}

// Repaints the whole figure if the data have moved since the last drawing. That happens when limits follow a change
// for which only one object was to be repainted. Call it once for each drawing.
void invalidateMovedContents(GObject_tag* axes) {
    AxisRenderData& data = *axesDataOf(axes).renderData;
    const DataPlace now = placeOf(data);
    GObject_tag* figure = get_parent_figure(axes);
    if (std::exchange(data.drawnPlace, now) == now || axes->redrawRequested || !gf_InvalidRegion(figure)) return;
    zkrect all;
    wm_GetDrawableRect(gf_window(figure), &all);
    figureInvalidateRect(figure, &all);
}

}  // namespace
}  // namespace qv::axes

void invalidateNewPlaces(GObject_tag* axes) {
    const qv::ObjectRef ref(axes), figure(get_parent_figure(axes));
    const AxesDataHold records(axes);
    AxisRenderData& data = *records->renderData;
    if (!data.renderable) return;
    qv::axes::invalidateMovedContents(axes);
    if (!gf_InvalidRegion(figure.get())) return;  // without a region everything is repainted
    const PassesHeld held;
    qv::axes::growBoundsByLineWidth(data);
    if (!ref || !figure) return;  // a listener may delete either
    const zkrect place = qv::drawnBounds(axes);
    if (axes->redrawRequested) figureInvalidateRect(figure.get(), &place);
    if (!records->contentsVisible) return;
    const qv::axes::WithoutTransforms none(data.transforms);
    qv::axes::ChangedPlaces(data, figure.get()).addAllOf(axes);
}

bool haveContentsMoved(GObject_tag* axes) {
    const AxisRenderData& data = *axesDataOf(axes).renderData;
    return data.drawnPlace != qv::axes::placeOf(data);
}
