// An axes and its children, drawn into the figure's window from back to front.
#include <algorithm>
#include <cmath>
#include <optional>
#include <unordered_map>

#include "axes/axes_object.h"
#include "axes/axis_decorations.h"
#include "axes/child_order.h"
#include "figure/figure_services.h"
#include "object_model/redraw.h"
#include "platform/core/saturate.h"
#include "ui/ui_services.h"

namespace qv::axes {
namespace {

// Paints an axes in layers: the faces of the plot box, the decorations, the children, and last
// what has to lie in front of them. axes_Render runs one PaintersDraw, which sets the clip region
// and the projection and picks an order for the children; ChildrenPainter then draws them as whole
// objects or as single faces. The window's clip region is shared state, so PaintersDraw sets its
// own again once the children are done. Interrupts and deletions can happen between steps, which
// is why both are tested over and over.
class ChildrenPainter {
public:
    // Children are confined to the plot box, those with Clipping off to what is being repainted: the container, or
    // without one the figure's invalid region.
    ChildrenPainter(AxisRenderData& data, GObject_tag* figure, const ClipRegion* container, void* passThrough)
        : data_(data),
          figure_(figure),
          window_(gf_window(figure)),
          container_(container),
          passThrough_(passThrough) {
        plotBox_.add(data.plotBoxRect);
        // With no region to intersect, the whole plot box remains the clip.
        if (const ClipRegion* around = repainted()) plotBox_.intersect(*around);
    }

    // Both answer whether they came to the end: the user may interrupt them.
    bool drawWhole(const std::vector<DrawnChild>&);
    bool drawByFace(const std::vector<DrawnChild>&);

private:
    struct Faces;

    const ClipRegion* repainted() const { return container_ ? container_ : gf_InvalidRegion(figure_); }
    void repaintChanged(GObject_tag*);
    bool useClipOf(const GObject_tag*);
    void fill(GObject_tag* parent, Faces&);

    AxisRenderData& data_;
    GObject_tag* figure_;
    WinRec* window_;
    ClipRegion plotBox_;
    const ClipRegion* clip_ = nullptr;   // in force, and what it encloses; null after a change
    zkrect clipBox_ = {};
    const ClipRegion* container_;
    void* passThrough_;
};

// A changed object is drawn anew where it is now, and everything nearer has to follow.
void ChildrenPainter::repaintChanged(GObject_tag* object) {
    // Inside a container the clip is fixed beforehand, so nothing is added to it here.
    if (!object->redrawRequested || container_) return;
    zkrect place = drawnBounds(object);
    if (object->clipping) {
        if (!guiSectRect(&place, &data_.plotBoxRect, &place)) return;
        // Children drawn later use this region too, and so repaint whatever of theirs covers the
        // changed place.
        plotBox_.add(place);
    }
    figureInvalidateRect(figure_, &place);
    // plotBox_ may have grown at the same address, so comparing pointers would not show the
    // change. Null makes useClipOf set the region again.
    clip_ = nullptr;
}

// False when nothing of the object would show.
bool ChildrenPainter::useClipOf(const GObject_tag* object) {
    const ClipRegion* region = object->clipping ? &plotBox_ : repainted();
    // Consecutive objects with the same clip share one call to the window. A null region means no
    // clipping; it is never taken as already set, and everything then counts as showing.
    if (!region || region != clip_) {
        wm_SetClipRegion(window_, region);
        clip_ = region;
        if (region) clipBox_ = region->box();
    }
    const zkrect bounds = drawnBounds(object);
    return !region || (!region->empty() && guiSectRect(&bounds, &clipBox_));
}

bool ChildrenPainter::drawWhole(const std::vector<DrawnChild>& children) {
    bool isInterrupted = false;
    // The list starts with the nearest child, so it is walked from its end.
    for (auto child = children.rbegin(); child != children.rend() && !isInterrupted; ++child) {
        if (utIsInterruptPending()) return false;
        if (!child->object()) continue;
        const TransformedPtr transformed(GO_GetTransformedData(child->object(), -1, nullptr));
        // Computing the transformed data may have deleted the child.
        if (!child->object()) continue;
        repaintChanged(child->object());
        if (useClipOf(child->object())) GO_DrawObject(child->object(), -1, transformed.get(), passThrough_);
        // Remembered for the result: an interrupt during the last child must also return false, or
        // the caller would go on to draw the front parts.
        isInterrupted = utIsInterruptPending();
        GO_RequestRedraw(child->object(), 0);
    }
    return !isInterrupted;
}

// Every primitive of every child, in one list.
struct ChildrenPainter::Faces {
    std::vector<DrawnChild> children;
    std::vector<ObjList> objects;             // one for each child, like the two below
    std::vector<TransformedPtr> transformed;  // owns what the objects point at
    std::unordered_map<const GObject_tag*, int> places;
    std::vector<DepthSortEntry> entries;
    bool isInterrupted = false;

    // The arrays run in parallel: the third child has place 2 in children, objects and transformed
    // alike. transformed gets its full size at once, so add can fill it in any order.
    explicit Faces(const std::vector<DrawnChild>& drawable) : children(drawable), transformed(drawable.size()) {
        for (const DrawnChild& child : children) {
            places.emplace(child.object(), static_cast<int>(objects.size()));
            objects.push_back({child.object(), nullptr});
        }
    }
    // Runs on every way out of drawByFace, so the redraw requests are withdrawn even after an
    // interrupt. In drawWhole, children that were not reached keep theirs.
    ~Faces() {
        for (const DrawnChild& child : children)
            if (GObject_tag* object = child.object()) GO_RequestRedraw(object, 0);
    }
    Faces(const Faces&) = delete;

    // Each entry carries its place as objectIndex, which leads back to the object and its
    // transformed data.
    void add(int place) {
        transformed[place] = transformFaces(objects[place].object, place, entries);
        objects[place].transformedData = transformed[place].get();
    }
    void sort() {
        // objects holds plain pointers that do not notice a deletion, so entries of deleted
        // children have to go before the sort uses them.
        std::erase_if(entries, [this](const DepthSortEntry& e) { return !children[e.objectIndex].object(); });
        sortFaces(entries, objects.data());
    }
};

void ChildrenPainter::fill(GObject_tag* parent, Faces& faces) {
    if (utIsInterruptPending()) {
        faces.isInterrupted = true;
        return;
    }
    for (const ObjectRef& child : childrenOf(parent)) {
        if (!child) continue;
        if (child.get()->classId == TRANSFORM_object || child.get()->classId == GROUP_object) {
            // Stays in scope during the recursion, so nested groups are entered while the
            // transforms of the outer ones are still open.
            const ObjectTransform transform(data_, child.get());
            fill(child.get(), faces);
        } else if (auto place = faces.places.find(child.get()); place != faces.places.end()) {
            // Only children listed as drawable have a place; others are passed over.
            faces.add(place->second);
            if (child) repaintChanged(child.get());
        }
    }
}

bool ChildrenPainter::drawByFace(const std::vector<DrawnChild>& children) {
    Faces faces(children);
    fill(data_.axes, faces);
    if (faces.isInterrupted) return false;
    // By now fill has added the places of all changed children to the clip, so even the farthest
    // face is drawn with the full region.
    faces.sort();
    for (const DepthSortEntry& face : faces.entries) {
        if (utIsInterruptPending()) return false;
        GObject_tag* object = faces.children[face.objectIndex].object();
        if (!object) continue;
        if (useClipOf(object))
            GO_DrawObject(object, face.subobject, faces.objects[face.objectIndex].transformedData, passThrough_);
    }
    return true;
}

// Holds references into the private record, so the caller has to keep an AxesDataHold open while
// this runs.
class PaintersDraw {
public:
    PaintersDraw(GObject_tag* object, GObject_tag* figure, void* passThrough)
        : object_(object), figure_(figure), window_(gf_window(figure)), axes_(axesDataOf(object)), data_(*axes_.renderData),
          isFlat_(axes_.dimension == 2), passThrough_(passThrough) {}

    void run();

private:
    void growBounds();
    void useClip();
    bool drawChildren();

    GObject_tag* object_;
    GObject_tag* figure_;
    WinRec* window_;
    AxesData& axes_;
    AxisRenderData& data_;
    const bool isFlat_;
    void* passThrough_;
    std::optional<ClipRegion> container_;   // what shows of the container around the axes
};

// Wide lines reach beyond the place of the axes.
void PaintersDraw::growBounds() {
    if (!(axes_.lineWidth > 0.5)) return;
    // A width of 1.2 adds 2 on each side, so a top of 10 becomes 8. The cap keeps enormous widths
    // from overflowing the sums below.
    const int by = std::min(saturate<int>(std::ceil(axes_.lineWidth)), farthestPixel);
    const zkrect& r = data_.tickLabelExtents;   // not the bounds, which would grow with every frame
    const zkrect grown{r.top - by, r.left - by, r.bottom + by, r.right + by};
    sgo_bounds(object_, &grown);
}

void PaintersDraw::useClip() { wm_SetClipRegion(window_, container_ ? &*container_ : gf_InvalidRegion(figure_)); }

bool PaintersDraw::drawChildren() {
    const WithoutTransforms none(data_.transforms);
    std::vector<DrawnChild> children = drawableChildren(object_);
    const ChildOrder order = childOrder(data_, children);
    // Stored even if the contents are hidden and nothing is sorted.
    data_.sortMode = order;
    // Counts as complete, so the caller still draws the parts in front.
    if (!axes_.contentsVisible) return true;

    ChildrenPainter painter(data_, figure_, container_ ? &*container_ : nullptr, passThrough_);
    if (order == ORDER_BY_FACE) return painter.drawByFace(children);
    // With any other order the children are drawn as drawableChildren listed them.
    if (order == ORDER_BY_DEPTH) sortByDepth(data_, children);
    return painter.drawWhole(children);
}

void PaintersDraw::run() {
    const utInterruptMode deferred(0);
    const ObjectRef ref(object_);
    growBounds();
    if (!ref) return;
    GObject_tag* parent = ggo_parent(object_);
    if (parent == figure_) {
        if (object_->redrawRequested) figureInvalidateRect(figure_, &object_->bounds);
    } else if (const zkrect* inner = getUiContainerInnerPixelPosition(parent)) {
        // The container may itself be partly hidden by those around it, so its inner area is cut
        // to theirs. If it reports no area, container_ stays empty and the figure's invalid region
        // serves as the clip.
        zkrect shown = *inner;
        clipRectToUiContainers(parent, &shown);
        container_.emplace().add(shown);
    }
    useClip();
    set_drawing_projection(axes_.projection);

    const auto surface = windowDecorationSurface(object_);
    // In a flat view with layer 0 the decorations wait until the children are drawn, and so end up
    // above them.
    const bool isOnTop = isFlat_ && axes_.layer == 0;
    if (object_->visible) {
        drawPlotBoxFaces(data_, *surface);
        if (!isOnTop) drawAxisDecorations(data_, *surface, DecorationLayer::behind);
    }
    const bool isComplete = drawChildren();
    // The reference is tested before visible is read, since drawing the children may have deleted
    // the axes.
    if (!isComplete || !ref || !object_->visible) return;
    // The children have left their own clip region in force.
    useClip();
    if (isOnTop) drawAxisDecorations(data_, *surface, DecorationLayer::behind);
    if (!isFlat_) drawFrontBoxEdges(data_, *surface);
}

}  // namespace
}  // namespace qv::axes

int axes_Render(GObject_tag* axes, int, TransformedData*, void* passThrough) {
    GObject_tag* figure = get_parent_figure(axes);
    if (!gf_window(figure) || !get_axis_render_data(axes)->renderable) return 0;
    const AxesDataHold records(axes);   // drawing tells listeners of new bounds
    qv::axes::PaintersDraw(axes, figure, passThrough).run();
    return 0;
}
