// The grid of vertices of a surface, in its data and on the screen. Rows and columns are those of ZData; vertex (r, c)
// is number r + rows * c.
#pragma once

#include "plot_objects/common/color_data.h"
#include "plot_objects/surface/surface_object.h"

namespace qv::surface {

// Returns true if XData or YData fits an m-by-n grid: a vector of `length`, or a value for each vertex.
bool goesWithGrid(const dqArray_tag* positions, int length, int m, int n);

class SurfaceGrid {
public:
    explicit SurfaceGrid(const SurfaceData&);

    int rows, columns;
    bool hasPlaces;  // XData and YData fit ZData; otherwise place() must not be called
    bool hasFaces() const { return hasPlaces && rows > 1 && columns > 1; }

    size_t vertex(int r, int c) const { return r + static_cast<size_t>(rows) * c; }
    Triple place(int r, int c) const { return {x_(r, c), y_(r, c), z_(r, c)}; }

private:
    struct Values {
        const double* first;
        size_t perRow, perColumn;  // strides; 0 along the direction in which a vector is repeated
        double operator()(int r, int c) const { return first[r * perRow + c * perColumn]; }
    };
    Values x_, y_, z_;
};

// The result of the Transform method: a pixel point for each vertex, and the colormap rows of CData in row-major order.
// It has its own sizes because a listener may give the surface new data before the points are drawn.
struct SurfacePoints : TransformedData {
    int rows, columns;
    int colorRows, colorColumns;  // of the second block; 0 for true colours
    bool hasTexture;
    bool reachesBehindCamera;  // some vertices have the mirrored places that near_plane.h explains

    const Real_point3& at(int r, int c) const {
        return static_cast<const Real_point3*>(first)[r + static_cast<size_t>(rows) * c];
    }
    plot::PixelPoints all() const { return plot::pixelPoints(this, rows * columns); }
    const double* colormapRows() const { return static_cast<const double*>(second); }
    int32_t* texture() { return reinterpret_cast<int32_t*>(this + 1); }  // the colormap rows as whole numbers
    static SurfacePoints* of(TransformedData* data) { return static_cast<SurfacePoints*>(data); }
};

// Painters draw each quadrilateral as two triangles, which they sort by depth one by one:
//
//    0 --- 3     (r, c)      (r, c + 1)      first: 0 3 2
//    |  \  |                                 second: 0 1 2
//    1 --- 2     (r + 1, c)  (r + 1, c + 1)
struct Piece {
    int row, column;
    bool isSecond;

    Piece(int row, int column, bool isSecond) : row(row), column(column), isSecond(isSecond) {}
    Piece(int number, int rows, int columns);
    int number(int rows, int columns) const {
        return row + rows * column + (isSecond ? secondPieceOffset(rows, columns) : 0);
    }

private:
    static int secondPieceOffset(int rows, int columns) { return rows * (columns - 1) - 1; }
};
std::array<Real_point3, 3> cornersOf(const Piece&, const SurfacePoints&);

// The colours of the grid. Without points only true colours can be read.
plot::MeshColors colorsOf(const SurfaceData&, const SurfacePoints*);

}  // namespace qv::surface
