/*
 * Checks the conversion between polygon lists and faces with shared vertices, along with extents,
 * colours and normals. The tests write matrices row by row and compare results as text, through
 * two helpers that hide the storage by columns. A patch keeps its two arrays across several
 * changes, so each step starts from the result of the one before. The other arrays are left to the
 * context of the fixture.
 */
#include "platform/geometry/patch.h"

#include <gtest/gtest.h>

#include <cmath>
#include <sstream>
#include <vector>

using namespace gui_objects;

namespace {

// Builds a matrix from its rows.
dqArray_tag* matrix(std::vector<std::vector<double>> rows) {
    // The first row sets the width, so the other rows need at least as many values. No rows give
    // an empty matrix.
    int m = static_cast<int>(rows.size()), n = m ? static_cast<int>(rows[0].size()) : 0;
    dqArray_tag* array = dqCreateDoubleMatrix(m, n, 0);
    for (int r = 0; r < m; ++r)
        for (int c = 0; c < n; ++c) dqEditReals(array)[r + m * c] = rows[r][c];
    return array;
}

std::string text(const dqArray_tag* array) {
    std::ostringstream out;
    out.precision(3);
    int m = dqRows(array);
    for (int r = 0; r < m; ++r) {
        // Adding 0.0 turns a negative zero into a plain one, which would otherwise be printed as
        // "-0".
        for (int c = 0; c < dqGetN(array); ++c) out << (c ? " " : "") << dqReals(array)[r + m * c] + 0.0;
        out << "; ";
    }
    return out.str();
}

struct Patch : FaceVertexDescriptor {
    Patch() : FaceVertexDescriptor{matrix({}), matrix({}), {}} {
        // Scope 0 goes together with the explicit release in the destructor, which frees whichever
        // arrays the descriptor holds by then.
        dqSetArrayScope(faces, 0);
        dqSetArrayScope(vertices, 0);
    }
    ~Patch() {
        dqReleaseArray(faces);
        dqReleaseArray(vertices);
    }
    void set(int dimension, std::vector<std::vector<double>> rows) {
        EXPECT_TRUE(convert_XYZ_to_FaceVertex(*this, matrix(std::move(rows)), dimension));
    }
};

struct PatchTest : testing::Test {
    // As a member it lives from before the test body until after it, and so outlasts a Patch
    // declared inside.
    dqContext temporaries;
};

}  // namespace

TEST_F(PatchTest, ExtentsOfUsedVertices) {
    auto* vertices = matrix({{-2, 1, 0}, {3, NAN, 0}, {-0.5, 4, 0}, {99, 99, 99}});
    auto extents = computeFaceVertexExtents(matrix({{1, 2, 3, NAN}}), vertices);
    // The fourth vertex is not used by the face and must not count. A NaN coordinate is skipped
    // alone, so y still runs from 1 to 4.
    const double limits[6] = {-2, 3, 1, 4, 0, 0};
    for (int i = 0; i < 6; ++i) EXPECT_EQ(extents.limits[i], limits[i]) << i;
    // Per axis there are two entries: the negative value closest to zero, then the positive one.
    // For x, -0.5 is closer than -2.
    EXPECT_EQ(extents.nearZero[0], -0.5);
    EXPECT_EQ(extents.nearZero[3], 1);
    EXPECT_TRUE(extents.hasZeroZ());
    EXPECT_TRUE(computeFaceVertexExtents(matrix({{1, 2}}), matrix({{1, 2}, {3, 4}})).hasZeroZ());
    EXPECT_TRUE(std::isnan(computeFaceVertexExtents(matrix({}), vertices).limits[0]));
    // There are only four vertices and numbering starts at 1; 1e300 does not even fit an integer.
    for (double wrong : {5.0, 0.0, 1e300})
        EXPECT_THROW(computeFaceVertexExtents(matrix({{1, wrong}}), vertices), InvalidDataException);
}

TEST_F(PatchTest, FacesFromPolygonLists) {
    Patch patch;
    patch.set(0, {{0, 5}, {1, 6}, {1, 6}});
    patch.set(1, {{0, 0}, {0, 0}, {1, 2}});
    // Each column is a polygon and becomes one row of faces, with its vertices numbered on from
    // the previous column.
    EXPECT_EQ(text(patch.faces), "1 2 3; 4 5 6; ");
    EXPECT_EQ(text(patch.vertices), "0 0; 1 0; 1 1; 5 0; 6 0; 6 2; ");
    patch.set(2, {{7, 8}, {7, 8}, {7, 8}});
    EXPECT_EQ(text(patch.vertices), "0 0 7; 1 0 7; 1 1 7; 5 0 8; 6 0 8; 6 2 8; ");
    EXPECT_EQ(patch.counts[2], 6);
    // An empty z takes the third column away again.
    patch.set(2, {});
    EXPECT_EQ(patch.counts[2], 0);
    EXPECT_EQ(text(patch.vertices), "0 0; 1 0; 1 1; 5 0; 6 0; 6 2; ");

    patch.set(0, {{4, 3, 2, 1, 0, 1, 2}});  // a vector is one face; y has no seventh value yet
    EXPECT_EQ(text(patch.faces), "1 2 3 4 5 6 7; ");
    EXPECT_EQ(text(patch.vertices), "4 0; 3 0; 2 1; 1 0; 0 0; 1 2; 2 nan; ");
    patch.set(0, {});
    EXPECT_EQ(text(patch.vertices).substr(0, 14), "nan 0; nan 0; ");
}

TEST_F(PatchTest, ColorsOfPolygonLists) {
    auto* faces = matrix({{1, 2, 3}, {3, 4, NAN}});
    auto* perVertex = matrix({{10}, {20}, {30}, {40}});
    // Each face becomes a column. The second has only two corners, so its last colour, 40, fills
    // the third place.
    EXPECT_EQ(text(convert_FaceVertexCData_to_CData(4, faces, perVertex)), "10 30; 20 40; 30 40; ");
    // Two rows match the two faces, so each face gets one colour.
    EXPECT_EQ(text(convert_FaceVertexCData_to_CData(4, faces, matrix({{1}, {2}}))), "1 2; ");
    EXPECT_EQ(text(convert_FaceVertexCData_to_CData(4, faces, matrix({}))), "");
    dqArray_tag* rgb = convert_FaceVertexCData_to_CData(4, faces, matrix({{1, 0.5, 0}}));
    // A single colour with three components becomes a 1 by 1 by 3 array.
    EXPECT_EQ(dqDimCount(rgb), 3);
    EXPECT_EQ(text(rgb), "1 0.5 0; ");
}

TEST_F(PatchTest, VertexNumbersInOrder) {
    const double faces[] = {1, 4, 2, 9, 3, 1, NAN, 1};  // two faces of up to four corners
    EXPECT_EQ(howManyPatchVerticesAreOk(0, 2, 4, faces, 4), 3u);
    // The second face reads 4, 9, 1, 1. Counting stops at 9, which exceeds the four vertices,
    // although valid numbers follow.
    EXPECT_EQ(howManyPatchVerticesAreOk(1, 2, 4, faces, 4), 1u);
}

TEST_F(PatchTest, NormalsOfFacesAndVertices) {
    struct : PatchProxy {
        dqArray_tag* faces = matrix({{1, 2, 3, 4}, {2, 1, 5, NAN}});
        dqArray_tag* vertices = matrix({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {0, 0, -2}, {7, 7, 7}});
        std::string ofVertices, ofFaces;
        int mode = 1;
        dqArray_tag* getFaces() override { return faces; }
        dqArray_tag* getVertices() override { return vertices; }
        // Setting vertex normals clears the face normals and resets the mode, so the expected
        // results need the vertex normals stored first and the mode restored at the end.
        void setVertexNormals(dqArray_tag* a) override { ofVertices = text(a), ofFaces = "", mode = 0; }
        dqArray_tag* getVertexNormals() override { return nullptr; }
        void setFaceNormals(dqArray_tag* a) override { ofFaces = text(a); }
        dqArray_tag* getFaceNormals() override { return nullptr; }
        int getNormalMode() override { return mode; }
        void setNormalMode(int value) override { mode = value; }
    } patch;
    computePatchNormals(patch);
    EXPECT_EQ(patch.mode, 1);
    EXPECT_EQ(patch.ofFaces, "0 0 1; 0 -1 0; ");
    // The first two vertices belong to both faces, and the sum (0, -1, 1) scaled to length 1 gives
    // 0.707. The last vertex belongs to no face and gets zeros.
    EXPECT_EQ(patch.ofVertices, "0 -0.707 0.707; 0 -0.707 0.707; 0 0 1; 0 0 1; 0 -1 0; 0 0 0; ");
}
