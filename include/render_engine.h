// Render engines: each figure holds one, and has it draw the figure's window. Everybody but the engines
// themselves holds an engine as a RenderEngine_tag* and uses the functions; a plug-in derives from
// RenderEngineBase and registers.
#pragma once

#include <cstddef>
#include <cstdint>

#include "include/export.h"
#include "platform/window/window_types.h"

struct GObject_tag;
struct FigureRenderCensus;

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

using RenderEngineCreator = RenderEngine_tag*(GObject_tag* figure);
using RenderEngineCapability = bool(GObject_tag* figure, const FigureRenderCensus* census);

// The later registration of a type wins; types without a row are ignored.
QV_EXPORT void RenderEngineRegister(int type, RenderEngineCreator* create, RenderEngineCapability* canRender);
