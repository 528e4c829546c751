// The destination of drawing: a clip and a few primitives. The wm_ functions turn a window's state and their arguments
// into these calls and know nothing of screens or pages.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/window/drawing/clip_region.h"
#include "platform/window/window_types.h"

struct Paint {
    uint32_t rgb;
    int mode;         // DrawMode
    uint32_t behind;  // what background mode draws in, and what xor drawing toggles against
};
struct Stroke {
    double width;          // pixels
    int type, join;        // LineType, LineJoin
    double dashStart = 0;  // pixels of the dashes that lie before the first point
    // The part to draw of a dashed line between two points, in pixels along its longer direction.
    int from = 0, to = INT32_MAX;
};
struct GlyphRun;  // device font, glyphs, their places and angle (text/glyphs.h)

class DrawTarget {
public:
    virtual ~DrawTarget();
    virtual zkrect bounds() const = 0;
    virtual double pixelsPerInch() const = 0;
    virtual void setClip(const ClipRegion*) = 0;  // null: unclipped; takes a snapshot
    virtual void fillRect(const zkrect&, const Paint&) = 0;
    // Ovals and round corners arrive as polygons
    virtual void fillPolygon(const Spoint2*, int n, const Paint&) = 0;
    virtual void polyline(const Spoint2*, int n, bool closed, const Stroke&, const Paint&) = 0;
    // A circle under a pen, and a filled one. Polygons of whole pixels would be lumpy on a page.
    virtual void ring(Spoint2 centre, int radius, int width, const Paint&) = 0;
    virtual void disc(Spoint2 centre, double radius, const Paint&) = 0;
    virtual void text(const GlyphRun&, int x, int y, const Paint&) = 0;
    // Shaded polygons, warps, blits. Rows as wide as the rectangle; where the mask is 0 nothing is drawn.
    virtual void image(const zkrect& at, const uint32_t* pixels, const uint8_t* mask) = 0;
};

// A buffer of 0x00RRGGBB pixels, row by row. Every primitive touches a pixel at most once per call, so that drawing
// twice with xor restores what was there.
class PixelTarget : public DrawTarget {
public:
    PixelTarget(int width, int height, double pixelsPerInch);
    uint32_t* row(int y) { return pixels_.data() + size_t(y) * stride_; }
    const uint32_t* row(int y) const { return pixels_.data() + size_t(y) * stride_; }
    int stride() const { return stride_; }  // pixels from one row to the next, at least the width
    int width() const { return width_; }
    int height() const { return height_; }
    void resize(int width, int height, uint32_t background);  // keeps the old contents
    void setPixelsPerInch(double value) { pixelsPerInch_ = value; }

    // What was drawn since the last clearDamage: one rectangle, without area when nothing was.
    const zkrect& damage() const { return damage_; }
    void addDamage(const zkrect&);
    void clearDamage() { damage_ = {}; }

    zkrect bounds() const override { return {0, 0, height_, width_}; }
    double pixelsPerInch() const override { return pixelsPerInch_; }
    void setClip(const ClipRegion*) override;
    void fillRect(const zkrect&, const Paint&) override;
    void fillPolygon(const Spoint2*, int n, const Paint&) override;
    void polyline(const Spoint2*, int n, bool closed, const Stroke&, const Paint&) override;
    void ring(Spoint2 centre, int radius, int width, const Paint&) override;  // both in pixel_circles.cpp
    void disc(Spoint2 centre, double radius, const Paint&) override;
    void text(const GlyphRun&, int x, int y, const Paint&) override;
    void image(const zkrect& at, const uint32_t* pixels, const uint8_t* mask) override;

    // Eight-bit coverage, rows as wide as the rectangle: normal mode blends, xor takes 128 and more,
    // background mode sets every pixel that normal mode touches.
    void coverage(const zkrect& at, const uint8_t* coverage, const Paint&);
    void xorImage(const zkrect& at, const uint32_t* pixels, const uint8_t* mask, uint32_t behind);

private:
    void applyClip();
    template <class Draw>
    void forClip(const zkrect& box, Draw);
    template <class Pixel>
    void forSource(const zkrect& at, Pixel);

    int width_, height_, stride_;
    double pixelsPerInch_;
    std::vector<uint32_t> pixels_;
    ClipRegion region_;
    bool clipped_ = false;
    std::vector<zkrect> clip_;  // the clip in force, within the buffer: disjoint rectangles
    zkrect clipBox_{};          // the box around them
    zkrect damage_{};
};
