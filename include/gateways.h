// The commands that have an exported entry; the others are in the table of library.h.
// A gateway borrows its nrhs arguments, stores new arrays in plhs, and reports failure by throwing a host error.
#pragma once

#include "include/export.h"

struct dqArray_tag;

// Objects of every class
QV_EXPORT void qvGet(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvSet(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvIshandle(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvFindobj(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvCopyobj(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvConvertUnitsV7(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvDelete(dqArray_tag* handles);
enum GetSetAppData { getAppData, setAppData, isAppData, removeAppData };
QV_EXPORT void getSetAppData(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs, int mode);

// Figures and axes
QV_EXPORT void qvFigure(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvAxes(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
// Called like a listener: the third argument is the parent of the grid. Does nothing while no layout is due.
QV_EXPORT void qvSubplotLayout(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
// Its argument is an axes in a grid, whose parent is laid out at its figure's next update event.
QV_EXPORT void qvSubplotLayoutInvalid(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

// Plot objects
QV_EXPORT void qvText(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvLight(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvSurface(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvRectangle(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvImage(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvGroup(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvTransform(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

// The plot family. fcn selects the command; the switch chooses between series and plain lines.
extern "C" QV_EXPORT void gsPlotFcn(int nlhs, dqArray_tag** plhs, int fcn, int nrhs, dqArray_tag** prhs);
QV_EXPORT void gsPlotFcnSwitch(bool useSeries, int nlhs, dqArray_tag** plhs, int fcn, int nrhs, dqArray_tag** prhs);

// Frames and movies
QV_EXPORT void qvGetframeNew(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvMovieNew(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);  // plays frame structs
QV_EXPORT void qvMovieOld(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);  // plays a movie matrix

// Java beans
QV_EXPORT void qvHcreate(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
QV_EXPORT void qvHregister(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
