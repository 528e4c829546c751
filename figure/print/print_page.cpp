// Where a printed figure lies on its paper, in the units of each kind of device.
#include <algorithm>
#include <cmath>

#include "figure/figure_data.h"
#include "figure/print/print_proxy.h"
#include "object_model/values/device_pixels.h"
#include "platform/printing/paper.h"

using hardcopy::PageInfo;
using qv::FigureDocumentProxy;
using qv::truncatedRect;

namespace {

constexpr double pointsPerInch = 72;
constexpr int plotterUnitsPerInch = 1016;

// The row of the layout's paperTable; a paper type without a row of its own gets row 0.
int plotterPaper(int paperType) {
    return paperType == hardcopy::a4Letter ? 1 : paperType == hardcopy::tabloid ? 2 : paperType == hardcopy::a3 ? 3 : 0;
}

zkrect sizeOf(const zkrect& r) { return {0, 0, r.bottom - r.top, r.right - r.left}; }

// On paper that is fed upright, whatever the orientation of the drawing
zkrect rectInPoints(const PageInfo& page) {
    // The box holds fractions of the paper, with y counted from the lower edge. A full box on 11
    // by 8.5 inches in landscape gives left 0, top 792, right 612, bottom 0. The left half of such
    // a drawing lands on the lower half of the sheet, and with rotated on the upper half.
    const auto [x, y, w, h] = page.contentBox;
    const double width = page.paperWidth, height = page.paperHeight, points = pointsPerInch;
    switch (page.orientation) {
        case hardcopy::rotated:
            return truncatedRect(points * y * height, points * (width - x * width), points * (y + h) * height,
                                 points * (width - (x + w) * width));
        case hardcopy::landscape:
            return truncatedRect(points * (height - (y + h) * height), points * width * (x + w),
                                 points * (height - y * height), points * x * width);
        default:
            return truncatedRect(points * x * width, points * height * (y + h), points * (x + w) * width,
                                 points * y * height);
    }
}

}  // namespace

// The arguments come as left, top, right, bottom, but zkrect stores top, left, bottom, right.
zkrect qv::truncatedRect(double left, double top, double right, double bottom) {
    return withinReach({wholePixels(top), wholePixels(left), wholePixels(bottom), wholePixels(right)});
}

void FigureDocumentProxy::getPageInfo(PageInfo* page) {
    double size[2];
    figurePaperSize(figure(), UNITS_INCHES, size);
    *page = {size[0], size[1], figureDataOf(figure()).paperOrientation, 1.0, {}, {}};
    // Has to follow the assignment of the whole record, which clears both boxes.
    getContentBox(page->contentBox);
    figurePaperPos(figure(), UNITS_INCHES, page->paperPosition);
}

void FigureDocumentProxy::getContentBox(double box[4]) { std::copy_n(gf_boundingbox(figure()), 4, box); }
void FigureDocumentProxy::getCustomSize(double size[2]) { figureCustomSize(figure(), size); }
int FigureDocumentProxy::getPaperType() { return figureDataOf(figure()).paperType; }

void FigureDocumentProxy::getPlotterPageLayout(hardcopy::PlotterPageLayout* layout) {
    PageInfo page;
    getPageInfo(&page);
    layout->unitsPerInch = plotterUnitsPerInch;
    layout->scale = 1.0;
    layout->paperIndex = plotterPaper(getPaperType());

    const bool isPortrait = page.orientation == hardcopy::portrait;
    // The caller fills paperTable beforehand. Its first side is the width of a drawing that is not
    // portrait; portrait swaps the two.
    const int* sides = layout->paperTable[layout->paperIndex];
    const int width = sides[isPortrait ? 1 : 0], height = sides[isPortrait ? 0 : 1];
    const auto [x, y, w, h] = page.contentBox;
    const zkrect plot = truncatedRect(x * width, (1 - (y + h)) * height, (x + w) * width, (1 - y) * height);
    layout->plotRect = plot;
    layout->plotSize = sizeOf(plot);
    // plotRect counts from the upper edge, this one from the lower, so its top is the larger
    // number. With a height of 1000, a plot from 200 to 900 becomes top 800, bottom 100; a
    // plot.top of -50 gives 1050, which is cut to 1000.
    layout->clippedPlotRect = {.top = static_cast<int>(std::min<unsigned>(height - plot.top, height)),
                               .left = std::max(plot.left, 0),
                               .bottom = std::max(height - plot.bottom, 0),
                               .right = std::min(plot.right, width)};
    const zkrect& clipped = layout->clippedPlotRect;
    layout->clippedSize = {0, 0, clipped.top - clipped.bottom, clipped.right - clipped.left};
    // HP-GL: RO90 turns the coordinates by 90 degrees. IP and IW without parameters then put the
    // scaling points and the clipping window back to their defaults, and so must come after it.
    if (isPortrait) fputs("RO90;IP;IW;\n", layout->stream);
}

void FigureDocumentProxy::getResolution(int requested, bool flag, int16_t ifSet, int16_t ifClear, int* result,
                                        double* resultAsDouble) {
    // Just the two special requests are answered here. For an ordinary number both results stay as
    // the caller set them.
    if (requested == hardcopy::defaultResolution)
        widenPoint(flag ? ifSet : ifClear, result, resultAsDouble);
    else if (requested == hardcopy::screenResolution)
        *resultAsDouble = *result = saturate<int>(std::ceil(wm_PixelWidthPerIn(getWindow())));
}

void FigureDocumentProxy::getPageGeometry(int resolution, bool wantScreenScale, bool* invert, Colortable_tag** colors,
                                          int* orientation, double* scale, double* screenScale, zkrect* pixels,
                                          zkrect* points, int16_t origin[2]) {
    // On 8 by 10 inches at 300 dots, a box of 0.25, 0.25, 0.5, 0.5 gives pixels from 600 to 1800
    // across and 750 to 2250 down. The points count upwards instead: upright, top 540 and bottom
    // 180.
    PageInfo page;
    getPageInfo(&page);
    const auto [x, y, w, h] = page.contentBox;
    const double dots = resolution;
    *pixels = truncatedRect(dots * x * page.paperWidth, dots * page.paperHeight * (1 - (y + h)),
                            dots * (x + w) * page.paperWidth, dots * (1 - y) * page.paperHeight);
    *points = rectInPoints(page);
    *orientation = page.orientation;
    // The corner on which placedOnPage puts the figure's upper left pixel: left and top when
    // upright, left and bottom in landscape, right and top when rotated.
    origin[0] = saturate<int16_t>(page.orientation == hardcopy::rotated ? points->right : points->left);
    origin[1] = saturate<int16_t>(page.orientation == hardcopy::landscape ? points->bottom : points->top);
    *colors = getColortable();
    *invert = figureDataOf(figure()).invertHardcopy;
    // One of the two scales is written and the other left untouched. 600 dots on a screen of 96
    // pixels per inch give a screenScale of 6.25.
    if (wantScreenScale)
        *screenScale = dots / wm_PixelWidthPerIn(getWindow());
    else
        *scale = 1.0;
}

int32_t* FigureDocumentProxy::clearRecordLastField(int32_t nineFields[9]) {
    nineFields[8] = 0;
    return nineFields;
}

void FigureDocumentProxy::widenPoint(int16_t value, int* asInt, double* asDouble) { *asDouble = *asInt = value; }
