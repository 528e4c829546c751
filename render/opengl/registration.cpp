// The entry point of the OpenGL plug-in: its engine, when that should be chosen, and its feature switches.
#include "include/render_engine.h"
#include "platform/core/core.h"
#include "render/opengl/canvas.h"

namespace qv::opengl {
namespace {

class OpenGLRenderEngine : public BufferRenderEngine {
public:
    explicit OpenGLRenderEngine(GObject_tag* figure) : BufferRenderEngine(ENGINE_OPENGL, figure) {}

private:
    RenderBuffer* makeBuffer(int32_t, int32_t, Colortable_tag* table) override { return createOpenGLBuffer(table); }
};

RenderEngine_tag* createEngine(GObject_tag* figure) { return driver() ? new OpenGLRenderEngine(figure) : nullptr; }

// The Z-buffer draws opaque scenes faster than a software driver does.
bool canRender(GObject_tag*, const FigureRenderCensus* census) {
    constexpr int64_t manyPrimitives = 100'000;  // an estimate: no hardware driver has been measured
    if (!driver()) return false;
    const int64_t primitives = int64_t{census->flatPrimitives} + census->interpolatedPrimitives;
    return census->transparentObjects > 0 || (primitives > manyPrimitives && !driver()->isSoftware);
}

void getOpenGLData(int, dqArray_tag** plhs, int, dqArray_tag**) {
    const Driver found = driver() ? *driver() : Driver{};
    plhs[0] = dqMakeStruct(1, 1, 0, nullptr);
    dqPutInField(plhs[0], 0, "Vendor", dqMakeText(found.vendor.c_str()));
    dqPutInField(plhs[0], 0, "Renderer", dqMakeText(found.renderer.c_str()));
    dqPutInField(plhs[0], 0, "Version", dqMakeText(found.version.c_str()));
    dqPutInField(plhs[0], 0, "MaxTextureSize", dqMakeDouble(found.maxTextureSize));
}

}  // namespace
}  // namespace qv::opengl

// The context is made later, when it is first needed.
extern "C" QV_EXPORT void GLRenderEngineRegister() {
    RenderEngineRegister(ENGINE_OPENGL, qv::opengl::createEngine, qv::opengl::canRender);
    svRegisterFeature("OpenGLVerbose", 0, nullptr, nullptr);
    svRegisterFeature("GetOpenGLData", 0, nullptr, qv::opengl::getOpenGLData);
}
