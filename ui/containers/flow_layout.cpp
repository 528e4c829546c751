#include "ui/containers/flow_layout.h"

#include <optional>

#include "ui/containers/layout_pixels.h"

namespace qv {
namespace {

bool isAboveMax(Pixels size, const SizeLimits& limits) {
    return std::isfinite(limits.max) && size > wholePixels(limits.max);
}
bool isBelowMin(Pixels size, const SizeLimits& limits) {
    return std::isfinite(limits.min) && size < wholePixels(limits.min);
}

// Divides a length among children. Those whose limits rule out the equal share are fixed at that limit.
class Shares {
public:
    Shares(Pixels length, std::vector<SizeLimits> limits)
        : limits_(std::move(limits)), fixed_(limits_.size()), rest_(length), free_(std::ssize(limits_)) {
        fixWhere(isAboveMax, &SizeLimits::max);
        fixWhere(isBelowMin, &SizeLimits::min);  // only once, although maxima may change the share again
        while (fixWhere(isAboveMax, &SizeLimits::max)) continue;
    }

    Pixels unused() const { return free_ == 0 ? rest_ : 0; }

    // The first children that are not fixed get the pixels that the division leaves.
    std::vector<Pixels> sizes() const {
        std::vector<Pixels> sizes;
        Pixels remainder = free_ > 0 ? rest_ % free_ : 0;
        for (const std::optional<Pixels>& fixed : fixed_)
            sizes.push_back(std::max<Pixels>(0, fixed ? *fixed : rest_ / free_ + (remainder-- > 0)));
        return sizes;
    }

private:
    // Fixes every free child whose limit the current share violates. Returns whether there was one.
    bool fixWhere(bool (*breaks)(Pixels, const SizeLimits&), double SizeLimits::*limit) {
        if (free_ == 0) return false;
        const Pixels share = rest_ / free_, freeBefore = free_;
        for (size_t i = 0; i < limits_.size(); ++i) {
            if (fixed_[i] || !breaks(share, limits_[i])) continue;
            fixed_[i] = std::max<Pixels>(0, wholePixels(limits_[i].*limit));
            rest_ -= *fixed_[i];
            --free_;
        }
        return free_ < freeBefore;
    }

    std::vector<SizeLimits> limits_;
    std::vector<std::optional<Pixels>> fixed_;
    Pixels rest_;  // of the length, for the children that are not fixed
    Pixels free_;  // the number of those children
};

Pixels crossSize(Pixels room, const SizeLimits& limits) {
    if (isBelowMin(room, limits))
        room = wholePixels(limits.min);
    else if (isAboveMax(room, limits))
        room = wholePixels(limits.max);
    return std::max<Pixels>(0, room);
}

FlowDirection resolved(FlowDirection direction, bool isWide) {
    using enum FlowDirection;
    if (direction == automatic) return isWide ? leftToRight : topDown;
    if (direction == autoReverse) return isWide ? rightToLeft : bottomUp;
    return direction;
}

}  // namespace

std::vector<zkrect> flowLayout(int width, int height, FlowDirection direction, double margin,
                               std::span<const FlowLimits> children) {
    using enum FlowDirection;
    direction = resolved(direction, width > height);
    const bool isRow = direction == leftToRight || direction == rightToLeft;
    const bool startsAtFarEdge = direction == leftToRight || direction == topDown;
    const Pixels length = isRow ? width : height, breadth = isRow ? height : width, gap = wholePixels(margin);

    std::vector<SizeLimits> mainLimits;
    for (const FlowLimits& child : children) mainLimits.push_back(isRow ? child.width : child.height);
    const Shares shares(length - (std::ssize(children) + 1) * gap, std::move(mainLimits));

    std::vector<zkrect> rects;
    Pixels offset = gap + shares.unused();
    for (const Pixels size : shares.sizes()) {
        const FlowLimits& child = children[rects.size()];
        const Pixels start = startsAtFarEdge ? length - offset - size : offset;
        const Pixels across = crossSize(breadth - 2 * gap, isRow ? child.height : child.width);
        rects.push_back(isRow ? layoutRect(start, gap, size, across) : layoutRect(gap, start, across, size));
        offset += size + gap;
    }
    return rects;
}

}  // namespace qv
