// What was drawn on a page and is not written yet, in the order of drawing. A face and its edges arrive as separate
// calls, and the quadrilaterals of a surface as two triangles, with others between them; equal dots take less room
// together. So everything waits here from the first face of a plot box on.
//
// A few faces are written as polygons. A fine mesh becomes one picture. What is drawn between its first and its last
// face is written below the picture, and shows on it where it lies on faces. What follows the last one is written on
// the picture.
#pragma once

#include <deque>
#include <functional>
#include <variant>

#include "platform/window/drawing/page_face.h"

class PageTarget;

constexpr int longestPath = 256;  // the time to draw a path that crosses itself grows faster than its length

struct PageDots {
    std::vector<Spoint2> centres;
    double radius;
    uint32_t rgb;
};
struct PageDrawing {  // anything else
    std::function<void(PageTarget&)> draw;
    bool isPicture = false;  // with transparent parts; then it is like a mesh
};
using PageItem = std::variant<PageFace, PageLine, PageDots, PageDrawing>;

class PageQueue {
public:
    explicit PageQueue(PageTarget& page) : page_(page) {}
    ~PageQueue();

    // Completes a quadrilateral if one of its halves can move to the other without crossing a face between them.
    void add(PageFace);
    void add(PageLine);  // belongs to the face that was added last if it runs along its edges
    void add(PageItem);
    void addDot(Spoint2 centre, double radius, uint32_t rgb);
    void addText(PageDrawing);
    void writeAll();

private:
    void beginPlotBox();
    void push(PageItem);
    bool joinHalves(PageFace&);             // true: it has become a part of one that waits
    static bool isInMesh(const PageItem&);  // call findNeighbours before
    bool isFineMesh() const;                // what waits
    void findNeighbours();
    void paintMesh();  // if it has to become a picture
    void write(const PageItem&);

    PageTarget& page_;
    std::unique_ptr<PageTarget> picture_;  // lies below all that waits
    std::deque<PageItem> items_;
    PageFace* last_ = nullptr;  // added or completed last, if nothing came after it
    int faces_ = 0;             // since all was written
    bool isVast_ = false;       // parts of the mesh are painted, so that faces may have lost sight of their neighbours
    int plotBox_ = 0;
};
