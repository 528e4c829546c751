// Keeps the texts around an axes apart.
#include "axes/labels/spacing.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "axes/mapping/data_mapping.h"
#include "axes/tick_geometry.h"
#include "include/internal/figure_services.h"
#include "object_model/values/device_pixels.h"
#include "platform/core/saturate.h"
#include "platform/window/window.h"

namespace qv::axes {
namespace {

// Distances between texts. They are given in pixels of the screen, of which each covers several on a page.
struct Gaps {
    const double pixel;
    const int beside = scaled(7), above = scaled(2);  // the least between two labels
    const int corner = scaled(2);                     // they may touch with their corners

    explicit Gaps(const AxisRenderData& data) : pixel(devicePixelsPerPixel(gf_window(get_parent_figure(data.axes)))) {}
    // In 16 bits, so that sums with the places of labels stay in range whatever the root's ScreenPixelsPerInch is.
    int scaled(double distance) const { return saturate<int16_t>(std::round(distance * pixel)); }
};

bool isEmpty(const zkrect& r) { return r.left == r.right; }

bool areTooClose(const zkrect& a, const zkrect& b, const Gaps& gaps) {
    if (isEmpty(a) || isEmpty(b)) return false;
    const zkrect wide{a.top + gaps.corner, a.left - gaps.beside, a.bottom - gaps.corner, a.right + gaps.beside};
    const zkrect high{a.top - gaps.above, a.left + gaps.corner, a.bottom + gaps.above, a.right - gaps.corner};
    return guiSectRect(&wide, &b) || guiSectRect(&high, &b);
}

// Returns the angle of an axis on screen; 0 is horizontal.
double steepness(const AxisRenderData& data, int axis) {
    const Spoint2 a = pixelOnAxis(data, axis, 0), b = pixelOnAxis(data, axis, 1);
    return std::atan2(std::abs(b.y - a.y), std::abs(b.x - a.x));
}

class TickLabelSpacing {
public:
    TickLabelSpacing(AxisRenderData& data, WinRec* window, int axis)
        : data_(data), axis_(axis), unused_(wm_StringHeight(window) - wm_StringCapHeight(window)), gaps_(data) {}

    void moveInwards(int k);
    void leaveOutCrowded();

private:
    Spoint2* tickAt(int k) { return data_.tickPixels[axis_] + k * pointsPerTick; }
    zkrect inkOf(int axis, int k) const {
        zkrect box = tickLabelBox(data_, axis, k);
        if (!isEmpty(box)) box.top += unused_;
        return box;
    }
    zkrect neighbourOf(int k) const;

    AxisRenderData& data_;
    const int axis_;
    const int unused_;  // the pixels of a text line above its digits
    const Gaps gaps_;
};

// Returns the end label of a flatter axis that is too close to label k; empty if there is none.
zkrect TickLabelSpacing::neighbourOf(int k) const {
    const zkrect own = inkOf(axis_, k);
    for (int other = 0; other < axisCount; ++other) {
        const double steeper = steepness(data_, axis_) - steepness(data_, other);
        if (!(steeper > 0 || (steeper == 0 && other < axis_))) continue;
        const int count = data_.tickPixels[other] ? data_.numTicksInRange[other] : 0;
        for (int end = 0; end < count; end += std::max(count - 1, 1))
            if (const zkrect label = inkOf(other, end); areTooClose(own, label, gaps_)) return label;
    }
    return {};
}

// Moves a label along its axis, away from the end.
void TickLabelSpacing::moveInwards(int k) {
    const zkrect own = inkOf(axis_, k), taken = neighbourOf(k);
    if (isEmpty(taken)) return;
    Spoint2* tick = tickAt(k);
    const Spoint2 middle = pixelOnAxis(data_, axis_, 0.5);
    const int dx = middle.x - tick[tickBase].x, dy = middle.y - tick[tickBase].y;
    const double across = gaps_.beside + (dx > 0 ? taken.right - own.left : own.right - taken.left);
    const double along = gaps_.above + (dy > 0 ? taken.bottom - own.top : own.bottom - taken.top);
    const double part = std::min(across / std::abs(dx), along / std::abs(dy));
    if (!(part < 0.5)) return;
    for (Spoint2* p : {&tick[labelAnchor], &tick[labelCorner]})
        *p = {saturate<int16_t>(std::round(p->x + part * dx)), saturate<int16_t>(std::round(p->y + part * dy))};
}

// Shows every second label, every third and so on if they need the room: an axis with gaps here and there is hard to
// read. Only the last label may be missing.
void TickLabelSpacing::leaveOutCrowded() {
    const int count = data_.numTicksInRange[axis_];
    std::vector<zkrect> boxes;
    for (int k = 0; k < count; ++k) boxes.push_back(isEmpty(neighbourOf(k)) ? inkOf(axis_, k) : zkrect{});
    const int first = int(std::ranges::find_if_not(boxes, isEmpty) - boxes.begin());
    const auto endWith = [&](int step) {  // behind the last label that shows; 0 if the labels are too close
        for (int k = first + step; k < count; k += step)
            if (areTooClose(boxes[k], boxes[k - step], gaps_)) return k > first + step && k + step >= count ? k : 0;
        return count;
    };
    int step = 1, end;
    while ((end = endWith(step)) == 0) ++step;
    for (int k = 0; k < count; ++k)
        if (isEmpty(boxes[k]) || (k - first) % step != 0 || k >= end)
            tickAt(k)[labelAnchor] = tickAt(k)[labelCorner] = {noPixel16, noPixel16};
}

bool coversTickLabel(const AxisRenderData& data, const zkrect& text) {
    const auto covers = [&text](const zkrect& label) { return !isEmpty(label) && guiSectRect(&text, &label); };
    for (int axis = 0; axis < axisCount; ++axis) {
        if (covers(data.scaleFactorBoxes[axis])) return true;
        for (int k = 0; k < data.numTicksInRange[axis] && data.tickPixels[axis]; ++k)
            if (covers(tickLabelBox(data, axis, k))) return true;
    }
    return false;
}

}  // namespace

zkrect tickLabelBox(const AxisRenderData& data, int axis, int k) {
    const Spoint2* tick = data.tickPixels[axis] + k * pointsPerTick;
    return {tick[labelCorner].y, tick[labelAnchor].x, tick[labelAnchor].y, tick[labelCorner].x};
}

void separateTickLabels(AxisRenderData& data, WinRec* window, int axis) {
    TickLabelSpacing labels(data, window, axis);
    const int count = data.numTicksInRange[axis];
    labels.moveInwards(0);
    if (count > 1) labels.moveInwards(count - 1);
    const AxesData& axes = axesDataOf(data.axes);
    if (axes.tickMode[axis] == MODE_AUTO && axes.tickLabelMode[axis] == MODE_AUTO) labels.leaveOutCrowded();
}

Spoint2 shiftClearOfTickLabels(const AxisRenderData& data, const zkrect& text, double dx, double dy) {
    const Gaps gaps(data);
    constexpr double step = 2, farthest = 60;  // pixels of the screen
    const double length = std::hypot(dx, dy);
    const int gap = gaps.above;
    for (double way = 0; way <= farthest && length > 0; way += step) {
        const int by = gaps.scaled(way);
        const Spoint2 shift{saturate<int16_t>(by * dx / length), saturate<int16_t>(by * dy / length)};
        zkrect room{text.top - gap, text.left - gap, text.bottom + gap, text.right + gap};
        guiOffsetRect(&room, shift.x, shift.y);
        if (!coversTickLabel(data, room)) return shift;
    }
    return {0, 0};
}

}  // namespace qv::axes
