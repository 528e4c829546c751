#include "platform/window/drawing/page_queue.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

constexpr size_t mostWaiting = 16384;  // enough to see that a picture takes less room
constexpr size_t incomplete = 128;     // the newest items, whose other halves or edges may still come

// The bytes that a picture takes, and those that each face adds in every row of its pixels.
constexpr double emptyPicture = 60'000, bytesPerRow = 0.4;

}  // namespace

void PageQueue::add(PageFace face) {
    if (!joinHalves(face)) push(std::move(face));
}

bool PageQueue::joinHalves(PageFace& face) {
    for (size_t i = items_.size(), end = i - std::min(i, incomplete); i-- > end;) {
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
    push(std::move(line));
}

void PageQueue::addDot(Spoint2 centre, double radius, uint32_t rgb) {
    auto* dots = items_.empty() ? nullptr : std::get_if<PageDots>(&items_.back());
    if (!dots || dots->centres.size() == longestPath || dots->radius != radius || dots->rgb != rgb) {
        push(PageDots{{}, radius, rgb});
        dots = &std::get<PageDots>(items_.back());
    }
    dots->centres.push_back(centre);
}

void PageQueue::add(const PagePixels& pixels) {
    release(0);
    picture_.announce(pixels);
    openPicture();
    picture_.add(pixels);
}

void PageQueue::push(Item item) {
    items_.push_back(std::move(item));
    last_ = std::get_if<PageFace>(&items_.back());
    if (items_.size() > mostWaiting) release(incomplete);
}

void PageQueue::writeAll() {
    release(0);
    writePicture();
    edges_.clear();
    writtenEdges_.clear();
    writtenLines_.clear();
}

void PageQueue::release(size_t kept) {
    for (size_t i = 0; i + kept < items_.size(); ++i)
        if (const auto* face = std::get_if<PageFace>(&items_[i]))
            for (int edge = 0; edge < int(face->corners_.size()); ++edge) ++edges_[face->edgeKey(edge)];
    while (items_.size() > kept) {
        const Run run = nextRun(items_.size() - kept);
        const auto first = items_.begin(), end = first + std::ptrdiff_t(run.length);
        if (run.isPainted)
            paint(first, end);
        else
            std::for_each(first, end, [&](Item& item) { write(item); });
        items_.erase(first, end);
    }
    if (items_.empty()) last_ = nullptr;
}

// A mesh becomes a picture as far as that saves most room. Thin lines are drawn over it; a later face could cover one
// side of a wider one.
PageQueue::Run PageQueue::nextRun(size_t most) const {
    const auto isThin = [&](const Stroke& stroke) { return stroke.width <= 1.5 / 72 * pixelsPerInch_; };
    if (const auto* line = std::get_if<PageLine>(&items_[0])) return {1, picture_.isOpen() && isThin(line->stroke)};
    const auto* first = std::get_if<PageFace>(&items_[0]);
    const bool hasLines = first && first->line_;
    double saved = picture_.isOpen() ? 0 : -emptyPicture, mostSaved = 0;
    size_t length = 0, painted = 0;
    for (; length < most; ++length) {
        const auto* face = std::get_if<PageFace>(&items_[length]);
        if (!face || !isInMesh(*face) || face->line_.has_value() != hasLines) break;
        if (hasLines && !isThin(face->line_->stroke)) break;
        saved += bytesSaved(*face);
        if (saved >= mostSaved) mostSaved = saved, painted = length + 1;
    }
    return painted > 0 ? Run{painted, true} : Run{std::max<size_t>(length, 1), false};
}

bool PageQueue::isInMesh(const PageFace& face) const {
    for (int edge = 0; edge < int(face.corners_.size()); ++edge)
        if (edges_.at(face.edgeKey(edge)) > 1) return true;
    return false;
}

// By painting it. A face of one colour shares its path with the line around it, which remains. The bands of a smooth
// one have more corners, and take most of the time and memory.
double PageQueue::bytesSaved(const PageFace& face) const {
    const auto [top, bottom] = std::ranges::minmax(face.corners_, {}, &Spoint2::y);
    const double pixels = bytesPerRow * (bottom.y - top.y) / picture_.step();
    if (face.shading_) return face.bandCount() * (2 * bytesPerPath_ - pixels);
    return (face.line_ ? 0 : bytesPerPath_) - pixels;
}

void PageQueue::write(Item& item) {
    writePicture();
    if (auto* face = std::get_if<PageFace>(&item)) {
        joinToWritten(*face);
        if (writer_.write(*face)) return;
        picture_.open();
        return paint(*face);
    }
    writtenEdges_.clear();
    writtenLines_.clear();
    if (const auto* line = std::get_if<PageLine>(&item)) writer_.write(*line);
    if (const auto* dots = std::get_if<PageDots>(&item)) writer_.write(*dots);
}

void PageQueue::paint(std::deque<Item>::iterator first, std::deque<Item>::iterator end) {
    if (auto* line = std::get_if<PageLine>(&*first)) return picture_.addLine(std::move(*line));
    while (first != end) {
        // Small faces can hide a line together. A face with lines can also hide those of the one before.
        const auto next = std::get<PageFace>(*first).line_ ? first + 1 : end;
        std::for_each(first, next, [&](const Item& item) { picture_.announce(std::get<PageFace>(item)); });
        openPicture();
        for (; first != next; ++first) paint(std::get<PageFace>(*first));
    }
}

void PageQueue::paint(const PageFace& face) {
    picture_.add(face);
    // Where no other face has the same edge, rounded corners can leave a gap between them.
    for (int edge = 0; edge < int(face.corners_.size()) && !face.shading_; ++edge)
        if (edges_.at(face.edgeKey(edge)) == 1)
            picture_.addEdge(face.corners_[edge], face.corners_[face.next(edge)], face.color_);
    if (!face.line_) return;
    for (std::vector<Spoint2>& edges : face.drawnEdges(0))
        picture_.addLine({std::move(edges), false, face.line_->stroke, face.line_->paint});
}

void PageQueue::openPicture() {
    if (picture_.hidesLine()) writePicture();
    if (!picture_.isOpen()) picture_.open();
}

void PageQueue::writePicture() {
    if (!picture_.isOpen()) return;
    if (hasArea(picture_.used())) writer_.write(picture_);
    for (const PageLine& line : picture_.lines()) writer_.write(line);
    picture_.close();
}

void PageQueue::joinToWritten(PageFace& face) {
    for (int k = 0; k < int(face.corners_.size()); ++k)
        if (!writtenEdges_.insert(face.edgeKey(k)).second) face.hasNeighbour_ = true;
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
