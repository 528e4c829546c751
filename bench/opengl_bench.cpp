// Whole frames of 1024 x 768 after the first: transparency compared with the opaque Z-buffer, and deep layers compared
// with few. The driver has threads of its own, so the times are wall-clock times.
#include <benchmark/benchmark.h>

#include "tests/platform/window/virtual_display.h"
#include "tests/support/test_host.h"

static VirtualDisplay server;

constexpr int width = 1024, height = 768;

// `fragments` is the number of covered pixels, each layer counted; 0 if that is of no interest.
static void frames(benchmark::State& state, const std::string& scene, double fragments) {
    TestHost& it = host();
    it.run("feature('OpenGLMode', 2); f = figure('Position', [0 0 1024 768]);" + scene + "; drawnow");
    const char* changes[] = {"set(f, 'Color', 'w'); drawnow", "set(f, 'Color', 'k'); drawnow"};
    int frame = 0;
    for (auto _ : state) it.run(changes[frame++ % 2]);
    state.SetLabel(it.value("get(f, 'Renderer')"));
    using benchmark::Counter;
    if (fragments > 0)
        state.counters["per fragment"] = {fragments, Counter::kIsIterationInvariantRate | Counter::kInvert};
    it.run("delete(f); drawnow");
}

static const std::string hills =
    "n = 501; k = reshape(0:n*n-1, n, n); x = floor(k / n) / 50; y = mod(k, n) / 50; axes('View', [-37.5 30]);"
    "s = surface(x, y, sin(x) * cos(y), 'EdgeColor', 'none');";
static const std::string flat = "axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 1], 'YLim', [0 1]);";
static const std::string glass = "'FaceColor', 'r', 'FaceAlpha', 0.3, 'EdgeColor', 'none'); end";
constexpr double squareSide = 0.11;

#define FRAMES(name, scene, fragments) \
    BENCHMARK_CAPTURE(frames, name, scene, fragments)->Unit(benchmark::kMillisecond)->UseRealTime()->MinTime(1.5)
FRAMES(opaque_surface_without_opengl, "feature('OpenGLMode', 0);" + hills, 0);
FRAMES(opaque_surface, hills, 0);
FRAMES(transparent_surface, hills + "set(s, 'FaceAlpha', 0.5)", 0);
FRAMES(surface_3_deep, flat + "for k = 1:3, surface(0:0.05:1, 0:0.05:1, k + zeros(21, 21), " + glass,
       3.0 * width * height);
FRAMES(squares_30_deep,
       flat +
           "for k = 1:2000, surface(0.89 * mod(k * 0.7549, 1) + [0 0.11], 0.89 * mod(k * 0.5698, 1) + [0 0.11], "
           "zeros(2, 2), " +
           glass,
       2000 * squareSide * squareSide * width * height);
