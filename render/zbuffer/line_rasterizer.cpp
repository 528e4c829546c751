/*
 * Clips a line and turns it into a walk over buffer indexes, from its upper end to its lower one,
 * or from left to right within a row. Depths are adjusted and the ends clipped before they are
 * truncated to pixels and ordered; the steps follow from the ordered ends. After a false result
 * the walk is only partly filled and must not be used.
 */
#include "render/zbuffer/line_rasterizer.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace qv::zbuffer {

int32_t lineStylePhase = 0;

bool prepareWalk(const RenderBuffer& buffer, TriVertex a, TriVertex b, LineWalk& walk) {
    // Kept from before clipping, to detect whether LineClip returned the ends in the opposite
    // order.
    const double dx = b.x - a.x, dy = b.y - a.y;
    a.z = buffer.evenDepths(a.z);
    b.z = buffer.evenDepths(b.z);
    LineCuts& cuts = walk.cuts;
    if (!LineClip(buffer, a, b, cuts)) return false;
    if (cuts.a >= 0 && cuts.b >= 0 && cuts.a > cuts.b) std::swap(cuts.a, cuts.b);
    walk.reversed = dx * (b.x - a.x) < 0 || dy * (b.y - a.y) < 0;  // both ends cut, the later crossing found first

    TriVertexInt from = vertexToFixed(a), to = vertexToFixed(b);
    if (a.y > b.y || (from.y == to.y && a.x > b.x)) {
        std::swap(a, b);
        std::swap(from, to);
        walk.reversed = !walk.reversed;
    }
    // With huge coordinates, rounding errors can put a crossing anywhere.
    const auto isInside = [&](const TriVertexInt& p) {
        return p.x >= 0 && p.x < buffer.width && p.y >= 0 && p.y < buffer.height;
    };
    if (!isInside(from) || !isInside(to)) return false;

    walk.start = a;
    walk.first = from;
    const int32_t columns = std::abs(to.x - from.x), rows = to.y - from.y;
    const int64_t sideways = (to.x > from.x) - (to.x < from.x), down = rows > 0 ? buffer.width : 0;
    walk.length = std::max(columns, rows);
    walk.minor = std::min(columns, rows);
    // For 5 columns and 2 rows, the walk has 5 steps, 2 of them diagonal.
    walk.along = columns >= rows ? sideways : down;
    walk.diagonal = sideways + down;
    // The unsigned difference is read as signed, so depths may also fall along the line.
    if (walk.length > 0) walk.depthStep = static_cast<int32_t>(to.z - from.z) / walk.length;
    return true;
}

}  // namespace qv::zbuffer
