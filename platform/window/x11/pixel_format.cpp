/*
 * Splits each colour mask of a visual into a shift and a largest value, from which pixels are
 * packed and unpacked.
 */
#include "platform/window/x11/pixel_format.h"

#include <bit>

#include "platform/window/x11/toolkit.h"

// 0x7e0 gives shift 5 and most_ 63. An empty mask gets 1, because unpack divides by it.
PixelFormat::Channel::Channel(unsigned long mask)
    : shift_(mask ? std::countr_zero(mask) : 0), most_(mask ? static_cast<uint32_t>(mask >> shift_) : 1) {}

PixelFormat::PixelFormat(const Visual* visual)
    : red_(visual->red_mask),
      green_(visual->green_mask),
      blue_(visual->blue_mask),
      isPlain_(visual->red_mask == 0xff0000 && visual->green_mask == 0xff00 && visual->blue_mask == 0xff) {}

PixelFormat::PixelFormat(Widget widget) : PixelFormat(ZJR_WidgetToDisplayInfo(widget)->getVisual()) {}
