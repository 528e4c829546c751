// Projects lines and draws them, into the figure's window or into the depth buffer.
#include <cmath>
#include <utility>

#include "axes/update_steps.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/painters_records.h"
#include "include/internal/plot_services.h"
#include "include/internal/render_services.h"
#include "include/internal/selection_handles.h"
#include "object_model/redraw.h"
#include "object_model/values/device_pixels.h"
#include "platform/window/drawing/clip_kept.h"
#include "plot_objects/common/alpha_data.h"
#include "plot_objects/common/depth_cuts.h"
#include "plot_objects/common/markers.h"
#include "plot_objects/common/render_buffer_state.h"
#include "plot_objects/line/line_object.h"
#include "plot_objects/line/line_points.h"

namespace qv::line {
namespace {

using plot::isBreak;
using plot::PixelPoints;

// Pixels by which markers, selection handles and wide lines reach beyond the points.
double drawnMargin(GObject_tag* object, const LineData& line, double pixelsPerPoint) {
    // The margin is in pixels and generous, since it takes the whole marker size although a marker
    // reaches only half of it to each side. At 4/3 pixels per point, marker size 6 gives 6 * 4/3 +
    // 1 = 9, and line width 2 adds 2 * 4/3 + 1, so the result is about 12.7.
    double margin = line.marker == MARKER_NONE ? 0 : line.markerSize * pixelsPerPoint + 1;
    // Handles and markers are centred on the same points, so the larger one covers the other and
    // their sizes are not added.
    if (object->selectionHandles) margin = std::max<double>(margin, getSelectionHandleSize(object->selectionHandles));
    if (line.lineWidth > 1) margin += line.lineWidth * pixelsPerPoint + 1;
    return margin;
}

zkrect boundsWithMargin(const double points[4], double margin) {
    // The order is left, top, right, bottom. The extra 1 on the right and at the bottom keeps a
    // lone point from giving an empty rectangle: a point at (10, 20) without margin becomes 10,
    // 20, 11, 21.
    const double grown[4] = {points[0] - margin, points[1] - margin, points[2] + margin + 1, points[3] + margin + 1};
    zkrect bounds;
    RealRect_to_Rect(&bounds, grown);
    return bounds;
}

bool isEmpty(const zkrect& r) { return r.right <= r.left || r.bottom <= r.top; }

// Without them a fine line would have no dashes, because each segment would begin with the same gap.
std::vector<int> dashOffsetsOf(PixelPoints points) {
    // Each offset is the way from the start of the run to that point, in pixels. For (0,0), (3,1),
    // (3,6), a break and (9,9) the result is 0, 3, 8, 0, 0. There is one entry for every point,
    // breaks included, so that drawFrom can use the index of a point directly.
    std::vector<int> offsets;
    int before = 0;
    for (size_t k = 0; k < points.size(); ++k) {
        offsets.push_back(before);
        if (k + 1 == points.size() || isBreak(points[k]) || isBreak(points[k + 1])) {
            before = 0;
            continue;
        }
        // Both ends become whole pixels before the subtraction, so two segments that share a point
        // agree on where it lies. The longer of the two ways counts, which is the number of steps
        // of a line drawn pixel by pixel.
        const auto way = [](double from, double to) { return std::abs(saturate<int>(to) - saturate<int>(from)); };
        before += std::max(way(points[k].x, points[k + 1].x), way(points[k].y, points[k + 1].y));
    }
    return offsets;
}

// The caller owns the record. It owns the two blocks too, unless they are kept in the line's cache.
LinePoints* newLinePoints(PointBuffers& buffers, int count, bool isKept, double width, double markerReach) {
    auto* made = new (dqMalloc(sizeof(LinePoints)))
        LinePoints{{buffers.points, buffers.indices, isKept}, count, width, markerReach};
    // Without a cache the record takes over the blocks, so the local buffers must let go of them.
    // With a cache the buffers keep their pointers, and the next transform can continue in them.
    if (!isKept) buffers.points = nullptr, buffers.indices = nullptr;
    return made;
}

}  // namespace

TransformedData* transform(GObject_tag* object, int objectIndex, DepthSortEntry* entries) {
    // Read this before anything else: the update below can run listeners, and the end of this
    // method overwrites the count with the number of transformed points.
    const int room = object->primitiveCount;  // the number of entries that the caller allocated
    const ObjectRef ref(object);
    GObject_tag* axes = get_parent_axes(object);
    // The reference tells whether the object survived the listeners. The line's record is
    // therefore fetched only after this test.
    if (!axes || updateAxisRenderData(axes) || !ref) return nullptr;  // the update runs listeners
    LineData& line = *lineDataOf(object);
    GObject_tag* figure = get_parent_figure(object);
    if (!figure || !line.isConsistent()) return nullptr;

    PointBuffers own;
    LinePointCache* cache = line.cache.get();
    // A line with a cache continues in its kept buffers from the first new sample. Any other line
    // fills buffers of its own, which pass to the result.
    PointBuffers& buffers = cache ? cache->buffers : own;
    const int first = cache ? cache->firstIndex : 0;
    double points[4];
    // Points may be left out only if there are no markers, since each marker needs its own point.
    // Without clipping to the axes, the figure's bounds still limit the line. The number of points
    // can differ from the number of samples, because clipping inserts points.
    const int count = transformPointsToPixels(line.x->data, line.y->data, line.zValues(), axes, buffers, line.x->count,
                                              points, object->clipping ? get_axis_smallbounds(axes) : &figure->bounds,
                                              line.marker == MARKER_NONE, &buffers.capacity, first);

    const double pixelsPerPoint = wm_PixelsPerPoint(gf_window(figure));
    const double margin = drawnMargin(object, line, pixelsPerPoint);
    // Kept for get_line_marker_margin, through which the class reports how far the line draws
    // beyond its points.
    line.drawnMargin = std::min(saturate<int>(margin), farthestPixel);
    zkrect bounds = boundsWithMargin(points, margin);
    // What was drawn before the first new sample stays on the screen.
    if (first > 0 && !isEmpty(object->bounds)) {
        if (isEmpty(bounds))
            bounds = object->bounds;
        else
            guiUnionRect(&bounds, &object->bounds, &bounds);
    }
    const double width = line.lineWidth * pixelsPerPoint;
    // Half the marker plus half the width of its edge. Marker size 6 and line width 1 at 4/3
    // pixels per point give (8 + 1.33) / 2, about 4.67 pixels.
    const double markerReach = line.marker == MARKER_NONE ? 0 : (line.markerSize * pixelsPerPoint + width) / 2;
    const double reach = std::max(markerReach, width / 2);
    // Each entry stands for the segment from point k to the next one and is keyed by the larger x
    // of the two, plus the reach. Ends at x = 10 and x = 30 with a reach of 4.67 give 34.67. The
    // last point, and every point of a line without a style, stands alone. The limit by room is
    // needed because there can be more points than the caller allocated entries for.
    for (int k = 0; entries && k < std::min(count, room); ++k) {
        const int next = line.lineStyle == LINE_NONE ? k : std::min(k + 1, count - 1);
        entries[k] = {objectIndex, std::max(buffers.points[k].x, buffers.points[next].x) + reach, k};
    }
    // Offsets from an earlier transform would not fit the new points, so they go even if no new
    // ones are made. New ones are needed only when segments are drawn one by one; drawAll passes
    // whole runs and sets no dash start.
    line.dashOffsets.clear();
    if (entries && line.lineStyle != LINE_SOLID && line.lineStyle != LINE_NONE)
        line.dashOffsets = dashOffsetsOf({buffers.points, static_cast<size_t>(count)});
    // From here on the count means transformed points, breaks included. A change of the data sets
    // it back to the number of samples.
    object->primitiveCount = count;
    // The smart pointer holds the result while the listeners of the bounds run. Setting the bounds
    // comes last, so nothing below depends on what those listeners do to the line.
    qv::TransformedPtr result(newLinePoints(buffers, count, cache != nullptr, width, markerReach));
    sgo_bounds(object, &bounds);  // notifies listeners
    return result.release();
}

// Returns the segment from a point to the next one, with the marker at its start. If there is no line, or one end is a
// break or missing, it returns one point alone.
DepthSortPolygon* outlineOf(GObject_tag* object, int point, TransformedData* data) {
    const PixelPoints points = LinePoints::of(data);
    const auto has = [&](int i) { return i >= 0 && static_cast<size_t>(i) < points.size() && !isBreak(points[i]); };
    const bool hasLine = lineDataOf(object) && lineDataOf(object)->lineStyle != LINE_NONE;
    // If points 4 and 5 are both present, point 4 gives both. If 4 is a break and 5 is present, it
    // gives 5 alone. Without a line only the point itself counts, and if that is a break the
    // result is null.
    const int first = has(point) ? point : point + 1, count = has(point) + (hasLine && has(point + 1));
    if (count == 0) return nullptr;
    const auto& drawn = *static_cast<const LinePoints*>(data);
    DepthSortPolygon* outline = plot::newOutline(points.subspan(first, count));
    outline->width = hasLine ? drawn.width : 0;
    // The mark is a square around the point with twice the reach as its side. The marker at the
    // far end belongs to the next segment, so it is left out here.
    if (const double reach = drawn.markerReach; reach > 0 && has(point)) {
        const Real_point3& at = points[point];
        outline->mark = {at.x - reach, at.y - reach, at.x + reach, at.y + reach};
    }
    return outline;
}

// ---- In the window ----

namespace {

// Sets the window up for one line, draws it, and takes the marker settings back when it goes out
// of scope. It is used either for the whole line with drawAll or for one segment with drawFrom. It
// borrows the object, the window and the transformed points, so all of them must outlive it. It
// cannot be copied, because the destructor of a copy would reset the window while the first is
// still drawing.
class LinePainter {
public:
    LinePainter(GObject_tag* object, WinRec* window, const TransformedData* data)
        : object_(object),
          line_(*lineDataOf(object)),
          window_(window),
          points_(LinePoints::of(data)),
          indices_(static_cast<const int32_t*>(data->second)),
          hasMarkers_(line_.marker != MARKER_NONE) {
        wm_SetFGColorPtr(window_, line_.color.get());
        wm_SetLineType(window_, line_.lineStyle);
        wm_SetLineWidth(window_, line_.lineWidth);
        if (!hasMarkers_) return;
        bool isFlat;
        wm_SetLineMarker(window_, line_.marker);
        wm_SetMarkerSize(window_, line_.markerSize);
        wm_SetLineMarkerFillColor(window_, get_marker_face_colour(object_, &isFlat));
        wm_SetLineMarkerFrameColor(window_, get_marker_edge_colour(object_, &isFlat));
    }
    ~LinePainter() {
        // Otherwise the next object drawn in this window could inherit the markers of this line.
        wm_SetLineMarker(window_, MARKER_NONE);
        wm_SetLineMarkerFillColor(window_, nullptr);
        wm_SetLineMarkerFrameColor(window_, nullptr);
    }
    LinePainter(const LinePainter&) = delete;

    void drawAll() {
        // The markers of a run come after its line and so lie on top of it. The index of the run's
        // first point goes along because the sample indices are counted over all points, not
        // within the run.
        plot::forEachRun(points_, [&](size_t first, PixelPoints run) {
            if (line_.lineStyle != LINE_NONE) drawLine(run);
            if (hasMarkers_) drawMarkers(first, run);
        });
    }
    void drawFrom(size_t point) {
        if (point >= points_.size() || isBreak(points_[point])) return;
        const bool hasNext = point + 1 < points_.size() && !isBreak(points_[point + 1]);
        // The last point of a run draws no segment, since the point before it already did. In a
        // run of three, the first two draw one segment each and the third only its marker. A point
        // with no neighbour on either side is drawn as a dot.
        const bool isAlone = !hasNext && (point == 0 || isBreak(points_[point - 1]));
        // The list is empty for solid lines, so the size has to be tested first.
        if (point < line_.dashOffsets.size()) wm_SetDashStart(window_, line_.dashOffsets[point]);
        // The point is passed twice so that drawLine takes the branch for lines, which uses the
        // line's width, and not the one for a single dot.
        if (hasNext && hasJoin(point)) drawLine(std::array{points_[point], points_[point]});
        if ((hasNext || isAlone) && line_.lineStyle != LINE_NONE) drawLine(points_.subspan(point, hasNext ? 2 : 1));
        if (hasMarkers_) drawMarkers(point, points_.subspan(point, 1));
    }

private:
    // Wide segments have a notch between them unless one draws a disc at the corner. It reaches no farther than half
    // the width, as the order of the segments allows for. On a page, where lines are antialiased, a gap shows between
    // any two.
    bool hasJoin(size_t point) const {
        if (line_.lineStyle != LINE_SOLID || point == 0 || isBreak(points_[point - 1])) return false;
        // Below four pixels the notch is ignored on the screen. At 4/3 pixels per point, line
        // width 3 gives 4 pixels and gets a join, while width 2 gives 2.67 and gets none.
        return line_.lineWidth * wm_PixelsPerPoint(window_) >= 4 || devicePixelsPerPixel(window_) > 1;
    }
    void drawLine(PixelPoints run) {
        if (run.size() > 1)
            wm_PolyLineRP3(window_, run.data(), static_cast<int>(run.size()));
        else
            wm_Point(window_, saturate<int>(run[0].x), saturate<int>(run[0].y));
    }
    void drawMarkers(size_t first, PixelPoints run);

    GObject_tag* object_;
    const LineData& line_;
    WinRec* window_;
    const PixelPoints points_;
    const int32_t* indices_;
    const bool hasMarkers_;
};

// Points that clipping inserted and points outside the plot box have no marker.
void LinePainter::drawMarkers(size_t first, PixelPoints run) {
    const ClipKept kept(window_);
    const zkrect* box = object_->clipping ? get_axis_smallbounds(get_parent_axes(object_)) : nullptr;
    clipForMarkers(window_, object_);
    // The place of a point is worked out from its address, so this must be called with elements of
    // the run itself and never with copies. Without clipping there is no box and only inserted
    // points are refused. With a right edge at 200, a centre at 201 still gets its marker and one
    // at 201.5 does not.
    const auto hasMarker = [&](const Real_point3& p) {
        if (indices_[first + static_cast<size_t>(&p - run.data())] == plot::noDataIndex) return false;
        return !box || (p.x >= box->left && p.x <= box->right + 1 && p.y >= box->top && p.y <= box->bottom + 1);
    };
    const Real_point3 *start = run.data(), *const end = start + run.size();
    // Neighbouring points with markers go to the window in one call. If only the third of four
    // points has none, there are two calls, with two markers and one. The loop advances every
    // time, because each group holds at least the point it began with.
    while ((start = std::find_if(start, end, hasMarker)) != end) {
        const Real_point3* last = std::find_if_not(start, end, hasMarker);
        wm_DrawMarkers(window_, start, static_cast<int>(last - start));
        start = last;
    }
}

}  // namespace

// A negative point asks for the whole line, any other for the segment that begins there. The
// second form serves the sorted drawing, where segments of several objects can alternate.
int paint(GObject_tag* object, int point, TransformedData* data, void*) {
    WinRec* window = gf_window(get_parent_figure(object));
    if (!window || !lineDataOf(object) || LinePoints::of(data).empty()) return 0;
    LinePainter painter(object, window, data);
    if (point < 0)
        painter.drawAll();
    else
        painter.drawFrom(static_cast<size_t>(point));
    return 0;
}

// ---- In the depth buffer ----

// Of the screen. On a page they cover several.
static void drawPixel(RenderBuffer* buffer, const TriVertex& at, const double* rgb) {
    // With four device pixels to a screen pixel, this draws a line from x to x + 3 that is four
    // wide, so the dot covers a block of four by four. With a size of one a single point is
    // enough.
    const auto size = saturate<int16_t>(std::round(devicePixelsPerPixel(buffer->window)));
    const TriVertex end = {at.x + size - 1, at.y, at.z};
    if (size > 1)
        buffer->drawLineFlat(buffer, &at, &end, rgb, size);
    else
        buffer->drawPoint(buffer, &at, rgb);
}

int drawIntoBuffer(GObject_tag* object, TransformedData* data, RenderBuffer* buffer) {
    const PixelPoints points = LinePoints::of(data);
    const LineData* line = lineDataOf(object);
    if (!line || points.empty()) return 0;

    plot::RenderBufferState state(buffer);
    buffer->resetLineStyle(buffer);
    state.setFaceOffset(0, 0);
    RenderBufferSetClipRect(buffer, object->clipping ? get_axis_smallbounds(get_parent_axes(object)) : nullptr);
    // A line without a colour or style is skipped here, but its markers are still drawn below.
    if (line->lineStyle != LINE_NONE && line->color) {
        if (Blending* blending = plot::blendingFor(object, buffer)) blending->smooth = line->smoothing;
        const double* rgb = &line->color->red;
        const auto width = saturate<int16_t>(line->lineWidth * wm_PixelsPerPoint(gf_window(get_parent_figure(object))));
        const LineStylePattern* pattern = &lineStylePatterns[line->lineStyle];
        const plot::DepthCuts cuts(*get_axis_render_data(get_parent_axes(object)), false, buffer->evenDepths.nearest,
                                   false);
        plot::forEachRun(points, [&](size_t, PixelPoints run) {
            const auto draw = [&](const Real_point3& a, const Real_point3& b) {
                // The ends are moved inside the rim here, so this also applies to the ends of the
                // pieces that a depth cut makes.
                const TriVertex from = plot::insideRim(buffer, plot::vertexAt(a)),
                                to = plot::insideRim(buffer, plot::vertexAt(b));
                if (line->lineStyle == LINE_SOLID)
                    buffer->drawLineFlat(buffer, &from, &to, rgb, width);
                else
                    buffer->drawLineStyled(buffer, &from, &to, pattern, rgb, nullptr, width);
            };
            if (run.size() == 1) {
                const TriVertex point = plot::insideRim(buffer, plot::vertexAt(run[0]));
                // This leaves only the function for the current run; the other runs are still
                // drawn.
                return drawPixel(buffer, point, rgb);
            }
            for (size_t k = 1; k < run.size(); ++k) {
                const Real_point3 &a = run[k - 1], &b = run[k];
                // A segment with a cut between the depths of its ends is drawn in pieces, each
                // through the same function as an uncut one.
                if (cuts.areBetween(a.z, b.z))
                    plot::DepthCuts::cutLine(a, b, draw, cuts.last());
                else
                    draw(a, b);
            }
        });
    }
    // Blending ends before the markers, so that the smoothing of the line does not carry over to
    // them.
    state.stopBlending();
    draw_object_markers(object, data, buffer, static_cast<int>(points.size()), 1, nullptr);
    return 0;
}

}  // namespace qv::line

// Markers without a colour count as agreeing. A red line with red edges and no faces has one
// colour; with blue faces it has not. A line without markers needs no comparison.
bool lineHasOneColor(GObject_tag* object) {
    const LineData* line = lineDataOf(object);
    if (!line || line->marker == MARKER_NONE) return true;
    bool isFlat;
    const auto agrees = [&](const Color_tag* color) { return !color || suIsSameColor(color, line->color.get()); };
    return agrees(get_marker_face_colour(object, &isFlat)) && agrees(get_marker_edge_colour(object, &isFlat));
}
