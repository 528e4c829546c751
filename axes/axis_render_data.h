// Everything an axes computes for drawing and for mapping data to pixels. The update pass fills it, drawing
// reads it. None of the functions here runs the update pass.
#pragma once

#include <array>
#include <optional>

#include "axes/axes_data.h"
#include "axes/transform_block.h"
#include "include/axes.h"
#include "platform/core/string_list.h"
#include "platform/geometry/ticks.h"

void freeTicks(TickList*);  // null ignored
using TickListPtr = std::unique_ptr<TickList, qv::Releaser<freeTicks>>;

// The values that the axes last wrote into one of its labels. If the label has another value now, the user has changed
// it, and the axes no longer writes it.
struct AxisLabelRecord {
    template <class T>
    struct Written {
        T value{};
        bool applied = false;
    };
    Written<int> visible, rotation;  // rotation in whole degrees
    Written<ColorPtr> color;
    Written<Real_point3> position;
    Written<int> horizontalAlignment, verticalAlignment;
    // Read from a file, which does not say what the user had changed: until the label has been placed, every value that
    // the axes would not write itself counts as the user's.
    bool isRestored = false;

    bool wasMoved(GObject_tag* label) const;  // by the user
};

struct PlotBoxCorner {
    double x, y, depth;  // pixels
};

// Everything that decides at which pixels data appear.
struct DataPlace {
    double limits[limitCount][2] = {}, toPixels[16] = {};
    zkrect plotBox = {};
    bool operator==(const DataPlace&) const = default;
};

struct AxisRenderData {
    GObject_tag* axes;
    zkrect plotBoxRect = {};  // window pixels, like all rectangles here
    zkrect positionRect = {};
    zkrect reference = {};                 // the rectangle that positions were measured against
    int offsetToGoodTick[axisCount] = {};  // index of the first tick within the limits
    double renderLimits[limitCount][2] = {};
    NStrings tickLabels[axisCount];                    // automatic ones: one for each tick in range; manual ones repeat
    int tickLabelScaleFactorExponent[axisCount] = {};  // of the "x 10" beside the labels; 0: none
    TickListPtr ticks[axisCount];
    // Owned, from setPixels(). Eight points for each tick in range; nine marks of eight points before, between and
    // after the ticks, or null.
    Spoint2 *tickPixels[axisCount] = {}, *minorTickPixels[axisCount] = {};
    int tickPickerScratch[axisCount] = {};
    bool limitsStretched[axisCount] = {};   // for the aspect ratio
    bool decadeTickLabels[axisCount] = {};  // manual ticks of a log axis that are all powers of ten
    uint32_t frontFaces = 0;                // a bit for each face in drawing/decorations.cpp, set if it is front-facing
    bool renderable = false;
    bool valid = false;
    DataPlace drawnPlace;  // at the last drawing
    AxisLabelRecord labelRecords[axisLabelCount];
    bool labelBusy[axisLabelCount] = {};        // the axes itself is writing into that label
    bool limitsWereEqual[limitCount] = {};      // the data had no extent, and the limits were widened
    ChildOrder sortMode = ORDER_BY_FACE;        // of the last drawing, for hit tests
    int axisCorner[axisCount][axisCount] = {};  // in the direction of the tick marks: 1 on the high side, -1 on the low
    bool axisEndOn[axisCount] = {};             // the axis is a point on screen
    int numTicksInRange[axisCount] = {};
    TransformBlock transforms;
    std::optional<std::array<Color_tag, axisCount>> tickLabelColors;  // on a page, where they may differ from the lines
    PlotBoxCorner plotBoxCorners[8] = {};  // corner k: x high when k & 4, y high when k & 2, z high when k & 1
    zkrect tickLabelExtents = {};          // the plot box with its tick marks and tick labels
    Spoint2 scaleFactorExpPos[axisCount] = {};
    zkrect scaleFactorBoxes[axisCount] = {};            // empty where no factor shows
    int mainAxesIntercepts[axisCount][axisCount] = {};  // where each axis is drawn: 0 or 1 in the two other dimensions

    explicit AxisRenderData(GObject_tag* axes);
    ~AxisRenderData();
    AxisRenderData(const AxisRenderData&) = delete;
};

AxisRenderData* newAxisRenderData(GObject_tag* axes);

bool GetARDValid(const AxisRenderData*);
// For a label that was read from a file: the next update places it again, and leaves the user's other values alone.
void ResetARDLabelPosition(AxisRenderData*, int label);
const double* get_axis_default_view3d();  // azimuth, elevation

namespace qv::axes {

void setTicks(AxisRenderData&, int axis, TickListPtr);
void setPixels(Spoint2*& slot, Spoint2* points);  // takes ownership, and frees the old points

int axisCornerCode(const AxisRenderData&, int axis);  // the corner index that its axisCorner gives, with its sign
zkrect plotBoxCornerBounds(const AxisRenderData&);
struct DepthRange {
    double nearest, farthest;
};
DepthRange plotBoxDepths(const AxisRenderData&);
bool isCameraNear(const AxisRenderData&);  // so that depths change unevenly over the screen

// Sets labelBusy of one label until the end of the scope, so that its listeners do not treat the write as a change by
// the user.
class LabelWrite {
public:
    LabelWrite(AxisRenderData& data, int label) : busy_(data.labelBusy[label]), old_(busy_) { busy_ = true; }
    ~LabelWrite() { busy_ = old_; }
    LabelWrite(const LabelWrite&) = delete;

private:
    bool& busy_;
    bool old_;
};

}  // namespace qv::axes
