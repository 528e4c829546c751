// The built-in render engines, and the registry through which a plug-in adds its own.

#include <iterator>
#include <new>

#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "object_model/redraw.h"
#include "render/opengl_loader.h"
#include "render/zbuffer/buffer_slots.h"

// Derived engines inherit this pair, so createEngine allocates through it and RenderEngineDestroy
// has to release through its counterpart.
void* RenderEngineBase::operator new(size_t size) { return utOutOfMemoryCheck(utCalloc(1, size)); }
void RenderEngineBase::operator delete(void* engine) { utFree(engine); }

namespace {

// The cast is unchecked: each handle, also one made by a plug-in, must point to an object derived
// from RenderEngineBase.
RenderEngineBase* engineOf(RenderEngine_tag* handle) { return static_cast<RenderEngineBase*>(handle); }

void useSoftwareDrawing(GObject_tag* figure) {
    if (GraphicsContextObject* context = gwr_GraphicsContextObject(gf_window(figure))) context->setSoftwareDrawing(1);
}

// Updates every axes. Returns false if a listener has deleted the figure meanwhile.
bool transformFigure(GObject_tag* figure) {
    // The window is fetched first because the figure may be gone after the update. The comparison
    // then uses the figure's address without reading the figure.
    WinRec* window = gf_window(figure);
    GO_GetTransformedData(figure, 0, nullptr);
    return win_to_figure(window) == figure;
}

// Draws the objects straight to the window with offscreen drawing switched on, and so has no
// render buffer to keep.
class PaintersRenderEngine : public RenderEngineBase {
public:
    explicit PaintersRenderEngine(GObject_tag* figure) {
        type = ENGINE_PAINTERS;
        FigureSetVisualAutoMode(figure, 0);
        useSoftwareDrawing(figure);
        wm_EnableOffscreenDrawing(gf_window(figure), true);
    }

    void render(GObject_tag* figure) override {
        if (transformFigure(figure)) GO_DrawObject(figure, 1, nullptr, nullptr);
    }
};

class ZBufferRenderEngine : public BufferRenderEngine {
public:
    explicit ZBufferRenderEngine(GObject_tag* figure) : BufferRenderEngine(ENGINE_ZBUFFER, figure) {}

private:
    // Called by the base class when it holds no buffer. A null result makes it skip the frame.
    RenderBuffer* makeBuffer(int32_t width, int32_t height, Colortable_tag* table) override {
        return RenderBufferCreate(width, height, table);
    }
};

// Leaves the visual mode and offscreen drawing of the window as they are, and does not transform
// the figure itself.
class NoneRenderEngine : public RenderEngineBase {
public:
    explicit NoneRenderEngine(GObject_tag* figure) {
        type = ENGINE_NONE;
        useSoftwareDrawing(figure);
    }
    void render(GObject_tag* figure) override { figureRenderNone(figure); }
};

// Gives each constructor the form of a plain function, so that its address can stand in the table.
template <class Engine>
RenderEngine_tag* createEngine(GObject_tag* figure) {
    return new Engine(figure);
}

// A null create means that the type has no engine at present; a null canRender makes
// RenderEngineCanRender answer false.
struct RenderEngineTableEntry {
    RenderEngineCreator* create;
    RenderEngineCapability* canRender;
};
// Indexed by RenderEngineType. The OpenGL plug-in fills in its row when it is loaded.
RenderEngineTableEntry engines[] = {
    {createEngine<PaintersRenderEngine>, nullptr},
    {createEngine<ZBufferRenderEngine>, nullptr},
    {nullptr, nullptr},
    {createEngine<NoneRenderEngine>, nullptr},
};

// With four rows, types 0 to 3 are found and any other gives null.
RenderEngineTableEntry* findEngine(int type) {
    return type >= 0 && type < static_cast<int>(std::size(engines)) ? &engines[type] : nullptr;
}

// The rows must keep the order of the types, because rendererName uses the type as an index.
utEnumEntry rendererEntries[] = {
    {"painters", ENGINE_PAINTERS, 0, nullptr, nullptr},
    {"zbuffer", ENGINE_ZBUFFER, 0, nullptr, nullptr},
    {"OpenGL", ENGINE_OPENGL, 0, nullptr, nullptr},
    {"None", ENGINE_NONE, 0, nullptr, nullptr},
};

}  // namespace

utEnumTable rendererNames = {std::size(rendererEntries), rendererEntries, nullptr};
// There is no range check here, unlike in findEngine, so the type must be valid.
utEnumEntry& rendererName(int type) { return rendererEntries[type]; }

// Offscreen drawing is switched off, as the frame is put together in the render buffer.
BufferRenderEngine::BufferRenderEngine(RenderEngineType engineType, GObject_tag* figure) {
    type = engineType;
    FigureSetVisualAutoMode(figure, 0);
    useSoftwareDrawing(figure);
    wm_EnableOffscreenDrawing(gf_window(figure), false);
}

BufferRenderEngine::~BufferRenderEngine() {
    if (buffer_) buffer_->destroy(buffer_);
}

// The buffer is kept between frames; the figure's ZBufferRenderer method resizes it for each frame.
void BufferRenderEngine::render(GObject_tag* figure) {
    // A buffer of another kind is not converted but destroyed, and a new one is made below in the
    // same call.
    if (buffer_ && buffer_->kind != qv::zbuffer::trueColorWithDepth) {
        buffer_->destroy(buffer_);
        buffer_ = nullptr;
    }
    if (!buffer_) {
        const zkrect* bounds = &figure->bounds;
        // The size comes from the figure's bounds: left 10 and right 650 give a width of 640.
        buffer_ =
            makeBuffer(bounds->right - bounds->left, bounds->bottom - bounds->top, figure_get_ColortablePtr(figure));
        if (!buffer_) return;  // a warning has been issued; the next frame tries again
        buffer_->window = gf_window(figure);
    }
    // The transformation may run listeners, so the figure must not be touched again unless it
    // returns true.
    if (transformFigure(figure)) GO_ZBufferRenderObject(figure, nullptr, buffer_);
}

// Without a buffer there is nothing to update, since render takes the window from the figure when
// it makes one.
void BufferRenderEngine::setWindow(WinRec_tag* window) {
    if (buffer_) buffer_->window = window;
}

// Replaces both functions of the row together, so an earlier registration is lost. A type outside
// the table is ignored.
void RenderEngineRegister(int type, RenderEngineCreator* create, RenderEngineCapability* canRender) {
    if (RenderEngineTableEntry* engine = findEngine(type)) *engine = {create, canRender};
}

RenderEngine_tag* RenderEngineCreate(int type, GObject_tag* figure) {
    RenderEngineTableEntry* engine = findEngine(type);
    // OpenGL is loaded only when first asked for. The pointer leads into the table itself, so the
    // creator registered during loading is visible in the next line.
    if (type == ENGINE_OPENGL && !engine->create && !ensureOpenGLEngine(true)) return nullptr;
    return engine && engine->create ? engine->create(figure) : nullptr;
}

// False also covers an engine that has no test, as the built-in ones do; it does not mean that
// RenderEngineCreate would fail.
bool RenderEngineCanRender(GObject_tag* figure, int type, const FigureRenderCensus* census) {
    const RenderEngineTableEntry* engine = findEngine(type);
    return engine && engine->canRender && engine->canRender(figure, census);
}

void RenderEngineRender(RenderEngine_tag* engine, GObject_tag* figure) { engineOf(engine)->render(figure); }
void RenderEnginePrepare(RenderEngine_tag* engine, GObject_tag* object) { engineOf(engine)->prepare(object); }
void RenderEngineSetWindow(RenderEngine_tag* engine, WinRec_tag* window) { engineOf(engine)->setWindow(window); }
int RenderEngineGetType(const RenderEngine_tag* engine) { return engine->type; }
// A null engine is allowed: the cast keeps it null and delete ignores it.
void RenderEngineDestroy(RenderEngine_tag* engine) { delete engineOf(engine); }

// Only for engines of type ENGINE_ZBUFFER, because the cast does not check the type.
RenderBuffer* ZBufferRenderEngineGetBuffer(RenderEngine_tag* engine) {
    return static_cast<ZBufferRenderEngine*>(engineOf(engine))->buffer();
}
