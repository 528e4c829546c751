/*
 * Decides which masked pictures can be merged, and lays them over each other in the order they
 * came. The caller asks canTake before add; when it refuses, what was collected has to be taken
 * and written first. Lines that wait are written after the pictures, so a new picture that ought
 * to cover one of them would end up below it, and canTake tests for that. takePictures and
 * takeLines each empty their own store.
 */
#include "platform/window/drawing/page_pictures.h"

#include <algorithm>

#include "platform/window/drawing/line_steps.h"
#include "platform/window/drawing/rectangles.h"

namespace {

constexpr size_t mostLines = 500, longestLine = 5;  // that wait
constexpr size_t mostPixels = 1 << 25;

// A line along an edge of the picture shows beside it, and is drawn again with the picture's own edges.
bool hidesPartOf(const CollectedPicture& picture, Spoint2 a, Spoint2 b) {
    // Looks at every second pixel of the part within the picture. A pixel counts as hidden if the
    // picture is opaque two pixels away to the left, right, top and bottom, so a line on the rim
    // does not count.
    constexpr int reach = 2;
    const LineSteps line(a, b);
    int first = 0, end = line.length + 1;
    line.clip(picture.at, first, end);
    for (int step = first; step < end; step += reach) {
        const Spoint2 p = line.pixel(step);
        const auto isOpaque = [&](int dx, int dy) { return picture.isOpaque(p.x + dx, p.y + dy); };
        if (isOpaque(-reach, 0) && isOpaque(reach, 0) && isOpaque(0, -reach) && isOpaque(0, reach)) return true;
    }
    return false;
}

}  // namespace

bool CollectedPicture::isOpaque(int x, int y) const {
    return x >= at.left && x < at.right && y >= at.top && y < at.bottom &&
           pixels[size_t(y - at.top) * size_t(at.right - at.left) + size_t(x - at.left)] != 0;
}

void CollectedPicture::add(const CollectedPicture& part) {
    const uint32_t* from = part.pixels.data();
    for (int y = part.at.top; y < part.at.bottom; ++y) {
        uint32_t* to = &pixels[size_t(y - at.top) * size_t(at.right - at.left) + size_t(part.at.left - at.left)];
        // Both pointers move on for transparent pixels too, which leave what an earlier picture
        // put there.
        for (int x = part.at.left; x < part.at.right; ++x, ++from, ++to)
            if (*from) *to = *from;
    }
}

bool PagePictures::canTake(const CollectedPicture& picture) const {
    return pixels_ + picture.pixels.size() <= mostPixels && std::ranges::none_of(lines_, [&](const PageLine& line) {
               // A closed line has one more segment, from its last point to its first: with 4
               // points it has 4, and an open one 3.
               const size_t count = line.points.size();
               for (size_t i = 0; i + !line.closed < count; ++i)
                   if (hidesPartOf(picture, line.points[i], line.points[i + 1 < count ? i + 1 : 0])) return true;
               return false;
           });
}

void PagePictures::add(CollectedPicture picture) {
    pixels_ += picture.pixels.size();
    pictures_.push_back(std::move(picture));
}

bool PagePictures::takeLine(const PageLine& line) {
    // Without a picture there is nothing to wait for, so the caller draws the line at once.
    if (isEmpty() || lines_.size() >= mostLines || line.points.size() < 2 || line.points.size() > longestLine)
        return false;
    lines_.push_back(line);
    return true;
}

// Pictures that lie far apart stay what they are.
std::vector<CollectedPicture> PagePictures::takePictures() {
    std::vector<CollectedPicture> pictures = std::exchange(pictures_, {});
    const size_t pixels = std::exchange(pixels_, 0);
    if (pictures.size() < 2) return pictures;
    zkrect around = pictures[0].at;
    for (const CollectedPicture& picture : pictures) guiUnionRect(&around, &picture.at, &around);
    const size_t area = size_t(around.right - around.left) * size_t(around.bottom - around.top);
    // Two pictures of 100 pixels each are merged if their common box has at most 800.
    if (area > 4 * pixels) return pictures;
    CollectedPicture whole = {around, std::vector<uint32_t>(area)};
    for (const CollectedPicture& picture : pictures) whole.add(picture);
    pictures.clear();
    pictures.push_back(std::move(whole));
    return pictures;
}
