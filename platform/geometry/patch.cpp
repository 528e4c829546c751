// Faces and vertices of patches.
#include "platform/geometry/patch.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <limits>
#include <vector>

#include "platform/geometry/patch_corners.h"

namespace gui_objects {

// Translates between two layouts of a patch: faces that name shared vertices by number, and
// polygon lists with one column of corners per face. Matrix gives the arrays a common
// column-by-column view, and vertexAt turns face entries into indices. Where an array of the patch
// needs another size or numbering, a new one is built from such a view and swapped in by replace,
// which releases the old one. A Matrix made before the swap still has usable row and column
// counts, but its values must not be read any more. Extents, colours and normals are computed from
// the same views.
PatchProxy::~PatchProxy() = default;

namespace {

constexpr double nan = std::numeric_limits<double>::quiet_NaN();

// A matrix of doubles, column by column; without elements when the array holds something else.
struct Matrix {
    // Borrowed from the array, so the view must not outlive it.
    const double* values;
    int rows, columns;

    // The members are initialised in the order of their declaration: rows depends on values, and
    // columns on rows. An array without usable values thus gets 0 for both, and loops over it do
    // nothing.
    explicit Matrix(const dqArray_tag* array)
        : values(dqReals(array)), rows(values ? dqRows(array) : 0), columns(rows ? dqGetN(array) : 0) {}
    // The cast comes before the multiplication, so that large matrices do not overflow an int.
    double at(int row, int column) const { return values[row + static_cast<size_t>(rows) * column]; }
    size_t size() const { return static_cast<size_t>(rows) * columns; }
};

// A value as full doubles.
class Doubles {
public:
    // The conversion may hand back the copy itself or another array, which is why both pointers
    // are kept.
    explicit Doubles(const dqArray_tag* value)
        : copy_(dqCreateSharedCopy(value)), doubles_(copy_ ? dqToFullDouble(copy_) : nullptr) {}
    ~Doubles() {
        // When both pointers name the same array, it must be released only once.
        if (doubles_ != copy_) dqReleaseArray(doubles_);
        dqReleaseArray(copy_);
    }
    // A copied object would release the same arrays a second time.
    Doubles(const Doubles&) = delete;
    const dqArray_tag* get() const { return doubles_; }

private:
    dqArray_tag *copy_, *doubles_;
};

// Both are negative, so that `v < 0` covers either case and `v >= 0` means a usable index.
constexpr int endOfFace = -1, noSuchVertex = -2;

// The index from 0 of a corner's vertex.
int vertexAt(const Matrix& faces, int face, int corner, int vertexCount) {
    // A face that fills the whole width has no NaN to end it; this check ends it and keeps the
    // read inside the matrix.
    if (corner >= faces.columns) return endOfFace;
    double number = faces.at(face, corner);
    if (std::isnan(number)) return endOfFace;
    // The range is checked before the cast, which would be undefined for huge or infinite numbers.
    // With 4 vertices, 4 gives index 3, while 0 and 5 give noSuchVertex; a fraction such as 2.7 is
    // cut to 2 and gives 1.
    return number >= 1 && number <= vertexCount ? static_cast<int>(number) - 1 : noSuchVertex;
}

dqArray_tag* newMatrix(int rows, int columns) { return dqCreateDoubleMatrix(rows, columns, 0); }

// Takes the pointer by reference and updates the owner's field. Read whatever is needed from the
// old array before calling this.
void replace(dqArray_tag*& array, dqArray_tag* by) {
    dqSetArrayScope(by, 0);
    dqReleaseArray(array);
    array = by;
}

// Whether the faces take their corners from the vertices in order, as those made from a polygon list do.
bool isPolygonList(const Matrix& faces, int faceCount, int corners) {
    if (faces.rows != faceCount || faces.columns != corners) return false;
    // Two faces of three corners must read 1 2 3 and 4 5 6. A NaN never compares equal, so a face
    // that ends early makes the answer false.
    for (int f = 0; f < faceCount; ++f)
        for (int c = 0; c < corners; ++c)
            if (faces.at(f, c) != static_cast<double>(f) * corners + c + 1) return false;
    return true;
}

dqArray_tag* polygonListFaces(int faceCount, int corners) {
    dqArray_tag* array = newMatrix(faceCount, corners);
    double* faces = dqEditReals(array);
    // Corners are the outer loop because storage runs down the columns: two faces of three corners
    // are written as 1, 4, 2, 5, 3, 6.
    for (int c = 0; c < corners; ++c)
        for (int f = 0; f < faceCount; ++f) *faces++ = static_cast<double>(f) * corners + c + 1;
    return array;
}

// The vertex of each corner in a polygon list with so many corners a face, from 0. A short face repeats its last one,
// as such lists do, and an empty one has -1. Without elements when a vertex does not exist.
std::vector<int> cornerVertices(const Matrix& faces, int vertexCount, int corners) {
    std::vector<int> result;
    result.reserve(static_cast<size_t>(faces.rows) * corners);
    // The result runs face by face, the same order in which a list with a column per face is
    // stored, so entry i belongs to value i of the list.
    for (int f = 0; f < faces.rows; ++f)
        for (int c = 0, last = -1, v = 0; c < corners; ++c) {
            // Once the end is seen, v keeps that value and the rest of the row is not read. With
            // four corners, the face 3 5 NaN NaN gives 2, 4, 4, 4.
            if (v != endOfFace && (v = vertexAt(faces, f, c, vertexCount)) == noSuchVertex) return {};
            result.push_back(last = v == endOfFace ? last : v);
        }
    return result;
}

// NaN differs from itself under ==, so two missing values would otherwise count as a conflict.
bool isSameValue(double a, double b) { return a == b || (std::isnan(a) && std::isnan(b)); }

// Writes a value for each corner into the column of their vertices. Returns false if corners that share a vertex, or
// have none, differ.
bool storeAtVertices(const std::vector<int>& corners, const double* values, double* column, int vertexCount) {
    // Tells values written in this call from those already in the column: only the former can
    // conflict. Vertices that no corner names keep what they had. On failure the column is left
    // partly written, so callers must pass one they can discard.
    std::vector<bool> isSet(vertexCount);
    for (size_t i = 0; i < corners.size(); ++i) {
        const int v = corners[i];
        // A corner of an empty face has nowhere to store its value, so only 0 or NaN, which say
        // nothing, are accepted there. For vertices 0, 1, 0 the values 5, 6, 5 fit, but 5, 6, 7 do
        // not.
        if (v < 0 ? !isSameValue(values[i], 0) && !std::isnan(values[i])
                  : isSet[v] && !isSameValue(values[i], column[v]))
            return false;
        if (v < 0) continue;
        isSet[v] = true;
        column[v] = values[i];
    }
    return true;
}

// Gives each corner a vertex of its own.
void unshareVertices(PatchCorners& patch, std::vector<int>&& corners, int faceCount) {
    const Matrix vertices(patch.vertices);
    const int count = static_cast<int>(corners.size());
    dqArray_tag* spread = newMatrix(count, vertices.columns);
    double* out = dqEditReals(spread);
    for (int column = 0; column < vertices.columns; ++column)
        for (int v : corners) *out++ = v < 0 ? 0 : vertices.at(v, column);
    // The old vertices are released here, so this has to follow the loop that reads them.
    replace(patch.vertices, spread);
    replace(patch.faces, polygonListFaces(faceCount, count / faceCount));
    // A count of 0 marks a coordinate that was not given, and it stays 0.
    for (int& known : patch.counts)
        if (known > 0) known = count;
    patch.oldVertices = std::move(corners);
}

// A copy with another size; new elements are NaN.
dqArray_tag* resized(const Matrix& old, int rows, int columns) {
    dqArray_tag* array = newMatrix(rows, columns);
    double* values = dqEditReals(array);
    for (int c = 0; c < columns; ++c)
        for (int r = 0; r < rows; ++r) *values++ = r < old.rows && c < old.columns ? old.at(r, c) : nan;
    return array;
}

}  // namespace

FaceVertexExtents computeFaceVertexExtents(const dqArray_tag* faceArray, const dqArray_tag* vertexArray) {
    const Matrix faces(faceArray), vertices(vertexArray);
    FaceVertexExtents extents;
    std::fill_n(extents.limits, 6, nan);
    std::fill_n(extents.nearZero, 6, nan);

    std::vector<bool> isUsed(vertices.rows);
    for (int f = 0; f < faces.rows; ++f)
        for (int c = 0, v; (v = vertexAt(faces, f, c, vertices.rows)) != endOfFace; ++c) {
            // Unlike the normals, which just end the face at a bad number, extents refuse the
            // whole patch.
            if (v == noSuchVertex) throw InvalidDataException();
            isUsed[v] = true;
        }

    // fmin and fmax ignore a NaN, so the first value needs no special case.
    for (int d = 0; d < std::min(vertices.columns, 3); ++d) {
        double *limits = extents.limits + 2 * d, *nearZero = extents.nearZero + 2 * d;
        for (int v = 0; v < vertices.rows; ++v) {
            double value = vertices.at(v, d);
            // Infinite values are left out too, so a limit is either finite or NaN.
            if (!isUsed[v] || !std::isfinite(value)) continue;
            limits[0] = std::fmin(limits[0], value);
            limits[1] = std::fmax(limits[1], value);
            // Zero itself goes to neither side. The values -4, -1, 0, 2, 8 give the limits -4 and
            // 8, and -1 and 2 near zero.
            if (value < 0) nearZero[0] = std::fmax(nearZero[0], value);
            if (value > 0) nearZero[1] = std::fmin(nearZero[1], value);
        }
    }
    // Flat patches lie at z = 0, but only if some face uses a vertex; otherwise the z limits stay
    // NaN like the others.
    if (vertices.columns == 2 && std::find(isUsed.begin(), isUsed.end(), true) != isUsed.end())
        extents.limits[4] = extents.limits[5] = 0;
    return extents;
}

bool convert_XYZ_to_FaceVertex(FaceVertexDescriptor& patch, const dqArray_tag* value, int dimension) {
    const Doubles doubles(value);
    const Matrix given(doubles.get()), vertices(patch.vertices);
    patch.counts[dimension] = static_cast<int>(given.size());

    // An empty z makes the patch flat by dropping the third column. An empty x or y cannot drop
    // its column, since the others would shift, so it becomes NaN instead. The faces are kept.
    if (given.size() == 0) {
        bool dropsColumn = dimension == 2;
        dqArray_tag* array = resized(vertices, vertices.rows,
                                     dropsColumn ? std::min(vertices.columns, 2) : std::max(vertices.columns, 2));
        // Needed because resized has copied the old coordinates into this column.
        if (!dropsColumn)
            std::fill_n(dqEditReals(array) + static_cast<size_t>(dimension) * vertices.rows, vertices.rows, nan);
        replace(patch.vertices, array);
    } else {
        // A 3-by-4 value means 4 faces of 3 corners and 12 vertices, while 1-by-4 and 4-by-1 both
        // mean one face of 4.
        bool isOneFace = given.rows == 1 || given.columns == 1;
        int count = static_cast<int>(given.size());
        int corners = isOneFace ? count : given.rows, faceCount = isOneFace ? 1 : given.columns;
        int columns = std::max({vertices.columns, dimension + 1, 2});
        // When the number of vertices changes, the other coordinates keep their leading rows and
        // get NaN in new ones, until their own values are converted.
        if (vertices.rows != count || vertices.columns != columns)
            replace(patch.vertices, resized(vertices, count, columns));
        if (!isPolygonList(Matrix(patch.faces), faceCount, corners))
            replace(patch.faces, polygonListFaces(faceCount, corners));
        std::copy_n(given.values, count, dqEditReals(patch.vertices) + static_cast<size_t>(dimension) * count);
    }
    return true;
}

bool moveCorners(PatchCorners& patch, const dqArray_tag* value, int dimension) {
    const Doubles doubles(value);
    const Matrix given(doubles.get());
    const Matrix faces(patch.faces), vertices(patch.vertices);
    // A single face accepts its values as a row or a column; several faces need exactly one column
    // each.
    const bool isOneFace = faces.rows == 1 && std::min(given.rows, given.columns) == 1;
    const bool fits =
        isOneFace ? given.size() == faces.size() : given.rows == faces.columns && given.columns == faces.rows;
    std::vector<int> corners;
    if (fits) corners = cornerVertices(faces, vertices.rows, faces.columns);
    // Also reached when a face names a vertex that does not exist. Nothing has been changed up to
    // here.
    if (corners.empty()) return false;
    if (vertices.columns <= dimension) {
        replace(patch.vertices, resized(vertices, vertices.rows, dimension + 1));
        // A coordinate that was absent counts as 0, not as the NaN that resized leaves, so
        // vertices no face uses get a proper place.
        std::fill_n(dqEditReals(patch.vertices) + static_cast<size_t>(dimension) * vertices.rows, vertices.rows, 0.0);
    }
    const int faceCount = faces.rows;
    // Fetches the pointer anew on each call, because patch.vertices may have been replaced in
    // between. The row count is a parameter since it grows when vertices are unshared.
    const auto column = [&](int rows) { return dqEditReals(patch.vertices) + static_cast<size_t>(dimension) * rows; };
    // Works on a copy, so that a conflict found halfway leaves the real column untouched for
    // unshareVertices to spread.
    std::vector<double> moved(column(vertices.rows), column(vertices.rows) + vertices.rows);
    if (storeAtVertices(corners, given.values, moved.data(), vertices.rows)) {
        std::ranges::copy(moved, column(vertices.rows));
    } else {
        unshareVertices(patch, std::move(corners), faceCount);
        // There is now one vertex per corner, in the order of the list, so the values can be
        // copied straight in.
        std::copy_n(given.values, given.size(), column(static_cast<int>(given.size())));
    }
    patch.counts[dimension] = dqRows(patch.vertices);
    return true;
}

namespace {

int longestFace(const Matrix& faces, int vertexCount) {
    // Starts at 1 so that colours still get a row when all faces are empty. Numbers of missing
    // vertices count as corners.
    int longest = 1;
    for (int f = 0; f < faces.rows; ++f) {
        int corners = 0;
        while (vertexAt(faces, f, corners, vertexCount) != endOfFace) ++corners;
        longest = std::max(longest, corners);
    }
    return longest;
}

}  // namespace

dqArray_tag* colorsFromCorners(PatchCorners& patch, const dqArray_tag* value, const dqArray_tag* old) {
    const Matrix faces(patch.faces), vertices(patch.vertices);
    const int dimensions = dqDimCount(value);
    if (!dqReals(value) || faces.rows < 1 || dimensions > 3 || (dimensions == 3 && dqDims(value)[2] != 3))
        return nullptr;
    const int planes = dimensions == 3 ? 3 : 1, rows = dqRows(value), columns = dqGetN(value) / planes;
    const int corners = faces.rows == 1 && std::min(rows, columns) == 1 ? std::max(rows, columns) : rows;
    // The list may be as wide as the faces matrix or trimmed to its longest face: if no face in a
    // four-column matrix has more than three corners, three rows fit as well as four. The product
    // is taken in 64 bits to avoid overflow.
    const bool fits = corners > 1 &&
                      static_cast<int64_t>(rows) * columns == static_cast<int64_t>(corners) * faces.rows &&
                      (corners == faces.columns || corners == longestFace(faces, vertices.rows));
    std::vector<int> cornersVertices;
    if (fits) cornersVertices = cornerVertices(faces, vertices.rows, corners);
    if (cornersVertices.empty()) return nullptr;

    const Matrix known(old);
    const bool keepsOld = known.rows == vertices.rows && known.columns == planes;
    // Without matching old colours, vertices that no face uses stay NaN.
    dqArray_tag* colors = resized(keepsOld ? known : Matrix(nullptr), vertices.rows, planes);
    for (int plane = 0; plane < planes; ++plane)
        if (!storeAtVertices(cornersVertices, dqReals(value) + plane * cornersVertices.size(),
                             dqEditReals(colors) + static_cast<size_t>(plane) * vertices.rows, vertices.rows)) {
            // One conflicting plane is enough to discard the planes already stored: all of them
            // must have the same rows, now one per corner.
            dqReleaseArray(colors);
            colors = newMatrix(static_cast<int>(cornersVertices.size()), planes);
            std::copy_n(dqReals(value), planes * cornersVertices.size(), dqEditReals(colors));
            // Must come after the copy, because it moves the vector whose size is used there; the
            // loop has to end for the same reason.
            unshareVertices(patch, std::move(cornersVertices), faces.rows);
            break;
        }
    return colors;
}

dqArray_tag* convert_FaceVertexCData_to_CData(int vertexCount, const dqArray_tag* faceArray, const dqArray_tag* data) {
    const Matrix faces(faceArray), colors(data);
    if (colors.size() == 0) return newMatrix(0, 0);
    // With as many vertices as faces, the colours are taken as belonging to the vertices. A single
    // row is neither case and colours the whole patch.
    bool perVertex = colors.rows > 1 && colors.rows == vertexCount;
    bool perFace = !perVertex && colors.rows > 1 && colors.rows == faces.rows;
    if (colors.rows > 1 && !perVertex && !perFace) return newMatrix(0, 0);

    const int longest = perVertex ? longestFace(faces, vertexCount) : 1;
    const int dims[3] = {longest, colors.rows == 1 ? 1 : faces.rows, colors.columns};
    dqArray_tag* result = dqMakeNumeric(colors.columns == 1 ? 2 : 3, dims, dqDOUBLE, 0);
    double* out = dqEditReals(result);
    for (int plane = 0; plane < colors.columns; ++plane)
        for (int f = 0; f < dims[1]; ++f) {
            // A face colour is final here. For vertex colours, NaN remains until the face's first
            // existing vertex supplies one.
            double color = perVertex ? nan : colors.at(perFace ? f : 0, plane);
            for (int c = 0; c < longest; ++c) {
                int vertex = perVertex ? vertexAt(faces, f, c, vertexCount) : endOfFace;
                if (vertex >= 0) color = colors.at(vertex, plane);
                *out++ = color;  // short faces repeat their last colour
            }
        }
    return result;
}

unsigned howManyPatchVerticesAreOk(unsigned face, unsigned faceCount, unsigned columns, const double* faces,
                                   unsigned vertexCount) {
    unsigned count = 0;
    while (count < columns) {
        double number = faces[face + static_cast<size_t>(faceCount) * count];
        // Written as a negation so that NaN, which fails both comparisons, stops the count. With 4
        // vertices, the face 1 2 9 3 gives 2.
        if (!(number >= 1 && number <= vertexCount)) break;
        ++count;
    }
    return count;
}

namespace {

// Twice the area times the unit normal; counterclockwise corners give one towards the viewer.
Vector3d areaNormal(const Matrix& faces, const Matrix& vertices, int face) {
    auto corner = [&](int c, Point3d& out) {
        int v = vertexAt(faces, face, c, vertices.rows);
        if (v < 0) return false;
        out = {vertices.at(v, 0), vertices.at(v, 1), vertices.columns > 2 ? vertices.at(v, 2) : 0};
        return true;
    };
    Point3d first, previous, current;
    Vector3d sum;
    if (!corner(0, first) || !corner(1, previous)) return sum;
    // Adds the cross products of a fan of triangles around the first corner. The square (0,0),
    // (1,0), (1,1), (0,1) gives z = 1 + 1 = 2, twice its area.
    for (int c = 2; corner(c, current); ++c) {
        // Relative to the first corner, to avoid cancellation far from the origin.
        Vector3d a = previous - first, b = current - first;
        sum = {sum.x + a.y * b.z - a.z * b.y, sum.y + a.z * b.x - a.x * b.z, sum.z + a.x * b.y - a.y * b.x};
        previous = current;
    }
    // A face with an infinite or NaN corner contributes nothing, so it cannot spoil the sums of
    // vertices it shares with others.
    return std::isfinite(sum.x) && std::isfinite(sum.y) && std::isfinite(sum.z) ? sum : Vector3d();
}

dqArray_tag* normalizedRows(const std::vector<Vector3d>& normals) {
    int count = static_cast<int>(normals.size());
    dqArray_tag* array = newMatrix(count, 3);
    double* out = dqEditReals(array);
    for (int i = 0; i < count; ++i) {
        const Vector3d& n = normals[i];
        double length = n.length();
        // Also catches NaN. Dividing by 1 leaves a zero normal as zero instead of turning it into
        // NaN.
        if (!(length > 0)) length = 1;
        out[i] = n.x / length;
        out[i + static_cast<size_t>(count)] = n.y / length;
        out[i + 2 * static_cast<size_t>(count)] = n.z / length;
    }
    return array;
}

}  // namespace

void computePatchNormals(PatchProxy& patch) {
    const Matrix faces(patch.getFaces()), vertices(patch.getVertices());
    std::vector<Vector3d> ofFaces(faces.rows), ofVertices(vertices.rows);
    if (vertices.columns >= 2)
        for (int f = 0; f < faces.rows; ++f) {
            // Added before normalizing, so a face counts at its vertices in proportion to its
            // area.
            Vector3d normal = ofFaces[f] = areaNormal(faces, vertices, f);
            for (int c = 0, v; (v = vertexAt(faces, f, c, vertices.rows)) >= 0; ++c)
                ofVertices[v] = {ofVertices[v].x + normal.x, ofVertices[v].y + normal.y, ofVertices[v].z + normal.z};
        }

    // Storing vertex normals switches the mode to manual and drops the face normals.
    int mode = patch.getNormalMode();
    dqArray_tag* normals = normalizedRows(ofVertices);
    patch.setVertexNormals(normals);
    // The setter has stored its own copy, so this array is still ours to release.
    dqReleaseArray(normals);
    patch.setNormalMode(mode);
    normals = normalizedRows(ofFaces);
    patch.setFaceNormals(normals);
    dqReleaseArray(normals);
}

}  // namespace gui_objects
