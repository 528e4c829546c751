/*
 * Reads line specs and deals out looks in turn. A StyleCycle keeps one position in the colours and
 * one in the styles; next fills in what the line spec leaves open and moves only positions it has
 * used.
 */
#include "commands/plot/plot_style_cycle.h"

#include "axes/properties/accessors.h"
#include "object_model/properties/value_advice.h"
#include "platform/core/error_advice.h"

namespace qv::commands {

std::optional<LineSpec> lineSpecOf(dqArray_tag* value) {
    LineSpec spec;
    Color_tag* color = nullptr;
    if (!Matrix_to_LineSpec(value, &color, &spec.lineStyle, &spec.marker)) return std::nullopt;
    spec.color.reset(color);
    // An array of numbers must give a colour to be a line spec, while text may give just a style
    // or a marker.
    if (!color && !dqIs(value, dqCHAR)) return std::nullopt;
    return spec;
}

LineSpec requireLineSpec(dqArray_tag* value) {
    std::optional<LineSpec> spec = value ? lineSpecOf(value) : LineSpec();
    if (spec) return std::move(*spec);
    // The error is raised and caught at once, so that advice can be added before it travels on.
    try {
        dqErrorMsgIdAndTxt("ZEVRA:plot:UnrecognizedLineStyleParameter", "Error in color/linetype argument");
    } catch (...) {
        if (!isPropertyName(LINE_object, value))  // for which the command has other advice
            dqAdvise("It joins a colour (r g b c m y k w), a line (- -- : -.) and a marker, as in 'r--o'.");
        throw;
    }
}

StyleCycle::StyleCycle(GObject_tag* axes) {
    const ColorList& colors = *get_axis_colororder(axes);
    for (int i = 0; i < colors.count; ++i) colors_.emplace_back(copy_ColorPtr(colors.colors[i]));
    const LineStyleList& styles = *get_axis_linestyleorder(axes);
    for (size_t i = 0; i < styles.styles.size(); ++i) styles_.push_back({nullptr, styles.styles[i], styles.markers[i]});
    // An empty order gets one entry, because positions are taken modulo the count.
    if (styles_.empty()) styles_.push_back({nullptr, LINE_SOLID, MARKER_NONE});
}

void StyleCycle::resumeAt(int colorIndex, int styleIndex) {
    color_ = colorIndex % colors_.size();
    style_ = styleIndex % styles_.size();
}

LineLook StyleCycle::next(const LineSpec& spec) {
    LineLook look;
    // With two colours and two styles, four plain lines get colour and style 0 0, 1 0, 0 1 and 1
    // 1. A line spec with only a marker draws no line, and moves the colour but not the style.
    if (spec.lineStyle < 0 && spec.marker < 0) {
        look = styles_[style_];
        look.isStyleFromOrder = true;
        // All colours first, then the next style; where the colour is given, each line has a style of its own.
        if (spec.color || color_ + 1 == colors_.size()) style_ = (style_ + 1) % styles_.size();
    } else {
        look.lineStyle = spec.lineStyle < 0 ? LINE_NONE : spec.lineStyle;
        look.marker = spec.marker < 0 ? MARKER_NONE : spec.marker;
    }
    look.color = spec.color.get();
    if (!look.color) {
        look.color = colors_[color_].get();
        look.isColorFromOrder = true;
        color_ = (color_ + 1) % colors_.size();
    }
    return look;
}

}  // namespace qv::commands
