// Pages of an image and of a surface, beside Cairo writing the same cells and faces. The file sizes are in the
// counters.
#include <benchmark/benchmark.h>
#include <cairo-pdf.h>
#include <cairo-svg.h>

#include <cmath>
#include <filesystem>
#include <vector>

#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

namespace {

// Writes the same kind of page again and again, by the host's `print` command or by direct Cairo
// calls, and reports the time and the file size. `writeWithCairo` and `print` prepare a path in a
// scratch folder and give `measure` a function that writes one complete file there. Each iteration
// writes to the same path, so the size is that of the last file.
constexpr double width = 576, height = 432;  // of the drawing, in points

using CreateSurface = cairo_surface_t*(const char*, double, double);

// Reports the size of what `write` leaves at the path.
template <class Write>
void measure(benchmark::State& state, const std::string& path, Write write) {
    for (auto _ : state) write();
    state.counters["KB"] = double(std::filesystem::file_size(path)) / 1024;
}

void writeWithCairo(benchmark::State& state, CreateSurface* create, void (*draw)(cairo_t*)) {
    const ScratchFolder folder;
    const std::string path = folder / "page";
    measure(state, path, [&] {
        cairo_surface_t* surface = create(path.c_str(), width, height);
        cairo_t* cairo = cairo_create(surface);
        draw(cairo);
        // The surface writes the end of its file when its last reference goes. Both calls
        // therefore belong to the timed work and have to come before the size is read.
        cairo_destroy(cairo);
        cairo_surface_destroy(surface);
    });
}

void print(benchmark::State& state, const char* scene, const char* format) {
    const ScratchFolder folder;
    // The command gets no format of its own; only the ending of the path names it.
    const std::string path = folder / "page." + format;
    // The figure is made once, outside the timing, so the loop measures `print` alone.
    host().run(std::string("f = figure('Visible', 'off', 'Renderer', 'painters');") + scene);
    measure(state, path, [&] { host().run("print '" + path + "'"); });
    host().run("delete(f)");
}

// As many colours as a colormap has, without order.
void drawCells(cairo_t* cairo) {
    constexpr int side = 1000;
    static const std::vector<uint32_t> cells = [] {
        std::vector<uint32_t> colors(side * side);
        for (int i = 0; i < side * side; ++i) {
            // Gives multiples of 4 from 0 to 252, so at most 64 colours. For i = 0, 64 * 0.841 is
            // cut to 53 and becomes 212: red 212, green 43, blue 255.
            const auto level = uint32_t(64 * std::abs(std::sin(i + 1))) * 4;
            colors[i] = level << 16 | (255 - level) << 8 | 0xff;
        }
        return colors;
    }();
    // Cairo asks for a writable pointer but only reads here, as the picture is just a source. It
    // does not copy the pixels, so they have to outlive the picture; being static, they do.
    auto* bytes = reinterpret_cast<uint8_t*>(const_cast<uint32_t*>(cells.data()));
    cairo_surface_t* picture = cairo_image_surface_create_for_data(bytes, CAIRO_FORMAT_RGB24, side, side, 4 * side);
    // Maps the 1000 x 1000 cells to the page, each 0.576 by 0.432 points.
    cairo_scale(cairo, width / side, height / side);
    cairo_set_source_surface(cairo, picture, 0, 0);
    // Keeps the edges of the cells sharp; other filters may blend neighbours.
    cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_NEAREST);
    cairo_paint(cairo);
    // Gives up only this function's reference; the source pattern of the context still holds its
    // own.
    cairo_surface_destroy(picture);
}
constexpr const char* image = "image([0 1], [0 1], 64 * reshape(abs(sin(1:1000000)), 1000, 1000));";

void drawFaces(cairo_t* cairo) {
    constexpr int side = 100;
    const auto lineTo = [&](int r, int c) {
        cairo_line_to(cairo, width * c / side, height * r / side + 20 * std::sin(r / 9.0) * std::cos(c / 9.0));
    };
    cairo_set_line_width(cairo, 0.5);
    for (int c = 0; c + 1 < side; ++c)
        for (int r = 0; r + 1 < side; ++r) {
            // `cairo_stroke` leaves no current point, so the first of these calls starts a new
            // path instead of joining the last face.
            lineTo(r, c), lineTo(r + 1, c), lineTo(r + 1, c + 1), lineTo(r, c + 1);
            cairo_close_path(cairo);
            cairo_set_source_rgb(cairo, r / 99.0, c / 99.0, 0);
            // Keeps the path, because the stroke below draws the edge of the same face.
            cairo_fill_preserve(cairo);
            cairo_set_source_rgb(cairo, 0, 0, 0);
            cairo_stroke(cairo);
        }
}
// A grid of 100 x 100 points has 99 x 99 = 9,801 faces, as many as `drawFaces` draws.
constexpr const char* surface =
    "x = (1:100) / 9; for j = 1:100, z(1:100, j) = sin(j / 9) * cos(x); end; surface(z); set(gca, 'View', [40 30]);";

}  // namespace

// The name is only turned into a string, so it may contain a space and repeat the name of a
// variable.
#define PAGE(function, name, ...) BENCHMARK_CAPTURE(function, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)
PAGE(writeWithCairo, image pdf, cairo_pdf_surface_create, drawCells);
PAGE(print, image pdf, image, "pdf");
PAGE(writeWithCairo, surface pdf, cairo_pdf_surface_create, drawFaces);
PAGE(print, surface pdf, surface, "pdf");
PAGE(writeWithCairo, surface svg, cairo_svg_surface_create, drawFaces);
PAGE(print, surface svg, surface, "svg");
