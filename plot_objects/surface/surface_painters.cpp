// Surfaces in the figure's window, painted triangle by triangle: all of them in the order of the grid, or one at a time
// where the axes sorts them by depth. Nothing here is transparent.
#include <algorithm>

#include "include/internal/figure_services.h"
#include "plot_objects/common/mesh_painter_records.h"
#include "plot_objects/surface/surface_grid.h"

namespace qv::surface {
namespace {

class PaintedSurface {
public:
    PaintedSurface(GObject_tag* object, SurfacePoints& points)
        : data_(*surfaceDataOf(object)),
          points_(points),
          colors_(colorsOf(data_, &points)),
          painter_(object),
          isXor_(object->eraseMode == ERASE_XOR) {}

    void surface_draw_piece(const Piece&);

private:
    struct Corners {  // the three of the triangle, and the fourth of its quadrilateral
        std::array<Real_point3, 3> triangle;
        Real_point3 fourth;
    };
    bool shows(const std::array<Real_point3, 4>&) const;  // false if the quadrilateral lies beside the clip
    void surface_paint_triangle(const Piece&, const std::array<Real_point3, 4>& quad);
    std::array<double, 4> colormapRows(const Piece&) const;
    std::array<uint8_t, 3> visibleEdges(const Piece&, const Corners&) const;
    std::array<uint8_t, 3> markedCorners(const Piece&) const;
    PaintersFace texture(const Piece&) const;

    const SurfaceData& data_;
    SurfacePoints& points_;
    const plot::MeshColors colors_;
    plot::MeshPainter painter_;
    const bool isXor_;  // then nothing may be drawn twice
};

bool PaintedSurface::shows(const std::array<Real_point3, 4>& quad) const {
    const zkrect& clip = painter_.clip();
    const auto meets = [&quad](double Real_point3::*coordinate, int from, int to) {
        const auto [low, high] = std::ranges::minmax(quad, {}, coordinate);
        return low.*coordinate < to && high.*coordinate >= from;
    };
    return meets(&Real_point3::x, clip.left, clip.right) && meets(&Real_point3::y, clip.top, clip.bottom);
}

// Returns the rows of the four corners. If CData is too small to hold them all, each gets that of the first corner.
std::array<double, 4> PaintedSurface::colormapRows(const Piece& p) const {
    const bool hasAll = p.row + 1 < colors_.rowCount() && p.column + 1 < colors_.columnCount();
    const auto at = [&](int dr, int dc) {
        const plot::MeshColor color = hasAll ? colors_(p.row + dr, p.column + dc) : colors_(p.row, p.column);
        return plot::isColor(color) ? color[0] : noPixel;
    };
    return {at(0, 0), at(1, 0), at(1, 1), at(0, 1)};
}

// The third edge is the diagonal. It is drawn only if two corners coincide, which makes it a side of the quadrilateral.
std::array<uint8_t, 3> PaintedSurface::visibleEdges(const Piece& p, const Corners& corners) const {
    const bool alongColumns = data_.meshStyle != SurfaceData::row, alongRows = data_.meshStyle != SurfaceData::column;
    const bool first = p.isSecond ? alongColumns : alongRows, second = p.isSecond ? alongRows : alongColumns;
    if (isXor_ && !p.isSecond)  // the neighbours above and on the right draw these
        return {first && p.row == 0, second && p.column == points_.columns - 2, 0};
    const auto& [a, b, c] = corners.triangle;
    const auto meetsFourth = [&](const Real_point3& p) {  // on the screen
        return p.x == corners.fourth.x && p.y == corners.fourth.y;
    };
    const bool across = meetsFourth(c) ? second : meetsFourth(a) && first;
    return {first, second, across};
}

// In xor mode exactly one triangle draws the marker of each vertex.
std::array<uint8_t, 3> PaintedSurface::markedCorners(const Piece& p) const {
    if (!isXor_) return {1, 1, 1};
    if (p.isSecond) return {0, p.column == 0 && p.row == points_.rows - 2, 0};
    return {p.column == 0, p.row == 0, 1};
}

PaintersFace PaintedSurface::texture(const Piece& p) const {
    const double perRow = double(points_.colorRows) / (points_.rows - 1),
                 perColumn = double(points_.colorColumns) / (points_.columns - 1);
    const double top = p.row * perRow, bottom = (p.row + 1) * perRow, left = p.column * perColumn,
                 right = (p.column + 1) * perColumn;
    PaintersFace face = {.textureRows = uint32_t(points_.colorRows),
                         .textureColumns = uint32_t(points_.colorColumns),
                         .texture = points_.texture()};
    const double places[6] = {left, top, p.isSecond ? left : right, p.isSecond ? bottom : top, right, bottom};
    std::copy(std::begin(places), std::end(places), face.textureCoordinates);
    return face;
}

void PaintedSurface::surface_draw_piece(const Piece& p) {
    const int r = p.row, c = p.column;
    std::array<Real_point3, 4> quad;
    Real_point3* pixel = quad.data();
    for (const Real_point3* corner :
         {&points_.at(r, c), &points_.at(r + 1, c), &points_.at(r + 1, c + 1), &points_.at(r, c + 1)}) {
        if (plot::isBreak(*corner)) return;
        *pixel++ = points_.reachesBehindCamera ? *corner
                                               : Real_point3{std::trunc(corner->x), std::trunc(corner->y), corner->z};
    }
    if (points_.reachesBehindCamera || shows(quad)) surface_paint_triangle(p, quad);
}

void PaintedSurface::surface_paint_triangle(const Piece& p, const std::array<Real_point3, 4>& quad) {
    const int middle = p.isSecond ? 1 : 3;
    Corners corners = {{quad[0], quad[middle], quad[2]}, quad[4 - middle]};
    const std::array<double, 4> all = colormapRows(p);
    std::array<double, 3> rows = {all[0], all[middle], all[2]};
    const auto edges = visibleEdges(p, corners);
    auto markers = markedCorners(p);
    const PaintersFace picture = texture(p);
    // The painters cannot draw true colours, but they are given such a surface if its EraseMode is not normal.
    painter_.paint({.corners = corners.triangle,
                    .rows = colors_.isIndexed() ? rows.data() : nullptr,
                    .visibleEdges = edges.data(),
                    .markedCorners = markers.data(),
                    .texture = points_.hasTexture ? &picture : nullptr});
}

}  // namespace

int surface_render(GObject_tag* object, int number, TransformedData* transformed, void*) {
    if (!surfaceDataOf(object) || !transformed || !gf_window(get_parent_figure(object))) return 0;
    SurfacePoints& points = *SurfacePoints::of(transformed);
    if (points.rows < 2 || points.columns < 2) return 0;
    PaintedSurface surface(object, points);
    if (number >= 0) {
        surface.surface_draw_piece(Piece(number, points.rows, points.columns));
        return 0;
    }
    for (int c = 0; c + 1 < points.columns && !utIsInterruptPending(); ++c)
        for (int r = 0; r + 1 < points.rows; ++r)
            for (bool isSecond : {false, true}) surface.surface_draw_piece(Piece(r, c, isSecond));
    return 0;
}

}  // namespace qv::surface
