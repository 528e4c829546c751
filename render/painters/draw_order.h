// A search for the order in which things are drawn, when some have to be drawn before others. Where these wait for each
// other in a cycle, the pair that spoils the fewest pixels is left out.
#pragma once

#include <algorithm>
#include <vector>

namespace qv::painters {

template <class HarmBetween>
class DrawOrder {
public:
    // For each entry, those to draw before it. harmBetween(i, j) returns the pixels that are spoiled if i is drawn
    // before j all the same.
    DrawOrder(std::vector<std::vector<int>> drawnBefore, HarmBetween harmBetween)
        : drawnBefore_(std::move(drawnBefore)),
          harmBetween_(harmBetween),
          harms_(drawnBefore_.size(), unknown),
          places_(drawnBefore_.size(), unseen) {}

    // The given order holds wherever no pair asks for another one.
    // Depth first, with an explicit stack, because a chain may include every face.
    std::vector<int> find(const std::vector<int>& preferred) {
        std::vector<int> order;
        order.reserve(preferred.size());
        for (const int start : preferred) {
            if (places_[start] == unseen) enter(start);
            while (!path_.empty()) {
                const int node = path_.back();
                if (drawnBefore_[node].empty()) {
                    order.push_back(node);
                    shortenPath(static_cast<int>(path_.size()) - 1, done);
                } else if (const int next = drawnBefore_[node].back(); places_[next] == done) {
                    dropLast(node);
                } else if (places_[next] == unseen) {
                    enter(next);
                } else {
                    breakCycle(places_[next]);
                }
            }
        }
        return order;
    }

private:
    void enter(int node) {
        places_[node] = static_cast<int>(path_.size());
        path_.push_back(node);
    }

    void shortenPath(int size, int place) {
        for (; static_cast<int>(path_.size()) > size; path_.pop_back()) places_[path_.back()] = place;
    }

    // An entry in the path waits for the last of those to draw before it.
    void dropLast(int node) {
        drawnBefore_[node].pop_back();
        harms_[node] = unknown;
    }

    // The path from the given place on is a cycle, in which each is to be drawn after the next.
    void breakCycle(int place) {
        constexpr double hardlySeen = 1;    // pixels
        constexpr int farthestLook = 1000;  // a tangle may have cycles as long as the scene
        const int last = static_cast<int>(path_.size()) - 1;
        int least = last;
        for (int i = last; i >= std::max(place, last - farthestLook) && harmOf(path_[least]) > hardlySeen; --i)
            if (harmOf(path_[i]) < harmOf(path_[least])) least = i;
        dropLast(path_[least]);
        shortenPath(least + 1, unseen);
    }

    // The pixels that are spoiled if an entry does not wait. Found only for cycles, which are rare.
    double harmOf(int node) {
        if (harms_[node] == unknown) harms_[node] = harmBetween_(node, drawnBefore_[node].back());
        return harms_[node];
    }

    static constexpr int unseen = -1, done = -2;  // places
    static constexpr double unknown = -1;         // harm

    std::vector<std::vector<int>> drawnBefore_;
    HarmBetween harmBetween_;
    std::vector<double> harms_;  // for each entry, if the last of those is drawn after it
    std::vector<int> path_;      // each entry waits for the next
    std::vector<int> places_;    // of each entry in the path
};

}  // namespace qv::painters
