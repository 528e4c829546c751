// The interface through which printing reaches a printable object. The graphics library registers a proxy for each
// class that has one. hcPrint needs only some of the operations; the others serve drivers for plotters and for
// colour-table devices.
#pragma once

#include <cstdint>
#include <cstdio>
#include <memory>

#include "platform/window/window_types.h"

class dqFont;

namespace hardcopy {

enum Orientation { portrait = 0, landscape = 1, rotated = 2 };
constexpr int defaultResolution = -1, screenResolution = 0;

struct PageInfo {
    double paperWidth, paperHeight;  // inches, with the orientation applied: landscape is wider than high
    int orientation;
    double scale;
    double contentBox[4];     // left, bottom, width and height as fractions of the page
    double paperPosition[4];  // the same in inches
};

struct PlotterPageLayout {  // the caller gives `stream` and `paperTable`
    int unitsPerInch;
    double scale;
    FILE* stream;
    int paperIndex;
    const int (*paperTable)[2];  // the long and the short side of each paper, in plotter units
    zkrect plotRect, plotSize, clippedSize, clippedPlotRect;
};

// The state that laying out for the page overwrites, saved beforehand.
class ScreenState {
public:
    virtual ~ScreenState() = default;
    virtual void restore() = 0;  // call once the window draws to the screen again; runs callbacks
};

class PrintableDocumentProxy {
public:
    virtual ~PrintableDocumentProxy();
    virtual void getPageInfo(PageInfo*) = 0;
    virtual WinRec* getWindow() = 0;  // null once the object has been deleted
    virtual void finishTextEditing() = 0;
    virtual void getCustomSize(double size[2]) = 0;
    virtual int getPaperType() = 0;
    virtual const char* getClassName() = 0;
    virtual int constantA() { return 1; }
    virtual void runPrintDriverFile(const char* text) = 0;
    virtual void commitUpdates() = 0;
    virtual void getPlotterPageLayout(PlotterPageLayout*) = 0;
    virtual void drawObjectNow() = 0;  // lays the figure out, and draws only the object
    virtual int constantB() { return 1; }
    virtual void getPenColors(int16_t* count, Color_tag** pens) = 0;  // room for six; the caller owns the colours
    virtual Color_tag* getIndexedColor(const double* columns, int length, int index) = 0;  // caller owns it
    virtual void prepareForDrawing() = 0;  // lays the figure out for the present target
    virtual Colortable_tag* getColortable() = 0;
    virtual int constantC() { return 1; }
    virtual int constantD() { return 1; }
    virtual void forEachFont(void (*visit)(dqFont*)) = 0;
    virtual void getResolution(int requested, bool flag, int16_t ifSet, int16_t ifClear, int* result,
                               double* resultAsDouble) = 0;
    // `pixels` counts downwards from the top of the paper, `page` in points upwards.
    virtual void getPageGeometry(int resolution, bool wantScreenScale, bool* invert, Colortable_tag**, int* orientation,
                                 double* scale, double* screenScale, zkrect* pixels, zkrect* page,
                                 int16_t origin[2]) = 0;
    virtual void getDefaultColors(Color_tag** white, Color_tag** black) = 0;
    virtual void redrawNow() = 0;  // lays the figure out, and draws all of it once
    virtual void prepareRenderer() = 0;
    virtual void getContentBounds(bool loose, double (*scale)(WinRec*), int orientation, zkrect* page,
                                  zkrect* pixels) = 0;
    virtual int constantE() { return 0; }
    virtual void countColors(int* count, bool* flag) = 0;
    virtual int32_t* clearRecordLastField(int32_t nineFields[9]) = 0;
    virtual Color_tag* getColormapColor(const double* columns, int length, int index) = 0;  // caller owns it
    virtual void drawObjectAgain() = 0;
    virtual void prepareAgain() = 0;
    virtual void widenPoint(int16_t value, int* asInt, double* asDouble) = 0;
    virtual int constantF() { return 1; }
    virtual void getContentBox(double box[4]) = 0;
    virtual int chooseRenderer(int threshold) = 0;
    virtual int determineRenderer(int threshold) = 0;
    virtual int getCurrentRenderer() = 0;
    virtual void setRenderer(int) = 0;
    virtual int getRendererMode() = 0;
    virtual void setRendererMode(int) = 0;
    virtual bool needsRenderer(int threshold) = 0;  // true when it is drawn as pixels, not as lines and polygons
    virtual void setXVisualMode(int) = 0;
    virtual int getXVisualMode() = 0;
    virtual GObject_tag* getObject() = 0;
    virtual void setObject(GObject_tag*) = 0;     // raises an error for an object that it cannot print
    virtual PrintableDocumentProxy* clone() = 0;  // without an object; the caller deletes it
    virtual GObject_tag* objectFromWindow(WinRec*) = 0;
    virtual GObject_tag* objectFromHandle(double) = 0;
    virtual int constantG() { return 0; }
    virtual void printName() = 0;

    // From now on, the object draws itself with colours for white paper.
    virtual void useWhiteBackground() = 0;
    virtual std::unique_ptr<ScreenState> keepScreenState() = 0;
};

struct PrintableDocumentProxyRegistry {
    // The proxy is borrowed for the rest of the process. False for null, and for a class that already has one.
    static bool registerPDP(int classId, PrintableDocumentProxy*);
    static PrintableDocumentProxy* find(int classId);  // of exactly that class; null for none
};

}  // namespace hardcopy
