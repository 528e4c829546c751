// Filled polygons on pixels.
#include "platform/window/drawing/pixel_canvas.h"
#include "platform/window/drawing/polygon_scan.h"

namespace {

// One side of a triangle, stepped row by row. Like ScanEdge, but in 32 bits.
struct Side {
    int32_t x, step, rest, restStep, unit;

    // The bottom must lie below the top, since their distance is the divisor, and `row` not above
    // the top. fillTriangle builds a side only when it covers a row.
    Side(Spoint2 top, Spoint2 bottom, int row) {
        const int32_t dx = bottom.x - top.x;
        unit = bottom.y - top.y;
        step = dx / unit;
        restStep = dx - step * unit;
        // Division truncates toward zero, but advance() needs the floor: dx -5 over 3 rows gives
        // step -1 and restStep -2, corrected to -2 and 1.
        if (restStep < 0) {
            --step;
            restStep += unit;
        }
        x = top.x;
        rest = 0;
        if (row == top.y) return;
        const int64_t place = int64_t(row - top.y) * dx;
        const int64_t whole = ceilDivide(place, unit);
        x += int32_t(whole);
        rest = int32_t(whole * unit - place);
    }
    void advance() {
        // `rest` is how far x lies right of the exact side, in 1 / unit. With dx 5 over 3 rows, x
        // goes 0, 2, 4, 5 and rest goes 0, 1, 2, 0.
        rest -= restStep;
        const int32_t over = rest >> 31;  // branchless: a branch here would be unpredictable
        rest += unit & over;
        x += step - over;
    }
};

template <class Operation>
void fillRows(const Canvas& canvas, int row, int end, Side& left, Side& right, Operation operation) {
    // Both sides must already stand at `row`. They advance even where the clip hides the span, so
    // the long side is ready for the lower half when the upper one is done.
    for (; row < end; ++row) {
        const int from = std::max(left.x, canvas.clip.left), to = std::min(right.x, canvas.clip.right);
        if (from < to) drawSpan(canvas.at(from, row), to - from, operation);
        left.advance();
        right.advance();
    }
}

template <class Operation>
void fillTriangle(const Canvas& canvas, Spoint2 a, Spoint2 b, Spoint2 c, Operation operation) {
    if (a.y > b.y) std::swap(a, b);
    if (b.y > c.y) std::swap(b, c);
    if (a.y > b.y) std::swap(a, b);
    const int top = std::max<int>(a.y, canvas.clip.top), bottom = std::min<int>(c.y, canvas.clip.bottom);
    if (top >= bottom) return;

    // Positive when b lies right of the side from a to c, with y downwards; the long side then
    // bounds the spans on the left.
    const int64_t turn = int64_t(b.x - a.x) * (c.y - a.y) - int64_t(c.x - a.x) * (b.y - a.y);
    if (turn == 0) return;
    Side longSide(a, c, top);
    // With b outside the clip's rows one half is empty, and its side, whose height could be 0, is
    // not built.
    const int middle = std::clamp<int>(b.y, top, bottom);
    const auto fill = [&](Side& shortSide, int from, int to) {
        if (turn > 0)
            fillRows(canvas, from, to, longSide, shortSide, operation);
        else
            fillRows(canvas, from, to, shortSide, longSide, operation);
    };
    if (top < middle) {
        Side upper(a, b, top);
        fill(upper, top, middle);
    }
    if (middle < bottom) {
        Side lower(b, c, middle);
        fill(lower, middle, bottom);
    }
}

// A quadrangle whose sides do not cross is two triangles, which are filled much faster than by the general
// scan. Returns the corner from which to cut it, -1 when it cannot be cut.
int cutFrom(const Spoint2* p) {
    int right = 0, left = 0, lastRight = 0, lastLeft = 0;
    for (int i = 0; i < 4; ++i) {
        const Spoint2 a = p[(i + 3) % 4], b = p[i], c = p[(i + 1) % 4];
        const int64_t turn = int64_t(b.x - a.x) * (c.y - b.y) - int64_t(b.y - a.y) * (c.x - b.x);
        if (turn > 0) ++right, lastRight = i;
        if (turn < 0) ++left, lastLeft = i;
    }
    // Corners in a straight line, or two turns each way as in a bow tie, are left to the general
    // scan.
    if (right + left < 4 || right == 2) return -1;
    // For (0,0), (4,2), (8,0), (4,8) only corner 1 turns left, so the cut runs from (4,2) to
    // (4,8), inside the shape.
    return right == 1 ? lastRight : left == 1 ? lastLeft : 0;  // from the inward corner, if there is one
}

}  // namespace

void fillPolygonPixels(const Canvas& canvas, const Spoint2* points, int n, const Paint& paint) {
    withOperation(paint, [&](auto operation) {
        if (n == 3) return fillTriangle(canvas, points[0], points[1], points[2], operation);
        if (const int cut = n == 4 ? cutFrom(points) : -1; cut >= 0) {
            // Pixels on the cut fall to just one of the two triangles, so an operation that
            // toggles does not undo itself there.
            const Spoint2 first = points[cut], opposite = points[(cut + 2) % 4];
            fillTriangle(canvas, first, points[(cut + 1) % 4], opposite, operation);
            return fillTriangle(canvas, first, opposite, points[(cut + 3) % 4], operation);
        }
        scanPolygon(points, n, 1, canvas.clip.top, canvas.clip.bottom,
                    [&](int row, const ScanEdge& left, const ScanEdge& right) {
                        const int from = std::max(left.x, canvas.clip.left), to = std::min(right.x, canvas.clip.right);
                        if (from < to) drawSpan(canvas.at(from, row), to - from, operation);
                    });
    });
}
