// Which engine draws a figure. With RendererMode auto that follows from what the figure contains.
#pragma once

#include "figure/window/native_record.h"
#include "include/figures.h"
#include "include/render_engine.h"

// What is in a figure, counted for the choice. Engines that plug in read it, in this order.
struct FigureRenderCensus {
    int32_t axesAndContainers = 0;
    int32_t flatPrimitives = 0;          // of patches and surfaces, where depth has to be sorted
    int32_t lightsInUse = 0;             // visible lights of axes with something lit
    int32_t interpolatedPrimitives = 0;  // the same with interpolated or textured faces, or interpolated edges
    int32_t trueColorObjects = 0;
    int32_t transparentObjects = 0;
    int32_t trueColorImagesAndControls = 0;
    int32_t markerPrimitives = 0;
    int32_t patches = 0;
    int32_t surfaces = 0;
    int32_t images = 0;
    int32_t largestFace = 0;  // vertices per face, of all patches so far
    int32_t textureMapped = 0;
    int32_t controls = 0;
    int32_t selectedControls = 0;  // and containers, while they show that
    int32_t pushTools = 0;
    int32_t toggleTools = 0;
    int32_t logAxes = 0;  // one for each of X, Y and Z
    int32_t phongLit = 0;
};
void censusFigureChildren(GObject_tag* figure, FigureRenderCensus&);  // also brings the window's counts up to date

int chooseFigureRenderer(GObject_tag* figure, int zPolyMin);      // as if RendererMode were auto
bool setFigureRenderEngine(GObject_tag* figure, int engineType);  // true: a new engine is at work
void destroyFigureRenderEngine(GObject_tag* figure);
void updateFigureRenderer(GObject_tag* figure);
void renderFigure(GObject_tag* figure);  // nothing while it has no engine
void prepareRenderEngineHook(WinRec*);

// After a change of Renderer and RendererMode
void applyFigureRenderer(GObject_tag* figure);
void applyFigureRendererMode(GObject_tag* figure);
