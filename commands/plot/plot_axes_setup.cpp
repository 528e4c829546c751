#include "commands/plot/plot_axes_setup.h"

#include <algorithm>

#include "axes/axis_render_data.h"
#include "axes/properties/accessors.h"
#include "include/property_access.h"

namespace qv::commands {

namespace {

constexpr double fromAbove[2] = {0, 90};
bool isSeenFromAbove(GObject_tag* axes) { return std::equal(fromAbove, fromAbove + 2, get_axis_view(axes)); }

enum Scale { linear = 0, logarithmic = 1 };
constexpr struct {
    int function;
    const char* property;
    int value;
} settings[] = {
    // in the order in which they are made
    {plainPlot, "XScale", linear},
    {plainPlot, "YScale", linear},
    {logLogPlot, "XScale", logarithmic},
    {logLogPlot, "YScale", logarithmic},
    {logLogPlot, "XMinorTick", 1},
    {logLogPlot, "YMinorTick", 1},
    {semiLogXPlot, "XScale", logarithmic},
    {semiLogXPlot, "YScale", linear},
    {semiLogXPlot, "XMinorTick", 1},
    {semiLogYPlot, "XScale", linear},
    {semiLogYPlot, "YScale", logarithmic},
    {semiLogYPlot, "YMinorTick", 1},
    {plot3D, "ZScale", linear},
    {plot3D, "XScale", linear},
    {plot3D, "YScale", linear},
};

}  // namespace

// Listeners of each change may delete the axes.
void setUpAxes(const ObjectRef& axes, int plotFunction) {
    if (plotFunction == filledPolygons) plotFunction = plainPlot;
    if (plotFunction == filledPolygons3D) plotFunction = plot3D;
    if (plotFunction != plot3D) {
        goSetPointer(axes.get(), "View", const_cast<double*>(fromAbove));
        goSetInt(axes.get(), "Box", 1);
    } else if (axes && isSeenFromAbove(axes.get())) {
        goSetPointer(axes.get(), "View", const_cast<double*>(get_axis_default_view3d()));
    }
    for (const auto& each : settings)
        if (each.function == plotFunction) goSetInt(axes.get(), each.property, each.value);
}

}  // namespace qv::commands
