// Pictures of Swing components. They are printed into an image, so neither a display nor a free screen is needed.
#include "platform/core/arrays/arrays.h"
#include "platform/java/frame_peer.h"
#include "platform/java/frames.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/pixel_canvas.h"
#include "platform/window/windows.h"

using namespace java;

namespace {

// Copies an int[] of 0xAARRGGBB, whose rows fill `place` from the bottom up as far as they go, over a part's pixels.
void layOver(xzjObject* array, zkrect place, const zkrect& part, uint32_t* pixels) {
    int* printed = xzjGetIntArrayElements(array);
    if (!printed) return;
    const int width = place.right - place.left;
    // The top edge follows from the array's length, so the last printed row always meets the
    // bottom of `place`. For a place of 400 rows, an array of 425 rows starts 25 rows above its
    // top, and one of 100 rows leaves the upper 300 alone.
    place.top = place.bottom - xzjGetArrayLength(array) / width;
    // Clipping to both rectangles keeps both indices below in range. With `place.top` 70 and
    // `part.top` 60, row 70 is read from printed row 0 and written to row 10 of the part.
    const zkrect both = intersection(place, part);
    for (int y = both.top; y < both.bottom; ++y)
        for (int x = both.left; x < both.right; ++x)
            pixels[size_t(y - part.top) * (part.right - part.left) + (x - part.left)] =
                printed[size_t(y - place.top) * width + (x - place.left)] & 0xffffff;
    xzjReleaseIntArrayElements(array, printed);
}

enum class Bars { without, with };

// The buffer is copied into the frame's picture before Java prints, so that the print starts from
// the current pixels. The result owns the int[].
Ref printFrame(FramePeer& peer, Bars bars) {
    static Method print(figurePeerClass, "print", "(IIZ)[I");
    const PixelTarget& buffer = peer.window()->system->buffer;
    peer.copyPixels(buffer.bounds());
    return print(peer.frame(), {buffer.width(), buffer.height(), bars == Bars::with}).object;
}

Ref printComponent(xzjObject* peer, int width, int height) {
    constexpr int64_t mostPixels = 8192 * 8192;
    static StaticMethod print("com/tavrin/qv/peer/PrintImage", "of", "(Ljava/lang/Object;II)[I");
    static Method contains(figurePeerClass, "contains", "(Ljava/lang/Object;)Z");
    // The product is taken in 64 bits, as 65536 x 65536 would overflow an int. 8192 x 8192 still
    // passes; one more row does not.
    if (int64_t(width) * height > mostPixels) dqErrMsg(StandardError::outOfMemory);
    // A container shows its part of the figure's picture, which Java gets only while the frame is on a screen.
    for (WinRec* window : openWindows())
        if (FramePeer* frame = FramePeer::of(window); frame && contains(frame->frame(), {peer}).toBool())
            frame->copyPixels(window->system->buffer.bounds());
    return checked([&] { return print({peer, width, height}).object; });
}

}  // namespace

// Only a frame with children is printed, without bars and over the buffer's bounds, so `part` is
// in the buffer's coordinates here.
void java::layPeersOver(WinRec* window, const zkrect& part, uint32_t* pixels) {
    static Method hasChildren(figurePeerClass, "hasChildren", "()Z");
    FramePeer* peer = FramePeer::of(window);
    if (peer && hasChildren(peer->frame()).toBool())
        layOver(printFrame(*peer, Bars::without).get(), window->system->buffer.bounds(), part, pixels);
}

// Here `part` is in screen coordinates. A frame is chosen by its outer rectangle, so one of which
// only the bars lie in the part counts too, but its print is aligned with the bottom of the inner
// one. Later windows in the list overwrite earlier ones where they overlap.
void GetframeJava(const zkrect* part, uint8_t* planes) {
    if (!part || !planes || !hasArea(*part)) return;
    const int width = part->right - part->left, height = part->bottom - part->top;
    std::vector<uint32_t> pixels(size_t(width) * height);
    for (WinRec* window : openWindows())
        if (FramePeer* peer = FramePeer::of(window);
            peer && window->appearance.shown && hasArea(intersection(window->geometry.outer, *part)))
            layOver(printFrame(*peer, Bars::with).get(), window->geometry.inner, *part, pixels.data());
    splitIntoPlanes(pixels.data(), width, height, planes);
}

void QKV_GetPrintImage(xzjObject* peer, int width, int height, dqArray_tag** result) {
    const Ref printed = peer && width > 0 && height > 0 ? printComponent(peer, width, height) : Ref();
    if (!printed) {
        *result = dqCreateDoubleMatrix(0, 0, 0);
        return;
    }
    // The order is top, left, bottom, right, so height comes before width. Place and part are the
    // same, which makes every printed row land in the picture; rows that the array lacks stay 0.
    const zkrect all = {0, 0, height, width};
    std::vector<uint32_t> pixels(size_t(width) * height);
    layOver(printed.get(), all, all, pixels.data());
    const int dimensions[] = {height, width, 3};
    *result = dqMakeNumeric(3, dimensions, dqUINT8, 0);
    splitIntoPlanes(pixels.data(), width, height, static_cast<uint8_t*>(dqEditElements(*result)));
}
