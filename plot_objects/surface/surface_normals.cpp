// The normals of a surface, in data coordinates. The length of a face normal is twice the area of its triangle. A
// vertex normal is the mean of the adjacent face normals, so large faces weigh more.
#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

#include "plot_objects/surface/surface_grid.h"

namespace qv::surface {
namespace {

Triple difference(const Triple& a, const Triple& b) { return {a[0] - b[0], a[1] - b[1], a[2] - b[2]}; }
Triple cross(const Triple& a, const Triple& b) {
    return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}
bool isFinite(const Triple& p) { return std::isfinite(p[0]) && std::isfinite(p[1]) && std::isfinite(p[2]); }

// Values are added to what is there, so the array has to start at zero. With a plane of 12, the
// normal at place 5 occupies elements 5, 17 and 29.
struct NewArray : ArrayPtr {  // a plane for each of x, y and z
    const size_t plane;
    double* values;

    NewArray(std::initializer_list<int> dims, size_t plane)
        : ArrayPtr(dqMakeNumeric(static_cast<int>(dims.size()), dims.begin(), dqDOUBLE, 0)),
          plane(plane),
          values(dqEditReals(get())) {}
    void add(size_t place, const Triple& normal) const {
        for (size_t i = 0; i < 3; ++i) values[place + i * plane] += normal[i];
    }
};

}  // namespace

// Sums the face normals at their corners, counts them in facesAround and divides at the end. If
// there are no faces, the vertex normals all become NaN.
void surface_compute_normals(GObject_tag* object) {
    const SurfaceData* data = surfaceDataOf(object);
    if (!data) return;
    const SurfaceGrid grid(*data);
    const int m = grid.rows, n = grid.columns;
    const int triangles = m > 0 && n > 0 ? 2 * (m - 1) * (n - 1) : 0;
    const NewArray vertices({m, n, 3}, static_cast<size_t>(m) * n), faces({triangles, 3}, triangles);
    std::vector<int> facesAround(vertices.plane);

    // hasFaces() guards the calls of place(), which are not allowed when XData or YData does not
    // fit.
    for (int c = 0; grid.hasFaces() && c + 1 < n; ++c)
        for (int r = 0; r + 1 < m; ++r) {
            const Triple p[] = {grid.place(r, c), grid.place(r + 1, c), grid.place(r + 1, c + 1), grid.place(r, c + 1)};
            // One corner that is not finite drops both triangles of the cell: their face normals
            // stay zero and the corners gain nothing from them.
            if (!std::all_of(std::begin(p), std::end(p), isFinite)) continue;
            const size_t corners[] = {grid.vertex(r, c), grid.vertex(r + 1, c), grid.vertex(r + 1, c + 1),
                                      grid.vertex(r, c + 1)};
            const Triple across = difference(p[2], p[0]);
            // Faces are stored in pairs, cell by cell down the columns. With 3 rows, cell (1, 2)
            // gives 2 * (2 * 2 + 1) = 10, so it fills faces 10 and 11. This is not the numbering
            // of Piece.
            const size_t first = 2 * (static_cast<size_t>(m - 1) * c + r);
            const auto addFace = [&](size_t face, const Triple& normal, std::initializer_list<int> around) {
                faces.add(face, normal);
                for (int corner : around) {
                    vertices.add(corners[corner], normal);
                    ++facesAround[corners[corner]];
                }
            };
            // The order of the factors makes both normals point the same way. For a flat unit cell
            // with x growing by column and y by row, both are (0, 0, 1).
            addFace(first, cross(across, difference(p[1], p[0])), {0, 1, 2});
            addFace(first + 1, cross(difference(p[3], p[0]), across), {0, 2, 3});
        }

    for (size_t v = 0; v < vertices.plane; ++v)
        for (size_t i = 0; i < 3; ++i) {
            double& part = vertices.values[v + i * vertices.plane];
            // A vertex without any finite face gets NaN, which also avoids dividing by zero.
            part = facesAround[v] ? part / facesAround[v] : std::numeric_limits<double>::quiet_NaN();
        }
    goStoreComputedNormals(object, vertices.get());
    goSetFaceNormalsCache(object, faces.get());
}

}  // namespace qv::surface
