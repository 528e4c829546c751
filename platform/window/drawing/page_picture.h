// The part of a page that is a picture: faces that are too many or too small for polygons. Programs smooth the edges of
// polygons, so that what lies behind shines through between neighbours; within a picture nothing does.
#pragma once

#include <optional>
#include <vector>

#include "platform/window/drawing/page_face.h"
#include "platform/window/drawing/pixel_canvas.h"

struct PagePixels {
    zkrect at;
    const uint32_t* colors;
    const uint8_t* mask;  // 0: transparent
};

class PagePicture {
public:
    explicit PagePicture(double pixelsPerInch) : pixelsPerInch_(pixelsPerInch) {}

    bool isOpen() const { return isOpen_; }
    void setArea(const zkrect&);  // of the page, within which all is painted; call while it is not open
    void open();
    // What hides one of the lines belongs to the next picture. Small faces can do so together. So what comes at once is
    // announced first, and then added. `Drawn` is a PageFace or PagePixels.
    template <class Drawn>
    void announce(const Drawn&);
    bool hidesLine() const;  // by what was announced
    template <class Drawn>
    void add(const Drawn&);
    void addEdge(Spoint2 a, Spoint2 b, uint32_t rgb);  // closes a gap beside the face that was added last
    void addLine(PageLine);                            // to be drawn on the picture
    void close();

    int step() const { return step_; }  // the page's pixels for one of the picture
    const zkrect& used() const { return used_; }
    std::optional<uint32_t> colorAt(int x, int y) const;  // none: transparent
    bool isWhole() const;                                 // nothing is transparent where it is used
    const std::vector<PageLine>& lines() const { return lines_; }

private:
    // Call visit(x, y, colour) for each pixel, and return their box.
    template <class Visit>
    zkrect forPixelsOf(const PageFace&, Visit) const;
    template <class Visit>
    zkrect forPixelsOf(const PagePixels&, Visit) const;
    template <class Visit>
    void forPixelsBetween(Spoint2 a, Spoint2 b, zkrect& around, Visit);
    zkrect visiblePart(const zkrect& at) const { return intersection(inSteps(at), area_); }
    zkrect inSteps(const zkrect&) const;
    size_t placeOf(int x, int y) const {
        return size_t(y - area_.top) * size_t(area_.right - area_.left) + size_t(x - area_.left);
    }
    void paint(int x, int y, uint32_t rgb);

    const double pixelsPerInch_;
    bool isOpen_ = false;
    int step_ = 1;
    zkrect area_{}, used_{}, lined_{}, announced_{};  // in the picture's pixels
    std::vector<uint32_t> pixels_;
    std::vector<PageLine> lines_;
};
