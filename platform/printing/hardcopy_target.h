// A gate between a window and its page. It drops what callbacks draw while the figure is laid out, so that a page holds
// one drawing.
#pragma once

#include "platform/window/drawing/page_target.h"

namespace hardcopy {

// The window's target for the length of one print. It starts closed, so that the layout can run
// with the page already in place; PrintJob opens it just before the real drawing. It has no way to
// close again, so each print makes a new one.
class HardcopyTarget : public DrawTarget, public CellTarget {
public:
    explicit HardcopyTarget(PageTarget& page) : page_(page) {}
    void open() { isOpen_ = true; }

    // Size and resolution come from the page even while the gate is closed, because the layout has
    // to measure for the page and not for the screen.
    zkrect bounds() const override { return page_.bounds(); }
    double pixelsPerInch() const override { return page_.pixelsPerInch(); }
    // Not gated: a clip leaves no marks, and one that is set during the layout is still in force
    // on the page after open().
    void setClip(const ClipRegion* region) override { page_.setClip(region); }
    void fillRect(const zkrect& rect, const Paint& paint) override {
        if (isOpen_) page_.fillRect(rect, paint);
    }
    void fillPolygon(const Spoint2* points, int n, const Paint& paint) override {
        if (isOpen_) page_.fillPolygon(points, n, paint);
    }
    void polyline(const Spoint2* points, int n, bool closed, const Stroke& stroke, const Paint& paint) override {
        if (isOpen_) page_.polyline(points, n, closed, stroke, paint);
    }
    void ring(Spoint2 centre, int radius, int width, const Paint& paint) override {
        if (isOpen_) page_.ring(centre, radius, width, paint);
    }
    void disc(Spoint2 centre, double radius, const Paint& paint) override {
        if (isOpen_) page_.disc(centre, radius, paint);
    }
    void text(const GlyphRun& run, int x, int y, const Paint& paint) override {
        if (isOpen_) page_.text(run, x, y, paint);
    }
    void image(const zkrect& at, const uint32_t* pixels, const uint8_t* mask) override {
        if (isOpen_) page_.image(at, pixels, mask);
    }
    // Tells what the page can take, whether or not the gate is open; cells() does the dropping.
    bool takesCells() const override { return page_.takesCells(); }
    void cells(const zkrect& at, const ImageCells& cells) override {
        if (isOpen_) page_.cells(at, cells);
    }
    void shadedPolygon(const Polygon2& polygon, const double* rows, const std::vector<uint32_t>& colors) override {
        if (isOpen_) page_.shadedPolygon(polygon, rows, colors);
    }

private:
    // Borrowed; the page must outlive this object.
    PageTarget& page_;
    bool isOpen_ = false;
};

}  // namespace hardcopy
