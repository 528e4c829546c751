// The pixels of a display as its visual packs them. Everywhere else in the library a pixel is 0x00RRGGBB.
#pragma once

#include <X11/Intrinsic.h>

#include <cstdint>

class PixelFormat {
public:
    explicit PixelFormat(const Visual*);
    explicit PixelFormat(Widget);  // of the display that the widget or gadget is on

    bool isPlain() const { return isPlain_; }  // 0x00RRGGBB, too
    uint32_t pixelOf(uint32_t color) const {
        return red_.pack(color >> 16 & 255) | green_.pack(color >> 8 & 255) | blue_.pack(color & 255);
    }
    uint32_t colorOf(unsigned long pixel) const {
        return red_.unpack(pixel) << 16 | green_.unpack(pixel) << 8 | blue_.unpack(pixel);
    }

private:
    // Values are rounded: if they were cut off, grey would look pink, because green often has one bit more.
    class Channel {
    public:
        explicit Channel(unsigned long mask);
        uint32_t pack(uint32_t value) const { return (value * most_ + 127) / 255 << shift_; }
        uint32_t unpack(unsigned long pixel) const { return ((pixel >> shift_ & most_) * 255 + most_ / 2) / most_; }

    private:
        int shift_;
        uint32_t most_;
    };

    Channel red_, green_, blue_;
    bool isPlain_;
};
