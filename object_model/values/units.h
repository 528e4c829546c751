// Positions with their units, converted lazily when they are read against a reference rectangle.
// y grows upwards.
#pragma once

#include "include/value_conversions.h"
#include "include/value_types.h"

struct WinRec_tag;

class UnitPos {
public:
    UnitPos() = default;
    UnitPos(const zevraRect& rect, int units) : rect(rect), units(units), pendingFrom(units) {}
    UnitPos(const UnitPos&) = default;
    UnitPos& operator=(const UnitPos&) = default;
    virtual ~UnitPos() = default;

    void setPosition(double x, double y, double width, double height) {
        rect = {x, y, width, height};
        pending = false;
    }
    void setOrigin(double x, double y) {
        rect.x = x;
        rect.y = y;
        pending = false;
    }
    int getUnits() const { return units; }

    zevraRect rect = {};
    int units = UNITS_NORMALIZED;
    bool pending = false;  // rect is still expressed in pendingFrom
    int pendingFrom = UNITS_NORMALIZED;
};
class RelativeUnitPos : public UnitPos {  // pixels count from 0
public:
    using UnitPos::UnitPos;
};

// Returns false, and leaves the rectangle unchanged, for an unknown unit or for normalized units with an empty
// reference.
bool convertRectUnits(WinRec_tag*, double rect[4], int from, int to, const zkrect* reference, int oneBased);
// The same with pixels from 0
void gsConvertRect(WinRec_tag*, double rect[4], int from, int to, const zkrect* reference);
void getCharacterCellSize(WinRec_tag*, double* width, double* height);

// Without a reference the position is converted at the next read.
void setUnitPosUnits(WinRec_tag*, UnitPos*, int units, const zkrect* reference);
void setUnitPosUnits0(WinRec_tag*, UnitPos*, int units, const zkrect* reference);
zevraRect* getUnitPosPosition(WinRec_tag*, UnitPos*, const zkrect* reference);
zevraRect* getUnitPosPosition0(WinRec_tag*, UnitPos*, const zkrect* reference);
void getUnitPosPixelRect(WinRec_tag*, UnitPos*, const zkrect* reference, zkrect* out);
void setUnitPosPixelRect(WinRec_tag*, UnitPos*, const zkrect* reference, const zkrect* rect);
void zevraPoint_to_Point(const Point*, Point* out, const zkrect* reference);
