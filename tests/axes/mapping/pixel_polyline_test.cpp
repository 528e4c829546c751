/*
 * Runs transformPointsToPixels on an axes where data and pixels have the same coordinates, so
 * expected results can be read straight from the input. Short lines are compared as text that
 * polyline() writes. Long or random lines are compared with a plain reference: the lowest and
 * highest row in each column, or the set of pixels that the full line covers. One call's points,
 * indices, count and bounds stay in PixelAxes until the next call, and the tests read them from
 * there.
 */
#include "axes/mapping/pixel_polyline.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <bitset>
#include <cmath>
#include <random>
#include <sstream>
#include <vector>

#include "tests/axes/plain_axes.h"

namespace {

// An axes whose data coordinates are pixels.
struct PixelAxes : PlainAxes {
    PolylineBuffers buffers;
    // Starts at 0 because there are no buffers yet. After a call it equals the number of points
    // written, so tests that ignore the text use it as the count.
    int capacity = 0;
    double bounds[4];

    PixelAxes() {
        // The default matrix without an offset leaves coordinates as they are. No test here calls
        // update(), which computes these transforms anew.
        render.transforms.render = gui_objects::Matrix4x4d();
        for (double& offset : render.transforms.renderOffset) offset = 0;
    }
    ~PixelAxes() {
        dqFreeEx(buffers.points);
        dqFreeEx(buffers.indices);
    }

    // Writes the result as text: "x,y " for a point and "| " for a break in the line. `first` is
    // the index at which the line begins, while the count that is passed still includes the points
    // before it.
    std::string polyline(const std::vector<Real_point>& data, bool collapse, const zkrect* clip = nullptr,
                         int first = 0) {
        std::vector<double> x, y;
        for (const Real_point& p : data) {
            x.push_back(p.x);
            y.push_back(p.y);
        }
        int count = transformPointsToPixels(x.data(), y.data(), nullptr, &object, buffers, int(data.size()), bounds,
                                            clip, collapse, &capacity, first);
        EXPECT_EQ(capacity, count);
        std::ostringstream text;
        for (int i = 0; i < count; ++i) {
            const Real_point3& p = buffers.points[i];
            // A break is a point whose x is -32768; its y is not looked at.
            if (p.x == -32768)
                text << "| ";
            else
                text << p.x << "," << p.y << (buffers.indices[i] < 0 ? "' " : " ");  // ' marks clipped ends
        }
        return text.str();
    }
};

}  // namespace

TEST(PixelPolyline, KeepsWhatAColumnOfPixelsShows) {
    PixelAxes axes;
    const struct {
        std::vector<Real_point> data;
        // Even `all` drops a point in the same pixel as the one before, such as 1.5,1.5 after 1,1.
        // `collapsed` keeps the first, highest, lowest and last point of a column: rows 5 3 9 7 6
        // become 5 9 3 6. An extreme that the last point reaches too is left out, and so is a last
        // point with no line going on from it, like the 6 in 5 9 2 6.
        const char *all, *collapsed;
    } cases[] = {
        {{{10.1, 5}, {10.2, 3}, {10.3, 9}, {10.4, 7}, {10.5, 6}, {11.2, 6}},
         "10.1,5 10.2,3 10.3,9 10.4,7 10.5,6 11.2,6 ",
         "10.1,5 10.3,9 10.2,3 10.5,6 11.2,6 "},
        {{{10.1, 5}, {10.2, 3}, {10.3, 9}, {10.4, 7}, {10.5, 9}, {11.2, 6}},
         "10.1,5 10.2,3 10.3,9 10.4,7 10.5,9 11.2,6 ",
         "10.1,5 10.2,3 10.5,9 11.2,6 "},
        {{{1, 1}, {1.5, 1.5}, {3, 1}}, "1,1 3,1 ", "1,1 3,1 "},
        {{{5, 5}, {6, 5}, {6, 6}}, "5,5 6,5 6,6 ", "5,5 6,6 "},
        {{{5, 5}, {5, 9}, {5, 2}, {5, 6}}, "5,5 5,9 5,2 5,6 ", "5,5 5,9 5,2 "},
        {{{1, 1}, {4, 1}, {NAN, 1}, {NAN, 1}, {7, 1}, {9, 1}}, "1,1 4,1 | | 7,1 9,1 ", "1,1 4,1 | | 7,1 9,1 "},
        {{{1, 1}, {1, 8}, {1, 3}, {HUGE_VAL, 0}, {1, 4}}, "1,1 1,8 1,3 | 1,4 ", "1,1 1,8 | 1,4 "},
        {{}, "", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(axes.polyline(c.data, false), c.all);
        EXPECT_EQ(axes.polyline(c.data, true), c.collapsed);
    }
    // The last case has no points, which leaves the left bound at 32767.
    EXPECT_EQ(axes.bounds[0], 32767);
    EXPECT_EQ(axes.polyline({{1, 1}, {2, 2}, {9, 3}}, true, nullptr, 1), "2,2 9,3 ");
    EXPECT_EQ(axes.bounds[3], 3);
    // Indices count from `first`: the point 9,3 is number 2 in the data but 1 here.
    EXPECT_EQ(axes.buffers.indices[1], 1);
}

TEST(PixelPolyline, EndsAtTheRectangle) {
    PixelAxes axes;
    const zkrect clip{0, 0, 100, 100};
    const struct {
        std::vector<Real_point> data;
        // A line that leaves and returns gets an end on the edge each time, with a break between.
        // Towards 60,1e30 the line is practically vertical, so it leaves at 50,100. From -50,40
        // towards 1e30,1e30 it rises one row per column, so it enters at 0,90 and leaves at
        // 10,100.
        const char* shown;
    } cases[] = {
        {{{50, 50}, {150, 50}, {150, 60}, {50, 60}}, "50,50 100,50' | 100,60' 50,60 "},
        {{{-50, 50}, {150, 50}}, "0,50' 100,50' "},
        {{{150, 0}, {160, 100}, {170, 50}}, ""},
        {{{-1e300, 50}, {1e300, 50}}, "0,50' 100,50' "},
        {{{-50, 50}, {0.25, 50}, {50, 60}}, "0,50 50,60 "},  // a data point where the line enters
        {{{50, 50}, {60, 1e30}, {70, 50}}, "50,50 50,100' | 70,100' 70,50 "},
        {{{50, 50}, {-1e30, -1e30}, {50, 50}}, "50,50 0,0' | 0,0' 50,50 "},
        {{{-50, 40}, {1e30, 1e30}, {-50, 40}}, "0,90' 10,100' | 10,100' 0,90' "},
    };
    for (const auto& c : cases) EXPECT_EQ(axes.polyline(c.data, false, &clip), c.shown);
    // Left and right are both 50, so only crossings of that column remain: row 1 on the way out,
    // and row 5, halfway from 1 to 9, on the way back.
    const zkrect empty{0, 50, 100, 50};
    EXPECT_EQ(axes.polyline({{0, 1}, {100, 1}, {0, 9}}, true, &empty), "50,1' | 50,5' ");
}

// Points far outside are left out in whole blocks.
TEST(PixelPolyline, ComesBackFromOutside) {
    PixelAxes axes;
    const zkrect clip{0, 0, 100, 100};
    const struct {
        Real_point before, after;
        const char* shown;
    } cases[] = {
        {{150, 50}, {-50, 50}, "100,50' 0,50' "},
        {{50, 150}, {50, 50}, "50,100' 50,50 "},
        {{150, 50}, {120, 50}, ""},
        {{NAN, 50}, {50, 50}, "50,50 "},
    };
    for (const auto& c : cases) {
        // 300 equal points on each side leave one segment that matters, from point 299 to point
        // 300. It must survive although its neighbours are skipped.
        std::vector<Real_point> data(300, c.before);
        data.resize(600, c.after);
        std::string shown = axes.polyline(data, true, &clip);
        // Breaks before the first point draw nothing, so their number is left open. If there are
        // only breaks, the whole text is erased.
        shown.erase(0, shown.find_first_not_of("| "));
        EXPECT_EQ(shown, c.shown);
    }

    axes.render.transforms.render.getPointer()[0] = 10;  // so that the largest values have no finite pixel
    // Times 10, 1e308 overflows to infinity. These 64 points must not hide the two after them,
    // which land at 50 and 60.
    std::vector<Real_point> data(64, {1e308, 50});
    data.insert(data.end(), {{5, 50}, {6, 50}});
    const std::string shown = axes.polyline(data, true, &clip);
    EXPECT_EQ(shown.substr(shown.find_first_not_of("| ")), "50,50 60,50 ");
}

TEST(PixelPolyline, DrawsWhatFitsThePixels) {
    PixelAxes axes;
    std::vector<Real_point> dense;
    // 1000 points fall in each column, and they swing between rows 10 and 90.
    for (int i = 0; i < 200000; ++i) dense.push_back({i / 1000.0, 50 + 40 * std::sin(i * 0.7)});
    const zkrect clip{0, 0, 100, 300};
    axes.polyline(dense, true, &clip);
    // Four points for each of the 200 columns of data: first, highest, lowest and last.
    EXPECT_LE(axes.capacity, 4 * 200);
    axes.polyline(dense, false);
    EXPECT_GT(axes.capacity, 100000) << "with markers, every pixel change counts";
}

// Most points of a long line are left out in whole blocks.
TEST(PixelPolyline, ReachesAsFarInEachColumnAsAllPoints) {
    constexpr int count = 20000, columns = 50;
    const zkrect clip = {.top = 5, .left = 0, .bottom = 95, .right = columns};
    struct Column {
        // The range starts inside out, so the first add() sets both ends. A column without points
        // keeps these values, and one that is filled on only one side fails the comparison.
        int low = 1000, high = -1000;
        void add(double y) { low = std::min(low, int(y)), high = std::max(high, int(y)); }
    };
    const struct {
        const char* shape;
        // The rows stay between 5 and 95, so the clip rectangle cuts nothing off. A single peak is
        // one point among the 400 of its column, so a block that is skipped without regard to its
        // extremes would lose it.
        double (*y)(int i);
    } shapes[] = {
        {"trend", [](int i) { return 10 + i * 0.004; }},
        {"waves", [](int i) { return 50 + 30 * std::sin(i * 2e-4) + 10 * std::sin(i * 0.7); }},
        {"single peaks", [](int i) { return i % 611 == 0   ? 90.0
                                            : i % 397 == 0 ? 7.0
                                                           : 40 + i % 3 * 0.1; }},
        {"gaps", [](int i) { return i % 1009 == 0 ? NAN : 50.0 + i % 37; }},
    };
    const auto check = [&](const auto& shape, bool isLog) {
        PixelAxes axes;
        if (isLog) {
            // The values become powers of ten below, so the logarithm gives back the same rows and
            // one reference serves both scales. The lower limit has to be positive for that.
            axes.data.scale[1] = SCALE_LOG;
            axes.render.renderLimits[1][0] = 1;
        }
        std::vector<Real_point> data;
        // One more than `columns`, because a point on the right edge of the clip has x = 50. The
        // data end at 49.9975, so nothing may be shown there.
        std::vector<Column> all(columns + 1), shown(columns + 1);
        for (int i = 0; i < count; ++i) {
            // A copy, so that `p` keeps its row when the stored value is raised to a power of ten.
            const Real_point p = data.emplace_back(Real_point{double(i) * columns / count, shape.y(i)});
            if (!std::isnan(p.y)) all[int(p.x)].add(p.y);
            if (isLog) data.back().y = std::isnan(p.y) && i % 2 ? -1 : std::pow(10, p.y);  // both have no place
        }
        axes.polyline(data, true, &clip);
        for (int i = 0; i < axes.capacity; ++i)
            if (axes.buffers.points[i].x != -32768) shown[int(axes.buffers.points[i].x)].add(axes.buffers.points[i].y);
        for (int i = 0; i <= columns; ++i) {  // corners of staircases are cut
            EXPECT_NEAR(shown[i].low, all[i].low, 1) << shape.shape << " in column " << i;
            EXPECT_NEAR(shown[i].high, all[i].high, 1) << shape.shape << " in column " << i;
        }
        EXPECT_LT(axes.capacity, 6 * columns + 200) << shape.shape;
    };
    for (const bool isLog : {false, true}) {
        SCOPED_TRACE(isLog ? "log" : "linear");
        for (const auto& shape : shapes) check(shape, isLog);
    }
}

// The pixels that lines cover within `clip`.
struct Canvas {
    static constexpr int size = 100;
    // The margin of 10 keeps the neighbours of a set pixel inside the bitset: the lowest index
    // looked at is 1010 - 101, the highest 9090 + 101.
    static constexpr zkrect clip = {.top = 10, .left = 10, .bottom = 90, .right = 90};
    std::bitset<size * size> pixels;

    void draw(Real_point from, Real_point to) {
        // Four samples per pixel of the longer direction leave no gaps wider than a pixel. The
        // added 1 avoids a division by zero when both ends are the same.
        const double steps = std::ceil(4 * std::max(std::abs(to.x - from.x), std::abs(to.y - from.y))) + 1;
        for (int i = 0; i <= steps; ++i) {
            const double x = std::lerp(from.x, to.x, i / steps), y = std::lerp(from.y, to.y, i / steps);
            if (x >= clip.left && x <= clip.right && y >= clip.top && y <= clip.bottom)
                pixels.set(int(y) * size + int(x));
        }
    }
    // Looks one way only: pixels that `other` has in addition are not counted, so a full
    // comparison needs a call in each direction.
    int countFarFrom(const Canvas& other) const {  // by more than one pixel
        int count = 0;
        for (int i = 0; i < size * size; ++i) {
            if (!pixels[i]) continue;
            bool isNear = false;
            for (int row : {-size, 0, size})
                for (int column : {-1, 0, 1}) isNear |= other.pixels[i + row + column];
            count += !isNear;
        }
        return count;
    }
};

TEST(PixelPolyline, CoversThePixelsOfACurveThatIsZoomedInto) {
    // The fixed seed repeats the same curves on each run, so a reported zoom number can be looked
    // at again.
    std::mt19937 random(1);
    const auto between = [&](double low, double high) { return std::uniform_real_distribution(low, high)(random); };
    for (int zoom = 0; zoom < 200; ++zoom) {
        const Real_point center = {between(0, 100), between(0, 100)};
        const double radius = between(5, 200);
        // From a circle to noise
        const double stepX = std::pow(10, between(-2, 0.5)), stepY = zoom % 4 ? std::pow(10, between(-2, 0.5)) : stepX;
        std::vector<Real_point> data;
        Canvas exact, shown;
        for (int i = 0; i < 200; ++i) {
            const bool isGap = zoom % 3 == 0 && i % 41 == 0;
            data.push_back(
                {center.x + radius * std::cos(i * stepX), isGap ? NAN : center.y + radius * std::sin(i * stepY)});
            // The sum is NAN if either row is, so no line is drawn into or out of a gap.
            if (i > 0 && !std::isnan(data[i].y + data[i - 1].y)) exact.draw(data[i - 1], data[i]);
        }
        PixelAxes axes;
        axes.polyline(data, true, &Canvas::clip);
        const Real_point3* points = axes.buffers.points;
        for (int i = 1; i < axes.capacity; ++i)
            if (points[i - 1].x != -32768 && points[i].x != -32768)
                shown.draw({points[i - 1].x, points[i - 1].y}, {points[i].x, points[i].y});
        // First nothing may be drawn where the curve is not, then nothing of the curve may be
        // absent.
        EXPECT_EQ(shown.countFarFrom(exact), 0) << "zoom " << zoom;
        EXPECT_EQ(exact.countFarFrom(shown), 0) << "zoom " << zoom;
    }
}
