// The children of an axes in the figure's window, from back to front.
#pragma once

#include "axes/drawing/child_order.h"
#include "include/internal/figure_services.h"

namespace qv::axes {

class ChildrenPainter {
public:
    // Children are confined to the plot box, those with Clipping off to what is being repainted: the
    // container, or without one the figure's invalid region.
    ChildrenPainter(AxisRenderData& data, GObject_tag* figure, const ClipRegion* container, void* passThrough)
        : data_(data), figure_(figure), window_(gf_window(figure)), container_(container), passThrough_(passThrough) {
        plotBox_.add(data.plotBoxRect);
        if (const ClipRegion* around = repainted()) plotBox_.intersect(*around);
    }

    // Both return false if the user interrupted them.
    bool drawObjListBackToFront(const std::vector<DrawnChild>&);
    bool drawFaceSorted(const std::vector<DrawnChild>&);

private:
    struct Faces;

    const ClipRegion* repainted() const { return container_ ? container_ : gf_InvalidRegion(figure_); }
    bool useClipOf(GObject_tag*);
    void fillDepthSortEntries(GObject_tag* parent, Faces&);

    AxisRenderData& data_;
    GObject_tag* figure_;
    WinRec* window_;
    ClipRegion plotBox_;
    const ClipRegion* clip_ = nullptr;  // the region in force; clipBox_ encloses it
    zkrect clipBox_ = {};
    const ClipRegion* container_;
    void* passThrough_;
};

}  // namespace qv::axes
