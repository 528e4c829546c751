// The cost of a graphics property through the exported accessors, compared with a plain hash map; and the cost of many
// objects under one parent.
#include <benchmark/benchmark.h>

#include <string_view>
#include <unordered_map>

#include "bridges/dictionary_bridge.h"
#include "include/property_access.h"
#include "tests/object_model/test_classes.h"

namespace {

GObject_tag* box() {
    static GObject_tag* const made = (objectHost().run("benchBox = testbox;"), objectOf("benchBox"));
    return made;
}

void hear(QBInterface*, void*, void*, bool) {}

void setDouble(benchmark::State& state) {
    GObject_tag* object = box();
    qbdSetAttachment(object->qbi, object);  // without one the callback is not called
    QBListener* listener =
        state.range(0) ? qbdNewClassPostSetListener(object->qbi->getDatabaseClass(), "Width", hear) : nullptr;
    double value = 0;
    for (auto _ : state) goSetDouble(object, "Width", ++value);
    qbdDeleteListener(listener);
}
BENCHMARK(setDouble)->ArgName("listeners")->Arg(0)->Arg(1);

void getDouble(benchmark::State& state) {
    GObject_tag* object = box();
    for (auto _ : state) benchmark::DoNotOptimize(goGetDouble(object, "Width"));
}
BENCHMARK(getDouble);

void setById(benchmark::State& state) {
    GObject_tag* object = box();
    PropertyMap_tag* ids = newPropertyMap("testbox");
    addPropertyToPropertyMap(ids, "Width", 3);
    double value = 0;
    for (auto _ : state) pmoSetDouble(object, ids, 3, ++value);
}
BENCHMARK(setById);

// The baseline, with the same names: case-sensitive, and without events, types or access rules.
void mapStore(benchmark::State& state) {
    std::unordered_map<std::string_view, double> store;
    for (const PropertyRecord& record : qv::commonRows(*box()->objectClass)) store[record.name] = 0;
    for (const PropertyRecord& record : box()->objectClass->rows) store[record.name] = 0;
    const char* name = "Width";
    double value = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(name);
        store.find(name)->second = ++value;
        benchmark::ClobberMemory();
    }
}
BENCHMARK(mapStore);

void createFindAndDelete(benchmark::State& state) {
    TestHost& it = objectHost();
    const std::string make =
        "top = testbox; for k = 1:" + std::to_string(state.range(0)) + ", testitem('Parent', top); end";
    for (auto _ : state) {
        it.run(make);
        it.run("found = findobj(top, 'Type', 'testitem'); delete(top)");
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(createFindAndDelete)->Arg(1000)->Arg(100000)->Unit(benchmark::kMillisecond);

}  // namespace
