/*
 * Collects lines, polygons, dots and rings as SVG path elements and later puts them into an SVG
 * text in place of image elements. beginGroup opens a group with its clip and returns the name
 * that the placeholder image has to carry; add and addRing then append to the newest group and
 * drop what lies wholly outside its clip. insertInto replaces each named image by the elements of
 * its group. A group must be begun before anything is added, and the images must stand in the text
 * in the order of the groups, because the search only moves forward.
 */
#include "platform/window/drawing/svg_paths.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "platform/window/drawing/dash_patterns.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/pixel_canvas.h"

namespace {

std::string nameOf(size_t group) { return "paths:" + std::to_string(group); }

// to_chars gives the shortest text that reads back as the same number and ignores the locale, so
// the decimal sign is a point everywhere.
template <class Number>
void append(std::string& text, Number number) {
    char digits[32];
    text.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
}

// Every number brings a space, and the last space becomes the closing quote. The list must not be
// empty, or the opening quote would be overwritten.
void appendNumbers(std::string& text, const char* attribute, std::span<const double> numbers) {
    text.append(" ").append(attribute).append("=\"");
    for (const double number : numbers) {
        append(text, number);
        text += ' ';
    }
    text.back() = '"';
}

void appendColor(std::string& text, const char* attribute, uint32_t rgb) {
    constexpr char digits[] = "0123456789abcdef";
    text.append(" ").append(attribute).append("=\"#");
    for (int shift = 20; shift >= 0; shift -= 4) text += digits[rgb >> shift & 15];
    text += '"';
}

// Each point after the first is given by its distance from the one before.
void appendPath(std::string& text, std::span<const Spoint2> points, bool closed) {
    // The letters M and l come after '9' in ASCII, so no space follows them. Points (5, 7) and (8,
    // 3) give M5 7l3-4.
    const auto appendNext = [&](int number) {
        if (number >= 0 && text.back() <= '9') text += ' ';  // a sign or letter separates numbers as well
        append(text, number);
    };
    text += " d=\"M";
    appendNext(points[0].x);
    appendNext(points[0].y);
    if (points.size() > 1) text += 'l';
    for (size_t i = 1; i < points.size(); ++i) {
        appendNext(points[i].x - points[i - 1].x);
        appendNext(points[i].y - points[i - 1].y);
    }
    if (closed) text += 'z';
    text += '"';
}

// Lines of some length, because some programs draw nothing for one without.
void appendDots(std::string& text, std::span<const Spoint2> centres) {
    text += " d=\"";
    for (const Spoint2 centre : centres) {
        append(text += 'M', centre.x);
        append(text += ' ', centre.y);
        text += "h.01";
    }
    text += '"';
}

void appendRectangle(std::string& text, const zkrect& r) {
    const Spoint2 corners[] = {{int16_t(r.left), int16_t(r.top)},
                               {int16_t(r.right), int16_t(r.top)},
                               {int16_t(r.right), int16_t(r.bottom)},
                               {int16_t(r.left), int16_t(r.bottom)}};
    text += "<path";
    appendPath(text, corners, true);
    text += "/>";
}

}  // namespace

Dashes dashesOf(const PathStyle& style, double pixelsPerInch) {
    const DashPattern& pattern = dashPatterns[style.lineType];
    const double pixel = screenPixel(pixelsPerInch) * style.dashStretch;
    Dashes dashes = {pattern.count, {}, pattern.phase * pixel};
    // Keeps the offset within one period: with period 8, phase 0 and a scale of 1, a start of 20
    // becomes 4.
    if (pattern.count)
        dashes.phase = std::fmod(dashes.phase + style.dashStart * style.dashStretch, pattern.period * pixel);
    std::ranges::transform(pattern.lengths, dashes.lengths, [&](int length) { return length * pixel; });
    return dashes;
}

std::string SvgPaths::beginGroup(const std::vector<zkrect>& clip) {
    // An empty clip becomes one empty rectangle, so elementsAt turns everything away and front()
    // has something to return.
    groups_.push_back({clip.empty() ? std::vector<zkrect>{{}} : clip});
    isOpen_ = true;
    return nameOf(groups_.size() - 1);
}

// Null when the box misses the whole clip. Otherwise `isClipped` stays set once a box reaches
// beyond the first rectangle, as 90 to 110 does in a clip of 0 to 100; a group without such a box
// needs no clip path.
std::string* SvgPaths::elementsAt(const zkrect& box) {
    Group& group = groups_.back();
    if (std::ranges::none_of(group.clip, [&](const zkrect& r) { return hasArea(intersection(r, box)); }))
        return nullptr;
    group.isClipped = group.isClipped || !(intersection(group.clip.front(), box) == box);
    return &group.elements;
}

void SvgPaths::addRing(Spoint2 centre, double outerRadius, double innerRadius, uint32_t rgb) {
    const int reach = int(outerRadius) + 2;
    std::string* elements = elementsAt({centre.y - reach, centre.x - reach, centre.y + reach, centre.x + reach});
    if (!elements) return;
    std::string& text = *elements;
    text += "<path";
    appendColor(text, "fill", rgb);
    text += " d=\"";
    // Two circles in one path; the even-odd rule that insertInto sets on the group leaves the
    // inner one empty. An inner radius of 0 gives a full disc.
    for (const double radius : {outerRadius, innerRadius}) {
        if (radius <= 0) continue;
        text += 'M';
        append(text, centre.x - radius);
        text += ' ';
        append(text, centre.y);
        // Two half circles, because an arc that ends where it starts draws nothing. Radius 3 gives
        // a3 3 0 1 0 6 0 and then the same with -6.
        for (const double across : {2 * radius, -2 * radius}) {
            text += 'a';
            for (const double number : {radius, radius, 0.0, 1.0, 0.0, across}) {
                append(text, number);
                text += ' ';
            }
            text += '0';
        }
        text += 'z';
    }
    text += "\"/>\n";
}

void SvgPaths::add(std::span<const Spoint2> points, bool closed, const PathStyle& style) {
    // A mitred corner can reach beyond its point by half the width times the mitre limit, the same
    // limit that insertInto writes.
    const int reach = int(style.width * longestMitre / 2) + 1;
    const zkrect box = pixelBox(points.data(), int(points.size()));
    std::string* elements = elementsAt({box.top - reach, box.left - reach, box.bottom + reach, box.right + reach});
    if (!elements) return;
    std::string& text = *elements;
    text += "<path";
    if (style.fill) appendColor(text, "fill", *style.fill);
    appendColor(text, "stroke", style.line);
    if (style.width > 1) appendNumbers(text, "stroke-width", {{style.width}});
    if (style.isMitred) text += " stroke-linejoin=\"miter\"";
    if (style.isDot) text += " stroke-linecap=\"round\"";
    if (const Dashes dashes = dashesOf(style, pixelsPerInch_); dashes.count > 0) {
        appendNumbers(text, "stroke-dasharray", {dashes.lengths, size_t(dashes.count)});
        appendNumbers(text, "stroke-dashoffset", {{dashes.phase}});
    }
    if (style.isDot)
        appendDots(text, points);
    else
        appendPath(text, points, closed);
    text += "/>\n";
}

// Builds the text in `complete` and assigns it at the end, so `svg` is unchanged when a name is
// not found.
bool SvgPaths::insertInto(std::string& svg) const {
    std::string complete;
    size_t copied = 0;
    for (size_t i = 0; i < groups_.size(); ++i) {
        // <image id="image5" width="1" height="1" xlink:href="paths:0"/>
        const size_t name = svg.find('"' + nameOf(i) + '"', copied);
        if (name == std::string::npos) return false;
        const size_t image = svg.rfind("<image", name), end = svg.find("/>", name) + 2,
                     id = svg.find("id=\"", image) + 4;
        const std::string identifier = svg.substr(id, svg.find('"', id) - id), clip = identifier + "clip";

        const Group& group = groups_[i];
        complete.append(svg, copied, image - copied);
        if (group.isClipped) {
            complete += "<clipPath id=\"" + clip + "\">";
            for (const zkrect& rectangle : group.clip) appendRectangle(complete, rectangle);
            complete += "</clipPath>\n";
        }
        complete += "<g id=\"" + identifier + '"';
        if (group.isClipped) complete += " clip-path=\"url(#" + clip + ")\"";
        // Moves pixel (3, 3) to its centre at 3.5. This is an inner group, so that the clip path
        // on the outer one stays on the pixel edges.
        complete += "><g transform=\"translate(.5 .5)\" fill=\"none\" fill-rule=\"evenodd\" stroke-linejoin=\"round\"";
        appendNumbers(complete, "stroke-miterlimit", {{longestMitre}});
        complete += ">\n" + group.elements + "</g></g>";
        copied = end;
    }
    svg = complete.append(svg, copied);
    return true;
}
