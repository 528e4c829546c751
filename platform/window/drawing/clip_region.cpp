// Regions as bands: all rectangles of one band have the same top and bottom, bands are sorted from the top
// and the rectangles of a band from the left.
#include "platform/window/drawing/clip_region.h"

#include <algorithm>

#include "platform/window/drawing/rectangles.h"

namespace {

using Rectangles = std::vector<zkrect>;
// The columns of one rectangle within a band; right is the first column outside, as bottom is the
// first row outside.
struct Interval {
    int32_t left, right;
};

bool hasArea(const zkrect& r) { return r.left < r.right && r.top < r.bottom; }

// Collects the intervals of the band that contains the row, from the left. The binary search
// relies on the bottoms never decreasing through the list; a row between two bands gives no
// intervals.
void intervalsAt(const Rectangles& rectangles, int32_t row, std::vector<Interval>& result) {
    result.clear();
    auto r = std::ranges::partition_point(rectangles, [row](const zkrect& each) { return each.bottom <= row; });
    for (; r != rectangles.end() && r->top <= row; ++r) result.push_back({r->left, r->right});
}

// Both inputs must be sorted from the left, and so is the result.
void unite(const std::vector<Interval>& a, const std::vector<Interval>& b, std::vector<Interval>& result) {
    result.resize(a.size() + b.size());
    std::merge(a.begin(), a.end(), b.begin(), b.end(), result.begin(),
               [](const Interval& x, const Interval& y) { return x.left < y.left; });
    size_t kept = 0;
    for (const Interval& next : result) {
        // Touching intervals join too: 0 to 4 and 4 to 9 become 0 to 9. Otherwise equal sets could
        // have different intervals, and appendBand would not recognise them. The maximum matters
        // when the next interval ends inside the previous one.
        if (kept && next.left <= result[kept - 1].right)
            result[kept - 1].right = std::max(result[kept - 1].right, next.right);
        else
            result[kept++] = next;
    }
    result.resize(kept);
}

// The result is sorted without a further step because both inputs are sorted and free of overlaps.
void intersect(const std::vector<Interval>& a, const std::vector<Interval>& b, std::vector<Interval>& result) {
    result.clear();
    for (const Interval& x : a)
        for (const Interval& y : b)
            if (std::max(x.left, y.left) < std::min(x.right, y.right))
                result.push_back({std::max(x.left, y.left), std::min(x.right, y.right)});
}

// Adds a band, or makes the last one taller when it has the same intervals.
void appendBand(Rectangles& result, size_t& lastBand, int32_t top, int32_t bottom,
                const std::vector<Interval>& intervals) {
    if (intervals.empty()) return;
    // The bottom must be compared as well, since empty bands are skipped and leave gaps. For an
    // empty result the sizes already differ, so back() is not reached.
    const bool continues =
        result.size() - lastBand == intervals.size() && result.back().bottom == top &&
        std::equal(intervals.begin(), intervals.end(), result.begin() + lastBand,
                   [](const Interval& i, const zkrect& r) { return i.left == r.left && i.right == r.right; });
    if (continues) {
        for (size_t i = lastBand; i < result.size(); ++i) result[i].bottom = bottom;
        return;
    }
    lastBand = result.size();
    for (const Interval& i : intervals) result.push_back({top, i.left, bottom, i.right});
}

// Cuts both sets at every top and bottom of either. Rows 0 to 10 and 5 to 15 give the bands 0 to
// 5, 5 to 10 and 10 to 15. Within a band neither set changes, so its first row stands for all of
// it.
template <class Combine>
std::shared_ptr<const Rectangles> combined(const Rectangles& a, const Rectangles& b, Combine combine) {
    std::vector<int32_t> edges;
    for (const Rectangles* rectangles : {&a, &b})
        for (const zkrect& r : *rectangles) {
            edges.push_back(r.top);
            edges.push_back(r.bottom);
        }
    std::sort(edges.begin(), edges.end());
    edges.erase(std::unique(edges.begin(), edges.end()), edges.end());

    auto result = std::make_shared<Rectangles>();
    std::vector<Interval> inA, inB, both;
    size_t lastBand = 0;
    for (size_t i = 0; i + 1 < edges.size(); ++i) {
        intervalsAt(a, edges[i], inA);
        intervalsAt(b, edges[i], inB);
        combine(inA, inB, both);
        appendBand(*result, lastBand, edges[i], edges[i + 1], both);
    }
    return result;
}

}  // namespace

// The reference points into the shared list, so it must not be kept across a change of the region.
const std::vector<zkrect>& ClipRegion::rectangles() const {
    static const Rectangles none;
    return rectangles_ ? *rectangles_ : none;
}

void ClipRegion::add(const zkrect& rectangle) {
    if (!hasArea(rectangle)) return;
    if (empty()) {
        rectangles_ = std::make_shared<const Rectangles>(1, rectangle);
        return;
    }
    // A rectangle inside a single existing one changes nothing, so the list stays shared with its
    // copies.
    for (const zkrect& r : *rectangles_)
        if (r.left <= rectangle.left && r.top <= rectangle.top && r.right >= rectangle.right &&
            r.bottom >= rectangle.bottom)
            return;
    // Builds a new list instead of editing the old one, which copies of this region may still
    // hold.
    rectangles_ = combined(*rectangles_, {rectangle}, unite);
}

void ClipRegion::add(const ClipRegion& other) {
    // Regions that share one list are equal, so there is nothing to add.
    if (other.empty() || other.rectangles_ == rectangles_) return;
    if (empty())
        rectangles_ = other.rectangles_;
    else if (other.rectangles_->size() == 1)
        add(other.rectangles_->front());
    else
        rectangles_ = combined(*rectangles_, *other.rectangles_, unite);
}

void ClipRegion::intersect(const ClipRegion& other) {
    // Also covers two regions without a list.
    if (rectangles_ == other.rectangles_) return;
    // The result may be a list without rectangles rather than null, which is why empty() tests for
    // both. The :: is needed because the member function hides the free one.
    rectangles_ = empty() || other.empty() ? nullptr : combined(*rectangles_, *other.rectangles_, ::intersect);
}

zkrect ClipRegion::box() const {
    if (empty()) return {};
    // Starting from a real rectangle keeps the origin from being drawn into the box.
    zkrect box = rectangles_->front();
    for (const zkrect& r : *rectangles_) guiUnionRect(&box, &r, &box);
    return box;
}

// Sharing only an edge is not meeting: columns 0 to 10 and 10 to 20 have no pixel in common.
bool ClipRegion::meets(const zkrect& rectangle) const {
    return std::any_of(rectangles().begin(), rectangles().end(), [&](const zkrect& r) {
        return std::max(r.left, rectangle.left) < std::min(r.right, rectangle.right) &&
               std::max(r.top, rectangle.top) < std::min(r.bottom, rectangle.bottom);
    });
}
