/*
 * Prepares an axes for the kind of plot that is drawn in it, by setting properties through the
 * general property interface. The view and box come first, then the rows of the settings table
 * that match the plot function. As listeners can delete the axes between two steps, the pointer is
 * fetched anew from the reference for each of them.
 */
#include "commands/plot/plot_axes_setup.h"

#include <algorithm>

#include "axes/axis_render_data.h"
#include "axes/properties/accessors.h"
#include "include/property_access.h"

namespace qv::commands {

namespace {

constexpr double fromAbove[2] = {0, 90};
bool isSeenFromAbove(GObject_tag* axes) { return std::equal(fromAbove, fromAbove + 2, get_axis_view(axes)); }

// Applied in this order
constexpr struct {
    int function;
    const char* property;
    int value;
} settings[] = {
    {plainPlot, "XScale", SCALE_LINEAR},    {plainPlot, "YScale", SCALE_LINEAR},    {logLogPlot, "XScale", SCALE_LOG},
    {logLogPlot, "YScale", SCALE_LOG},      {logLogPlot, "XMinorTick", true},       {logLogPlot, "YMinorTick", true},
    {semiLogXPlot, "XScale", SCALE_LOG},    {semiLogXPlot, "YScale", SCALE_LINEAR}, {semiLogXPlot, "XMinorTick", true},
    {semiLogYPlot, "XScale", SCALE_LINEAR}, {semiLogYPlot, "YScale", SCALE_LOG},    {semiLogYPlot, "YMinorTick", true},
    {plot3D, "ZScale", SCALE_LINEAR},       {plot3D, "XScale", SCALE_LINEAR},       {plot3D, "YScale", SCALE_LINEAR},
};

}  // namespace

// Listeners of each change may delete the axes.
void setUpAxes(const ObjectRef& axes, int plotFunction) {
    // The table has no rows for polygons; they use those of the plain plot of the same dimension.
    if (plotFunction == filledPolygons) plotFunction = plainPlot;
    if (plotFunction == filledPolygons3D) plotFunction = plot3D;
    if (plotFunction != plot3D) {
        goSetPointer(axes.get(), "View", const_cast<double*>(fromAbove));
        // Flat plots always get the view from above and a box. In three dimensions, only a view of
        // exactly 0, 90 is replaced, so a view such as 30, 20 survives, and the box is left alone.
        goSetInt(axes.get(), "Box", true);
    } else if (axes && isSeenFromAbove(axes.get())) {
        goSetPointer(axes.get(), "View", const_cast<double*>(get_axis_default_view3d()));
    }
    for (const auto& each : settings)
        if (each.function == plotFunction) goSetInt(axes.get(), each.property, each.value);
}

}  // namespace qv::commands
