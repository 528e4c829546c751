// Decides whether a triangle is drawn as it is, not at all, or cut by one boundary of the drawing area. The
// pieces of a cut are clipped again, so that a triangle across several boundaries meets one of them at a
// time.
#pragma once

#include <span>

#include "include/render_records.h"
#include "platform/window/window_types.h"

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

// Which vertices are inside: bit 4 for the first, 2 for the second, 1 for the third. 0: nothing is drawn, 7:
// all of it, else the triangle was cut.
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
           v.z <= 2147483647.0;
}

}  // namespace qv::zbuffer
