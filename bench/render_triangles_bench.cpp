// Triangles of the software renderer compared with the plain memory speed: one thread, 1024 by 768. Mesa's llvmpipe
// draws the same (llvmpipe_triangles_bench.cpp).
#include "bench/triangle_scenes.h"
#include "render/zbuffer/lighting_model.h"
#include "tests/render/test_buffer.h"

namespace {

// Each frame lies a little nearer than the last, so that all of it is seen.
void wholeBuffer(benchmark::State& state) {
    const TestBuffer buffer(width, height);
    // Starts below the largest 32-bit signed integer, 2,147,483,647, and falls by 10 for each
    // frame, so the first frame lies at 1,999,999,990.
    double z = 2e9;
    for (auto _ : state) {
        z -= 10;
        // The corners go round the buffer. The triangles 0, 1, 2 and 0, 2, 3 share the diagonal
        // and together cover width * height pixels, the number reported below.
        const TriVertex corners[] = {{0, 0, z}, {width, 0, z}, {width, height, z}, {0, height, z}};
        buffer->drawTriangleFlat(buffer, &corners[0], &corners[1], &corners[2], red);
        buffer->drawTriangleFlat(buffer, &corners[0], &corners[2], &corners[3], red);
    }
    reportRate(state, "pixels/s", width * height);
}

void wholeBufferBlended(benchmark::State& state) {
    const TestBuffer buffer(width, height);
    // Both triangles use this set, so the colours follow the order of the corners in each call and
    // not their places in the buffer.
    const TriColorSet colors{red, green, blue, 1, 3};
    double z = 2e9;
    for (auto _ : state) {
        z -= 10;
        const TriVertex corners[] = {{0, 0, z}, {width, 0, z}, {width, height, z}, {0, height, z}};
        buffer->drawTriangleInterp(buffer, &corners[0], &corners[1], &corners[2], &colors);
        buffer->drawTriangleInterp(buffer, &corners[0], &corners[2], &corners[3], &colors);
    }
    reportRate(state, "pixels/s", width * height);
}

void hundredPixels(benchmark::State& state) {
    const TestBuffer buffer(width, height);
    double z = 2e9;
    for (auto _ : state) {
        z -= 10;
        // Seven rows of ten triangles make the 70 that are reported for each frame.
        for (int y = 0; y < 700; y += 100)
            for (int x = 0; x < 1000; x += 100) {
                // Both legs are 100 pixels long, so a triangle covers about 5,000 pixels. Adding
                // 0. turns the integers into doubles, because braces do not accept a narrowing
                // from int.
                const TriVertex corners[] = {{x + 0., y + 0., z}, {x + 100., y + 0., z}, {x + 0., y + 100., z}};
                buffer->drawTriangleFlat(buffer, &corners[0], &corners[1], &corners[2], red);
            }
    }
    reportRate(state, "triangles/s", 70);
}

// White light from one side on a shiny material.
struct Scene : SurfaceScene {
    // The light and the view point to this colour, and the list points to the light. A copied
    // Scene would still point into the one it was copied from, so pass it by reference.
    Color_tag white{1, 1, 1, 0, 0, 0};
    RenderLight light{{1, 0, 1}, &white, 0};
    RenderLightList lights{&light, 1};
    RenderViewInfo view{&white, {0, 0, 1}, 0};
    RenderMaterial material{0, RenderMaterial::reverselit, 0.3, 0.6, 0.9, 1, 10};
};

// The colours are a parameter, not taken from the scene, so that surfaceLitByVertex can pass
// colours that are already lit.
void drawSurface(const TestBuffer& buffer, const Scene& scene, const std::vector<Triple>& vertexColors) {
    const TriVertex* places = scene.places.data();
    for (size_t i = 0; i < scene.corners.size(); i += 3) {
        const unsigned a = scene.corners[i], b = scene.corners[i + 1], c = scene.corners[i + 2];
        const Triple &atA = vertexColors[a], &atB = vertexColors[b], &atC = vertexColors[c];
        // Turns three colours by corner into three arrays by channel. The first triangle has the
        // corners 0, 1 and 502, which gives reds 0, 0, 0.002 and greens 0, 0.002, 0.002. The set
        // below points to these arrays, so they must outlive the draw call.
        const double reds[] = {atA[0], atB[0], atC[0]}, greens[] = {atA[1], atB[1], atC[1]},
                     blues[] = {atA[2], atB[2], atC[2]};
        const TriColorSet colors{reds, greens, blues, 1, 3};
        if (scene.material.lightingMode == RenderMaterial::none) {
            buffer->drawTriangleInterp(buffer, places + a, places + b, places + c, &colors);
            continue;
        }
        const auto& normals = scene.normals;
        // Each corner brings its own normal. The last field reuses the first corner's normal, and
        // none is computed from the places.
        const LitPrimitiveGeometry geometry{{}, {normals[a], normals[b], normals[c]}, normals[a]};
        buffer->drawLitTriangleInterp(buffer, places + a, places + b, places + c, &colors, &geometry, &scene.material,
                                      &scene.view, &scene.lights);
    }
}

void surface(benchmark::State& state) {
    Scene scene;
    scene.material.lightingMode = static_cast<int32_t>(state.range(0));
    const TestBuffer buffer(width, height);
    for (auto _ : state) {
        // Each frame draws the same depths again, so the depths of the last frame must go first.
        // The clearing is part of the measured time.
        buffer->clearDepth(buffer);
        drawSurface(buffer, scene, scene.colors);
    }
    reportRate(state, "triangles/s", Scene::triangles);
}

// The same pixels as with lighting mode 2, where the caller lights each vertex once instead of once for each
// triangle.
void surfaceLitByVertex(benchmark::State& state) {
    // The scene keeps its default lighting mode. It has to be the one that sends drawSurface
    // through the plain interpolation, or the colours would be lit a second time.
    const Scene scene;
    const TestBuffer buffer(width, height);
    std::vector<Triple> colors(scene.colors.size());
    for (auto _ : state) {
        buffer->clearDepth(buffer);
        const qv::zbuffer::Lighting lighting(nullptr, &scene.material, &scene.view, &scene.lights);
        // Lights 501 * 501 = 251,001 vertices, where lighting by triangle handles 1,500,000
        // corners. It reads the scene's unlit colours each time, so the light does not add up over
        // the iterations.
        for (size_t i = 0; i < colors.size(); ++i) colors[i] = lighting.color(scene.colors[i], scene.normals[i], {});
        drawSurface(buffer, scene, colors);
    }
    reportRate(state, "triangles/s", Scene::triangles);
}

BENCHMARK(setMemory);
BENCHMARK(wholeBuffer);
BENCHMARK(wholeBufferBlended);
BENCHMARK(hundredPixels);
// Both ends of the range count: modes 0, 1, 2 and 3.
BENCHMARK(surface)->ArgName("lightingMode")->DenseRange(0, 3)->Unit(benchmark::kMillisecond);
BENCHMARK(surfaceLitByVertex)->Unit(benchmark::kMillisecond);

}  // namespace
