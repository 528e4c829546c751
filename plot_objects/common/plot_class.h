// What the classes of all plot objects have in common beside their properties (shared_property_rows.h): where a new
// object goes, how it starts, and its command.
#pragma once

#include "object_model/object_class.h"
#include "object_model/object_creation.h"

namespace qv::plot {

// Default parents. The current axes is that of the current figure; both are made when there are none.
GObject_tag* currentAxes(GObject_tag* candidate);  // whatever the candidate
GObject_tag* givenOrCurrentAxes(GObject_tag* candidate);

// Last steps of creators. Every new object lies in the plane z = 0.
void startFlat(GObject_tag*, int primitiveCount);
void startInUnitSquare(GObject_tag*, int primitiveCount);  // and reaches from 0 to 1 in x and y

// Which of n points (or rows, or columns) get selection handles: one at each of so many steps, and always the last.
std::vector<int> highlightedPlaces(int n, int steps);

// The command of a class that takes property settings alone.
void runPlotCommand(const CreationCommand&, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

}  // namespace qv::plot
