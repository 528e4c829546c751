// dragrect: rectangles follow the pointer until the button is released, maybe over another figure.
#include "bridges/dictionary_bridge.h"
#include "figure/input/input.h"
#include "figure/properties/position.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"

using qv::ObjectRef;

namespace {

// Lets rectangles follow the pointer and returns them where they were dropped. Callers count y
// upwards from the bottom of the figure while windows count downwards from the top, so
// windowRectOf turns each row over using the figure's height. qvDragrect notes the start point,
// adds all rows to the drag, lets drag_rects run and turns the two end points into a Travel. That
// is applied to a copy of the input, so sizes and fractions of pixels survive.
int heightOf(GObject_tag* figure) {
    const zkrect* place = gf_PixelPosition(figure);
    return place->bottom - place->top;
}

// Columns that are missing count as 0.
zkrect windowRectOf(const dqArray_tag* rects, int row, int figureHeight) {
    const auto column = [&](int i) {
        // Values are stored column by column, so column i of a row lies i times the number of rows
        // further on.
        return i < dqGetN(rects) ? dqReals(rects)[row + size_t(i) * dqRows(rects)] : 0.0;
    };
    // Huge values are limited before they are subtracted from the height, which keeps the integer
    // arithmetic in range.
    const auto pixel = [](double value) { return std::clamp(qv::saturate<int>(value), -farthestPixel, farthestPixel); };
    const double x = column(0), y = column(1), width = column(2), height = column(3);
    // In a figure 400 high, the row 10, 20, 100, 50 becomes top 330, left 10, bottom 380, right
    // 110.
    return {figureHeight - pixel(y + height), pixel(x), figureHeight - pixel(y), pixel(x + width)};
}

// In pixels, with up positive, which is the opposite of the window's v.
struct Travel {
    int right, up;
};

dqArray_tag* moved(const dqArray_tag* rects, Travel by) {
    dqArray_tag* result = dqCreateDeepCopy(rects);
    double* values = dqEditReals(result);
    const int rows = dqRows(rects);
    for (int row = 0; row < rows; ++row) {
        // Only the first two columns, x and y, move. Each is skipped if the input does not have
        // it.
        if (dqGetN(rects) > 0) values[row] += by.right;
        if (dqGetN(rects) > 1) values[row + rows] += by.up;
    }
    return result;
}

void qvDragrect(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.maxOutputs = 2, .minInputs = 1, .maxInputs = 2}, nlhs, nrhs, [&] {
        dqArray_tag* rects = dqMustBeFullDouble(prhs[0]);
        const double step = nrhs > 1 ? Matrix_to_Real(prhs[1]) : 1;
        // Another number of columns only warns: missing ones count as 0, and extra ones are
        // returned unchanged.
        if (dqGetN(rects) != 4)
            dqWarningMsgIdAndTxt("ZEVRA:Figure:DragRect", "Drag rectangle should have 4 columns, not %d",
                                 dqGetN(rects));

        const ObjectRef figure(currentFigureForCommand());
        const Point start = get_figure_CurrentPointPixels(figure.get());  // a pending ResizeFcn may delete the figure
        WinRec* window = gf_window(figure.get());
        const int height = figure ? heightOf(figure.get()) : 0;
        for (int row = 0; row < dqRows(rects); ++row) {
            const zkrect rect = windowRectOf(rects, row, height);
            add_rect_to_drag(window, &rect);
        }
        Point end = start;
        WinRec* releaseWindow = nullptr;
        drag_rects(window, &end, step, step, &releaseWindow);

        // Stays null if the button was released over no figure.
        const ObjectRef target(releaseWindow ? win_to_figure(releaseWindow) : nullptr);
        if (target && target.get() != figure.get()) figureSetCurrentPointFromPixel(target.get(), end);
        if (nlhs == 0) return;
        Travel travel = {0, 0};
        if (figure && nlhs > 1) {
            // Each end is measured in its own figure, or on the screen.
            if (!target) ws_LocalToGlobal(window, &end);
            // The heights above the bottom edges are compared. From v 300 in a figure 400 high to
            // v 250 in one 300 high is 50 - 100, so up is -50.
            travel = {end.h - start.h,
                      (target ? heightOf(target.get()) : ws_ScreenHeight()) - end.v - (height - start.v)};
        } else if (figure) {
            // With one output the result stays in the starting figure's coordinates, so a point in
            // another window is converted by way of the screen.
            if (target && releaseWindow != window) {
                ws_LocalToGlobal(releaseWindow, &end);
                ws_GlobalToLocal(window, &end);
            }
            travel = {end.h - start.h, start.v - end.v};
        }
        // If the starting figure is gone, the travel is still zero and the copy comes back
        // unmoved.
        plhs[0] = moved(rects, travel);
        if (nlhs > 1) plhs[1] = objectToHandleArray(target ? target.get() : get_root_object());
    });
}
const qv::GatewaySlot slot("dragrect", qvDragrect);

}  // namespace
