// Scan conversion of polygons, exact in integers: a pixel belongs to a polygon when its position lies inside or on a
// left or top edge. Faces that share an edge therefore neither overlap nor leave a gap.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>

#include "platform/window/window_types.h"

inline int64_t floorDivide(int64_t a, int64_t b) { return a / b - (a % b < 0); }  // b above 0
inline int64_t ceilDivide(int64_t a, int64_t b) { return a / b + (a % b > 0); }

// An edge, stepped row by row. x is the first pixel at or right of the edge in the current row; `rest` is the distance
// between the two, in units of 1 / unit.
struct ScanEdge {
    int32_t firstRow, endRow;
    int32_t x, xStep;
    int64_t unit, rest, restStep;
    int index;  // of the vertex that the edge starts from

    // Points in 1/scale pixel. False when no row of pixels crosses the edge between clipTop and clipBottom.
    bool start(int64_t x0, int64_t y0, int64_t x1, int64_t y1, int scale, int clipTop, int clipBottom) {
        if (y0 > y1) {
            std::swap(x0, x1);
            std::swap(y0, y1);
        }
        const int64_t top = std::max<int64_t>(ceilDivide(y0, scale), clipTop);
        const int64_t end = std::min<int64_t>(ceilDivide(y1, scale), clipBottom);
        if (top >= end) return false;
        firstRow = int32_t(top);
        endRow = int32_t(end);
        const int64_t dx = x1 - x0, dy = y1 - y0;
        unit = dy * scale;
        const int64_t place = x0 * dy + (top * scale - y0) * dx;
        x = int32_t(ceilDivide(place, unit));
        rest = int64_t(x) * unit - place;
        const int64_t step = floorDivide(dx, dy);
        xStep = int32_t(step);
        restStep = (dx - step * dy) * scale;
        return true;
    }
    void advance() {
        x += xStep;
        rest -= restStep;
        if (rest < 0) {
            rest += unit;
            ++x;
        }
    }
    double exactX() const { return x - double(rest) / double(unit); }
    bool leftOf(const ScanEdge& other) const {
        // Compares the exact positions. Cross-multiplied, because the two rests have different units.
        if (x != other.x) return x < other.x;
        return double(rest) * double(other.unit) > double(other.rest) * double(unit);
    }
};

// Fast if few edges are out of place. Gives up and returns false when it needs more steps than allowed.
inline bool moveIntoOrder(ScanEdge** first, ScanEdge** end, int64_t mostSteps) {
    for (ScanEdge** i = first; i < end; ++i) {
        ScanEdge* const edge = *i;
        ScanEdge** place = i;
        for (; place > first && edge->leftOf(*place[-1]) && mostSteps > 0; --place, --mostSteps) *place = place[-1];
        *place = edge;
    }
    return mostSteps > 0;
}

// Edges from the row above are nearly in order, unless the outline is a tangle. Many others can start in the same row,
// anywhere.
inline void sortManyEdges(ScanEdge** first, ScanEdge** started, ScanEdge** end) {
    const auto isLeft = [](const ScanEdge* a, const ScanEdge* b) { return a->leftOf(*b); };
    if (!moveIntoOrder(first, started, 8 * (started - first) + 1)) std::stable_sort(first, started, isLeft);
    std::stable_sort(started, end, isLeft);
    std::inplace_merge(first, started, end, isLeft);
}

// Calls span(row, left edge, right edge) for each pair of crossings within the clip's rows, even-odd. Point
// needs x and y.
template <class Point, class Span>
void scanPolygon(const Point* points, int n, int scale, int clipTop, int clipBottom, Span span) {
    constexpr int smallPolygon = 16;
    ScanEdge inlineEdges[smallPolygon];
    ScanEdge* inlineActive[smallPolygon];
    std::unique_ptr<ScanEdge[]> manyEdges;
    std::unique_ptr<ScanEdge*[]> manyActive;
    ScanEdge* edges = inlineEdges;
    ScanEdge** active = inlineActive;
    if (n > smallPolygon) {
        manyEdges = std::make_unique_for_overwrite<ScanEdge[]>(n);
        manyActive = std::make_unique_for_overwrite<ScanEdge*[]>(n);
        edges = manyEdges.get();
        active = manyActive.get();
    }

    int edgeCount = 0;
    for (int i = 0; i < n; ++i) {
        const Point &a = points[i], &b = points[i + 1 < n ? i + 1 : 0];
        if (edges[edgeCount].start(a.x, a.y, b.x, b.y, scale, clipTop, clipBottom)) edges[edgeCount++].index = i;
    }
    if (!edgeCount) return;
    std::sort(edges, edges + edgeCount, [](const ScanEdge& a, const ScanEdge& b) { return a.firstRow < b.firstRow; });

    int next = 0, activeCount = 0;
    for (int row = edges[0].firstRow; next < edgeCount || activeCount; ++row) {
        if (!activeCount) row = std::max(row, edges[next].firstRow);
        ScanEdge** const started = active + activeCount;
        while (next < edgeCount && edges[next].firstRow == row) active[activeCount++] = &edges[next++];
        if (activeCount <= smallPolygon)
            moveIntoOrder(active, active + activeCount, smallPolygon * smallPolygon);
        else
            sortManyEdges(active, started, active + activeCount);
        for (int i = 0; i + 1 < activeCount; i += 2) span(row, *active[i], *active[i + 1]);
        int kept = 0;
        for (int i = 0; i < activeCount; ++i) {
            if (active[i]->endRow == row + 1) continue;
            active[i]->advance();
            active[kept++] = active[i];
        }
        activeCount = kept;
    }
}
