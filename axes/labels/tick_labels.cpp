/*
 * Turns tick values into texts and works out the boxes that these fill. Linear and logarithmic
 * labels, and exponents within one decade, share a search that adds digits until the labels read
 * back as their ticks within a tolerance. scaleFactorExponent finds a power of ten that
 * linearLabels can divide out. tickLabelAlignment picks the side of the tick, and the box
 * functions turn an anchor and an alignment into two opposite corners of the text. Code that
 * measures in the exponent font selects the axes font again afterwards.
 */
#include "axes/labels/tick_labels.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <initializer_list>
#include <limits>

#include "axes/screen_orientation.h"
#include "platform/core/format_text.h"
#include "platform/core/saturate.h"
#include "platform/window/window.h"

namespace qv::axes {
namespace {

using core::formatted;

int wholeExponent(double value) { return value == 0 ? 0 : saturate<int>(std::floor(std::log10(std::abs(value)))); }

// Turns 1.5000 into 1.5, and -0.0000 into 0.
std::string trimmed(std::string text) {
    text.erase(text.find_last_not_of(' ') + 1);
    // In a text with an exponent the last zeros count: 1.5e+20 would become 1.5e+2.
    if (text.find('.') != std::string::npos && text.find('e') == std::string::npos) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.back() == '.') text.pop_back();
    }
    return text == "-0" ? "0" : text;
}

// Returns how far labels may be from the values of their ticks. `most` is the distance that counts for a single tick.
double toleranceOf(std::span<const double> values, double most) {
    // Equal neighbours are skipped, or the tolerance would be zero. Ticks at 0, 0.5 and 1 give
    // 0.005.
    for (size_t i = 1; i < values.size(); ++i)
        if (const double distance = std::abs(values[i] - values[i - 1]); distance > 0) most = std::min(most, distance);
    return 0.01 * most;
}

struct Notation {
    const char* format;
    int fewestDigits;
};
constexpr Notation withDecimals{"%.*f", 4}, withExponent{"%.*g", 6};

// Gives all labels more digits until each of them is right when it is read back. `toNumber` returns the number that is
// shown for a tick, and `toValue` undoes it.
template <class ToNumber, class ToValue>
std::vector<std::string> rightLabels(std::span<const double> values, double tolerance,
                                     std::initializer_list<Notation> notations, ToNumber toNumber, ToValue toValue) {
    constexpr int mostDigits = 16;
    const auto isRight = [&](double value, const std::string& label) {
        double number = 0;
        core::readReal(label.data(), label.data() + label.size(), number);
        // Dividing by a factor and multiplying again can cost the last bits, so an error of two
        // epsilons of the value is accepted in any case.
        const double rounding = 2 * std::numeric_limits<double>::epsilon() * std::abs(value);
        return std::abs(toValue(number) - value) <= std::max(tolerance, rounding);
    };
    std::vector<std::string> labels(values.size());
    // Ticks at 0.00001 and 0.00002 would both read 0 with four decimals, so all labels go on to
    // six and then lose their spare zeros.
    for (const Notation& notation : notations)
        for (int digits = notation.fewestDigits; digits <= mostDigits; digits += 2) {
            std::ranges::transform(values, labels.begin(), [&](double value) {
                return trimmed(formatted(notation.format, digits, toNumber(value)));
            });
            if (std::ranges::equal(values, labels, isRight)) return labels;
        }
    // No notation was right, so the last attempt, with the most digits, has to do.
    return labels;
}

}  // namespace

// Exponents from -2 to 3 count as 0, which means no factor. The middle of the limits decides: 0 to
// 12000 has 6000 there and gives 0, while 0 to 50000 gives 4.
int scaleFactorExponent(double low, double high) {
    auto exponentOf = [](double value) {
        int exponent = wholeExponent(value);
        return exponent < -2 || exponent > 3 ? exponent : 0;
    };
    auto [least, most] = std::minmax({exponentOf(low), exponentOf(high)});
    // For -50000 to 50000 the middle is 0, and the clamp brings the result back to 4. Halving
    // before adding keeps the sum from overflowing.
    return std::clamp(exponentOf(low * 0.5 + high * 0.5), least, most);
}

std::vector<std::string> linearLabels(std::span<const double> values, int exponent, double length) {
    const double factor = std::pow(10, exponent);
    return rightLabels(
        values, toleranceOf(values, length), {withDecimals, withExponent}, [=](double value) { return value / factor; },
        [=](double number) { return number * factor; });
}

std::vector<std::string> logLabels(std::span<const double> values) {
    std::vector<std::string> labels;
    for (size_t i = 0; i < values.size(); ++i) {
        // Steps differ along a logarithmic axis, so each label takes its tolerance from its own
        // neighbours. The smallest step of the whole axis would demand needless digits of the
        // large values.
        const size_t first = i > 0 ? i - 1 : 0, end = std::min(i + 2, values.size());
        const double tolerance = toleranceOf(values.subspan(first, end - first), std::abs(values[i]));
        labels.push_back(rightLabels(values.subspan(i, 1), tolerance, {withDecimals, withExponent}, std::identity(),
                                     std::identity())[0]);
    }
    return labels;
}

const char* logLabelBase(double low, double high) { return low < 0 && high <= 0 ? "-10" : "10"; }

bool areDecades(std::span<const double> values) {
    return std::none_of(values.begin(), values.end(), [](double value) {
        double exponent = std::log10(std::abs(value));
        return std::abs(exponent - std::round(exponent)) >
               10 * std::numeric_limits<double>::epsilon() * std::abs(exponent);
    });
}

std::vector<std::string> exponentLabels(std::span<const double> values) {
    auto exponentOf = [](double value) { return std::log10(std::abs(value)); };
    // 200 and 500 both truncate to 2, so they get the exponents 2.30103 and 2.69897 instead of
    // whole ones. The logarithm drops the sign, which is taken from the first tick again.
    if (values.size() > 1 && std::trunc(exponentOf(values.front())) == std::trunc(exponentOf(values.back())))
        return rightLabels(values, toleranceOf(values, INFINITY), {withExponent}, exponentOf,
                           [&](double exponent) { return std::copysign(std::pow(10, exponent), values[0]); });
    std::vector<std::string> labels;
    for (double value : values)
        labels.push_back(formatted("%d", saturate<int>(utDoubleScalarRound(exponentOf(value)))));
    return labels;
}

bool showsExponents(const AxisRenderData& data, int axis) {
    const AxesData& axes = axesDataOf(data.axes);
    return axes.scale[axis] == SCALE_LOG && axes.tickLabelMode[axis] == MODE_AUTO &&
           (axes.tickMode[axis] == MODE_AUTO || data.decadeTickLabels[axis]);
}

std::string tickLabel(const AxisRenderData& data, int axis, int k) {
    const NStrings& labels = data.tickLabels[axis];
    const int count = labels.getCount();
    if (!count) return "";
    const bool isManual = axesDataOf(data.axes).tickLabelMode[axis] != MODE_AUTO;
    // The labels repeat if there are more ticks than labels. With three manual labels, an offset
    // of 2 and k = 1, the index is 0.
    return labels.getStringAt((k + (isManual ? data.offsetToGoodTick[axis] : 0)) % count);
}

TextAlignment tickLabelAlignment(const AxisRenderData& data, int axis) {
    // The sign of the code gives the direction between corner 0 and another: 3 leads from corner 0
    // to 3, and -3 from corner 3 to 0.
    int code = axisCornerCode(data, axis);
    auto pixel = [&](int corner) {
        const PlotBoxCorner& c = data.plotBoxCorners[corner];
        return Spoint2{saturate<int16_t>(c.x), saturate<int16_t>(c.y)};
    };
    // The labels lie on the side of the box to which the tick marks point.
    Spoint2 from = pixel(std::max(-code, 0)), to = pixel(std::max(code, 0));
    TextAlignment alignment;
    if (from.x <= to.x)
        alignment = {from.x == to.x ? H_CENTER : H_LEFT, from.y == to.y ? V_MIDDLE : V_TOP};
    else
        alignment = {H_RIGHT, from.y < to.y ? V_TOP : V_MIDDLE};
    // On the far side the labels stand above their anchors instead of hanging below.
    if (alignment.vertical == V_TOP && isOnFarSide(ViewAngles::of(data.axes), axis)) alignment.vertical = V_BOTTOM;
    return alignment;
}

namespace {

// Coordinates beyond 16 bits must saturate, or the label would wrap around into the window.
int16_t pixel(int value) { return saturate<int16_t>(value); }

int minusWidth(WinRec* window, const char* label, bool keepMinus) {
    return label[0] == '-' && !keepMinus ? wm_StringWidth(window, "-") : 0;
}

}  // namespace

// Returns the lower left and the upper right corner. An empty label gives two equal points, and
// the zero width marks its box as empty.
LabelBox placeTickLabelText(WinRec* window, Spoint2 anchor, TextAlignment alignment, const char* label,
                            bool keepMinus) {
    if (!label[0]) return {anchor, anchor};
    const int width = wm_StringWidth(window, label), height = wm_StringHeight(window);
    int x = anchor.x, y = anchor.y, minus = minusWidth(window, label, keepMinus);
    // The digits are centred without the minus: a width of 10 with a minus of 4 starts 7 left of
    // the anchor, and the digits reach from -3 to 3.
    if (alignment.horizontal == H_CENTER) x -= width / 2 + minus / 2;
    if (alignment.horizontal == H_RIGHT) x -= width;
    if (alignment.horizontal == H_LEFT) x -= minus;
    if (alignment.vertical == V_TOP) y += height;
    if (alignment.vertical == V_MIDDLE) y += 2 * height / 5;
    return {{pixel(x), pixel(y)}, {pixel(x + width), pixel(y - height)}};
}

LabelBox exponentLabelBox(WinRec* window, AxesData& axes, Spoint2 anchor, TextAlignment alignment,
                          const ExponentText& text) {
    const int height = wm_StringHeight(window), base = wm_StringWidth(window, text.base);
    const int minus = minusWidth(window, text.base, text.keepMinus);
    wm_SetWindowFont(window, &axes.expFont);
    const int exponent = wm_StringWidth(window, text.exponent), raise = wm_StringHeight(window);
    wm_SetWindowFont(window, &axes.font);

    int x = anchor.x, y = anchor.y;
    if (alignment.horizontal == H_CENTER) x -= (base + exponent) / 2 + minus / 2;
    // Room for the widest exponent keeps the bases of right-aligned labels in one column.
    if (alignment.horizontal == H_RIGHT) x -= base + std::max(exponent, text.widestExponent);
    if (alignment.horizontal == H_LEFT) x -= minus;
    if (alignment.vertical == V_TOP) y += 2 * raise;
    if (alignment.vertical == V_MIDDLE) y += 2 * height / 5;
    return {{pixel(x), pixel(y)}, {pixel(x + base + exponent), pixel(y - 2 * raise)}};
}

int widestExponent(WinRec* window, AxesData& axes, double low, double high) {
    auto text = [](double limit) { return formatted("%d", saturate<int>(std::floor(std::log10(std::abs(limit))))); };
    // The limits are enough, since no whole number between them is written longer than both. 0.001
    // and 100 give "-3" and "2", so "-3" is measured.
    std::string lowText = text(low), highText = text(high);
    wm_SetWindowFont(window, &axes.expFont);
    int width = wm_StringWidth(window, (lowText.size() > highText.size() ? lowText : highText).c_str());
    wm_SetWindowFont(window, &axes.font);
    return width;
}

}  // namespace qv::axes
