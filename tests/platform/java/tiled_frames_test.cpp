// Frames under a window manager that gives each window a place of its own choice and refuses requests without a word,
// as the tiling Wayland compositors do.
#include "tests/support/frame_on_screen.h"

#include <X11/Xatom.h>

namespace {

// As a Position, counted from 1 at the bottom left, this area is [101 151 800 600], because 800 -
// 50 - 600 + 1 = 151.
constexpr int left = 100, top = 50, width = 800, height = 600;  // of all tiles, on a screen of 1000 by 800 pixels

// Announces a window manager by the EWMH convention: the root window points to a small window that
// carries the name. That window is never mapped.
void giveName(Display* display, Window root, const std::string& name) {
    const Window note = XCreateSimpleWindow(display, root, 0, 0, 1, 1, 0, 0, 0);
    XChangeProperty(display, note, XInternAtom(display, "_NET_WM_NAME", False),
                    XInternAtom(display, "UTF8_STRING", False), 8, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(name.data()), int(name.size()));
    // Xlib reads data of format 32 as an array of long, which is the size of a Window, so its
    // address can be passed directly.
    XChangeProperty(display, root, XInternAtom(display, "_NET_SUPPORTING_WM_CHECK", False), XA_WINDOW, 32,
                    PropModeReplace, reinterpret_cast<const unsigned char*>(&note), 1);
}

// Runs in a child process on its own connection and does not return. It ends when the display
// closes or the parent dies.
void manageWindows() {
    Display* display = XOpenDisplay(nullptr);
    const Window root = DefaultRootWindow(display);
    XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });  // windows can go at any time
    // _exit skips the exit handlers and buffers that the child inherited from the test process.
    XSetIOErrorHandler([](Display*) -> int { _exit(0); });       // so can the display
    // With this mask the server sends map and configure requests here instead of carrying them
    // out. Only one client may hold it on a root window.
    XSelectInput(display, root, SubstructureRedirectMask);
    giveName(display, root, "wlroots wm");
    std::vector<Window> tiles;
    for (XEvent event;;) {
        XNextEvent(display, &event);
        XWindowAttributes client;
        if (event.type == MapRequest) {
            tiles.push_back(event.xmaprequest.window);
            // Each new window narrows all the others: with two, each is 800 / 2 = 400 wide and the
            // second starts at 100 + 400 = 500. Placement comes before mapping, so a window first
            // appears at its final size.
            const int each = width / int(tiles.size());
            for (int i = 0; i < int(tiles.size()); ++i)
                XMoveResizeWindow(display, tiles[i], left + i * each, top, each, height);
            XMapWindow(display, tiles.back());
        } else if (event.type == ConfigureRequest &&
                   XGetWindowAttributes(display, event.xconfigurerequest.window, &client) &&
                   client.map_state == IsUnmapped) {
            // A window may choose its geometry only until it is mapped; later requests are dropped
            // without an answer. The mask also removes any request for border or stacking.
            const XConfigureRequestEvent& asked = event.xconfigurerequest;
            XWindowChanges changes{asked.x, asked.y, asked.width, asked.height, 0, None, 0};
            XConfigureWindow(display, asked.window, unsigned(asked.value_mask) & (CWX | CWY | CWWidth | CWHeight),
                             &changes);
        }
    }
}

struct TiledFrame : FrameOnScreen {
    void SetUp() override {
        ASSERT_TRUE(virtualDisplay.running()) << "Xvfb is needed for these tests";
        if (fork() == 0) {
            // The kernel kills the manager when its parent dies, so a crashed test leaves no
            // process behind.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            manageWindows();
        }
        XWindowAttributes root;
        // The redirect mask on the root shows that the manager is ready. A figure mapped earlier
        // would bypass it and get no tile.
        while (XGetWindowAttributes(display, DefaultRootWindow(display), &root) &&
               !(root.all_event_masks & SubstructureRedirectMask))
            usleep(1000);
    }
    void TearDown() override { it.run("delete(get(0, 'Children'))"); }

    // Polls, since the tile's size and the repaint arrive asynchronously. Position is compared
    // before pixels are read, and the second pixel is in the last column, so a canvas that kept
    // its old width fails.
    testing::AssertionResult fills(const std::string& figure, const std::string& position, uint32_t color) {
        const auto holds = [&] {
            if (it.value("get(" + figure + ", 'Position')") != position) return false;
            const ScreenPoint first = inFigure(1, 1, figure);
            const int x = int(it.number("get(" + figure + ", 'Position')(3)"));
            return pixelAt(first) == color && pixelAt({first.x + x - 1, top}) == color;
        };
        if (waitFor(holds)) return testing::AssertionSuccess();
        return testing::AssertionFailure() << "its Position is " << it.value("get(" + figure + ", 'Position')");
    }
};

TEST_F(TiledFrame, KeepsToItsTile) {
    it.run("feature('JavaFrames', 1); f = figure('Color', 'b', 'MenuBar', 'none'); drawnow");
    EXPECT_TRUE(fills("f", "[101 151 800 600]", 0x0000ff));
    // One request is smaller than the tile and one larger; neither may change the reported
    // Position or the painted area.
    for (const std::string wanted : {"[201 201 400 300]", "[1 1 900 700]"}) {
        it.run("set(f, 'Position', " + wanted + "); drawnow");
        // Without this wait, the check could pass on the old state before a wrong reaction to the
        // request arrives.
        awaitAnswers();
        EXPECT_TRUE(fills("f", "[101 151 800 600]", 0x0000ff)) << "after " << wanted;
    }
    it.run("g = figure('Color', 'g', 'MenuBar', 'none'); drawnow");
    // The new figure takes the right half, at 100 + 400 + 1 = 501, and f shrinks to the left half
    // without asking.
    EXPECT_TRUE(fills("g", "[501 151 400 600]", 0x00ff00));
    EXPECT_TRUE(fills("f", "[101 151 400 600]", 0x0000ff));
}

}  // namespace
