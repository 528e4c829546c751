// The part of a page that is a picture: faces that are too many or too small for polygons. Programs smooth the edges of
// polygons, so that what lies behind shines through between neighbours; within a picture nothing does.
#pragma once

#include <optional>
#include <vector>

#include "platform/window/drawing/page_face.h"
#include "platform/window/drawing/pixel_canvas.h"

class PagePicture {
public:
    static constexpr double sharpEnough = 300;  // pixels to the inch

    explicit PagePicture(double pixelsPerInch) : pixelsPerInch_(pixelsPerInch) {}

    bool isOpen() const { return isOpen_; }
    void open(const zkrect& area);  // of the page, within which all is painted
    // Both return false if this would hide one of the lines: it belongs to the next picture.
    bool add(const PageFace&);
    bool add(const zkrect& at, const uint32_t* pixels, const uint8_t* mask);
    void addEdge(Spoint2 a, Spoint2 b, uint32_t rgb);  // closes a gap beside the face that was added last
    void addLine(PageLine);                            // to be drawn on the picture
    void close();

    int step() const { return step_; }  // the page's pixels for one of the picture
    const zkrect& used() const { return used_; }
    std::optional<uint32_t> colorAt(int x, int y) const;  // none: transparent
    bool isWhole() const;                                 // nothing is transparent where it is used
    const std::vector<PageLine>& lines() const { return lines_; }

private:
    template <class IsInside>
    bool hidesLine(const zkrect& at, IsInside) const;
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
    zkrect area_{}, used_{}, lined_{};  // in the picture's pixels; the last is around the lines
    std::vector<uint32_t> pixels_;
    std::vector<PageLine> lines_;
};
