// Masked pictures on a page, such as the triangles of a texture. Programs smooth their edges, so that what lies behind
// would shine through between neighbours: those that follow each other are collected here, to be written as one.
#pragma once

#include <vector>

#include "platform/window/drawing/page_face.h"

struct CollectedPicture {
    zkrect at;
    std::vector<uint32_t> pixels;  // 0: transparent
    bool isOpaque(int x, int y) const;
    void add(const CollectedPicture&);  // which lies inside
};

class PagePictures {
public:
    bool isEmpty() const { return pictures_.empty(); }
    // False if the picture hides a line, or if there are too many: those collected so far have to be written before it.
    bool canTake(const CollectedPicture&) const;
    void add(CollectedPicture);
    // Short lines between the pictures wait until these have been written. False if this one must not.
    bool takeLine(const PageLine&);

    std::vector<CollectedPicture> takePictures();  // to be written first
    std::vector<PageLine> takeLines() { return std::exchange(lines_, {}); }

private:
    std::vector<CollectedPicture> pictures_;
    std::vector<PageLine> lines_;
    size_t pixels_ = 0;  // of all pictures
};
