// The scenes of render_triangles_bench.cpp drawn by llvmpipe in the same thread.
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GL/gl.h>

#include <algorithm>
#include <cstdlib>

#include "bench/triangle_scenes.h"

namespace {

// Draws triangle scenes with fixed-function OpenGL into an off-screen EGL buffer. Each benchmark
// first calls `useOpenGL`, which makes the context once and then sets projection, depth test and
// colour anew. The timed loop sends the triangles and ends with `glFinish`, so that an iteration
// includes the finished pixels. All benchmarks share the one context, so what one of them enables
// remains for the next unless it is reset.
bool makeContext() {
    // With zero threads llvmpipe draws in the calling thread. Both variables have to be set before
    // EGL starts, because Mesa reads them when it loads its driver.
    setenv("LP_NUM_THREADS", "0", 1);
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    const EGLDisplay display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    const EGLint wanted[] = {
        EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_RED_SIZE, 8, EGL_DEPTH_SIZE, 24,
        EGL_NONE};
    const EGLint size[] = {EGL_WIDTH, width, EGL_HEIGHT, height, EGL_NONE};
    EGLConfig config;
    EGLint count = 0;
    // Choosing a configuration can succeed with none found, hence the test of the count. The API
    // has to be bound before the context is created, because EGL's default is OpenGL ES.
    if (!eglInitialize(display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_API) ||
        !eglChooseConfig(display, wanted, &config, 1, &count) || count == 0)
        return false;
    const EGLSurface surface = eglCreatePbufferSurface(display, config, size);
    return eglMakeCurrent(display, surface, surface, eglCreateContext(display, config, EGL_NO_CONTEXT, nullptr));
}

// Pixels from the top left, as the renderer counts them, and a depth test that passes equal depths.
void useOpenGL(benchmark::State& state) {
    static const bool isMade = makeContext();
    if (!isMade) state.SkipWithError("EGL has no software renderer");
    glMatrixMode(GL_PROJECTION);
    glLoadIdentity();
    // Bottom and top are exchanged, so y grows downwards. Near 0 and far -1 turn z into 2z - 1, so
    // a z from 0 to 1 arrives in the depth buffer unchanged, with smaller values in front.
    glOrtho(0, width, height, 0, 0, -1);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glColor3d(1, 0, 0);
}

void llvmpipeWholeBuffer(benchmark::State& state) {
    useOpenGL(state);
    float z = 0.99f;
    for (auto _ : state) {
        // Each frame lies a little nearer than the one before, so all its pixels pass the depth
        // test without a clear. The step is about 17 units of a 24-bit depth buffer.
        z -= 1e-6f;
        glBegin(GL_TRIANGLES);
        for (const auto& [x, y] : {std::pair(0, 0), {width, 0}, {width, height}, {0, 0}, {width, height}, {0, height}})
            glVertex3f(x, y, z);
        glEnd();
        glFinish();
    }
    reportRate(state, "pixels/s", width * height);
}

void llvmpipeHundredPixels(benchmark::State& state) {
    useOpenGL(state);
    float z = 0.99f;
    for (auto _ : state) {
        z -= 1e-6f;
        glBegin(GL_TRIANGLES);
        // Seven rows of ten make the 70 triangles reported below. Each has two sides of 100 pixels
        // and so covers about 5,000 pixels.
        for (int y = 0; y < 700; y += 100)
            for (int x = 0; x < 1000; x += 100) {
                glVertex3f(x, y, z);
                glVertex3f(x + 100, y, z);
                glVertex3f(x, y + 100, z);
            }
        glEnd();
        glFinish();
    }
    reportRate(state, "triangles/s", 70);
}

void llvmpipeSurface(benchmark::State& state) {
    useOpenGL(state);
    const SurfaceScene scene;
    struct Vertex {
        float place[3], color[3], normal[3];
    };
    std::vector<Vertex> vertices;
    const auto floats = [](const Triple& t, auto& to) { std::copy(t.begin(), t.end(), to); };
    for (size_t i = 0; i < scene.places.size(); ++i) {
        const TriVertex& p = scene.places[i];
        Vertex& vertex = vertices.emplace_back();
        // Brings depths of up to 0x7fffffff into the range from 0 to 1 that the projection keeps.
        floats({p.x, p.y, p.z / 0x7fffffff}, vertex.place);
        floats(scene.colors[i], vertex.color);
        floats(scene.normals[i], vertex.normal);
    }
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_COLOR_ARRAY);
    glEnableClientState(GL_NORMAL_ARRAY);
    // OpenGL keeps these pointers and reads through them at each draw, so `vertices` must not grow
    // or go away before the loop ends.
    glVertexPointer(3, GL_FLOAT, sizeof(Vertex), vertices[0].place);
    glColorPointer(3, GL_FLOAT, sizeof(Vertex), vertices[0].color);
    glNormalPointer(GL_FLOAT, sizeof(Vertex), vertices[0].normal);
    if (state.range(0)) {
        const float direction[] = {1, 0, 1, 0}, white[] = {1, 1, 1, 1};
        for (GLenum feature : {GL_LIGHTING, GL_LIGHT0, GL_COLOR_MATERIAL, GL_NORMALIZE}) glEnable(feature);
        glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, 1);
        // The last component is 0, which makes this a direction and not a place.
        glLightfv(GL_LIGHT0, GL_POSITION, direction);
        glLightfv(GL_LIGHT0, GL_SPECULAR, white);
        glMaterialfv(GL_FRONT_AND_BACK, GL_SPECULAR, white);
        glMaterialf(GL_FRONT_AND_BACK, GL_SHININESS, 10);
    }
    for (auto _ : state) {
        // The places are the same in each frame. Without the clear, the depths of the last frame
        // would reject hidden triangles that were drawn the first time.
        glClear(GL_DEPTH_BUFFER_BIT);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(scene.corners.size()), GL_UNSIGNED_INT, scene.corners.data());
        glFinish();
    }
    glDisable(GL_LIGHTING);
    reportRate(state, "triangles/s", SurfaceScene::triangles);
}

BENCHMARK(llvmpipeWholeBuffer);
BENCHMARK(llvmpipeHundredPixels);
BENCHMARK(llvmpipeSurface)->ArgName("lit")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
