// Surfaces in the depth buffer: two triangles for each quadrilateral, its edges, and markers at the vertices.
#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "plot_objects/common/color_data.h"
#include "plot_objects/common/fixed_colors.h"
#include "plot_objects/common/markers.h"
#include "plot_objects/common/mesh_zbuffer_ops.h"
#include "plot_objects/common/render_buffer_state.h"
#include "plot_objects/surface/surface_grid.h"

namespace qv::surface {
namespace {

using plot::MeshVertex;

// Adding a half turns the cut into rounding: a corner at 10.6 becomes 11.1 and lands on 11, one at
// 10.4 becomes 10.9 and lands on 10. The same value goes to the buffer as cornerShift.
constexpr double rounding = 0.5;  // added to the corners, because the buffer cuts off fractions

// AlphaData as alphas. An index beyond the data returns the nearest element, as with colours.
class SurfaceAlphas {
public:
    SurfaceAlphas() = default;
    SurfaceAlphas(GObject_tag* object, const SurfaceData& data)
        : values_(plot::alphasOf(object, data.alpha.get(), data.alphaMapping)),
          rows_(dqRows(data.alpha.get())),
          columns_(dqGetN(data.alpha.get())) {}

    float operator()(int r, int c) const {
        // No values means opaque. That is the state of a default-constructed object, which
        // surface_zbuffer_render uses when the brush needs no AlphaData.
        if (values_.empty()) return 1;
        // The values lie column by column. With 3 rows and 2 columns, (5, 1) is held to row 2 and
        // gives index 2 + 3 * 1 = 5, the last element.
        return values_[std::min(r, rows_ - 1) + static_cast<size_t>(rows_) * std::min(c, columns_ - 1)];
    }
    // Lists the alphas run after run, r counting the runs and c the texels within one. The lookup
    // clamps, so AlphaData smaller than the picture still yields one alpha per texel.
    std::vector<float> ofTexels(const TriTexture& texture) const {
        std::vector<float> alphas;
        alphas.reserve(static_cast<size_t>(texture.runCount) * texture.runLength);
        for (int r = 0; r < texture.runCount; ++r)
            for (int c = 0; c < texture.runLength; ++c) alphas.push_back((*this)(r, c));
        return alphas;
    }

private:
    std::vector<float> values_;
    int rows_ = 0, columns_ = 0;
};

class BufferedSurface {
public:
    // The members are initialised in the order of their declaration, and the later ones call
    // methods that read the earlier ones: facesShowEdges needs brush_ and isComplete_ before
    // hasEdges_ can be set. Keep that order when adding a member.
    BufferedSurface(GObject_tag* object, const SurfacePoints& points, const plot::MeshColors& colors,
                    const SurfaceAlphas& alphas, plot::MeshBrush& brush)
        : data_(*surfaceDataOf(object)),
          grid_(data_),
          points_(points),
          colors_(colors),
          alphas_(alphas),
          brush_(brush),
          vertexNormals_(brush.isLit() ? dqReals(goGetVertexNormals(object)) : nullptr),
          faceNormals_(brush.needsFaceNormals() ? dqReals(object->faceNormals) : nullptr),
          isComplete_(hasAllPixels() && hasEdgeColors()),
          hasEdges_(plot::hasEdges(data_) && !facesShowEdges()),
          hasColumnEdges_(hasEdges_ && data_.meshStyle != SurfaceData::row),
          hasRowEdges_(hasEdges_ && data_.meshStyle != SurfaceData::column) {}

    void draw() const;

private:
    using Column = std::vector<MeshVertex>;
    void fill(Column&, int c) const;
    void drawFaces(int r, int c, const MeshVertex&, const MeshVertex&, const MeshVertex&, const MeshVertex&) const;
    void drawEdges(const MeshVertex&, const MeshVertex&, const MeshVertex&, const MeshVertex&) const;
    // The colour and alpha of flat are handed over as those for the whole edge. The callers choose
    // that corner so that an edge gets the same one whichever quadrilateral draws it.
    void drawEdge(const MeshVertex& a, const MeshVertex& b, const MeshVertex& flat) const {
        brush_.setFlatAlpha(flat.alpha);
        brush_.drawEdge(a, b, flat.color);
    }
    void closeLastColumn(const Column&) const;
    Triple faceNormal(size_t triangle) const;

    bool hasAllPixels() const {
        const plot::PixelPoints all = points_.all();
        return std::none_of(all.begin(), all.end(), plot::isBreak);
    }
    // CData matters here just for flat and interpolated edges. In the other modes a missing colour
    // does not make the surface incomplete.
    bool hasEdgeColors() const {
        const int mode = plot::modeOf(data_.edgeColor);
        return (mode != plot::COLOR_FLAT && mode != plot::COLOR_INTERP) || colors_.areAllColors();
    }
    bool facesShowEdges() const;

    const SurfaceData& data_;
    const SurfaceGrid grid_;
    const SurfacePoints& points_;
    const plot::MeshColors& colors_;
    const SurfaceAlphas& alphas_;
    plot::MeshBrush& brush_;
    // Borrowed from the object's arrays, and null where the brush does not need them. All x
    // components come first, then all y, then all z.
    const double *vertexNormals_, *faceNormals_;
    const bool isComplete_;  // no holes, and no edge without a colour
    const bool hasEdges_, hasColumnEdges_, hasRowEdges_;
};

// Thin edges coloured like the faces add nothing to the picture, unless the surface is transparent.
bool BufferedSurface::facesShowEdges() const {
    // Equal modes are not enough, since two fixed colours may differ, so the colours are compared
    // too. A surface with holes also keeps its edges.
    return plot::modeOf(data_.edgeColor) == plot::modeOf(data_.faceColor) && !brush_.blends() && !brush_.isLit() &&
           brush_.edgeWidth() < 2 && isComplete_ &&
           suIsSameColor(plot::colorIn(data_.edgeColor.get()), plot::colorIn(data_.faceColor.get()));
}

// Overwrites the whole column with the vertices of grid column c. Filling by column computes a
// vertex once, although up to four quadrilaterals share it.
void BufferedSurface::fill(Column& column, int c) const {
    constexpr double inside = 1 - 0x1p-52;  // keeps the far edges on the last texels
    // Spreads the columns of the picture over the grid. With 3 colour columns, the last grid
    // column would get u = 3, one past texel 2; the factor keeps it just below 3.
    const double u = double(c) / (grid_.columns - 1) * colors_.columnCount() * inside,
                 perRow = colors_.rowCount() * inside;
    // The distance between the components of one normal. In a grid of 4 by 5, vertex i has its x
    // at i, y at i + 20 and z at i + 40.
    const size_t plane = static_cast<size_t>(grid_.rows) * grid_.columns;
    for (int r = 0; r < grid_.rows; ++r) {
        MeshVertex& vertex = column[r];
        const Real_point3& p = points_.at(r, c);
        vertex.at = plot::isBreak(p) ? plot::vertexAt(p) : TriVertex{p.x + rounding, p.y + rounding, p.z};
        vertex.color = colors_(r, c);
        vertex.alpha = alphas_(r, c);
        vertex.texel = {u, double(r) / (grid_.rows - 1) * perRow};
        // A hidden vertex may keep the normal and place of an earlier column, because the buffers
        // are reused. That does no harm as long as draw skips the quadrilaterals that touch it.
        if (!vertexNormals_ || !vertex.isShown()) continue;
        const double* normal = vertexNormals_ + grid_.vertex(r, c);
        brush_.orient(vertex, grid_.place(r, c), {normal[0], normal[plane], normal[2 * plane]});
    }
    if (!vertexNormals_ || !brush_.isLitAtVertices()) return;
    // In a loop of its own the processor overlaps the square roots and divisions of several vertices.
    for (MeshVertex& vertex : column)
        if (vertex.isShown()) brush_.shade(vertex);
}

Triple BufferedSurface::faceNormal(size_t triangle) const {
    // A grid of 4 by 5 has 2 * 3 * 4 = 24 triangles, so the components for triangle 7 are at 7, 31
    // and 55.
    const size_t count = size_t{2} * (grid_.rows - 1) * (grid_.columns - 1);
    return brush_.scaledNormal(
        {faceNormals_[triangle], faceNormals_[triangle + count], faceNormals_[triangle + 2 * count]});
}

// Corners 0 to 3: (r, c), (r + 1, c), (r + 1, c + 1), (r, c + 1)
void BufferedSurface::drawFaces(int r, int c, const MeshVertex& v0, const MeshVertex& v1, const MeshVertex& v2,
                                const MeshVertex& v3) const {
    const plot::MeshColor& flat = v0.color;
    // A refusal skips both triangles, but draw still goes on to the edges.
    if (!brush_.fills({&v0, &v1, &v2, &v3}, flat)) return;
    brush_.setFlatAlpha(v0.alpha);
    if (!brush_.isLit()) {
        brush_.drawTriangle(v0, v1, v2, flat);
        brush_.drawTriangle(v0, v3, v2, flat);
    } else if (!faceNormals_) {
        brush_.drawTriangle(v0, v1, v2, flat);
        brush_.drawTriangle(v0, v2, v3, flat);
    } else {
        // Two triangles per quadrilateral, column by column. With 4 rows, (1, 2) gives 2 * (3 * 2
        // + 1) = 14, so its triangles are 14 and 15.
        const size_t first = 2 * (static_cast<size_t>(grid_.rows - 1) * c + r);
        const plot::FaceLight lights[] = {{v0.place, faceNormal(first)}, {v0.place, faceNormal(first + 1)}};
        brush_.drawTriangle(v0, v1, v2, flat, &lights[0]);
        brush_.drawTriangle(v0, v2, v3, flat, &lights[1]);
    }
}

// Each quadrilateral draws its first two edges, and its neighbours the others. Around holes there may be no neighbour.
void BufferedSurface::drawEdges(const MeshVertex& v0, const MeshVertex& v1, const MeshVertex& v2,
                                const MeshVertex& v3) const {
    if (hasColumnEdges_) drawEdge(v0, v1, v0);
    if (hasRowEdges_) drawEdge(v0, v3, v0);
    if (isComplete_) return;
    // The flat corner is the one the neighbour would use: v1 is corner 0 of the quadrilateral at r
    // + 1, and v3 that of the one at c + 1. An edge drawn from both sides thus keeps its colour.
    if (hasRowEdges_) drawEdge(v2, v1, v1);
    if (hasColumnEdges_) drawEdge(v2, v3, v3);
}

void BufferedSurface::closeLastColumn(const Column& column) const {
    for (int r = 0; r + 1 < grid_.rows; ++r) drawEdge(column[r], column[r + 1], column[r]);
}

void BufferedSurface::draw() const {
    Column left(grid_.rows), right(grid_.rows);
    // Column 0 goes into right, because the first pass of the loop swaps it to left.
    fill(right, 0);
    for (int c = 0; c + 1 < grid_.columns; ++c) {
        // The swap exchanges the buffers without copying vertices. The outdated column, now in
        // right, is overwritten by the next fill.
        left.swap(right);
        fill(right, c + 1);
        for (int r = 0; r + 1 < grid_.rows; ++r) {
            const MeshVertex &v0 = left[r], &v1 = left[r + 1], &v2 = right[r + 1], &v3 = right[r];
            if (!v0.isShown() || !v1.isShown() || !v2.isShown() || !v3.isShown()) continue;
            drawFaces(r, c, v0, v1, v2, v3);
            if (hasEdges_) drawEdges(v0, v1, v2, v3);
        }
        // Closes the last row, which has no neighbour beyond it. With holes drawEdges has already
        // drawn all four sides, so this is left out.
        if (isComplete_ && hasRowEdges_) drawEdge(right.back(), left.back(), left.back());
    }
    // After the loop, right holds the last grid column.
    if (isComplete_ && hasColumnEdges_) closeLastColumn(right);
}

// Listeners may have changed the data since surface_ok_to_render checked them.
bool isStillDrawable(GObject_tag* object, const SurfacePoints& points, bool isLit) {
    const SurfaceGrid grid(*surfaceDataOf(object));
    if (!grid.hasFaces() || grid.rows != points.rows || grid.columns != points.columns) return false;
    // In 64 bits, because a grid of 50000 by 50000 has 2.5e9 vertices, more than an int holds.
    const int64_t vertices = int64_t{grid.rows} * grid.columns,
                  triangles = int64_t{2} * (grid.rows - 1) * (grid.columns - 1);
    const dqArray_tag* faces = object->faceNormals;
    // fill and faceNormal index the normals without checking, so the counts must match exactly:
    // three numbers per vertex or triangle. Face normals may be missing, vertex normals of a lit
    // surface may not.
    return !isLit ||
           (dqCount(goGetVertexNormals(object)) == 3 * vertices && (!faces || dqCount(faces) == 3 * triangles));
}

}  // namespace

int surface_zbuffer_render(GObject_tag* object, TransformedData* transformed, RenderBuffer* buffer) {
    const SurfaceData* data = surfaceDataOf(object);
    if (!data || !transformed) return 0;
    const SurfacePoints& points = *SurfacePoints::of(transformed);
    const plot::MeshColors colors = colorsOf(*data, &points);
    plot::MeshBrush brush(object, buffer, colors.isIndexed(), points.reachesBehindCamera);
    // Comes before the buffer's state is touched, and before anything indexes the data by the size
    // of the transformed points.
    if (!isStillDrawable(object, points, brush.isLit())) return 0;

    plot::RenderBufferState state(buffer);
    plot::prepareBufferForMesh(object, buffer, state);
    buffer->cornerShift = rounding;

    const SurfaceAlphas alphas = brush.needsAlphaData() ? SurfaceAlphas(object, *data) : SurfaceAlphas();
    // Declared outside the block, as is texelAlphas, because the brush goes on using the texture
    // and the pointer to the alphas until draw has finished.
    std::optional<plot::ColorPlanes> picture;
    std::vector<float> texelAlphas;
    if (plot::modeOf(data->faceColor) == plot::COLOR_TEXTURE) {
        picture.emplace(colors, figure_get_ColortablePtr(get_parent_figure(object)));
        brush.setTexture(picture->texture());
        if (brush.blends() && data->faceAlpha.mode == plot::ALPHA_TEXTURE) {
            texelAlphas = alphas.ofTexels(picture->texture());
            brush.setTextureAlphas(texelAlphas.data());
        }
    }
    // The brush must have its texture by now. The markers follow the faces and edges, after
    // blending has been stopped.
    BufferedSurface(object, points, colors, alphas, brush).draw();
    state.stopBlending();
    draw_object_markers(object, transformed, buffer, points.rows, points.columns, nullptr);
    return 0;
}

}  // namespace qv::surface
