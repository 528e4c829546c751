// Builds pixel polylines in one pass over the data.
#include "axes/mapping/pixel_polyline.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <utility>

#include "axes/axis_render_data.h"
#include "axes/mapping/data_mapping.h"
#include "axes/update_steps.h"
#include "platform/core/core.h"
#include "platform/core/saturate.h"

namespace qv::axes {
namespace {

constexpr int32_t breakCoordinate = noPixel16;
constexpr int32_t noIndex = -1;
constexpr int outsideBlock = 64;  // points that are looked at together
constexpr int mostDepths = 100;
constexpr double smallestDepth = 1 << 13;  // what a line may lie too deep: about 1/2000 of the plot box

struct PolylinePoint {
    double x = breakCoordinate, y = breakCoordinate, z = 0;
    int32_t index = noIndex;

    bool isBreak() const { return x == breakCoordinate; }
};

struct Pixel {
    int64_t x = breakCoordinate, y = breakCoordinate;
};

using Pair __attribute__((vector_size(16))) = double;

// Fills the caller's buffers. Their pointers and capacity stay valid at all times, also after an error.
class Output {
public:
    Output(PolylineBuffers& buffers, int& capacity, int total)
        : buffers_(buffers), capacity_(capacity), total_(total) {}

    void prepare(int64_t estimate) {
        if (capacity_ >= estimate) return;
        resize(0);  // the old points are not worth copying
        constexpr int spare = 100;
        resize(static_cast<int>(estimate) + spare);
    }
    void append(const PolylinePoint& p) {
        if (count_ == capacity_) grow();
        put(count_++, p);
    }
    void replaceLast(const PolylinePoint& p) { put(count_ - 1, p); }
    int finish() {
        if (count_ < capacity_) resize(count_);
        return count_;
    }

    int processed = 0;  // index of the current data point

private:
    void put(int i, const PolylinePoint& p) {
        buffers_.points[i] = {p.x, p.y, p.z};
        buffers_.indices[i] = p.index;
    }
    // Extrapolates the number of points from the data processed so far.
    void grow() {
        int64_t expected = processed > 0 ? static_cast<int64_t>(count_) * total_ / processed : 0;
        resize(saturate<int>(static_cast<double>(expected > count_ ? expected : count_ + int64_t{2})));
    }
    void resize(int capacity) {
        capacity_ = std::min(capacity_, capacity);  // true for both blocks, whatever fails below
        resizeBlock(buffers_.points, capacity);
        resizeBlock(buffers_.indices, capacity);
        capacity_ = capacity;
    }
    template <class T>
    static void resizeBlock(T*& block, int capacity) {
        if (capacity == 0) {
            dqFreeEx(block);
            block = nullptr;
        } else if (!block) {
            block = static_cast<T*>(dqMallocEx(capacity * sizeof(T)));
        } else {
            block = static_cast<T*>(dqRealloc(block, capacity * sizeof(T)));
        }
    }

    PolylineBuffers& buffers_;
    int& capacity_;
    int total_, count_ = 0;
};

// The range of consecutive values. With a NaN or an infinity among them, both ends are NaN.
struct Range {
    double low, high;

    Range(const double* values, int count) {  // an even count
        Pair lows, highs, poison = {0, 0};
        std::memcpy(&lows, values, sizeof lows);
        highs = lows;
        for (int i = 0; i < count; i += 2) {
            Pair next;
            std::memcpy(&next, values + i, sizeof next);
            lows = next < lows ? next : lows;
            highs = next > highs ? next : highs;
            poison += next - next;
        }
        low = std::min(lows[0], lows[1]) + (poison[0] + poison[1]);
        high = std::max(highs[0], highs[1]) + (poison[0] + poison[1]);
    }
};

// The part of one column of pixels in which a line is visible.
struct ColumnBox {
    double left, top, bottom;
    bool holds(const Real_point3& p) const { return p.x >= left && p.x < left + 1 && p.y >= top && p.y <= bottom; }
};

// Consecutive data points that stay in a ColumnBox.
struct ColumnRun {
    int end;                                  // the point after them
    double low, high;                         // the rows that the column spans with them
    int lowest = noIndex, highest = noIndex;  // the points in these rows, unless they lie before the run
};

// On linear axes, where mapping is cheap.
void extendByMappedBlocks(ColumnRun& run, const LineData& data, const DataToPixel& toPixel, const ColumnBox box) {
    constexpr int size = DataToPixel::blockSize;
    using Mask __attribute__((vector_size(16))) = int64_t;  // a comparison sets all bits for true
    alignas(Pair) double x[size], y[size];
    auto [end, low, high, lowest, highest] = run;
    for (; data.count - end > size && toPixel.mapBlock(data.x + end, data.y + end, x, y); end += size) {
        Mask stays = {-1, -1}, extends = {0, 0};
#pragma GCC unroll 4
        for (int i = 0; i < size; i += 2) {
            Pair xs, ys;
            std::memcpy(&xs, x + i, sizeof xs);
            std::memcpy(&ys, y + i, sizeof ys);
            stays &= (xs >= box.left) & (xs < box.left + 1) & (ys >= box.top) & (ys <= box.bottom);
            extends |= (ys > high) | (ys < low);
        }
        if (!(stays[0] & stays[1])) break;
        if (!(extends[0] | extends[1])) continue;
        for (int i = 0; i < size; ++i) {
            if (y[i] > high) high = y[i], highest = end + i;
            if (y[i] < low) low = y[i], lowest = end + i;
        }
    }
    run = {end, low, high, lowest, highest};
}

// On log axes. Only two corners of each block are mapped, so its other points cost no logarithm.
void extendByBlockCorners(ColumnRun& run, const LineData& data, const DataToPixel& toPixel, const ColumnBox box) {
    for (const int size : {128, 32, 8}) {
        for (; data.count - run.end > size; run.end += size) {
            const double* y = data.y + run.end;
            const Range xs(data.x + run.end, size), ys(y, size);
            const Real_point3 first = toPixel(xs.low, ys.low, 0), second = toPixel(xs.high, ys.high, 0);
            if (!box.holds(first) || !box.holds(second)) break;
            for (const auto& [row, value] : {std::pair(first.y, ys.low), std::pair(second.y, ys.high)}) {
                if (row >= run.low && row <= run.high) continue;
                const int point = static_cast<int>(std::find(y, y + size, value) - data.y);
                if (row > run.high) run.high = row, run.highest = point;
                if (row < run.low) run.low = row, run.lowest = point;
            }
        }
    }
}

// Thins a line to what its pixels can show. Of the points within one pixel column it keeps the first, the lowest, the
// highest and the last. Without the depths between them, a line in space could vanish in a hill below it. So there it
// keeps each point at which the depth begins to change in another way. Dense traces have so many that sorting them
// would take long, and keep the first of them only.
class PolylineBuildState {
public:
    PolylineBuildState(Output& out, bool collapse, bool isFlat) : out_(out), collapse_(collapse), isFlat_(isFlat) {}

    void appendPolylinePoint(const PolylinePoint&);
    void appendMissingPoint();
    void finish() {
        if (inColumn_) appendExtremes();
    }

    // Long lines have hundreds of points in each pixel column. Consumes whole blocks of points from k on while they
    // stay in the present column, and returns their number. Never consumes the last point of the data.
    int appendWithinColumn(const LineData&, int k, const DataToPixel&, const zkrect* clip);
    const PolylinePoint& last() const { return last_; }
    const PolylinePoint& largest() const { return largest_; }
    const PolylinePoint& smallest() const { return smallest_; }

private:
    enum class Step { none, across, down };  // the last step of one pixel, which may end in the corner of a staircase

    void appendExtremes() {
        if (largest_.y != entering_.y) out_.append(largest_);
        if (smallest_.y != entering_.y) out_.append(smallest_);
    }
    void addToColumn(const PolylinePoint&, int64_t x, bool isUnitStep);
    void finishColumn();
    bool goesStraightOn(const PolylinePoint&);
    void startNewRun() {
        last_ = {};
        previous_ = {};
        inColumn_ = breakPending_ = false;
    }

    Output& out_;
    const bool collapse_, isFlat_;
    int depths_ = 0;          // points that were kept for theirs
    PolylinePoint straight_;  // where an upright part began whose depth changes evenly, by these limits for each row
    double leastSlope_ = -HUGE_VAL, mostSlope_ = HUGE_VAL;
    bool inColumn_ = false, breakPending_ = false;
    Step step_ = Step::none;
    Pixel previous_;
    int64_t columnX_ = 0;
    PolylinePoint last_, entering_, largest_, smallest_;
};

void PolylineBuildState::addToColumn(const PolylinePoint& p, int64_t x, bool isUnitStep) {
    if (inColumn_) {
        step_ = Step::none;
    } else {
        entering_ = largest_ = smallest_ = last_;
        columnX_ = x;
        inColumn_ = true;
        if (isUnitStep) step_ = Step::down;
    }
    if (p.y > largest_.y)
        largest_ = p;
    else if (p.y < smallest_.y)
        smallest_ = p;
}

void PolylineBuildState::finishColumn() {
    const PolylinePoint leaving = last_;
    if (largest_.y != entering_.y && largest_.y != leaving.y) out_.append(largest_);
    if (smallest_.y != entering_.y && smallest_.y != leaving.y) out_.append(smallest_);
    out_.append(leaving);
    inColumn_ = false;
}

// Whether a line from the beginning of the straight part to this point passes all points between at their depth. If
// not, the next part begins at the last point.
bool PolylineBuildState::goesStraightOn(const PolylinePoint& p) {
    const auto slope = [&] { return (p.z - straight_.z) / (p.y - straight_.y); };
    const bool result =
        (p.y - last_.y) * (last_.y - straight_.y) > 0 && slope() >= leastSlope_ && slope() <= mostSlope_;
    if (!result) straight_ = last_, leastSlope_ = -HUGE_VAL, mostSlope_ = HUGE_VAL;
    const double margin = smallestDepth / std::abs(p.y - straight_.y);
    leastSlope_ = std::max(leastSlope_, slope() - margin);
    mostSlope_ = std::min(mostSlope_, slope() + margin);
    return result;
}

void PolylineBuildState::appendPolylinePoint(const PolylinePoint& p) {
    if (p.isBreak() && inColumn_) {  // the line may come back into the same column
        breakPending_ = true;
        return;
    }
    const Pixel current{p.isBreak() ? breakCoordinate : saturate<int>(p.x), saturate<int>(p.y)};
    if (inColumn_ && breakPending_) {
        // Elsewhere in the column, the way back outside would be drawn as a line.
        if (current.x == columnX_ && p.y >= smallest_.y && p.y <= largest_.y) {
            breakPending_ = false;
        } else {
            appendExtremes();
            startNewRun();
            out_.append({});
        }
    }
    const int64_t dx = current.x - previous_.x, dy = current.y - previous_.y;
    if (dx == 0 && dy == 0) {
        if (!collapse_ && !last_.isBreak() && last_.index == noIndex && p.index != noIndex) {
            last_.index = p.index;  // a data point where the line enters the rectangle has its marker there
            out_.replaceLast(last_);
        }
        return;
    }
    const bool goesDown = dx == 0 && std::abs(dy) == 1, goesAcross = dy == 0 && std::abs(dx) == 1;

    if (!collapse_) {
        out_.append(p);
    } else if ((goesDown && step_ == Step::across) || (goesAcross && step_ == Step::down)) {
        out_.replaceLast(p);  // cuts the corner of a staircase
        step_ = Step::none;
        straight_ = p;
    } else if (dx == 0 && (isFlat_ || depths_ == mostDepths)) {
        addToColumn(p, current.x, goesDown);
    } else if (dx == 0 && goesStraightOn(p)) {
        out_.replaceLast(p);
        step_ = Step::none;
    } else {
        if (inColumn_) finishColumn();
        out_.append(p);
        step_ = goesAcross ? Step::across : goesDown ? Step::down : Step::none;
        if (dx == 0)
            ++depths_;
        else
            straight_ = p;
    }
    last_ = p;
    previous_ = current;
}

int PolylineBuildState::appendWithinColumn(const LineData& data, int k, const DataToPixel& toPixel,
                                           const zkrect* clip) {
    if (!collapse_ || data.z || !inColumn_ || breakPending_ || columnX_ < 0 || (clip && columnX_ >= clip->right))
        return 0;
    constexpr int size = DataToPixel::blockSize;
    if (!(toPixel.canMapBlocks() || toPixel.mapsAxesApart()) || data.count - k <= size) return 0;
    // Most blocks that leave the column can be recognised by their last point.
    const double lastX = toPixel(data.x[k + size - 1], data.y[k + size - 1], 0).x;
    if (!(lastX >= static_cast<double>(columnX_) && lastX < static_cast<double>(columnX_ + 1))) return 0;

    ColumnRun run{k, smallest_.y, largest_.y};
    const ColumnBox box{static_cast<double>(columnX_), clip ? clip->top : -HUGE_VAL, clip ? clip->bottom : HUGE_VAL};
    if (toPixel.canMapBlocks())
        extendByMappedBlocks(run, data, toPixel, box);
    else
        extendByBlockCorners(run, data, toPixel, box);
    const auto pointAt = [&](int i) {
        const Real_point3 place = toPixel(data.x[i], data.y[i], 0);
        return PolylinePoint{place.x, place.y, place.z, i};
    };
    if (run.highest != noIndex) largest_ = pointAt(run.highest);
    if (run.lowest != noIndex) smallest_ = pointAt(run.lowest);
    if (run.end == k) return 0;
    last_ = pointAt(run.end - 1);
    previous_ = {columnX_, saturate<int>(last_.y)};
    step_ = Step::none;
    return run.end - k;
}

void PolylineBuildState::appendMissingPoint() {
    if (inColumn_) appendExtremes();
    out_.append({});
    startNewRun();
    step_ = Step::none;
}

// Cuts off what lies behind the camera. Returns false if nothing is left. Sets `moved` if its start was cut off.
bool cutAtCamera(PolylinePoint& a, PolylinePoint& b, bool& moved) {
    const Real_point3 from{a.x, a.y, a.z}, to{b.x, b.y, b.z};
    const bool startsBehind = gui_objects::isBehindCamera(from), endsBehind = gui_objects::isBehindCamera(to);
    if (startsBehind == endsBehind) return !startsBehind;
    const Real_point3 crossing = gui_objects::DepthCrossing(from, to).at;
    (startsBehind ? a : b) = {crossing.x, crossing.y, crossing.z, noIndex};
    moved = startsBehind;
    return true;
}

// Under perspective, depths change unevenly along a segment.
double depthBetween(const PolylinePoint& a, const PolylinePoint& b, double part, bool isPerspective) {
    return isPerspective ? a.z * b.z / (b.z + (a.z - b.z) * part) : a.z + (b.z - a.z) * part;
}

// The same for what lies outside the rectangle.
bool clipSegment(PolylinePoint& a, PolylinePoint& b, const zkrect& clip, bool isPerspective, bool& moved) {
    const struct {
        double PolylinePoint::*coordinate;
        int border, inwards;
    } edges[4] = {
        {&PolylinePoint::x, clip.left, 1},
        {&PolylinePoint::y, clip.top, 1},
        {&PolylinePoint::x, clip.right, -1},
        {&PolylinePoint::y, clip.bottom, -1},
    };
    for (const auto& [coordinate, border, inwards] : edges) {
        const double da = (a.*coordinate - border) * inwards, db = (b.*coordinate - border) * inwards;
        if (da < 0 && db < 0) return false;
        if (da >= 0 && db >= 0) continue;
        // Measured from the nearer end: the other one may be so far away that a rounding there is larger than the plot.
        const bool isStartNearer = std::abs(da) < std::abs(db);
        const PolylinePoint &near = isStartNearer ? a : b, &far = isStartNearer ? b : a;
        const double part = isStartNearer ? da / (da - db) : db / (db - da);
        PolylinePoint crossing{near.x + (far.x - near.x) * part, near.y + (far.y - near.y) * part,
                               depthBetween(near, far, part, isPerspective), noIndex};
        crossing.*coordinate = border;
        (da < 0 ? a : b) = crossing;
        moved |= da < 0;
    }
    return true;
}

bool contains(const zkrect& r, const PolylinePoint& p) {
    return p.x >= r.left && p.x <= r.right && p.y >= r.top && p.y <= r.bottom;
}

// The pixel of a finite value far outside may be infinite. No line can be drawn from there.
bool isMissing(const Real_point3& p) { return p.x == breakCoordinate || !std::isfinite(p.x) || !std::isfinite(p.y); }

// Zoomed into, most of a long line lies outside. Returns the end of the points from k on that all lie beyond the same
// edge of the rectangle, so that nothing shows between them. Takes them in whole blocks, and never the last point.
int endOfPointsBeyondEdge(const LineData& data, int k, const DataToPixel& toPixel, const zkrect& clip) {
    int edges = ~0;  // one bit for each
    const auto edgesBefore = [&clip](const Real_point3& p) {
        if (isMissing(p)) return 0;
        return (p.x < clip.left) | (p.x > clip.right) << 1 | (p.y < clip.top) << 2 | (p.y > clip.bottom) << 3;
    };
    for (; data.count - k > outsideBlock; k += outsideBlock) {
        const Range xs(data.x + k, outsideBlock), ys(data.y + k, outsideBlock);
        edges &= edgesBefore(toPixel(xs.low, ys.low, 0)) & edgesBefore(toPixel(xs.high, ys.high, 0));
        if (!edges) break;
    }
    return k;
}

}  // namespace

int buildPixelPolyline(const LineData& data, const DataToPixel& toPixel, PolylineBuffers& buffers, double bounds[4],
                       const zkrect* clip, bool collapse, int* capacity) {
    Output out(buffers, *capacity, data.count);
    constexpr int pointsPerColumn = 3, columnsWithoutClip = 500;
    const int64_t columns = clip ? static_cast<int64_t>(clip->right) - clip->left : columnsWithoutClip;
    // With markers nearly every point is kept.
    const int64_t estimate = collapse ? pointsPerColumn * columns : data.count;
    out.prepare(std::clamp<int64_t>(estimate, 0, std::max(data.count, 0)));

    const double initial[4] = {INT16_MAX, INT16_MAX, INT16_MIN, INT16_MIN};
    std::copy_n(initial, 4, bounds);
    const bool isFlat = !data.z || std::all_of(data.z, data.z + data.count, [&](double z) { return z == data.z[0]; });
    PolylineBuildState line(out, collapse, isFlat);
    auto extendBounds = [bounds](const PolylinePoint& p) {
        bounds[0] = std::min(bounds[0], p.x);
        bounds[1] = std::min(bounds[1], p.y);
        bounds[2] = std::max(bounds[2], p.x);
        bounds[3] = std::max(bounds[3], p.y);
    };
    auto append = [&](const PolylinePoint& p) {
        line.appendPolylinePoint(p);
        extendBounds(p);
    };

    PolylinePoint previous;  // whether it was drawn or not; a break when there was none
    bool previousIsInside = false;
    const bool canSkip = clip && !data.z && toPixel.mapsAxesApart();
    int nextSkip = 1;
    for (int k = 0; k < data.count; ++k) {
        if (canSkip && !previousIsInside && k >= nextSkip) {
            const int end = endOfPointsBeyondEdge(data, k - 1, toPixel, *clip);
            nextSkip = end + outsideBlock;  // trying at each point would cost more than it saves
            if (end > k) {
                k = end;
                const Real_point3 place = toPixel(data.x[k - 1], data.y[k - 1], 0);
                previous = {place.x, place.y, place.z, k - 1};
            }
        }
        out.processed = k;
        if (const int taken = previousIsInside ? line.appendWithinColumn(data, k, toPixel, clip) : 0) {
            k += taken;
            previous = line.last();
            extendBounds(line.smallest());
            extendBounds(line.largest());
        }
        const Real_point3 place = toPixel(data.x[k], data.y[k], data.z ? data.z[k] : 0);
        const PolylinePoint point{place.x, place.y, place.z, k};
        if (isMissing(place)) {
            line.appendMissingPoint();
            previous = {};
            continue;
        }
        const bool isInside = !toPixel.isBehindCamera(place) && (!clip || contains(*clip, point));
        if (isInside && (previousIsInside || previous.isBreak())) {
            append(point);
        } else if (!previous.isBreak()) {
            PolylinePoint from = previous, to = point;
            bool moved = false;
            if ((!toPixel.isPerspective() || cutAtCamera(from, to, moved)) &&
                (!clip || clipSegment(from, to, *clip, toPixel.isPerspective(), moved))) {
                if (moved) {
                    line.appendPolylinePoint({});
                    append(from);
                }
                append(to);
            }
        }
        previousIsInside = isInside;
        previous = point;
    }
    line.finish();
    return out.finish();
}

}  // namespace qv::axes

int transformPointsToPixels(const double* x, const double* y, const double* z, GObject_tag* axes,
                            PolylineBuffers& buffers, int n, double bounds[4], const zkrect* clipRect, bool collapse,
                            int* capacity, int first) {
    updateAxisRenderData(axes);
    first = std::clamp(first, 0, std::max(n, 0));
    const qv::axes::LineData data{x + first, y + first, z ? z + first : nullptr, n - first};
    return qv::axes::buildPixelPolyline(data, qv::axes::DataToPixel(*get_axis_render_data(axes)), buffers, bounds,
                                        clipRect, collapse, capacity);
}
