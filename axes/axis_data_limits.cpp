// What the children of an axes span, and the limits that the axes shows for it.
#include "axes/axis_data_limits.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "axes/drawing/child_order.h"
#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "object_model/values/conversion.h"

namespace {

constexpr double realMax = std::numeric_limits<double>::max();

// One dimension: x, y, z, colour or alpha. Nothing gathered yet: the ends stand at the wrong end.
struct Span {
    double low = realMax, high = -realMax;
    double negative = -realMax, positive = realMax;  // the values next to zero

    bool isEmpty() const { return low == realMax || high == -realMax; }
    void extendTo(const double* limits) {  // lowest and highest; infinities and NaN do not count
        if (std::isfinite(limits[0])) low = std::min(low, limits[0]);
        if (std::isfinite(limits[1])) high = std::max(high, limits[1]);
    }
    void comeNearZero(const double* nearZero) {
        if (std::isfinite(nearZero[0]) && nearZero[0] < 0) negative = std::max(negative, nearZero[0]);
        if (std::isfinite(nearZero[1]) && nearZero[1] > 0) positive = std::min(positive, nearZero[1]);
    }
};
using Spans = std::array<Span, 5>;

// Whether a child that asks to be left out of a limit is.
enum class LeftOut { counted, respected };

class ChildSpans {
public:
    ChildSpans(const AxesData& axes, LeftOut leftOut) : axes_(axes), countsAll_(leftOut == LeftOut::counted) {}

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
        if (!ggo_visible(child)) return;
        if (qv::axes::isGroup(child)) {
            addChildrenOf(child);
            computeOwnTransformedLimits(child);  // the groups around it follow on the way out
        }
        for (int i = 0; i < 5; ++i) {
            if (!ggo_limitIncludes(child)[i] && !(countsAll_ && i < 3)) continue;
            spans_[i].extendTo(&child->dataLimits.values[2 * i]);
            if (i < 3 && axes_.scale[i] == SCALE_LOG) spans_[i].comeNearZero(&child->logDataLimits.values[2 * i]);
        }
    }

    const AxesData& axes_;
    const bool countsAll_;
    Spans spans_;
};

// Limits of x, y and z, of which some are given. The others follow from the data that show within these.
struct Box {
    double limits[6];
    int given[6];  // low and high end of each

    bool isGiven(int i) const { return given[2 * i] || given[2 * i + 1]; }
    void extendTo(const DataLimits& data) {
        for (int i = 0; i < 3; ++i) {
            if (isGiven(i)) continue;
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

// A patch without gaps that lies between the given limits spans exactly its data limits. That saves building its
// coordinates for every frame.
bool isCutOff(GObject_tag* patch, const Box& box) {
    for (int i = 0; i < 3; ++i) {
        const bool liesBetween = box.given[2 * i] && box.given[2 * i + 1] &&
                                 patch->dataLimits.low(i) >= box.limits[2 * i] &&
                                 patch->dataLimits.high(i) <= box.limits[2 * i + 1];
        if (box.isGiven(i) && !liesBetween) return true;
    }
    return patchHasGaps(patch);
}

void accumulateConstrainedChildLimits(GObject_tag* parent, Box& box);

void addShownPart(GObject_tag* child, Box& box) {
    if (!IsClassGraphicalComponent(child->classId)) return accumulateConstrainedChildLimits(child, box);
    if (!ggo_visible(child) || !GO_OkToRender(child, CHECK_SILENTLY)) return;
    Box extended = box;
    if (child->classId == GROUP_object) {  // the children of a transform are not where their data say
        accumulateConstrainedChildLimits(child, extended);
    } else if (utInstanceOf(LINE_object, child->classId)) {
        ComputeConstrainedDataLimits(extended.limits, extended.given, get_line_xdata(child), get_line_ydata(child),
                                     get_line_zdata(child), false);
    } else if (utInstanceOf(PATCH_object, child->classId) && isCutOff(child, box)) {
        const PatchCoordinates data[3] = {PatchCoordinates(get_patch_XData(child)),
                                          PatchCoordinates(get_patch_YData(child)),
                                          PatchCoordinates(get_patch_ZData(child))};
        const NReals x = data[0].view(), y = data[1].view(), z = data[2].view();
        ComputeConstrainedDataLimits(extended.limits, extended.given, &x, &y, &z, true);
    } else {
        extended.extendTo(child->dataLimits);
    }
    for (int i = 0; i < 3; ++i)
        if (ggo_limitIncludes(child)[i]) std::copy_n(extended.limits + 2 * i, 2, box.limits + 2 * i);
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
    bool isGiven(int i) const { return given_[2 * i] || given_[2 * i + 1]; }

    bool applyManualLimits();
    bool clampLogDataLimits();
    void narrowToShownData();
    void widenEqualLimits(int i);
    void replaceInfiniteEnds(int i);

    AxisRenderData& data_;
    AxesData& axes_;
    GObject_tag* object_;
    Spans gathered_;
    int given_[6] = {};
};

// False when the data lie beside the limits that the user gave.
bool AxisLimits::applyManualLimits() {
    if (!isManual(0) && !isManual(1) && !isManual(2)) return true;
    const Spans all = ChildSpans(axes_, LeftOut::counted).below(object_);
    bool meets = true;
    for (int i = 0; i < 3; ++i) {
        if (!isManual(i)) continue;
        const double* limits = axes_.limits[i];
        meets = meets && !(limits[0] > all[i].high || all[i].low > limits[1]);
        low(i) = limits[0];
        high(i) = limits[1];
        given_[2 * i] = given_[2 * i + 1] = 1;
    }
    return meets;
}

// A log axis shows one side of zero: the positive one where there is a choice.
bool AxisLimits::clampLogDataLimits() {
    bool hasData = true;
    for (int i = 0; i < 3; ++i) {
        if (axes_.scale[i] != SCALE_LOG) continue;
        const double negative = object_->logDataLimits.low(i), positive = object_->logDataLimits.high(i);
        if (low(i) <= 0 && high(i) > 0) {
            const bool isNegative = low(i) < 0 && (std::isfinite(low(i)) || gathered_[i].low < 0);
            if (isNegative && wm_IsExposePending(gf_window(get_parent_figure(object_))))
                dqWarningMsgIdAndTxt("ZEVRA:Axes:NegativeDataInLogAxis", "Negative data ignored");
            given_[2 * i] = 1;
            if (positive != realMax && high(i) >= positive)
                low(i) = positive;
            else
                hasData = false;
        } else if (low(i) < 0 && high(i) == 0) {
            given_[2 * i + 1] = 1;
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
    std::copy_n(object_->dataLimits.values, 6, box.limits);
    std::copy_n(given_, 6, box.given);
    accumulateConstrainedChildLimits(object_, box);
    std::copy_n(box.limits, 6, object_->dataLimits.values);
}

void AxisLimits::widenEqualLimits(int i) {
    double &lo = low(i), &hi = high(i);
    data_.limitsWereEqual[i] = lo == hi;
    if (lo == realMax || hi == -realMax) {
        lo = 0;
        hi = 1;
    }
    if (!data_.limitsWereEqual[i]) return;
    const bool isLog = i < 3 && axes_.scale[i] == SCALE_LOG;
    if (!isLog) {
        lo -= 1;
        hi += 1;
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
    gathered_ = ChildSpans(axes_, LeftOut::respected).below(object_);
    for (int i = 0; i < 5; ++i) {
        if (i >= 3 || !isGiven(i)) {
            low(i) = gathered_[i].low;
            high(i) = gathered_[i].high;
        }
        object_->logDataLimits.low(i) = gathered_[i].negative;
        object_->logDataLimits.high(i) = gathered_[i].positive;
    }
    const bool hasShownData = clampLogDataLimits() && meetsData;
    for (int i = 3; i < 5; ++i)
        if (isManual(i)) std::copy_n(axes_.limits[i], 2, &low(i));

    const int count = isGiven(0) + isGiven(1) + isGiven(2);
    if (count == 1 || count == 2) {
        for (int i = 0; i < 3; ++i) {
            if (isGiven(i)) continue;
            low(i) = realMax;
            high(i) = -realMax;
        }
        if (hasShownData) narrowToShownData();
    }
    for (int i = 0; i < 5; ++i) {
        widenEqualLimits(i);
        replaceInfiniteEnds(i);
        data_.renderLimits[i][0] = low(i);
        data_.renderLimits[i][1] = high(i);
    }
}

}  // namespace

void computeAxisDataLimits(AxisRenderData& data) { AxisLimits(data).compute(); }
