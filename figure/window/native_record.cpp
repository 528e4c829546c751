// Where the records of figures and their windows are found, and the small questions that others ask of them.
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
GObject_tag* win_to_figure(WinRec_tag* window) {
    const FigureWinClsData* data = figureWindowData(window);
    return data ? data->figure : nullptr;
}
Colortable_tag* figure_get_ColortablePtr(GObject_tag* figure) {
    const FigureWinClsData* data = figureWindowData(figure);
    return data ? data->colorTable : nullptr;
}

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

// Drawing
const zkrect* gf_last_rendered_pos(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? &record->lastRenderedPosition : nullptr;
}
void sf_CrosshairPoint(GObject_tag* figure, Point point) {
    if (FigureNativeRecord* record = figureNativeRecord(figure)) record->crosshairPoint = point;
}
ClipRegion* gf_InvalidRegion(GObject_tag* figure) {
    const FigureWinClsData* data = figureWindowData(figure);
    return data ? data->invalidRegion : nullptr;
}
void sf_InvalidRegion(GObject_tag* figure, ClipRegion* region) {
    if (FigureWinClsData* data = figureWindowData(figure)) data->invalidRegion = region;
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
