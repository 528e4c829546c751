// Positions that change their units, and their places in window pixels.
#include <algorithm>

#include "object_model/graphics_object.h"
#include "object_model/values/device_pixels.h"
#include "object_model/values/units.h"
#include "platform/core/saturate.h"
#include "platform/window/drawing/rectangles.h"

namespace {

bool convert(WinRec_tag* window, zevraRect& rect, int from, int to, const zkrect* reference, int oneBased) {
    double sides[] = {rect.x, rect.y, rect.width, rect.height};
    bool isConverted = convertRectUnits(window, sides, from, to, reference, oneBased);
    rect = {sides[0], sides[1], sides[2], sides[3]};
    return isConverted;
}

// Normalized units cannot be converted against an empty reference. The conversion then stays pending.
void convertPending(WinRec_tag* window, UnitPos* position, const zkrect* reference, int oneBased) {
    // A null reference postpones even a conversion that would not need one. After a refusal, units
    // and pendingFrom keep their values, so the next read tries again.
    if (!position->pending || !reference) return;
    position->pending = !convert(window, position->rect, position->pendingFrom, position->units, reference, oneBased);
}

void changeUnits(WinRec_tag* window, UnitPos* position, int units, const zkrect* reference, int oneBased) {
    if (units == position->units) return;
    // Until a conversion succeeds, rect stays in its oldest unit. Inches changed to points and
    // then to pixels without a reference keep pendingFrom at inches, and a later read goes
    // straight from inches to pixels.
    if (!position->pending) position->pendingFrom = position->units;
    position->pending = true;
    position->units = units;
    convertPending(window, position, reference, oneBased);
}

zevraRect* positionAgainst(WinRec_tag* window, UnitPos* position, const zkrect* reference, int oneBased) {
    if (window) convertPending(window, position, reference, oneBased);
    return &position->rect;
}

double heightOf(const zkrect* reference) { return double(reference->bottom) - reference->top; }
int nearestPixel(double value) {
    return std::clamp(qv::saturate<int>(utDoubleScalarRound(value)), -farthestPixel, farthestPixel);
}

}  // namespace

void setUnitPosUnits(WinRec_tag* window, UnitPos* position, int units, const zkrect* reference) {
    changeUnits(window, position, units, reference, 1);
}
// The position does not record whether its pixels count from 0 or 1. Read it back with
// getUnitPosPosition0, since the one-based reader would carry out a pending pixel conversion one
// pixel off.
void setUnitPosUnits0(WinRec_tag* window, UnitPos* position, int units, const zkrect* reference) {
    changeUnits(window, position, units, reference, 0);
}
zevraRect* getUnitPosPosition(WinRec_tag* window, UnitPos* position, const zkrect* reference) {
    return positionAgainst(window, position, reference, 1);
}
zevraRect* getUnitPosPosition0(WinRec_tag* window, UnitPos* position, const zkrect* reference) {
    return positionAgainst(window, position, reference, 0);
}

void getUnitPosPixelRect(WinRec_tag* window, UnitPos* position, const zkrect* reference, zkrect* out) {
    convertPending(window, position, reference, 1);
    zevraRect r = position->rect;
    // Works on a copy, so that the position keeps its own units. While it is pending, its numbers
    // are in pendingFrom and not in units.
    convert(window, r, position->pending ? position->pendingFrom : position->units, UNITS_DEVICE_PIXELS, reference, 1);
    double height = heightOf(reference);
    // Drops the one-based origin and flips y, so reference must not be null. With a height of 400,
    // {11, 21, 100, 50} gives left 10, top 400 - 70 = 330, right 110 and bottom 380.
    guiSetRect(out, nearestPixel(r.x - 1), nearestPixel(height - (r.y - 1 + r.height)), nearestPixel(r.x - 1 + r.width),
               nearestPixel(height - (r.y - 1)));
}

void setUnitPosPixelRect(WinRec_tag* window, UnitPos* position, const zkrect* reference, const zkrect* rect) {
    if (!reference || !rect) return;
    UnitPos asItIs = *position;  // a position that stays the same keeps its numbers to the last bit
    zkrect current;
    getUnitPosPixelRect(window, &asItIs, reference, &current);
    if (current == *rect) return;

    // The inverse of getUnitPosPixelRect: the edges 10, 330, 110, 380 in a height of 400 give back
    // {11, 21, 100, 50}.
    position->rect = {rect->left + 1.0, heightOf(reference) - rect->bottom + 1, double(rect->right) - rect->left,
                      double(rect->bottom) - rect->top};
    // units is not touched. Marking the numbers as device pixels makes convertPending bring them
    // back to it, now or at a later read.
    position->pendingFrom = UNITS_DEVICE_PIXELS;
    position->pending = true;
    convertPending(window, position, reference, 1);
}

// With a height of 400, h 1 and v 400 become h 0 and v 0, the top left pixel, while v 1 becomes
// 399.
void zevraPoint_to_Point(const Point* point, Point* out, const zkrect* reference) {
    int height = reference->bottom - reference->top;
    *out = {.v = qv::saturate<int16_t>(height - point->v), .h = qv::saturate<int16_t>(point->h - 1)};
}
