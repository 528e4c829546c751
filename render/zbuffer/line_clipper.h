// Clips lines at the near plane and the clip rectangle.
#pragma once

#include "include/render_buffer.h"

namespace qv::zbuffer {

// Where the clip rectangle cut a line, between 0 at its first end and 1 at its second. The value stays `whole` for
// an end that was not moved, or only by the near plane.
struct LineCuts {
    static constexpr double whole = -1;
    double a = whole, b = whole;
};

// Moves the ends to where the near plane and the clip rectangle cut the line. Returns false if nothing is left.
// If both ends were outside, they may be returned in the opposite order.
bool LineClip(const RenderBuffer& buffer, TriVertex& a, TriVertex& b, LineCuts& cuts);

}  // namespace qv::zbuffer
