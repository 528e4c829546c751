// savepng and pixels: what a figure shows, with or without a display.
#include "host/host.h"
#include "host/windows_of_figures.h"
#include "platform/printing/print.h"
#include "platform/window/window.h"

namespace program {

WinRec* windowOfFigure(const dqArray_tag* handle) {
    gui_objects::WindowProxy* proxy = gui_objects::WindowProxyRegistry::Find(WINOBJ_FIGURE);
    double figure = firstNumber(handle);
    WinRec* window = proxy && proxy->isObjectValid(figure) ? proxy->HandleToWinRec(figure) : nullptr;
    if (!window) dqErrorMsgIdAndTxt("ZEVRA:BadFigure", "A figure is expected here.");
    return window;
}

Picture pictureOfFigure(const dqArray_tag* handle) {
    windowOfFigure(handle);
    call("drawnow", {dqMakeText("expose")}, 0);
    WinRec* window = windowOfFigure(handle);  // drawing can run callbacks
    zkrect rect;
    wm_GetWindowRect(window, &rect);
    rect = {0, 0, rect.bottom - rect.top, rect.right - rect.left};
    return {rect.right, rect.bottom, capturePixels(window, rect)};
}

namespace {

void savepng(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 2) dqErrMsg(StandardError::notEnoughInputs);
    Picture picture = pictureOfFigure(prhs[0]);
    std::string file = text(prhs[1]);
    if (!wm_WritePng(file.c_str(), picture.pixels.data(), picture.width, picture.height))
        dqErrorMsgIdAndTxt("ZEVRA:savepng:CannotWrite", "The file '%s' cannot be written.", file.c_str());
}

void pixels(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    Picture picture = pictureOfFigure(prhs[0]);
    const int dimensions[] = {picture.height, picture.width, 3};
    plhs[0] = dqMakeNumeric(3, dimensions, dqUINT8, 0);
    uint8_t* out = static_cast<uint8_t*>(dqEditElements(plhs[0]));
    for (int shift : {16, 8, 0})
        for (int x = 0; x < picture.width; ++x)
            for (int y = 0; y < picture.height; ++y)
                *out++ = uint8_t(picture.pixels[size_t(y) * picture.width + x] >> shift);
}

// print [-d<format>] <path>: the current figure on a page or as an image. Without a format, and with -dqfile
// as the File menu sends it, the name's ending decides.
void print(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    std::string path = text(prhs[nrhs - 1]), format = nrhs > 1 ? text(prhs[0]) : "-dqfile";
    if (nrhs > 2 || !format.starts_with("-d")) dqErrMsg(StandardError::unknownOption);
    format.erase(0, 2);
    if (format == "qfile") format = path.substr(path.rfind('.') + 1);
    if (format != "pdf" && format != "ps" && format != "svg" && format != "png")
        dqErrorMsgIdAndTxt("ZEVRA:print:BadFormat", "A figure is printed as pdf, ps, svg or png, not as '%s'.",
                           format.c_str());
    dqArray_tag* figure = getProperty(0, "CurrentFigure");
    if (dqHoldsNothing(figure)) dqErrorMsgIdAndTxt("ZEVRA:print:NoFigure", "There is no figure to print.");
    hcPrint(firstNumber(figure), "figure", path.c_str(), format.c_str(), -1);
}

constexpr Command commands[] = {{"savepng", savepng}, {"pixels", pixels}, {"print", print}};

}  // namespace

void registerPictureCommands() { registerCommands(commands); }

}  // namespace program
