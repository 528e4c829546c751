// Which engine draws a figure. With RendererMode auto that follows from what the figure contains.
#pragma once

#include "figure/window/native_record.h"
#include "include/figures.h"
#include "include/render_engine.h"

// A page keeps its lines and texts as long as the painters take seconds. The window has to follow changes.
enum class DrawnOn { window, page };

struct FigureCensus : FigureRenderCensus {
    explicit FigureCensus(DrawnOn target) : target(target) {}
    double facesToSort() const;  // by the painters
    const DrawnOn target;
    double unsortedFaces = 0;  // of those counted
};
void censusFigureChildren(GObject_tag* figure, FigureCensus&);  // also brings the window's counts up to date

int chooseFigureRenderer(GObject_tag* figure, int zPolyMin, DrawnOn);  // as if RendererMode were auto
int determineFigureRenderer(GObject_tag* figure, int zPolyMin, DrawnOn);
bool setFigureRenderEngine(GObject_tag* figure, int engineType);  // true: a new engine was installed
void destroyFigureRenderEngine(GObject_tag* figure);
void updateFigureRenderer(GObject_tag* figure);
void renderFigure(GObject_tag* figure);       // nothing while it has no engine
bool isBoundToPainters(GObject_tag* figure);  // no other engine can be chosen for what is in it now
void prepareRenderEngineHook(WinRec*);

// After a change of Renderer and RendererMode
void onRendererSet(GObject_tag* figure);
void onRendererModeSet(GObject_tag* figure);
