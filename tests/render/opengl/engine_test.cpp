// When the OpenGL engine is chosen, that it agrees with the Z-buffer, and what it survives.
#include "include/figures.h"
#include "include/render_buffer.h"
#include "include/render_engine.h"
#include "include/value_conversions.h"
#include "tests/render/opengl/opengl_fixture.h"
#include "tests/support/script_listener.h"

namespace {

using OpenGLEngine = OpenGLFigure;

// Counts the pixels of `a` that are more than 3 of 255 away from everything within a pixel of them in `b`.
int strayPixels(const HostPicture& a, const HostPicture& b) {
    // Works in one direction: a line missing in `a` stays unnoticed, since the neighbors in `b`
    // span both colors. Callers therefore add the count with the pictures swapped. Both must have
    // the same size.
    int count = 0;
    for (int y = 1; y + 1 < a.height; ++y)
        for (int x = 1; x + 1 < a.width; ++x) {
            // A channel may lie anywhere between the least and the greatest of its nine neighbors:
            // with 100 and 200 there, 97 to 203 pass. So edges may shift by a pixel or be
            // smoothed.
            bool strays = false;
            for (int i = 0; i < 3; ++i) {
                int low = 255, high = 0;
                for (int k = 0; k < 9; ++k) {
                    const int other = channelOf(b.at(x + k % 3 - 1, y + k / 3 - 1), i);
                    low = std::min(low, other);
                    high = std::max(high, other);
                }
                strays |= channelOf(a.at(x, y), i) < low - 3 || channelOf(a.at(x, y), i) > high + 3;
            }
            count += strays;
        }
    return count;
}

// The steps build on each other: one surface and one light are changed, and the renderer that the
// figure picks is read after the drawing.
TEST_F(OpenGLEngine, IsChosenOnlyForWhatIsTransparent) {
    const auto rendererAfter = [&](const char* script) { return drawn(script), it.value("get(f, 'Renderer')"); };
    EXPECT_EQ(rendererAfter("s = pane(0, 'r', 1); light"), "'zbuffer'");
    EXPECT_EQ(rendererAfter("set(s, 'FaceAlpha', 0.5)"), "'OpenGL'");
    // The figure picked OpenGL by itself, so the mode is still automatic and later steps may
    // change the renderer again.
    EXPECT_EQ(it.value("{get(f, 'RendererMode') feature('UseMesaSoftwareOpenGL')}"),
              getenv("TEST_SOFTWARE_OPENGL") ? "{'auto' 1}" : "{'auto' 0}");
    EXPECT_EQ(rendererAfter("feature('OpenGLMode', 0); set(s, 'FaceAlpha', 0.4)"), "'zbuffer'");
    // In this mode the figure stays with the Z-buffer and gives advice instead. It draws twice
    // with transparency, yet one warning is expected.
    EXPECT_EQ(rendererAfter("feature('OpenGLMode', 1); set(s, 'FaceAlpha', 0.3); drawnow; set(s, 'FaceAlpha', 0.2)"),
              "'zbuffer'");
    const std::vector<HostError> advice = {{"ZEVRA:qv:ndm_figure:OpenGLRenderingAdvised",
                                            "OpenGL rendering is advised. For more info type 'help opengl'"}};
    // Fetched here also because TearDown() fails on warnings that are left.
    EXPECT_EQ(it.takeWarnings(), advice);
    EXPECT_EQ(rendererAfter("feature('OpenGLMode', 2); set(s, 'FaceAlpha', 0.1)"), "'OpenGL'");
    // With the surface hidden nothing needs depths, even though the light is still there.
    EXPECT_EQ(rendererAfter("set(s, 'Visible', 'off')"), "'painters'");
}

// Draws 26 scenes with both renderers: six of lines, markers, text and edges, and five ways of
// coloring a hill under four kinds of lighting.
TEST_F(OpenGLEngine, AgreesWithTheZBuffer) {
    it.run(
        "set(f, 'Position', [10 10 300 300]); z = [0 0.2 0; 0.1 0.5 0.2; 0 0.1 -0.3]; rgb = reshape(0:26, 3, 3, 3) / "
        "26;"
        "hill = @(c) surface([0.1 0.5 0.9], [0.1 0.5 0.9], z, c, 'EdgeColor', 'none');");
    std::vector<std::string> scenes = {
        "line([0.1 0.9 0.5], [0.1 0.3 0.9], 'Color', 'r'); line([0.1 0.9], [0.7 0.7], 'Color', 'b', 'LineWidth', 3)",
        "line([0.1 0.9 0.5 0.1], [0.1 0.3 0.9 0.4], 'Color', 'r', 'LineStyle', '-.')",
        "line([0.2 0.5], [0.2 0.5], 'Color', 'r', 'LineStyle', 'none', 'Marker', 'o', 'MarkerFaceColor', 'g');"
        "line(0.5, 0.5, 'Color', 'b', 'Marker', 'o', 'MarkerSize', 180, 'LineWidth', 3); line(0.8, 0.2, 'Color', 'k', "
        "'Marker', '.')",
        "text(0.2, 0.5, 'Glass', 'Color', 'k', 'FontSize', 30)",
        "set(hill(z), 'EdgeColor', 'k', 'FaceColor', 'y')",
        "set(hill(z), 'EdgeColor', 'interp', 'FaceColor', 'none')",
    };
    // Each text starts with the call that makes the hill, so that its handle becomes the first
    // argument of the set() around it.
    for (const char* colors :
         {"hill(z), 'FaceColor', 'flat'", "hill(z), 'FaceColor', 'interp'", "hill(rgb), 'FaceColor', 'interp'",
          "hill(rgb), 'FaceColor', 'texturemap'", "hill(z), 'FaceColor', 'c', 'BackFaceLighting', 'unlit'"})
        for (const char* lighting : {"none", "flat", "gouraud", "phong"})
            scenes.push_back(
                std::string("set(") + colors + ", 'FaceLighting', '" + lighting +
                "', 'SpecularColorReflectance', 0.5);"
                "light('Position', [1 0 2]); light('Style', 'local', 'Position', [0 1 1], 'Color', [0.4 0.2 0])");
    for (const std::string& scene : scenes) {
        const HostPicture expected = drawn("delete(get(a, 'Children')); set(f, 'Renderer', 'zbuffer');" + scene);
        // Only the renderer changes between the pictures, the objects are the same ones.
        const HostPicture got = drawn("set(f, 'Renderer', 'OpenGL')");
        // If the figure had fallen back to the Z-buffer, the comparison would be of that renderer
        // with itself and would prove nothing.
        ASSERT_EQ(it.value("get(f, 'Renderer')"), "'OpenGL'");
        // More than 300 pixels must be drawn on, so that two empty pictures do not count as
        // agreement.
        EXPECT_LT(expected.count(0xffffff), 300 * 300 - 300) << scene;
        EXPECT_LE(strayPixels(got, expected) + strayPixels(expected, got), 10) << scene;
    }
}

// The corners behind the camera have no place on the screen, so no axis may be drawn to them.
TEST_F(OpenGLEngine, AgreesWithTheZBufferWhenTheCameraIsInsideTheBox) {
    // The camera looks from x = -2.5 towards larger x and slightly towards smaller y, so the
    // corners at x = -3, y = 3 are the ones behind it.
    it.run(
        "set(f, 'Position', [10 10 300 300]); set(a, 'Visible', 'on', 'XColor', 'k', 'YColor', 'k', 'ZColor', 'k',"
        "'XLim', [-3 3], 'YLim', [-3 3], 'ZLim', [-2 2], 'Projection', 'perspective', 'CameraViewAngle', 60,"
        "'CameraPosition', [-2.5 0.5 0.5], 'CameraTarget', [0 0 0.4], 'CameraUpVector', [0 0 1]);");
    const HostPicture expected = drawn("set(f, 'Renderer', 'zbuffer')"), got = drawn("set(f, 'Renderer', 'OpenGL')");
    EXPECT_LE(strayPixels(got, expected) + strayPixels(expected, got), 10);
}

// The second figure is drawn between two frames of the first, with another size and background.
TEST_F(OpenGLEngine, KeepsTheFramesOfTwoFiguresApart) {
    it.run(
        "pane(0, 'r', 0.5); g = figure('Position', [200 10 60 40], 'Color', 'k');"
        "axes('Position', [0 0 1 1], 'Visible', 'off'); pane(0, 'g', 0.5); drawnow");
    // The pixel lies outside the former 100 by 100, so it is right only if the frame has grown.
    // Half red over white gives (1, 0.5, 0.5).
    EXPECT_TRUE(isNear(drawn("set(f, 'Position', [10 10 150 120])").at(140, 110), {1, 0.5, 0.5}));
    EXPECT_TRUE(isNear(it.pixels("g").at(30, 20), {0, 0.5, 0}));
}

TEST_F(OpenGLEngine, RefusesAFrameLargerThanTheDriverAllows) {
    drawn("pane(0, 'r', 0.5); data = feature('GetOpenGLData')");
    // The cast holds because the transparent pane has made the figure choose OpenGL.
    auto* engine = static_cast<BufferRenderEngine*>(gf_RenderEngine(Matrix_to_GObject(it.array("f"))));
    RenderBuffer* buffer = engine->buffer();
    buffer->resize(buffer, static_cast<int>(it.number("data.MaxTextureSize")) + 1, 2);
    // A refused size leaves an empty buffer with width 0.
    EXPECT_EQ(buffer->width, 0);
    // The next drawing has to recover from that. There are now two half transparent panes, so the
    // white in green and blue is halved twice, to 0.25.
    EXPECT_TRUE(isNear(drawn("pane(0, 'r', 0.5)").at(50, 50), {1, 0.25, 0.25}));
}

TEST_F(OpenGLEngine, DrawsEveryPartOfATextureOfColormapRows) {
    drawn("set(f, 'Colormap', [1 0 0; 0 0 1]); pane(0, 'r', 0.5)");
    RenderBuffer* buffer =
        static_cast<BufferRenderEngine*>(gf_RenderEngine(Matrix_to_GObject(it.array("f"))))->buffer();
    // Run r starts at texel 2 * r, so texel 100 is the first one of run 50. It gets row 1 of the
    // colormap, blue, and the rest row 0, red.
    std::vector<uint32_t> rows(200, 0);  // 100 runs of two texels
    rows[100] = 1;
    const IndexTexture texture = {rows.data(), 100, 2};
    const double white[] = {1, 1, 1};
    buffer->clearColor(buffer, white);
    for (const double at : {0, 50}) {
        const TriVertex a = {at, 0, 10}, b = {at + 40, 0, 10}, c = {at, 40, 10};
        // All three corners share one texel, which gives the triangle a single color. The half
        // aims at the middle of the texel: `at` = 50 reads run 50, texel 0.
        const TexCoord texel = {0.5, at + 0.5};
        const TriTexCoords coords = {{texel, texel, texel}};
        buffer->drawTriangleTextureIndex(buffer, &a, &b, &c, &coords, &texture);
    }
    buffer->clearDepth(buffer);  // settles the frame
    // The triangles have legs of 40 pixels from x = 0 and x = 50, so the pixels (10, 10) and (60,
    // 10) are well within them.
    EXPECT_EQ(buffer->colorBuffer[10 * buffer->width + 10], 0xff0000u);
    EXPECT_EQ(buffer->colorBuffer[10 * buffer->width + 60], 0x0000ffu);
}

TEST_F(OpenGLEngine, SurvivesListenersThatRunDuringAFrame) {
    for (const char* reaction : {"set(g, 'Renderer', 'zbuffer')", "delete(g)"}) {
        // The new axes have limits that follow the data, unlike those of the fixture, whose ZLim
        // is fixed.
        it.run("g = figure('Renderer', 'OpenGL'); b = axes; s = pane(0, 'r', 0.5); drawnow");
        const ScriptListener listener(Matrix_to_GObject(it.array("b")), "ZLim", reaction);
        // The value 80 forces new z limits, which sets off the listener while the figure is being
        // drawn. The second drawnow then meets a figure that has changed its engine or is gone.
        it.run("set(s, 'ZData', [5 6; 7 80]); drawnow; drawnow");
        // The existence of the figure is asked first, because reading a property of a deleted one
        // would be an error.
        EXPECT_TRUE(it.number("double(ishandle(g))") == 0 || it.value("get(g, 'Renderer')") == "'zbuffer'") << reaction;
    }
}

// In a process of its own, since the display does not come back.
TEST(OpenGLDisplay, MayBeLost) {
    // In this style the test program is started anew for the child, which then has a display
    // server of its own to stop.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto loseDisplay = [] {
        // This test does not use the fixture, so it has to make this setting itself.
        if (getenv("TEST_SOFTWARE_OPENGL")) host().run("feature('UseMesaSoftwareOpenGL', 1);");
        host().run("f = figure; s = surface('FaceAlpha', 0.5); drawnow");
        // Asked before the display goes. Without OpenGL there would be no context to lose, and the
        // exit code tells so.
        const bool wasOpenGL = host().value("get(f, 'Renderer')") == "'OpenGL'";
        server.stop();
        // Whether these report an error does not matter, so the results are ignored. What counts
        // is that the process gets through redrawing, making a new figure and deleting all of
        // them.
        host().errorOf("drawnow; set(s, 'FaceAlpha', 0.3); drawnow");
        host().errorOf("figure; surface('FaceAlpha', 0.5); drawnow");
        host().errorOf("delete(get(0, 'Children')); drawnow");
        // Ends without the destructors of static objects.
        _exit(wasOpenGL ? 0 : 1);
    };
    EXPECT_EXIT(loseDisplay(), testing::ExitedWithCode(0), "");
}

}  // namespace
