// The polygons and lines of an SVG page. Cairo takes about 350 bytes for each, which adds up when a surface has
// thousands of them; here it is a fifth. Groups of them take the place of small images, which Cairo puts where they
// belong.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/window/drawing/draw_target.h"

struct PathStyle {
    std::optional<uint32_t> fill = {};  // 0x00RRGGBB, like the line's
    uint32_t line;
    double width;  // pixels
    int lineType;
    double dashStart = 0, dashStretch = 1;
    bool isMitred;
    bool isDot = false;
};

struct Dashes {
    int count;
    double lengths[4], phase;  // pixels
};
Dashes dashesOf(const PathStyle&, double pixelsPerInch);

class SvgPaths {
public:
    explicit SvgPaths(double pixelsPerInch) : pixelsPerInch_(pixelsPerInch) {}

    // Returns what the image that stands for the group must have as its CAIRO_MIME_TYPE_URI. Its place is the top left
    // pixel.
    std::string beginGroup(const std::vector<zkrect>& clip);
    void endGroup() { isOpen_ = false; }  // before Cairo draws anything else
    bool isOpen() const { return isOpen_; }

    void add(std::span<const Spoint2>, bool closed, const PathStyle&);
    void addRing(Spoint2 centre, double outerRadius, double innerRadius, uint32_t rgb);
    // Puts the groups into the finished file. Returns false if one has no place there.
    bool insertInto(std::string& svg) const;

private:
    struct Group {
        std::vector<zkrect> clip;
        bool isClipped = false;
        std::string elements = {};
    };
    std::string* elementsAt(const zkrect& box);  // null if nothing of the box shows

    const double pixelsPerInch_;
    std::vector<Group> groups_;
    bool isOpen_ = false;
};
