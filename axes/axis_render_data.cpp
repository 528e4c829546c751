// Construction, release and accessors of the render data.
#include "axes/axis_render_data.h"

#include <algorithm>

#include "axes/tick_geometry.h"
#include "object_model/values/conversion.h"
#include "platform/core/saturate.h"

namespace {

// Reads and releases the computed drawing state of an axes. The accessors that take an axes go
// through its render data, which must already exist, except that get_axis_render_data only passes
// the pointer on. Several of them return pointers into the record itself, so a caller sees later
// updates and loses the pointer when the record goes. Tick lists and pixel arrays are replaced
// through the two setters, which release what they replace. The last functions derive corner
// numbers, bounds and depths from the projected plot box.
AxisRenderData& dataOf(GObject_tag* axes) { return *axesDataOf(axes).renderData; }

}  // namespace

void freeTicks(TickList* list) {
    // The values go first, because the pointer to them lies in the list.
    if (list) utFree(list->values);
    utFree(list);
}

AxisRenderData::AxisRenderData(GObject_tag* axes) : axes(axes), transforms(axes, this) {}

AxisRenderData::~AxisRenderData() {
    for (int i = 0; i < axisCount; ++i) {
        // The tick lists release themselves, but these arrays are raw pointers.
        utFree(tickPixels[i]);
        utFree(minorTickPixels[i]);
    }
}

AxisRenderData* newAxisRenderData(GObject_tag* axes) { return new AxisRenderData(axes); }
AxisRenderData* get_axis_render_data(GObject_tag* axes) { return axesDataOf(axes).renderData.get(); }

// Low and high values alternate from here: the pair with index 2 is at elements 4 and 5.
double* GetArdRenderLimits(GObject_tag* axes) { return dataOf(axes).renderLimits[0]; }
NStrings* GetARDTickLabels(GObject_tag* axes, AxisType i) { return &dataOf(axes).tickLabels[i]; }
int GetARDTickLabelScaleFactorExponent(GObject_tag* axes, AxisType i) {
    return dataOf(axes).tickLabelScaleFactorExponent[i];
}
Spoint2 GetARDTickLabelScaleFactorExpPos(GObject_tag* axes, AxisType i) { return dataOf(axes).scaleFactorExpPos[i]; }
Spoint2** GetARDTickPixels(GObject_tag* axes) { return dataOf(axes).tickPixels; }
Spoint2** GetARDMinorTickPixels(GObject_tag* axes) { return dataOf(axes).minorTickPixels; }
int16_t* GetARDOffsetToGoodTick(GObject_tag* axes) {
    static int16_t offsets[axisCount];  // until the next call
    for (int i = 0; i < axisCount; ++i) offsets[i] = qv::saturate<int16_t>(dataOf(axes).offsetToGoodTick[i]);
    return offsets;
}
void GetARDNumTicksInRange(GObject_tag* axes, int16_t* three) {
    for (int i = 0; i < axisCount; ++i) three[i] = qv::saturate<int16_t>(dataOf(axes).numTicksInRange[i]);
}
int* getARDMainAxesIntercepts(GObject_tag* axes, AxisType i) { return dataOf(axes).mainAxesIntercepts[i]; }
// Reads as false as long as the transforms hold no answer.
bool GetARDAutoVAXConstraint(GObject_tag* axes) { return dataOf(axes).transforms.isFittedToWidth.value_or(false); }
bool getARDonAxis(GObject_tag* axes, AxisType i, Spoint2 point) {
    return qv::axes::isPointOnAxis(dataOf(axes), i, point);
}

bool GetARDValid(const AxisRenderData* data) { return data->valid; }
TransformBlock* GetARDTransformData(AxisRenderData* data) { return &data->transforms; }
void ResetARDLabelPosition(AxisRenderData* data, int label) {
    data->labelRecords[label] = {};
    // Must follow the reset, which clears this flag too.
    data->labelRecords[label].isRestored = true;
}

const double* get_axis_default_view3d() {
    static constexpr double view[2] = {322.5, 30};
    return view;
}

namespace qv::axes {

void setTicks(AxisRenderData& data, int axis, TickListPtr ticks) {
    data.ticks[axis] = std::move(ticks);
    data.numTicksInRange[axis] = 0;  // the count belonged to the old list
}

void setPixels(Spoint2*& slot, Spoint2* points) {
    // Passing the pointer that the slot already holds would leave it dangling.
    utFree(slot);
    slot = points;
}

int axisCornerCode(const AxisRenderData& data, int axis) {
    const int* corner = data.axisCorner[axis];
    // The weights match the numbering of plotBoxCorners. A row of 0, 1, -1 gives 2 - 1 = 1, and 0,
    // -1, -1 gives -3, so the result can't serve as an index unchecked.
    return 4 * corner[0] + 2 * corner[1] + corner[2];
}

zkrect plotBoxCornerBounds(const AxisRenderData& data) {
    Real_point3 points[8];
    for (int k = 0; k < 8; ++k) points[k] = {data.plotBoxCorners[k].x, data.plotBoxCorners[k].y, 0};
    double bounds[4];
    zkrect rect;
    computePoint3ListBounds(points, bounds, 8);
    RealRect_to_Rect(&rect, bounds);
    return rect;
}

DepthRange plotBoxDepths(const AxisRenderData& data) {
    auto [nearest, farthest] =
        std::minmax_element(data.plotBoxCorners, data.plotBoxCorners + 8,
                            [](const PlotBoxCorner& a, const PlotBoxCorner& b) { return a.depth < b.depth; });
    return {nearest->depth, farthest->depth};
}

bool isCameraNear(const AxisRenderData& data) {
    const DepthRange box = plotBoxDepths(data);
    // With the nearest corner at depth 40 and the farthest at 100, 40 < 50 counts as near; a
    // nearest depth of 60 does not.
    return axesDataOf(data.axes).projection == PROJECTION_PERSPECTIVE && box.nearest < box.farthest / 2;
}

}  // namespace qv::axes
