// Which engine draws a figure. With RendererMode auto that follows from what the figure contains.
#pragma once

#include "figure/window/native_record.h"
#include "include/figures.h"
#include "include/render_engine.h"

void censusFigureChildren(GObject_tag* figure, FigureRenderCensus&);  // also brings the window's counts up to date

int chooseFigureRenderer(GObject_tag* figure, int zPolyMin);      // as if RendererMode were auto
bool setFigureRenderEngine(GObject_tag* figure, int engineType);  // true: a new engine was installed
void destroyFigureRenderEngine(GObject_tag* figure);
void updateFigureRenderer(GObject_tag* figure);
void renderFigure(GObject_tag* figure);       // nothing while it has no engine
bool isBoundToPainters(GObject_tag* figure);  // no other engine can be chosen for what is in it now
void prepareRenderEngineHook(WinRec*);

// After a change of Renderer and RendererMode
void onRendererSet(GObject_tag* figure);
void onRendererModeSet(GObject_tag* figure);
