// Lookup of the records of figures and their windows, and access to their fields.
#include "figure/window/native_record.h"

#include <utility>

#include "bridges/dictionary_bridge.h"
#include "figure/window/java_frame.h"
#include "figure/window/resize_proxy.h"

namespace {

void keepCopy(WinRec* window, std::unique_ptr<UI_EventRecord> FigureWinClsData::*slot, UI_EventRecord* event) {
    if (FigureWinClsData* data = figureWindowData(window)) (data->*slot).reset(wm_copy_event(window, event));
}
UI_EventRecord* kept(WinRec* window, std::unique_ptr<UI_EventRecord> FigureWinClsData::*slot) {
    const FigureWinClsData* data = figureWindowData(window);
    return data ? (data->*slot).get() : nullptr;
}

}  // namespace

FigureNativeRecord::~FigureNativeRecord() {
    for (QBListener* listener : {destroyedListener, childAddedListener, childRemovedListener})
        qbdDeleteListener(listener);
}
void freeFigureNativeRecord(FigureNativeRecord* record) { delete record; }

FigureWinClsData::FigureWinClsData() : colorTable(create_ColortablePtr()) {}
FigureWinClsData::~FigureWinClsData() { destroy_ColortablePtr(colorTable); }

// Records
FigureNativeRecord* figureNativeRecord(const GObject_tag* figure) {
    const FigureData* data = figureData(figure);
    return data ? data->native.get() : nullptr;
}
FigureNativeRecord* lookupFigureRecord(double handle) {
    return figureNativeRecord(static_cast<GObject_tag*>(handle2pointer(handle)));
}
FigureWinClsData* figureWindowData(WinRec* window) {
    return window && gwr_ObjectClass(window) == WINOBJ_FIGURE ? static_cast<FigureWinClsData*>(gwr_winClsData(window))
                                                              : nullptr;
}

WinRec_tag* gf_window(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? record->window : nullptr;
}
void sf_window(GObject_tag* figure, WinRec* window) {
    if (FigureNativeRecord* record = figureNativeRecord(figure)) record->window = window;
}
GObject_tag* win_to_figure(WinRec_tag* window) {
    const FigureWinClsData* data = figureWindowData(window);
    return data ? data->figure : nullptr;
}
Colortable_tag* win_get_ColortablePtr(WinRec* window) {
    const FigureWinClsData* data = figureWindowData(window);
    return data ? data->colorTable : nullptr;
}
Colortable_tag* figure_get_ColortablePtr(GObject_tag* figure) { return win_get_ColortablePtr(gf_window(figure)); }

// Colours
const Color_tag* gf_BlackColor(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? record->black.get() : nullptr;
}
const Color_tag* gf_WhiteColor(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? record->white.get() : nullptr;
}
const Color_tag* gf_FigureColorEntry(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? record->figureColor.get() : nullptr;
}

// The full crosshair
const Point* gf_CrosshairPoint(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? &record->crosshairPoint : nullptr;
}
void sf_CrosshairPoint(GObject_tag* figure, Point point) {
    if (FigureNativeRecord* record = figureNativeRecord(figure)) record->crosshairPoint = point;
}
const Color_tag* gf_ContrastColor(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? record->contrastColor : nullptr;
}
void sf_ContrastColor(GObject_tag* figure, const Color_tag* color) {
    if (FigureNativeRecord* record = figureNativeRecord(figure)) record->contrastColor = color;
}
Color_tag* gf_ExtraFixedColor(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? record->extraFixedColor.get() : nullptr;
}
void sf_ExtraFixedColor(GObject_tag* figure, ColorPtr color) {
    if (FigureNativeRecord* record = figureNativeRecord(figure)) record->extraFixedColor = std::move(color);
}

// Drawing
const zkrect* gf_last_rendered_pos(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? &record->lastRenderedPosition : nullptr;
}
ClipRegion* gf_InvalidRegion(GObject_tag* figure) {
    const FigureWinClsData* data = figureWindowData(figure);
    return data ? data->invalidRegion : nullptr;
}
void sf_InvalidRegion(GObject_tag* figure, ClipRegion* region) {
    if (FigureWinClsData* data = figureWindowData(figure)) data->invalidRegion = region;
}

// The render engine, and the counts that its choice depends on
RenderEngine_tag* gf_WindowRenderEngine(GObject_tag* figure) {
    const FigureWinClsData* data = figureWindowData(figure);
    return data ? data->renderEngine : nullptr;
}
void sf_WindowRenderEngine(GObject_tag* figure, RenderEngine_tag* engine) {
    FigureWinClsData* data = figureWindowData(figure);
    if (!data) return;
    data->renderEngine = engine;
    if (GraphicsContextObject* context = gwr_GraphicsContextObject(gf_window(figure))) context->setRenderEngine(engine);
}
EngineState gf_RenderEngineState(GObject_tag* figure) {
    const FigureWinClsData* data = figureWindowData(figure);
    return data ? data->engineState : EngineState::none;
}
void sf_RenderEngineState(GObject_tag* figure, EngineState state) {
    if (FigureWinClsData* data = figureWindowData(figure)) data->engineState = state;
}
void sf_LightsInUse(GObject_tag* figure, int count) {
    if (FigureWinClsData* data = figureWindowData(figure)) data->lightsInUse = count;
}
void sf_nTrueColorDescendants(GObject_tag* figure, int count) {
    if (FigureWinClsData* data = figureWindowData(figure)) data->trueColorDescendants = count;
}
int gf_nTrueColorDescendants(GObject_tag* figure) {
    const FigureWinClsData* data = figureWindowData(figure);
    return data ? data->trueColorDescendants : 0;
}

// Events of the click whose callbacks run
void sf_SavedDownEvent(WinRec* window, UI_EventRecord* event) { keepCopy(window, &FigureWinClsData::savedDown, event); }
void sf_SavedPressEvent(WinRec* window, UI_EventRecord* event) {
    keepCopy(window, &FigureWinClsData::savedPress, event);
}
void sf_SavedReleaseEvent(WinRec* window, UI_EventRecord* event) {
    keepCopy(window, &FigureWinClsData::savedRelease, event);
}
UI_EventRecord* win_get_SavedDownEvent(WinRec* window) { return kept(window, &FigureWinClsData::savedDown); }
UI_EventRecord* win_get_SavedPressEvent(WinRec* window) { return kept(window, &FigureWinClsData::savedPress); }
UI_EventRecord* win_get_SavedReleaseEvent(WinRec* window) { return kept(window, &FigureWinClsData::savedRelease); }
