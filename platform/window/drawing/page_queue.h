// What was drawn on a page and is not written yet, in the order of drawing. A face and its edges arrive as separate
// calls, and the quadrilaterals of a surface as two triangles, with others between them; equal dots take less room
// together, and so do many small faces as a picture. So everything waits here until what belongs to it had time to
// come. Only what Cairo has to draw at its place in between, such as text or a new clip, ends the wait of all.
#pragma once

#include <deque>
#include <unordered_map>
#include <unordered_set>
#include <variant>

#include "platform/window/drawing/page_face.h"
#include "platform/window/drawing/page_picture.h"

constexpr int longestPath = 256;  // the time to draw a path that crosses itself grows faster than its length

struct PageDots {
    std::vector<Spoint2> centres;
    double radius;
    uint32_t rgb;
};

class PageWriter {
public:
    virtual bool write(const PageFace&) = 0;  // false if it has to be painted
    virtual void write(const PageLine&) = 0;
    virtual void write(const PageDots&) = 0;
    virtual void write(const PagePicture&) = 0;  // without its lines

protected:
    ~PageWriter() = default;
};

class PageQueue {
public:
    PageQueue(PageWriter& writer, double pixelsPerInch, double bytesPerPath)
        : writer_(writer), pixelsPerInch_(pixelsPerInch), bytesPerPath_(bytesPerPath), picture_(pixelsPerInch) {}

    // What shows of all that follows. Must be called while nothing waits.
    void setArea(const zkrect& area) { picture_.setArea(area); }
    // Completes a quadrilateral if one of its halves can move to the other without crossing a face between them.
    void add(PageFace);
    void add(PageLine);  // belongs to the face that was added last if it runs along its edges
    void addDot(Spoint2 centre, double radius, uint32_t rgb);
    void add(const PagePixels&);
    void writeAll();

private:
    using Item = std::variant<PageFace, PageLine, PageDots>;
    struct Run {  // of the oldest items
        size_t length;
        bool isPainted;  // or each is written by itself
    };
    bool joinHalves(PageFace&);  // true: it has become a part of one that waits
    void push(Item);
    void release(size_t kept);  // all but the newest
    Run nextRun(size_t most) const;
    bool isInMesh(const PageFace&) const;
    double bytesSaved(const PageFace&) const;
    void write(Item&);
    void paint(std::deque<Item>::iterator first, std::deque<Item>::iterator end);
    void paint(const PageFace&);
    void openPicture();  // after what it is to show was announced
    void writePicture();
    void joinToWritten(PageFace&);
    void joinLines(PageFace&);

    PageWriter& writer_;
    const double pixelsPerInch_, bytesPerPath_;
    PagePicture picture_;  // drawn before all items
    std::deque<Item> items_;
    PageFace* last_ = nullptr;                 // added or completed last, if nothing came after it
    std::unordered_map<uint64_t, int> edges_;  // how many faces have each
    std::unordered_set<uint64_t> writtenEdges_;
    std::unordered_multimap<uint32_t, Spoint2> writtenLines_;  // by their ends; those of outlined faces need no join
};
