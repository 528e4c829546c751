// When objects are drawn. Normal ones only mark their place, and the whole figure is painted at the next commit;
// animated ones (EraseMode xor, background, none) are erased before a batch of changes and drawn at once after it.
#pragma once

#include <exception>
#include <memory>

#include "include/internal/painters_records.h"
#include "object_model/object_class.h"
#include "object_model/object_ref.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/window_records.h"

// Result of a class's Transform method: two blocks and a flag for data that belongs to the class.
struct TransformedData {
    void* first = nullptr;
    void* second = nullptr;
    bool shared = false;
};

enum RedrawRequest { REDRAW_DONE = 0, REDRAW_WITH_CHILDREN = 1 };  // the first only clears the object's request
void GO_RequestRedraw(GObject_tag*, int request);
int GO_DrawObject(GObject_tag*, int primitive, TransformedData*, void* passThrough);
bool GO_ValidateObject(GObject_tag*);  // returns whether the object is still alive
bool GO_IsDrawable(GObject_tag*);
bool goCanDrawImmediately(GObject_tag*);
bool goIsParentFigureLive(GObject_tag*);
const Color_tag* goGetBackgroundColor(GObject_tag*);  // borrowed; null for none
const Color_tag* goGetContrastColor(GObject_tag*);
void freeTransformedData(TransformedData*, bool force);
void freeTransformedDataArrays(TransformedData*, bool force);

namespace qv {

// The result of an object's Transform method, until the end of the scope.
struct FreeTransformedData {
    void operator()(TransformedData* data) const { freeTransformedData(data, false); }
};
using TransformedPtr = std::unique_ptr<TransformedData, FreeTransformedData>;

// The state of the current batch of property changes.
struct RedrawState {
    bool eraseArmed = false;     // the old drawing is still to be erased
    bool immediateDraw = false;  // animated objects may be drawn now
    bool insideSet = false;      // the set command is applying its pairs
};
extern RedrawState redrawState;

class RedrawScope {  // restores the state as it was, on errors too
public:
    RedrawScope() : old_(redrawState) {}
    RedrawScope(bool eraseArmed, bool immediateDraw) : old_(redrawState) {
        redrawState.eraseArmed = eraseArmed;
        redrawState.immediateDraw = immediateDraw;
    }
    ~RedrawScope() { redrawState = old_; }
    RedrawScope(const RedrawScope&) = delete;

private:
    RedrawState old_;
};

// Where drawing an object changes pixels: its bounds, with the markers and wide lines that reach beyond them.
zkrect drawnBounds(GObject_tag*);

void redrawAtOnce(GObject_tag*);    // includes its descendants; ignores null
void markForRepaint(GObject_tag*);  // as GO_InvalObject, but animated objects wait for the repaint like the others

// A batch of property changes on one object. An animated object is erased before the first visible change, and drawn
// again by finish() or when an error ends the batch.
class ChangeBatch {
public:
    explicit ChangeBatch(GObject_tag* object) : object_(object), state_(true, false) {}
    ~ChangeBatch();
    ChangeBatch(const ChangeBatch&) = delete;
    bool isAlive() const { return static_cast<bool>(object_); }
    void finish() {  // still armed means that nothing was erased
        if (!redrawState.eraseArmed) redrawAtOnce(object_.get());
    }

private:
    int exceptions_ = std::uncaught_exceptions();
    ObjectRef object_;
    RedrawScope state_;
};

// Sets the draw mode of the object's window, with the object's background colour, until the end of the scope. Drawing
// notifies listeners of new bounds, and they may delete the figure.
class DrawModeScope {
public:
    DrawModeScope(GObject_tag* object, int mode);
    ~DrawModeScope() { wm_SetDrawMode(window_, DRAW_NORMAL, nullptr); }
    DrawModeScope(const DrawModeScope&) = delete;

private:
    WinRec* window_;
    WindowUse use_;
};

}  // namespace qv
