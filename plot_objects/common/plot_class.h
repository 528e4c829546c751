// What all classes of plot objects share: default parents, initial values, selection handles and the creation command.
// Their shared properties are in shared_property_rows.h.
#pragma once

#include "object_model/object_class.h"
#include "object_model/object_creation.h"
#include "plot_objects/common/pixel_points.h"

namespace qv::plot {

// Default parents. The current axes is that of the current figure; both are made when there are none.
GObject_tag* currentAxes(GObject_tag* candidate);  // ignores the candidate
GObject_tag* givenOrCurrentAxes(GObject_tag* candidate);

// Last steps of creators. Every new object lies in the plane z = 0.
void startFlat(GObject_tag*, int primitiveCount);
void startInUnitSquare(GObject_tag*, int primitiveCount);  // also sets the x and y limits to [0 1]

// Returns which of n points, rows or columns get selection handles: `steps` evenly spaced ones, and always the last.
std::vector<int> highlightedPlaces(int n, int steps);

// For hit tests: returns the axes, once its data and the bounds of the object are up to date. Null if there is none, or
// if a listener has deleted the object.
GObject_tag* axesWithCurrentBounds(GObject_tag* object);
// Whether a click lies in a face, or as near to its outline as the tolerance. The corners may lie anywhere.
bool isClicked(Spoint2 click, double tolerance, PixelPoints outline);

// Runs the creation command of a class that takes no positional arguments.
void runPlotCommand(const CreationCommand&, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

}  // namespace qv::plot
