// Large images against one of the window's size, and lines in groups and transforms against the lines alone.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "tests/support/test_host.h"

namespace {

// Deletes the figures of earlier runs, so that their objects do not add to the time, and leaves
// the new axes in the script variable a.
const std::string newAxes =
    "delete(get(0, 'Children')); figure('Position', [1 1 1024 768]); a = axes('Position', [0 0 1 1]);";

// Script text that fills c column by column with 1, 2, 3 and so on, modulo 251. Two rows and three
// columns give [1 3 5; 2 4 6]. The values stay within 0 to 250, so uint8 holds them too.
std::string values(int rows, int columns) {
    const std::string size = std::to_string(rows) + ", " + std::to_string(columns);
    return "c = mod(reshape(1:" + std::to_string(rows * columns) + ", " + size + "), 251);";
}

void redrawImage(benchmark::State& state, const char* make) {
    host().run(newAxes + values(state.range(0), state.range(1)) + make + "; drawnow");
    // Hiding and showing the image asks for a new drawing while its data stays the same. The first
    // drawing was done by the drawnow above, outside the timing.
    for (auto _ : state) host().run("set(h, 'Visible', 'off'); set(h, 'Visible', 'on'); drawnow");
}
void imageSizes(benchmark::internal::Benchmark* b) {
    // A fixed count, or the data would be made anew for every trial run.
    b->Args({768, 1024})->Args({3000, 4000})->Iterations(20)->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(redrawImage, scaled, "h = image(c, 'CDataMapping', 'scaled')")->Apply(imageSizes);
// Arrays are stored by columns, so the three copies of c side by side become the three colour
// planes: 768 by 3072 turns into 768 by 1024 by 3.
BENCHMARK_CAPTURE(redrawImage, rgb, "c = uint8(c); h = image(reshape([c c c], size(c, 1), size(c, 2), 3))")
    ->Apply(imageSizes);

void setColors(benchmark::State& state) {
    // Two arrays take turns, so that no call sets the data which the image already has. Each run
    // of the script counts as two iterations, and the time is that of one set.
    host().run(newAxes + values(3000, 4000) + "d = c + 1; h = image;");
    while (state.KeepRunningBatch(2)) host().run("set(h, 'CData', c); set(h, 'CData', d)");
}
BENCHMARK(setColors)->Unit(benchmark::kMillisecond);

void drawNewColors(benchmark::State& state) {
    host().run(newAxes + values(2000, 2000) + "h = image(c);");
    // Switches between two pictures: 0 becomes 251 and then 0 again. The time includes this
    // subtraction over 4 million values.
    for (auto _ : state) host().run("c = 251 - c; set(h, 'CData', c); drawnow");
}
BENCHMARK(drawNewColors)->Unit(benchmark::kMillisecond);

void plainMinimumAndMaximum(benchmark::State& state) {
    const std::vector<double> data(3000 * 4000, 1);
    for (auto _ : state) {
        double low = data[0], high = low;
        for (double value : data) low = std::min(low, value), high = std::max(high, value);
        benchmark::DoNotOptimize(low + high);
    }
}
BENCHMARK(plainMinimumAndMaximum)->Unit(benchmark::kMillisecond);

// The script in chooseParent runs before each line and may change p, which starts as the axes.
// Making the figure and deleting the last one are timed as well.
void makeAndDrawLines(benchmark::State& state, const std::string& chooseParent) {
    for (auto _ : state)
        host().run(newAxes + "p = a; top = qvgroup; m = [1 0 0 1; 0 1 0 0; 0 0 1 0; 0 0 0 1]; for k = 0:9999, " +
                   chooseParent + " line([k k + 9], [sin(k) sin(k) + 0.1], 'Parent', p); end; drawnow");
}
BENCHMARK_CAPTURE(makeAndDrawLines, alone, "")->Unit(benchmark::kMillisecond);
// A new group for every hundredth k, so 10,000 lines are spread over 100 groups.
BENCHMARK_CAPTURE(makeAndDrawLines, groups, "if mod(k, 100) == 0, p = qvgroup; end;")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(makeAndDrawLines, transforms, "p = qvtransform('Parent', top, 'Matrix', m);")
    ->Unit(benchmark::kMillisecond);

}  // namespace
