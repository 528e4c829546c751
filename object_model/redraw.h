// When objects are drawn. Normal ones only mark their place, and the whole figure is painted at the next commit;
// animated ones (EraseMode xor, background, none) are erased before a batch of changes and drawn at once after it.
#pragma once

#include "include/painters_records.h"
#include "object_model/object_class.h"

// Result of a class's Transform method: two blocks and a mark for data that belongs to the class.
struct TransformedData {
    void* first = nullptr;
    void* second = nullptr;
    bool shared = false;
};

void GO_RequestRedraw(GObject_tag*, int withChildren);     // 0 only clears the object's request
int GO_DrawObject(GObject_tag*, int primitive, TransformedData*, void* passThrough);
bool GO_ValidateObject(GObject_tag*);                      // whether the object still lives
bool GO_IsDrawable(GObject_tag*);
bool goCanDrawImmediately(GObject_tag*);
bool goIsParentFigureLive(GObject_tag*);
const Color_tag* goGetBackgroundColor(GObject_tag*);       // borrowed; null for none
const Color_tag* goGetContrastColor(GObject_tag*);
void freeTransformedData(TransformedData*, bool force);
void freeTransformedDataArrays(TransformedData*, bool force);

namespace qv {

// The state of the batch under way.
struct RedrawState {
    bool eraseArmed = false;      // the old drawing is still to be erased
    bool immediateDraw = false;   // animated objects may be drawn now
    bool insideSet = false;       // the set command is applying its pairs
};
extern RedrawState redrawState;

class RedrawScope {               // restores the state as it was, on errors too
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

}  // namespace qv

void goArmEraseForSet();
void goRedrawUnlessSuppressed(GObject_tag*);
