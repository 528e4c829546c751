// The slots for what is neither a line nor a triangle. Points, circles, masks and text bitmaps become runs of pixels;
// images go straight into the frame. Only masks and images read an alpha.
#include <algorithm>

#include "include/render_shading.h"
#include "platform/window/text/fonts.h"
#include "render/opengl/fragment_lists.h"
#include "render/opengl/primitives.h"
#include "render/zbuffer/buffer_slots.h"

namespace qv::opengl {
namespace {

// Calls visit(x, y, length) for each run of set pixels; isSet is given y * columns + x.
template <class IsSet, class Visit>
void forEachRun(int64_t columns, int64_t rows, IsSet isSet, Visit visit) {
    // The for loop's own ++x steps over the unset pixel that ended the run. In a row 0 1 1 0 1 the
    // visits are (1, y, 2) and (4, y, 1). A run also ends with its row, so it never goes on into
    // the next one.
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            const int first = x;
            while (x < columns && isSet(y * columns + x)) ++x;
            if (x > first) visit(first, y, x - first);
        }
}

// The bytes lie row after row without padding, one per pixel, and anything but 0 counts as set.
// Zero columns or rows give no run, and then `bytes` is not read.
void addBytes(const Ink& ink, double left, double top, int64_t columns, int64_t rows, const uint8_t* bytes) {
    forEachRun(
        columns, rows, [bytes](int64_t i) { return bytes[i] != 0; },
        [&](int x, int y, int length) { ink.addRun(left + x, top + y, length); });
}

// Both ends of `bounds` belong to the mask, hence the + 1: left 10 and right 12 make 3 columns.
// The subtraction is done in 64 bits so that extreme bounds cannot overflow.
void fillPolygonMask(RenderBuffer* buffer, const zkrect* bounds, double z, const uint8_t* mask, RgbPointer color) {
    Canvas& canvas = canvasOf(buffer);
    // Written as a negation so that a NaN alpha is turned away along with 0 and negative ones.
    if (!mask || !std::isfinite(z) || !(canvas.corner[0] > 0)) return;
    const double offset = buffer->getFaceOffsetBias(buffer) * zbuffer::depthPerBias;
    addBytes(Ink(canvas, buffer->clipRect, z, color, canvas.corner[0], offset), bounds->left, bounds->top,
             int64_t{bounds->right} - bounds->left + 1, int64_t{bounds->bottom} - bounds->top + 1, mask);
}

void drawTextBitmap(RenderBuffer* buffer, const TriVertex* anchor, Bump_tag* bitmap, RgbPointer color) {
    if (!bitmap || !isFinite(*anchor)) return;
    int offsetX = 0, offsetY = 0, columns = 0, rows = 0;
    GetBumpOffsets(bitmap, &offsetX, &offsetY);
    GetBumpSize(bitmap, &columns, &rows);
    // Truncation moves a corner towards 0, so -0.5 becomes column 0, whereas drawPoint rounds down
    // and gets -1. Text takes alpha 1, whatever the canvas holds.
    addBytes(Ink(canvasOf(buffer), buffer->clipRect, anchor->z, color, 1), std::trunc(anchor->x - offsetX),
             std::trunc(anchor->y - offsetY), columns, rows, GetBumpData(bitmap));
}

// ---- Markers, which the clip rectangle does not cut ----

Ink markerInk(RenderBuffer* buffer, const TriVertex& at, RgbPointer color) {
    return {canvasOf(buffer), zbuffer::insideBuffer(*buffer, buffer->containerClip), at.z, color, 1};
}

void drawPoint(RenderBuffer* buffer, const TriVertex* at, RgbPointer color) {
    if (isFinite(*at)) markerInk(buffer, *at, color).addRun(std::floor(at->x), std::floor(at->y), 1);
}

// Calls draw(scratch, centre) to draw a shape in software, and returns the runs of pixels that it covers.
template <class Draw>
std::vector<PixelRun> traceShape(Canvas& canvas, int width, int height, const TriVertex& centre, Draw draw) {
    // The scratch buffer is created on first use and then shared by later traces on this canvas.
    // Its contents last only until the next trace, so the runs are copied out.
    if (!canvas.scratch) canvas.scratch = RenderBufferCreate(0, 0, nullptr);
    RenderBuffer* scratch = canvas.scratch;
    std::vector<PixelRun> runs;
    if (!scratch) return runs;
    scratch->resize(scratch, width, height);
    // Without a depth buffer there is nothing to read back, and the shape comes out empty.
    if (!scratch->depthBuffer) return runs;
    // A covered pixel is recognised by depth 0. That needs a centre with z = 0, as both calls in
    // drawRound pass, and a depth buffer cleared just before the drawing.
    scratch->clearDepth(scratch);
    draw(scratch, &centre);
    forEachRun(
        scratch->width, scratch->height, [&](int64_t i) { return scratch->depthBuffer[i] == 0; },
        [&](int x, int y, int length) {
            runs.push_back({x, y, length});
        });
    return runs;
}

// A shape of a marker's size is traced once and kept; a larger one is traced where it lies in the frame.
template <class Draw>
void drawRound(RenderBuffer* buffer, const TriVertex& centre, RgbPointer color, double reach,
               const std::tuple<bool, double, double>& shape, Draw draw) {
    constexpr double largestKept = 100;
    constexpr size_t mostKept = 256;
    // `shape` is a key for lookup, and NaN never equals itself. Its second number needs no test of
    // its own, since a NaN there would make `reach` NaN too.
    if (!isFinite(centre) || !std::isfinite(reach) || std::isnan(std::get<2>(shape))) return;
    Canvas& canvas = canvasOf(buffer);
    const Ink ink = markerInk(buffer, centre, color);
    // The scratch takes the size of the frame here and the centre keeps its true place, so the
    // runs are already in frame coordinates. Nothing is kept, as they fit only this position.
    if (reach > largestKept) {
        for (const PixelRun& run : traceShape(canvas, buffer->width, buffer->height, {centre.x, centre.y, 0}, draw))
            ink.addRun(run.x, run.y, run.length);
        return;
    }
    // The store is emptied as a whole once it exceeds the limit, so it holds 257 shapes at most.
    // Dropped ones are traced again when next drawn.
    if (canvas.roundShapes.size() > mostKept) canvas.roundShapes.clear();
    // The odd size puts the centre on the middle pixel with a margin around the shape. A reach of
    // 3.5 gives middle 6 and size 13, that is pixels 0 to 12. A negative reach counts as 0.
    const double middle = std::ceil(std::max(reach, 0.0)) + 2;
    const int size = 2 * static_cast<int>(middle) + 1;
    // The colour is not part of the key, because the runs hold only positions and `ink` brings the
    // colour.
    const auto [kept, isNew] = canvas.roundShapes.try_emplace(shape);
    if (isNew) kept->second = traceShape(canvas, size, size, {middle, middle, 0}, draw);
    // The fraction of the centre is dropped so that one tracing serves all positions. With
    // centre.x 20.7 and middle 6, a run at x = 4 lands at 20 - 6 + 4 = 18.
    for (const PixelRun& run : kept->second)
        ink.addRun(std::trunc(centre.x) - middle + run.x, std::trunc(centre.y) - middle + run.y, run.length);
}

void drawCircle(RenderBuffer* buffer, const TriVertex* centre, double radius, RgbPointer color, LineWidth width) {
    // The reach adds the line width, at least 1, to the radius, so that the outline fits into the
    // scratch. The leading false keeps a circle apart from a ring with the same two numbers.
    drawRound(
        buffer, *centre, color, radius + std::max<int>(width, 1), {false, radius, width},
        [&](RenderBuffer* scratch, const TriVertex* at) { scratch->drawCircle(scratch, at, radius, color, width); });
}

void fillRing(RenderBuffer* buffer, const TriVertex* centre, double outer, double inner, RgbPointer color) {
    drawRound(buffer, *centre, color, outer, {true, outer, inner},
              [&](RenderBuffer* scratch, const TriVertex* at) { scratch->fillRing(scratch, at, outer, inner, color); });
}

// ---- Images ----

// The pixels of the frame that an image may cover
struct ImageArea {
    RenderBuffer& buffer;
    int left, top, right, bottom;

    // Corner 0 is taken as the top left and corner 2 as the bottom right. The right and bottom
    // ends are exclusive, and an image wholly outside leaves an empty or inverted area, for which
    // forEachPixel visits nothing.
    ImageArea(RenderBuffer& buffer, const Spoint2* corners) : buffer(buffer) {
        const zkrect area = zbuffer::insideBuffer(buffer, buffer.containerClip);
        left = std::max<int>(corners[0].x, area.left);
        top = std::max<int>(corners[0].y, area.top);
        right = std::min<int>(corners[2].x, area.right);
        bottom = std::min<int>(corners[2].y, area.bottom);
    }

    // The index counts the area's pixels row after row. It is the same on each pass, so it also
    // finds a pixel's place in what copy() returned.
    template <class Visit>
    void forEachPixel(Visit visit) const {
        size_t i = 0;
        for (int64_t y = top; y < bottom; ++y)
            for (int x = left; x < right; ++x) visit(buffer.colorBuffer[y * buffer.width + x], i++);
    }
    std::vector<uint32_t> copy() const {
        std::vector<uint32_t> pixels;
        // An inverted area counts as 0; cast to size_t, a negative width would ask for an enormous
        // reserve.
        pixels.reserve(static_cast<size_t>(std::max(right - left, 0)) * std::max(bottom - top, 0));
        forEachPixel([&](uint32_t pixel, size_t) { pixels.push_back(pixel); });
        return pixels;
    }
};

// Returns the alphas as a true-colour image of bytes, with 16 bits in green and blue. It is drawn like the colours, so
// each pixel gets its alpha and its colour from the same cell.
std::vector<uint8_t> alphaImage(const float* alphas, size_t count) {
    // Three planes follow one another, and the first, red, stays 0. An alpha of 0.5 becomes 32768,
    // stored as 128 in green and 0 in blue, and is read back as 32768 / 65535.
    std::vector<uint8_t> planes(3 * count);
    for (size_t i = 0; i < count; ++i) {
        const auto alpha = static_cast<uint32_t>(alphas[i] * 65535 + 0.5f);
        planes[count + i] = static_cast<uint8_t>(alpha >> 8);
        planes[2 * count + i] = static_cast<uint8_t>(alpha);
    }
    return planes;
}

template <ImageSlot RenderBuffer::*slot>
void drawImage(RenderBuffer* buffer, const Spoint2* corners, int rows, int columns, const void* data, int type,
               const Real_rect* visible, int flipX, int flipY) {
    Canvas& canvas = canvasOf(buffer);
    // From here on the colour buffer is read and written directly, so the frame has to be settled
    // first.
    canvas.frame.settle();
    const auto drawColors = [&] {
        (canvas.software.*slot)(buffer, corners, rows, columns, data, type, visible, flipX, flipY);
    };
    // With one alpha of 1 or more for the whole image there is nothing to blend, and the copies
    // are spared.
    if (!canvas.plane && canvas.corner[0] >= 1) return drawColors();

    const ImageArea area(*buffer, corners);
    const std::vector<uint32_t> below = area.copy();
    std::vector<uint32_t> alphas;
    if (canvas.plane) {
        const std::vector<uint8_t> image = alphaImage(canvas.plane, static_cast<size_t>(rows) * columns);
        // Corners, sizes, visible part and flips must match those of drawColors, or a pixel would
        // get the alpha of another cell.
        canvas.software.drawImageTrueColor(buffer, corners, rows, columns, image.data(), IMG_UINT8, visible, flipX,
                                           flipY);
        alphas = area.copy();
        area.forEachPixel([&](uint32_t& pixel, size_t i) { pixel = below[i]; });  // stays where a cell has no colour
    }
    drawColors();
    area.forEachPixel([&](uint32_t& pixel, size_t i) {
        // The low 16 bits are the green and blue that alphaImage filled. Where drawColors left a
        // pixel alone, both colours given to the blend are the same.
        pixel = blendPixel(below[i], pixel,
                           canvas.plane ? static_cast<float>(alphas[i] & 0xffff) / 65535 : canvas.corner[0]);
    });
}

}  // namespace

// canvas.software must hold the slots from before this call. drawImage calls through them and
// would otherwise call itself.
void installShapeSlots(RenderBuffer& buffer) {
    buffer.drawPoint = drawPoint;
    buffer.drawTextBitmap = drawTextBitmap;
    buffer.fillPolygonMask = fillPolygonMask;
    buffer.drawCircle = drawCircle;
    buffer.fillRing = fillRing;
    buffer.drawImageIndexed = drawImage<&RenderBuffer::drawImageIndexed>;
    buffer.drawImageTrueColor = drawImage<&RenderBuffer::drawImageTrueColor>;
}

}  // namespace qv::opengl
