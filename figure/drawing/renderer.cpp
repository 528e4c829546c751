// The choice of a figure's render engine, and the change from one to another.
#include "figure/drawing/renderer.h"

#include <utility>

#include "bridges/dictionary_bridge.h"
#include "figure/properties/position.h"
#include "include/internal/render_services.h"
#include "object_model/redraw.h"
#include "object_model/startup/library_startup.h"
#include "render/opengl_loader.h"

using qv::ObjectRef;

namespace {

// With never, OpenGL is not even loaded. With advise, the Z-buffer is used and a warning given
// once. With automatic, OpenGL is used wherever it can render the figure.
enum OpenGLMode { never = 0, advise = 1, automatic = 2 };
int openGLMode = automatic;
bool hasAdvised = false;

void setOpenGLModeFeature(int mode) {
    openGLMode = mode;
    // Choosing advise again makes the warning appear once more.
    if (mode == advise) hasAdvised = false;
}
const qv::SwitchBehaviour modeSwitch("OpenGLMode", setOpenGLModeFeature);
const qv::SwitchBehaviour loadSwitch("OpenGLLoadStatus", nullptr, openGLLoadStatusGateway);

// Painting from back to front costs more the more there is to sort, and cannot blend or light.
bool paintersSuffice(const FigureCensus& census, int zPolyMin) {
    // The fraction is dropped before comparing: with a zPolyMin of 1000, 1000.7 faces still
    // suffice and 1001 do not. True-colour images and controls are subtracted because they do not
    // rule out painters; any other true-colour object does.
    return std::trunc(census.facesToSort()) <= zPolyMin && census.transparentObjects < 1 && census.lightsInUse < 1 &&
           census.trueColorObjects - census.trueColorImagesAndControls < 1;
}

int engineWithDepth(GObject_tag* figure, const FigureRenderCensus& census) {
    // The order matters: with the mode never, the first test fails and no attempt is made to load
    // the engine.
    const bool isAvailable = openGLMode != never && ensureOpenGLEngine(false) && isOpenGLEngineLoaded();
    if (!isAvailable || !RenderEngineCanRender(figure, ENGINE_OPENGL, &census)) return ENGINE_ZBUFFER;
    if (openGLMode == automatic) return ENGINE_OPENGL;
    // The exchange sets the flag while reading it, so only the first figure that gets here warns.
    if (openGLMode == advise && !std::exchange(hasAdvised, true))
        dqWarningMsgIdAndTxt("ZEVRA:qv:ndm_figure:OpenGLRenderingAdvised",
                             "OpenGL rendering is advised. For more info type 'help opengl'");
    return ENGINE_ZBUFFER;
}

// Drawing notifies listeners of new limits and ticks, and these may replace the engine or delete the figure. An engine
// that is still drawing is then destroyed when it has finished.
class EngineAtWork {
public:
    // Each running draw links itself in front of the one it interrupts. The objects live on the
    // call stack, so they are always removed in reverse order.
    explicit EngineAtWork(RenderEngine_tag* engine) : engine_(engine), outer_(innermost_) { innermost_ = this; }
    ~EngineAtWork() {
        // Unlinked before the engine is destroyed, so that includes and retire no longer find this
        // entry.
        innermost_ = outer_;
        if (isRetired_) RenderEngineDestroy(engine_);
    }
    EngineAtWork(const EngineAtWork&) = delete;

    static bool includes(const RenderEngine_tag* engine) {
        for (const EngineAtWork* work = innermost_; work; work = work->outer_)
            if (work->engine_ == engine) return true;
        return false;
    }
    static void retire(RenderEngine_tag* engine) {
        // An engine may be drawing at several nested levels. The mark goes to the outermost, since
        // destroying it when an inner one ends would leave the outer ones with a dead engine.
        EngineAtWork* outermost = nullptr;
        for (EngineAtWork* work = innermost_; work; work = work->outer_)
            if (work->engine_ == engine) outermost = work;
        if (outermost)
            outermost->isRetired_ = true;
        else
            RenderEngineDestroy(engine);
    }

private:
    static inline EngineAtWork* innermost_ = nullptr;
    RenderEngine_tag* engine_;
    EngineAtWork* outer_;
    bool isRetired_ = false;
};

// An OpenGL engine holds on to the window, so it is destroyed before another one is created.
void retireOpenGL(GObject_tag* figure) {
    RenderEngine_tag* engine = gf_WindowRenderEngine(figure);
    if (!engine || RenderEngineGetType(engine) != ENGINE_OPENGL) return;
    GraphicsContextObject* context = gwr_GraphicsContextObject(gf_window(figure));
    // The context gives up the window before the engine goes, except while printing.
    if (context && !wm_GetPrintingFlag(gf_window(figure))) context->releaseEngineWindow();
    EngineAtWork::retire(engine);
    // With the slot emptied, setFigureRenderEngine finds no old engine and does not retire this
    // one twice.
    sf_WindowRenderEngine(figure, nullptr);
}

bool hasEngineOfType(GObject_tag* figure, int type) {
    const RenderEngine_tag* engine = gf_RenderEngine(figure);
    return engine && RenderEngineGetType(engine) == type;
}

bool canSwitchEngine(GObject_tag* figure) {
    // The switching state keeps a second change from starting inside the first.
    return figureWindowData(figure) && !qbdIsObjectBeingDeleted(figure) &&
           gf_RenderEngineState(figure) != EngineState::switching;
}

// Returns false if there is no plug-in, or if it has no context to draw with.
bool tryOpenGL(GObject_tag* figure) {
    if (!ensureOpenGLEngine(true) || !isOpenGLEngineLoaded()) return false;
    // A figure that cannot switch at the moment counts as success, so that useRenderer neither
    // warns nor falls back to the Z-buffer.
    return !canSwitchEngine(figure) || setFigureRenderEngine(figure, ENGINE_OPENGL);
}

void useRenderer(GObject_tag* figure, int type) {
    // Also ends the recursion: setFigureRenderEngine installs the engine before it sets the
    // property, so the call from the listener stops here.
    if (hasEngineOfType(figure, type)) return;
    if (type != ENGINE_OPENGL) {
        setFigureRenderEngine(figure, type);
    } else if (!tryOpenGL(figure)) {
        dqWarningMsgIdAndTxt("ZEVRA:qv:ndm_figure:OpenGLNotAvailable", "OpenGL not available. Using ZBuffer");
        set_figure_RendererData(figure, ENGINE_ZBUFFER);  // its listener calls this function again
    }
}

}  // namespace

RenderEngine_tag* gf_RenderEngine(GObject_tag* figure) { return gf_WindowRenderEngine(figure); }
RenderBuffer* gf_RenderBuffer(GObject_tag* figure) {
    return hasEngineOfType(figure, ENGINE_ZBUFFER) ? ZBufferRenderEngineGetBuffer(gf_RenderEngine(figure)) : nullptr;
}

int gf_WinSysBitDataFromRenderBuffer(GObject_tag* figure, WinSysBitData** bits) {
    *bits = nullptr;
    RenderBuffer* buffer = gf_RenderBuffer(figure);
    if (!buffer) {
        // Tells a Z-buffer figure whose engine is not in place from a figure that uses another
        // renderer.
        const bool isExpected = get_figure_CurrentRenderer(figure) == ENGINE_ZBUFFER;
        return static_cast<int>(isExpected ? BitStatus::noBufferYet : BitStatus::notZbuffer);
    }
    zkrect drawable;
    wm_GetDrawableRect(gf_window(figure), &drawable);
    *bits = buffer->makeWinSysBitData(buffer, &drawable);
    return static_cast<int>(*bits ? BitStatus::given : BitStatus::failed);
}

// Choice
int chooseFigureRenderer(GObject_tag* figure, int zPolyMin, DrawnOn target) {
    FigureCensus census(target);
    censusFigureChildren(figure, census);
    if (!paintersSuffice(census, zPolyMin)) return engineWithDepth(figure, census);
    // Painters are needed only for axes, containers or selected controls. With none of these,
    // drawing the background is enough.
    return census.axesAndContainers > 0 || census.selectedControls > 0 ? ENGINE_PAINTERS : ENGINE_NONE;
}

int determineFigureRenderer(GObject_tag* figure, int zPolyMin, DrawnOn target) {
    if (get_figure_RendererMode(figure) == MODE_AUTO) return chooseFigureRenderer(figure, zPolyMin, target);
    FigureCensus census(target);  // taken only to update the window's counts
    censusFigureChildren(figure, census);
    // In manual mode the user's renderer stands, whatever the census has counted.
    return get_figure_CurrentRenderer(figure);
}

int gf_DetermineRenderMode(GObject_tag* figure, int zPolyMin) {
    return determineFigureRenderer(figure, zPolyMin,
                                   wm_GetPrintingFlag(gf_window(figure)) ? DrawnOn::page : DrawnOn::window);
}

// With RendererMode auto, the current renderer is only the last choice, unless it is drawing right now.
bool isBoundToPainters(GObject_tag* figure) {
    return get_figure_CurrentRenderer(figure) == ENGINE_PAINTERS &&
           (get_figure_RendererMode(figure) != MODE_AUTO || EngineAtWork::includes(gf_RenderEngine(figure)));
}

// Change
bool setFigureRenderEngine(GObject_tag* figure, int type) {
    WinRec* window = gf_window(figure);
    if (!canSwitchEngine(figure)) return false;
    // Must precede the creation below. If the old engine was OpenGL, old is null from here on.
    retireOpenGL(figure);
    RenderEngine_tag* const old = gf_WindowRenderEngine(figure);
    sf_RenderEngineState(figure, EngineState::switching);
    RenderEngine_tag* engine = RenderEngineCreate(type, figure);
    if (!engine) {
        // Any old engine other than OpenGL is still installed and goes back to work. An OpenGL one
        // is already gone, so the figure is left without an engine.
        sf_RenderEngineState(figure, old ? EngineState::idle : EngineState::none);
        return false;
    }
    rendererName(type).status = qv::normal;
    sf_WindowRenderEngine(figure, engine);
    RenderEngineSetWindow(engine, window);
    // Retired only after the new engine is in the slot, so the figure never points to a destroyed
    // one. If the old one is drawing, it lives on until that ends.
    if (old) EngineAtWork::retire(old);
    if (type == ENGINE_OPENGL)
        if (GraphicsContextObject* context = gwr_GraphicsContextObject(window)) context->engineInstalled(engine);
    // Has to be idle before the property is set, because renderFigure refuses to draw in any other
    // state.
    sf_RenderEngineState(figure, EngineState::idle);

    const ObjectRef ref(figure);
    set_figure_RendererData(figure, type);
    if (ref) recomputeAxesBelow(figure);  // what an engine cannot draw has no part in the limits
    // The engine was changed, even if a listener has since deleted the figure, so this is still a
    // success.
    if (!ref) return true;
    // Cleared first, so that the call below meets a figure that is not yet marked and the new
    // engine gets a full redraw.
    figure->invalidated = false;
    GO_InvalObject(figure);
    return true;
}

void destroyFigureRenderEngine(GObject_tag* figure) {
    RenderEngine_tag* const old = gf_WindowRenderEngine(figure);
    // The slot is emptied before the engine is retired, so nothing reached from its destruction
    // finds it through the figure.
    sf_WindowRenderEngine(figure, nullptr);
    sf_RenderEngineState(figure, EngineState::none);
    if (old) EngineAtWork::retire(old);
}

void updateFigureRenderer(GObject_tag* figure) {
    WinRec* window = gf_window(figure);
    if (!window || get_figure_UseQV2(figure)) return;
    useRenderer(figure, gf_DetermineRenderMode(figure, wm_GetZPolyMin(window)));
}

void renderFigure(GObject_tag* figure) {
    RenderEngine_tag* engine = gf_WindowRenderEngine(figure);
    // Nothing is drawn while an engine is being switched.
    if (!engine || gf_RenderEngineState(figure) != EngineState::idle) return;
    // From here until the return, a listener that replaces the engine only marks it for
    // destruction.
    const EngineAtWork work(engine);
    RenderEngineRender(engine, figure);
}

void prepareRenderEngineHook(WinRec* window) {
    GObject_tag* figure = win_to_figure(window);
    if (RenderEngine_tag* engine = gf_RenderEngine(figure)) RenderEnginePrepare(engine, figure);
}

// Properties
void onRendererSet(GObject_tag* figure) {
    if (gf_window(figure) && !get_figure_UseQV2(figure)) useRenderer(figure, get_figure_CurrentRenderer(figure));
}

void onRendererModeSet(GObject_tag* figure) {
    WinRec* window = gf_window(figure);
    if (!window || get_figure_UseQV2(figure) || get_figure_RendererMode(figure) != MODE_AUTO) return;
    // Sets only the property; the change of engine follows from its listener.
    set_figure_RendererData(figure, gf_DetermineRenderMode(figure, wm_GetZPolyMin(window)));
}
