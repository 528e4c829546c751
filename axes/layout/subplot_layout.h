// Grids of axes with common margins.
#pragma once

#include "include/export.h"
#include "platform/core/core.h"

// Called like a listener: the third argument is the parent of the grid. Does nothing while no layout is due.
QV_EXPORT void qvSubplotLayout(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
// Its argument is an axes in a grid, whose parent is laid out at its figure's next update event.
QV_EXPORT void qvSubplotLayoutInvalid(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
