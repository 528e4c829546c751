/*
 * Draws a page with Cairo, on a PDF, PostScript or SVG surface or into an image. Most calls become
 * items of queue_, which later hands them back to a draw method while isDirect_ is set. A fine
 * mesh goes to a second PageTarget from newTransparent, whose pixels are painted directly and then
 * drawn here as one picture. Coordinates are the page's pixels, which the matrix of cairo_ scales.
 * In an SVG, SvgPaths collects the paths, so whatever Cairo draws itself has to end the open group
 * first, or later paths would land below it.
 */
#include "platform/window/drawing/page_target.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <new>
#include <numbers>

#include "platform/window/drawing/clip_corners.h"
#include "platform/window/drawing/color_bands.h"
#include "platform/window/drawing/dash_patterns.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/line_steps.h"
#include "platform/window/drawing/polygon_shading.h"
#include "platform/window/drawing/portable_svg.h"
#include "platform/window/drawing/rectangles.h"

namespace {

constexpr double pointsPerInch = 72;
constexpr double pixelCentre = 0.5;  // lines run through the centres of pixels, and fills along their edges
constexpr uint32_t opaque = 0xff000000;

struct SurfaceReleaser {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};
using PicturePtr = std::unique_ptr<cairo_surface_t, SurfaceReleaser>;

// colorAt(x, y) returns nothing where the picture is transparent.
template <class ColorAt>
PicturePtr newPicture(int width, int height, bool isTransparent, ColorAt colorAt) {
    // Pixels are either opaque or 0, so Cairo's rule that colours are multiplied with alpha
    // changes nothing here. Rows of four-byte pixels have no padding, and out can run on from one
    // to the next. Without transparency the upper byte is not shown, but spreadColors still tells
    // the empty pixels by their 0.
    PicturePtr picture(
        cairo_image_surface_create(isTransparent ? CAIRO_FORMAT_ARGB32 : CAIRO_FORMAT_RGB24, width, height));
    auto* out = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(picture.get()));  // null when out of memory
    for (int y = 0; out && y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const std::optional<uint32_t> color = colorAt(x, y);
            *out++ = color ? *color | opaque : 0;
        }
    cairo_surface_mark_dirty(picture.get());
    return picture;
}

// Gives transparent pixels the colour of the nearest other one, up to about 80 pixels away.
void spreadColors(cairo_surface_t* picture) {
    // Two passes spread the colours: the first takes them from the left and from above, the second
    // from the right and from below, so each pass meets neighbours that it has already dealt with.
    // A step to the side counts 3 and a diagonal one 4, which is close to the true ratio. A pixel
    // two columns right of a coloured one gets 3 + 3 = 6, and one that is a column and a diagonal
    // away gets 7.
    auto* pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(picture));
    const int width = cairo_image_surface_get_width(picture), height = cairo_image_surface_get_height(picture);
    if (!pixels) return;
    constexpr int farthest = 255, beside = 3, across = 4;
    std::vector<uint8_t> distances(size_t(width) * size_t(height));
    std::transform(pixels, pixels + distances.size(), distances.begin(),
                   [](uint32_t pixel) { return pixel ? 0 : farthest; });
    const auto spread = [&](int x, int y, int direction) {
        const size_t i = size_t(y) * size_t(width) + size_t(x);
        if (distances[i] == 0) return;
        constexpr struct {
            int x, y, distance;
        } neighbours[] = {{1, 0, beside}, {-1, 1, across}, {0, 1, beside}, {1, 1, across}};
        for (const auto& to : neighbours) {
            const int nextX = x + direction * to.x, nextY = y + direction * to.y;
            if (nextX < 0 || nextX >= width || nextY < 0 || nextY >= height) continue;
            const size_t next = size_t(nextY) * size_t(width) + size_t(nextX);
            // Only a smaller sum is stored, so it stays below 255 and fits into a byte.
            if (distances[next] + to.distance >= distances[i]) continue;
            distances[i] = uint8_t(distances[next] + to.distance);
            pixels[i] = pixels[next];
        }
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) spread(x, y, -1);
    for (int y = height - 1; y >= 0; --y)
        for (int x = width - 1; x >= 0; --x) spread(x, y, 1);
}

// The colours of a picture, which go on where it is transparent
PicturePtr colorsOf(cairo_surface_t* picture) {
    const auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(picture));
    const int width = cairo_image_surface_get_width(picture), height = cairo_image_surface_get_height(picture);
    PicturePtr colors = newPicture(width, height, false, [&](int x, int y) {
        // Divides by alpha to get the full colour back: a red of 0x80 with alpha 0x80 becomes 0x80
        // * 0xff / 0x80 = 0xff. Where alpha is 0 the division is not reached, and spreadColors
        // fills the pixel in.
        const uint32_t pixel = pixels[size_t(y) * size_t(width) + size_t(x)], alpha = pixel >> 24;
        // The pixel's colours are multiplied with its alpha.
        const auto part = [&](int shift) { return std::min((pixel >> shift & 0xff) * 0xff / alpha, 0xffu) << shift; };
        return alpha == 0 ? std::nullopt : std::optional(part(16) | part(8) | part(0));
    });
    spreadColors(colors.get());
    return colors;
}

// The rectangle is in the picture's own pixels and has to lie within it, as nothing is checked
// here. The flush brings what Cairo has drawn so far into the pixels.
PicturePtr partOf(cairo_surface_t* picture, const zkrect& at) {
    cairo_surface_flush(picture);
    const auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(picture));
    const int width = cairo_image_surface_get_width(picture);
    PicturePtr part(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, at.right - at.left, at.bottom - at.top));
    auto* out = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(part.get()));
    for (int y = at.top; out && y < at.bottom; ++y)
        out = std::copy_n(pixels + size_t(y) * size_t(width) + size_t(at.left), at.right - at.left, out);
    cairo_surface_mark_dirty(part.get());
    return part;
}

// A page cannot be read back, so what would be drawn with xor is drawn in its own colour.
uint32_t colorOnPage(const Paint& paint) { return paint.mode == DRAW_BACKGROUND ? paint.behind : paint.rgb; }

// Lines are at least one pixel wide, and each join other than a round one is mitred.
PathStyle styleOf(const Stroke& stroke, uint32_t rgb) {
    return {.line = rgb,
            .width = std::max(stroke.width, 1.0),
            .lineType = stroke.type,
            .dashStart = stroke.dashStart,
            .isMitred = stroke.join != JOIN_ROUND};
}

void useColor(cairo_t* cairo, uint32_t rgb) {
    cairo_set_source_rgb(cairo, (rgb >> 16 & 0xff) / 255.0, (rgb >> 8 & 0xff) / 255.0, (rgb & 0xff) / 255.0);
}

}  // namespace

// On paper a unit is a point, so at 600 pixels to the inch a pixel is 72 / 600 = 0.12 units. In an
// image a unit is one of its pixels, which stands for step pixels of the page in each direction.
PageTarget::PageTarget(cairo_surface_t* surface, int width, int height, double pixelsPerInch, double leftPoints,
                       double topPoints, int step)
    : cairo_(cairo_create(surface)),
      bounds_{0, 0, height, width},
      pixelsPerInch_(pixelsPerInch),
      step_(step),
      isImage_(cairo_surface_get_type(surface) == CAIRO_SURFACE_TYPE_IMAGE),
      isPdf_(cairo_surface_get_type(surface) == CAIRO_SURFACE_TYPE_PDF),
      isSvg_(cairo_surface_get_type(surface) == CAIRO_SURFACE_TYPE_SVG),
      isDirect_(isImage_),
      unitsPerPixel_(isImage_ ? 1.0 / step : pointsPerInch / pixelsPerInch),
      queue_(*this),
      svgPaths_(pixelsPerInch) {
    if (!isImage_) cairo_translate(cairo_, leftPoints, topPoints);
    cairo_scale(cairo_, unitsPerPixel_, unitsPerPixel_);
    // fillCircle relies on this rule: two circles in one path leave a ring.
    cairo_set_fill_rule(cairo_, CAIRO_FILL_RULE_EVEN_ODD);
    // clip_ has to say what Cairo's clip is, since useClip does nothing when the two lists are
    // equal and paint goes by clip_ alone.
    clip_ = {bounds_};
    addRectangle(bounds_);
    cairo_clip(cairo_);
}

// What still waits in queue_ is not written here, so writeAll has to come before.
PageTarget::~PageTarget() { cairo_destroy(cairo_); }

const char* PageTarget::failure() const {
    // Cairo keeps the first error of a context and ignores later drawing, so it is enough to ask
    // once at the end.
    const cairo_status_t status = cairo_status(cairo_);
    return status == CAIRO_STATUS_SUCCESS ? nullptr : cairo_status_to_string(status);
}

void PageTarget::addRectangle(const zkrect& r) {
    if (r.right > r.left && r.bottom > r.top)
        cairo_rectangle(cairo_, r.left, r.top, r.right - r.left, r.bottom - r.top);
}

void PageTarget::addPath(std::span<const Spoint2> points) {
    cairo_new_sub_path(cairo_);  // so that the first point begins a line
    for (const Spoint2 p : points) cairo_line_to(cairo_, p.x + pixelCentre, p.y + pixelCentre);
}

// A dot is the round ends of a line, which takes less room than a circle. The line has a length, because some programs
// draw nothing for one without.
void PageTarget::addDot(Spoint2 centre) {
    constexpr double length = 0.01;  // points
    addPath({&centre, 1});
    // The offset is divided by the scale, so that it is 0.01 units whatever the resolution.
    cairo_rel_line_to(cairo_, length / unitsPerPixel_, 0);
}

void PageTarget::setClip(const ClipRegion* region) {
    ClipRegion visible;
    visible.add(bounds_);
    if (region) visible.intersect(*region);
    // The rectangles are worked out now, but the clip takes its turn among the waiting items. In
    // front of a mesh the queue runs it both on the page and on the picture, so both go on with
    // the same clip.
    const auto use = [clip = visible.rectangles()](PageTarget& target) { target.useClip(clip); };
    isDirect_ ? use(*this) : queue_.add(PageDrawing{use});
}

void PageTarget::useClip(const std::vector<zkrect>& clip) {
    if (clip == clip_) return;
    // A group is begun with one clip, so another clip needs a new group.
    svgPaths_.endGroup();
    clip_ = clip;
    cairo_reset_clip(cairo_);
    for (const zkrect& rectangle : clip_) addRectangle(rectangle);
    // If there is no rectangle the path is empty, and Cairo then lets nothing through.
    cairo_clip(cairo_);
}

void PageTarget::usePaint(const Paint& paint) { useColor(cairo_, colorOnPage(paint)); }

// There has to be at least one point. The path is kept after filling, and the line is drawn over
// the fill, half of it inside the edge.
void PageTarget::drawPath(std::span<const Spoint2> points, bool closed, const PathStyle& style) {
    if (SvgPaths* paths = svgPaths()) return paths->add(points, closed, style);
    if (style.isDot)
        addDot(points[0]);
    else
        addPath(points);
    if (closed && !style.isDot) cairo_close_path(cairo_);
    if (style.fill) {
        useColor(cairo_, *style.fill);
        cairo_fill_preserve(cairo_);
    }
    useColor(cairo_, style.line);
    useStroke(style);
    strokePath();
}

// Cairo writes the address of an image as it is given, so SvgPaths finds the place of the group there.
SvgPaths* PageTarget::svgPaths() {
    if (!isSvg_) return nullptr;
    if (svgPaths_.isOpen()) return &svgPaths_;
    const PicturePtr image(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 1, 1));
    // The name has to live as long as Cairo holds the image, which can be longer than this call,
    // so it is on the heap and Cairo deletes it through the callback.
    auto* name = new std::string(svgPaths_.beginGroup(clip_));
    cairo_surface_set_mime_data(
        image.get(), CAIRO_MIME_TYPE_URI, reinterpret_cast<const unsigned char*>(name->data()), name->size(),
        [](void* data) { delete static_cast<std::string*>(data); }, name);
    cairo_save(cairo_);
    cairo_reset_clip(cairo_);  // or the group would be clipped to the image
    cairo_set_source_surface(cairo_, image.get(), 0, 0);
    cairo_pattern_set_filter(cairo_get_source(cairo_), CAIRO_FILTER_NEAREST);
    // The tiny image marks where the group belongs among the things that Cairo writes itself.
    cairo_paint(cairo_);
    cairo_restore(cairo_);
    return &svgPaths_;
}

// The SVG has to be complete, with its closing tag. The texts go in front of that tag and so lie
// on top of everything else. portableSvg comes last, so that it sees the groups and the texts as
// well.
bool PageTarget::completeSvg(std::string& svg) const {
    if (!svgPaths_.insertInto(svg)) return false;
    svg.insert(svg.rfind("</svg>"), svgText_);
    svg = portableSvg(svg);
    return true;
}

void PageTarget::useStroke(const PathStyle& style) {
    // Lengths are converted from pixels to units here because strokePath strokes without the
    // scale. The two belong together: with the scale still in place, the width would be scaled
    // twice.
    Dashes dashes = dashesOf(style, pixelsPerInch_);
    for (double& length : dashes.lengths) length *= unitsPerPixel_;
    cairo_set_dash(cairo_, dashes.lengths, dashes.count, dashes.phase * unitsPerPixel_);
    cairo_set_line_width(cairo_, style.width * unitsPerPixel_);
    cairo_set_line_join(cairo_, style.isMitred ? CAIRO_LINE_JOIN_MITER : CAIRO_LINE_JOIN_ROUND);
    cairo_set_miter_limit(cairo_, longestMitre);
    cairo_set_line_cap(cairo_, style.isDot ? CAIRO_LINE_CAP_ROUND : CAIRO_LINE_CAP_BUTT);
}

// The path already has its place, so only the line's width and dashes depend on the scale. Without one, Cairo need not
// write it into the file with every line.
void PageTarget::strokePath() {
    cairo_matrix_t scale;
    cairo_get_matrix(cairo_, &scale);
    cairo_identity_matrix(cairo_);
    cairo_stroke(cairo_);
    cairo_set_matrix(cairo_, &scale);
}

void PageTarget::fillRect(const zkrect& rect, const Paint& paint) {
    if (!isDirect_) return queue_.add(PageDrawing{[=](PageTarget& target) { target.fillRect(rect, paint); }});
    svgPaths_.endGroup();
    zkrect visible;
    // A rectangle outside the page leaves an empty path, and nothing is filled.
    guiSectRect(&rect, &bounds_, &visible);
    usePaint(paint);
    addRectangle(visible);
    cairo_fill(cairo_);
}

void PageTarget::fillPolygon(const Spoint2* points, int n, const Paint& paint) {
    if (n < 3) return;
    PageFace face(points, n, colorOnPage(paint));
    isDirect_ ? draw(face) : queue_.add(std::move(face));
}

void PageTarget::shadedPolygon(const Polygon2& polygon, const double* rows, const std::vector<uint32_t>& colors) {
    // Faces that follow each other with equal colours share one table. For other colours a new
    // table is made and the old one left as it is, because waiting faces may still use it.
    if (!colors_ || *colors_ != colors) colors_ = std::make_shared<std::vector<uint32_t>>(colors);
    queue_.add(PageFace(polygon.points, polygon.count, {{rows, rows + polygon.count}, colors_}));
}

// On an image the face is painted pixel by pixel, otherwise it becomes one or more paths. A face
// of one colour with a full outline needs a single path for both. In the other cases each path
// also gets a thin line in its own colour, which covers the gap to its neighbours, and the visible
// edges follow as lines of their own.
void PageTarget::draw(const PageFace& face) {
    const std::optional<PageFace::Line>& line = face.line();
    // Without smooth edges, so that neighbours leave no gap
    const bool isPainted = isImage_ && cairo_get_operator(cairo_) == CAIRO_OPERATOR_OVER;
    const bool isOnePath = line && face.isOutlined() && !face.shading() && !isPainted;
    // Programs that show an SVG draw thin lines as thin as they are. It takes a pixel of theirs to close a gap, and to
    // see a bar that has no width left.
    const bool isWide = isSvg_ && !line && (face.hasNeighbour() || face.isFlat());
    const double seam = isWide ? std::round(screenPixel(pixelsPerInch_)) : 1;
    const auto fill = [&](uint32_t color, std::span<const Spoint2> corners) {
        PathStyle style = isOnePath ? styleOf(line->stroke, colorOnPage(line->paint))
                                    : styleOf({seam, LINE_SOLID, JOIN_ROUND}, color);
        style.fill = color;
        drawPath(corners, true, style);
    };
    if (isPainted)
        paint(face);
    else if (const auto& shading = face.shading())
        drawColorBands(face.corners(), shading->rows.data(), *shading->colors, fill);
    else
        fill(face.color(), face.corners());
    if (!line || isOnePath) return;
    if (face.isOutlined()) return draw(PageLine{face.corners(), true, line->stroke, line->paint});
    for (std::vector<Spoint2>& edges : face.drawnEdges(line->stroke.width / 2))
        draw(PageLine{std::move(edges), false, line->stroke, line->paint});
}

// A picture's pixel belongs to the rectangle that holds its first page pixel. With a step of 4,
// columns 0 to 5 become 0 to 2 and columns 5 to 12 become 2 to 3, so rectangles that touch on the
// page neither overlap nor leave a gap here.
zkrect PageTarget::inSteps(const zkrect& r) const {
    const auto steps = [&](int end) { return int(ceilDivide(end, step_)); };
    return {steps(r.top), steps(r.left), steps(r.bottom), steps(r.right)};
}

void PageTarget::paint(const PageFace& face) {
    const std::optional<PageFace::Shading>& shading = face.shading();
    const zkrect box = face.box(), inside = {box.top, box.left, box.bottom - 1, box.right - 1};
    // With a step of 4, a face from 5 to 7 gives 2 to 2, which is nothing. It is widened to 4 to
    // 8, which gives the one pixel from 1 to 2. Its corners are then multiples of the step, so the
    // second call does not come back here. A shaded face takes the colour of its first corner.
    if (hasArea(inside) && !hasArea(inSteps(inside))) {  // it lies between two pixels, but has to be seen
        const auto start = [&](int place) { return int16_t(floorDivide(place, step_) * step_); };
        const auto end = [&](int place) { return int16_t(ceilDivide(place, step_) * step_); };
        const int16_t top = start(inside.top), left = start(inside.left), bottom = end(inside.bottom),
                      right = end(inside.right);
        const Spoint2 corners[] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
        return paint(PageFace(corners, 4, shading ? rowColor(*shading->colors, shading->rows[0]) : face.color()));
    }
    // The line is drawn after the fill, but painted_ has to cover it already, because only that
    // part of the picture is copied to the page.
    const int reach = face.line() ? int(face.line()->stroke.width) + step_ : 0;
    const zkrect withLine = {box.top - reach, box.left - reach, box.bottom + reach, box.right + reach};
    cairo_surface_t* surface = cairo_get_target(cairo_);
    // Cairo draws lines on the same surface in between, so it has to finish them before the pixels
    // are changed, and has to be told afterwards that they were.
    cairo_surface_flush(surface);
    auto* pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface));
    const int width = cairo_image_surface_get_width(surface);
    std::vector<Spoint2> corners = face.corners();
    const Polygon2 polygon = {corners.data(), int(corners.size())};
    // Cairo's clip has no effect on pixels that are written directly, so each rectangle of the
    // clip is painted by itself.
    for (const zkrect& rectangle : clip_) {
        const zkrect part = inSteps(intersection(rectangle, box));
        if (!pixels || !hasArea(part)) continue;
        extend(painted_, inSteps(intersection(rectangle, withLine)));
        const auto pixelAt = [&](int row, int x) { return pixels + size_t(row) * size_t(width) + size_t(x); };
        if (shading)
            shadePolygon(polygon, shading->rows.data(), step_, part,
                         [&](int row, int from, int to, double value, double step) {
                             for (int x = from; x < to; ++x)
                                 *pixelAt(row, x) = opaque | rowColor(*shading->colors, value + (x - from) * step);
                         });
        else
            scanPolygon(polygon.points, polygon.count, step_, part.top, part.bottom,
                        [&](int row, const ScanEdge& left, const ScanEdge& right) {
                            // The scan is limited to the rows of the part but not to its columns,
                            // so the ends are cut here.
                            const int from = std::max(left.x, part.left), to = std::min(right.x, part.right);
                            if (from < to) std::fill_n(pixelAt(row, from), to - from, opaque | face.color());
                        });
    }
    cairo_surface_mark_dirty(surface);
}

void PageTarget::polyline(const Spoint2* points, int n, bool closed, const Stroke& stroke, const Paint& paint) {
    if (n < 1 || stroke.type < LINE_SOLID || stroke.type > LINE_DASHDOT) return;
    PageLine line = {{points, points + n}, closed, stroke, paint};
    isDirect_ ? draw(line) : queue_.add(std::move(line));
}

void PageTarget::draw(const PageLine& line) {
    const Stroke& stroke = line.stroke;
    const Spoint2* points = line.points.data();
    int n = int(line.points.size());
    bool closed = line.closed;
    PathStyle style = styleOf(stroke, colorOnPage(line.paint));
    if (const int steps = LineSteps(points[0], points[n - 1]).length; n == 2 && steps > 0) {
        // Dashes that go on from another line are counted like those of the screen, along its longer direction.
        const double stretch = std::hypot(points[1].x - points[0].x, points[1].y - points[0].y) / steps;
        if (stroke.dashStart != 0) style.dashStretch = stretch;
        if (stroke.from > 0 || stroke.to < INT32_MAX) return drawPart(points[0], points[1], stroke, style);
    }
    // A line whose points are all the same, or that has just one, becomes a dot.
    if (std::all_of(points, points + n, [&](Spoint2 point) { return point == points[0]; })) {
        style.lineType = LINE_SOLID;
        style.isDot = closed = true;
        n = 1;
    }
    // With 300 points the first piece has points 0 to 255, and the second begins at 254 and has
    // the other 46. Dashed lines stay whole, because their pattern would start again with each
    // piece, and closed ones because their ends have to meet.
    const bool isInPieces = !closed && stroke.type == LINE_SOLID;
    for (; isInPieces && n > longestPath; points += longestPath - 2, n -= longestPath - 2)
        drawPath({points, longestPath}, false, style);  // the pieces share a segment, so no join is lost
    drawPath({points, size_t(n)}, closed, style);
}

// Reaches a pixel into the next part, so that nothing shines through between them.
void PageTarget::drawPart(Spoint2 a, Spoint2 b, const Stroke& stroke, const PathStyle& whole) {
    // The caller makes sure that there is at least one step, since placeAt divides by it.
    const double steps = LineSteps(a, b).length;
    PathStyle style = whole;
    // The pattern goes on from where the parts before this one have left it.
    style.dashStart += stroke.from;
    const auto placeAt = [&](double step) {
        const double part = std::min(step / steps, 1.0);
        return PixelPlace{a.x + part * (b.x - a.x), a.y + part * (b.y - a.y)};
    };
    // In a line of 100 steps, the part from 20 to 49 runs from 0.2 to 0.5 of its length. Adding
    // 1.0 makes the sum a double, so the largest integer, which stands for an open end, does not
    // overflow; placeAt then cuts it to the end of the line.
    const PixelPlace start = placeAt(stroke.from), end = placeAt(stroke.to + 1.0);
    if (SvgPaths* paths = svgPaths()) {
        // SvgPaths takes whole pixels only.
        const auto rounded = [](double place) { return int16_t(std::lround(place)); };
        const Spoint2 ends[] = {{rounded(start.x), rounded(start.y)}, {rounded(end.x), rounded(end.y)}};
        return paths->add(ends, false, style);
    }
    cairo_new_sub_path(cairo_);
    for (const PixelPlace& p : {start, end}) cairo_line_to(cairo_, p.x + pixelCentre, p.y + pixelCentre);
    useColor(cairo_, style.line);
    useStroke(style);
    strokePath();
}

// Rings are filled too, because a pen that is wider than the circle leaves a hole in some viewers.
void PageTarget::fillCircle(Spoint2 centre, double outer, double inner, const Paint& paint) {
    if (!isDirect_)
        return queue_.add(PageDrawing{[=](PageTarget& target) { target.fillCircle(centre, outer, inner, paint); }});
    if (SvgPaths* paths = svgPaths()) return paths->addRing(centre, outer, inner, colorOnPage(paint));
    usePaint(paint);
    for (const double edge : {outer, inner}) {
        // Without an inner radius it is a full disc.
        if (edge <= 0) continue;
        cairo_new_sub_path(cairo_);
        cairo_arc(cairo_, centre.x + pixelCentre, centre.y + pixelCentre, edge, 0, 2 * std::numbers::pi);
    }
    cairo_fill(cairo_);
}

// At least as large as a pixel of the screen, which a disc without a radius fills there. Equal ones share a path, since
// an outline for each would make a file of many dots large and slow to write.
void PageTarget::disc(Spoint2 centre, double radius, const Paint& paint) {
    radius = std::max(radius, screenPixel(pixelsPerInch_) / 2);
    // Waiting discs go to addDot, which puts those of equal size and colour into one item.
    if (isDirect_) return fillCircle(centre, radius, 0, paint);
    queue_.addDot(centre, radius, colorOnPage(paint));
}

void PageTarget::draw(const PageDots& dots) {
    const PathStyle style = {
        .line = dots.rgb, .width = 2 * dots.radius, .lineType = LINE_SOLID, .isMitred = false, .isDot = true};
    // The dots are one path with many short lines, and a single stroke draws them all.
    if (SvgPaths* paths = svgPaths()) return paths->add(dots.centres, false, style);
    for (const Spoint2& centre : dots.centres) addDot(centre);
    useColor(cairo_, dots.rgb);
    useStroke(style);
    strokePath();
}

void PageTarget::image(const zkrect& at, const uint32_t* pixels, const uint8_t* mask) {
    zkrect part;
    guiSectRect(&at, &bounds_, &part);
    const int width = part.right - part.left, height = part.bottom - part.top;
    if (width <= 0 || height <= 0) return;
    const int stride = at.right - at.left;
    // The first pixel on the page: if a picture 100 wide begins at column -10, the first 10 pixels
    // of each row are left out, and rows are still 100 apart.
    const size_t first = size_t(part.top - at.top) * size_t(stride) + size_t(part.left - at.left);
    const auto colorAt = [&](int x, int y) {
        const size_t i = first + size_t(y) * size_t(stride) + size_t(x);
        return mask && !mask[i] ? std::nullopt : std::optional(pixels[i]);
    };
    // The pixels are copied now, because the caller's arrays may be gone when the queue draws
    // them. The picture is shared because std::function needs something that can be copied.
    const std::shared_ptr<cairo_surface_t> picture = newPicture(width, height, mask, colorAt);
    const auto draw = [=](PageTarget& target) {
        target.svgPaths_.endGroup();
        extend(target.painted_, target.inSteps(part));
        target.drawPicture(picture.get(), part.left, part.top, CAIRO_FILTER_NEAREST);
    };
    if (isDirect_) return draw(*this);
    // With a mask it counts as part of a mesh, and the queue moves it into its picture.
    queue_.add(PageDrawing{draw, mask != nullptr});
}

std::unique_ptr<PageTarget> PageTarget::newTransparent() const {
    constexpr double sharpEnough = 300;     // pixels to the inch
    constexpr double mostPixels = 1 << 25;  // 150 to the inch on the largest paper
    const double pixels = double(bounds_.right) * bounds_.bottom;
    // The step divides both directions, hence the root. At 600 pixels to the inch, sharpness asks
    // for a step of 2; if the page has 12000 by 12000 pixels, the limit asks for 3, and the
    // picture gets 4000 by 4000.
    const int step =
        int(std::max({1.0, std::round(pixelsPerInch_ / sharpEnough), std::ceil(std::sqrt(pixels / mostPixels))}));
    const PicturePtr surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, int(ceilDivide(bounds_.right, step)),
                                                        int(ceilDivide(bounds_.bottom, step))));
    // The new target holds its own reference to the surface, so that may be released here. It
    // keeps the page's size and resolution, so the same items can be drawn on both.
    auto picture =
        std::make_unique<PageTarget>(surface.get(), bounds_.right, bounds_.bottom, pixelsPerInch_, 0, 0, step);
    picture->useClip(clip_);
    return picture;
}

void PageTarget::drawOnlyOnMesh(bool only) {
    // ATOP leaves transparent pixels as they are, so lines and labels show only where faces have
    // been painted.
    cairo_set_operator(cairo_, only ? CAIRO_OPERATOR_ATOP : CAIRO_OPERATOR_OVER);
}

void PageTarget::draw(std::unique_ptr<PageTarget> picture) {
    if (picture->failure()) throw std::bad_alloc();
    const int step = picture->step_;
    const zkrect at = picture->painted_;
    if (!hasArea(at)) return;
    // The used part is copied before the picture is released, and step and at were taken from it
    // for the same reason.
    const PicturePtr part = partOf(cairo_get_target(picture->cairo_), at);
    picture.reset();  // it can take as much memory as all the rest
    svgPaths_.endGroup();
    cairo_save(cairo_);
    // The contents were clipped when they were painted, perhaps with several clips in turn, so the
    // last one must not cut them again.
    cairo_reset_clip(cairo_);
    cairo_scale(cairo_, step, step);
    drawPicture(part.get(), at.left, at.top, CAIRO_FILTER_GOOD);
    cairo_restore(cairo_);
}

// Programs that show a PDF blend the colours of neighbouring pixels before they cut out what the mask leaves. So that
// no rim shows, the colours go on under the mask, which Cairo's own transparent pixels do not allow. PostScript has no
// such masks, and programs reduce a picture with transparent pixels so badly that thin lines vanish.
void PageTarget::drawPicture(cairo_surface_t* picture, int left, int top, int filter) {
    const auto useSource = [&](cairo_surface_t* source) {
        cairo_set_source_surface(cairo_, source, left, top);
        cairo_pattern_set_filter(cairo_get_source(cairo_), cairo_filter_t(filter));
    };
    const auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(picture));
    const int width = cairo_image_surface_get_width(picture), height = cairo_image_surface_get_height(picture);
    const bool canBeReduced = filter != CAIRO_FILTER_NEAREST;
    // The picture is painted as it is on an image or in an SVG, if it has no transparent pixel,
    // and on PostScript if its pixels are to stay sharp. What remains is a PDF, which gets a mask,
    // or PostScript, which gets a clip.
    if (isImage_ || isSvg_ || !(isPdf_ || canBeReduced) || !pixels ||
        std::all_of(pixels, pixels + size_t(width) * size_t(height), [](uint32_t pixel) { return pixel >= opaque; })) {
        useSource(picture);
        return cairo_paint(cairo_);
    }
    const PicturePtr colors = colorsOf(picture);
    if (!isPdf_) {
        // The clip stays after this method. It is reached only with a filter other than NEAREST,
        // which draw for a whole picture uses between save and restore.
        clipToVisible(picture, left, top);
        useSource(colors.get());
        return cairo_paint(cairo_);
    }
    const PicturePtr mask(cairo_image_surface_create(CAIRO_FORMAT_A8, width, height));
    uint8_t* kept = cairo_image_surface_get_data(mask.get());
    // Rows of a mask with one byte per pixel can have padding, so kept moves by the stride and
    // pixels by the width.
    for (int y = 0; kept && y < height; ++y, pixels += width, kept += cairo_image_surface_get_stride(mask.get()))
        std::transform(pixels, pixels + width, kept, [](uint32_t pixel) { return uint8_t(pixel >> 24); });
    cairo_surface_mark_dirty(mask.get());
    useSource(mask.get());
    // Setting the next source releases this pattern, so a reference keeps it until the mask has
    // been used.
    cairo_pattern_t* cutOut = cairo_pattern_reference(cairo_get_source(cairo_));
    useSource(colors.get());
    cairo_mask(cairo_, cutOut);
    cairo_pattern_destroy(cutOut);
}

// What is more than half opaque
void PageTarget::clipToVisible(cairo_surface_t* picture, int left, int top) {
    const auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(picture));
    const int width = cairo_image_surface_get_width(picture), height = cairo_image_surface_get_height(picture);
    const auto isVisible = [&](int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)] >> 31 != 0; };
    // Equal rows are taken together and become rectangles, which keeps the path short. If ten rows
    // are all visible in columns 3 to 6 alone, they give one rectangle, 4 wide and 10 high.
    for (int y = 0, bottom; y < height; y = bottom) {
        const auto isAlike = [&](int other) {
            for (int x = 0; x < width; ++x)
                if (isVisible(x, other) != isVisible(x, y)) return false;
            return true;
        };
        for (bottom = y + 1; bottom < height && isAlike(bottom);) ++bottom;
        for (int x = 0, end; x < width; x = end) {
            for (end = x + 1; end < width && isVisible(end, y) == isVisible(x, y);) ++end;
            if (isVisible(x, y)) addRectangle({top + y, left + x, top + bottom, left + end});
        }
    }
    cairo_clip(cairo_);
}

// Programs that show a PDF blur a picture that they enlarge less than about four times, and those that show an SVG blur
// any. Cells to which this can happen at a usual magnification are written several times, beside and below each other.
void PageTarget::cells(const zkrect& at, const ImageCells& image) {
    const double width = (at.right - at.left) / (image.shown.right - image.shown.left),
                 height = (at.bottom - at.top) / (image.shown.bottom - image.shown.top);  // of a cell, in pixels
    const auto copies = [&](double size) {
        constexpr double largestBlurred = 1 / 18.0, sharp = 1 / 150.0;  // inches
        // A cell of 12 pixels at 300 to the inch is 0.04 inches, less than 1/18, and is written
        // round(0.04 * 150) = 6 times each way. A cell of 0.1 inches is written once, but 15 times
        // in an SVG.
        const double inches = size / pixelsPerInch_;
        constexpr double most = 100;  // when a part of one cell fills the page
        return inches < largestBlurred || isSvg_ ? int(std::clamp(std::round(inches / sharp), 1.0, most)) : 1;
    };
    const int across = copies(width), down = copies(height);
    const std::shared_ptr<cairo_surface_t> picture =
        newPicture(image.columns * across, image.rows * down, image.mask, [&](int x, int y) {
            // Integer division leads each copy back to its cell: with 6 copies, columns 0 to 5 all
            // show cell 0.
            const size_t i = size_t(y / down) * size_t(image.columns) + size_t(x / across);
            return image.mask && !image.mask[i] ? std::nullopt : std::optional(image.colors[i]);
        });
    const auto draw = [=, shown = image.shown](PageTarget& target) {
        target.svgPaths_.endGroup();
        cairo_save(target.cairo_);
        // The first and last cells may be shown in part, so the picture can be larger than its
        // place and is clipped to it. If shown.left is 0.5 and a cell is 20 pixels wide, the
        // picture begins 10 pixels further left. The restore takes back the clip and the scale, so
        // clip_ remains true.
        target.addRectangle(at);
        cairo_clip(target.cairo_);
        cairo_translate(target.cairo_, at.left - shown.left * width, at.top - shown.top * height);
        cairo_scale(target.cairo_, width / across, height / down);
        target.drawPicture(picture.get(), 0, 0, CAIRO_FILTER_NEAREST);
        cairo_restore(target.cairo_);
    };
    queue_.add(PageDrawing{draw});
}
