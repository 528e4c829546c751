// Copies pixels to a window on the display: through shared memory if the server supports it, else as a request.
#pragma once

#include <X11/Xlib.h>
#include <X11/extensions/XShm.h>

#include <cstdint>

#include "platform/window/x11/pixel_format.h"

struct zkrect;

// A copy of `part` of a buffer of 0x00RRGGBB pixels, `stride` pixels a row, for XPutImage. The caller destroys it; null
// without memory.
XImage* makeImage(Display*, Visual*, int depth, const uint32_t* pixels, int stride, const zkrect& part);

class ScreenImage {
public:
    ScreenImage(Display* display, Visual* visual, int depth) : display_(display), visual_(visual), depth_(depth) {}
    ~ScreenImage();
    ScreenImage(const ScreenImage&) = delete;
    ScreenImage& operator=(const ScreenImage&) = delete;

    bool sharesMemory() { return reserve(1, 1); }
    // Copies such a part to the same position in the window.
    void put(Window, const uint32_t* pixels, int stride, const zkrect& part);

    // What was copied to each place, in rows of so many pixels. Empty if the server has no such memory in common with
    // us, or other pixels. What a larger picture does not cover is lost.
    struct Copied {
        const uint32_t* pixels = nullptr;
        int stride = 0;
    };
    Copied copied() const;

private:
    bool reserve(int width, int height);  // false: no shared memory
    void release();

    Display* display_;
    Visual* visual_;
    int depth_;
    GC gc_ = nullptr;
    XImage* image_ = nullptr;
    XShmSegmentInfo segment_{};
    unsigned long lastPut_ = 0;  // the number of the request that reads the segment
    bool refused_ = false;
};
