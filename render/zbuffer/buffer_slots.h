// How the render buffer's functions come into its record: each source fills in the slots it draws.
#pragma once

#include <algorithm>

#include "include/render_buffer.h"

namespace qv::zbuffer {

void installColorTableSlots(RenderBuffer& buffer);  // everything that takes colour-table rows instead of colours
void installTriangleSlots(RenderBuffer& buffer);
void installLineSlots(RenderBuffer& buffer);
void installLitLineSlots(RenderBuffer& buffer);
void installShapeSlots(RenderBuffer& buffer);  // points, circles, masks, text bitmaps, images

// Where drawing may land: the clip rectangle may still be that of a larger frame. All zero when nothing is left.
inline zkrect drawingArea(const RenderBuffer& buffer) {
    const zkrect& clip = buffer.clipRect;
    const zkrect area = {std::max(clip.top, 0), std::max(clip.left, 0), std::min(clip.bottom, buffer.height),
                         std::min(clip.right, buffer.width)};
    return area.top < area.bottom && area.left < area.right ? area : zkrect{};
}

}  // namespace qv::zbuffer
