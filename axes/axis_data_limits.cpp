// Gathers the data limits of the children of an axes, and derives its render limits from them.
#include "axes/axis_data_limits.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "axes/object_transforms.h"
#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "object_model/values/conversion.h"

namespace {

constexpr double realMax = std::numeric_limits<double>::max();

// The range of the data in one dimension. While it is empty, low is above high.
struct Span {
    double low = realMax, high = -realMax;
    double negative = -realMax, positive = realMax;  // the values closest to zero, for log axes

    bool isEmpty() const { return low == realMax || high == -realMax; }
    void extendTo(double lowest, double highest) {  // infinities and NaN do not count
        if (std::isfinite(lowest)) low = std::min(low, lowest);
        if (std::isfinite(highest)) high = std::max(high, highest);
    }
    void comeNearZero(double below, double above) {
        if (std::isfinite(below) && below < 0) negative = std::max(negative, below);
        if (std::isfinite(above) && above > 0) positive = std::min(positive, above);
    }
};
using Spans = std::array<Span, limitCount>;

// Whether children with XLimInclude, YLimInclude or ZLimInclude off are skipped.
enum class Includes { ignored, honoured };

class LimitAccumulator {
public:
    LimitAccumulator(const AxesData& axes, Includes includes) : axes_(axes), includes_(includes) {}

    Spans below(GObject_tag* parent) {
        addChildrenOf(parent);
        return spans_;
    }

private:
    void addChildrenOf(GObject_tag* parent) {
        qv::forEachChild(parent, [this](GObject_tag* child) { accumulateChildDataLimits(child); });
    }
    void accumulateChildDataLimits(GObject_tag* child) {
        if (!IsClassGraphicalComponent(child->classId)) return addChildrenOf(child);
        if (!child->visible) return;
        Spans inside;
        if (qv::axes::isGroup(child)) {
            inside = LimitAccumulator(axes_, includes_).below(child);
            computeOwnTransformedLimits(child);  // enclosing groups follow as the recursion returns
        }
        // An image has no extent in z, and shows whatever ZLim is.
        if (includes_ == Includes::ignored && child->classId == IMAGE_object) spans_[DIM_Z].extendTo(-realMax, realMax);
        for (int i = 0; i < limitCount; ++i) {
            if (!child->limitIncludes[i] && (includes_ == Includes::honoured || i >= axisCount)) continue;
            spans_[i].extendTo(child->dataLimits.low(i), child->dataLimits.high(i));
            // The group's own limits hold its children where the matrix puts them, without those that are not included.
            if (includes_ == Includes::ignored) spans_[i].extendTo(inside[i].low, inside[i].high);
            if (i >= axisCount || axes_.scale[i] != SCALE_LOG) continue;
            spans_[i].comeNearZero(child->logDataLimits.low(i), child->logDataLimits.high(i));
            spans_[i].comeNearZero(inside[i].negative, inside[i].positive);
        }
    }

    const AxesData& axes_;
    const Includes includes_;
    Spans spans_;
};

// Flags for the low and the high end of x, y and z: set where a manual limit or a log scale fixes that end.
struct FixedEnds {
    int flags[2 * axisCount] = {};

    void fixLow(int axis) { flags[2 * axis] = 1; }
    void fixHigh(int axis) { flags[2 * axis + 1] = 1; }
    bool any(int axis) const { return flags[2 * axis] || flags[2 * axis + 1]; }
    bool both(int axis) const { return flags[2 * axis] && flags[2 * axis + 1]; }
};

// Limits of x, y and z. Those that are not fixed grow to the data that lie within the fixed ones.
struct Box {
    double limits[2 * axisCount];
    FixedEnds fixed;

    void extendTo(const DataLimits& data) {
        for (int i = 0; i < axisCount; ++i) {
            if (fixed.any(i)) continue;
            const double low = data.values[2 * i], high = data.values[2 * i + 1];
            if (std::isfinite(low)) limits[2 * i] = std::min(limits[2 * i], low);
            if (std::isfinite(high)) limits[2 * i + 1] = std::max(limits[2 * i + 1], high);
        }
    }
};

// The coordinates of a patch, one face after the other.
class PatchCoordinates {
public:
    explicit PatchCoordinates(dqArray_tag* array) : array_(array) {}
    ~PatchCoordinates() { dqReleaseArray(array_); }
    PatchCoordinates(const PatchCoordinates&) = delete;
    NReals view() const {
        if (!array_) return {0, nullptr};
        return {dqCount(array_), const_cast<double*>(dqReals(array_))};
    }

private:
    dqArray_tag* array_;
};

// A patch without gaps that lies between the fixed limits spans exactly its data limits. That saves building its
// coordinates for every frame.
bool isCutOff(GObject_tag* patch, const Box& box) {
    for (int i = 0; i < axisCount; ++i) {
        const bool liesBetween = box.fixed.both(i) && patch->dataLimits.low(i) >= box.limits[2 * i] &&
                                 patch->dataLimits.high(i) <= box.limits[2 * i + 1];
        if (box.fixed.any(i) && !liesBetween) return true;
    }
    return patchHasGaps(patch);
}

void accumulateConstrainedChildLimits(GObject_tag* parent, Box& box);

void addShownPart(GObject_tag* child, Box& box) {
    if (!IsClassGraphicalComponent(child->classId)) return accumulateConstrainedChildLimits(child, box);
    if (!child->visible || !GO_OkToRender(child, CHECK_SILENTLY)) return;
    Box extended = box;
    if (child->classId == GROUP_object) {  // not a transform: its matrix moves the data of its children
        accumulateConstrainedChildLimits(child, extended);
    } else if (utInstanceOf(LINE_object, child->classId)) {
        ComputeConstrainedDataLimits(extended.limits, extended.fixed.flags, get_line_xdata(child),
                                     get_line_ydata(child), get_line_zdata(child), false);
    } else if (utInstanceOf(PATCH_object, child->classId) && isCutOff(child, box)) {
        const PatchCoordinates data[3] = {PatchCoordinates(get_patch_corners(child, DIM_X)),
                                          PatchCoordinates(get_patch_corners(child, DIM_Y)),
                                          PatchCoordinates(get_patch_corners(child, DIM_Z))};
        const NReals x = data[0].view(), y = data[1].view(), z = data[2].view();
        ComputeConstrainedDataLimits(extended.limits, extended.fixed.flags, &x, &y, &z, true);
    } else {
        extended.extendTo(child->dataLimits);
    }
    for (int i = 0; i < axisCount; ++i)
        if (child->limitIncludes[i]) std::copy_n(extended.limits + 2 * i, 2, box.limits + 2 * i);
}

void accumulateConstrainedChildLimits(GObject_tag* parent, Box& box) {
    qv::forEachChild(parent, [&box](GObject_tag* child) { addShownPart(child, box); });
}

class AxisLimits {
public:
    explicit AxisLimits(AxisRenderData& data) : data_(data), axes_(axesDataOf(data.axes)), object_(data.axes) {}

    void compute();

private:
    bool isManual(int i) const { return axes_.limitMode[i] == MODE_MANUAL; }
    double& low(int i) { return object_->dataLimits.low(i); }
    double& high(int i) { return object_->dataLimits.high(i); }

    bool applyManualLimits();
    bool clampLogDataLimits();
    void narrowToShownData();
    void widenEqualLimits(int i);
    void replaceInfiniteEnds(int i);

    AxisRenderData& data_;
    AxesData& axes_;
    GObject_tag* object_;
    Spans gathered_;
    FixedEnds fixed_;
};

// Returns false if the data lie outside the manual limits.
bool AxisLimits::applyManualLimits() {
    if (!isManual(DIM_X) && !isManual(DIM_Y) && !isManual(DIM_Z)) return true;
    const Spans all = LimitAccumulator(axes_, Includes::ignored).below(object_);
    bool meets = true;
    for (int i = 0; i < axisCount; ++i) {
        if (!isManual(i)) continue;
        const double* limits = axes_.limits[i];
        meets = meets && !(limits[0] > all[i].high || all[i].low > limits[1]);
        low(i) = limits[0];
        high(i) = limits[1];
        fixed_.fixLow(i);
        fixed_.fixHigh(i);
    }
    return meets;
}

// A log axis shows one side of zero, by preference the positive one. Returns false if no data lie on that side.
bool AxisLimits::clampLogDataLimits() {
    bool hasData = true;
    for (int i = 0; i < axisCount; ++i) {
        if (axes_.scale[i] != SCALE_LOG) continue;
        const double negative = object_->logDataLimits.low(i), positive = object_->logDataLimits.high(i);
        if (low(i) <= 0 && high(i) > 0) {
            const bool isNegative = low(i) < 0 && (std::isfinite(low(i)) || gathered_[i].low < 0);
            if (isNegative && wm_IsExposePending(gf_window(get_parent_figure(object_))) &&
                !std::exchange(axes_.warnedOfNegativeData, true))
                dqWarningMsgIdAndTxt("ZEVRA:Axes:NegativeDataInLogAxis", "Negative data ignored");
            fixed_.fixLow(i);
            if (positive != realMax && high(i) >= positive)
                low(i) = positive;
            else
                hasData = false;
        } else if (low(i) < 0 && high(i) == 0) {
            fixed_.fixHigh(i);
            if (negative != -realMax && negative >= low(i))
                high(i) = negative;
            else
                hasData = false;
        }
    }
    return hasData;
}

void AxisLimits::narrowToShownData() {
    Box box;
    std::copy_n(object_->dataLimits.values, 2 * axisCount, box.limits);
    box.fixed = fixed_;
    accumulateConstrainedChildLimits(object_, box);
    std::copy_n(box.limits, 2 * axisCount, object_->dataLimits.values);
}

void AxisLimits::widenEqualLimits(int i) {
    double &lo = low(i), &hi = high(i);
    data_.limitsWereEqual[i] = lo == hi;
    if (lo == realMax || hi == -realMax) {
        lo = 0;
        hi = 1;
    }
    if (!data_.limitsWereEqual[i]) return;
    const bool isLog = i < axisCount && axes_.scale[i] == SCALE_LOG;
    if (!isLog) {
        // Adding 1 to a very large number does not change it.
        const double step = std::max(1.0, 4 * std::numeric_limits<double>::epsilon() * std::abs(lo));
        lo -= step;
        hi += step;
    } else if (hi > 0) {
        lo /= 10;
        hi *= 10;
    } else if (hi < 0) {
        lo *= 10;
        hi /= 10;
    } else {
        hi = 1;
    }
}

// An infinite end, which only manual limits have, follows the data.
void AxisLimits::replaceInfiniteEnds(int i) {
    double &lo = low(i), &hi = high(i);
    const Span& data = gathered_[i];
    if (lo == -INFINITY) {
        lo = data.isEmpty() ? 0 : data.low;
        if (!(lo < hi)) lo = hi - 1;
    }
    if (hi == INFINITY) {
        hi = data.isEmpty() ? 0 : data.high;
        if (!(lo < hi)) hi = lo + 1;
    }
}

void AxisLimits::compute() {
    const bool meetsData = applyManualLimits();
    gathered_ = LimitAccumulator(axes_, Includes::honoured).below(object_);
    for (int i = 0; i < limitCount; ++i) {
        if (i >= axisCount || !fixed_.any(i)) {
            low(i) = gathered_[i].low;
            high(i) = gathered_[i].high;
        }
        object_->logDataLimits.low(i) = gathered_[i].negative;
        object_->logDataLimits.high(i) = gathered_[i].positive;
    }
    const bool hasShownData = clampLogDataLimits() && meetsData;
    for (int i : {DIM_COLOR, DIM_ALPHA})
        if (isManual(i)) std::copy_n(axes_.limits[i], 2, &low(i));

    const int count = fixed_.any(DIM_X) + fixed_.any(DIM_Y) + fixed_.any(DIM_Z);
    if (count == 1 || count == 2) {
        for (int i = 0; i < axisCount; ++i) {
            if (fixed_.any(i)) continue;
            low(i) = realMax;
            high(i) = -realMax;
        }
        if (hasShownData) narrowToShownData();
    }
    for (int i = 0; i < limitCount; ++i) {
        widenEqualLimits(i);
        replaceInfiniteEnds(i);
        data_.renderLimits[i][0] = low(i);
        data_.renderLimits[i][1] = high(i);
    }
}

}  // namespace

void computeAxisDataLimits(AxisRenderData& data) { AxisLimits(data).compute(); }
