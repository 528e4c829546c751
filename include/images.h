// The geometry of images, for libraries that place or print them.
#pragma once

#include "include/export.h"
#include "include/value_types.h"

// Computes the outer edges of n cells whose first and last centres are the first and last positions. Without positions
// the centres are 1 to n. Both edges are NaN if n is 0. The positions are only read, and no error is raised.
QV_EXPORT void ComputeImageEdges(NReals* positions, int n, double* low, double* high);
