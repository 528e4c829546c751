// The hit test of lines.
#include <algorithm>
#include <optional>

#include "axes/axes_data.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "platform/geometry/curve.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/line/line_object.h"
#include "plot_objects/line/line_points.h"

using gui_objects::Rectangle2i;

namespace {

Rectangle2i rectangleOf(const zkrect& r) {
    Rectangle2i made;
    made.left = r.left;
    made.top = r.top;
    made.right = r.right;
    made.bottom = r.bottom;
    return made;
}

// Answers the questions of the general curve test for one line. Usually the points are transformed
// from the data when the test asks for them. Under perspective the constructor does this
// beforehand, because cutting at the camera can change their number, and the answers then come
// from the stored result. It borrows the object and its record and lives for one test only.
class QvCurveDescriptor : public gui_objects::CurveDescriptor {
public:
    QvCurveDescriptor(GObject_tag* object, LineData& line)
        : object_(object), line_(line), axes_(get_parent_axes(object)), window_(gf_window(get_parent_figure(object))) {
        if (axesDataOf(axes_).projection == PROJECTION_PERSPECTIVE) cutAtCamera();
    }

    Rectangle2i getBounds() override { return rectangleOf(object_->bounds); }
    bool isClipped() override { return object_->clipping; }
    Rectangle2i getClipRect() override { return rectangleOf(*get_axis_smallbounds(axes_)); }
    void transformPoints(Real_point3* out, int n) override {
        // This asks whether a cut was made, not whether it left any points. A line wholly behind
        // the camera has a count of zero and must not fall back to its raw data.
        if (cutCount_)
            std::copy_n(cut_.points, n, out);
        else
            gs_data_to_pixel(line_.x->data, line_.y->data, line_.zValues(), axes_, out, n);
    }
    int getTolerance() override {
        // Half the width in pixels, plus one to make fine lines easier to hit. Line width 3 at 4/3
        // pixels per point gives 2 + 1 = 3.
        const int reach = qv::saturate<int>(wm_PixelsPerPoint(window_) * line_.lineWidth * 0.5 + 1);
        return std::min(reach, farthestPixel);
    }
    bool hasXData() override { return line_.x->count > 0; }
    bool hasYData() override { return line_.y->count > 0; }
    int getPointCount() override { return cutCount_.value_or(line_.x->count); }
    // The test leaves this result on the object itself, beside the answer it returns.
    void setHitDepth(double depth) override { object_->hitDepth = depth; }
    bool hasNoLine() override { return line_.lineStyle == LINE_NONE; }
    bool hasNoMarkers() override { return line_.marker == MARKER_NONE; }
    bool isInMarkerTerritory(const Spoint2& centre, const Spoint2& test) override {
        return geoIsPtInMarkerTerritory(window_, centre, line_.marker, qv::saturate<int16_t>(line_.markerSize),
                                        qv::saturate<int>(line_.lineWidth), test);
    }

private:
    void cutAtCamera() {
        double bounds[4];
        constexpr const zkrect* noClip = nullptr;
        // All points are kept, since each may carry a marker that can be hit. Clipping is left to
        // the test, which asks for the clip rectangle separately.
        constexpr bool leavesOutPoints = false;
        cutCount_ = transformPointsToPixels(line_.x->data, line_.y->data, line_.zValues(), axes_, cut_, line_.x->count,
                                            bounds, noClip, leavesOutPoints, &cut_.capacity, 0);
    }

    GObject_tag* object_;
    LineData& line_;
    GObject_tag* axes_;
    WinRec* window_;
    qv::line::PointBuffers cut_;  // under perspective, the part of the line in front of the camera
    std::optional<int> cutCount_;
};

}  // namespace

// A line with inconsistent data is not drawn, so it is not hit either.
bool qv::line::isInRect(GObject_tag* object, const zkrect* rect) {
    // This comes first because the descriptor uses the axes without checking it, already in its
    // constructor.
    if (!plot::axesWithCurrentBounds(object)) return false;
    LineData* line = lineDataOf(object);
    if (!line || !line->isConsistent()) return false;
    QvCurveDescriptor curve(object, *line);
    return gui_objects::isCurveInRectangle(curve, rectangleOf(*rect));
}
