// Views of a patch's faces, vertices and colours, in its data and on the screen. Everything is counted from 0 here,
// although Faces counts vertices from 1. The views borrow the arrays, so they must not be kept across user code.
#pragma once

#include "plot_objects/common/color_data.h"
#include "plot_objects/patch/gs_obj_patch.h"

// Returns how many leading indices of a face name a vertex. A negative argument raises a host error.
int countFaceVertices(int face, int faceCount, int columns, const double* faces, int vertexCount);

namespace qv::patch {

// The result of the Transform method: a pixel point for each vertex, and a row of the colormap for each row of
// FaceVertexCData. The second block has an entry for every vertex too, noPixel where the colours run out.
// It has its own sizes because a listener may give the patch new data before the points are drawn.
struct PatchPoints : TransformedData {
    int vertexCount, colorCount;
    bool reachesBehindCamera;  // some vertices have the mirrored places that near_plane.h explains

    const Real_point3& operator[](int vertex) const { return static_cast<const Real_point3*>(first)[vertex]; }
    plot::PixelPoints all() const { return plot::pixelPoints(this, vertexCount); }
    const double* colormapRows() const { return static_cast<const double*>(second); }
    static const PatchPoints& of(const TransformedData* data) { return *static_cast<const PatchPoints*>(data); }
};

class PatchMesh {
public:
    explicit PatchMesh(const PatchData&);
    PatchMesh(const PatchData&, const PatchPoints&);  // faces end at the first vertex that has no point

    int faceCount, columns;       // the size of Faces
    int vertexCount, dimensions;  // the size of Vertices

    int cornerCount(int face) const { return countFaceVertices(face, faceCount, columns, faces_, usableVertices_); }
    int vertex(int face, int corner) const {
        return static_cast<int>(faces_[face + static_cast<size_t>(faceCount) * corner]) - 1;
    }
    double coordinate(int vertex, int dimension) const {
        return dimension < dimensions ? vertices_[vertex + static_cast<size_t>(vertexCount) * dimension] : 0;
    }
    Triple place(int vertex) const { return {coordinate(vertex, 0), coordinate(vertex, 1), coordinate(vertex, 2)}; }
    std::span<const double> allIndices() const { return {faces_, static_cast<size_t>(faceCount) * columns}; }

    // Returns the row that colours a whole face, in colour or alpha data with so many rows.
    int rowOfFace(int face, int rows) const {
        return rows == faceCount ? face : rows == vertexCount ? vertex(face, 0) : 0;
    }

private:
    const double *faces_, *vertices_;
    int usableVertices_;
};

inline int rowsOf(const ArrayPtr& array) { return array ? dqRows(array.get()) : 0; }
inline int columnsOf(const ArrayPtr& array) { return array ? dqGetN(array.get()) : 0; }
inline bool hasTrueColors(const PatchData& data) { return columnsOf(data.colors) == 3; }

// The rows of FaceVertexCData. Rows of the colormap can be read only if the points are given.
class PatchColors {
public:
    PatchColors(const PatchData&, const PatchPoints*);

    bool isIndexed() const { return colors_.isIndexed(); }
    int count() const { return colors_.rowCount(); }
    plot::MeshColor operator[](int row) const {
        if (row >= count()) return plot::noMeshColor;
        if (!isIndexed()) return colors_(row, 0);
        return colormapRows_[row] == noPixel ? plot::noMeshColor : plot::MeshColor{colormapRows_[row], 0, 0};
    }

private:
    const double* colormapRows_;
    plot::MeshColors colors_;
};

}  // namespace qv::patch
