// Everything an axes computes for drawing and for mapping data to pixels. The update pass fills it, drawing
// reads it. None of the functions here runs the update pass.
#pragma once

#include "axes/axes_data.h"
#include "axes/transform_block.h"
#include "include/axes.h"
#include "platform/core/string_list.h"
#include "platform/geometry/ticks.h"

void freeTicks(TickList*);  // null ignored
using TickListPtr = std::unique_ptr<TickList, qv::Releaser<freeTicks>>;

// What the axes last wrote into one of its labels. A value that differs by now was changed by the user, and
// is left alone from then on.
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
};

struct PlotBoxCorner {
    double x, y, depth;  // pixels
};

// Where data appear
struct DataPlace {
    double limits[5][2] = {}, toPixels[16] = {};
    zkrect plotBox = {};
    bool operator==(const DataPlace&) const = default;
};

struct AxisRenderData {
    GObject_tag* axes;
    zkrect plotBoxRect = {};  // window pixels, like all rectangles here
    zkrect positionRect = {};
    zkrect reference = {};                     // to which positions referred
    int16_t offsetToGoodTick[3] = {};          // index of the first tick within the limits
    double renderLimits[5][2] = {};            // x, y, z, colour, alpha
    NStrings tickLabels[3];                    // automatic ones: one for each tick in range; manual ones repeat
    int tickLabelScaleFactorExponent[3] = {};  // of the "x 10" beside the labels; 0: none
    TickListPtr ticks[3];
    // Owned, from setPixels(). Eight points for each tick in range; nine marks of eight points before, between and
    // after the ticks, or null.
    Spoint2 *tickPixels[3] = {}, *minorTickPixels[3] = {};
    int tickPickerScratch[3] = {};
    bool limitsStretched[3] = {};   // for the aspect ratio
    bool decadeTickLabels[3] = {};  // manual ticks of a log axis that are all powers of ten
    uint32_t frontFaces = 0;        // 1 z high, 2 x high, 4 z low, 8 x low, 16 y high, 32 y low
    bool renderable = false;
    bool valid = false;
    DataPlace drawnPlace;             // at the last drawing
    AxisLabelRecord labelRecords[4];  // XLabel, YLabel, ZLabel, Title
    bool labelBusy[4] = {};           // the axes itself is writing into that label
    bool limitsWereEqual[5] = {};     // the data had no extent, and the limits were widened
    int sortMode = 2;                 // children: 0 in their order, 1 by object depth, 2 by face
    int axisCorner[3][3] = {};        // 1 or -1 where the tick marks point: the high or low side of the box
    bool axisEndOn[3] = {};           // the axis is a point on screen
    int16_t numTicksInRange[3] = {};
    TransformBlock transforms;
    PlotBoxCorner plotBoxCorners[8] = {};  // corner k: x high when k & 4, y high when k & 2, z high when k & 1
    zkrect tickLabelExtents = {};          // the plot box with its tick marks and tick labels
    Spoint2 scaleFactorExpPos[3] = {};
    zkrect scaleFactorBoxes[3] = {};    // empty where no factor shows
    int mainAxesIntercepts[3][3] = {};  // where each axis is drawn: 0 or 1 in the two other dimensions

    explicit AxisRenderData(GObject_tag* axes);
    ~AxisRenderData();
    AxisRenderData(const AxisRenderData&) = delete;
};

AxisRenderData* newAxisRenderData(GObject_tag* axes);
void deleteAxisRenderData(AxisRenderData*);  // null ignored

bool GetARDValid(const AxisRenderData*);
void ResetARDLabelPosition(AxisRenderData*, int label);  // the next update places the label again
const double* get_axis_default_view3d();                 // azimuth, elevation

namespace qv::axes {

void setTicks(AxisRenderData&, int axis, TickListPtr);
void setPixels(Spoint2*& slot, Spoint2* points);  // takes the points over and frees the old ones

int axisCornerCode(const AxisRenderData&, int axis);  // 4 x + 2 y + z of its axisCorner
zkrect plotBoxCornerBounds(const AxisRenderData&);
struct DepthRange {
    double nearest, farthest;
};
DepthRange plotBoxDepths(const AxisRenderData&);

// Sets labelBusy of one label until the end of the scope, so that its listeners do not take the write for the
// user's.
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
