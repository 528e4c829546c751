// Cuts a line to what can be drawn of it.
#pragma once

#include "include/render_buffer.h"

namespace qv::zbuffer {

// Where the clip rectangle cut a line, between 0 at its first end and 1 at its second. An end that was not moved, or
// only by the near plane, keeps what the caller gave it, and its place stays at `whole`.
struct LineCuts {
    static constexpr double whole = -1;
    double a = whole, b = whole;
};

// Moves the ends to where the near plane and the clip rectangle cut the line. False when nothing is left. The two
// may come back in the opposite order when both were outside.
bool LineClip(const RenderBuffer& buffer, TriVertex& a, TriVertex& b, LineCuts& cuts);

}  // namespace qv::zbuffer
