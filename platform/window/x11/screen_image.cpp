/*
 * Brings 0x00RRGGBB pixels into a window. put() asks reserve() for a shared segment that reaches
 * to the part's right and bottom edges, converts the pixels into it and has the server read them
 * there. Where reserve() fails, makeImage() builds a private image of just the part, which travels
 * inside the request. The segment is laid out like the window, from the top left corner, so
 * copied() can hand it out as a picture. lastPut_ ties each put() to the one before, whose pixels
 * the server may still be reading.
 */
#include "platform/window/x11/screen_image.h"

#include <X11/Xutil.h>
#include <sys/ipc.h>
#include <sys/shm.h>

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <cstring>
#include <random>

#include "platform/window/window_types.h"

namespace {

bool requestFailed = false;
// Xlib's default handler would end the program. An error arrives without data of ours, hence the
// variable outside the class.
int noteFailure(Display*, XErrorEvent*) {
    requestFailed = true;
    return 0;
}

// In another container the server may know other memory by the same number. So a picture has to arrive and come back.
bool arrivesAtServer(Display* display, XImage* shared) {
    constexpr int width = 8;  // too many bits to agree by chance
    std::random_device random;
    for (int x = 0; x < width; ++x) XPutPixel(shared, x, 0, random());
    const Pixmap copy = XCreatePixmap(display, DefaultRootWindow(display), width, 1, unsigned(shared->depth));
    const GC gc = XCreateGC(display, copy, 0, nullptr);
    XShmPutImage(display, copy, gc, shared, 0, 0, 0, 0, width, 1, False);
    // Waits for the reply, so the server has carried out the put before the pixels are compared.
    XImage* seen = XGetImage(display, copy, 0, 0, width, 1, AllPlanes, ZPixmap);
    XFreeGC(display, gc);
    XFreePixmap(display, copy);
    if (!seen) return false;
    bool same = true;
    for (int x = 0; x < width; ++x) same = same && XGetPixel(seen, x, 0) == XGetPixel(shared, x, 0);
    XDestroyImage(seen);
    return same;
}

// `to` is where the first pixel of the part goes. Its pixels must have 32 bits: makeImage() checks
// that before the call, and reserve() turns down other images.
void convert(const PixelFormat& format, const uint32_t* pixels, int stride, const zkrect& part, char* to,
             int bytesPerRow) {
    const int width = part.right - part.left;
    for (int y = part.top; y < part.bottom; ++y, to += bytesPerRow) {
        const uint32_t* from = pixels + size_t(y) * stride + part.left;
        if (format.isPlain())
            std::memcpy(to, from, size_t(width) * sizeof *from);
        else
            std::transform(from, from + width, reinterpret_cast<uint32_t*>(to),
                           [&](uint32_t color) { return format.pixelOf(color); });
    }
}

}  // namespace

XImage* makeImage(Display* display, Visual* visual, int depth, const uint32_t* pixels, int stride, const zkrect& part) {
    const int width = part.right - part.left, height = part.bottom - part.top;
    XImage* image = XCreateImage(display, visual, depth, ZPixmap, 0, nullptr, width, height, 32, 0);
    if (!image) return nullptr;
    image->data = static_cast<char*>(std::malloc(size_t(image->bytes_per_line) * height));  // goes with the image
    if (!image->data) {
        XDestroyImage(image);
        return nullptr;
    }
    const PixelFormat format(visual);
    if (image->bits_per_pixel == 32) {
        // XCreateImage has set the server's order, but convert() writes whole numbers in ours.
        // With the order stated, XPutImage swaps the bytes if the two differ.
        image->byte_order = std::endian::native == std::endian::little ? LSBFirst : MSBFirst;
        convert(format, pixels, stride, part, image->data, image->bytes_per_line);
        return image;
    }
    // XPutPixel knows the layout of other sizes. With masks 0xf800, 0x7e0 and 0x1f, 0x808080
    // becomes 16, 32 and 16, which is 0x8410.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            XPutPixel(image, x, y, format.pixelOf(pixels[size_t(part.top + y) * stride + part.left + x]));
    return image;
}

ScreenImage::~ScreenImage() {
    release();
    if (gc_) XFreeGC(display_, gc_);
}

// The data pointer is cleared first because XDestroyImage would pass it to free(), and this memory
// came from shmat(). The server has its own attachment until it reaches the detach request, so
// pictures sent earlier are still read.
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
    // One failure holds for the life of the object, also if a smaller segment worked before: from
    // then on put() sends requests.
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
    // shmat() reports failure as -1, not as null, so a failed shmget() is given the same value and
    // one test covers both.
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
    // Errors of earlier requests have reached the usual handler by now and cannot pass for a
    // refusal of the attach.
    requestFailed = false;
    const XErrorHandler before = XSetErrorHandler(noteFailure);
    XShmAttach(display_, &segment_);
    XSync(display_, False);
    const bool isAttached = !requestFailed, isShared = isAttached && arrivesAtServer(display_, image);
    if (isAttached && !isShared) XShmDetach(display_, &segment_);
    XSetErrorHandler(before);
    // Comes after the server has attached, since some systems let nobody attach a segment that is
    // marked for removal.
    shmctl(segment_.shmid, IPC_RMID, nullptr);  // removed with its last user, even if this process crashes
    if (!isShared) {
        image->data = nullptr;
        XDestroyImage(image);
        shmdt(memory);
        return false;
    }
    image_ = image;
    refused_ = false;
    return true;
}

ScreenImage::Copied ScreenImage::copied() const {
    if (!image_ || !PixelFormat(visual_).isPlain()) return {};
    return {reinterpret_cast<const uint32_t*>(image_->data), int(image_->bytes_per_line / sizeof(uint32_t))};
}

// `pixels` is the start of the whole buffer, not of the part. A first part from (100, 50) to (300,
// 80) reserves 300 by 80, rounded up to 512 by 256, and is written from byte 50 * 2048 + 100 * 4
// on.
void ScreenImage::put(Window window, const uint32_t* pixels, int stride, const zkrect& part) {
    const int width = part.right - part.left, height = part.bottom - part.top;
    if (width <= 0 || height <= 0) return;
    if (!gc_) gc_ = XCreateGC(display_, window, 0, nullptr);
    if (reserve(part.right, part.bottom)) {
        // The server may still be reading the previous picture. It mostly is not, so the program need not wait for it.
        if (LastKnownRequestProcessed(display_) < lastPut_) XSync(display_, False);
        convert(PixelFormat(visual_), pixels, stride, part,
                image_->data + size_t(part.top) * image_->bytes_per_line + part.left * sizeof *pixels,
                image_->bytes_per_line);
        // Has to stand right before XShmPutImage, as it takes the number that the next request
        // will get.
        lastPut_ = NextRequest(display_);
        XShmPutImage(display_, window, gc_, image_, part.left, part.top, part.left, part.top, width, height, False);
        XFlush(display_);
        return;
    }
    if (XImage* image = makeImage(display_, visual_, depth_, pixels, stride, part)) {
        XPutImage(display_, window, gc_, image, 0, 0, part.left, part.top, width, height);
        XDestroyImage(image);
    }
}
