// How faces are split into triangles.
#include "plot_objects/patch/face_triangulation.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>

namespace {

using Triangles = std::vector<qv::patch::FaceTriangulation::Triangle>;
using Points = std::vector<Real_point3>;

// Numbers the corners 0, 1, 2 and so on, so that the indices in the triangles lead straight back
// into points. The result is copied into a vector of its own before the local triangulation is
// gone.
Triangles split(const Points& points) {
    std::vector<int32_t> corners(points.size());
    std::iota(corners.begin(), corners.end(), 0);
    qv::patch::FaceTriangulation triangulation;
    const auto triangles = triangulation.split(corners, points);
    return {triangles.begin(), triangles.end()};
}

// Signed area seen along z, positive for a counter-clockwise turn: (0, 0), (4, 0), (4, 4) gives 4
// * 4 / 2 = 8.
double area(const Real_point3& a, const Real_point3& b, const Real_point3& c) {
    return ((b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y)) / 2;
}

// Adds up sizes without their sign, so triangles may turn either way. Gaps make the sum too small,
// overlaps too large; the tolerance grows with the face.
void expectCover(const Points& p, double whole) {
    double covered = 0;
    for (const auto& [a, b, c] : split(p)) covered += std::abs(area(p[a], p[b], p[c]));
    EXPECT_NEAR(covered, whole, 1e-9 * whole) << p.size() << " corners";
}

// The triangles cover no more than the face exactly if their sizes add up to its signed area.
void expectExactCover(const Points& p) {
    // A fan from corner 0, whose parts outside the face cancel by their sign. For the L below it
    // gives 4 + 2 + 2 + 4 = 12, a square of 16 less a notch of 4. Where parts of an outline turn
    // against each other this does not hold, so other tests work out the size themselves.
    double whole = 0;
    for (size_t k = 2; k < p.size(); ++k) whole += area(p[0], p[k - 1], p[k]);
    expectCover(p, std::abs(whole));
}

}  // namespace

TEST(FaceTriangulation, CutsEarsFromTheFirstCornerOn) {
    // The order of the triangles is part of the test. Of repeated corners the first keeps its
    // index, so 1 is joined to 3 without 2. In the dart, the triangle 0, 1, 2 contains corner 3,
    // so the ear at corner 2 goes first. Points on a line still give one flat triangle, while
    // points that differ in z alone give none.
    const struct {
        const char* name;
        Points points;
        Triangles expected;
    } cases[] = {
        {"square", {{0, 0, 0}, {4, 0, 0}, {4, 4, 0}, {0, 4, 0}}, {{0, 1, 2}, {0, 2, 3}}},
        {"repeats", {{0, 0, 0}, {4, 0, 0}, {4, 0, 0}, {4, 4, 0}, {0, 4, 0}, {0, 0, 0}}, {{0, 1, 3}, {0, 3, 4}}},
        {"dart", {{0, 0, 0}, {4, 8, 0}, {8, 0, 0}, {4, 2, 0}}, {{1, 2, 3}, {0, 1, 3}}},
        {"line", {{0, 0, 0}, {1, 1, 0}, {2, 2, 0}, {3, 3, 0}, {4, 4, 0}}, {{0, 3, 4}}},
        {"point", {{1, 1, 0}, {1, 1, 1}, {1, 1, 2}, {1, 1, 3}}, {}},
    };
    for (const auto& c : cases) EXPECT_EQ(split(c.points), c.expected) << c.name;
}

TEST(FaceTriangulation, LeavesNotchesAndHolesOpen) {
    expectExactCover({{0, 0, 0}, {4, 0, 0}, {4, 2, 0}, {2, 2, 0}, {2, 4, 0}, {0, 4, 0}});
    expectExactCover(  // a frame, joined to its hole by a cut
        {{0, 0, 0}, {9, 0, 0}, {9, 9, 0}, {0, 9, 0}, {0, 0, 0}, {3, 3, 0}, {3, 6, 0}, {6, 6, 0}, {6, 3, 0}, {3, 3, 0}});
}

// They meet wherever the height is 0, and may change sides there.
TEST(FaceTriangulation, FillsOnlyWhatLiesBetweenTwoCurves) {
    std::mt19937 random(1);
    for (int scene = 0; scene < 300; ++scene) {
        const int count = 3 + random() % 30;
        Points low, face;
        // The leading 0 gives the first corner a predecessor, so heights[k + 1] belongs to low[k].
        std::vector<double> heights = {0};
        for (int k = 0; k < count; ++k) {
            low.push_back({10.0 * k, double(random() % 20), 0});
            // The remainder is unsigned and must become an int before 20 is taken off, or small
            // values would wrap around.
            const double height = random() % 2 ? 0 : int(random() % 41) - 20;
            // A change of sign goes through 0: after 5, a -7 becomes 0. The curves therefore cross
            // at corners, never between them, which the sum of strips below relies on.
            heights.push_back(height * heights.back() < 0 ? 0 : height);
        }
        face = low;
        for (int k = count; k-- > 0;) face.push_back({low[k].x, low[k].y + heights[k + 1], 0});
        double whole = 0;
        // A strip is 10 wide, so heights of 4 and 6 make 10 * 10 / 2 = 50. The two never have
        // opposite signs, so the absolute value can be taken of their sum.
        for (int k = 1; k < count; ++k) whole += 10 * std::abs(heights[k] + heights[k + 1]) / 2;
        std::rotate(face.begin(), face.begin() + random() % face.size(), face.end());
        if (scene % 2) std::reverse(face.begin(), face.end());
        expectCover(face, whole);
    }
}

TEST(FaceTriangulation, KeepsHolesOpenBesideSharedStretches) {
    // Two squares of 9 by 9, joined by a way there and back. The first has a hole of 3 by 3, at the end of a cut with a
    // point on it, and in the hole an island of 1 by 1.
    const Points hole = {{3, 3, 0}, {3, 6, 0}, {6, 6, 0}, {6, 3, 0}};
    for (const bool turnsBack : {false, true}) {
        Points face = {{0, 0, 0}, {2, 2, 0}, hole[0]};
        face.insert(face.end(), {{4, 4, 0}, {5, 4, 0}, {5, 5, 0}, {4, 5, 0}, {4, 4, 0}, hole[0]});
        // Goes around the hole as 1, 2, 3 or as 3, 2, 1, which changes the signed area but must
        // not change what is covered.
        for (const int k : {1, 2, 3}) face.push_back(hole[turnsBack ? 4 - k : k]);
        face.insert(face.end(), {hole[0], {2, 2, 0}, {0, 0, 0}, {9, 0, 0}, {12, 1, 0}, {15, 0, 0}, {24, 0, 0}});
        face.insert(face.end(), {{24, 9, 0}, {15, 9, 0}, {15, 0, 0}, {12, 1, 0}, {9, 0, 0}, {9, 9, 0}, {0, 9, 0}});
        expectCover(face, 81 - 9 + 1 + 81);
    }
}

// The outline comes back to its first corner after each of them, so that the ways there cross other holes.
TEST(FaceTriangulation, LeavesHolesOpenWhereverTheyLie) {
    std::mt19937 random(1);
    for (int scene = 0; scene < 300; ++scene) {
        const double size = 10 * (1 + random() % 8), gap = scene % 2;  // without a gap, they touch at their corners
        Points face = {{-1, -1, 0}, {size + 1, -1, 0}, {size + 1, size + 1, 0}, {-1, size + 1, 0}, {-1, -1, 0}};
        double whole = (size + 2) * (size + 2);
        for (int cell = 0; cell < int(size / 10 * size / 10); ++cell) {
            const int columns = int(size / 10), column = cell % columns, row = cell / columns;
            // Takes the cells of one colour of a chessboard, which share no sides, and leaves
            // about a quarter of them without a hole.
            if ((column + row) % 2 || random() % 4 == 0) continue;
            const double left = 10 * column + gap, right = 10 * column + 10 - gap, top = 10 * row + gap;
            Points hole = {{left, top, 0}, {right, top, 0}, {right, top + 8, 0}, {left, top + 10 - 2 * gap, 0}};
            // The hole has upright sides of 8 and 10 - 2 * gap: 10 * 18 / 2 = 90 without a gap, 8
            // * 16 / 2 = 64 with one.
            whole -= (right - left) * (8 + 10 - 2 * gap) / 2;
            if (random() % 2) std::reverse(hole.begin(), hole.end());
            std::rotate(hole.begin(), hole.begin() + random() % 4, hole.end());
            face.insert(face.end(), hole.begin(), hole.end());
            // Closes the hole and returns to the start. The list copies both points before the
            // insertion can move the storage they lie in.
            face.insert(face.end(), {hole[0], face[0]});
        }
        expectCover(face, whole);
    }
}

TEST(FaceTriangulation, FinishesLargeAndTangledFaces) {
    constexpr int count = 10000;
    Points spiral(count), area(count), bowl(count), tangle(count);
    std::mt19937 random(1);
    for (int k = 0; k < count; ++k) {
        // Runs outwards for the first half and back for the second, 90 further out. A full turn
        // adds 30 * 2 pi, about 188, so the band does not touch itself.
        const double angle = std::min(k, count - 1 - k) * 0.01, radius = 50 + 30 * angle + (k < count / 2 ? 0 : 90);
        spiral[k] = {radius * std::cos(angle), radius * std::sin(angle), 0};
        area[k] = {k * 0.08, double(random() % 300), 0};
        bowl[k] = {k - 5000.0, (k - 5000.0) * (k - 5000.0) / 1e4, 0};
        tangle[k] = {double(random() % 1000), double(random() % 1000), 0};
    }
    area.insert(area.end(), {{800, -50, 0}, {0, -50, 0}});
    bowl.insert(bowl.end(), {{5000, -9, 0}, {-5000, -9, 0}});
    for (const Points& face : {spiral, area, bowl}) expectExactCover(face);
    // The tangle crosses itself, so no size is expected of it, just the limit of n - 2 triangles
    // for n corners, here 9998.
    EXPECT_LE(split(tangle).size(), size_t{count - 2});
}
