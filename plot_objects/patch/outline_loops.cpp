#include "plot_objects/patch/outline_loops.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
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

// Above 0 if c lies to the left of the line from a to b.
double turn(const Real_point3& a, const Real_point3& b, const Real_point3& c) {
    return (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
}

// The x at which the side from a to b crosses a row.
double crossingAt(double y, const Real_point3& a, const Real_point3& b) {
    return a.x + (b.x - a.x) * ((y - a.y) / (b.y - a.y));
}

// The border of an area as one closed path, with the area to its left. Each hole is joined to it by a cut: a side that
// is followed there and back. The outline may have had cuts of its own, but those can lead through other holes.
class Border {
public:
    explicit Border(std::span<const Real_point3> places) : places_(places) {}

    // The first loop is the outer one. Then come the holes, from left to right, each from its leftmost corner on.
    void add(std::span<const int> loop) {
        const int first = int(nodes_.size());
        parts_.push_back({first, first});
        for (const int corner : loop) addNode(corner);
        for (int k = first; k < parts_.back().end; ++k) link(k, k + 1 < parts_.back().end ? k + 1 : first);
        if (first == 0) return;
        if (const int beside = nodeBeside(first); beside != nobody) {
            join(beside, first);
        } else {
            nodes_.resize(first);
            parts_.pop_back();
        }
    }

    std::vector<int> corners() const {
        std::vector<int> corners;
        int k = 0;
        do corners.push_back(nodes_[k].corner);
        while ((k = nodes_[k].next) != 0);
        return corners;
    }

private:
    static constexpr int nobody = -1;
    static constexpr double far = std::numeric_limits<double>::infinity();
    struct Node {
        int corner, part, next = nobody, previous = nobody;
    };
    struct Part {  // one loop with its cut
        int first, end;
        Real_point low = {far, far}, high = {-far, -far};  // around its nodes and those that follow them
    };

    const Real_point3& at(int node) const { return places_[nodes_[node].corner]; }
    bool isSamePlace(int a, int b) const { return at(a).x == at(b).x && at(a).y == at(b).y; }

    int addNode(int corner) {
        nodes_.push_back({corner, int(parts_.size()) - 1});
        return parts_.back().end++;
    }
    void link(int node, int next) {
        nodes_[node].next = next;
        nodes_[next].previous = node;
        Part& part = parts_[nodes_[node].part];
        for (const int k : {node, next}) {
            part.low = {std::min(part.low.x, at(k).x), std::min(part.low.y, at(k).y)};
            part.high = {std::max(part.high.x, at(k).x), std::max(part.high.y, at(k).y)};
        }
    }
    void join(int node, int hole) {
        const int next = nodes_[node].next, last = nodes_[hole].previous;
        if (isSamePlace(node, hole)) {
            link(node, nodes_[hole].next);
            link(hole, next);
        } else {
            const int end = addNode(nodes_[hole].corner), back = addNode(nodes_[node].corner);
            link(node, hole), link(last, end), link(end, back), link(back, next);
        }
    }

    // Calls visit for the nodes before the last part that may lie between these points, or have their next one there.
    template <class Visit>
    void visitBetween(Real_point low, Real_point high, Visit visit) const {
        for (const Part& part : std::span(parts_).first(parts_.size() - 1))
            if (part.low.x <= high.x && part.high.x >= low.x && part.low.y <= high.y && part.high.y >= low.y)
                for (int k = part.first; k < part.end; ++k) visit(k);
    }

    // Returns a node that a cut from the hole's first node can reach without crossing the border. All nodes of the hole
    // lie to the right of its first one, so the search goes to the left.
    int nodeBeside(int hole) const {
        const Real_point3& from = at(hole);
        int found = nobody;
        double nearest = -far;  // the x at which the closest side to the left crosses the row of the hole's first node
        visitBetween({-far, from.y}, {from.x, from.y}, [&](int k) {
            const int next = nodes_[k].next;
            if (!(at(k).y >= from.y && at(next).y <= from.y && at(k).y > at(next).y)) return;
            const double x = crossingAt(from.y, at(k), at(next));
            if (x > from.x || x <= nearest) return;
            nearest = x;
            found = at(k).x < at(next).x ? k : next;
        });
        if (found == nobody) return nobody;

        // Other nodes may lie within the triangle of the hole's first node, the crossing and the end of that side, and
        // block the cut to that end. The one whose direction is the closest to horizontal has nothing before it.
        const Real_point3 side = {nearest, from.y, 0}, end = at(found);
        const auto isBetween = [&](const Real_point3& p) {
            const double a = turn(from, side, p), b = turn(side, end, p), c = turn(end, from, p);
            return p.x >= end.x && p.x <= from.x && ((a >= 0 && b >= 0 && c >= 0) || (a <= 0 && b <= 0 && c <= 0));
        };
        double flattest = far;
        visitBetween({end.x, std::min(end.y, from.y)}, {from.x, std::max(end.y, from.y)}, [&](int k) {
            if (!isBetween(at(k))) return;
            const bool isSame = isSamePlace(k, hole);
            const double steepness = isSame ? -1 : std::abs(at(k).y - from.y) / (from.x - at(k).x);
            if (steepness > flattest || (steepness == flattest && at(k).x <= at(found).x)) return;
            if (!isOpenTo(k, isSame ? at(nodes_[hole].next) : from)) return;
            flattest = steepness;
            found = k;
        });
        return found;
    }
    // Whether a straight line from the node to a point starts inside the area.
    bool isOpenTo(int node, const Real_point3& p) const {
        const Real_point3 &before = at(nodes_[node].previous), &here = at(node), &next = at(nodes_[node].next);
        const bool isLeft = turn(before, here, p) >= 0, isLeftOfNext = turn(here, next, p) >= 0;
        return turn(before, here, next) > 0 ? isLeft && isLeftOfNext : isLeft || isLeftOfNext;
    }

    std::span<const Real_point3> places_;
    std::vector<Node> nodes_;
    std::vector<Part> parts_;
};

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
            addPart(part);
            path.resize(start);
        }
        placeOnPath[pointOf_[corner]] = int(path.size());
        path.push_back(corner);
    }
    addPart(path);
}

void OutlineLoops::addPart(std::span<const int> corners) {
    const Real_point3& first = places_[corners[0]];
    Part part = {{corners.begin(), corners.end()}, 0, {first.x, first.y}, {first.x, first.y}};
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

// Returns a point inside the part: the middle of the widest stretch in a row that passes through no corner, halfway
// between the lowest corner and the next higher one.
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

OutlineLoops::Loop OutlineLoops::withHoles(int whole) const {
    const auto turned = [](const Part& part, bool isForward) {
        Loop corners = part.corners;
        if ((part.area > 0) != isForward) std::ranges::reverse(corners);
        return corners;
    };
    const auto placeOf = [this](int corner) { return std::tie(places_[corner].x, places_[corner].y); };
    std::vector<Loop> holes;
    for (const Part& part : parts_) {
        if (!part.isHole || part.container != whole) continue;
        Loop& hole = holes.emplace_back(turned(part, false));
        std::ranges::rotate(hole, std::ranges::min_element(hole, {}, placeOf));
    }
    std::ranges::sort(holes, {}, [&](const Loop& hole) { return placeOf(hole[0]); });

    Border border(places_);
    border.add(turned(parts_[whole], true));
    for (const Loop& hole : holes) border.add(hole);
    Loop loop = border.corners();
    if (parts_[whole].area < 0) std::ranges::reverse(loop);
    return loop;
}

}  // namespace qv::patch
