// The span rasteriser compared with Cairo's image surface without antialiasing, on the same shapes.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include <cstdlib>
#include <random>
#include <vector>

#include "platform/window/drawing/colors.h"
#include "platform/window/drawing/draw_target.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/window_records.h"
#include "platform/window/windows.h"

namespace {

constexpr int width = 1280, height = 1024, shapes = 100'000;

// Corners of small shapes all over the buffer, `each` of them per shape and about ten pixels apart.
std::vector<Spoint2> smallShapes(int each) {
    // The fixed seed gives the same shapes on each call, so both rasterisers get identical input
    // and runs can be compared.
    std::mt19937 random(1);
    const auto upTo = [&](int n) { return int(random() % n); };
    std::vector<Spoint2> points;
    for (int i = 0; i < shapes; ++i) {
        const int x = upTo(width), y = upTo(height);
        // Offsets run from 0 to 19, so a shape near the right or bottom edge can reach outside the
        // buffer: x goes up to 1279 + 19 = 1298. Clipping is therefore part of the work.
        for (int k = 0; k < each; ++k) points.push_back({int16_t(x + upTo(20)), int16_t(y + upTo(20))});
    }
    return points;
}

// A noisy signal. The noise is small, because Cairo needs minutes for one that fills the window.
std::vector<Spoint2> longLine() {
    // The million points advance through 1280 columns, so about 781 successive points share each
    // column, and y jumps between 512 and 519. Most segments are therefore vertical or have no
    // length at all.
    std::mt19937 random(1);
    std::vector<Spoint2> points;
    for (int i = 0; i < 1'000'000; ++i)
        points.push_back({int16_t(i * double(width) / 1'000'000), int16_t(height / 2 + random() % 8)});
    return points;
}

// The window draws into the buffer, which is a member and so outlives the wr_Destroy call in the
// destructor's body.
struct Window {
    PixelTarget buffer{width, height, 72};
    WinRec* window = wr_Create();
    Window() { wm_PushTarget(window, &buffer); }
    ~Window() { wr_Destroy(window); }
};

// The surface has to be declared before the context, which is created from it. The destructor
// releases them in the opposite order.
struct Cairo {
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height);
    cairo_t* context = cairo_create(surface);
    Cairo() {
        cairo_set_antialias(context, CAIRO_ANTIALIAS_NONE);
        cairo_set_line_width(context, 1);
        cairo_set_source_rgb(context, 0.2, 0.4, 0.6);
    }
    ~Cairo() {
        cairo_destroy(context);
        cairo_surface_destroy(surface);
    }
    // Needs at least one point. Whole numbers are pixel corners in Cairo, so the half moves each
    // point to the centre of its pixel: (3, 4) becomes (3.5, 4.5). The path is left open;
    // cairo_fill closes it by itself, and both cairo_fill and cairo_stroke clear it, so the next
    // call starts afresh.
    void path(const Spoint2* points, size_t n) {
        cairo_move_to(context, points[0].x + 0.5, points[0].y + 0.5);
        for (size_t i = 1; i < n; ++i) cairo_line_to(context, points[i].x + 0.5, points[i].y + 0.5);
    }
};

// One iteration draws all 100,000 shapes, so a time of 1 ms means 10 ns for each. The same holds
// for the other benchmarks of small shapes.
void shortLines(benchmark::State& state) {
    const auto points = smallShapes(2);
    Window own;
    for (auto _ : state)
        for (size_t i = 0; i < points.size(); i += 2) {
            wm_MoveTo(own.window, points[i].x, points[i].y);
            wm_LineTo(own.window, points[i + 1].x, points[i + 1].y);
        }
}

void shortLinesCairo(benchmark::State& state) {
    const auto points = smallShapes(2);
    Cairo cairo;
    for (auto _ : state)
        for (size_t i = 0; i < points.size(); i += 2) {
            cairo.path(&points[i], 2);
            cairo_stroke(cairo.context);
        }
}

void smallTriangles(benchmark::State& state) {
    auto points = smallShapes(3);
    Window own;
    for (auto _ : state)
        for (size_t i = 0; i < points.size(); i += 3) {
            const Polygon2 triangle = {&points[i], 3};
            wm_PaintPoly(own.window, &triangle);
        }
}

void smallTrianglesCairo(benchmark::State& state) {
    const auto points = smallShapes(3);
    Cairo cairo;
    for (auto _ : state)
        for (size_t i = 0; i < points.size(); i += 3) {
            cairo.path(&points[i], 3);
            cairo_fill(cairo.context);
        }
}

// The four corners are chosen independently, so an outline may cross itself, which a triangle's
// cannot.
void smallQuadrangles(benchmark::State& state) {
    auto points = smallShapes(4);
    Window own;
    for (auto _ : state)
        for (size_t i = 0; i < points.size(); i += 4) {
            const Polygon2 face = {&points[i], 4};
            wm_PaintPoly(own.window, &face);
        }
}

void wholeWindow(benchmark::State& state) {
    Window own;
    const zkrect all = own.buffer.bounds();
    for (auto _ : state) wm_PaintRect(own.window, &all);
}

void shadedQuadrangles(benchmark::State& state) {
    auto points = smallShapes(4);
    Window own;
    Colortable_tag* table = create_ColortablePtr();
    const std::vector<double> map(3 * 64, 0.5);
    set_ColortablePtr_colormap_data(table, map.data(), 64);
    // One colormap row for each corner, all within the table's 64. The entries of the map are
    // equal, so the shading shows a single colour although the rows differ.
    const double rows[] = {0, 20, 60, 30};
    for (auto _ : state)
        for (size_t i = 0; i < points.size(); i += 4) {
            const Polygon2 face = {&points[i], 4};
            wm_FillInterpPoly(own.window, &face, rows, table);
        }
    destroy_ColortablePtr(table);
}

// The argument is the line width. Only the run with width 1 matches the Cairo version, whose
// constructor sets that width.
void millionPoints(benchmark::State& state) {
    auto points = longLine();
    const Polygon2 line = {points.data(), int(points.size())};
    Window own;
    wm_SetLineWidth(own.window, double(state.range(0)));
    for (auto _ : state) wm_PolyLine(own.window, &line);
}

void millionPointsCairo(benchmark::State& state) {
    const auto points = longLine();
    Cairo cairo;
    for (auto _ : state) {
        // Built anew in each iteration because cairo_stroke clears the path, so the time includes
        // passing a million points to Cairo.
        cairo.path(points.data(), points.size());
        cairo_stroke(cairo.context);
    }
}

BENCHMARK(shortLines)->Unit(benchmark::kMillisecond);
BENCHMARK(shortLinesCairo)->Unit(benchmark::kMillisecond);
BENCHMARK(smallTriangles)->Unit(benchmark::kMillisecond);
BENCHMARK(smallTrianglesCairo)->Unit(benchmark::kMillisecond);
BENCHMARK(smallQuadrangles)->Unit(benchmark::kMillisecond);
BENCHMARK(shadedQuadrangles)->Unit(benchmark::kMillisecond);
BENCHMARK(wholeWindow)->Unit(benchmark::kMillisecond);
BENCHMARK(millionPoints)->Arg(1)->Arg(3)->Unit(benchmark::kMillisecond);
// A fixed count spares the trial runs with which the library would otherwise choose one.
BENCHMARK(millionPointsCairo)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
