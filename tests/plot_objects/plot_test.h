// A figure f with an axes a whose plot box is the window from (20, 10) to (180, 90): x from 0 to 160, y from 0 to 80,
// so that a data unit is a pixel.
#pragma once

#include <gtest/gtest.h>

#include "include/graphics_objects.h"
#include "object_model/gateways/gateways.h"
#include "tests/support/test_host.h"

class PlotTest : public testing::Test {
protected:
    PlotTest() {
        it.run(
            "f = figure('Units', 'pixels', 'Position', [50 50 200 100], 'MenuBar', 'none', 'ToolBar', 'none', 'Color', "
            "[0 0 0.2]);"
            "a = axes('Parent', f, 'Units', 'pixels', 'Position', [21 11 160 80], 'Color', [0 0 0], 'XLim', [0 160], "
            "'YLim', [0 80],"
            "'XTick', [], 'YTick', []); drawnow");
        it.takeWarnings();
    }
    ~PlotTest() override { it.run("delete(findobj('Type', 'figure'))"); }

    GObject_tag* object(const std::string& expression) {
        return static_cast<GObject_tag*>(handle2pointer(it.number(expression)));
    }
    HostPicture picture() {
        it.run("drawnow");
        return it.pixels("f");
    }

    TestHost& it = host();
};

// Pixels of a colour that have none of it within one pixel in the other picture
inline int strayPixels(const HostPicture& a, const HostPicture& b, uint32_t color) {
    int strays = 0;
    for (int y = 1; y < a.height - 1; ++y)
        for (int x = 1; x < a.width - 1; ++x)
            strays += a.at(x, y) == color && b.part(x - 1, y - 1, 3, 3).count(color) == 0;
    return strays;
}
