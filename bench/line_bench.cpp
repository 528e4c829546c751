// A long line from the set of its data to finished pixels, compared with the simplest loop over the same numbers; and
// many short lines.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "include/property_access.h"
#include "object_model/redraw.h"
#include "object_model/values/conversion.h"
#include "plot_objects/line/line_object.h"
#include "tests/support/test_host.h"

namespace {

// Times the change and the drawing of a line with a million points, and the creation of many short
// lines, all in one host within this process. The benchmarks share one `LongLine`, made on first
// use, which leaves the figure `f` and the axes `a` as variables in the host. Scripts here use
// these names, so each benchmark calls `longLine()` before it runs one. `setData` hands over new
// numbers, and a `drawnow` afterwards turns them into pixels.
constexpr int longCount = 1'000'000;

struct LongLine {
    LongLine() {
        for (int k = 0; k < 2; ++k) {
            x[k] = dqCreateDoubleMatrix(1, longCount, 0);
            y[k] = dqCreateDoubleMatrix(1, longCount, 0);
            double *xs = dqEditReals(x[k]), *ys = dqEditReals(y[k]);
            for (int i = 0; i < longCount; ++i) {
                // The second set is shifted by one, so the two differ in x as well: 0 to 999,999
                // and 1 to 1,000,000.
                xs[i] = i + k;
                // A slow wave of about 63,000 points carries a fast one of about 9 points, so
                // neighbouring points differ much. The values stay within -1.3 and 1.3.
                ys[i] = std::sin(i * 1e-4 + k) + 0.3 * std::sin(i * 0.7);
            }
        }
        host().run("f = figure; a = axes('Parent', f); drawnow");
        line = create_line_object();
        // The line is made without a parent and joins the axes here, so the script that creates
        // `a` has to run first.
        goReparent(line, static_cast<GObject_tag*>(handle2pointer(host().number("a"))));
    }
    void setData() {  // alternates, because setting the same values would return at once
        // Switches between 0 and 1. The first call installs set 1, because `turn` starts at 0.
        turn ^= 1;
        GO_Set(line, "XData", x[turn]);
        GO_Set(line, "YData", y[turn]);
    }
    dqArray_tag *x[2], *y[2];
    GObject_tag* line;
    int turn = 0;
};
LongLine& longLine() {
    // Made on the first call rather than at program start, and never deleted, so no destructor
    // runs at exit.
    static LongLine& only = *new LongLine;
    return only;
}

// The baseline: one pass over the x values and one over the y values, without any object or
// drawing.
void minimumAndMaximum(benchmark::State& state) {
    const LongLine& data = longLine();
    for (auto _ : state) {
        for (dqArray_tag* values : {data.x[0], data.y[0]}) {
            double low = INFINITY, high = -INFINITY;
            const double* v = dqReals(values);
            for (int i = 0; i < longCount; ++i) {
                low = std::min(low, v[i]);
                high = std::max(high, v[i]);
            }
            // Without a use of the results, the compiler could drop the whole loop.
            benchmark::DoNotOptimize(low);
            benchmark::DoNotOptimize(high);
        }
    }
}
BENCHMARK(minimumAndMaximum)->Unit(benchmark::kMillisecond);

void setLongLine(benchmark::State& state) {
    LongLine& data = longLine();
    for (auto _ : state) {
        data.setData();
    }
}
BENCHMARK(setLongLine)->Unit(benchmark::kMillisecond);

void setAndDrawLongLine(benchmark::State& state) {
    LongLine& data = longLine();
    for (auto _ : state) {
        data.setData();
        host().run("drawnow");
    }
}
BENCHMARK(setAndDrawLongLine)->Unit(benchmark::kMillisecond);

// With given x and y limits, the z limits come from the part of the line that lies within them.
void setAndDrawLongLineWithinLimits(benchmark::State& state) {
    longLine();
    // Both data sets lie completely within these limits, so no point is left out: x ends at
    // 1,000,000 at most and y stays within 1.3 of zero.
    host().run("set(a, 'XLim', [0 1e6], 'YLim', [-2 2])");
    setAndDrawLongLine(state);
    // The axes are shared, so the limits have to go back to automatic for the benchmarks that
    // follow.
    host().run("set(a, 'XLimMode', 'auto', 'YLimMode', 'auto')");
}
BENCHMARK(setAndDrawLongLineWithinLimits)->Unit(benchmark::kMillisecond);

void drawLongLineAfterResize(benchmark::State& state) {
    longLine().setData();
    // Draws the new data before the timing starts, so that the loop measures only the redraw for
    // another size. `p` keeps the position to return to.
    host().run("p = get(f, 'Position'); drawnow");
    // The figure is one pixel wider in every other iteration, so each iteration really changes its
    // size.
    bool isWider = false;
    for (auto _ : state)
        host().run((isWider = !isWider) ? "set(f, 'Position', p + [0 0 1 0]); drawnow"
                                        : "set(f, 'Position', p); drawnow");
}
BENCHMARK(drawLongLineAfterResize)->Unit(benchmark::kMillisecond);

// Includes the reactions that mark the line's place for the next repaint.
void setPropertyOfDrawnLine(benchmark::State& state) {
    GObject_tag* line = longLine().line;
    host().run("drawnow");
    double size = 1;
    // Goes 2, 1, 2 and so on, so no call sets the value that is already there.
    for (auto _ : state) goSetDouble(line, "MarkerSize", size = 3 - size);
}
BENCHMARK(setPropertyOfDrawnLine);

// Each with ten properties of its own.
void createShortLines(benchmark::State& state) {
    longLine();
    GObject_tag* axes = static_cast<GObject_tag*>(handle2pointer(host().number("a")));
    double steps[2] = {2, 3};
    NReals data = {2, steps};
    Color_tag color = {1, 0, 0, 0, 0, 0};
    const int count = static_cast<int>(state.range(0));
    for (auto _ : state) {
        std::vector<GObject_tag*> lines;
        for (int i = 0; i < count; ++i) {
            GObject_tag* line = lines.emplace_back(create_line_object());
            goSetPointer(line, "XData", &data);
            goSetPointer(line, "YData", &data);
            goSetPointer(line, "Color", &color);
            goSetInt(line, "LineStyle", 1);
            goSetInt(line, "Marker", 2);
            goSetDouble(line, "LineWidth", 2);
            goSetDouble(line, "MarkerSize", 9);
            goSetInt(line, "Clipping", 0);
            goSetInt(line, "HitTest", 0);
            // The parent comes last, so the line joins the axes with its other properties already
            // set.
            goSetHandle(line, "Parent", axes->handle);
        }
        // The lines have to go in each iteration, or the axes would gain another 10,000 children
        // every time; their deletion is not part of the measured time.
        state.PauseTiming();
        for (GObject_tag* line : lines) HO_Delete(line);
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * count);
}
BENCHMARK(createShortLines)->Arg(10000)->Unit(benchmark::kMillisecond);

// The same through the command, with its many small arrays.
void createShortLinesByCommand(benchmark::State& state) {
    longLine();
    // Axes of their own let the script delete all children after each iteration without touching
    // the long line in `a`.
    host().run("b = axes('Parent', f); n = " + std::to_string(state.range(0)) + ";");
    for (auto _ : state) {
        host().run(
            "for i = 1:n, line('XData', [2 3], 'YData', [2 3], 'Color', [1 0 0], 'LineStyle', '--', 'Marker', 'o', "
            "'LineWidth', 2, 'MarkerSize', 9, 'Clipping', 'off', 'HitTest', 'off', 'Parent', b); end");
        state.PauseTiming();
        host().run("delete(get(b, 'Children'))");
        state.ResumeTiming();
    }
    host().run("delete(b)");
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(createShortLinesByCommand)->Arg(10000)->Unit(benchmark::kMillisecond);

}  // namespace
