// A figure with a long line, saved and opened, compared with the simplest loops that write and read its numbers.
#include <benchmark/benchmark.h>

#include <charconv>

#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

namespace {

// The input that all four benchmarks share: the figure f in the host, its file on disk, and the
// line's two million numbers both as doubles and as text.
struct LongLine {
    LongLine() {
        host().run("x = (1:1000000) / 7; f = figure('Visible', 'off'); line(x, sin(x)); xy = [x sin(x)];");
        host().run("print " + file);
        const dqArray_tag* xy = host().array("xy");
        numbers.assign(dqReals(xy), dqReals(xy) + dqCount(xy));
        // The shortest form of a double takes at most 24 characters, as in
        // -2.2250738585072014e-308, and the space makes 25.
        text.resize(numbers.size() * 25);
        writeNumbers();
    }
    void writeNumbers() {
        char *out = text.data(), *end = out + text.size();
        for (double number : numbers) {
            out = std::to_chars(out, end, number).ptr;
            *out++ = ' ';
        }
    }
    // Declared before the file name, which is built from it.
    ScratchFolder folder;
    std::string file = "'" + folder / "long.fig'", text;
    std::vector<double> numbers;
};
// Set up on the first call, which each benchmark makes before its timed loop.
LongLine& longLine() {
    static LongLine only;
    return only;
}

void toCharsLoop(benchmark::State& state) {
    LongLine& line = longLine();
    for (auto _ : state) line.writeNumbers(), benchmark::ClobberMemory();
}

void saveFigure(benchmark::State& state) {
    // Makes f current again, since other figures may have been opened since the setup.
    const std::string command = "set(0, 'CurrentFigure', f); print " + longLine().file;
    for (auto _ : state) host().run(command);
}

void fromCharsLoop(benchmark::State& state) {
    LongLine& line = longLine();
    for (auto _ : state) {
        const char *in = line.text.data(), *end = in + line.text.size();
        // Parsing stops at the space, and the 1 steps over it. The shortest form reads back
        // exactly, so the numbers stay unchanged for the other loop.
        for (double& number : line.numbers) in = std::from_chars(in, end, number).ptr + 1;
        benchmark::ClobberMemory();
    }
}

void openFigure(benchmark::State& state) {
    // Deleting at once keeps figures from piling up, but its time counts as well.
    const std::string command = "delete(openfigure(" + longLine().file + "))";
    for (auto _ : state) host().run(command);
}

}  // namespace

BENCHMARK(toCharsLoop)->Unit(benchmark::kMillisecond);
BENCHMARK(saveFigure)->Unit(benchmark::kMillisecond);
BENCHMARK(fromCharsLoop)->Unit(benchmark::kMillisecond);
BENCHMARK(openFigure)->Unit(benchmark::kMillisecond);
