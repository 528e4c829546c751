// Functions of figures and their windows that lower folders call.
#pragma once

#include "include/figures.h"
#include "include/graphics_objects.h"
#include "platform/window/window.h"

struct DefaultNode;
struct PropertyRecord;
union PropertyValue;

const Color_tag* gf_BackgroundColor(GObject_tag* figure);
const Color_tag* gf_BlackColor(GObject_tag* figure);
const Color_tag* gf_WhiteColor(GObject_tag* figure);
const zkrect* gf_ContainerRect(GObject_tag* figure);
bool isFORGEFigure(GObject_tag*);               // whether it is open in the layout tool
bool isBehindModalWindow(GObject_tag* figure);  // or will be, as soon as a new figure is shown
void set_figure_CurrentAxesNotify(GObject_tag* figure, GObject_tag* axes);
void figureInvalidateRect(GObject_tag* figure, const zkrect*);
bool isFigureWindowBeingRecreated();  // true if the window of any figure is
ClipRegion* gf_InvalidRegion(GObject_tag* figure);
void sf_InvalidRegion(GObject_tag* figure, ClipRegion*);
void figureCommitWindow(GObject_tag* figure);
void set_figure_UpdateEventPending(GObject_tag* figure, int pending);  // its update event is sent at the next commit
int figureCloseRequest(WinRec_tag*);                                   // runs CloseRequestFcn; returns 1 on success
void figureRenderNone(GObject_tag* figure);                            // erases the window, draws no child
GObject_tag* callNewplot();
void callNewplotWithHandle(GObject_tag*);
void watchRootForFigures(GObject_tag* root);
bool figureShowAfterCreate(GObject_tag* figure, bool created, bool force);  // true: the figure was deleted meanwhile
void sf_PendingEditText(double figureHandle, double textHandle);
// Accepts rows of red, green and blue from 0 to 1. Returns its argument, or a new array if it had to be converted.
dqArray_tag* checkColormapMatrix(dqArray_tag*);
dqArray_tag* Colormap_get_convert_fcn(PropertyRecord*, GObject_tag*, DefaultNode* chain, const PropertyValue*,
                                      utEnumTable*);
