// The plot commands when they make series: lines of the host's class graph2d.lineseries, which record the sources of
// their data and style. Unlike plain lines, they can continue the colour order of an axes that is held.
#pragma once

struct dqArray_tag;

void plotSeriesFcn(int nlhs, dqArray_tag** plhs, int fcn, int nrhs, dqArray_tag** prhs);  // like gsPlotFcn
