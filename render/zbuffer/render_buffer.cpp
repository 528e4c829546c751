// The render buffer itself: its memory, clearing it, and copying a finished frame to the window.
// The drawing functions are in the sources that fill in its slots (buffer_slots.h).

#include <algorithm>
#include <cstring>
#include <memory>

#include "include/internal/render_services.h"
#include "platform/core/errors.h"
#include "platform/core/saturate.h"
#include "platform/core/utilities.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/drawing/window_colors.h"
#include "platform/window/windows.h"
#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/buffer_values.h"

namespace {

using qv::zbuffer::farthestDepth;
using qv::zbuffer::packPixelRGB;

constexpr int trueColorVisual = 2;

// Allocates at least one element, so that null always means a failure.
template <class T>
T* allocate(int64_t count) {
    return static_cast<T*>(utMalloc(std::max<int64_t>(count, 1) * sizeof(T)));
}

// Clears the pointers as well, because fillInArrays takes any that is not null for an array it can
// keep.
void freeArrays(RenderBuffer& buffer) {
    for (void* array : {static_cast<void*>(buffer.colorBuffer), static_cast<void*>(buffer.depthBuffer),
                        static_cast<void*>(buffer.leftEdgeRows), static_cast<void*>(buffer.rightEdgeRows)})
        utFree(array);
    buffer.colorBuffer = buffer.depthBuffer = nullptr;
    buffer.leftEdgeRows = buffer.rightEdgeRows = nullptr;
}

// Allocates the missing arrays. If memory runs out or the buffer is too large, frees all of them and returns false.
bool fillInArrays(RenderBuffer& buffer, int64_t pixels) {
    // Works on the 64-bit count, because the capacity is cut to 32 bits and would hide a size that
    // is too large: 50000 by 50000 is 2,500,000,000 pixels and is refused.
    if (pixels <= INT32_MAX) {
        if (!buffer.colorBuffer) buffer.colorBuffer = allocate<uint32_t>(buffer.capacity);
        if (!buffer.depthBuffer) buffer.depthBuffer = allocate<uint32_t>(buffer.capacity);
        // The rows of the edges are allocated without a test, so both pointers must be null on
        // entry or their memory is lost. A new buffer is zeroed, and resize frees them first.
        buffer.leftEdgeRows = allocate<int32_t>(buffer.height);
        buffer.rightEdgeRows = allocate<int32_t>(buffer.height);
        if (buffer.colorBuffer && buffer.depthBuffer && buffer.leftEdgeRows && buffer.rightEdgeRows) return true;
    }
    freeArrays(buffer);
    // With no pixels left, clearing writes nothing, and a later resize that needs pixels finds a
    // capacity of 0 and allocates again.
    buffer.width = buffer.height = buffer.capacity = 0;
    return false;
}

// Widened before the multiplication: 70000 by 70000 would overflow 32 bits.
int64_t pixelCount(const RenderBuffer& buffer) { return static_cast<int64_t>(buffer.width) * buffer.height; }

// The height comes before the width in the rectangle's members.
zkrect wholeBuffer(const RenderBuffer& buffer) { return {0, 0, buffer.height, buffer.width}; }

// The arrays go first, since their pointers are in the buffer itself. The window and the colour
// table are not freed.
void destroy(RenderBuffer* buffer) {
    freeArrays(*buffer);
    utFree(buffer);
}

// Keeps the colour and depth arrays while the new size suits their capacity. Their old contents
// were laid out for the old width, so the frame has to be cleared and drawn again. The rows of the
// edges depend on the height and are always replaced.
void resize(RenderBuffer* buffer, int32_t width, int32_t height) {
    buffer->width = std::max(width, 0);
    buffer->height = std::max(height, 0);
    utFree(buffer->leftEdgeRows);
    utFree(buffer->rightEdgeRows);
    buffer->leftEdgeRows = buffer->rightEdgeRows = nullptr;

    // Spare capacity means that resizing a window with the pointer seldom allocates.
    constexpr double leastUsed = 0.1, withSpare = 1.8;
    const int64_t pixels = pixelCount(*buffer);
    // Reallocates when the pixels no longer fit or fill less than a tenth: with a capacity of
    // 1,000,000, above 1,000,000 or below 100,000 pixels. The lower limit gives memory back after
    // a large window has shrunk.
    if (pixels > buffer->capacity || leastUsed * buffer->capacity > static_cast<double>(pixels)) {
        // Saturates because the spare part can overflow: 1,500,000,000 pixels would ask for
        // 2,700,000,000. The limit still holds any size that fillInArrays accepts.
        buffer->capacity = qv::saturate<int32_t>(static_cast<double>(pixels) * withSpare);
        utFree(buffer->depthBuffer);
        utFree(buffer->colorBuffer);
        buffer->depthBuffer = buffer->colorBuffer = nullptr;
    }
    fillInArrays(*buffer, pixels);
}

// Copies of a block that stays in the nearest cache run at the speed of memory; storing words one by one does not.
void fill(uint32_t* words, int64_t count, uint32_t value) {
    constexpr int64_t block = 1024;
    const int64_t first = std::min(count, block);
    std::fill_n(words, first, value);
    // Copies the first block over and over; source and target never overlap, as copying starts one
    // block further on. For 2500 words, 1024 are stored, then 1024 and 452 copied.
    for (int64_t done = first; done < count; done += block)
        std::memcpy(words + done, words, std::min(block, count - done) * sizeof(uint32_t));
}

void clearColor(RenderBuffer* buffer, RgbPointer color) {
    // Read again for each frame, as the window's format may have changed. Later drawing packs its
    // colours with the same pixelInfo, so the colour has to be cleared before anything is drawn.
    wm_GetTrueColorPixelInfo(buffer->window, &buffer->pixelInfo);
    fill(buffer->colorBuffer, pixelCount(*buffer), packPixelRGB(color, buffer->pixelInfo));
}

// Only the pixels in use are cleared, not the spare capacity.
void clearDepth(RenderBuffer* buffer) { fill(buffer->depthBuffer, pixelCount(*buffer), farthestDepth); }

// Returns the frame as rows of the colour table, for windows that are not true colour.
auto ditheredFrame(RenderBuffer& buffer) {
    struct Free {
        void operator()(uint32_t* pixels) const { utFree(pixels); }
    };
    // Asks for at least one element, so that an empty buffer is not mistaken for a lack of memory.
    std::unique_ptr<uint32_t, Free> pixels(static_cast<uint32_t*>(
        utOutOfMemoryCheck(utCalloc(std::max<int64_t>(pixelCount(buffer), 1), sizeof(uint32_t)))));
    wm_InstallWindowDithermap(buffer.window, buffer.colorTable, true);
    dither_wrapper(buffer.window, buffer.height, buffer.width, buffer.colorBuffer, pixels.get(), buffer.colorTable);
    return pixels;
}

// A true colour window takes the frame as it is; for others it is first reduced to the colour
// table in a copy, and the frame itself stays unchanged.
void blit(RenderBuffer* buffer, const zkrect* destination) {
    if (wm_GetVisualType(buffer->window) == trueColorVisual) {
        wm_BlitTrue32(buffer->window, destination, buffer->colorBuffer);
        return;
    }
    const auto pixels = ditheredFrame(*buffer);
    WinSysBitData* bits =
        wm_CreateWinSysBitData(buffer->window, pixels.get(), buffer->width, buffer->height, buffer->colorTable);
    wm_WinSysBitBlit(buffer->window, destination, bits);
    wm_FreeWinSysBitData(buffer->window, bits);
}

// For true colour the rectangle is also a result: its left and top are kept, and the rest follows
// from the frame. With left 10 and a width of 300, right becomes 310.
WinSysBitData* makeWinSysBitData(RenderBuffer* buffer, zkrect* rect) {
    if (wm_GetVisualType(buffer->window) != trueColorVisual) {
        const auto pixels = ditheredFrame(*buffer);
        return wm_CreateWinSysBitData(buffer->window, pixels.get(), buffer->width, buffer->height, buffer->colorTable);
    }
    // The window may have changed since the frame was drawn; the bits are those of the frame.
    rect->right = rect->left + buffer->width;
    rect->bottom = rect->top + buffer->height;
    return wm_CreateWinSysBitData32(buffer->window, rect, buffer->colorBuffer, false);
}

void installBufferSlots(RenderBuffer& buffer) {
    buffer.blit = blit;
    buffer.destroy = destroy;
    buffer.clearColor = clearColor;
    buffer.clearDepth = clearDepth;
    buffer.resize = resize;
    buffer.makeWinSysBitData = makeWinSysBitData;
    // These lambdas capture nothing, so that they convert to the plain function pointers of the
    // slots.
    buffer.getDepthBuffer = [](RenderBuffer* b) { return b->depthBuffer; };
    buffer.getFaceOffsetFactor = [](RenderBuffer* b) { return b->faceOffsetFactor; };
    buffer.setFaceOffsetFactor = [](RenderBuffer* b, double factor) { b->faceOffsetFactor = factor; };
    buffer.getFaceOffsetBias = [](RenderBuffer* b) { return b->faceOffsetBias; };
    buffer.setFaceOffsetBias = [](RenderBuffer* b, double bias) { b->faceOffsetBias = bias; };
}

}  // namespace

RenderBuffer* RenderBufferCreate(int32_t width, int32_t height, Colortable_tag* table) {
    // Zeroed memory matters: fillInArrays would keep any pointer that is not null.
    auto* buffer = static_cast<RenderBuffer*>(utOutOfMemoryCheck(utCalloc(1, sizeof(RenderBuffer))));
    buffer->width = std::max(width, 0);
    buffer->height = std::max(height, 0);
    buffer->kind = qv::zbuffer::trueColorWithDepth;
    buffer->colorTable = table;
    buffer->faceOffsetFactor = 1.5;
    buffer->faceOffsetBias = 1e-4;
    buffer->evenDepths = unchangedDepths;
    // Has to follow the width and height, from which the clip rectangle is computed.
    RenderBufferSetContainerClip(buffer, nullptr);

    const int64_t pixels = pixelCount(*buffer);
    // Takes no spare at first; only resize adds it. The cut to 32 bits does no harm, because
    // fillInArrays also gets the full count.
    buffer->capacity = static_cast<int32_t>(std::min<int64_t>(pixels, INT32_MAX));
    if (!fillInArrays(*buffer, pixels)) {
        // The arrays are already gone, so only the buffer is left to free. Callers must expect
        // null.
        utFree(buffer);
        // Reports the arguments, because the buffer's own size has been set to 0 by now.
        dqWarningMsgIdAndTxt("ZEVRA:qv:zbtrue:NotEnoughMemory", "Not enough memory to render a %d by %d buffer.\n",
                             width, height);
        return nullptr;
    }
    installBufferSlots(*buffer);
    qv::zbuffer::installTriangleSlots(*buffer);
    qv::zbuffer::installLineSlots(*buffer);
    qv::zbuffer::installLitLineSlots(*buffer);
    qv::zbuffer::installShapeSlots(*buffer);
    qv::zbuffer::installColorTableSlots(*buffer);
    return buffer;
}

void RenderBufferBlit(RenderBuffer* buffer) {
    const zkrect whole = wholeBuffer(*buffer);
    buffer->blit(buffer, &whole);
}

void RenderBufferSetContainerClip(RenderBuffer* buffer, const zkrect* rect) {
    buffer->containerClip = rect ? *rect : zkrect{0, 0, INT32_MAX, INT32_MAX};  // the buffer may grow
    // Also drops any narrower clip rectangle set before; it must be set after the container's.
    RenderBufferSetClipRect(buffer, nullptr);
}

void RenderBufferSetClipRect(RenderBuffer* buffer, const zkrect* rect) {
    // Starts from the whole buffer each time, so that successive rectangles replace each other and
    // do not add up. In a buffer 100 wide, a container from 20 on and a rectangle from 0 to 50
    // leave 20 to 50. The result is for the present size; resize does not compute it again.
    const zkrect whole = wholeBuffer(*buffer);
    guiSectRect(&whole, &buffer->containerClip, &buffer->clipRect);
    if (rect) guiSectRect(&buffer->clipRect, rect, &buffer->clipRect);
}

// Points into the buffer: it shows later changes of the clip rectangle and is valid only until the
// buffer is destroyed.
zkrect* RenderBufferGetClipRect(RenderBuffer* buffer) { return &buffer->clipRect; }
