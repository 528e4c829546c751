#include "plot_objects/patch/outline_loops.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>
#include <tuple>

namespace qv::patch {
namespace {

// Calls visit(from, to) for each side of a loop.
template <class Visit>
void forEachSide(std::span<const int> corners, std::span<const Real_point3> places, Visit visit) {
    for (size_t k = 0, last = corners.size() - 1; k < corners.size(); last = k++)
        visit(places[corners[last]], places[corners[k]]);
}

double crossingAt(double y, const Real_point3& a, const Real_point3& b) {
    return a.x + (b.x - a.x) * ((y - a.y) / (b.y - a.y));
}

}  // namespace

std::span<const OutlineLoops::Loop> OutlineLoops::cut(std::span<const Real_point3> places) {
    places_ = places;
    loops_.clear();
    const auto hasUsualSize = [](const Real_point3& p) {  // neither areas nor the order of places can fail
        constexpr double largest = 1e150;
        return std::abs(p.x) < largest && std::abs(p.y) < largest;
    };
    if (!std::ranges::all_of(places, hasUsualSize) || !findRepeatedPoints()) {
        Loop& whole = loops_.emplace_back(places.size());
        std::iota(whole.begin(), whole.end(), 0);
        return loops_;
    }
    findParts();
    findHoles();
    partOf_.resize(places.size());
    for (int i = 0; i < int(parts_.size()); ++i)
        for (const int corner : parts_[i].corners) partOf_[corner] = i;
    for (int i = 0; i < int(parts_.size()); ++i)
        if (parts_[i].area != 0 && !parts_[i].isHole)
            loops_.push_back(parts_[i].hasHoles ? withHoles(i) : std::move(parts_[i].corners));
    return loops_;
}

bool OutlineLoops::findRepeatedPoints() {
    const auto placeOf = [this](int corner) { return std::tie(places_[corner].x, places_[corner].y); };
    order_.resize(places_.size());
    std::iota(order_.begin(), order_.end(), 0);
    std::ranges::sort(order_, {}, placeOf);
    pointOf_.resize(places_.size());
    int points = 0;
    for (size_t i = 0; i < order_.size(); ++i) {
        points += i == 0 || placeOf(order_[i]) != placeOf(order_[i - 1]);
        pointOf_[order_[i]] = points - 1;
    }
    return points < int(places_.size());
}

void OutlineLoops::findParts() {
    parts_.clear();
    std::vector<int> path;                                 // the corners up to here, without the parts
    std::vector<int> placeOnPath(places_.size(), nobody);  // of each point
    for (int corner = 0; corner < int(places_.size()); ++corner) {
        if (const int start = placeOnPath[pointOf_[corner]]; start != nobody) {
            const auto part = std::span(path).subspan(start);
            for (const int passed : part) placeOnPath[pointOf_[passed]] = nobody;
            addPart(part, corner);
            path.resize(start);
        }
        placeOnPath[pointOf_[corner]] = int(path.size());
        path.push_back(corner);
    }
    addPart(path, nobody);
}

void OutlineLoops::addPart(std::span<const int> corners, int end) {
    const Real_point3& first = places_[corners[0]];
    Part part = {{corners.begin(), corners.end()}, end, 0, {first.x, first.y}, {first.x, first.y}};
    forEachSide(corners, places_, [&](const Real_point3& a, const Real_point3& b) {
        part.area += (a.x - first.x) * (b.y - first.y) - (b.x - first.x) * (a.y - first.y);
        part.low = {std::min(part.low.x, b.x), std::min(part.low.y, b.y)};
        part.high = {std::max(part.high.x, b.x), std::max(part.high.y, b.y)};
    });
    parts_.push_back(std::move(part));
}

void OutlineLoops::findHoles() {
    std::vector<Part*> bySize;
    for (Part& part : parts_)
        if (part.area != 0) bySize.push_back(&part);
    std::ranges::stable_sort(bySize, std::greater(), [](const Part* part) { return std::abs(part->area); });
    for (size_t i = 1; i < bySize.size(); ++i) {
        Part& part = *bySize[i];
        const auto isAround = [&](const Part* p) {
            return p->low.x <= part.low.x && p->low.y <= part.low.y && p->high.x >= part.high.x &&
                   p->high.y >= part.high.y && contains(*p, pointWithin(part));
        };
        const auto larger = std::span(bySize).first(i);
        const auto container = std::find_if(larger.rbegin(), larger.rend(), isAround);
        if (container == larger.rend()) continue;
        part.container = int(*container - parts_.data());
        part.isHole = !(*container)->isHole;
        (*container)->hasHoles |= part.isHole;
    }
}

// Lies between two sides, halfway between the rows of the lowest corner and of the next.
Real_point OutlineLoops::pointWithin(const Part& part) const {
    double next = part.high.y;
    for (const int corner : part.corners)
        if (const double y = places_[corner].y; y > part.low.y) next = std::min(next, y);
    const double y = part.low.y + (next - part.low.y) / 2;
    std::vector<double> crossings;
    forEachSide(part.corners, places_, [&](const Real_point3& a, const Real_point3& b) {
        if ((a.y > y) != (b.y > y)) crossings.push_back(crossingAt(y, a, b));
    });
    std::ranges::sort(crossings);
    Real_point widest = {0, 0};
    for (size_t i = 1; i < crossings.size(); i += 2)
        if (crossings[i] - crossings[i - 1] >= widest.y - widest.x) widest = {crossings[i - 1], crossings[i]};
    return {widest.x + (widest.y - widest.x) / 2, y};
}

bool OutlineLoops::contains(const Part& part, Real_point p) const {
    bool isInside = false;
    forEachSide(part.corners, places_, [&](const Real_point3& a, const Real_point3& b) {
        if ((a.y > p.y) != (b.y > p.y) && crossingAt(p.y, a, b) < p.x) isInside = !isInside;
    });
    return isInside;
}

// Follows the outline, but leaves out all parts that do not lead from one of these to another. Holes are made to turn
// the other way.
OutlineLoops::Loop OutlineLoops::withHoles(int whole) const {
    const int count = int(parts_.size());
    const auto belongs = [&](int i) { return i == whole || (parts_[i].isHole && parts_[i].container == whole); };
    std::vector<int> reached(count);  // how many of them the outline visits from the start of each part to its end
    for (int i = 0; i < count; ++i) {
        reached[i] += belongs(i);
        if (i + 1 < count) reached[partOf_[parts_[i].end]] += reached[i];
    }
    const auto all = std::ranges::find(reached, reached.back()) - reached.begin();  // the part that visits the others
    Loop loop;
    for (int corner = 0; corner < int(places_.size()); ++corner)
        if (const int i = partOf_[corner]; i <= all && reached[i] > 0 && (belongs(i) || parts_[i].area == 0))
            loop.push_back(corner);
    std::ranges::rotate(loop, std::ranges::find(loop, parts_[whole].corners[0]));
    loop = withoutDeadEnds(loop);
    for (int i = 0; i <= all; ++i) {
        if (i == whole || !belongs(i) || (parts_[i].area > 0) != (parts_[whole].area > 0)) continue;
        const auto isOther = [&](int corner) { return partOf_[corner] != i; };
        const auto first = std::ranges::find_if_not(loop, isOther), end = std::find_if(first, loop.end(), isOther);
        if (end - first == std::ssize(parts_[i].corners)) std::reverse(first + 1, end);
    }
    return loop;
}

OutlineLoops::Loop OutlineLoops::withoutDeadEnds(const Loop& loop) const {
    Loop kept;
    const auto returnsAfter = [&](size_t steps) {
        return kept.size() > steps && pointOf_[kept.back()] == pointOf_[kept[kept.size() - 1 - steps]];
    };
    const auto add = [&](int corner) {
        kept.push_back(corner);
        while (returnsAfter(1) || returnsAfter(2)) kept.resize(kept.size() - (returnsAfter(1) ? 1 : 2));
    };
    std::ranges::for_each(loop, add);
    add(loop[0]);
    kept.pop_back();
    return kept;
}

}  // namespace qv::patch
