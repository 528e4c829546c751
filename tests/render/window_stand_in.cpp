/*
 * Stands in for the window functions that a render buffer calls, so that its tests run without a
 * screen. Blits and images store their arguments in one global record, which a test can read after
 * the render buffer has run; what a call doesn't overwrite stays there from earlier ones. The
 * calls with a status to report return 1.
 */
#include "tests/render/window_stand_in.h"

#include <algorithm>

#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/window_colors.h"
#include "platform/window/text/fonts.h"
#include "platform/window/windows.h"

WindowStandIn windowStandIn;

int wm_GetVisualType(WinRec*) { return windowStandIn.visualType; }
double wm_PixelsPerPoint(WinRec*) { return 1; }

// Eight bits a channel with red at the top, the layout in which the test pictures read 0xff0000 as
// red.
int wm_GetTrueColorPixelInfo(WinRec*, _TrueColorPixelInfo_tag* info) {
    *info = {255, 255, 255, 16, 8, 0};
    return 1;
}

int wm_BlitTrue32(WinRec*, const zkrect* rect, const uint32_t* pixels) {
    windowStandIn.blitted = *rect;
    windowStandIn.blittedPixels = pixels;
    return 1;
}

// The bits are only passed on, so any address will do.
WinSysBitData* wm_CreateWinSysBitData(WinRec*, const uint32_t*, int, int, Colortable_tag*) {
    return reinterpret_cast<WinSysBitData*>(&windowStandIn);
}
WinSysBitData* wm_CreateWinSysBitData32(WinRec*, const zkrect*, const uint32_t*, bool) {
    return reinterpret_cast<WinSysBitData*>(&windowStandIn);
}
int wm_WinSysBitBlit(WinRec*, const zkrect* rect, WinSysBitData*) {
    windowStandIn.blitted = *rect;
    return 1;
}
int wm_FreeWinSysBitData(WinRec*, WinSysBitData*) { return 1; }
void wm_InstallWindowDithermap(WinRec*, Colortable_tag*, bool) {}
// Copies the pixels unchanged, so both arrays need room for height times width of them.
void dither_wrapper(WinRec*, int height, int width, const uint32_t* in, uint32_t* out, Colortable_tag*) {
    std::copy_n(in, height * width, out);
}

// Writes every requested pixel, so that a wrong position is detected.
void ExtractSubMatrixAndInterpolateIntoPixmap(WinRec*, void* firstPixel, int, int stride, int w, int h, const void*,
                                              int, int trueColor, int, int, int, int, int, const Real_rect* source,
                                              Colortable_tag*) {
    auto* pixels = static_cast<uint32_t*>(firstPixel);
    windowStandIn.imageCorner = pixels;
    windowStandIn.imageWidth = w;
    windowStandIn.imageHeight = h;
    windowStandIn.imageIsTrueColor = trueColor;
    windowStandIn.imageCells = *source;
    // The stride counts pixels. The product is taken in 64 bits, as a row far down a wide buffer
    // could exceed an int.
    for (int y = 0; y < h; ++y) std::fill_n(pixels + static_cast<int64_t>(y) * stride, w, 0xffffff);
}

void GetBumpOffsets(Bump_tag* bitmap, int* x, int* y) { *x = bitmap->offsetX, *y = bitmap->offsetY; }
void GetBumpSize(Bump_tag* bitmap, int* w, int* h) { *w = bitmap->width, *h = bitmap->height; }
const uint8_t* GetBumpData(Bump_tag* bitmap) { return bitmap->bytes.data(); }
