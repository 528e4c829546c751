#include "platform/window/drawing/page_queue.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

constexpr size_t mostWaiting = 128;
constexpr size_t mostDots = 256;  // the time to draw a path that crosses itself grows faster than its length

uint64_t edgeKey(Spoint2 a, Spoint2 b) {  // the same in both directions
    const auto [low, high] = std::minmax({std::bit_cast<uint32_t>(a), std::bit_cast<uint32_t>(b)});
    return uint64_t(high) << 32 | low;
}

}  // namespace

void PageQueue::add(PageFace face) {
    writePictures();
    if (!joinHalves(face)) push(std::move(face));
}

bool PageQueue::joinHalves(PageFace& face) {
    for (size_t i = items_.size(); i-- > 0;) {
        auto* half = std::get_if<PageFace>(&items_[i]);
        if (!half) return false;
        if (!half->isHalfLike(face)) continue;
        PageFace whole = *half;
        if (!whole.join(face)) continue;
        const auto noneBetween = [&](auto isInTheWay) {
            return std::none_of(items_.begin() + std::ptrdiff_t(i) + 1, items_.end(),
                                [&](const Item& item) { return isInTheWay(std::get<PageFace>(item)); });
        };
        if (noneBetween([&](const PageFace& between) { return half->overlaps(between); })) {
            items_.erase(items_.begin() + std::ptrdiff_t(i));
            face = std::move(whole);
            return false;
        }
        // A neighbour would cover half of the line along the common edge, which is still to come.
        if (!noneBetween([&](const PageFace& between) { return face.overlaps(between) || face.sharesEdge(between); }))
            return false;
        last_ = &(*half = std::move(whole));
        return true;
    }
    return false;
}

void PageQueue::add(PageLine line) {
    if (line.isWhole() && last_ && last_->takeLine(line)) return;
    constexpr double widest = 1.5 / 72;  // inches: a later picture can cover one side of a wider line
    if (line.isWhole() && line.stroke.width <= widest * pixelsPerInch_ && pictures_.takeLine(line)) return;
    writePictures();
    push(std::move(line));
}

void PageQueue::addDot(Spoint2 centre, double radius, uint32_t rgb) {
    writePictures();
    auto* dots = items_.empty() ? nullptr : std::get_if<PageDots>(&items_.back());
    if (!dots || dots->centres.size() == mostDots || dots->radius != radius || dots->rgb != rgb) {
        push(PageDots{{}, radius, rgb});
        dots = &std::get<PageDots>(items_.back());
    }
    dots->centres.push_back(centre);
}

void PageQueue::add(CollectedPicture picture) {
    if (!items_.empty() || !pictures_.canTake(picture)) writeAll();
    pictures_.add(std::move(picture));
}

void PageQueue::push(Item item) {
    items_.push_back(std::move(item));
    last_ = std::get_if<PageFace>(&items_.back());
    if (items_.size() > mostWaiting) writeOldest();
}

void PageQueue::writeAll() {
    writePictures();
    while (!items_.empty()) writeOldest();
    writtenEdges_.clear();
    writtenLines_.clear();
}

void PageQueue::writeOldest() {
    Item item = std::move(items_.front());
    if (last_ == std::get_if<PageFace>(&items_.front())) last_ = nullptr;
    items_.pop_front();
    if (auto* face = std::get_if<PageFace>(&item)) {
        joinToWritten(*face);
    } else {
        writtenEdges_.clear();
        writtenLines_.clear();
    }
    std::visit([&](const auto& oldest) { writer_.write(oldest); }, item);
}

void PageQueue::writePictures() {
    for (const CollectedPicture& picture : pictures_.takePictures()) writer_.write(picture);
    for (const PageLine& line : pictures_.takeLines()) writer_.write(line);
}

void PageQueue::joinToWritten(PageFace& face) {
    for (int k = 0; k < int(face.corners_.size()); ++k)
        if (!writtenEdges_.insert(edgeKey(face.corners_[k], face.corners_[face.next(k)])).second)
            face.hasNeighbour_ = true;
    if (face.line_ && !face.isOutlined()) joinLines(face);
}

// Of several lines, the one that turns least goes on.
void PageQueue::joinLines(PageFace& face) {
    face.linesBefore_ = face.corners_;
    const auto join = [&](int corner, int from) {
        const Spoint2 at = face.corners_[corner], start = face.corners_[from];
        double straightest = 0;
        const auto [first, end] = writtenLines_.equal_range(std::bit_cast<uint32_t>(at));
        for (auto line = first; line != end; ++line) {
            const double x = line->second.x - at.x, y = line->second.y - at.y;
            const double straight = (x * (at.x - start.x) + y * (at.y - start.y)) / std::hypot(x, y);
            if (straight <= straightest) continue;
            straightest = straight;
            face.linesBefore_[corner] = line->second;
        }
    };
    const int count = int(face.corners_.size());
    for (int k = 0; k < count; ++k) {
        const int to = face.next(k);
        if (!face.edges_[k]) continue;
        if (!face.edges_[face.previous(k)]) join(k, to);
        if (!face.edges_[to]) join(to, k);
    }
    for (int k = 0; k < count; ++k) {
        const Spoint2 a = face.corners_[k], b = face.corners_[face.next(k)];
        if (!face.edges_[k] || a == b) continue;
        writtenLines_.emplace(std::bit_cast<uint32_t>(a), b);
        writtenLines_.emplace(std::bit_cast<uint32_t>(b), a);
    }
}
