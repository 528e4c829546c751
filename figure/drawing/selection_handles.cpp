// Sets of selection handles: filling them, their bounds, and their pixels.
#include "include/internal/selection_handles.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "include/internal/axes_services.h"
#include "object_model/redraw.h"
#include "platform/core/saturate.h"

namespace {

using Mode = SelectionHandles::Mode;

// Stands for a point without a pixel. pixelAt never gives a real coordinate the value INT16_MIN,
// so no drawable point compares equal to it.
constexpr Spoint2 nowhere = {INT16_MIN, INT16_MIN};

// NaN or noPixel in just one coordinate is enough to make the whole point nowhere.
Spoint2 pixelAt(double x, double y) {
    if (std::isnan(x) || std::isnan(y) || x == noPixel || y == noPixel) return nowhere;
    // A coordinate that saturates at -32768 is raised to -32767. Without that, a point far off to
    // the top left would equal nowhere and be dropped.
    const auto coordinate = [](double value) { return std::max<int16_t>(qv::saturate<int16_t>(value), -INT16_MAX); };
    return {coordinate(x), coordinate(y)};
}

// The members of zkrect run top, left, bottom, right, so y comes first: x 100, y 50 and half 3
// give {47, 97, 53, 103}.
zkrect squareAround(Spoint2 p, int half) { return {p.y - half, p.x - half, p.y + half, p.x + half}; }

// Renews the pixels of data points from the axes as they are now. In pixel mode, or without a
// parent axes, the points stay as they are. The three coordinate arrays must be as long as points,
// because that count is read from each of them.
void project(SelectionHandles& set) {
    GObject_tag* axes = set.mode == Mode::data ? get_parent_axes(set.owner) : nullptr;
    if (!axes) return;
    std::vector<Real_point3> pixels(set.points.size());
    gs_data_to_pixel(set.xData.data(), set.yData.data(), set.zData.data(), axes, pixels.data(),
                     static_cast<int>(pixels.size()));
    std::ranges::transform(pixels, set.points.begin(), [](const Real_point3& p) { return pixelAt(p.x, p.y); });
}

// A square that is drawn twice in xor mode would vanish.
std::vector<Spoint2> distinctPixels(std::vector<Spoint2> points) {
    // Works on a copy, so the set's own points keep the same indices as their data coordinates.
    // Sorting by row and then column puts equal points side by side, which std::unique needs.
    std::erase(points, nowhere);
    std::ranges::sort(points, {}, [](Spoint2 p) { return std::pair(p.y, p.x); });
    points.erase(std::unique(points.begin(), points.end()), points.end());
    return points;
}

// Restores the window's draw mode and its colour at the end of the scope, also on an early return.
// Foreground colour, line type and line width are not restored.
class DrawModeKept {
public:
    explicit DrawModeKept(WinRec* window) : window_(window), mode_(wm_GetDrawMode(window)) {
        if (const Color_tag* color = wm_GetDrawModeColor(window)) behind_ = *color;
    }
    ~DrawModeKept() { wm_SetDrawMode(window_, mode_, behind_ ? &*behind_ : nullptr); }
    DrawModeKept(const DrawModeKept&) = delete;

private:
    WinRec* window_;
    int mode_;
    std::optional<Color_tag> behind_;
};

// The unique_ptr owns the set until it is filled, so an exception on the way does not leak it.
// After release the caller owns it and gives it back through freeSelectionHandles. The capacity
// only reserves room.
template <class Fill>
SelectionHandles* newHandles(GObject_tag* owner, int capacity, Fill fill) {
    auto set = std::make_unique<SelectionHandles>();
    initSelectionHandles(set.get(), owner);
    setSelectionHandleCapacity(set.get(), capacity);
    fill(set.get());
    return set.release();
}

}  // namespace

SelectionHandles* newRectangleHandles(GObject_tag* owner, const zkrect& rect) {
    // Four corners and four midpoints make eight.
    return newHandles(owner, 8, [&](SelectionHandles* set) {
        addSelectionHandlesForRect(set, rect, HANDLES_AT_CORNERS | HANDLES_AT_MIDPOINTS);
    });
}
SelectionHandles* newDataPointHandles(GObject_tag* owner, const Real_point3* points, int count) {
    return newHandles(owner, count, [&](SelectionHandles* set) {
        for (const Real_point3& p : std::span(points, count)) addSelectionHandleDataPoint(set, p.x, p.y, p.z);
    });
}
SelectionHandles* newPixelHandles(GObject_tag* owner, const Real_point3* points, int count) {
    return newHandles(owner, count, [&](SelectionHandles* set) {
        for (const Real_point3& p : std::span(points, count)) addSelectionHandlePixelPoint(set, p.x, p.y);
    });
}
// Null is accepted, since deleting null does nothing.
void freeSelectionHandles(SelectionHandles* set) { std::default_delete<SelectionHandles>()(set); }

void initSelectionHandles(SelectionHandles* set, GObject_tag* owner) {
    *set = {};
    set->owner = owner;
}

// Keeps the rule that the coordinate arrays are as long as points in data mode and empty in pixel
// mode. A change to pixel mode therefore discards the data coordinates.
void setSelectionHandleMode(SelectionHandles* set, Mode mode) {
    set->mode = mode;
    for (auto* values : {&set->xData, &set->yData, &set->zData})
        values->resize(mode == Mode::data ? set->points.size() : 0);
}

// A capacity below the present count cuts off the last points: with five points, 3 keeps the first
// three and 8 keeps all five. A negative one counts as 0. Setting the same mode again trims the
// coordinate arrays to match.
void setSelectionHandleCapacity(SelectionHandles* set, int capacity) {
    const size_t room = std::max(capacity, 0);
    set->points.resize(std::min(set->points.size(), room));
    set->points.reserve(room);
    setSelectionHandleMode(set, set->mode);
}

void addSelectionHandleDataPoint(SelectionHandles* set, double x, double y, double z) {
    // The point has to be added first: setting the mode then lengthens the arrays by one, and
    // back() is the entry of this point. Its pixel stays nowhere until project runs.
    set->points.push_back(nowhere);
    setSelectionHandleMode(set, Mode::data);
    set->xData.back() = x;
    set->yData.back() = y;
    set->zData.back() = z;
}

void addSelectionHandlePixelPoint(SelectionHandles* set, double x, double y) {
    setSelectionHandleMode(set, Mode::pixel);
    set->points.push_back(pixelAt(x, y));
}

void addSelectionHandlesForRect(SelectionHandles* set, const zkrect& r, int mask) {
    // Integer division drops the half: left 10 and right 15 give 12.
    const int midX = (r.left + r.right) / 2, midY = (r.top + r.bottom) / 2;
    const auto add = [set](std::initializer_list<std::pair<int, int>> points) {
        for (const auto& [x, y] : points) addSelectionHandlePixelPoint(set, x, y);
    };
    if (mask & HANDLES_AT_CORNERS) add({{r.left, r.top}, {r.left, r.bottom}, {r.right, r.top}, {r.right, r.bottom}});
    if (mask & HANDLES_AT_MIDPOINTS) add({{midX, r.top}, {midX, r.bottom}, {r.left, midY}, {r.right, midY}});
}

void setSelectionHandleFrame(SelectionHandles* set, const zkrect& frame) {
    set->frame = frame;
    showSelectionHandleFrame(set, true);
}
// Leaves the rectangle alone, so a hidden frame can be shown again without being set anew.
void showSelectionHandleFrame(SelectionHandles* set, bool isOn) { set->frameOn = isOn; }

int getSelectionHandleSize(const SelectionHandles* set) {
    return set ? set->halfSize : SelectionHandles::defaultHalfSize;
}

zkrect computeSelectionHandleBounds(SelectionHandles* set) {
    project(*set);
    // Starts inside out, so that the first rectangle replaces all four sides. With no drawable
    // point and no frame this inverted rectangle is also the result.
    zkrect& all = set->bounds = {INT_MAX, INT_MAX, -INT_MAX, -INT_MAX};
    const auto widen = [&all](const zkrect& r) {
        all = {std::min(all.top, r.top), std::min(all.left, r.left), std::max(all.bottom, r.bottom),
               std::max(all.right, r.right)};
    };
    for (Spoint2 p : set->points)
        if (p != nowhere) widen(squareAround(p, set->halfSize));
    // The frame counts as reaching one pixel further down and right: bottom 50 and right 80 become
    // 51 and 81.
    if (set->frameOn) widen({set->frame.top, set->frame.left, set->frame.bottom + 1, set->frame.right + 1});
    return all;
}

void drawSelectionHandles(SelectionHandles* set, WinRec* window) {
    if (wm_GetPrintingFlag(window)) return;  // a page shows the picture, not the work on it
    project(*set);
    const DrawModeKept kept(window);
    // Drawing the same set again in xor mode takes the handles away, provided that neither its
    // points nor its frame have changed in between.
    wm_SetDrawMode(window, DRAW_XOR, goGetBackgroundColor(set->owner));
    wm_SetFGColorPtr(window, goGetContrastColor(set->owner));
    for (Spoint2 p : distinctPixels(set->points)) {
        const zkrect square = squareAround(p, set->halfSize);
        wm_PaintRect(window, &square);
    }
    if (!set->frameOn) return;
    wm_SetLineType(window, LINE_DASH);
    wm_SetLineWidth(window, 0);  // the thinnest, not that of whatever was drawn last
    wm_FrameRect(window, &set->frame);
}
