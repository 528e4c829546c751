// The two records that tie a figure to its window. The figure's record lives from the moment the figure becomes a child
// of the root until it is deleted. The window's record lives as long as the window, which can be recreated at any time.
//
// The window layer reports every change of a window's rectangle when events are handled, also without a display and
// also for changes that the figure asked for. Those take effect in the figure's positions and axes at once.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "figure/figure_data.h"
#include "include/figures.h"
#include "platform/java/bridge.h"

class TextEditView;
namespace qv {
class FigureResizeProxy;
}

// The figure's side. The counters are raised by the guards of guards.h.
struct FigureNativeRecord {
    FigureNativeRecord() = default;
    FigureNativeRecord(const FigureNativeRecord&) = delete;
    ~FigureNativeRecord();

    WinRec* window = nullptr;
    std::unique_ptr<xzjObject, qv::Releaser<xzjDeleteGlobalRef>> javaFrame;  // null for a native window

    // Fixed colours of the window's colour table
    ColorPtr black, white;
    ColorPtr figureColor;  // null: Color is none

    // The full crosshair, as it was drawn last: input/crosshair_pointer.cpp
    Point crosshairPoint{-1, -1};
    const Color_tag* contrastColor = nullptr;  // black or white
    ColorPtr extraFixedColor;                  // the background that it was drawn against; a fixed colour, too

    zkrect lastRenderedPosition{};     // the drawable rectangle at the last Transform
    bool exposePendingAtHide = false;  // taken when Visible is about to change

    // Work for the next commit
    bool paletteChangePending = false;
    bool menuRebuildDeferred = false;
    double pendingEditText = -1;  // handle of a text whose edit box is to be opened again; -1: none

    std::optional<bool> menuUpdatesAllowed;  // until it is set, a native window allows them and a Java frame does not
    bool customPointerBuilt = false;
    std::optional<std::vector<qv::ObjectRef>> toolBarObjects,
        menuBarObjects;  // the built-in bars, while they are shown

    // Window events under way
    int resizeEvents = 0;                      // > 0: ResizeEvent or ResizeEventInternal is being sent
    int resizeFcns = 0;                        // > 0: ResizeFcn runs
    int positionSets = 0;                      // > 0: the library takes over a rectangle that the window reported
    bool positionSetFlag = false;              // and callbacks are due for it
    bool positionChangedDuringResize = false;  // by the callbacks, which then do not run for the report of it
    bool closeRequestRunning = false;
    int exposes = 0;      // > 0: the expose hook runs
    int exposeHolds = 0;  // > 0: exposes are postponed
    bool exposeRequestedWhileHeld = false;

    QBListener *destroyedListener = nullptr, *childAddedListener = nullptr, *childRemovedListener = nullptr;
};

enum class EngineState { none = -1, switching = 0, idle = 1 };

// The window's side: its class data.
struct FigureWinClsData {
    FigureWinClsData();
    FigureWinClsData(const FigureWinClsData&) = delete;
    ~FigureWinClsData();

    GObject_tag* figure = nullptr;  // null once the figure is being deleted
    Colortable_tag* colorTable;
    ClipRegion* invalidRegion = nullptr;  // to be repainted by the next draw; null: nothing
    std::unique_ptr<UI_EventRecord> savedDown, savedPress, savedRelease;  // of the click whose callbacks run

    std::unique_ptr<qv::FigureResizeProxy> resizeProxy;
    std::unique_ptr<TextEditView> textEditView;  // of a Java frame, from its first edit on

    RenderEngine_tag* renderEngine = nullptr;
    EngineState engineState = EngineState::none;
    int trueColorDescendants = 0, lightsInUse = 0;  // as last counted
};

FigureNativeRecord* figureNativeRecord(
    const GObject_tag* figure);  // null before it is under the root, and once it is destroyed
FigureNativeRecord* lookupFigureRecord(double figureHandle);
FigureWinClsData* figureWindowData(WinRec*);  // null for null and for other windows
inline FigureWinClsData* figureWindowData(GObject_tag* figure) { return figureWindowData(gf_window(figure)); }

// Without a record, getters return null and setters do nothing.
void sf_window(GObject_tag* figure, WinRec*);
const Color_tag* gf_FigureColorEntry(GObject_tag* figure);
const Point* gf_CrosshairPoint(GObject_tag* figure);
void sf_CrosshairPoint(GObject_tag* figure, Point);
const Color_tag* gf_ContrastColor(GObject_tag* figure);
void sf_ContrastColor(GObject_tag* figure, const Color_tag* blackOrWhite);
Color_tag* gf_ExtraFixedColor(GObject_tag* figure);
void sf_ExtraFixedColor(GObject_tag* figure, ColorPtr);

// The same without a window
Colortable_tag* win_get_ColortablePtr(WinRec*);
RenderEngine_tag* gf_WindowRenderEngine(GObject_tag* figure);
void sf_WindowRenderEngine(GObject_tag* figure, RenderEngine_tag*);  // also gives it to the window's graphics context
EngineState gf_RenderEngineState(GObject_tag* figure);
void sf_RenderEngineState(GObject_tag* figure, EngineState);
void sf_nTrueColorDescendants(GObject_tag* figure, int count);
void sf_LightsInUse(GObject_tag* figure, int count);

// Copies of window events; null for none
void sf_SavedDownEvent(WinRec*, UI_EventRecord*);
void sf_SavedPressEvent(WinRec*, UI_EventRecord*);
void sf_SavedReleaseEvent(WinRec*, UI_EventRecord*);
UI_EventRecord* win_get_SavedDownEvent(WinRec*);
UI_EventRecord* win_get_SavedPressEvent(WinRec*);
UI_EventRecord* win_get_SavedReleaseEvent(WinRec*);

// In title.cpp
const char* figureWindowTitle(GObject_tag* figure);  // valid until the next call
void updateFigureWindowTitle(GObject_tag* figure);
