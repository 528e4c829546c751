// Installs the render buffer's functions: each source fills in the slots that it implements.
#pragma once

#include <algorithm>

#include "include/render_buffer.h"

namespace qv::zbuffer {

constexpr int32_t trueColorWithDepth = 3;  // the only RenderBuffer::kind

void installColorTableSlots(RenderBuffer& buffer);  // everything that takes colour-table rows instead of colours
void installTriangleSlots(RenderBuffer& buffer);
void installLineSlots(RenderBuffer& buffer);
void installLitLineSlots(RenderBuffer& buffer);
void installShapeSlots(RenderBuffer& buffer);  // points, circles, masks, text bitmaps, images

// Returns a clip rectangle limited to the buffer, since it may still be that of a larger frame. All zero if empty.
inline zkrect insideBuffer(const RenderBuffer& buffer, const zkrect& clip) {
    const zkrect area = {std::max(clip.top, 0), std::max(clip.left, 0), std::min(clip.bottom, buffer.height),
                         std::min(clip.right, buffer.width)};
    return area.top < area.bottom && area.left < area.right ? area : zkrect{};
}
inline zkrect drawingArea(const RenderBuffer& buffer) { return insideBuffer(buffer, buffer.clipRect); }

}  // namespace qv::zbuffer
