// Figures in Java frames compared with a plain Java program (java/PlainFrame.java), as whole processes on a virtual
// display. The two take turns, and each result is the best of several runs.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <string>

#include "tests/platform/window/virtual_display.h"

namespace {

// Each benchmark runs whole command lines as child processes and reports counters worked out from
// their wall-clock times. The benchmark functions build the commands with `zevra` and `plainJava`;
// `bestSeconds` runs them in turn for a number of rounds and returns the shortest time of each, in
// the order of the commands, so callers pick results by position. Where start-up would hide the
// cost of a loop, the same program also runs with zero rounds and its time is subtracted.
constexpr int runs = 5, pictures = 500;

// The script stands between double quotes in a shell command, so it may contain single quotes but
// no double quote, dollar sign or backquote.
std::string zevra(const std::string& script) { return "'" ZEVRA_PROGRAM "' -e \"" + script + "\""; }
std::string plainJava(const std::string& arguments) { return "java -cp '" PLAIN_FRAME_JAR "' PlainFrame " + arguments; }

// The display is made on the first call, before any command starts, and is shared by all later
// calls.
std::vector<double> bestSeconds(benchmark::State& state, const std::vector<std::string>& commands) {
    static VirtualDisplay display;
    // Infinity lets the first measured time of each command replace the start value.
    std::vector<double> best(commands.size(), INFINITY);
    for (auto _ : state)
        for (size_t i = 0; i < commands.size(); ++i) {
            const auto start = std::chrono::steady_clock::now();
            // Waits for the process to end, so the time covers the shell, start-up and exit as
            // well as the work itself.
            if (std::system(commands[i].c_str()) != 0) state.SkipWithError("A program failed.");
            best[i] =
                std::min(best[i], std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        }
    return best;
}

void startToFirstPlot(benchmark::State& state) {
    const std::vector<double> seconds = bestSeconds(state, {zevra("plot(1:10); drawnow"), plainJava("660 520 0")});
    state.counters["seconds"] = seconds[0];
    state.counters["timesPlainJava"] = seconds[0] / seconds[1];
}
// The work happens in child processes, whose processor time does not count for this one, so real
// time is needed. The fixed count makes each command run five times.
BENCHMARK(startToFirstPlot)->Iterations(runs)->UseRealTime();

void tableOfAMillionNumbers(benchmark::State& state) {
    const std::vector<double> seconds =
        bestSeconds(state, {zevra("figure('Position', [1 1 800 600], 'MenuBar', 'none'); uitable('Position', "
                                  "[1 1 800 600], 'Data', reshape((1:1e6) / 7, 1000, 1000)); drawnow"),
                            "java -cp '" PLAIN_FRAME_JAR "' PlainTable 1000"});
    state.counters["seconds"] = seconds[0];
    state.counters["timesPlainJava"] = seconds[0] / seconds[1];
}
BENCHMARK(tableOfAMillionNumbers)->Iterations(runs)->UseRealTime();

void animation(benchmark::State& state) {
    const auto ours = [](int count) {
        // The colour differs in each round, so there is something new to draw. Blue is 0.5 at 500
        // pictures; more than 1000 would leave the range of a colour.
        return zevra("f = figure('Position', [1 1 1024 768]); drawnow; for i = 1:" + std::to_string(count) +
                     ", set(f, 'Color', [0 0 i / 1000]); drawnow; end");
    };
    const auto plain = [](int count) { return plainJava("1024 768 " + std::to_string(count)); };
    const std::vector<double> seconds = bestSeconds(state, {ours(pictures), ours(0), plain(pictures), plain(0)});
    // With 7 s for 500 pictures and 2 s for none, the loop took 5 s, which is 100 pictures a
    // second.
    state.counters["picturesASecond"] = pictures / (seconds[0] - seconds[1]);
    // The plain time is on top here, so 1 means equal speed and 0.5 means half the speed of plain
    // Java.
    state.counters["ofPlainJava"] = (seconds[2] - seconds[3]) / (seconds[0] - seconds[1]);
}
BENCHMARK(animation)->Iterations(runs)->UseRealTime();

void fiveHundredButtons(benchmark::State& state) {
    // Twenty columns and 25 rows fill the 1000 x 500 figure: button 21 is in column 1 of row 1, at
    // 51, 21.
    const std::vector<double> seconds = bestSeconds(
        state,
        {zevra("figure('Position', [1 1 1000 500], 'MenuBar', 'none'); for i = 0:499, uicontrol('String', 'Button',"
               "'Position', [1 + 50 * mod(i, 20), 1 + 20 * floor(i / 20), 50, 20]); end; drawnow"),
         plainJava("1000 500 0 500")});
    state.counters["seconds"] = seconds[0];
    state.counters["timesPlainJava"] = seconds[0] / seconds[1];
}
BENCHMARK(fiveHundredButtons)->Iterations(runs)->UseRealTime();

// Each result is the time of a loop minus that of the same program with zero rounds.
std::vector<double> microsecondsARound(benchmark::State& state, const std::vector<std::string>& setUps,
                                       const std::string& statement, int rounds) {
    // Each set-up adds two commands, the full loop at an even index and the empty one right after
    // it; the subtraction below relies on this order.
    std::vector<std::string> commands;
    for (const std::string& setUp : setUps)
        for (const int count : {rounds, 0})
            commands.push_back(
                zevra(setUp + "; drawnow; for i = 1:" + std::to_string(count) + ", " + statement + "; end"));
    const std::vector<double> seconds = bestSeconds(state, commands);
    std::vector<double> result;
    // For example, 3 s against 1 s over 250,000 rounds gives 8 microseconds a round.
    for (size_t i = 0; i < seconds.size(); i += 2) result.push_back((seconds[i] - seconds[i + 1]) * 1e6 / rounds);
    return result;
}

void setOfAString(benchmark::State& state) {
    const std::vector<double> times = microsecondsARound(state, {"h = uicontrol", "h = uicontrol('Visible', 'off')"},
                                                         "set(h, 'String', 'One'); set(h, 'String', 'Two')", 250000);
    // A round sets the string twice, with different values so that each call changes something;
    // hence the half. The ratio below needs none, as both loops have two calls.
    state.counters["microseconds"] = times[0] / 2;
    state.counters["timesWithoutPeer"] = times[0] / times[1];
}
BENCHMARK(setOfAString)->Iterations(runs)->UseRealTime();

void idleDrawnow(benchmark::State& state) {
    const std::vector<double> times =
        microsecondsARound(state, {"uicontrol", "feature('JavaFrames', 0); uicontrol"}, "drawnow", 20000);
    state.counters["microseconds"] = times[0];
    state.counters["timesNative"] = times[0] / times[1];
}
BENCHMARK(idleDrawnow)->Iterations(runs)->UseRealTime();

}  // namespace
