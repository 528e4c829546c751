// Figures: their windows, places, paper and renderer. No function checks the class of its argument. Returned pointers
// are borrowed unless a comment says otherwise.
#pragma once

#include "include/export.h"
#include "platform/window/window_types.h"

struct GObject_tag;
struct RenderBuffer;
struct RenderEngine_tag;

QV_EXPORT WinRec_tag* gf_window(GObject_tag* figure);  // null for null and without a window
QV_EXPORT GObject_tag* win_to_figure(WinRec_tag*);
QV_EXPORT void set_figure_visible(GObject_tag* figure, int on);
QV_EXPORT GObject_tag* get_figure_CurrentAxis(GObject_tag* figure);  // created when there is none
QV_EXPORT void FigureHandleQVPeerQueue();
QV_EXPORT void* QKV_CreatePeerWindow(WinRec_tag*);  // raises an error on failure
QV_EXPORT void useJavaFigures();                    // no effect

// Colours
QV_EXPORT Colortable_tag* figure_get_ColortablePtr(GObject_tag* figure);
QV_EXPORT Color_tag* gf_DefaultMenuForegroundColor(GObject_tag*);  // the caller owns these two
QV_EXPORT Color_tag* gf_DefaultMenuBackgroundColor(GObject_tag*);
QV_EXPORT void FigureHandlePaletteChange(GObject_tag* figure);
QV_EXPORT int gf_nTrueColorDescendants(GObject_tag* figure);

// Places and paper. A returned pointer is valid until the same function is called again.
QV_EXPORT const zkrect* gf_PixelPosition(GObject_tag* figure);
QV_EXPORT const zkrect* gf_PixelPositionFast(GObject_tag* figure);
QV_EXPORT const zkrect* gf_PixelOuterPositionFast(GObject_tag* figure);
QV_EXPORT const zkrect* gf_last_rendered_pos(GObject_tag* figure);
QV_EXPORT const double* gf_boundingbox(GObject_tag* figure);            // PaperPosition in fractions of the paper
QV_EXPORT const zkrect* gf_PaperPositionInPixels(GObject_tag* figure);  // (0, 0, w, h)
QV_EXPORT void figurePaperSize(GObject_tag* figure, int units, double size[2]);
QV_EXPORT void figurePaperPos(GObject_tag* figure, int units, double position[4]);  // as stored
QV_EXPORT void figureCustomSize(GObject_tag* figure, double size[2]);               // inches

// Rendering. Renderers are the RenderEngineType values of render_engine.h.
QV_EXPORT int get_figure_CurrentRenderer(GObject_tag* figure);
QV_EXPORT void set_figure_Renderer(GObject_tag* figure, int renderer);      // without events
QV_EXPORT void set_figure_RendererData(GObject_tag* figure, int renderer);  // with those of Renderer
QV_EXPORT int get_figure_RendererMode(GObject_tag* figure);
QV_EXPORT void set_figure_RendererMode(GObject_tag* figure, int mode);
QV_EXPORT int gf_DetermineRenderMode(GObject_tag* figure, int zPolyMin);  // zPolyMin: wm_GetZPolyMin
QV_EXPORT void FigureSetVisualAutoMode(GObject_tag* figure, int visual);  // 0: the display's default
QV_EXPORT RenderEngine_tag* gf_RenderEngine(GObject_tag* figure);
QV_EXPORT RenderBuffer* gf_RenderBuffer(GObject_tag* figure);
enum class BitStatus { given = 0, noBufferYet = 1, failed = 2, notZbuffer = 3 };
// Returns a BitStatus. The caller frees the bits with wm_FreeWinSysBitData.
QV_EXPORT int gf_WinSysBitDataFromRenderBuffer(GObject_tag* figure, WinSysBitData** bits);
// Adds the native controls of a figure or container to the region, for engines that paint around them. Returns their
// number.
QV_EXPORT int makeControlTemplate(GObject_tag*, ClipRegion*, int horizontalOffset, int verticalOffset);
QV_EXPORT void figure_draw_full_pointer(GObject_tag* figure);  // in xor mode: erases the crosshair or brings it back
