// What the rest of the library asks of figures and their windows.
#pragma once

#include "include/export.h"
#include "object_model/graphics_object.h"
#include "platform/window/window.h"

struct RenderBuffer;
struct RenderEngine_tag;

QV_EXPORT WinRec_tag* gf_window(GObject_tag* figure);  // null for null and without a window
QV_EXPORT GObject_tag* win_to_figure(WinRec_tag*);
QV_EXPORT Colortable_tag* figure_get_ColortablePtr(GObject_tag* figure);
const Color_tag* gf_BackgroundColor(GObject_tag* figure);
const Color_tag* gf_BlackColor(GObject_tag* figure);
const Color_tag* gf_WhiteColor(GObject_tag* figure);
const zkrect* gf_ContainerRect(GObject_tag* figure);
QV_EXPORT const zkrect* gf_PixelPosition(GObject_tag* figure);
bool isFORGEFigure(GObject_tag*);                                    // opened in the layout tool
QV_EXPORT GObject_tag* get_figure_CurrentAxis(GObject_tag* figure);  // made when there is none
void set_figure_CurrentAxesNotify(GObject_tag* figure, GObject_tag* axes);
void figureInvalidateRect(GObject_tag* figure, const zkrect*);
bool isFigureWindowBeingRecreated();  // any figure's
ClipRegion* gf_InvalidRegion(GObject_tag* figure);
void sf_InvalidRegion(GObject_tag* figure, ClipRegion*);
void figureCommitWindow(GObject_tag* figure);
void set_figure_UpdateEventPending(GObject_tag* figure, int pending);  // its update event is sent at the next commit
int figureCloseRequest(WinRec_tag*);                                   // runs CloseRequestFcn; 1: without an error
QV_EXPORT RenderEngine_tag* gf_RenderEngine(GObject_tag* figure);
QV_EXPORT RenderBuffer* gf_RenderBuffer(GObject_tag* figure);
void figureRenderNone(GObject_tag* figure);                     // erases the window, draws no child
void FigureSetVisualAutoMode(GObject_tag* figure, int visual);  // 0: the display's default
QV_EXPORT int gf_nTrueColorDescendants(GObject_tag* figure);
GObject_tag* callNewplot();
void callNewplotWithHandle(GObject_tag*);
void watchRootForFigures(GObject_tag* root);
bool figureShowAfterCreate(GObject_tag* figure, bool created, bool force);  // true: the figure was deleted meanwhile
void sf_PendingEditText(double figureHandle, double textHandle);
// Rows of red, green and blue from 0 to 1. An array that had to be converted is a new one.
dqArray_tag* checkColormapMatrix(dqArray_tag*);
PropertyRecord::GetConvert Colormap_get_convert_fcn;
