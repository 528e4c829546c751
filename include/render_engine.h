// Render engines: each figure holds one, and has it draw the figure's window. Everybody but the engines
// themselves holds an engine as a RenderEngine_tag* and uses the functions; a plug-in derives from
// RenderEngineBase and registers.
#pragma once

#include <cstddef>
#include <cstdint>

#include "include/export.h"
#include "platform/window/window_types.h"

struct Colortable_tag;
struct GObject_tag;
struct RenderBuffer;

// Also the values of the figure's Renderer property.
enum RenderEngineType { ENGINE_PAINTERS = 0, ENGINE_ZBUFFER = 1, ENGINE_OPENGL = 2, ENGINE_NONE = 3 };

struct RenderEngine_tag {
    int32_t type;
};

class QV_EXPORT RenderEngineBase : public RenderEngine_tag {
public:
    // Declared in this order: plug-ins are built against it.
    virtual ~RenderEngineBase() = default;
    virtual void render(GObject_tag* figure) = 0;
    virtual void prepare(GObject_tag*) {}
    virtual void printInfo() {}
    virtual void* getInfoStruct() { return nullptr; }
    virtual void setWindow(WinRec_tag*) {}

    static void* operator new(size_t size);  // from the host's allocator, zero-filled
    static void operator delete(void* engine);
};

// An engine that has the figure's objects draw into a render buffer, which it owns.
class QV_EXPORT BufferRenderEngine : public RenderEngineBase {
public:
    BufferRenderEngine(RenderEngineType, GObject_tag* figure);
    ~BufferRenderEngine() override;
    void render(GObject_tag* figure) override;
    void setWindow(WinRec_tag*) override;
    RenderBuffer* buffer() const { return buffer_; }  // null before the first frame

private:
    virtual RenderBuffer* makeBuffer(int32_t width, int32_t height, Colortable_tag*) = 0;  // null after a warning
    RenderBuffer* buffer_ = nullptr;
};

// What is in a figure, counted for the choice. Engines that plug in read it, in this order.
struct FigureRenderCensus {
    int32_t axesAndContainers = 0;
    int32_t flatPrimitives = 0;          // of patches and surfaces, where depth has to be sorted
    int32_t lightsInUse = 0;             // visible lights of axes with something lit
    int32_t interpolatedPrimitives = 0;  // the same with interpolated or textured faces, or interpolated edges
    int32_t trueColorObjects = 0;
    int32_t transparentObjects = 0;
    int32_t trueColorImagesAndControls = 0;
    int32_t markerPrimitives = 0;
    int32_t patches = 0;
    int32_t surfaces = 0;
    int32_t images = 0;
    int32_t largestFace = 0;  // vertices per face, of all patches so far
    int32_t textureMapped = 0;
    int32_t controls = 0;
    int32_t selectedControls = 0;  // and containers, while they show that
    int32_t pushTools = 0;
    int32_t toggleTools = 0;
    int32_t logAxes = 0;  // one for each of X, Y and Z
    int32_t phongLit = 0;
};

using RenderEngineCreator = RenderEngine_tag*(GObject_tag* figure);
using RenderEngineCapability = bool(GObject_tag* figure, const FigureRenderCensus* census);

// The later registration of a type wins; types without a row are ignored.
QV_EXPORT void RenderEngineRegister(int type, RenderEngineCreator* create, RenderEngineCapability* canRender);

QV_EXPORT bool OKToUseOpenGLOnMac(GObject_tag*);  // always true on this platform
