// The cost of a dictionary property, compared with a plain hash map.
#include <benchmark/benchmark.h>

#include <string_view>
#include <unordered_map>

#include "platform/objects/dictionary.h"

namespace {

// The value lives in the double that the interface was created with: the getter returns its
// address, not a copy, and the setter writes straight into it. The property itself thus adds next
// to no work to what is measured.
class Width : public QBPropInfo {
public:
    Width() : QBPropInfo("LineWidth") {}
    QBDataType* getDataType(QBInterface*) override { return DoubleDataType::getType(); }
    void* getValueE(QBDatabaseClient*, QBInterface* i, QBErrorStatus*) override { return i->getObject(); }
    void setValueE(QBDatabaseClient*, QBInterface* i, void* v, QBErrorStatus*) override {
        *static_cast<double*>(i->getObject()) = *static_cast<double*>(v);
    }
};

// The count is already above zero when it is returned, so the result is true for each event.
struct Count : QBListener {
    bool eventFired(QBEvent*) override { return ++events; }
    long events = 0;
};

// Used by both the class and the map, so that LineWidth has the same fifteen neighbours in each.
constexpr const char* otherNames[] = {"Color", "LineStyle", "Marker", "MarkerSize", "XData",
                                      "YData", "ZData",     "Parent", "Children",   "Visible",
                                      "Tag",   "UserData",  "Type",   "Selected",   "Clipping"};

struct Line : QBClass {
    Line() : QBClass("line") {
        addProperty(width);
        for (const char* name : otherNames) addProperty(new QBPropInfoTemplate(name, DoubleDataType::getType()));
    }
    bool isTreeClass() override { return true; }
    // Default member initialisers run before the constructor's body, so the property exists when
    // addProperty gets it.
    QBPropInfo* const width = new Width;
};

struct Object {
    Object() { line->setLifeState(QB_COMPLETE); }
    ~Object() {
        qbiDestroy(line);
        qbiReleaseReference(line);
    }
    static Line& type() {
        static auto* c = new Line;
        return *c;
    }
    double width = 0.5;
    // Declared after the width whose address it takes. The destructor destroys the object first
    // and then gives up the reference held since its creation.
    QBInterface* const line = new QBInterface(&width, &type());
};

void set(benchmark::State& state) {
    Object object;
    Count before, after;
    // With listeners, one hears the event before the change on this object, the other the event
    // after it on the whole class.
    if (state.range(0)) {
        object.line->addListener(Object::type().width, QBPropInfo::propertyPreSetEvent(), &before);
        Object::type().addListener(Object::type().width, QBPropInfo::propertyPostSetEvent(), &after);
    }
    double value = 0;
    for (auto _ : state) {
        ++value;
        qbiSet(object.line, Object::type().width, &value, 1, nullptr);
    }
}
BENCHMARK(set)->ArgName("listeners")->Arg(0)->Arg(1);

void get(benchmark::State& state) {
    Object object;
    for (auto _ : state) benchmark::DoNotOptimize(qbiGet(object.line, Object::type().width, 1, nullptr));
}
BENCHMARK(get);

void lookUp(benchmark::State& state) {
    Object object;
    const char* name = state.range(0) ? "LineWidth" : "linewidth";
    for (auto _ : state) {
        benchmark::DoNotOptimize(name);
        benchmark::DoNotOptimize(qbiGetPropertyByName(object.line, name));
    }
}
BENCHMARK(lookUp)->ArgName("sameCase")->Arg(1)->Arg(0);

// The baseline: case-sensitive, and without events, types or access rules.
void mapStore(benchmark::State& state) {
    std::unordered_map<std::string_view, double> object{{"LineWidth", 0.5}};
    for (const char* name : otherNames) object[name] = 0;
    const char* name = "LineWidth";
    double value = 0;
    for (auto _ : state) {
        // The compiler must assume that the name may have changed, so it cannot work out the hash
        // beforehand.
        benchmark::DoNotOptimize(name);
        object.find(name)->second = ++value;
        benchmark::ClobberMemory();
    }
}
BENCHMARK(mapStore);

void createAndDestroy(benchmark::State& state) {
    const auto count = state.range(0);
    for (auto _ : state) {
        // Made inside the loop, so that its destruction at the end of each round is timed too; the
        // loop itself destroys no child.
        Object root;
        double width = 0;
        for (int64_t k = 0; k < count; ++k) {
            auto* const child = new QBInterface(&width, &Object::type());
            qbiSetParent(child, root.line);
            qbiActivate(child);
            qbiReleaseReference(child);
        }
    }
    state.SetItemsProcessed(state.iterations() * count);
}
BENCHMARK(createAndDestroy)->Arg(1000)->Arg(100000);

}  // namespace
