// Containers: the time for each control has to stay the same however many a grid holds, and so has the time to draw
// each of many nested panels. The time to find a control's place may grow only in step with the depth of the panels
// around it.
#include <benchmark/benchmark.h>

#include <string>

#include "include/value_conversions.h"
#include "tests/support/test_host.h"
#include "ui/common/component.h"

static void controlsMadeDrawnAndDeleted(benchmark::State& state, const char* parent) {
    const std::string script = std::string("f = figure; p = ") + parent +
                               "; for i = 1:" + std::to_string(state.range(0)) +
                               ", uicontrol(p); end; drawnow; delete(f); drawnow;";
    for (auto _ : state) host().run(script);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK_CAPTURE(controlsMadeDrawnAndDeleted, in_a_figure, "f")->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(controlsMadeDrawnAndDeleted, in_a_grid, "uigridcontainer(f, 'GridSize', [NaN 100])")
    ->Arg(1000)
    ->Arg(10000)
    ->Unit(benchmark::kMillisecond);

static void nestedPanelsDrawn(benchmark::State& state) {
    host().run("f = figure; p = f; for i = 1:" + std::to_string(state.range(0)) + ", p = uipanel(p); end; drawnow;");
    for (auto _ : state) host().run("set(f, 'Color', 1 - get(f, 'Color')); drawnow;");
    host().run("delete(f);");
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(nestedPanelsDrawn)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);

static void placeInsideTitledPanels(benchmark::State& state) {
    TestHost& it = host();
    it.run("f = figure; p = f; for i = 1:" + std::to_string(state.range(0)) +
           ", p = uipanel(p, 'Title', 'Panel'); end; c = uicontrol(p); drawnow;");
    GObject_tag* control = Matrix_to_GObject(it.array("c"));
    zkrect place;
    for (auto _ : state) getUicontrolPixelPosition(control, &place);
    it.run("delete(f);");
}
BENCHMARK(placeInsideTitledPanels)->Arg(1)->Arg(12);
