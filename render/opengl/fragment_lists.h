// Exact transparency: the driver collects every transparent fragment in a list for its pixel, and each list is then
// sorted and blended here. Sorting faces would be wrong wherever they cross; peeling off one depth after another draws
// everything once for each layer and loses faces of equal depth.
#pragma once

#include <span>

#include "include/render_buffer.h"
#include "render/opengl/batch.h"

namespace qv::opengl {

// Blends the batches over the buffer's pixels within `box`. The opaque depths and serials must be bound to their units,
// and a framebuffer without attachments must be current. Returns false if memory ran out.
bool blendBatches(std::span<const Batch>, const zkrect& box, RenderBuffer&);

// Pixels are 0x00RRGGBB.
uint32_t blendPixel(uint32_t below, uint32_t above, float alpha);

}  // namespace qv::opengl
