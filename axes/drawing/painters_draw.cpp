// An axes drawn into the figure's window: faces and decorations behind its children, the rest in front of
// them.
#include <optional>

#include "axes/axes_data.h"
#include "axes/axes_object.h"
#include "axes/drawing/children_painter.h"
#include "axes/drawing/decorations.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "include/internal/ui_containers.h"
#include "object_model/redraw.h"

namespace qv::axes {
namespace {

// One drawing of one axes. It keeps references into the axes' records, so the caller must hold
// those until run() returns, even if a listener deletes the axes meanwhile.
class PaintersDraw {
public:
    PaintersDraw(GObject_tag* object, GObject_tag* figure, void* passThrough)
        : object_(object),
          figure_(figure),
          window_(gf_window(figure)),
          axes_(axesDataOf(object)),
          data_(*axes_.renderData),
          isFlat_(axes_.dimension == 2),
          passThrough_(passThrough) {}

    void run();

private:
    void useClip();
    bool drawChildren();

    GObject_tag* object_;
    GObject_tag* figure_;
    WinRec* window_;
    AxesData& axes_;
    AxisRenderData& data_;
    const bool isFlat_;
    void* passThrough_;
    std::optional<ClipRegion> container_;  // the visible part of the container around the axes
};

// The container's visible part takes precedence over the figure's invalid region. run() calls this
// again after the children, so the decorations in front do not depend on the clip that those
// leave.
void PaintersDraw::useClip() { wm_SetClipRegion(window_, container_ ? &*container_ : gf_InvalidRegion(figure_)); }

bool PaintersDraw::drawChildren() {
    const WithoutTransforms none(data_.transforms);
    std::vector<DrawnChild> children = drawableChildren(object_);
    const ChildOrder order = childOrder(data_, children);
    // Stored before the test below, so sortMode is current even if the contents are hidden.
    data_.sortMode = order;
    // Hidden contents count as completely drawn; false would make run() leave out the decorations
    // in front.
    if (!axes_.contentsVisible) return true;

    ChildrenPainter painter(data_, figure_, container_ ? &*container_ : nullptr, passThrough_);
    if (order == ORDER_BY_FACE) return painter.drawFaceSorted(children);
    if (order == ORDER_BY_DEPTH) sortByDepth(data_, children);
    return painter.drawObjListBackToFront(children);
}

void PaintersDraw::run() {
    const utInterruptMode deferred(0);
    const ObjectRef ref(object_);
    growBoundsByLineWidth(data_);
    // New bounds reach listeners, and one of them may have deleted the axes.
    if (!ref) return;
    if (zkrect shown; getContainerClip(object_, &shown)) container_.emplace().add(shown);
    useClip();
    set_drawing_projection(axes_.projection);

    const auto surface = windowDecorationSurface(object_);
    const bool isOnTop = isFlat_ && axes_.layer == LAYER_TOP;
    // An invisible axes loses its faces and decorations, but its children are still drawn.
    if (object_->visible) {
        drawPlotBoxFaces(data_, *surface);
        if (!isOnTop) drawAxisDecorations(data_, *surface, DecorationLayer::behind);
    }
    const bool isComplete = drawChildren();
    // ref is tested before object_ is read, since the axes may be gone once the children are
    // drawn.
    if (!isComplete || !ref || !object_->visible) return;
    useClip();
    // This layer means the full set, here merely drawn late. A flat axes thus gets its decorations
    // once, before or after the children.
    if (isOnTop) drawAxisDecorations(data_, *surface, DecorationLayer::behind);
    if (!isFlat_) drawBoxAndGridLines(data_, *surface, BoxPass::front);
}

}  // namespace
}  // namespace qv::axes

int axes_Render(GObject_tag* axes, int, TransformedData*, void* passThrough) {
    GObject_tag* figure = get_parent_figure(axes);
    if (!gf_window(figure) || !get_axis_render_data(axes)->renderable) return 0;
    const AxesDataHold records(axes);  // drawing notifies listeners of new bounds
    const PassesHeld held;
    axesDataOf(axes).warnedOfNegativeData = false;
    qv::axes::PaintersDraw(axes, figure, passThrough).run();
    return 0;
}
