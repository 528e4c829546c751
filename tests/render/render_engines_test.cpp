#include <gtest/gtest.h>

#include "include/internal/render_services.h"
#include "tests/render/object_stand_in.h"

namespace {

TEST(RenderEngines, DrawTheirFigure) {
    const struct {
        int type;
        const char* calls;
    } cases[] = {
        {ENGINE_PAINTERS, "visual 0; transform; draw; "},
        {ENGINE_ZBUFFER, "visual 0; transform; draw into buffer; "},
        {ENGINE_NONE, "none; "},
    };
    for (const auto& c : cases) {
        ObjectStandIn figure;
        RenderEngine_tag* engine = RenderEngineCreate(c.type, figure.object());
        ASSERT_NE(engine, nullptr) << c.type;
        EXPECT_EQ(RenderEngineGetType(engine), c.type);
        EXPECT_FALSE(RenderEngineCanRender(figure.object(), c.type, nullptr));
        RenderEngineRender(engine, figure.object());
        EXPECT_EQ(figure.calls, c.calls);
        RenderEngineDestroy(engine);
    }
    RenderEngineDestroy(nullptr);
}

TEST(RenderEngines, TheZBufferKeepsItsBuffer) {
    ObjectStandIn figure;
    // Top, left, bottom and right, which makes the buffer 70 - 20 wide and 40 - 10 high.
    figure.bounds = {10, 20, 40, 70};
    RenderEngine_tag* engine = RenderEngineCreate(ENGINE_ZBUFFER, figure.object());
    EXPECT_EQ(ZBufferRenderEngineGetBuffer(engine), nullptr);
    RenderEngineRender(engine, figure.object());
    RenderBuffer* buffer = ZBufferRenderEngineGetBuffer(engine);
    ASSERT_NE(buffer, nullptr);
    EXPECT_EQ(buffer->width, 50);
    EXPECT_EQ(buffer->height, 30);
    RenderEngineRender(engine, figure.object());
    EXPECT_EQ(ZBufferRenderEngineGetBuffer(engine), buffer);

    buffer->kind = 0;  // unless it is of another kind
    RenderEngineRender(engine, figure.object());
    // The engine may have replaced the old buffer, so the pointer is fetched again.
    buffer = ZBufferRenderEngineGetBuffer(engine);
    EXPECT_EQ(buffer->kind, 3);

    WinRec* other = wr_Create();
    RenderEngineSetWindow(engine, other);
    EXPECT_EQ(buffer->window, other);
    // Goes before the window that its buffer refers to.
    RenderEngineDestroy(engine);
    wr_Destroy(other);
}

TEST(RenderEngines, ComeFromTheirRegistry) {
    ObjectStandIn figure;
    const auto create = [](GObject_tag*) { return new RenderEngine_tag{77}; };
    const auto canRender = [](GObject_tag*, const FigureRenderCensus*) { return true; };
    EXPECT_EQ(RenderEngineCreate(ENGINE_OPENGL, figure.object()), nullptr) << "no plug-in";
    for (int type : {-1, 4, 1 << 30}) {
        RenderEngineRegister(type, create, canRender);
        EXPECT_EQ(RenderEngineCreate(type, figure.object()), nullptr) << type;
        EXPECT_FALSE(RenderEngineCanRender(figure.object(), type, nullptr)) << type;
    }
    RenderEngineRegister(ENGINE_OPENGL, create, canRender);
    RenderEngine_tag* engine = RenderEngineCreate(ENGINE_OPENGL, figure.object());
    // The type comes from the record that create returned, not from the place it was registered
    // at.
    EXPECT_EQ(RenderEngineGetType(engine), 77);
    EXPECT_TRUE(RenderEngineCanRender(figure.object(), ENGINE_OPENGL, nullptr));
    delete engine;
    // Leaves the place empty again, as the first expectation of this test needs it.
    RenderEngineRegister(ENGINE_OPENGL, nullptr, nullptr);
}

}  // namespace
