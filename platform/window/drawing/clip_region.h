// A set of pixels as disjoint rectangles, sorted by rows. Copies share their rectangles, so taking a snapshot
// costs nothing.
#pragma once

#include <memory>
#include <vector>

#include "platform/window/window_types.h"

class ClipRegion {
public:
    void add(const zkrect&);
    void add(const ClipRegion&);
    void intersect(const ClipRegion&);
    bool empty() const { return !rectangles_ || rectangles_->empty(); }
    zkrect box() const;  // all zero when empty
    bool meets(const zkrect&) const;
    const std::vector<zkrect>& rectangles() const;

private:
    std::shared_ptr<const std::vector<zkrect>> rectangles_;  // never changed once made
};
