// A program that uses OpenGL itself keeps its context, of either kind, its picture and its textures.
#include "tests/render/opengl/opengl_fixture.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GL/glx.h>

namespace {

// Makes a GLX context current for as long as the object lives, on an X connection of its own. When
// no configuration offers a pbuffer, the constructor returns early with a null context, and
// isCurrent() then stops the test.
struct GlxContext {
    Display* display = XOpenDisplay(nullptr);
    GLXContext context = nullptr;
    GlxContext() {
        int count = 0;
        const int wanted[] = {GLX_DRAWABLE_TYPE, GLX_PBUFFER_BIT, 0};
        GLXFBConfig* found = glXChooseFBConfig(display, DefaultScreen(display), wanted, &count);
        if (count == 0) return;
        const int size[] = {GLX_PBUFFER_WIDTH, 1, GLX_PBUFFER_HEIGHT, 1, 0};
        const GLXPbuffer buffer = glXCreatePbuffer(display, found[0], size);
        context = glXCreateNewContext(display, found[0], GLX_RGBA_TYPE, nullptr, True);
        glXMakeContextCurrent(display, buffer, buffer, context);
        XFree(found);
    }
    ~GlxContext() {
        // The context is released while its connection is still open, since GLX needs the display
        // for that.
        glXMakeContextCurrent(display, 0, 0, nullptr);
        XCloseDisplay(display);
    }
    // The null check matters: without a current context GLX returns null too, and two nulls would
    // compare as equal.
    bool isCurrent() const { return context && glXGetCurrentContext() == context; }
};

// The same through EGL. A context belongs to the API bound at its creation, and EGL starts out
// with OpenGL ES, so eglBindAPI has to come before eglCreateContext.
struct EglContext {
    EGLDisplay display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    EGLContext context = nullptr;
    EglContext() {
        EGLConfig found = nullptr;
        EGLint count = 0;
        const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
        eglInitialize(display, nullptr, nullptr);
        eglBindAPI(EGL_OPENGL_API);
        if (!eglChooseConfig(display, wanted, &found, 1, &count) || count == 0) return;
        const EGLint size[] = {EGL_WIDTH, 1, EGL_HEIGHT, 1, EGL_NONE};
        const EGLSurface buffer = eglCreatePbufferSurface(display, found, size);
        context = eglCreateContext(display, found, EGL_NO_CONTEXT, nullptr);
        eglMakeCurrent(display, buffer, buffer, context);
    }
    // Lets go of the context but leaves the display initialized: EGL_DEFAULT_DISPLAY names one
    // display for the whole process, and terminating it would end it for other users as well.
    ~EglContext() { eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT); }
    bool isCurrent() const { return context && eglGetCurrentContext() == context; }
};

template <class Context>
class BesideTheProgram : public OpenGLFigure {};
using Contexts = testing::Types<GlxContext, EglContext>;
TYPED_TEST_SUITE(BesideTheProgram, Contexts);

// Runs once for each kind of context. Everything after the figure is deleted goes to whatever
// context is current then, so these calls also fail if the figure left another one behind.
TYPED_TEST(BesideTheProgram, FiguresLeaveItsContextAlone) {
    const TypeParam program;
    ASSERT_TRUE(program.isCurrent());
    GLuint textures[20];
    glGenTextures(20, textures);
    // glGenTextures merely reserves names. A name becomes a texture, and glIsTexture true, when it
    // is first bound.
    for (GLuint texture : textures) glBindTexture(GL_TEXTURE_2D, texture);
    glClearColor(0, 1, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);

    EXPECT_TRUE(isNear(this->drawn("pane(0, 'r', 0.5)").at(50, 50), {1, 0.5, 0.5}));
    // Deleting the figure before the checks includes its cleanup in what must not touch the
    // program's objects.
    this->it.run("delete(f); drawnow");

    EXPECT_TRUE(program.isCurrent());
    EXPECT_TRUE(std::ranges::all_of(textures, glIsTexture));
    std::array<GLubyte, 4> pixel{};
    glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
    EXPECT_EQ(pixel, (std::array<GLubyte, 4>{0, 255, 0, 255}));
}

// A program without a window may use the same device as the software build of the plug-in, and even its EGLDisplay.
using AfterTheProgramEndedEgl = OpenGLFigure;
TEST_F(AfterTheProgramEndedEgl, FiguresStayTransparent) {
    // Asking for a device's display with the same attributes gives the same EGLDisplay again, so
    // terminating it here also ends it for a renderer that uses it.
    const auto endEgl = [](const EGLAttrib* attributes) {
        EGLDeviceEXT devices[8];
        EGLint count = 0;
        reinterpret_cast<PFNEGLQUERYDEVICESEXTPROC>(eglGetProcAddress("eglQueryDevicesEXT"))(8, devices, &count);
        EXPECT_GT(count, 0);
        for (int i = 0; i < count; ++i) {
            const EGLDisplay display = eglGetPlatformDisplay(EGL_PLATFORM_DEVICE_EXT, devices[i], attributes);
            eglInitialize(display, nullptr, nullptr);
            eglTerminate(display);
        }
    };
    const EGLAttrib none = EGL_NONE;
    it.run("set(f, 'Renderer', 'OpenGL')");
    EXPECT_TRUE(isNear(drawn("pane(0, 'r', 0.5)").at(50, 50), {1, 0.5, 0.5}));
    // The third round repeats the attributes of the second, so a display is ended again after
    // figures were redrawn in between.
    for (const EGLAttrib* attributes : {static_cast<const EGLAttrib*>(nullptr), &none, &none}) {
        endEgl(attributes);
        // A smaller figure comes first. What it gets from the driver is not mistaken for what the other one had.
        it.run("small = figure('Renderer', 'OpenGL', 'Position', [10 10 50 50]); pane(0, 'g', 0.5); drawnow");
        // Half red over blue gives 0.5, 0, 0.5. The pixel at 90, 90 lies outside a picture of 50
        // by 50.
        EXPECT_TRUE(isNear(drawn("set(f, 'Color', 'b')").at(90, 90), {0.5, 0, 0.5}));
        it.run("delete(small); set(f, 'Color', 'w')");
    }
}

}  // namespace
