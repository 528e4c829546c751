#include "platform/window/x11/screen_image.h"

#include <X11/Xutil.h>
#include <sys/ipc.h>
#include <sys/shm.h>

#include <algorithm>
#include <bit>
#include <cstring>

#include "platform/window/window_types.h"

namespace {

bool attachFailed = false;
int noteFailure(Display*, XErrorEvent*) {
    attachFailed = true;
    return 0;
}

// Places one colour channel where the visual keeps it.
uint32_t channel(uint32_t eightBits, unsigned long mask) {
    const int width = std::popcount(mask), shift = mask ? std::countr_zero(mask) : 0;
    return width >= 8 ? eightBits << (shift + width - 8) : (eightBits >> (8 - width)) << shift;
}

}  // namespace

ScreenImage::~ScreenImage() {
    release();
    if (gc_) XFreeGC(display_, gc_);
}

void ScreenImage::release() {
    if (!image_) return;
    XShmDetach(display_, &segment_);
    image_->data = nullptr;
    XDestroyImage(image_);
    image_ = nullptr;
    shmdt(segment_.shmaddr);
}

bool ScreenImage::reserve(int width, int height) {
    if (image_ && image_->width >= width && image_->height >= height) return true;
    if (refused_) return false;
    refused_ = true;  // until everything below has worked
    if (!XShmQueryExtension(display_)) return false;
    // Some room to grow: a window that is dragged larger would attach a segment for every step.
    const int wide = (std::max(width, image_ ? image_->width : 0) + 255) & ~255,
              high = (std::max(height, image_ ? image_->height : 0) + 255) & ~255;
    release();
    XImage* image = XShmCreateImage(display_, visual_, depth_, ZPixmap, nullptr, &segment_, wide, high);
    if (!image) return false;
    if (image->bits_per_pixel != 32) {
        XDestroyImage(image);
        return false;
    }
    segment_.shmid = shmget(IPC_PRIVATE, size_t(image->bytes_per_line) * high, IPC_CREAT | 0600);
    void* memory = segment_.shmid < 0 ? reinterpret_cast<void*>(-1) : shmat(segment_.shmid, nullptr, 0);
    if (memory == reinterpret_cast<void*>(-1)) {
        if (segment_.shmid >= 0) shmctl(segment_.shmid, IPC_RMID, nullptr);
        XDestroyImage(image);
        return false;
    }
    segment_.shmaddr = image->data = static_cast<char*>(memory);
    segment_.readOnly = True;
    // A remote server may have the extension and still reject the segment.
    XSync(display_, False);
    attachFailed = false;
    const XErrorHandler before = XSetErrorHandler(noteFailure);
    XShmAttach(display_, &segment_);
    XSync(display_, False);
    XSetErrorHandler(before);
    shmctl(segment_.shmid, IPC_RMID, nullptr);  // removed with its last user, even if this process crashes
    if (attachFailed) {
        image->data = nullptr;
        XDestroyImage(image);
        shmdt(memory);
        return false;
    }
    image_ = image;
    refused_ = false;
    return true;
}

uint32_t* ScreenImage::convert(const uint32_t* pixels, int stride, const zkrect& part, uint32_t* to,
                               int toStride) const {
    const int width = part.right - part.left;
    const bool same = visual_->red_mask == 0xff0000 && visual_->green_mask == 0xff00 && visual_->blue_mask == 0xff;
    for (int y = part.top; y < part.bottom; ++y) {
        const uint32_t* from = pixels + size_t(y) * stride + part.left;
        uint32_t* row = to + size_t(y - part.top) * toStride;
        if (same)
            std::memcpy(row, from, size_t(width) * sizeof *row);
        else
            std::transform(from, from + width, row, [&](uint32_t pixel) {
                return channel(pixel >> 16 & 255, visual_->red_mask) | channel(pixel >> 8 & 255, visual_->green_mask) |
                       channel(pixel & 255, visual_->blue_mask);
            });
    }
    return to;
}

void ScreenImage::put(Window window, const uint32_t* pixels, int stride, const zkrect& part) {
    const int width = part.right - part.left, height = part.bottom - part.top;
    if (width <= 0 || height <= 0) return;
    if (!gc_) gc_ = XCreateGC(display_, window, 0, nullptr);
    if (reserve(width, height)) {
        // The server may still be reading the previous picture. It mostly is not, so the program need not wait for it.
        if (LastKnownRequestProcessed(display_) < lastPut_) XSync(display_, False);
        convert(pixels, stride, part, reinterpret_cast<uint32_t*>(image_->data), image_->bytes_per_line / 4);
        lastPut_ = NextRequest(display_);
        XShmPutImage(display_, window, gc_, image_, 0, 0, part.left, part.top, width, height, False);
        XFlush(display_);
        return;
    }
    row_.resize(size_t(width) * height);
    XImage* image = XCreateImage(display_, visual_, depth_, ZPixmap, 0, nullptr, width, height, 32, 0);
    if (!image) return;
    const uint32_t* converted = convert(pixels, stride, part, row_.data(), width);
    std::vector<char> packed;  // smaller pixels, as some remote displays have
    if (image->bits_per_pixel == 32) {
        image->byte_order = std::endian::native == std::endian::little ? LSBFirst : MSBFirst;
        image->data = reinterpret_cast<char*>(row_.data());
    } else {
        packed.resize(size_t(image->bytes_per_line) * height);
        image->data = packed.data();
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) XPutPixel(image, x, y, converted[size_t(y) * width + x]);
    }
    XPutImage(display_, window, gc_, image, 0, 0, part.left, part.top, width, height);
    image->data = nullptr;
    XDestroyImage(image);
}
