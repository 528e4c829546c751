// The part of a page that a figure or an axes really draws on.
#include <algorithm>

#include "figure/print/print_proxy.h"
#include "include/axes.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "platform/core/saturate.h"

using qv::truncatedRect;

namespace {

// In units of the page, not pixels: getContentBounds multiplies it by the scale, so that 2 pixels
// per unit give 8 spare pixels.
constexpr double spareUnits = 4;  // above and to the right, where the last pixels of lines fall

bool isOneOf(const GObject_tag* object, std::initializer_list<int> classes) {
    return std::ranges::find(classes, object->classId) != classes.end();
}

// Unlike guiSectRect, this keeps the edges of a result that has no area.
zkrect limitedTo(const zkrect& r, const zkrect& limit) {
    return {std::max(r.top, limit.top), std::max(r.left, limit.left), std::min(r.bottom, limit.bottom),
            std::min(r.right, limit.right)};
}

// Unites the rectangles of the visible objects below a figure or an axes. An instance is good for
// one call of of(), as bounds_ only grows. An axes has to be visited before its children, because
// they are cut to the clipBox_ that its visit leaves behind.
class ContentBounds {
public:
    explicit ContentBounds(GObject_tag* figure) : window_(gf_window(figure)), all_(figure->bounds) {}

    zkrect of(GObject_tag* object) {
        // The figure's own bounds are all_; adding them would make the union the whole figure at
        // once.
        if (object->classId != FIGURE_object) add(object);
        const auto addEach = [](GObject_tag* each, void* self, void*) { static_cast<ContentBounds*>(self)->add(each); };
        to_all_in_family_tree(object, addEach, this, nullptr);
        return limitedTo(bounds_, all_);
    }

private:
    int markerMargin(GObject_tag* object) const {
        if (!isOneOf(object, {LINE_object, SURFACE_object, PATCH_object})) return 0;
        if (goGetInt(object, "Marker") == MARKER_NONE) return 0;
        // Half a marker can hang over the edge of the clip box. At 2 pixels per point, a
        // MarkerSize of 6 gives (12 + 1) * 0.5 = 6.5 before the conversion.
        const double margin = (wm_PixelsPerPoint(window_) * goGetDouble(object, "MarkerSize") + 1) * 0.5;
        return std::min(qv::saturate<int>(margin), farthestPixel);
    }

    zkrect drawnRect(GObject_tag* object) {
        const zkrect own = object->bounds;
        if (object->classId == AXES_object) clipBox_ = object->visible ? own : *get_axis_smallbounds(object);
        if (isOneOf(object, {FIGURE_object, AXES_object}) || !object->clipping) return own;
        if (isOneOf(object,
                    {LIGHT_object, ROOT_object, UIMENU_object, UICONTROL_object, UICONTEXTMENU_object, UITOOLBAR_object,
                     UIPUSHTOOL_object, UITOGGLETOOL_object, UISPLITTOOL_object, UITOGGLESPLITTOOL_object}))
            return {};
        // With clipBox_.left at 50 and a margin of 6, a line whose own left edge is 40 counts from
        // 44 on.
        const int m = markerMargin(object);
        return limitedTo({clipBox_.top - m, clipBox_.left - m, clipBox_.bottom + m, clipBox_.right + m}, own);
    }

    void add(GObject_tag* object) {
        // Comes before the test of visible: an invisible axes adds nothing, but must still set
        // clipBox_ for its children.
        const zkrect r = drawnRect(object);
        // The empty result of drawnRect has zeros here. If it were united, its top and left would
        // pull the bounds to 0, 0.
        if (!object->visible || r.right == 0 || r.bottom == 0) return;
        bounds_ = {std::min(bounds_.top, r.top), std::min(bounds_.left, r.left), std::max(bounds_.bottom, r.bottom),
                   std::max(bounds_.right, r.right)};
    }

    WinRec* window_;
    zkrect all_;
    zkrect bounds_ = {all_.bottom, all_.right, all_.top, all_.left};  // inside out, so that the first one replaces it
    zkrect clipBox_{};                                                // of the axes that was visited last
};

// Pixels count downwards and the page upwards, hence p.top - b.top / s. At s = 2 and p.left = 100,
// pixels 20 to 220 across become 110 to 210. In landscape the figure's x axis runs up the page, in
// rotated down.
zkrect placedOnPage(const zkrect& b, double s, int orientation, const zkrect& p) {
    switch (orientation) {
        case hardcopy::landscape:
            return truncatedRect(p.left + b.top / s, p.bottom + b.right / s, p.left + b.bottom / s,
                                 p.bottom + b.left / s);
        case hardcopy::rotated:
            return truncatedRect(p.right - b.bottom / s, p.top - b.left / s, p.right - b.top / s, p.top - b.right / s);
        default:
            return truncatedRect(p.left + b.left / s, p.top - b.top / s, p.left + b.right / s, p.top - b.bottom / s);
    }
}

}  // namespace

// On entry, page is where the whole figure lies; on return, where its content lies. The scale is
// in pixels per page unit and must not be 0, since placedOnPage divides by it.
void qv::FigureDocumentProxy::getContentBounds(bool loose, double (*scaleOf)(WinRec*), int orientation, zkrect* page,
                                               zkrect* pixels) {
    const double scale = scaleOf(getWindow());
    *pixels = loose ? figure()->bounds : ContentBounds(figure()).of(getObject());
    if (!loose) {
        const int spare = saturate<int16_t>(spareUnits * scale);
        pixels->top -= spare;
        pixels->right += spare;
    }
    *page = placedOnPage(*pixels, scale, orientation, *page);
}
