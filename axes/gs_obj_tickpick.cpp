// The tick steps of the update pass: limits that end on ticks, tick values, tick labels and the "x 10" factor.
#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "axes/labels/rules.h"
#include "axes/labels/spacing.h"
#include "axes/labels/tick_labels.h"
#include "axes/mapping/data_mapping.h"
#include "axes/properties/accessors.h"
#include "axes/properties/automatic_values.h"
#include "axes/screen_orientation.h"
#include "axes/tick_geometry.h"
#include "axes/update_steps.h"
#include "object_model/values/conversion.h"
#include "object_model/values/device_pixels.h"
#include "platform/core/core.h"
#include "platform/core/saturate.h"
#include "platform/window/window.h"

namespace tickpicker = gui_objects::tickpicker;

namespace qv::axes {
namespace {

// Chooses the ticks of an axes during the update pass and turns them into pixels, label texts and
// boxes. The tick picker library does the choosing and reaches the axes through QvAxisDescriptor,
// which reads the properties and writes the results into AxisRenderData. computeTickLabels lays
// out one axis after another from those results, so it has to run after computeAxesTicks, which
// works on the limits that nicefyAxesLimits leaves behind. Its own steps are ordered too: tick
// pixels, then texts, then the thinning of crowded labels, the scale factors, the axis labels and
// the title.
constexpr int fewestTicks = 3, mostTicks = 11;

// Gives the tick picker access to an axes, and stores its results.
struct QvAxisDescriptor : tickpicker::AxisDescriptor {
    AxisRenderData& data;
    AxesData& axes;
    WinRec* window;
    const ViewAngles view;

    // The view angles are taken once here, so a descriptor must not be kept across a change of the
    // view. The references to data and axes do follow later writes.
    QvAxisDescriptor(AxisRenderData& data, WinRec* window)
        : data(data), axes(axesDataOf(data.axes)), window(window), view(ViewAngles::of(data.axes)) {}

    bool isLimitModeAuto(int axis) override { return axes.limitMode[axis] == MODE_AUTO; }
    int getScale(int axis) override { return axes.scale[axis]; }
    bool isLimitsStretched(int axis) override { return data.limitsStretched[axis]; }
    double getRenderLimit(int axis, int end) override { return data.renderLimits[axis][end]; }
    void estimateTickCounts(int axis, int* minTicks, int* maxTicks) override;
    // The limits lie in one flat array with two values per axis, so end 1 of axis 1 is at index 2
    // * 1 + 1 = 3.
    double getNearZeroLimit(int axis, int end) override { return data.axes->logDataLimits.values[2 * axis + end]; }
    void setRenderLimit(int axis, int end, double value) override { data.renderLimits[axis][end] = value; }
    void setAutoLimits(int, double, double) override {}  // the update pass stores them at its end
    // The count starts at the first good tick, so the offset must be stored before this call. With
    // 6 ticks and an offset of 1, a value of 8 becomes 5. Without a tick list the result is zero
    // or less, which hasTicks() treats as no ticks.
    void setNumTicksInRange(int axis, int value) override {
        // A listener of the ticks may have replaced them by fewer.
        data.numTicksInRange[axis] = std::min(value, getNumTicks(axis) - data.offsetToGoodTick[axis]);
    }
    void setOffsetToGoodTick(int axis, int value) override { data.offsetToGoodTick[axis] = value; }
    void setTickPickerScratch(int axis, int value) override { data.tickPickerScratch[axis] = value; }
    void setAutoTicks(int axis, TickList* ticks) override { writeback_axis_ticks(data.axes, axis, ticks); }
    int getMainAxesIntercept(int axis, int i) override { return data.mainAxesIntercepts[axis][i]; }
    double getRelativeScreenLength(int axis) override { return axisPixelLengths(data).relative[axis]; }
    int getTickDir() override { return axes.tickDir; }
    double getTickLength() override { return get_axis_ticklength(data.axes); }
    int getTickDirectionDimension(int axis) override { return tickDirectionDimension(view, axis); }
    bool isTickModeAuto(int axis) override { return axes.tickMode[axis] == MODE_AUTO; }
    // Needs a tick list and an index below getNumTicks(), which returns 0 when there is no list.
    double getTickValue(int axis, int i) override { return data.ticks[axis]->values[i]; }
    int getNumTicks(int axis) override { return data.ticks[axis] ? data.ticks[axis]->count : 0; }
    int getOffsetToGoodTick(int axis) override { return data.offsetToGoodTick[axis]; }
    void incrementNumTicksInRange(int axis) override { ++data.numTicksInRange[axis]; }
    int getNumTicksInRange(int axis) override { return data.numTicksInRange[axis]; }
    int getGridBendDimension(int axis) override { return tickBendDimension(view, axis); }
};

// Returns the characters that a label needs, sign and point included: few for 0.2, many for 1000000000.5.
int labelDigits(double low, double high) {
    // The ratio tells how many leading digits neighbouring ticks share. Limits of 0 and 0.2 give
    // 1, so 3 + 0 is raised to 6. Limits of 1000000000 and 1000000001 give slightly more than 9 as
    // logarithm, so the result is 3 + 10 = 13.
    double ratio = std::max(std::abs(low), std::abs(high)) / (high - low);
    return std::clamp(saturate<int>(3 + std::ceil(std::log10(ratio))), 6, 18);
}

void QvAxisDescriptor::estimateTickCounts(int axis, int* minTicks, int* maxTicks) {
    wm_SetUnadjWindowFont(window, uiGetDeviceFont(nullptr, &axes.font));  // so that a page has the ticks of the screen
    const NormToPixelInfo info = normToPixelInfo(data);
    // The axis is measured along the edge of the normalized box that starts at its origin: the
    // other two coordinates stay 0 while this one goes from 0 to 1.
    double point[3] = {};
    Spoint2 start, end;
    gs_normalized_to_pixel(&start, nullptr, point, info);
    point[axis] = 1;
    gs_normalized_to_pixel(&end, nullptr, point, info);
    const double pixel = devicePixelsPerPixel(window);
    // The font above is not adjusted to the device, so the end points are brought to the same
    // unit. With 2 device pixels per pixel, a place of 300 becomes 150.
    const auto onScreen = [&](int place) { return saturate<int16_t>(std::round(place / pixel)); };
    start = {onScreen(start.x), onScreen(start.y)};
    end = {onScreen(end.x), onScreen(end.y)};

    const double low = data.renderLimits[axis][0], high = data.renderLimits[axis][1];
    const bool log = axes.scale[axis] == SCALE_LOG;
    double height = 2 * wm_StringDescent(window) + wm_StringHeight(window);
    // Log labels count as six digits whatever the limits are, and the factor of 1.5 below leaves
    // room for a raised exponent, which makes nine digit widths in all.
    double width = (log ? 6 : labelDigits(low, high)) * wm_StringWidth(window, "0");
    if (log) {
        height *= 1.5;
        width *= 1.5;
    }
    // An upright axis, or one whose ends fall on one pixel, would divide by zero and counts as
    // steep. From (10, 200) to (110, 105) the slope is 95 / 100 = 0.95, so the label height grows
    // by half; at 0.9 or less it stays.
    double slope = end.x == start.x ? 1 : std::abs(double(end.y - start.y) / (end.x - start.x));
    if (slope > 0.9) height *= 1.5;
    // The last argument is true when zero lies strictly between the limits: for -1 to 1, but not
    // for 0 to 1.
    tickpicker::estimateNumberOfTicks(minTicks, maxTicks, fewestTicks, mostTicks, start, end, height, width,
                                      low < 0 && high > 0);
}

// Pixel rows count downwards, so the smaller top and the larger bottom win. Both boxes must be
// real ones: an all-zero box would pull the result to the origin of the window.
zkrect united(const zkrect& a, const zkrect& b) {
    return {std::min(a.top, b.top), std::min(a.left, b.left), std::max(a.bottom, b.bottom), std::max(a.right, b.right)};
}

void projectPlotBox(AxisRenderData& data) {
    const DataToPixel toPixel(data);
    const auto& limits = data.renderLimits;
    for (int k = 0; k < 8; ++k) {
        // The bits of k choose the ends: bit 2 for x, bit 1 for y, bit 0 for z. Corner 5, binary
        // 101, has the high x, the low y and the high z.
        Real_point3 p = toPixel(limits[DIM_X][k >> 2 & 1], limits[DIM_Y][k >> 1 & 1], limits[DIM_Z][k & 1]);
        data.plotBoxCorners[k] = {p.x, p.y, p.z};
    }
    const PlotBoxCorner& low = data.plotBoxCorners[0];
    for (int axis = 0; axis < axisCount; ++axis) {
        // 4 >> axis gives corner 4, 2 or 1, the one that differs from corner 0 along this axis
        // alone. If both have the same place on the screen, the axis points straight at the viewer
        // and has no visible length.
        const PlotBoxCorner& high = data.plotBoxCorners[4 >> axis];
        data.axisEndOn[axis] = high.x == low.x && high.y == low.y;
    }
}

// The tick labels and the "x 10" factor of one axis.
class AxisLabels {
public:
    // Limits, scale and label mode are copied at construction, so an object is made for one step
    // and dropped. The scale factor step makes a new one.
    AxisLabels(AxisRenderData& data, WinRec* window, int axis)
        : data_(data),
          axes_(axesDataOf(data.axes)),
          window_(window),
          axis_(axis),
          view_(ViewAngles::of(data.axes)),
          low_(data.renderLimits[axis][0]),
          high_(data.renderLimits[axis][1]),
          isLog_(axes_.scale[axis] == SCALE_LOG),
          isAutomatic_(axes_.tickLabelMode[axis] == MODE_AUTO) {}

    void make();
    zkrect placeScaleFactor(const zkrect& ticks, int distance);  // returns its box

private:
    std::vector<std::string> automaticTexts(std::span<const double> values);
    // The namespace must be named, because the member hides the free function of the same name.
    bool showsExponents() const { return axes::showsExponents(data_, axis_); }

    AxisRenderData& data_;
    AxesData& axes_;
    WinRec* window_;
    const int axis_;
    const ViewAngles view_;
    const double low_, high_;
    const bool isLog_, isAutomatic_;
};

// For labels with exponents the texts hold the exponents alone, and make() adds the base when it
// places them. linearLabels() divides by the scale factor that make() has stored just before, so
// the order there matters.
std::vector<std::string> AxisLabels::automaticTexts(std::span<const double> values) {
    if (showsExponents()) return exponentLabels(values);
    if (isLog_) return logLabels(values);
    return linearLabels(values, data_.tickLabelScaleFactorExponent[axis_], high_ - low_);
}

// Needs ticks and their pixels, which layOutTicks() has checked and computed. It must run once per
// geometry, because it overwrites the anchor points from which it starts.
void AxisLabels::make() {
    const int count = data_.numTicksInRange[axis_];
    // Ticks before the first good one are skipped. With ticks -1, 0, 1, 2, 3, an offset of 1 and a
    // count of 3, the labels are made for 0, 1 and 2.
    const std::span<const double> values(data_.ticks[axis_]->values + data_.offsetToGoodTick[axis_], count);
    // A log axis keeps the exponent 0 that layOutTicks() has set, so it never gets an "x 10"
    // factor. Both results have to be stored before the texts are made.
    if (isLog_)
        data_.decadeTickLabels[axis_] = axes_.tickMode[axis_] != MODE_AUTO && areDecades(values);
    else
        data_.tickLabelScaleFactorExponent[axis_] = scaleFactorExponent(low_, high_);

    std::vector<std::string> texts;
    if (isAutomatic_) texts = automaticTexts(values);
    const TextAlignment alignment = tickLabelAlignment(data_, axis_);
    const bool areStacked = axis_ == DIM_Z || isVertical(view_, axis_);
    // Labels that stand one above the other are given the width of the widest exponent, so that
    // they can share one column. Elsewhere 0 means that no common width applies.
    const int widest = showsExponents() && areStacked ? widestExponent(window_, axes_, low_, high_) : 0;
    for (int k = 0; k < count; ++k) {
        // The pixel list holds just the ticks in range, so unlike the tick values it is indexed
        // without the offset.
        Spoint2* tick = data_.tickPixels[axis_] + k * pointsPerTick;
        if (tick[labelAnchor].x == noPixel16) continue;  // behind the camera
        const std::string text = isAutomatic_ ? texts[k] : tickLabel(data_, axis_, k);
        // A label below or above its tick is centred without its minus sign.
        const bool keepMinus = tick[tickBase].x != tick[tickTip].x;
        const LabelBox box = showsExponents()
                                 ? exponentLabelBox(window_, axes_, tick[labelAnchor], alignment,
                                                    {logLabelBase(low_, high_), text.c_str(), widest, keepMinus})
                                 : placeTickLabelText(window_, tick[labelAnchor], alignment, text.c_str(), keepMinus);
        // From here on the two points are opposite corners of the label's box instead of an
        // anchor, so the rectangle around the tick points in separatedTicks() takes in the text.
        tick[labelAnchor] = box.origin;
        tick[labelCorner] = box.corner;
    }
    // Labels that the user has set are not written back. The automatic list has a text for each
    // tick in range, also for those behind the camera, so its entries stay in step with the ticks.
    if (!isAutomatic_) return;
    NStrings list(count);
    for (int k = 0; k < count; ++k) list.setStringAt(k, texts[k].c_str());
    writeback_axis_ticklabels(data_.axes, axis_, &list);
}

zkrect AxisLabels::placeScaleFactor(const zkrect& ticks, int distance) {
    const int end = labelEndChoice(data_, view_).at[axis_];
    // With the end of the axis out of sight there is no factor to draw. Returning the tick box
    // unchanged keeps the extents as they are.
    if (isAxisBehindCamera(data_, axis_, end)) {
        data_.scaleFactorExpPos[axis_] = {noPixel16, noPixel16};
        return ticks;
    }
    Spoint2 anchor = pixelOnAxis(data_, axis_, end);
    TextAlignment alignment{H_LEFT, V_BOTTOM};
    double dx = 0, dy = -1;  // outwards
    const LabelPlace place = labelPlace(view_, axis_);
    // The factor goes beyond the tick labels, not beyond the axis line. With ticks.bottom at 400
    // and a distance of 6, its top is at 406; on the far side it ends above ticks.top instead.
    if (place == LabelPlace::below) {
        const bool isOnTop = isOnFarSide(view_, axis_);
        anchor.y = saturate<int16_t>(isOnTop ? ticks.top - distance : ticks.bottom + distance);
        alignment = {H_RIGHT, isOnTop ? V_BOTTOM : V_TOP};
        dy = isOnTop ? -1 : 1;
    } else if (view_.flat && place == LabelPlace::beside) {
        // The larger y is the lower end on the screen, so the comparison with the opposite end
        // tells whether the factor belongs under the axis or above it.
        const bool isAtBottom = anchor.y > pixelOnAxis(data_, axis_, 1 - end).y;  // where the x axis is on top
        anchor.y = saturate<int16_t>(isAtBottom ? anchor.y + distance : anchor.y - distance);
        if (isAtBottom) {
            alignment.vertical = V_TOP;
            dy = 1;
        }
    } else if (place == LabelPlace::beside || place == LabelPlace::besideZ) {
        // The factor is raised by five distances, 30 pixels for a distance of 6, to stand above
        // the end of the axis.
        anchor.y = saturate<int16_t>(anchor.y - 5 * distance);
    } else if (place == LabelPlace::offset) {
        // The place is a quarter of the axis length in from the chosen end. The way from there to
        // the label's centre then serves as the outward direction for the shift below.
        const Spoint2 beside = pixelOnAxis(data_, axis_, end == 1 ? 0.75 : 0.25);
        const Real_point3 centre = labelOffset3D(data_, view_, axis_, beside);
        anchor = {saturate<int16_t>(centre.x), saturate<int16_t>(centre.y)};
        alignment = tickLabelAlignment(data_, axis_);
        dx = centre.x - beside.x;
        dy = centre.y - beside.y;
    }
    const std::string exponent = std::to_string(data_.tickLabelScaleFactorExponent[axis_]);
    const LabelBox box = exponentLabelBox(window_, axes_, anchor, alignment, {"x 10", exponent.c_str()});
    // A label box has its origin at the bottom left and its corner at the top right, while a
    // zkrect lists top, left, bottom, right. Origin (100, 50) and corner (130, 38) give 38, 100,
    // 50, 130.
    zkrect room{box.corner.y, box.origin.x, box.origin.y, box.corner.x};
    const Spoint2 shift = shiftClearOfTickLabels(data_, room, dx, dy);
    guiOffsetRect(&room, shift.x, shift.y);
    data_.scaleFactorExpPos[axis_] = {saturate<int16_t>(room.left), saturate<int16_t>(room.bottom)};
    // With labels set by the user the stored box stays empty, as layOutTicks() has left it, yet
    // the returned box still counts for the extents.
    if (isAutomatic_) data_.scaleFactorBoxes[axis_] = room;
    return room;
}

bool hasTicks(const AxisRenderData& data, int axis) { return data.numTicksInRange[axis] > 0 && data.ticks[axis]; }

// Labels of an earlier pass would not match the present ticks.
void dropAutomaticLabels(const AxisRenderData& data, int axis) {
    // Labels set by the user stay. The count is tested so that an axis without labels is not
    // written again in every pass.
    if (axesDataOf(data.axes).tickLabelMode[axis] == MODE_AUTO && data.tickLabels[axis].getCount() > 0)
        writeback_axis_ticklabels(data.axes, axis, nullptr);
}

void layOutTicks(AxisRenderData& data, WinRec* window, int axis) {
    // Results of the previous pass are cleared before the first return, so an axis that has lost
    // its ticks leaves no pixels, box or factor behind.
    data.scaleFactorBoxes[axis] = {};
    data.tickLabelScaleFactorExponent[axis] = 0;
    setPixels(data.tickPixels[axis], nullptr);
    setPixels(data.minorTickPixels[axis], nullptr);
    if (!hasTicks(data, axis)) return dropAutomaticLabels(data, axis);
    const std::vector<double> normalized = computeNormalizedTicks(data, axis);
    // This fills the tick pixels that make() reads and changes. An axis too short to draw keeps
    // its tick geometry but loses its automatic labels.
    computeTickGeometry(data, axis, normalized, wm_PixelWidthPerIn(window));
    if (isAxisDrawable(data, axis, sixteenthInch(window)))
        AxisLabels(data, window, axis).make();
    else
        dropAutomaticLabels(data, axis);
    const AxesData& axes = axesDataOf(data.axes);
    // A log axis gets its minor tick pixels even when minor ticks and minor grid are both off.
    if (axes.minorTick[axis] || axes.minorGrid[axis] || axes.scale[axis] == SCALE_LOG)
        computeMinorTicks(data, window, axis, normalized);
}

// Returns the box around the ticks and all their labels. Those that are left out count too: without them the plot box
// would become wider, and they would have room again.
zkrect separatedTicks(AxisRenderData& data, WinRec* window, int axis) {
    const int count = data.numTicksInRange[axis] * pointsPerTick;
    const Spoint2* ticks = data.tickPixels[axis];
    // The points are copied before the labels are separated, since a label that is left out loses
    // its pixels. Afterwards the points that remain replace their copies, so moved labels count at
    // their new place and dropped ones at their old.
    std::vector<Spoint2> points(ticks, ticks + count);
    separateTickLabels(data, window, axis);
    for (int i = 0; i < count; ++i)
        if (ticks[i].x != noPixel16) points[i] = ticks[i];
    zkrect box = data.plotBoxRect;
    computePointListRect(points.data(), &box, count);
    return box;
}

}  // namespace

void computeMinorTicks(AxisRenderData& data, WinRec* window, int axis, const std::vector<double>& normalized) {
    constexpr tickpicker::TickGeometryDescriptor places{tickBase, tickTip, oppositeBase, oppositeTip,
                                                        gridBend, gridEnd, pointsPerTick};
    const int ticks = data.numTicksInRange[axis];
    // There is one interval more than there are ticks, because minor ticks also lie before the
    // first and after the last: 5 ticks make 6 intervals. The product starts as size_t, so it is
    // not computed in int.
    const size_t count = size_t(pointsPerTick) * minorTicksPerInterval * (ticks + 1);
    std::vector<double> points(3 * count);
    QvAxisDescriptor descriptor(data, window);
    tickpicker::calculateMinorTickMarkPos(descriptor, axis, normalized.data(), ticks, points.data(), places,
                                          minorTicksPerInterval);

    auto* pixels = static_cast<Spoint2*>(utOutOfMemoryCheck(utMalloc(count * sizeof(Spoint2))));
    const NormToPixelInfo info = normToPixelInfo(data);
    for (size_t i = 0; i < count; ++i) {
        // The library stores the coordinates by dimension: all x values first, then all y values,
        // then all z values.
        const double point[3] = {points[i], points[count + i], points[2 * count + i]};
        pixels[i] = seenPixel(data, info, point);
    }
    // The buffer now belongs to the render data and is not freed here.
    setPixels(data.minorTickPixels[axis], pixels);
}

}  // namespace qv::axes

using namespace qv::axes;

void nicefyAxesLimits(AxisRenderData& data, WinRec* window) {
    // New limits reach data.renderLimits through setRenderLimit() and are what the later steps
    // read.
    QvAxisDescriptor descriptor(data, window);
    tickpicker::nicefyLimits(descriptor);
}

void computeAxesTicks(AxisRenderData& data, WinRec* window) {
    const AxesData& axes = axesDataOf(data.axes);
    // The direction must be settled first, because the tick picker can ask for it through
    // getTickDir().
    if (axes.tickDirMode == MODE_AUTO) writeback_axis_TickDir(data.axes, axes.dimension == 2 ? TICKS_IN : TICKS_OUT);
    QvAxisDescriptor descriptor(data, window);
    tickpicker::computeAxisTicks(descriptor, fewestTicks, mostTicks);
}

void computeTickLabels(AxisRenderData& data, WinRec* window) {
    AxesData& axes = axesDataOf(data.axes);
    wm_SetWindowFont(window, &axes.font);
    projectPlotBox(data);
    // Half the line width, rounded up, lies outside the plot box: a width of 3 gives a margin of
    // 2.
    const int margin = qv::saturate<int16_t>((axes.lineWidth + 1) * 0.5);
    zkrect extents = data.plotBoxRect;
    extents = {extents.top - margin, extents.left - margin, extents.bottom + margin, extents.right + margin};
    computeMainAxesIntercepts(data);
    // Texts are placed from the axes outwards, and each avoids those placed before it.
    for (int axis = 0; axis < axisCount; ++axis) layOutTicks(data, window, axis);
    const int distance = sixteenthInch(window);
    // An axis without visible ticks keeps the plot box here, so its label is placed against the
    // box itself.
    zkrect ticks[axisCount] = {data.plotBoxRect, data.plotBoxRect, data.plotBoxRect};
    for (int axis = 0; axis < axisCount; ++axis) {
        if (!hasTicks(data, axis)) continue;
        // Two boxes are needed: the one with the omitted labels goes into the extents, while the
        // one with the remaining points decides where the factor and the axis label go.
        const zkrect whole = separatedTicks(data, window, axis);
        zkrect found;
        computePointListRect(data.tickPixels[axis], &found, data.numTicksInRange[axis] * pointsPerTick);
        if (found.left > found.right) continue;  // they all lie behind the camera
        ticks[axis] = found;
        extents = united(extents, whole);
    }
    // This waits for the loop above to finish, because the factor has to clear tick labels that
    // are already in their final places.
    for (int axis = 0; axis < axisCount; ++axis)
        if (data.tickLabelScaleFactorExponent[axis] != 0)
            extents = united(extents, AxisLabels(data, window, axis).placeScaleFactor(ticks[axis], distance));
    for (int axis = 0; axis < axisCount; ++axis) placeAxisLabel(data, axis, ticks[axis], distance);
    // The descent below is measured in the window's current font, so the axes font is selected
    // again after the texts are placed.
    wm_SetWindowFont(window, &axes.font);

    extents = united(extents, plotBoxCornerBounds(data));
    ++extents.right;
    ++extents.bottom;
    const ViewAngles view = ViewAngles::of(data.axes);
    const bool hasPlainXLabels = axes.tickLabelMode[DIM_X] == MODE_AUTO || data.tickLabels[DIM_X].getCount() == 0;
    // Room for descenders is left out just for a flat view that is not turned by 90 degrees and
    // whose x labels are automatic or absent.
    if (!(view.flat && std::abs(view.azimuth) != 90 && hasPlainXLabels)) extents.bottom += wm_StringDescent(window);
    data.tickLabelExtents = extents;
    placeTitle(data.axes, data.plotBoxRect);
    sgo_bounds(data.axes, &extents);  // last: it notifies listeners, which may delete the axes
}
