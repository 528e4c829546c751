// What the triangle benchmarks draw, for the software renderer and its yardsticks alike.
#pragma once

#include <cmath>
#include <vector>

#include "bench/buffer_yardstick.h"
#include "include/render_records.h"

// A wavy surface of 500 by 500 quads over most of the buffer. Depth runs from 0 to the farthest.
struct SurfaceScene {
    static constexpr int quads = 500, triangles = 2 * quads * quads;
    std::vector<TriVertex> places;
    std::vector<Triple> colors, normals;
    std::vector<unsigned> corners;  // three for each triangle

    SurfaceScene() {
        for (int row = 0; row <= quads; ++row)
            for (int column = 0; column <= quads; ++column) {
                const double u = row / double(quads), v = column / double(quads);
                places.push_back(
                    {20 + 950 * v + 10 * u, 20 + 720 * u, 1e9 + 2e8 * std::sin(20 * u) * std::cos(20 * v)});
                colors.push_back({u, v, 0.5});
                normals.push_back({std::cos(20 * u), std::sin(20 * v), 2});
            }
        for (unsigned row = 0; row < quads; ++row)
            for (unsigned column = 0; column < quads; ++column) {
                const unsigned a = row * (quads + 1) + column, b = a + 1, c = b + quads + 1, d = c - 1;
                corners.insert(corners.end(), {a, b, c, a, c, d});
            }
    }
};
