// An empty axes in a figure of 560 by 420 pixels. The test sets its data directly and runs the steps of an update pass.
#pragma once

#include <algorithm>

#include "axes/mapping/data_mapping.h"
#include "axes/properties/automatic_values.h"
#include "axes/tick_geometry.h"
#include "axes/update_steps.h"
#include "include/figures.h"
#include "platform/window/window.h"
#include "tests/support/test_host.h"

struct PlainAxes {
    const std::string figure = host().value("figure('Position', [1 1 560 420])");
    const PassesHeld held;  // a whole pass would replace the limits
    GObject_tag& object = *static_cast<GObject_tag*>(handle2pointer(host().number("axes('Parent', " + figure + ")")));
    AxesData& data = axesDataOf(&object);
    AxisRenderData& render = *data.renderData;
    WinRec* window = gf_window(get_parent_figure(&object));

    // Limits of x, y and z, which are widened to ticks like those of data.
    explicit PlainAxes(std::initializer_list<double> limits = {0, 1, 0, 1, 0, 1}) {
        std::ranges::copy(limits, render.renderLimits[0]);
        render.positionRect = {31, 73, 374, 507};
    }
    ~PlainAxes() { host().run("delete(" + figure + ")"); }
    PlainAxes(const PlainAxes&) = delete;

    void look(double azimuth, double elevation) { set_axis_view_values(&object, azimuth, elevation); }

    void update() {
        render.renderable = true;
        render.plotBoxRect = render.positionRect;
        computeTransform(render.transforms);
        if (!render.renderable) return;
        nicefyAxesLimits(render, window);
        computeTransform(render.transforms);
        computeAxesTicks(render, window);
        computeTickLabels(render, window);
    }

    Real_point3 pixel(double x, double y, double z) const { return qv::axes::DataToPixel(render)(x, y, z); }

    // Of the ticks in range, with the factor's exponent.
    std::string labels(int axis) const {
        std::string text;
        for (int i = 0; i < render.tickLabels[axis].getCount(); ++i)
            text += render.tickLabels[axis].getStringAt(i) + std::string(" ");
        const int exponent = render.tickLabelScaleFactorExponent[axis];
        return exponent ? text + "x10^" + std::to_string(exponent) : text;
    }
    std::vector<zkrect> labelBoxes(int axis) const {
        std::vector<zkrect> boxes;
        for (int k = 0; k < render.numTicksInRange[axis]; ++k) {
            const Spoint2* tick = render.tickPixels[axis] + k * qv::axes::pointsPerTick;
            const Spoint2 origin = tick[qv::axes::labelAnchor], corner = tick[qv::axes::labelCorner];
            boxes.push_back({corner.y, origin.x, origin.y, corner.x});
        }
        return boxes;
    }
};
