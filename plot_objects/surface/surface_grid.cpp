/*
 * Projects the vertices of a surface to pixels and prepares its triangles for sorting by depth.
 * surface_transform brings the axes up to date, lays a SurfaceGrid over the data arrays, fills one
 * SurfacePoints block and writes sort entries that carry triangle numbers. surface_subobj_poly
 * turns such a number and that block back into an outline, without looking at the object again.
 * Both rely on Piece and cornersOf, so a number means the same triangle on either side.
 */
#include "plot_objects/surface/surface_grid.h"

#include <algorithm>

#include "axes/axis_render_data.h"
#include "axes/mapping/data_mapping.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "object_model/redraw.h"

namespace qv::surface {

// A vector may lie either way, as only its count matters. For a 3-by-4 grid, XData may be 1-by-4,
// 4-by-1 or 3-by-4.
bool goesWithGrid(const dqArray_tag* positions, int length, int m, int n) {
    const int rows = dqRows(positions), columns = dqGetN(positions);
    return rows == 1 || columns == 1 ? dqCount(positions) == length : rows == m && columns == n;
}

// Keeps pointers into the arrays of the data, so the grid must not outlive them. Values are stored
// by columns: with 3 rows, place(2, 1) reads element 5 of a matrix, but element 1 of a vector
// XData and element 2 of a vector YData.
SurfaceGrid::SurfaceGrid(const SurfaceData& data) : rows(dqRows(data.z.get())), columns(dqGetN(data.z.get())) {
    const dqArray_tag *x = data.x.get(), *y = data.y.get();
    hasPlaces = goesWithGrid(x, columns, rows, columns) && goesWithGrid(y, rows, rows, columns);
    const auto isVector = [](const dqArray_tag* a) { return dqRows(a) == 1 || dqGetN(a) == 1; };
    const size_t m = rows;
    x_ = isVector(x) ? Values{dqReals(x), 0, 1} : Values{dqReals(x), 1, m};
    y_ = isVector(y) ? Values{dqReals(y), 1, 0} : Values{dqReals(y), 1, m};
    z_ = {dqReals(data.z.get()), 1, m};
}

// Reverses number(). In a 3-by-4 grid the first triangles end at 1 + 3 * 2 = 7, so the offset is
// 8. Number 12 is then a second triangle: 12 - 8 = 4 gives row 1, column 1.
Piece::Piece(int number, int rows, int columns) : isSecond(number >= secondPieceOffset(rows, columns)) {
    if (isSecond) number -= secondPieceOffset(rows, columns);
    row = number % rows;
    column = number / rows;
}

std::array<Real_point3, 3> cornersOf(const Piece& p, const SurfacePoints& points) {
    return {points.at(p.row, p.column), p.isSecond ? points.at(p.row + 1, p.column) : points.at(p.row, p.column + 1),
            points.at(p.row + 1, p.column + 1)};
}

// CData with three dimensions holds true colours and is read by its own sizes. Otherwise the sizes
// come from the points, as they belong to the colormap rows computed with them.
plot::MeshColors colorsOf(const SurfaceData& data, const SurfacePoints* points) {
    const dqArray_tag* colors = data.colors.get();
    if (dqDimCount(colors) == 3) return {colors, true, dqDims(colors)[0], dqDims(colors)[1], nullptr};
    return points ? plot::MeshColors(colors, false, points->colorRows, points->colorColumns, points->colormapRows())
                  : plot::MeshColors(colors, false, 0, 0, nullptr);
}

namespace {

template <class T>
using HostBlock = std::unique_ptr<T, Releaser<dqFree>>;

// The flag is only ever raised here, so the caller must start it as false. Columns form the outer
// loop because SurfacePoints::at expects vertex r + rows * c.
HostBlock<Real_point3> pixelsOf(const SurfaceGrid& grid, GObject_tag* axes, bool& reachesBehindCamera) {
    HostBlock<Real_point3> pixels(static_cast<Real_point3*>(dqMalloc(sizeof(Real_point3) * grid.rows * grid.columns)));
    const axes::DataToPixel toPixel(*get_axis_render_data(axes));
    Real_point3* pixel = pixels.get();
    for (int c = 0; c < grid.columns; ++c)
        for (int r = 0; r < grid.rows; ++r) {
            const auto [x, y, z] = grid.place(r, c);
            *pixel = toPixel(x, y, z);
            reachesBehindCamera |= toPixel.isBehindCamera(*pixel++);
        }
    return pixels;
}

HostBlock<double> colormapRowsOf(const SurfaceData& data, int m, int n, GObject_tag* axes) {
    dqArray_tag* given = data.colors.get();
    dqArray_tag* numbers = dqMustBeFullDouble(given);
    HostBlock<double> rows(gs_cdata_to_colormap_index(dqReals(numbers), m, n, axes, data.colorMapping));
    // The conversion may hand back the given array itself, which still belongs to the surface.
    // Only a separate array is released, and not before its values have been used.
    if (numbers != given) dqReleaseArray(numbers);
    return rows;
}

SurfacePoints* newSurfacePoints(const SurfaceData& data, const SurfaceGrid& grid, GObject_tag* axes) {
    bool reachesBehindCamera = false;
    HostBlock<Real_point3> pixels = pixelsOf(grid, axes, reachesBehindCamera);
    HostBlock<double> rows;
    int m = 0, n = 0;
    if (dqDimCount(data.colors.get()) == 2 && dqCount(data.colors.get()) > 0) {
        m = dqRows(data.colors.get());
        n = dqGetN(data.colors.get());
        rows = colormapRowsOf(data, m, n, axes);
    }
    const bool hasTexture = rows && plot::modeOf(data.faceColor) == plot::COLOR_TEXTURE;
    const size_t texels = hasTexture ? static_cast<size_t>(m) * n : 0;
    // The texture lies in the same block, directly behind the struct, where texture() looks for
    // it. A 100-by-100 CData adds 40000 bytes; without a texture nothing is added and the copy
    // below does nothing.
    void* room = dqMalloc(sizeof(SurfacePoints) + texels * sizeof(int32_t));
    auto* made = new (room) SurfacePoints{
        {pixels.release(), rows.release(), false}, grid.rows, grid.columns, m, n, hasTexture, reachesBehindCamera};
    std::transform(made->colormapRows(), made->colormapRows() + texels, made->texture(),
                   [](double row) { return saturate<int32_t>(row); });
    return made;
}

// The flag covers the whole surface, so once one vertex is behind the camera, triangles wholly in
// front also take the slower path through partInFront.
bool isCutAtCamera(const std::array<Real_point3, 3>& corners, const SurfacePoints& points) {
    return points.reachesBehindCamera && std::ranges::none_of(corners, plot::isBreak);
}

double largestX(const std::array<Real_point3, 3>& corners, const SurfacePoints& points) {
    if (!isCutAtCamera(corners, points)) return std::max({corners[0].x, corners[1].x, corners[2].x});
    double x = noPixel;
    for (const Real_point3& p : gui_objects::partInFront({corners.begin(), corners.end()})) x = std::max(x, p.x);
    return x;
}

}  // namespace

TransformedData* surface_transform(GObject_tag* object, int objectIndex, DepthSortEntry* entries) {
    // Read now, because listeners may change the count that the caller allocated entries for.
    const DepthSortEntry* const end = entries + (entries ? std::max(object->primitiveCount, 0) : 0);
    const ObjectRef ref(object);
    GObject_tag* axes = get_parent_axes(object);
    // The data is fetched after this line, since the listeners may have deleted the object or
    // replaced its arrays.
    if (!axes || updateAxisRenderData(axes) || !ref) return nullptr;  // the update runs listeners
    SurfaceData& data = *surfaceDataOf(object);
    data.hitBlocks.clear();
    const SurfaceGrid grid(data);
    if (!get_parent_figure(object) || !grid.hasPlaces || grid.rows < 1 || grid.columns < 1) return nullptr;

    SurfacePoints* points = newSurfacePoints(data, grid, axes);
    for (int c = 0; entries && c + 1 < grid.columns; ++c)
        for (int r = 0; r + 1 < grid.rows; ++r)
            for (bool isSecond : {false, true}) {
                // This leaves only the innermost loop, but entries stays at end, so later cells
                // stop here too and nothing is written past the caller's array.
                if (entries == end) break;
                const Piece piece(r, c, isSecond);
                *entries++ = {objectIndex, largestX(cornersOf(piece, *points), *points),
                              piece.number(grid.rows, grid.columns)};
            }
    // Owns the points while listeners run. The object is not touched after that call, and the
    // caller takes over the result.
    qv::TransformedPtr result(points);
    plot::storeMeshBounds(object, points->all(), points->reachesBehindCamera);  // notifies listeners
    return result.release();
}

// Corners that coincide are returned once.
DepthSortPolygon* surface_subobj_poly(GObject_tag*, int number, TransformedData* data) {
    if (!data) return nullptr;
    const SurfacePoints& points = *SurfacePoints::of(data);
    // The sizes must be those of the points, because the same number names another triangle in a
    // grid of another size.
    const auto corners = cornersOf(Piece(number, points.rows, points.columns), points);
    if (isCutAtCamera(corners, points))
        return plot::newOutline(gui_objects::partInFront({corners.begin(), corners.end()}));
    const auto& [a, b, c] = corners;
    if (a == b && b == c) return plot::newOutline(std::array{a});
    if (b == c || a == c) return plot::newOutline(std::array{a, b});
    if (a == b) return plot::newOutline(std::array{a, c});
    return plot::newOutline(std::array{a, b, c});
}

}  // namespace qv::surface
