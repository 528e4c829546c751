// Draws on a Cairo surface. On a page, lines stay lines and text stays text; on an image they are antialiased.
#pragma once

#include <string>

#include "platform/window/drawing/cell_target.h"
#include "platform/window/drawing/page_queue.h"
#include "platform/window/drawing/svg_paths.h"

struct _cairo;
struct _cairo_surface;

class PageTarget : public DrawTarget, public CellTarget, PageWriter {
public:
    // Puts the target's top left corner at the given offset, in points from the page's top left corner. On an image
    // surface, one target pixel is one surface pixel.
    PageTarget(_cairo_surface*, int width, int height, double pixelsPerInch, double leftPoints, double topPoints);
    ~PageTarget() override;
    PageTarget(const PageTarget&) = delete;

    void finish() { writeWaiting(); }  // after the last drawing
    const char* failure() const;       // null while all drawing has succeeded
    // Adds what Cairo has not written to the finished SVG file. Returns false if the file has no place for it.
    bool completeSvg(std::string& svg) const;

    zkrect bounds() const override { return bounds_; }
    double pixelsPerInch() const override { return pixelsPerInch_; }
    void setClip(const ClipRegion*) override;
    void fillRect(const zkrect&, const Paint&) override;
    void fillPolygon(const Spoint2*, int n, const Paint&) override;
    void polyline(const Spoint2*, int n, bool closed, const Stroke&, const Paint&) override;
    void ring(Spoint2 centre, int radius, int width, const Paint& paint) override {
        fillCircle(centre, radius + width / 2.0, radius - width / 2.0, paint);
    }
    void disc(Spoint2 centre, double radius, const Paint&) override;
    void text(const GlyphRun&, int x, int y, const Paint&) override;  // in text/page_text.cpp
    void image(const zkrect& at, const uint32_t* pixels, const uint8_t* mask) override;

    bool takesCells() const override { return !isImage_; }
    void cells(const zkrect& at, const ImageCells&) override;
    void shadedPolygon(const Polygon2&, const double* rows, const std::vector<uint32_t>& colors) override;

private:
    void writeWaiting();  // must be called before anything is drawn with Cairo
    bool write(const PageFace&) override;
    void write(const PageLine&) override;
    void write(const PageDots&) override;
    void write(const PagePicture&) override;
    void drawPart(Spoint2 a, Spoint2 b, const Stroke&, const PathStyle&);  // `from` and `to` of the stroke
    void fillCircle(Spoint2 centre, double outerRadius, double innerRadius, const Paint&);
    void drawPath(std::span<const Spoint2>, bool closed, const PathStyle&);
    SvgPaths* svgPaths();  // null on other pages; begins a group if need be
    void usePaint(const Paint&);
    void useStroke(const PathStyle&);  // for strokePath
    void strokePath();
    void addRectangle(const zkrect&);
    void addPath(std::span<const Spoint2>);
    void addDot(Spoint2 centre);
    void clipTo(const PagePicture&);
    void drawPicture(_cairo_surface*, int left, int top, int filter);
    void addSvgText(const GlyphRun&, int x, int y);

    _cairo* cairo_;
    zkrect bounds_;
    double pixelsPerInch_;
    bool isImage_, isPdf_, isSvg_;
    double unitsPerPixel_;  // of the surface: points on a page, pixels on an image
    std::vector<zkrect> clip_;
    PageQueue queue_;
    std::shared_ptr<const std::vector<uint32_t>> colors_;  // of the last shaded polygon
    SvgPaths svgPaths_;
    std::string svgText_;  // invisible elements, because Cairo writes the letters as outlines that no one can search
};
