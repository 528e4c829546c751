// Controls without a display. Each group is read as a ratio to its first line.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <string>

#include "tests/support/test_host.h"

static TestHost& withNewFigure() {
    unsetenv("DISPLAY");
    host().run("delete(get(0, 'Children')); f = figure; drawnow;");
    return host();
}

static std::string makeControls(int64_t count) { return "for k = 1:" + std::to_string(count) + ", uicontrol(f); end;"; }

// Ten times as many may take twelve times as long.
static void madeDrawnDeleted(benchmark::State& state) {
    TestHost& it = withNewFigure();
    for (auto _ : state)
        it.run(makeControls(state.range(0)) +
               "set(f, 'Color', 1 - get(f, 'Color')); drawnow; delete(get(f, 'Children')); drawnow;");
}
BENCHMARK(madeDrawnDeleted)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

// String and Value may take four times as long as Tag.
static void set(benchmark::State& state, const char* property, const char* one, const char* other) {
    TestHost& it = withNewFigure();
    it.run("h = uicontrol('Style', 'checkbox'); drawnow;");
    dqArray_tag *handle = it.array("h"), *name = dqMakeText(property), *values[] = {it.array(one), it.array(other)};
    size_t turn = 0;
    for (auto _ : state) {
        dqArray_tag* arguments[] = {handle, name, values[++turn % 2]};
        inCallFcn(0, nullptr, 3, arguments, "set");
    }
}
BENCHMARK_CAPTURE(set, tag, "Tag", "'one'", "'two'");
BENCHMARK_CAPTURE(set, string, "String", "'one'", "'two'");
BENCHMARK_CAPTURE(set, value, "Value", "0", "1");

// With 200 controls in the figure, the redraw may take one and a half times as long.
static void lineRedrawn(benchmark::State& state) {
    TestHost& it = withNewFigure();
    it.run("l = line(1:100, sin(1:100));" + makeControls(state.range(0)) + "drawnow;");
    for (auto _ : state) it.run("set(l, 'YData', -get(l, 'YData')); drawnow;");
}
BENCHMARK(lineRedrawn)->Arg(0)->Arg(200)->Unit(benchmark::kMicrosecond);
