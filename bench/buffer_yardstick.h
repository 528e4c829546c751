// The size that the renderer's benchmarks share, and the plain memory speed that they are compared with.
#pragma once

#include <benchmark/benchmark.h>

#include <cstdint>
#include <cstring>
#include <vector>

constexpr int width = 1024, height = 768;

inline void reportRate(benchmark::State& state, const char* name, double each) {
    state.counters[name] = benchmark::Counter(each * state.iterations(), benchmark::Counter::kIsRate);
}

inline void setMemory(benchmark::State& state) {
    std::vector<uint32_t> colors(width * height), depths(width * height);
    for (auto _ : state) {
        std::memset(colors.data(), 0x7f, colors.size() * 4);
        std::memset(depths.data(), 0x7f, depths.size() * 4);
        benchmark::ClobberMemory();
    }
    reportRate(state, "pixels/s", width * height);
}
