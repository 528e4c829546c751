// Where ticks go: steps of 1, 2 or 5 times a power of ten, limits that end on ticks, minor tick marks.
#pragma once

#include <cstdint>

#include "platform/window/window_types.h"

// The record and its values are two utMalloc blocks; the receiver frees both.
struct TickList {
    int32_t count;
    double* values;
};

namespace gui_objects::tickpicker {

enum AxisType { XAxis, YAxis, ZAxis };
enum InOut { Outside = 0, Inside = 1 };  // widen to whole steps, or stay within the limits
enum Scale { Linear = 0, Logarithmic = 1 };
enum TickDir { Outward = 0, Inward = 1 };

class AxisDescriptor {
public:
    virtual ~AxisDescriptor();
    virtual bool isLimitModeAuto(int axis) = 0;
    virtual int getScale(int axis) = 0;  // a Scale
    virtual bool isLimitsStretched(int axis) = 0;
    virtual double getRenderLimit(int axis, int end) = 0;
    virtual void estimateTickCounts(int axis, int* minTicks, int* maxTicks) = 0;
    virtual double getNearZeroLimit(int axis, int end) = 0;  // 0 largest negative, 1 smallest positive datum
    virtual void setRenderLimit(int axis, int end, double) = 0;
    virtual void setAutoLimits(int axis, double low, double high) = 0;
    virtual void setNumTicksInRange(int axis, int) = 0;
    virtual void setOffsetToGoodTick(int axis, int) = 0;
    virtual void setTickPickerScratch(int axis, int) = 0;  // never called
    virtual void setAutoTicks(int axis, TickList*) = 0;    // takes ownership
    virtual int getMainAxesIntercept(int axis, int i) = 0;
    virtual double getRelativeScreenLength(int axis) = 0;
    virtual int getTickDir() = 0;  // a TickDir
    virtual double getTickLength() = 0;
    virtual int getTickDirectionDimension(int axis) = 0;
    virtual bool isTickModeAuto(int axis) = 0;
    virtual double getTickValue(int axis, int i) = 0;
    virtual int getNumTicks(int axis) = 0;
    virtual int getOffsetToGoodTick(int axis) = 0;
    virtual void incrementNumTicksInRange(int axis) = 0;
    virtual int getNumTicksInRange(int axis) = 0;
    // Grid lines can bend into another dimension than the one the ticks point into.
    virtual int getGridBendDimension(int axis) { return getTickDirectionDimension(axis); }
};

// Widens automatic limits until they end on ticks. A limit is stored and reported only when it changes.
void nicefyLimits(AxisDescriptor&);

// Creates and stores automatic ticks. For manual ticks it only finds those within the limits.
void computeAxisTicks(AxisDescriptor&, int lowest, int highest);

// How many labels fit between two pixels, with half a label's room between them.
void estimateNumberOfTicks(int* minTicks, int* maxTicks, int lowest, int highest, const Spoint2& start,
                           const Spoint2& end, double labelHeight, double labelWidth, bool straddlesZero);

// Returns the number of ticks. Outside moves the limits to the first and last of them, Inside does not.
int calculateLinearTicks(double* low, double* high, int lowest, int highest, InOut);

// The indices of a tick mark's points among the pointsPerTick that belong to each tick.
struct TickGeometryDescriptor {
    int base, tip, oppositeBase, oppositeTip, gridBend, gridEnd, pointsPerTick;
};

// Fills pointsPerTick * perInterval * (n + 1) rows and 3 columns, column by column: points in the unit cube
// for the minor ticks before, between and after the n ticks in range. Unused rows are NaN.
void calculateMinorTickMarkPos(AxisDescriptor&, int axis, const double* normalizedTicks, int n, double* out,
                               const TickGeometryDescriptor&, int perInterval);

}  // namespace gui_objects::tickpicker
