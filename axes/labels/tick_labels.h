// The strings of tick labels, and their boxes.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "axes/axis_render_data.h"

namespace qv::axes {

// The n of the "x 10" factor that is taken out of the labels of a linear axis; 0 for none.
int scaleFactorExponent(double low, double high);

// The texts of ticks. Read back, each is its value to a hundredth of the distance to the next tick; on a log axis,
// where each label has its own decimals, also to a hundredth of the value. `length` is that of the axis.
std::vector<std::string> linearLabels(std::span<const double> values, int exponent, double length);
std::vector<std::string> logLabels(std::span<const double> values);

// A log axis shows exponents of "10" or "-10", unless it has manual ticks that are not all powers of ten.
const char* logLabelBase(double low, double high);
bool areDecades(std::span<const double> values);
std::vector<std::string> exponentLabels(std::span<const double> values);
bool showsExponents(const AxisRenderData&, int axis);

std::string tickLabel(const AxisRenderData&, int axis, int k);  // of tick k in range; manual labels repeat

struct TextAlignment {
    int horizontal, vertical;  // TextHorzAlign, TextVertAlign
};
TextAlignment tickLabelAlignment(const AxisRenderData&, int axis);

// A text beside a tick. Text and anchor are in window pixels; the window's font is the axes font before and
// after.
struct LabelBox {
    Spoint2 origin, corner;  // left end of the baseline, top right
};
LabelBox placeTickLabelText(WinRec*, Spoint2 anchor, TextAlignment, const char* label, bool keepMinus);

struct ExponentText {
    const char *base, *exponent;
    int widestExponent = 0;  // of the axis, so that labels above each other line up; 0: only its own
    bool keepMinus = false;
};
LabelBox exponentLabelBox(WinRec*, AxesData&, Spoint2 anchor, TextAlignment, const ExponentText&);
int widestExponent(WinRec*, AxesData&, double low, double high);  // in pixels of the exponent font

}  // namespace qv::axes
