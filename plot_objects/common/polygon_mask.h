// Fills a polygon that lies at a single depth in one piece, without splitting it into triangles.
#pragma once

#include <span>

#include "include/render_buffer.h"
#include "platform/window/window_types.h"

namespace qv::plot {

// The even-odd rule decides what is inside. The polygon is clipped to the buffer's clip rectangle.
void fillPolygonAsMask(RenderBuffer*, std::span<const Real_point3> corners, double depth, const double* rgb);
void fillPolygonAsMask(RenderBuffer*, std::span<const Real_point3> corners, double depth, double colormapRow);

}  // namespace qv::plot
