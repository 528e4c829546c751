// Clears, lines and markers of the software renderer compared with the plain memory speed: one thread, 1024 by 768.
#include <algorithm>
#include <random>
#include <vector>

#include "bench/buffer_yardstick.h"
#include "include/internal/render_services.h"
#include "tests/render/test_buffer.h"

namespace {

// Lines drawn in one iteration. wanderingLine returns one corner more, so corner i + 1 exists for
// the last line too.
constexpr int shapes = 10'000;

void clearBuffer(benchmark::State& state) {
    const TestBuffer buffer(width, height);
    for (auto _ : state) {
        buffer.clear();
        // Makes the compiler treat the written memory as read, so that it cannot drop the clearing
        // as useless work.
        benchmark::ClobberMemory();
    }
    reportRate(state, "pixels/s", width * height);
}

// The corners of a line that wanders over the buffer, up to `reach` pixels at a step.
std::vector<TriVertex> wanderingLine(double reach) {
    // The fixed seed gives each benchmark the same walk for the same reach, so their times can be
    // compared.
    std::mt19937 random(1);
    std::uniform_real_distribution<double> step(-reach, reach);
    std::vector<TriVertex> corners{{width / 2, height / 2, 1000}};
    for (int i = 0; i < shapes; ++i) {
        // A reference into the vector that push_back may move. The new corner is built from it
        // before the vector grows, and the next turn takes a fresh reference.
        const TriVertex& last = corners.back();
        corners.push_back({std::clamp<double>(last.x + step(random), 0, width),
                           std::clamp<double>(last.y + step(random), 0, height), last.z});
    }
    return corners;
}

template <class Draw>
void drawLines(benchmark::State& state, Draw draw) {
    const std::vector<TriVertex> corners = wanderingLine(static_cast<double>(state.range(0)));
    const TestBuffer buffer(width, height);
    // The buffer is not cleared between iterations and all corners have depth 1000, so from the
    // second iteration on each line meets pixels that were already drawn at its own depth.
    for (auto _ : state)
        for (int i = 0; i < shapes; ++i) draw(buffer, &corners[i], &corners[i + 1]);
    reportRate(state, "lines/s", shapes);
}

void flatLines(benchmark::State& state) {
    drawLines(state, [](const TestBuffer& b, auto* from, auto* to) { b->drawLineFlat(b, from, to, red, 1); });
}

void dashedLines(benchmark::State& state) {
    drawLines(state, [](const TestBuffer& b, auto* from, auto* to) {
        b->drawLineStyled(b, from, to, &lineStylePatterns[1], red, nullptr, 1);
    });
}

void blendedLines(benchmark::State& state) {
    // The set takes one array for each colour channel, with one value for each corner, as
    // drawSurface fills it for triangles. A line has two ends, hence 2 where the triangles pass 3.
    const TriColorSet colors{red, green, blue, 1, 2};
    drawLines(state, [&](const TestBuffer& b, auto* from, auto* to) { b->drawLineInterp(b, from, to, &colors, 1); });
}

void discs(benchmark::State& state) {
    const std::vector<TriVertex> centres = wanderingLine(20);
    const TestBuffer buffer(width, height);
    for (auto _ : state)
        for (const TriVertex& centre : centres)
            buffer->fillRing(buffer, &centre, static_cast<double>(state.range(0)), -1, red);
    reportRate(state, "discs/s", shapes);
}

void masks(benchmark::State& state) {
    const std::vector<uint8_t> mask(width * height, 1);
    // The last row and column belong to the rectangle, hence the - 1: rows 0 to 767 and columns 0
    // to 1023 match the 786,432 bytes of the mask.
    const zkrect all{0, 0, height - 1, width - 1};
    const TestBuffer buffer(width, height);
    for (auto _ : state) buffer->fillPolygonMask(buffer, &all, 1000, mask.data(), red);
    reportRate(state, "pixels/s", width * height);
}

BENCHMARK(setMemory);
BENCHMARK(clearBuffer);
BENCHMARK(masks);
// The argument is the largest step along each axis, not the length of a line: with 10, a line
// spans at most 10 pixels across and 10 down.
BENCHMARK(flatLines)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);
BENCHMARK(dashedLines)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);
BENCHMARK(blendedLines)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);
BENCHMARK(discs)->Arg(3)->Arg(20)->Unit(benchmark::kMicrosecond);

}  // namespace
