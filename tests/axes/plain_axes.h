// An axes made of its records alone, without figure, events and children.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "axes/axis_render_data.h"
#include "axes/mapping/data_mapping.h"
#include "axes/update_steps.h"
#include "platform/window/window.h"

struct PlainAxes {
    GObject_tag object;
    AxesData data;
    AxisRenderData& render;
    WinRec* window;

    // Limits of x, y and z, which are widened to ticks like those of data.
    explicit PlainAxes(std::initializer_list<double> limits = {0, 1, 0, 1, 0, 1});
    ~PlainAxes();

    void look(double azimuth, double elevation);  // sets the view, as a user does
    void update();
    Real_point3 pixel(double x, double y, double z) const;

    std::string labels(int axis) const;  // of the ticks in range, with the factor's exponent
    std::vector<zkrect> labelBoxes(int axis) const;
};

extern std::vector<std::string> warnings;  // identifiers, since the last clear
