// Polygons whose colour changes from vertex to vertex, textured triangles, and polygon masks.
#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/core/saturate.h"
#include "platform/core/utilities.h"
#include "platform/window/drawing/cell_target.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/line_steps.h"
#include "platform/window/drawing/pixel_canvas.h"
#include "platform/window/drawing/polygon_scan.h"
#include "platform/window/drawing/polygon_shading.h"
#include "platform/window/drawing/texel_polygons.h"

namespace {

// A scratch buffer for the visible part of a polygon.
struct Patch {
    // The polygon's pixel box cut down to the target's bounds, with right and bottom exclusive.
    // `pixels` and `mask` hold its rows one after another.
    zkrect at;
    int width;
    std::vector<uint32_t> pixels;
    std::vector<uint8_t> mask;

    // When nothing is visible, `width` stays 0 and both buffers stay empty; callers test `width`
    // before they use place().
    Patch(const DrawTarget& target, const Polygon2& polygon)
        : at(intersection(pixelBox(polygon.points, polygon.count), target.bounds())), width(0) {
        if (!hasArea(at)) return;
        width = at.right - at.left;
        pixels.resize(size_t(width) * (at.bottom - at.top));
        mask.resize(pixels.size());
    }
    // Has no range check, so x and y must lie within `at`. With at.left 10, at.top 5 and width 20,
    // pixel (12, 7) is at 2 * 20 + 2 = 42.
    size_t place(int x, int y) const { return size_t(y - at.top) * width + (x - at.left); }
};

// Returns 1 even when there is nothing to draw, as do the two functions after it. A page takes the
// polygon with its vertex values; other targets get pixels computed here in a Patch.
int fillInterpolated(WinRec* window, const Polygon2* polygon, const double* values, Colortable_tag* table) {
    const std::vector<uint32_t>& rows = packedRows(table);
    DrawTarget* target = currentTarget(window);
    if (!target || rows.empty() || !values || polygon->count < 3) return 1;
    if (CellTarget* page = pageBehind(target)) {
        if (window->drawing.mode == DRAW_BACKGROUND)
            target->fillPolygon(polygon->points, polygon->count, paintOf(window, 0));
        else
            page->shadedPolygon(*polygon, values, rows);
        return 1;
    }
    Patch patch(*target, *polygon);
    if (!patch.width) return 1;
    shadePolygon(*polygon, values, 1, patch.at, [&](int row, int from, int to, double value, double step) {
        const size_t first = patch.place(from, row);
        for (int i = 0; i < to - from; ++i) {
            patch.pixels[first + i] = rowColor(rows, value + i * step);
            patch.mask[first + i] = 1;
        }
    });
    drawPixels(window, patch.at, patch.pixels.data(), patch.mask.data());
    return 1;
}

// Draws each run of one colour as a line from its first to its last pixel.
int drawInterpolated(WinRec* window, const Polygon2* polygon, const double* values, Colortable_tag* table) {
    const std::vector<uint32_t>& rows = packedRows(table);
    DrawTarget* target = currentTarget(window);
    if (!target || rows.empty() || !values || !wmi_IsRealLineType(window->drawing.lineType)) return 1;
    Stroke stroke = currentStroke(window);
    // What is shorter than the line is wide has to take its direction from the whole line.
    const bool isPage = dynamic_cast<CellTarget*>(target);
    const bool keepsDirection = isPage || stroke.width >= 2 || stroke.type != LINE_SOLID;
    // A line whose middle lies just outside the bounds can still show its edge, so the clip is
    // wider by the whole line width.
    const int margin = int(std::min(stroke.width, 32767.0));
    const zkrect bounds = target->bounds();
    const zkrect visible = {bounds.top - margin, bounds.left - margin, bounds.bottom + margin, bounds.right + margin};
    for (int i = 0; i + 1 < polygon->count; ++i) {
        const LineSteps line(polygon->points[i], polygon->points[i + 1]);
        // Steps are half open: a segment leaves its end pixel to the next one, and the last
        // segment adds it. With three points, i = 0 adds 0 and i = 1 adds 1, so the shared corner
        // belongs to one segment.
        int first = 0, end = line.length + (i + 2 == polygon->count);
        line.clip(visible, first, end);
        const auto colorAt = [&](int step) {
            return rowColor(rows, values[i] + (values[i + 1] - values[i]) * step / std::max(line.length, 1));
        };
        // The inner loop first compares the colour at `from` with itself, so a run has at least
        // one pixel and the loop ends.
        for (int from = first, step = first; step < end; from = step) {
            const uint32_t color = colorAt(from);
            while (step < end && colorAt(step) == color) ++step;
            // Such a stroke gets the whole segment, and the part to draw as from and to. On a page
            // the last run has an open end, INT32_MAX, instead of stopping at `step`.
            if (keepsDirection) stroke.from = from, stroke.to = isPage && step == end ? INT32_MAX : step;
            const Spoint2 run[] = {line.pixel(from), line.pixel(step - 1)};
            target->polyline(keepsDirection ? &polygon->points[i] : run, 2, false, stroke, paintOf(window, color));
        }
        // Carries the dash pattern on across the corner; the full length counts even where the
        // segment was clipped.
        stroke.dashStart += line.length;
    }
    return 1;
}

// `uv` holds a column and a row for each of the three corners, `data` holds rows * cols colour
// numbers, one texel row after another. Points after the third are ignored.
int warpTriangle(WinRec* window, const Polygon2* polygon, Colortable_tag* table, unsigned rows, unsigned cols,
                 const double* uv, const int32_t* data) {
    const std::vector<uint32_t>& colors = packedRows(table);
    DrawTarget* target = currentTarget(window);
    if (!target || colors.empty() || polygon->count < 3 || !rows || !cols) return 1;
    const Polygon2 triangle = {polygon->points, 3};
    const Spoint2 *p = polygon->points, a = p[0], b = p[1], c = p[2];
    // Twice the signed area, zero when the corners lie on one line. In double, because the product
    // of two 16-bit differences can exceed an int.
    const double area = double(b.x - a.x) * (c.y - a.y) - double(c.x - a.x) * (b.y - a.y);
    Patch patch(*target, triangle);
    if (area == 0 || !patch.width) return 1;

    // Texel coordinate k (column, row) changes evenly over the triangle.
    double perX[2], perY[2];
    // Solves for the change per pixel from the changes along ab and ac. For corners (0, 0), (4,
    // 0), (0, 2) the area is 8; columns 0, 4, 0 give perX = 4 * 2 / 8 = 1 and perY = 0.
    for (int k : {0, 1}) {
        const double ab = uv[2 + k] - uv[k], ac = uv[4 + k] - uv[k];
        perX[k] = (ab * (c.y - a.y) - ac * (b.y - a.y)) / area;
        perY[k] = (ac * (b.x - a.x) - ab * (c.x - a.x)) / area;
    }
    // A pixel on the border can land on `count` itself; the clamp keeps the index within 0 to
    // count - 1.
    const auto texel = [&](int k, int x, int y, unsigned count) {
        return size_t(std::clamp(std::floor(uv[k] + perX[k] * (x - a.x) + perY[k] * (y - a.y)), 0.0, count - 1.0));
    };
    // A NaN would pass through the clamp and has no valid conversion to an index.
    if (!std::isfinite(perX[0] + perX[1] + perY[0] + perY[1])) return 1;
    constexpr int32_t noRow = -32768;
    const auto colorOf = [&](unsigned row, unsigned column) {
        const int32_t color = data[size_t(row) * cols + column];
        return color == noRow ? std::nullopt : std::optional(rowColor(colors, color));
    };
    const auto draw = [&](uint32_t color, std::span<const Spoint2> corners) {
        target->fillPolygon(corners.data(), int(corners.size()), paintOf(window, color));
    };
    // On a page the texels are drawn as polygons; when drawTexelPolygons returns false, the pixels
    // below are used there too.
    if (pageBehind(target) && drawTexelPolygons(p, uv, rows, cols, colorOf, draw)) return 1;
    scanPolygon(p, 3, 1, patch.at.top, patch.at.bottom, [&](int y, const ScanEdge& left, const ScanEdge& right) {
        for (int x = std::max(left.x, patch.at.left); x < std::min(right.x, patch.at.right); ++x) {
            const int32_t row = data[texel(1, x, y, rows) * cols + texel(0, x, y, cols)];
            if (row == noRow) continue;
            patch.pixels[patch.place(x, y)] = rowColor(colors, row);
            patch.mask[patch.place(x, y)] = 1;
        }
    });
    drawPixels(window, patch.at, patch.pixels.data(), patch.mask.data());
    return 1;
}

}  // namespace

void installShadingMethods(WindowMethods& methods) {
    methods.FillInterpPoly = fillInterpolated;
    methods.DrawInterpPoly = drawInterpolated;
    methods.WarpTriangle = warpTriangle;
}

int wm_FillInterpPoly(WinRec* window, const Polygon2* polygon, const double* values, Colortable_tag* table) {
    return callSlot(&WindowMethods::FillInterpPoly, window, polygon, values, table);
}
int wm_DrawInterpPoly(WinRec* window, const Polygon2* polygon, const double* values, Colortable_tag* table) {
    return callSlot(&WindowMethods::DrawInterpPoly, window, polygon, values, table);
}
int wm_WarpTriangle(WinRec* window, const Polygon2* polygon, Colortable_tag* table, unsigned rows, unsigned cols,
                    const double* uv, const int32_t* data) {
    return callSlot(&WindowMethods::WarpTriangle, window, polygon, table, rows, cols, uv, data);
}

// Returns 1 with two zeroed buffers that the caller owns, or 0 with both pointers null. `bounds`
// is inclusive: a box of 4 by 3 pixels at the origin gives right 3 and bottom 2, with 12 elements
// in each buffer.
int AllocatePolygonPixmap(const Polygon2* polygon, zkrect* bounds, void** values, uint8_t** mask) {
    *bounds = {};
    *values = nullptr;
    *mask = nullptr;
    if (polygon->count < 1) return 0;
    const zkrect box = pixelBox(polygon->points, polygon->count);
    *bounds = {box.top, box.left, box.bottom - 1, box.right - 1};
    const size_t count = size_t(box.right - box.left) * size_t(box.bottom - box.top);
    *values = utCalloc(count, sizeof(double));
    *mask = static_cast<uint8_t*>(utCalloc(count, 1));
    if (*values && *mask) return 1;
    utFree(*values);
    utFree(*mask);
    *values = nullptr;
    *mask = nullptr;
    return 0;
}

// Fills buffers laid out as by AllocatePolygonPixmap and takes its inclusive bounds, so the row
// length is right - left + 1. Elements outside the polygon are not touched.
void FillInterpPoly(const Polygon2* polygon, const double* values, const zkrect* bounds, void* valuePlane,
                    uint8_t* mask) {
    const zkrect clip = {bounds->top, bounds->left, bounds->bottom + 1, bounds->right + 1};
    const size_t width = size_t(clip.right - clip.left);
    shadePolygon(*polygon, values, 1, clip, [&](int row, int from, int to, double value, double step) {
        const size_t first = size_t(row - clip.top) * width + (from - clip.left);
        std::fill_n(mask + first, to - from, uint8_t(1));
        for (int i = 0; i < to - from; ++i) static_cast<double*>(valuePlane)[first + i] = value + i * step;
    });
}
