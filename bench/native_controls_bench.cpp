// Controls on a virtual display, each case compared with the plain Motif calls that make or change the same widgets.
// Ours may take twice as long. The times are wall-clock times, because the server does part of the work.
#include <benchmark/benchmark.h>

#include "include/figures.h"
#include "include/native_controls.h"
#include "tests/platform/window/virtual_display.h"
#include "tests/support/test_host.h"

#include "peers/native/widget_arguments.h"

#include <Xm/List.h>
#include <Xm/PushB.h>

using namespace qv::native;

namespace {

// Measures how long controls take to appear, change, grow in number and go away, by scripts in the
// host and, for some cases, by direct Motif calls. Most benchmarks make a new `Scene` with the
// clock stopped in each iteration, do the work, and call `showAll` while the clock runs, so the
// part of the X server counts too. `changeToggle` keeps one scene for all its iterations and
// synchronises by itself. Plain widgets become children of the same `work` widget in which the
// figure `f` has its controls.
VirtualDisplay server;  // before the host looks for one
constexpr int buttonCount = 500, stringCount = 10000;

struct Scene {
    Scene() {
        // Whatever an earlier scene left is deleted here, since a scene removes nothing at its
        // end.
        it.run("delete(get(0, 'Children')); f = figure('Position', [1 1 900 700], 'MenuBar', 'none'); drawnow;");
        work = ZJR_RecToXWindow(gf_window(objectOf("f")))->work;
        dqFont font;
        plain.addFont(uiGetDeviceFont(nullptr, &font), ZJR_GetRootDisplayInfo());
        showAll();
    }
    GObject_tag* objectOf(const char* name) { return static_cast<GObject_tag*>(handle2pointer(it.number(name))); }
    // Waits until everything is on the screen, including what is drawn for expose events.
    void showAll() {
        // The first round makes the server handle the requests and send its expose events; the
        // second draws for those events and waits again. `False` keeps the events in the queue,
        // where `True` would throw them away.
        for (int round = 0; round < 2; ++round) {
            it.call("drawnow", {}, 0);
            XSync(XtDisplay(work), False);
        }
    }

    TestHost& it = host();
    Widget work;
    // Arguments for every plain widget. Without this one, a button could change its given width
    // and height to fit its label. The constructor adds the font.
    WidgetArguments plain = {{XmNrecomputeSize, False}};
};

// `make` gets a fresh scene and does only the timed work; what it makes is brought to the screen
// here, within the measured time.
template <class Make>
void measureInNewScenes(benchmark::State& state, Make make) {
    for (auto _ : state) {
        state.PauseTiming();
        Scene scene;
        // Code 97 is the letter a, so this gives 10,000 rows of the same ten letters that
        // `plainList` uses.
        scene.it.run("strings = char(zeros(" + std::to_string(stringCount) + ", 10) + 97);");
        state.ResumeTiming();
        make(scene);
        scene.showAll();
    }
}

void plainButtons(benchmark::State& state) {
    measureInNewScenes(state, [](Scene& scene) {
        std::vector<Widget> buttons;
        // Twenty buttons a row with a gap of 4 pixels: button 21 is at 44, 24. All 25 rows take
        // 880 x 600 pixels and fit into the figure.
        for (int k = 0; k < buttonCount; ++k)
            buttons.push_back(WidgetArguments{{XmNx, k % 20 * 44}, {XmNy, k / 20 * 24}, {XmNwidth, 40}, {XmNheight, 20}}
                                  .add(scene.plain)
                                  .addLabel(XmNlabelString, "Push")
                                  .create(XmCreatePushButton, scene.work, "button"));
        // One call for all the buttons lets the parent arrange them once and not 500 times.
        XtManageChildren(buttons.data(), buttonCount);
    });
}
void ourButtons(benchmark::State& state) {
    measureInNewScenes(state, [](Scene& scene) {
        // The same grid as in `plainButtons`, moved by one because positions start at 1: button 21
        // is at 45, 25.
        scene.it.run(
            "for k = 0:" + std::to_string(buttonCount - 1) +
            ", uicontrol(f, 'String', 'Push', 'Position', [1 + mod(k, 20) * 44, 1 + floor(k / 20) * 24, 40, 20]); end");
    });
}

void plainList(benchmark::State& state) {
    measureInNewScenes(state, [](Scene& scene) {
        // `items` holds bare pointers into these strings, so `owned` has to live until the list is
        // created.
        std::vector<MotifString> owned;
        std::vector<XmString> items;
        for (int k = 0; k < stringCount; ++k) items.push_back(owned.emplace_back(motifString("aaaaaaaaaa")).get());
        XtManageChild(WidgetArguments{{XmNitems, items.data()}, {XmNitemCount, stringCount}, {XmNvisibleItemCount, 10}}
                          .add(scene.plain)
                          .create(XmCreateScrolledList, scene.work, "list"));
    });
}
void ourList(benchmark::State& state) {
    measureInNewScenes(state, [](Scene& scene) {
        scene.it.run("uicontrol(f, 'Style', 'listbox', 'String', strings, 'Position', [1 1 120 180]);");
    });
}

// Deletes what was made, in one go or with its figure. Twice the objects have to take twice the time.
void deleteMany(benchmark::State& state, const char* make, const char* destroy) {
    for (auto _ : state) {
        state.PauseTiming();
        Scene scene;
        // `make` comes directly before `end` and so has to bring its own separator. `h` has its
        // full length from the start, so `count(h)` is right even for the menus, which store no
        // handles in it.
        scene.it.run("h = zeros(1, " + std::to_string(state.range(0)) + "); for k = 1:count(h), " + make + " end");
        scene.showAll();
        state.ResumeTiming();
        scene.it.run(destroy);
        scene.showAll();
    }
}

// Shows each step. Twice the steps have to take little more than twice the time.
void growStepByStep(benchmark::State& state, const char* make, const char* step) {
    for (auto _ : state) {
        state.PauseTiming();
        Scene scene;
        // `s` starts empty for the steps that add one string to it each time; the others ignore
        // it.
        scene.it.run(std::string("s = {};") + make);
        scene.showAll();
        state.ResumeTiming();
        scene.it.run("for k = 1:" + std::to_string(state.range(0)) + ", " + step + "; drawnow; end");
        scene.showAll();
    }
}

// `toolkit` changes the widget with Motif arguments, `library` with the `set` and `drawnow`
// commands.
enum class Through { toolkit, library };

void changeToggle(benchmark::State& state, Through through, const char* property) {
    Scene scene;
    scene.it.run("h = uicontrol('Style', 'checkbox', 'String', 'one');");
    scene.showAll();
    // The widget that the control already has, so both ways change the same one and differ only in
    // the path to it.
    const Widget widget = ui_GetControlWidget(scene.objectOf("h"));
    const bool isString = std::string_view(property) == "String";
    // The values are made before the loop, so their creation does not count. Their order matches
    // `second`: index 0 is the state at the start, index 1 the other.
    dqArray_tag* values[] = {scene.it.array(isString ? "'one'" : "0"), scene.it.array(isString ? "'two'" : "1")};
    dqArray_tag *handle = scene.it.array("h"), *name = dqMakeText(property);
    bool second = false;
    for (auto _ : state) {
        // Turns the state round in each iteration, so no change is one to the value already there.
        second = !second;
        dqArray_tag* arguments[] = {handle, name, values[second]};
        if (through == Through::library) {
            inCallFcn(0, nullptr, 3, arguments, "set");
            inCallFcn(0, nullptr, 0, nullptr, "drawnow");
        } else if (isString) {
            WidgetArguments().addLabel(XmNlabelString, second ? "two" : "one").applyTo(widget);
        } else {
            WidgetArguments{{XmNset, second}}.applyTo(widget);
        }
        // Waits until the server has handled the change, so that expose events it caused have
        // arrived before the loop below looks for them.
        XSync(XtDisplay(widget), False);
        if (through == Through::toolkit)  // the widget draws when it is exposed
            while (XtAppPending(ZJR_GetAppContext())) XtAppProcessEvent(ZJR_GetAppContext(), XtIMAll);
    }
}

// One size and twice that
template <int iterations, int size>
void sizes(benchmark::internal::Benchmark* bench) {
    // For example, `sizes<4, 200>` runs 200 and then 400 objects, four iterations each; comparing
    // the two shows whether the time grows in proportion.
    bench->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(iterations)->Arg(size)->Arg(2 * size);
}

}  // namespace

// The count is fixed because the library would choose it from the measured time alone and so
// ignore the untimed set-up of each scene.
BENCHMARK(plainButtons)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(8);
BENCHMARK(ourButtons)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(8);
BENCHMARK(plainList)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(8);
BENCHMARK(ourList)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(8);
BENCHMARK_CAPTURE(deleteMany, controls, "h(k) = uicontrol(f);", "for k = 1:count(h), delete(h(k)); end")
    ->Apply(sizes<4, 200>);
// Deletes the panels and their controls through the figure. The new figure gives `f` a valid
// handle again and is part of the time.
BENCHMARK_CAPTURE(deleteMany, panels, "h(k) = uicontrol(uipanel(f));", "delete(f); f = figure;")->Apply(sizes<4, 200>);
// The first round makes the menu and every round adds an item, so one `delete` removes the menu
// with all its items.
BENCHMARK_CAPTURE(deleteMany, menus, "if k == 1, m = uimenu(f); end; uimenu(m);", "delete(m)")->Apply(sizes<4, 400>);
BENCHMARK_CAPTURE(deleteMany, tools, "if k == 1, b = uitoolbar(f); end; h(k) = uipushtool(b);",
                  "for k = 1:count(h), delete(h(k)); end")
    ->Apply(sizes<4, 250>);
BENCHMARK_CAPTURE(growStepByStep, controls, "", "uicontrol(f)")->Apply(sizes<2, 200>);
// Step k hands over all k strings again, so 200 steps pass 20,100 strings and 400 steps pass
// 80,200, about four times as many.
BENCHMARK_CAPTURE(growStepByStep, edit, "h = uicontrol(f, 'Style', 'edit', 'Max', 2, 'Position', [1 1 600 400]);",
                  "s{k} = sprintf('line %d of a log', k); set(h, 'String', s)")
    ->Apply(sizes<2, 200>);
BENCHMARK_CAPTURE(growStepByStep, listbox, "h = uicontrol(f, 'Style', 'listbox', 'Position', [1 1 600 400]);",
                  "s{k} = sprintf('line %d of a log', k); set(h, 'String', s)")
    ->Apply(sizes<2, 200>);
BENCHMARK_CAPTURE(changeToggle, plain_string, Through::toolkit, "String")->UseRealTime();
BENCHMARK_CAPTURE(changeToggle, our_string, Through::library, "String")->UseRealTime();
BENCHMARK_CAPTURE(changeToggle, plain_value, Through::toolkit, "Value")->UseRealTime();
BENCHMARK_CAPTURE(changeToggle, our_value, Through::library, "Value")->UseRealTime();
