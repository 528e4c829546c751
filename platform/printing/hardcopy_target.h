// A filter between a window and its page. It drops what callbacks draw while the figure is laid out, so that a page
// holds one drawing, and it changes the colours for InvertHardcopy.
#pragma once

#include <optional>

#include "platform/window/drawing/draw_target.h"

namespace hardcopy {

class HardcopyTarget : public DrawTarget {
public:
    explicit HardcopyTarget(DrawTarget& page) : page_(page) {}
    void open() { isOpen_ = true; }
    // The background becomes white. When it is dark, black and white are also swapped.
    void invert(uint32_t background);

    zkrect bounds() const override { return page_.bounds(); }
    double pixelsPerInch() const override { return page_.pixelsPerInch(); }
    void setClip(const ClipRegion* region) override { page_.setClip(region); }
    void fillRect(const zkrect&, const Paint&) override;
    void fillPolygon(const Spoint2*, int n, const Paint&) override;
    void polyline(const Spoint2*, int n, bool closed, const Stroke&, const Paint&) override;
    void ring(Spoint2 centre, int radius, int width, const Paint&) override;
    void text(const GlyphRun&, int x, int y, const Paint&) override;
    void image(const zkrect& at, const uint32_t* pixels, const uint8_t* mask) override;

private:
    uint32_t onPaper(uint32_t rgb) const;
    Paint onPaper(const Paint& paint) const { return {onPaper(paint.rgb), paint.mode, onPaper(paint.behind)}; }

    DrawTarget& page_;
    std::optional<uint32_t> background_;  // while inverting
    bool isDark_ = false, isOpen_ = false;
};

}  // namespace hardcopy
