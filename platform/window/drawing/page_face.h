// A polygon on a page, with the lines along its edges: they are drawn one after the other, and written as one path.
#pragma once

#include <bit>
#include <memory>
#include <optional>
#include <vector>

#include "platform/window/drawing/draw_target.h"

inline uint64_t reversed(uint64_t edgeKey) { return std::rotl(edgeKey, 32); }

struct PageLine {
    std::vector<Spoint2> points;
    bool closed;
    Stroke stroke;
    Paint paint;
    bool isWhole() const { return stroke.from == 0 && stroke.to == INT32_MAX; }
};

class PageFace {
public:
    struct Line {
        Stroke stroke;
        Paint paint;
    };
    struct Shading {
        std::vector<double> rows;  // of the colours, at each corner
        std::shared_ptr<const std::vector<uint32_t>> colors;
    };
    PageFace(const Spoint2* corners, int n, uint32_t color)
        : corners_(corners, corners + n), edges_(size_t(n)), color_(color) {}
    PageFace(const Spoint2* corners, int n, Shading shading) : PageFace(corners, n, 0) {
        shading_ = std::move(shading);
    }

    const std::vector<Spoint2>& corners() const { return corners_; }
    uint32_t color() const { return color_; }
    const std::optional<Shading>& shading() const { return shading_; }  // instead of the colour
    const std::optional<Line>& line() const { return line_; }           // of the edges that have one
    bool isOutlined() const;                                            // along every edge
    bool hasNeighbour() const { return hasNeighbour_; }                 // another face has a common edge
    bool isFlat() const;                                                // without width or height
    zkrect box() const;
    // Those that have a line, joined where they meet, and so much longer, because the next face covers their ends.
    std::vector<std::vector<Spoint2>> drawnEdges(double reach) const;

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
    double polygonCount() const;             // as many as its shading has bands; endless if it needs a picture
    std::vector<uint64_t> edgeKeys() const;  // a neighbour has the reversed key of the common edge
    int next(int corner) const { return corner + 1 < int(corners_.size()) ? corner + 1 : 0; }

    std::vector<Spoint2> corners_;
    std::vector<bool> edges_;  // edge k runs from corner k to the next; true: it has a line
    uint32_t color_;
    std::optional<Shading> shading_;
    std::optional<Line> line_;
    bool hasNeighbour_ = false;
};
