// Bringing a full window to the screen, compared with a copy of its pixels and one round trip to the display.
#include <benchmark/benchmark.h>

#include <cstring>
#include <vector>

#include "platform/window/window.h"
#include "tests/platform/window/virtual_display.h"

#include "platform/window/x11/toolkit.h"

namespace {

constexpr int width = 1280, height = 1024;

// The first call makes the virtual display and one window, and later calls return the same window,
// so roundTrip and present share it. The display is declared first so that it exists while the
// window is created.
WinRec* shownWindow() {
    static VirtualDisplay display;
    static WinRec* window = [] {
        WinRec* made = wr_Create();
        swr_ObjectClass(made, WINOBJ_FIGURE);
        create_figure_window(made);
        const zkrect place = {0, 0, height, width};
        wm_SetWindowRect(made, &place);
        wm_ShowWindow(made);
        ws_ProcessPendingEventsWaitForWindows(0);
        return made;
    }();
    return window;
}

void copyOfThePixels(benchmark::State& state) {
    const std::vector<uint32_t> from(size_t(width) * height, 1);
    std::vector<uint32_t> to(from.size());
    for (auto _ : state) {
        // One copy moves 1280 * 1024 pixels of 4 bytes, which is 5,242,880 bytes.
        std::memcpy(to.data(), from.data(), to.size() * sizeof to[0]);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(copyOfThePixels);

void roundTrip(benchmark::State& state) {
    // The result is not needed here, but the call makes sure that a display exists before its
    // connection is used.
    shownWindow();
    for (auto _ : state) XSync(ZJR_GetRootDisplayInfo()->getXDisplay(), False);
}
BENCHMARK(roundTrip);

void present(benchmark::State& state) {
    auto* peer = static_cast<WindowPeer*>(wm_GetPeerWindow(shownWindow()));
    for (auto _ : state) peer->present({0, 0, height, width});
}
BENCHMARK(present);

}  // namespace
