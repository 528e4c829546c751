// A figure f of 300 by 200 pixels for tests of containers.
#pragma once

#include "include/value_conversions.h"
#include "platform/window/window_types.h"
#include "tests/support/test_host.h"

// Gives container tests a fresh black figure for each test and deletes all figures afterwards.
// Rectangles print as top, left, bottom, right, the order in which expected values are written.
inline std::ostream& operator<<(std::ostream& out, const zkrect& r) {
    return out << "{" << r.top << ", " << r.left << ", " << r.bottom << ", " << r.right << "}";
}

class ContainerTest : public testing::Test {
protected:
    void SetUp() override { it.run("f = figure('Position', [10 10 300 200], 'Color', 'k'); drawnow"); }
    void TearDown() override {
        it.run("delete(get(0, 'Children'))");
        // Taken last, so warnings from the deletion do not reach the next test either.
        it.takeWarnings();
    }
    GObject_tag* object(const std::string& expression) { return Matrix_to_GObject(it.array(expression)); }

    TestHost& it = host();
};
