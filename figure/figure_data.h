// The private record of a figure: its properties, and what its window and its input keep there.
// Drawing state and the window itself are in window/native_record.h.
#pragma once

#include "include/figures.h"
#include "include/gateways.h"
#include "include/internal/figure_services.h"
#include "include/render_engine.h"
#include "object_model/object_ref.h"
#include "object_model/values/owned_values.h"
#include "object_model/values/units.h"

enum FigureWindowStyle { STYLE_NORMAL = 0, STYLE_MODAL = 1, STYLE_DOCKED = 2 };
enum FigureSelectionType { SELECT_NORMAL = 1, SELECT_OPEN = 2, SELECT_EXTEND = 3, SELECT_ALT = 4 };

// Input events whose listeners are counted, so that an event without listeners need not be built.
enum FigureInputEvent {
    WINDOW_KEY_PRESS_EVENT,
    WINDOW_KEY_RELEASE_EVENT,
    WINDOW_BUTTON_DOWN_EVENT,
    WINDOW_BUTTON_UP_EVENT,
    WINDOW_BUTTON_MOTION_EVENT,
    FIGURE_INPUT_EVENT_COUNT
};

struct FigureNativeRecord;  // what its window needs: window/native_record.h
void freeFigureNativeRecord(FigureNativeRecord*);

struct FigureData {
    // Appearance
    ColorPtr color;                  // null: none
    NumbersPtr colormap, dithermap;  // three columns
    NumbersPtr alphamap;
    NumbersPtr fixedColors;  // three columns: the colours with a place of their own in the colour table
    int dithermapMode = MODE_MANUAL;
    int minColormap = 0;
    bool shareColors = false;
    bool doubleBuffer = false;
    int backingStore = 0;
    int renderer = ENGINE_PAINTERS;  // that the figure draws with
    int rendererMode = MODE_MANUAL;
    int invertHardcopy = 0;

    // Last input
    uint16_t currentCharacter = 0;
    bool hasLeadByte = false;  // its second byte is still to come
    int currentKey = -1;       // index into keyNameTable
    int currentModifier = 0;   // MOD_CONTROL and the other bits of events.h
    int selectionType = SELECT_NORMAL;
    double currentAxes = -1, currentObject = -1;       // handles; -1: none
    int axesChoices = 0;                               // > 0: the first axes is being made current
    double buttonDownObject = 0;                       // that received the last button press
    UnitPos currentPoint{{0, 0, 1, 1}, UNITS_PIXELS};  // only x and y count

    // Callbacks
    CallbackPtr closeRequestFcn, helpFcn, resizeFcn;
    CallbackPtr keyPressFcn, keyReleaseFcn, windowKeyPressFcn, windowKeyReleaseFcn;
    CallbackPtr windowButtonDownFcn, windowButtonUpFcn, windowButtonMotionFcn, windowScrollWheelFcn;
    int listenerCounts[FIGURE_INPUT_EVENT_COUNT] = {};

    // Window
    TextPtr name, fileName, helpTopicMap;
    int numberTitle = 0;
    bool integerHandle = false;
    int menuBar = BAR_NONE;
    int toolBar = BAR_NONE;
    int dockControls = 0;
    int resize = 1;
    int windowStyle = STYLE_NORMAL;
    int pointer = POINTER_ARROW;
    ArrayPtr pointerShapeCData, pointerShapeHotSpot;
    TextPtr xDisplay;
    int xVisual = 0, xVisualMode = MODE_MANUAL;
    int nextPlot = NEXT_NEW;
    bool usesQV2 = false;

    // Place on screen. Position's units are the figure's Units.
    UnitPos position{{0, 0, 1, 1}, UNITS_PIXELS}, outerPosition{{0, 0, 1, 1}, UNITS_PIXELS};
    int activePositionProperty = ACTIVE_POSITION;
    bool hasFactoryPosition = false;  // neither Position nor its default was set
    int positionLocks = 0;            // > 0: the library rewrites both, and ActivePositionProperty does not change
    // Inner, outer and drawable rectangle as the window last reported them
    zkrect lastWindowRect{0, 0, 1, 1}, lastOuterRect{0, 0, 1, 1}, drawableRect{0, 0, 1, 1};

    // Paper. PaperSize's units are PaperUnits.
    UnitPos paperPosition{{}, UNITS_INCHES}, paperSize{{}, UNITS_INCHES};
    int paperPositionMode = MODE_MANUAL;
    int paperType = 0;
    int paperOrientation = PAPER_PORTRAIT;
    Real_point customPaperSize = {8.5, 11};  // of the type "<custom>": inches, portrait
    ArrayPtr printTemplate, exportTemplate;

    // State. The native record is null before the figure is under the root.
    std::unique_ptr<FigureNativeRecord, qv::Releaser<freeFigureNativeRecord>> native;
    ArrayPtr waitStatus;
    bool holdsResizeFcn = true;       // until the figure's creation is finished
    bool updateEventPending = false;  // FigureUpdateEvent is to be sent at the next commit
    int keyForwardingBlocks = 0;      // > 0: keys do not reach the command window
    int inputWaits = 0;               // > 0: a command reads keys and buttons itself, and the hooks ignore them
};

// Returns null for null, for other objects, and after the figure's record was freed.
inline FigureData* figureData(const GObject_tag* figure) {
    return figure && figure->classId == FIGURE_object ? static_cast<FigureData*>(figure->privateData) : nullptr;
}
// For live figures.
inline FigureData& figureDataOf(const GObject_tag* figure) { return *static_cast<FigureData*>(figure->privateData); }
inline bool get_figure_UseQV2(const GObject_tag* figure) { return figureDataOf(figure).usesQV2; }
inline const NReals* get_figure_Colormap(const GObject_tag* figure) { return figureDataOf(figure).colormap.get(); }
inline bool get_figure_UpdateEventPending(const GObject_tag* figure) { return figureDataOf(figure).updateEventPending; }
inline bool get_figure_ResizeFcnHold(const GObject_tag* figure) { return figureDataOf(figure).holdsResizeFcn; }
inline int get_figure_ActivePositionProperty(const GObject_tag* figure) {
    return figureDataOf(figure).activePositionProperty;
}
inline UnitPos* get_figure_PositionUnitPos(const GObject_tag* figure) { return &figureDataOf(figure).position; }
inline UnitPos* get_figure_OuterPositionUnitPos(const GObject_tag* figure) {
    return &figureDataOf(figure).outerPosition;
}
inline zkrect* get_figure_LastWindowRect(const GObject_tag* figure) { return &figureDataOf(figure).lastWindowRect; }
inline zkrect* get_figure_LastOuterRect(const GObject_tag* figure) { return &figureDataOf(figure).lastOuterRect; }

// Raises one of the figure's counters until the end of the scope, if the figure lives that long.
template <int FigureData::*Counter>
class FigureCounterRaised {
public:
    explicit FigureCounterRaised(GObject_tag* figure) : figure_(figure) { ++(figureDataOf(figure).*Counter); }
    ~FigureCounterRaised() {
        if (FigureData* data = figureData(figure_.record())) --(data->*Counter);
    }
    FigureCounterRaised(const FigureCounterRaised&) = delete;

private:
    qv::ObjectRef figure_;
};
using FigurePositionLock = FigureCounterRaised<&FigureData::positionLocks>;

// The state of a click, which is stored in the figure right before a callback runs. The events are the record's own
// copies, or null.
struct ClickRecord {
    Point point;        // on the screen
    int selectionType;  // of a press
    UI_EventRecord *press, *release;
};
// An InternalFunction; the object may also be a context menu.
void prepareButtonUpCallback(GObject_tag*, void* clickRecord);

// Current state: properties/current_state.cpp
void set_figure_CurrentObject(GObject_tag* figure, GObject_tag*);  // null: none
GObject_tag* get_figure_CurrentObjectPtr(GObject_tag* figure);     // hidden ones too; null for none
UI_EventRecord* gf_SavedPressEvent(GObject_tag* figure);           // of the click whose callbacks run; null for none
UI_EventRecord* gf_SavedReleaseEvent(GObject_tag* figure);

// In figure_host_calls.cpp and input/default_button.cpp
void figureFireSerializeEvent(GObject_tag*, bool before);  // before and after an object is saved
void warnIfNoJVM();
void figureSetDefaultButton(GObject_tag* figure, GObject_tag* pushButton);
