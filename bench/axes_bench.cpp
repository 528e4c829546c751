// The cost of an axes apart from its contents: a full update compared with drawing, automatic limits of many children,
// and the mapping of data to pixels against the plainest arithmetic over the same arrays.
#include <benchmark/benchmark.h>

#include <vector>

#include "axes/axes_object.h"
#include "axes/axis_render_data.h"
#include "axes/update_steps.h"
#include "include/internal/axes_services.h"
#include "tests/support/test_host.h"

namespace {

GObject_tag* axesWith(int lines, const std::string& data) {
    TestHost& it = host();
    it.run("delete(get(0, 'Children')); figure; a = axes; x = " + data + "; for k = 1:" + std::to_string(lines) +
           ", line('Parent', a, 'XData', x, 'YData', sin(x + k), 'Color', 'y'); end; drawnow");
    return static_cast<GObject_tag*>(handle2pointer(it.number("a")));
}

void computeAnew(benchmark::State& state, GObject_tag* axes) {
    for (auto _ : state) {
        get_axis_render_data(axes)->valid = false;
        updateAxisRenderData(axes);
    }
}

void updatePassOfTenLines(benchmark::State& state) { computeAnew(state, axesWith(10, "0.01:0.01:10")); }
BENCHMARK(updatePassOfTenLines);

void drawingOfTenLines(benchmark::State& state) {
    GObject_tag* axes = axesWith(10, "0.01:0.01:10");
    for (auto _ : state) axes_Render(axes, 0, nullptr, nullptr);
}
BENCHMARK(drawingOfTenLines);

// Also after one child has changed: the extents of the others are cached.
void updatePassOfManyChildren(benchmark::State& state) {
    computeAnew(state, axesWith(static_cast<int>(state.range(0)), "[1 2]"));
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(updatePassOfManyChildren)->Arg(1000)->Arg(10000)->Arg(100000)->Unit(benchmark::kMicrosecond);

constexpr int points = 1000000;
struct Data {
    std::vector<double> x = std::vector<double>(points, 0.25), y = x;
    std::vector<Real_point3> pixels = std::vector<Real_point3>(points);
};

void dataToPixels(benchmark::State& state) {
    GObject_tag* axes = axesWith(0, "0");
    Data data;
    for (auto _ : state) {
        gs_data_to_pixel(data.x.data(), data.y.data(), nullptr, axes, data.pixels.data(), points);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(dataToPixels)->Unit(benchmark::kMillisecond);

void multiplyAndAdd(benchmark::State& state) {
    Data data;
    double scale = 400, offset = 60;
    benchmark::DoNotOptimize(scale);
    benchmark::DoNotOptimize(offset);
    for (auto _ : state) {
        for (int i = 0; i < points; ++i) data.pixels[i] = {data.x[i] * scale + offset, data.y[i] * scale + offset, 0};
        benchmark::ClobberMemory();
    }
}
BENCHMARK(multiplyAndAdd)->Unit(benchmark::kMillisecond);

}  // namespace
