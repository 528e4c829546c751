// contourc compared with one plain pass over its grid, and a movie compared with its nominal duration.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <span>

#include "tests/support/test_host.h"

static dqArray_tag* grid() {
    host().run(
        "x = -2 + 4 * (0:999) / 999; y = x(1 + mod(reshape(0:999999, 1000, 1000), 1000));"
        "z = sin(3 * transpose(y)) * cos(4 * y);");
    return host().array("z");
}

// The call leaves x and z in the host for the timed script, so building the grid is not part of
// the measured time.
static void contourc(benchmark::State& state) {
    grid();
    for (auto _ : state) host().run("c = contourc(x, x, z, 20);");
}
BENCHMARK(contourc)->Unit(benchmark::kMillisecond);

static void minimumAndMaximum(benchmark::State& state) {
    const dqArray_tag* z = grid();
    for (auto _ : state) {
        double low = INFINITY, high = -INFINITY;
        for (double value : std::span(dqReals(z), dqCount(z))) low = std::min(low, value), high = std::max(high, value);
        // Using both results in one value keeps the compiler from dropping the loop.
        benchmark::DoNotOptimize(low + high);
    }
}
BENCHMARK(minimumAndMaximum)->Unit(benchmark::kMillisecond);

// 120 frames at 60 a second, loading included: nominally 2000 ms.
static void movie(benchmark::State& state) {
    // Frames 2 to 6 copy the first, so the movie has six frames; played 20 times, that gives the
    // 120.
    host().run("f = figure('Position', [1 1 1024 768]); m = getframe(f); for k = 2:6, m(k) = m(1); end");
    for (auto _ : state) host().run("movie(f, m, 20, 60)");
    host().run("delete(f)");
}
// Wall-clock time, because waiting between frames uses no processor time.
BENCHMARK(movie)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);
