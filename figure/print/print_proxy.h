// What printing needs to know of a figure or an axes. The operations are described in the base class.
#pragma once

#include "figure/print/paper_colors.h"
#include "platform/printing/document_proxy.h"

namespace qv {

// Those that draw do nothing once the figure has been deleted. Callers check getWindow before they ask for values.
class FigureDocumentProxy final : public hardcopy::PrintableDocumentProxy {
public:
    // The object: print_proxy.cpp
    GObject_tag* getObject() override { return object_.get(); }
    void setObject(GObject_tag*) override;
    WinRec* getWindow() override;
    const char* getClassName() override;
    PrintableDocumentProxy* clone() override { return new FigureDocumentProxy; }
    GObject_tag* objectFromWindow(WinRec*) override;
    GObject_tag* objectFromHandle(double) override;
    void printName() override;
    void runPrintDriverFile(const char* text) override;

    // Drawing
    void finishTextEditing() override;
    void commitUpdates() override;
    void prepareForDrawing() override;
    void prepareAgain() override { prepareForDrawing(); }
    void prepareRenderer() override;
    void drawObjectNow() override;
    void drawObjectAgain() override { drawObjectNow(); }
    void redrawNow() override;
    std::unique_ptr<hardcopy::ScreenState> keepScreenState() override;
    void useWhiteBackground() override { hasWhiteBackground_ = true; }

    // Renderers
    int chooseRenderer(int threshold) override;
    int determineRenderer(int threshold) override;
    bool needsRenderer(int threshold) override;
    int getCurrentRenderer() override;
    void setRenderer(int) override;
    int getRendererMode() override;
    void setRendererMode(int) override;
    int getXVisualMode() override;
    void setXVisualMode(int) override;

    // Colours and fonts: print_proxy_colors.cpp
    Colortable_tag* getColortable() override;
    void getPenColors(int16_t* count, Color_tag** pens) override;
    void getDefaultColors(Color_tag** white, Color_tag** black) override;
    void countColors(int* count, bool* flag) override;
    Color_tag* getColormapColor(const double* columns, int length, int index) override;
    Color_tag* getIndexedColor(const double* columns, int length, int index) override {
        return getColormapColor(columns, length, index);
    }
    void forEachFont(void (*visit)(dqFont*)) override;

    // The page: print_page.cpp
    void getPageInfo(hardcopy::PageInfo*) override;
    void getContentBox(double box[4]) override;
    void getCustomSize(double size[2]) override;
    int getPaperType() override;
    void getPlotterPageLayout(hardcopy::PlotterPageLayout*) override;
    void getResolution(int requested, bool flag, int16_t ifSet, int16_t ifClear, int* result,
                       double* resultAsDouble) override;
    void getPageGeometry(int resolution, bool wantScreenScale, bool* invert, Colortable_tag**, int* orientation,
                         double* scale, double* screenScale, zkrect* pixels, zkrect* page, int16_t origin[2]) override;
    int32_t* clearRecordLastField(int32_t nineFields[9]) override;
    void widenPoint(int16_t value, int* asInt, double* asDouble) override;

    // print_bounds.cpp
    void getContentBounds(bool loose, double (*scale)(WinRec*), int orientation, zkrect* page, zkrect* pixels) override;

private:
    GObject_tag* figure() const { return figure_.get(); }
    std::unique_ptr<PaperColors> colorsOnPage() const;  // to be kept while drawing

    ObjectRef figure_, object_;  // the object is the figure itself, or one of its axes
    bool hasWhiteBackground_ = false;
};

zkrect truncatedRect(double left, double top, double right, double bottom);

}  // namespace qv
