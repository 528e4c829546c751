// One page in one of the file formats. It is drawn in memory, and written when it is complete.
#pragma once

#include <cstdio>
#include <optional>
#include <string>
#include <string_view>

#include "platform/window/drawing/page_target.h"

namespace hardcopy {

enum class Format { pdf, ps, svg, png };
std::optional<Format> formatNamed(std::string_view name);

struct PageLayout {
    double paperWidth, paperHeight;  // points
    double left, top;                // of the drawing, in points from the paper's top left corner
    int width, height;               // of the drawing, in pixels
    int resolution;                  // pixels per inch
};

// PDF and PostScript show the drawing on its paper; SVG and PNG hold the drawing alone.
class PageFile {
public:
    PageFile(Format, const PageLayout&);
    PageTarget& target() { return target_; }
    std::string save(const char* path);  // call once; returns the reason for a failure, or "" on success

private:
    struct SurfaceReleaser {
        void operator()(_cairo_surface*) const;
    };
    bool write(FILE*) const;

    Format format_;
    std::string bytes_;
    std::unique_ptr<_cairo_surface, SurfaceReleaser> surface_;
    PageTarget target_;
};

}  // namespace hardcopy
