// What was drawn on a page and is not written yet, in the order of drawing. A face and its edges arrive as separate
// calls, and the quadrilaterals of a surface as two triangles, with others between them; equal dots and neighbouring
// pictures take less room together. So everything waits here until what belongs to it had time to come. Only what Cairo
// has to draw at its place in between, such as text or a new clip, ends the wait of all.
#pragma once

#include <deque>
#include <unordered_map>
#include <unordered_set>
#include <variant>

#include "platform/window/drawing/page_face.h"
#include "platform/window/drawing/page_pictures.h"

struct PageDots {
    std::vector<Spoint2> centres;
    double radius;
    uint32_t rgb;
};

class PageWriter {
public:
    virtual void write(const PageFace&) = 0;
    virtual void write(const PageLine&) = 0;
    virtual void write(const PageDots&) = 0;
    virtual void write(const CollectedPicture&) = 0;

protected:
    ~PageWriter() = default;
};

class PageQueue {
public:
    explicit PageQueue(PageWriter& writer, double pixelsPerInch) : writer_(writer), pixelsPerInch_(pixelsPerInch) {}

    // Completes a quadrilateral if one of its halves can move to the other without crossing a face between them.
    void add(PageFace);
    void add(PageLine);  // belongs to the face that was added last if it runs along its edges
    void addDot(Spoint2 centre, double radius, uint32_t rgb);
    void add(CollectedPicture);
    void writeAll();

private:
    using Item = std::variant<PageFace, PageLine, PageDots>;
    bool joinHalves(PageFace&);  // true: it has become a part of one that waits
    void push(Item);
    void writeOldest();
    void writePictures();
    void joinToWritten(PageFace&);
    void joinLines(PageFace&);

    PageWriter& writer_;
    const double pixelsPerInch_;
    PagePictures pictures_;  // drawn before all items
    std::deque<Item> items_;
    PageFace* last_ = nullptr;  // added or completed last, if nothing came after it
    std::unordered_set<uint64_t> writtenEdges_;
    std::unordered_multimap<uint32_t, Spoint2> writtenLines_;  // by their ends; those of outlined faces need no join
};
