// Decides whether a triangle is drawn as it is, not at all, or cut by one boundary of the drawing area. The
// pieces of a cut are clipped again, so that a triangle across several boundaries is cut by one at a
// time.
#pragma once

#include <span>

#include "include/render_records.h"
#include "platform/window/window_types.h"
#include "render/zbuffer/buffer_values.h"

namespace qv::zbuffer {

// A new vertex on an edge, `t` of the way from its first corner to its second. Corners count from 0 to 2.
struct CutPoint {
    TriVertex at;
    int from, to;
    double t;
};
struct TriangleCut {
    CutPoint p, q;
};

constexpr uint8_t noneInside = 0, firstInside = 4, secondInside = 2, thirdInside = 1, allInside = 7;

// Returns the mask of the vertices that are inside. Writes `cut` only if some are inside and some are not.
uint8_t TriangleClip(const zkrect& area, const TriVertex& a, const TriVertex& b, const TriVertex& c, TriangleCut& cut);

// The one or two triangles that are left, as corners: 0 to 2 the old ones, 3 P, 4 Q.
struct TrianglePiece {
    uint8_t corners[3];
};
std::span<const TrianglePiece> piecesOfCut(uint8_t inside);

// Triangles with three such vertices need no clipping. Depths between 0 and the near plane pass here, though the near
// plane would cut them.
inline bool liesInside(const zkrect& area, const TriVertex& v) {
    return v.x >= area.left && v.x < area.right && v.y >= area.top && v.y <= area.bottom && v.z >= 0 &&
           v.z <= farthestDepth;
}

}  // namespace qv::zbuffer
