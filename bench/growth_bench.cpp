// Operations whose time must grow only in proportion to their size. Each runs at two sizes or next to a baseline: the
// time for one item should be about the same.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <string>

#include "tests/support/test_host.h"

namespace {

// The scripts see the size n, the figure f, the axes a, n scattered numbers each in u, v and w, and the step count k.
void scene(benchmark::State& state, const std::string& start, const char* step) {
    // Keeps freed memory, as a session does that has drawn for a while. Getting it anew can take longer than drawing.
    constexpr int all = 1 << 30;
    mallopt(M_MMAP_THRESHOLD, all);
    mallopt(M_TRIM_THRESHOLD, all);
    host().run("delete(get(0, 'Children')); f = figure('Position', [0 0 1024 768]); a = axes; k = 0; n = " +
               std::to_string(state.range(0)) +
               "; u = mod(1e4 * sin(1:n), 1); v = mod(1e4 * cos(1:n), 1); w = mod(1e3 * u, 1);" + start + "; drawnow");
    const std::string script = std::string("k = k + 1;") + step + "; drawnow";
    for (auto _ : state) host().run(script);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
#define SCENE(name, start, step) BENCHMARK_CAPTURE(scene, name, start, step)->Unit(benchmark::kMillisecond)

constexpr const char* repaint = "set(f, 'Color', [1 1 1] * mod(k, 2))";

SCENE(recolorLines, "h = u; for j = 1:n, h(j) = line(u(j) + [0 0.02], v(j) + [0 0.02]); end",
      "set(h, 'Color', [mod(k, 2) 0 0])")
    ->Arg(1000)
    ->Arg(4000);
SCENE(moveTransforms,
      "h = u; g = qvgroup; for j = 1:n, h(j) = qvtransform('Parent', g); line(u(j), v(j), 'Parent', h(j)); end",
      "set(h, 'Matrix', [1 0 0 mod(k, 2); 0 1 0 0; 0 0 1 0; 0 0 0 1])")
    ->Arg(1000)
    ->Arg(4000);
SCENE(append, "", "x = []; y = {}; for j = 1:n, x(end + 1) = j; y{end + 1} = j; end")->Arg(10000)->Arg(100000);
SCENE(join, "", "x = []; y = {}; s = ''; for j = 1:n, x = [x j]; y = [y {j}]; s = [s 'ab']; end")
    ->Arg(10000)
    ->Arg(100000);

SCENE(tangledLine, "plot(u, v)", repaint)->Arg(5000);
SCENE(tangledLineInSpace, "plot3(u, v, w)", repaint)->Arg(5000)->Arg(20000);

SCENE(singlePixels, "plot(u, v, '.', 'MarkerSize', 1)", repaint)->Arg(100000);
SCENE(dots, "plot(u, v, '.')", repaint)->Arg(100000);
SCENE(filledCircles, "plot(u, v, 'o', 'MarkerFaceColor', 'r')", repaint)->Arg(100000);

SCENE(steepLinesIn1024Columns, "plot(reshape(u, 500, n / 500))", repaint)->Arg(50000);
SCENE(steepLinesIn1040Columns, "set(f, 'Position', [0 0 1040 768]); plot(reshape(u, 500, n / 500))", repaint)
    ->Arg(50000);

SCENE(wave, "plot(1:n, 2 + sin((1:n) * 20 / n) + u / 15)", repaint)->Arg(1000000);
SCENE(waveOnLogAxes, "loglog(1:n, 2 + sin((1:n) * 20 / n) + u / 15)", repaint)->Arg(1000000);

const std::string area = "y = sin((1:n) * 20 / n) + v / 15; x = [1:n n 1]; y = [y -2 -2];";
SCENE(filledArea, area + "fillpoly(x, y, 'g')", repaint)->Arg(10000)->Arg(100000);
SCENE(filledAreaInSpace, area + "set(f, 'Renderer', 'zbuffer'); fillpoly3(x, y, 0 * x, 'g')",
      "set(a, 'View', [40 + mod(k, 2), 30])")
    ->Arg(10000)
    ->Arg(40000);
SCENE(star, "t = (1:n) / n * 6.2832; fillpoly((1 + u) * cos(t), (1 + u) * sin(t), 'g')", repaint)
    ->Arg(5000)
    ->Arg(20000);

const std::string bars =
    "set(f, 'Renderer', 'zbuffer'); i = 1:n; fillpoly([i; i; i + 0.8; i + 0.8], [0 * u; u; u; 0 * u], 'b');";
SCENE(barsIn1024Columns, bars, repaint)->Arg(10000);
SCENE(barsIn1040Columns, bars + "set(f, 'Position', [0 0 1040 768])", repaint)->Arg(10000);

SCENE(pointsOfOnePatch,
      "set(f, 'Renderer', 'painters'); patch(u, v, w, w, 'FaceColor', 'none', 'EdgeColor', 'none', 'Marker', 'o',"
      "'MarkerEdgeColor', 'w')",
      "set(a, 'View', [40 + mod(k, 2), 30])")
    ->Arg(10000)
    ->Arg(40000);
SCENE(lineBelowSurface,  // which is laid out, but not drawn again
      "set(a, 'Position', [0.1 0.5 0.8 0.4], 'View', [40 30]); surface(reshape(mod(1:n * n, n) / n, n, n));"
      "axes('Position', [0.1 0.1 0.8 0.3]); h = line([0 1], [0 1])",
      "set(h, 'YData', [0 1 + mod(k, 2)])")
    ->Arg(100)
    ->Arg(400);

constexpr const char* hits = "for j = 1:100, hittest(f, [300 + j * 4, 300]); end";
SCENE(hitsAmongLines, "for j = 1:n, line(u(j) + [0 0.02], v(j) + [0 0.02]); end", hits)->Arg(500)->Arg(2000);
SCENE(hitsOnSurface,
      "i = reshape(1:n * n, n, n); surface(sin(i / n / 40) * cos(mod(i, n) / 40)); set(a, 'View', [40 30])", hits)
    ->Arg(100)
    ->Arg(500);

}  // namespace
