// Draws on a Cairo surface. On a page, lines stay lines and text stays text; on an image they are antialiased.
#pragma once

#include <string>

#include "platform/window/drawing/cell_target.h"
#include "platform/window/drawing/page_queue.h"
#include "platform/window/drawing/svg_paths.h"

struct _cairo;
struct _cairo_surface;

class PageTarget : public DrawTarget, public CellTarget {
public:
    // Puts the target's top left corner at the given offset, in points from the page's top left corner. On an image
    // surface, each pixel shows `step` by `step` of the target's.
    PageTarget(_cairo_surface*, int width, int height, double pixelsPerInch, double leftPoints, double topPoints,
               int step = 1);
    ~PageTarget() override;
    PageTarget(const PageTarget&) = delete;

    void finish() { queue_.writeAll(); }  // after the last drawing
    const char* failure() const;          // null while all drawing has succeeded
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
    friend class PageQueue;
    std::unique_ptr<PageTarget> newTransparent() const;  // transparent, with the same clip
    void drawOnlyOnMesh(bool);                           // and nothing where it is transparent
    void draw(std::unique_ptr<PageTarget> picture);
    void draw(const PageFace&);
    void draw(const PageLine&);
    void draw(const PageDots&);
    void draw(const PageDrawing& drawing) { drawing.draw(*this); }
    zkrect inSteps(const zkrect&) const;                                   // in the pixels of an image
    void paint(const PageFace&);                                           // on an image
    void drawPart(Spoint2 a, Spoint2 b, const Stroke&, const PathStyle&);  // `from` and `to` of the stroke
    void fillCircle(Spoint2 centre, double outerRadius, double innerRadius, const Paint&);
    void usePaint(const Paint&);
    void drawPath(std::span<const Spoint2>, bool closed, const PathStyle&);
    SvgPaths* svgPaths();  // null on other pages; begins a group if need be
    void useClip(const std::vector<zkrect>&);
    void useStroke(const PathStyle&);  // for strokePath
    void strokePath();
    void addRectangle(const zkrect&);
    void addPath(std::span<const Spoint2>);
    void addDot(Spoint2 centre);
    void clipToVisible(_cairo_surface* picture, int left, int top);
    void drawPicture(_cairo_surface*, int left, int top, int filter);
    void addSvgText(const GlyphRun&, int x, int y);

    _cairo* cairo_;
    zkrect bounds_;
    double pixelsPerInch_;
    int step_;
    bool isImage_, isPdf_, isSvg_;
    bool isDirect_;         // or what is drawn waits in the queue
    double unitsPerPixel_;  // of the surface: points on a page, pixels on an image
    std::vector<zkrect> clip_;
    zkrect painted_{};  // on an image, in its pixels
    PageQueue queue_;
    std::shared_ptr<const std::vector<uint32_t>> colors_;  // of the last shaded polygon
    SvgPaths svgPaths_;
    std::string svgText_;  // invisible elements, because Cairo writes the letters as outlines that no one can search
};
