// A polygon on a page, with the lines along its edges: they are drawn one after the other, and written as one path.
#pragma once

#include <optional>
#include <vector>

#include "platform/window/drawing/draw_target.h"

struct PageLine {
    std::vector<Spoint2> points;
    bool closed;
    Stroke stroke;
    Paint paint;
    bool isWhole() const { return stroke.from == 0 && stroke.to == INT32_MAX; }
};

class PageFace {
public:
    PageFace(const Spoint2* corners, int n, const Paint& fill)
        : corners_(corners, corners + n), edges_(size_t(n)), fill_(fill) {}

    struct Line {
        Stroke stroke;
        Paint paint;
    };
    const std::vector<Spoint2>& corners() const { return corners_; }
    const Paint& fill() const { return fill_; }
    const std::optional<Line>& line() const { return line_; }  // of the edges that have one
    bool isOutlined() const;                                   // along every edge
    // Those that have a line, joined where they meet. Each begins and ends on the line of a face that was written
    // before, if there is one to go on from, up to `reach` pixels away: this face covers the end of it.
    std::vector<std::vector<Spoint2>> drawnEdges(double reach) const;
    bool hasNeighbour() const { return hasNeighbour_; }  // a face with a common edge was written just before

private:
    friend class PageQueue;
    bool isHalfLike(const PageFace&) const;  // both are triangles of the same colour
    bool join(const PageFace& half);         // on the other side of an edge that has no line
    bool takeLine(const PageLine&);          // if it runs along edges, and looks like those taken before
    bool overlaps(const PageFace&) const;    // in more than an edge; true if in doubt
    bool sharesEdge(const PageFace&) const;
    // Searches all edges of small faces only: an outline follows them in order. -1: none.
    int edgeBetween(Spoint2 a, Spoint2 b, int likely) const;
    bool isSmall() const { return corners_.size() <= 4; }
    int next(int corner) const { return corner + 1 < int(corners_.size()) ? corner + 1 : 0; }
    int previous(int corner) const { return (corner > 0 ? corner : int(corners_.size())) - 1; }

    std::vector<Spoint2> corners_;
    std::vector<bool> edges_;  // edge k runs from corner k to the next; true: it has a line
    Paint fill_;
    std::optional<Line> line_;
    bool hasNeighbour_ = false;
    std::vector<Spoint2> linesBefore_;  // the other ends of lines that reach a corner, one for each; the corner: none
};
