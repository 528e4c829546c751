// savepng and pixels: what a figure shows, with or without a display.
#include "host/host.h"
#include "host/windows_of_figures.h"
#include "platform/window/drawing/window_png.h"
#include "platform/window/hidden_windows.h"
#include "platform/window/window.h"

namespace program {

// Turns what a figure currently shows into a PNG file or a numeric array. Both commands pass
// through drawFigure, which brings the figure up to date and then returns its window and size. The
// window is looked up from the handle again after each step that draws, so a figure deleted
// meanwhile ends in the error here and not in a stale pointer.
WinRec* windowOfFigure(const dqArray_tag* handle) {
    gui_objects::WindowProxy* proxy = gui_objects::WindowProxyRegistry::Find(WINOBJ_FIGURE);
    double figure = firstNumber(handle);
    WinRec* window = proxy && proxy->isObjectValid(figure) ? proxy->HandleToWinRec(figure) : nullptr;
    if (!window) dqErrorMsgIdAndTxt("ZEVRA:BadFigure", "A figure is expected here.");
    return window;
}

namespace {

struct DrawnWindow {
    WinRec* window;
    int width, height;
};

DrawnWindow drawFigure(const dqArray_tag* handle) {
    // Called only for its error: a bad handle is refused before any drawing starts.
    windowOfFigure(handle);
    call("drawnow", {dqMakeText("expose")}, 0);
    // A window that is showing gets here too, and skips the block.
    if (WinRec* hidden = windowOfFigure(handle); !wm_IsWindowShowing(hidden)) {
        wm_CauseExpose(hidden);
        wm_CommitUpdatesEvenIfHidden(hidden);
    }
    WinRec* window = windowOfFigure(handle);  // drawing can run callbacks
    zkrect rect;
    wm_GetWindowRect(window, &rect);
    return {window, rect.right - rect.left, rect.bottom - rect.top};
}

void savepng(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 2) dqErrMsg(StandardError::notEnoughInputs);
    const auto [window, width, height] = drawFigure(prhs[0]);
    std::string file = text(prhs[1]);
    if (const std::error_code error = wm_WriteWindowPng(file.c_str(), window, width, height))
        dqErrorMsgIdAndTxt("ZEVRA:savepng:CannotWrite", "Cannot write '%s': %s", file.c_str(), error.message().c_str());
}

void pixels(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    Picture picture = pictureOfFigure(prhs[0]);
    const int dimensions[] = {picture.height, picture.width, 3};
    plhs[0] = dqMakeNumeric(3, dimensions, dqUINT8, 0);
    uint8_t* out = static_cast<uint8_t*>(dqEditElements(plhs[0]));
    // Fills the array column by column, one whole colour plane after another, while the source is
    // stored row by row. In a picture 2 wide and 3 high, the pixel 0x123456 at x = 1, y = 0 is
    // source element 1, and its bytes 0x12, 0x34 and 0x56 go to elements 3, 9 and 15.
    for (int shift : {16, 8, 0})
        for (int x = 0; x < picture.width; ++x)
            for (int y = 0; y < picture.height; ++y)
                *out++ = uint8_t(picture.pixels[size_t(y) * picture.width + x] >> shift);
}

constexpr Command commands[] = {{"savepng", savepng}, {"pixels", pixels}};

}  // namespace

Picture pictureOfFigure(const dqArray_tag* handle) {
    // Size and pixels belong to the same drawing, so the width and height returned match the
    // captured area.
    const auto [window, width, height] = drawFigure(handle);
    return {width, height, capturePixels(window, {0, 0, height, width})};
}

void registerPictureCommands() { registerCommands(commands); }

}  // namespace program
