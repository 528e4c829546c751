// How faces are split into triangles.
#include "plot_objects/patch/face_triangulation.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <random>

namespace {

using Triangles = std::vector<qv::patch::FaceTriangulation::Triangle>;
using Points = std::vector<Real_point3>;

Triangles split(const Points& points) {
    std::vector<int32_t> corners(points.size());
    std::iota(corners.begin(), corners.end(), 0);
    qv::patch::FaceTriangulation triangulation;
    const auto triangles = triangulation.split(corners, points);
    return {triangles.begin(), triangles.end()};
}

double area(const Real_point3& a, const Real_point3& b, const Real_point3& c) {
    return ((b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y)) / 2;
}

// The triangles cover no more than the face exactly if their sizes add up to its signed area.
void expectExactCover(const Points& p) {
    double whole = 0, covered = 0;
    for (size_t k = 2; k < p.size(); ++k) whole += area(p[0], p[k - 1], p[k]);
    for (const auto& [a, b, c] : split(p)) covered += std::abs(area(p[a], p[b], p[c]));
    EXPECT_NEAR(covered, std::abs(whole), 1e-9 * std::abs(whole)) << p.size() << " corners";
}

}  // namespace

TEST(FaceTriangulation, CutsEarsFromTheFirstCornerOn) {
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

TEST(FaceTriangulation, FinishesLargeAndTangledFaces) {
    constexpr int count = 10000;
    Points spiral(count), area(count), bowl(count), tangle(count);
    std::mt19937 random(1);
    for (int k = 0; k < count; ++k) {
        const double angle = std::min(k, count - 1 - k) * 0.01, radius = 50 + 30 * angle + (k < count / 2 ? 0 : 90);
        spiral[k] = {radius * std::cos(angle), radius * std::sin(angle), 0};
        area[k] = {k * 0.08, double(random() % 300), 0};
        bowl[k] = {k - 5000.0, (k - 5000.0) * (k - 5000.0) / 1e4, 0};
        tangle[k] = {double(random() % 1000), double(random() % 1000), 0};
    }
    area.insert(area.end(), {{800, -50, 0}, {0, -50, 0}});
    bowl.insert(bowl.end(), {{5000, -9, 0}, {-5000, -9, 0}});
    for (const Points& face : {spiral, area, bowl}) expectExactCover(face);
    EXPECT_LE(split(tangle).size(), size_t{count - 2});
}
