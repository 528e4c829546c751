// Figures and dialogs on several monitors.
#include "tests/support/local_loops.h"

#include <X11/extensions/Xrandr.h>
#include <X11/keysym.h>

namespace {

// The screen has 1000 by 800 pixels. The main monitor shows its lower left part, a second one its lower right part.
constexpr zkrect mainMonitor = {400, 0, 800, 500}, secondMonitor = {200, 550, 800, 1000};

// Splits the one screen into two monitors through XRandR and takes them away again afterwards. A
// zkrect lists top, left, bottom, right, so the main monitor is 500 wide and 400 high.
struct Monitors : InLocalLoops {
    void SetUp() override {
        InLocalLoops::SetUp();
        XRRScreenResources* resources = XRRGetScreenResources(display, DefaultRootWindow(display));
        ASSERT_TRUE(resources && resources->noutput > 0);
        set("main", mainMonitor, resources->outputs, 1);
        set("second", secondMonitor, nullptr, 0);
        XRRFreeScreenResources(resources);
    }
    void TearDown() override {
        for (const char* name : {"main", "second"}) remove(name);
        InLocalLoops::TearDown();
    }
    void remove(const char* name) {
        XRRDeleteMonitor(display, DefaultRootWindow(display), XInternAtom(display, name, False));
    }
    // `count` is 1 for the main monitor, which gets a real output and becomes the primary one, and
    // 0 for the other, which has no output; nothing is then read from the null `outputs`.
    void set(const char* name, const zkrect& place, const RROutput* outputs, int count) {
        XRRMonitorInfo* monitor = XRRAllocateMonitor(display, count);
        monitor->name = XInternAtom(display, name, False);
        monitor->primary = count;
        monitor->x = place.left;
        monitor->y = place.top;
        monitor->width = place.right - place.left;
        monitor->height = place.bottom - place.top;
        monitor->mwidth = monitor->mheight = 100;
        std::copy_n(outputs, count, monitor->outputs);
        XRRSetMonitor(display, DefaultRootWindow(display), monitor);
        XRRFreeMonitors(monitor);
    }

    // The check runs while uisetcolor waits for an answer, and Escape then ends it. Both buttons
    // must lie within the monitor, so a dialog across the border fails.
    void expectDialogOn(const zkrect& monitor) {
        meanwhile({[=, this] {
            for (const char* button : {"OK", "Cancel"}) {
                const ScreenPoint middle = middleOf(labelled(dialogs(), button));
                EXPECT_TRUE(middle.x > monitor.left && middle.x < monitor.right && middle.y > monitor.top &&
                            middle.y < monitor.bottom)
                    << button << " is at " << middle.x << " " << middle.y;
            }
            sendKey(XK_Escape);
        }});
        it.run("uisetcolor;");
    }
};

}  // namespace

TEST_F(Monitors, AreReportedAsTheyAre) {
    // Each row is left, top, right, bottom, counted from the top left of the screen.
    EXPECT_EQ(it.value("get(0, 'MonitorPositions')"), "[0 400 500 800; 550 200 1000 800]");
    remove("second");
    set("second", {0, 600, 800, 1000}, nullptr, 0);
    EXPECT_EQ(it.value("get(0, 'MonitorPositions')"), "[0 400 500 800; 600 0 1000 800]");
}

TEST_F(Monitors, ShowTheTitleOfAPlainFigure) {
    // The default figure is 520 high but the main monitor only 400, so its bottom goes down to
    // -199. Its top row is then -199 + 520 - 1 = 320, which leaves 80 pixels for the title and
    // bars. A position that the script gives, directly or as a default, stays as it is.
    const struct {
        const char *script, *position;
    } cases[] = {
        {"g = figure;", "[1 -199 660 520]"},
        {"g = figure('Position', [100 100 660 520]);", "[100 100 660 520]"},
        {"set(0, 'DefaultFigurePosition', [1 500 300 200]); g = figure;", "[1 500 300 200]"},
    };
    for (const auto& c : cases) {
        it.run(c.script);
        EXPECT_EQ(it.value("get(g, 'Position')"), c.position) << c.script;
    }
    it.run("set(0, 'DefaultFigurePosition', 'remove')");
}

TEST_F(Monitors, ShowDialogsWhereTheFrontFigureIs) {
    // Pixels 810 to 960 from the left lie within the second monitor, which spans 550 to 1000.
    it.run("set(f, 'Position', [811 101 150 150]); drawnow");
    expectDialogOn(secondMonitor);
    it.run("figure('Position', [11 11 300 200]); drawnow");
    expectDialogOn(mainMonitor);
    it.run("figure(f)");
    expectDialogOn(secondMonitor);
    // With no figure left, the main monitor is used.
    it.run("delete(get(0, 'Children'))");
    expectDialogOn(mainMonitor);
}
