// A get through a class-object wrapper compared with the same get by handle.
#include <benchmark/benchmark.h>

#include "tests/support/test_host.h"

static void getName(benchmark::State& state, const char* object) {
    host().run("f = figure('Name', 'a name');");
    dqArray_tag* arguments[] = {host().array(object), dqMakeText("Name")};
    for (auto _ : state) {
        const dqCallFrame frame;
        dqArray_tag* name = nullptr;
        inCallFcn(1, &name, 2, arguments, "get");
    }
    host().run("delete(f)");
}
BENCHMARK_CAPTURE(getName, by_handle, "f");
BENCHMARK_CAPTURE(getName, by_wrapper, "feature('QVtoVZO', f)");
