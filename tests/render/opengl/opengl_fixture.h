// A white figure of 100 by 100 pixels on a virtual display, filled by an invisible axes from 0 to 1.
#pragma once

#include "tests/platform/window/virtual_display.h"
#include "tests/support/test_host.h"

inline VirtualDisplay server;  // must start before the host opens the display

// The tests share one host, so whatever a test leaves behind would reach the next one. SetUp()
// makes a new figure `f` with axes `a`, and TearDown() removes all figures.
class OpenGLFigure : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(server.running()) << "Xvfb is needed for these tests";
        if (getenv("TEST_SOFTWARE_OPENGL")) it.run("feature('UseMesaSoftwareOpenGL', 1);");
        it.run(
            "f = figure('Position', [10 10 100 100], 'Color', 'w');"
            "a = axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 1], 'YLim', [0 1], 'ZLim', [-1 1]);"
            "pane = @(z, color, alpha) surface([0 1], [0 1], z + zeros(2, 2), 'FaceColor', color, 'FaceAlpha', alpha,"
            "                                  'EdgeColor', 'none');");
    }
    // A warning that a test did not fetch itself makes it fail here.
    void TearDown() override {
        it.run("delete(get(0, 'Children')); drawnow");
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
    }
    // Runs the script, draws, and reads figure `f`, even if the script made another figure
    // current.
    HostPicture drawn(const std::string& script = "") {
        it.run(script + "; drawnow");
        return it.pixels("f");
    }

    TestHost& it = host();
};

// Channel 0 is red, 1 green and 2 blue: for 0xff8000, channel 1 shifts by 8 and gives 0x80.
inline int channelOf(uint32_t pixel, int i) { return pixel >> (16 - 8 * i) & 255; }

// `rgb` goes from 0 to 1 and the tolerance is in steps of 255, so 0.5 accepts 127 and 128.
inline testing::AssertionResult isNear(uint32_t pixel, std::array<double, 3> rgb, double tolerance = 1) {
    for (int i = 0; i < 3; ++i)
        if (std::abs(channelOf(pixel, i) - 255 * rgb[i]) > tolerance)
            return testing::AssertionFailure()
                   << "channel " << i << " is " << channelOf(pixel, i) << ", not " << 255 * rgb[i];
    return testing::AssertionSuccess();
}
