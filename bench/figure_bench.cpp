// Figures created, drawn and deleted: time per figure has to stay the same however many there are, and memory has to be
// released.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <string>

#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

static double megabytesInUse() {
    const struct mallinfo2 info = mallinfo2();
    return (info.uordblks + info.hblkhd) / 1e6;
}

static void figures(benchmark::State& state, const char* afterEach) {
    TestHost& it = host();
    const std::string make = "i = 0; while i < " + std::to_string(state.range(0)) +
                             ", figure('Position', [10 10 100 80]); " + afterEach + " i = i + 1; end";
    it.run("figure; drawnow; delete(get(0, 'Children')); drawnow;");
    const double before = megabytesInUse();
    double after = 0;
    for (auto _ : state) {
        it.run(make);
        after = megabytesInUse();
        it.run("drawnow; delete(get(0, 'Children')); drawnow;");
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
    state.counters["MB in use"] = after - before;
    state.counters["MB left"] = megabytesInUse() - before;
}
BENCHMARK_CAPTURE(figures, all_at_once, "")->Arg(10)->Arg(100)->Arg(1000)->Arg(3000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(figures, one_by_one, "delete(get(0, 'CurrentFigure'));")
    ->Arg(10)
    ->Arg(100)
    ->Arg(1000)
    ->Arg(10000)
    ->Unit(benchmark::kMillisecond);

// Nothing pending: no window is touched.
static void idleCommit(benchmark::State& state) {
    TestHost& it = host();
    it.run("i = 0; while i < 100, figure; i = i + 1; end; drawnow; drawnow;");
    for (auto _ : state) it.call("drawnow", {}, 0);
    it.run("delete(get(0, 'Children')); drawnow;");
}
BENCHMARK(idleCommit);

// With fresh memory for every large block, as in a program that makes one picture and ends.
static void firstPicture(benchmark::State& state) {
    constexpr int largeBlock = 128 * 1024;
    mallopt(M_MMAP_THRESHOLD, largeBlock);
    const ScratchFolder folder;
    for (auto _ : state)
        host().run("f = figure('Position', [1 1 1024 768]); plot(1:9); savepng(f, '" + folder / "a.png'); delete(f)");
}
BENCHMARK(firstPicture)->Unit(benchmark::kMillisecond);
