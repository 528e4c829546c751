// Whole frames of 1024 x 768 with a mesh of 500,000 triangles, as a patch and as a surface; and many columns plotted as
// series and as plain lines. render_triangles_bench has llvmpipe's time for a mesh of this size.
#include <benchmark/benchmark.h>

#include "tests/support/test_host.h"

namespace {

// Times frames of one mesh drawn as a surface or as a patch in three looks, and the plotting of
// many columns. `mesh` runs its strings in a fixed order, data, axes, object and look, because
// each uses variables of those before it. The 501 x 501 points form 500 x 500 cells of two
// triangles each: cell 1 gives the faces 1, 2, 503 and 1, 503, 502.
constexpr const char* meshData =
    "n = 501; k = reshape(0:n*n-1, n, n); x = floor(k / n); y = mod(k, n); z = sin(x / 25) * cos(y / 25);"
    "q = reshape(k(1:n-1, 1:n-1), (n-1)^2, 1) + 1;"
    "faces = [q (q+1) (q+n+1); q (q+n+1) (q+n)];"
    "vertices = [reshape(x, n*n, 1) reshape(y, n*n, 1) reshape(z, n*n, 1)];";
// Both leave their handle in `h`, which the common settings and the lit look use.
constexpr const char *asSurface = "h = surface(x, y, z);",
                     *asPatch = "h = patch('Vertices', vertices, 'Faces', faces, 'CData', z);";
constexpr const char *plain = "set(f, 'Renderer', 'zbuffer')", *sorted = "set(f, 'Renderer', 'painters')",
                     *lit = "set(f, 'Renderer', 'zbuffer'); light; set(h, 'FaceLighting', 'gouraud')";

void mesh(benchmark::State& state, const char* create, const char* look) {
    TestHost& it = host();
    it.run(meshData);
    it.run(
        "f = figure('Position', [1 1 1024 768]);"
        "a = axes('Position', [0 0 1 1], 'View', [2 80], 'Visible', 'off', 'XLim', [0 500], 'YLim', [0 500]);");
    // Ends with a complete frame, so the first drawing stays outside the timing.
    it.run(create + std::string("set(h, 'FaceColor', 'interp', 'EdgeColor', 'none');") + look + "; drawnow");
    // Changes only the background, so the mesh is drawn again with the same data. Two rounds bring
    // the first colour back.
    for (auto _ : state) it.run("set(f, 'Color', 1 - get(f, 'Color')); drawnow");
    it.run("delete(f)");
}
BENCHMARK_CAPTURE(mesh, surface, asSurface, plain)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mesh, patch, asPatch, plain)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mesh, litSurface, asSurface, lit)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mesh, litPatch, asPatch, lit)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mesh, sortedSurface, asSurface, sorted)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mesh, sortedPatch, asPatch, sorted)->Unit(benchmark::kMillisecond);

void plotColumns(benchmark::State& state, const char* command) {
    TestHost& it = host();
    // Ten rows of 100,000 values make 10,000 columns, each plotted as a line of ten points.
    it.run("y = sin(reshape(1:100000, 10, 10000));");
    for (auto _ : state) {
        // The new figure is part of the measured time; its deletion below is not.
        it.run(std::string("f = figure('Position', [1 1 1024 768]);") + command + "; drawnow");
        state.PauseTiming();
        it.run("delete(f)");
        it.takeWarnings();
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(plotColumns, lines, "plot('v6', y)")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(plotColumns, series, "plot(y)")->Unit(benchmark::kMillisecond);

}  // namespace
