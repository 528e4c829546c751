/*
 * Holds back drawing calls until it is clear whether the faces among them are written as polygons
 * or painted into one picture. Each call goes through beginPlotBox, so that a change of axes
 * writes what waits. Faces try to join an earlier half, lines try to become the outline of last_,
 * and the rest is appended. writeAll lets paintMesh move the mesh into picture_, puts that picture
 * on the page, and then writes the items that are left, which keeps the order of drawing.
 */
#include "platform/window/drawing/page_queue.h"

#include <algorithm>
#include <unordered_set>

#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/page_target.h"

namespace {

constexpr size_t mostWaiting = 1 << 16;
constexpr size_t incomplete = 128;  // the newest items, whose other halves may still come

bool isPicture(const PageItem& item) {
    const auto* drawing = std::get_if<PageDrawing>(&item);
    return drawing && drawing->isPicture;
}

}  // namespace

PageQueue::~PageQueue() = default;

void PageQueue::beginPlotBox() {
    if (plotBox_ != ws_GetCurrentAxis()) writeAll();
    plotBox_ = ws_GetCurrentAxis();
}

// When the queue is full, the mesh is painted to make room. If more than half of the items are
// still there, they were not part of a fine mesh, and all is written. last_ is cleared because a
// line that comes now no longer follows directly on a face.
void PageQueue::push(PageItem item) {
    if (items_.size() >= mostWaiting) {
        isVast_ = true;
        paintMesh();
        if (items_.size() > mostWaiting / 2) writeAll();
    }
    items_.push_back(std::move(item));
    last_ = nullptr;
}

void PageQueue::add(PageFace face) {
    beginPlotBox();
    // Dots may wait here from before the first face. They are written now, so that they do not
    // count as part of the mesh.
    if (faces_ == 0) writeAll();
    ++faces_;
    if (joinHalves(face)) return;
    push(std::move(face));
    last_ = &std::get<PageFace>(items_.back());
}

bool PageQueue::joinHalves(PageFace& face) {
    // With 200 items waiting, this looks at 199 down to 72. It stops at the first item that is not
    // a face, so those after i are all faces and std::get cannot throw.
    for (size_t i = items_.size(), end = i - std::min(i, incomplete); i-- > end;) {
        auto* half = std::get_if<PageFace>(&items_[i]);
        if (!half) return false;
        if (!half->isHalfLike(face)) continue;
        PageFace whole = *half;
        if (!whole.join(face)) continue;
        const auto noneBetween = [&](auto isInTheWay) {
            return std::none_of(items_.begin() + std::ptrdiff_t(i) + 1, items_.end(),
                                [&](const PageItem& item) { return isInTheWay(std::get<PageFace>(item)); });
        };
        if (noneBetween([&](const PageFace& between) { return half->overlaps(between); })) {
            // The older half moves up to the new one, and add appends the whole. Erasing from a
            // deque invalidates last_, which add sets again.
            items_.erase(items_.begin() + std::ptrdiff_t(i));
            face = std::move(whole);
            return false;
        }
        // A neighbour would cover half of the line along the common edge, which is still to come.
        if (!noneBetween([&](const PageFace& between) { return face.overlaps(between) || face.sharesEdge(between); }))
            return false;
        // Here the new half moves down into the place of the older one, and nothing is appended.
        last_ = &(*half = std::move(whole));
        return true;
    }
    return false;
}

void PageQueue::add(PageLine line) {
    if (line.isWhole() && last_ && last_->takeLine(line)) return;
    add(PageItem(std::move(line)));
}

void PageQueue::add(PageItem item) {
    const bool isLarge = isPicture(item);  // and would take much memory while it waits
    beginPlotBox();
    // Counting the picture as a face keeps it from being written at once below; paintMesh then
    // moves it into picture_.
    faces_ += isLarge;
    push(std::move(item));
    if (faces_ == 0) writeAll();
    if (isLarge) paintMesh();
}

void PageQueue::addDot(Spoint2 centre, double radius, uint32_t rgb) {
    beginPlotBox();
    auto* dots = items_.empty() ? nullptr : std::get_if<PageDots>(&items_.back());
    if (!dots || dots->centres.size() == longestPath || dots->radius != radius || dots->rgb != rgb) {
        push(PageDots{{}, radius, rgb});
        dots = &std::get<PageDots>(items_.back());
    }
    dots->centres.push_back(centre);
}

// The sides of a plot box and its grid come before the labels, and need no picture.
void PageQueue::addText(PageDrawing text) {
    constexpr int sides = 16;
    beginPlotBox();
    // This sets faces_ to zero, so add writes the text at once.
    if (faces_ < sides) writeAll();
    add(PageItem(std::move(text)));
}

bool PageQueue::isInMesh(const PageItem& item) {
    const auto* face = std::get_if<PageFace>(&item);
    return face ? face->hasNeighbour_ || face->shading_ : isPicture(item);
}

// Many polygons take much time and room. Between those without lines, what lies behind shines through, because programs
// smooth their edges. Markers and bars seldom have a common edge.
bool PageQueue::isFineMesh() const {
    constexpr double mostPolygons = 1 << 15;
    constexpr int mostWithoutLines = 1024;
    double polygons = 0;
    int withoutLines = 0;
    for (const PageItem& item : items_) {
        if (isPicture(item)) return true;
        if (!isInMesh(item)) continue;
        const PageFace& face = std::get<PageFace>(item);
        polygons += face.polygonCount();
        withoutLines += !face.line_;
    }
    return polygons > mostPolygons || withoutLines > mostWithoutLines;
}

// Two faces are neighbours if one has an edge that the other has in reverse. All edges have to be
// known before the first face is judged, hence two passes. The result also matters for faces
// written as polygons, since PageTarget widens their seams in an SVG.
void PageQueue::findNeighbours() {
    std::unordered_set<uint64_t> edges;
    const auto forFaces = [&](auto visit) {
        for (PageItem& item : items_)
            if (auto* face = std::get_if<PageFace>(&item)) visit(*face, face->edgeKeys());
    };
    forFaces([&](PageFace&, const auto& keys) { edges.insert(keys.begin(), keys.end()); });
    forFaces([&](PageFace& face, const auto& keys) {
        face.hasNeighbour_ = (isVast_ && !face.isFlat()) ||
                             std::ranges::any_of(keys, [&](uint64_t key) { return edges.contains(reversed(key)); });
    });
}

void PageQueue::paintMesh() {
    findNeighbours();
    if (!picture_ && !isFineMesh()) return;
    if (!picture_) picture_ = page_.newTransparent();
    // Counts the items up to the last one in the mesh: if that is the seventh of ten, seven are
    // taken and three stay. Once picture_ exists, later mesh has to go there too, whatever its
    // size.
    for (auto left = items_.rend() - std::find_if(items_.rbegin(), items_.rend(), isInMesh); left > 0; --left) {
        const PageItem& item = items_.front();
        const bool isBeside = !isInMesh(item);  // it stays what it is there
        if (isBeside) write(item);
        picture_->drawOnlyOnMesh(isBeside);
        std::visit([&](const auto& drawn) { picture_->draw(drawn); }, item);
        items_.pop_front();
    }
    last_ = nullptr;
}

void PageQueue::write(const PageItem& item) {
    // Makes the drawing methods draw instead of adding the item to this queue again.
    page_.isDirect_ = true;
    std::visit([&](const auto& drawn) { page_.draw(drawn); }, item);
    page_.isDirect_ = false;
}

void PageQueue::writeAll() {
    paintMesh();
    // The picture lies below what is left, so it has to come first.
    if (picture_) page_.draw(std::move(picture_));
    for (; !items_.empty(); items_.pop_front()) write(items_.front());
    last_ = nullptr;
    faces_ = 0;
    isVast_ = false;
}
