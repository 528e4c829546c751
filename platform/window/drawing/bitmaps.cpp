// Finished pixels: blits, bitmaps that are kept, capture, and the fallbacks for palettes.
#include <algorithm>
#include <climits>
#include <vector>

#include "platform/window/drawing/colors.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/pixel_canvas.h"

// Moves finished pixels, packed as 0x00RRGGBB row by row, into a window's current draw target and
// reads them back. The functions in the unnamed namespace are entered in a method table by
// installBitmapMethods, and the wm_ functions reach them through that table. A bitmap owns a copy
// of its pixels from creation until it is freed, and drawing one ends in the same blit as loose
// pixels. Capturing builds a packed image first and then splits it into colour planes. drawPixels
// stands apart: it follows the window's current paint mode, which blit ignores.
struct WinSysBitData {
    int width, height;
    std::vector<uint32_t> pixels;
};

namespace {

// Returns 1 even when there is no target, no pixels or no area, so the result does not tell
// whether anything was drawn.
int blit(WinRec* window, const zkrect* at, const uint32_t* pixels) {
    DrawTarget* target = currentTarget(window);
    if (target && pixels && hasArea(*at)) target->image(*at, pixels, nullptr);
    return 1;
}

WinSysBitData* bitmapFromIndices(WinRec*, const uint32_t* indices, int w, int h, Colortable_tag* table) {
    if (!indices || w < 1 || h < 1) return nullptr;
    std::vector<uint32_t> colors = packedRows(table);
    // Fixed colours follow the table's rows, so with 64 rows and 3 fixed colours, index 65 picks
    // fixed[1]. Index 67 is past the end and becomes 0, black.
    for (int i = 0; table && i < table->fixedCount; ++i)
        colors.push_back(packedColor(table->fixed[i][0], table->fixed[i][1], table->fixed[i][2]));
    // Widening w before the multiplication keeps a large product from overflowing int.
    auto* bitmap = new WinSysBitData{w, h, std::vector<uint32_t>(size_t(w) * h)};
    std::transform(indices, indices + bitmap->pixels.size(), bitmap->pixels.begin(),
                   [&](uint32_t i) { return i < colors.size() ? colors[i] : 0; });
    return bitmap;
}

// Only the extent of the rectangle counts, not its position. The pixels are copied, so the caller
// may release its own afterwards.
WinSysBitData* bitmapFromPixels(WinRec*, const zkrect* size, const uint32_t* pixels, bool) {
    if (!pixels || !hasArea(*size)) return nullptr;
    const int width = size->right - size->left, height = size->bottom - size->top;
    return new WinSysBitData{width, height, {pixels, pixels + size_t(width) * height}};
}

int blitBitmap(WinRec* window, const zkrect* at, WinSysBitData* bitmap) {
    if (!bitmap) return 1;
    // Only the top left corner of the given rectangle is used. The extent must come from the
    // bitmap, because blit takes the row length from the rectangle; nothing is scaled.
    const zkrect place = {at->top, at->left, at->top + bitmap->height, at->left + bitmap->width};
    return blit(window, &place, bitmap->pixels.data());
}

int freeBitmap(WinRec*, WinSysBitData* bitmap) {
    delete bitmap;
    return 1;
}

// The caller provides 3 * width * height bytes; they stay untouched when the rectangle has no
// area.
int capture(WinRec* window, const zkrect* r, uint8_t* planes) {
    if (!planes || !hasArea(*r)) return 1;
    const std::vector<uint32_t> pixels = capturePixels(window, *r);
    splitIntoPlanes(pixels.data(), size_t(r->right - r->left), size_t(r->bottom - r->top), planes);
    return 1;
}

// The 16, 8 and 0 agree with the shifts by which splitIntoPlanes unpacks a pixel.
int pixelInfo(WinRec*, _TrueColorPixelInfo_tag* info) {
    *info = {255, 255, 255, 16, 8, 0};
    return 1;
}

}  // namespace

// Optional hooks that paint over a captured image in place. The array has exactly the size of the
// rectangle, row by row, so its first pixel is the rectangle's top left corner.
void (*layControlsOver)(WinRec*, const zkrect&, uint32_t* pixels) = nullptr;
void (*layFramePeersOver)(WinRec*, const zkrect&, uint32_t* pixels) = nullptr;

// Turns rows into columns: red fills the first plane, then green, then blue. In an image 2 wide
// and 3 high, the pixel at x = 1, y = 2 is read from index 5 and written to bytes 5, 11 and 17.
void splitIntoPlanes(const uint32_t* pixels, size_t width, size_t height, uint8_t* planes) {
    const size_t count = width * height;
    for (size_t x = 0; x < width; ++x)
        for (size_t y = 0; y < height; ++y) {
            const uint32_t pixel = pixels[y * width + x];
            uint8_t* out = planes + x * height + y;
            out[0] = uint8_t(pixel >> 16);
            out[count] = uint8_t(pixel >> 8);
            out[2 * count] = uint8_t(pixel);
        }
}

std::vector<uint32_t> capturePixels(WinRec* window, const zkrect& r) {
    if (!hasArea(r)) return {};
    const size_t width = size_t(r.right - r.left), height = size_t(r.bottom - r.top);
    // Starting with the background gives a defined colour to whatever part of the rectangle lies
    // outside the buffer, or to all of it when there is no buffer to read.
    std::vector<uint32_t> pixels(width * height, window->drawing.background);
    // A record without a window may still draw into a pushed buffer.
    const PixelTarget* buffer =
        window->system ? &window->system->buffer : dynamic_cast<const PixelTarget*>(currentTarget(window));
    // Clipping to the buffer keeps the row copies within its memory. The target index is relative
    // to r, not to the clipped part, so the copied pixels keep their place.
    const zkrect inside = buffer ? intersection(r, buffer->bounds()) : zkrect{};
    for (int y = inside.top; y < inside.bottom; ++y)
        std::copy_n(buffer->row(y) + inside.left, inside.right - inside.left,
                    &pixels[size_t(y - r.top) * width + (inside.left - r.left)]);
    // The order matters: what the second hook paints covers the first one's result where both
    // overlap.
    if (layControlsOver) layControlsOver(window, r, pixels.data());
    if (layFramePeersOver) layFramePeersOver(window, r, pixels.data());
    return pixels;
}

void installBitmapMethods(WindowMethods& methods) {
    methods.BlitTrue32 = blit;
    methods.GetImageTrueColor = capture;
    methods.GetTrueColorPixelInfo = pixelInfo;
    methods.CreateWinSysBitData = bitmapFromIndices;
    methods.CreateWinSysBitData32 = bitmapFromPixels;
    methods.WinSysBitBlit = blitBitmap;
    methods.FreeWinSysBitData = freeBitmap;
}

void installDrawingMethods(WindowMethods& methods) {
    installStateMethods(methods);
    installShapeMethods(methods);
    installShadingMethods(methods);
    installImageMethods(methods);
    installBitmapMethods(methods);
}

void drawPixels(WinRec* window, const zkrect& at, const uint32_t* pixels, const uint8_t* mask) {
    DrawTarget* target = currentTarget(window);
    if (!target || !hasArea(at)) return;
    const Paint paint = currentPaint(window);
    if (paint.mode == DRAW_BACKGROUND) {
        // In this mode the image only lends its shape: every pixel that the mask lets through gets
        // the one colour behind, and the given pixels are not read.
        const std::vector<uint32_t> plain(size_t(at.right - at.left) * size_t(at.bottom - at.top), paint.behind);
        return target->image(at, plain.data(), mask);
    }
    // Only a PixelTarget can combine with what is already there. Any other target gets the plain
    // image in XOR mode too.
    auto* buffer = paint.mode == DRAW_XOR ? dynamic_cast<PixelTarget*>(target) : nullptr;
    if (buffer)
        buffer->xorImage(at, pixels, mask, paint.behind);
    else
        target->image(at, pixels, mask);
}

int wm_BlitTrue32(WinRec* window, const zkrect* at, const uint32_t* pixels) {
    return callSlot(&WindowMethods::BlitTrue32, window, at, pixels);
}
int wm_GetImageTrueColor(WinRec* window, const zkrect* r, uint8_t* planes) {
    return callSlot(&WindowMethods::GetImageTrueColor, window, r, planes);
}
int wm_GetTrueColorPixelInfo(WinRec* window, _TrueColorPixelInfo_tag* info) {
    return methodsOf(window).GetTrueColorPixelInfo(window, info);
}
WinSysBitData* wm_CreateWinSysBitData(WinRec* window, const uint32_t* indices, int w, int h, Colortable_tag* table) {
    return callSlot(&WindowMethods::CreateWinSysBitData, window, indices, w, h, table);
}
WinSysBitData* wm_CreateWinSysBitData32(WinRec* window, const zkrect* size, const uint32_t* pixels, bool flag) {
    return callSlot(&WindowMethods::CreateWinSysBitData32, window, size, pixels, flag);
}
int wm_WinSysBitBlit(WinRec* window, const zkrect* at, WinSysBitData* bitmap) {
    return callSlot(&WindowMethods::WinSysBitBlit, window, at, bitmap);
}
int wm_FreeWinSysBitData(WinRec* window, WinSysBitData* bitmap) {
    return methodsOf(window).FreeWinSysBitData(window, bitmap);
}

// Replaces each pixel by the index, from 0, of the nearest table row; no error is spread to
// neighbours. An empty table gives 0 throughout.
void dither_wrapper(WinRec*, int h, int w, const uint32_t* in, uint32_t* out, Colortable_tag* table) {
    const std::vector<uint32_t>& rows = packedRows(table);
    const auto nearest = [&](uint32_t pixel) {
        size_t best = 0;
        int smallest = INT_MAX;
        for (size_t i = 0; i < rows.size(); ++i) {
            int distance = 0;
            for (int shift : {16, 8, 0}) {
                // Squared distances over three channels are at most 3 * 255 * 255 = 195075, which
                // fits an int. With rows black and white, 0x808080 is 49152 from black and 48387
                // from white, so it becomes 1.
                const int difference = int(pixel >> shift & 255) - int(rows[i] >> shift & 255);
                distance += difference * difference;
            }
            // The strict comparison lets the lowest index win among equally near rows.
            if (distance < smallest) smallest = distance, best = i;
        }
        return uint32_t(best);
    };
    const size_t count = h > 0 && w > 0 ? size_t(h) * w : 0;
    // A run of equal pixels is searched only once. This looks back at in[i - 1], so out must not
    // be the same array as in.
    for (size_t i = 0; i < count; ++i) out[i] = i && in[i] == in[i - 1] ? out[i - 1] : nearest(in[i]);
}

// Quantizes nothing: it clears both outputs and reports false, so a caller finds no stale palette
// in them.
bool fast_quantize(const uint32_t*, int, Colortable_tag*, Color_tag*** colours, int32_t* count) {
    *colours = nullptr;
    *count = 0;
    return false;
}
