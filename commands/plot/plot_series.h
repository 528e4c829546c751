// The plot commands when they make series: lines of the host's class graph2d.lineseries, which remember where their
// data and their look came from. Unlike plain lines, they can continue the colour order of an axes that is held.
#pragma once

struct dqArray_tag;

void plotSeriesFcn(int nlhs, dqArray_tag** plhs, int fcn, int nrhs, dqArray_tag** prhs);  // like gsPlotFcn
