// The commands getframe and capturescreen: the pixels of a figure or an axes as a movie frame.
#include "axes/properties/accessors.h"
#include "commands/movie/movie_frame.h"
#include "commands/movie/movie_playback.h"
#include "figure/figure_data.h"
#include "figure/window/resize_proxy.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"
#include "object_model/values/conversion.h"
#include "platform/java/frames.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/x11/toolkit.h"

namespace qv::movie {
namespace {

// Copies the pixels of a figure or axes into the image field of a new movie frame struct. Both
// commands end in qvGetframeNew, which finds the target and its figure and calls capture. That
// brings the window to the front and has it repainted, which processes events and may destroy
// objects, so both are held by references and tested again afterwards. The wanted rectangle is
// then cut to the screen and read in one of three ways, depending on the window.
[[noreturn]] void refuseTarget() {
    dqErrorMsgIdAndTxt("ZEVRA:capturescreen:BadObject", "A valid figure or axes handle must be specified");
}

// An invalid window is not repainted: it is drawn once, after it has reached the screen.
class InvalidWhileShowing {
public:
    explicit InvalidWhileShowing(const ObjectRef& figure) : figure_(figure) { mark(false); }
    ~InvalidWhileShowing() { mark(true); }
    InvalidWhileShowing(const InvalidWhileShowing&) = delete;

private:
    // The window is looked up at each call, as it may have changed or gone before the destructor
    // runs.
    void mark(bool valid) {
        if (WinRec* window = gf_window(figure_.get())) wm_SetWindowValid(window, valid);
    }
    // Refers to the caller's ObjectRef, which must outlive this object.
    const ObjectRef& figure_;
};

void bringWindowUpToDate(const ObjectRef& figure) {
    ZJR_DeactivateScreenSaver();
    {
        const InvalidWhileShowing invalid(figure);
        setRootCurrentFigureHandle(get_root_object(), figure.get());
        // Making the figure current may already have destroyed it. The return still runs the
        // destructor of invalid.
        if (!figure) return;
        wm_ShowWindow(gf_window(figure.get()));
        QKV_ToFront(gf_window(figure.get()));
        ws_ProcessPendingEventsWaitForWindows(0);
    }
    if (!figure) return;
    figure.get()->visible = true;
    // The block has ended and the window is valid again, so the expose caused next can be drawn
    // while the events below are processed.
    wm_SetExposePending(gf_window(figure.get()), false);
    wm_CauseExpose(gf_window(figure.get()));
    ws_ProcessPendingEventsWaitForWindows(0);
}

zkrect partOf(const zkrect& whole, dqArray_tag* rectangle) {
    const std::unique_ptr<zevraRect, Releaser<utFree>> given(Matrix_to_zevraRect(rectangle));
    // Written as a negation so that NaN, which fails both comparisons, is refused too.
    if (!(given->width >= 1 && given->height >= 1))
        dqErrorMsgIdAndTxt("ZEVRA:capturescreen:WidthAndHeightMustBeAtLeast1",
                           "Rectangle width and height must be at least 1 pixel");
    zkrect part;
    zevraRect_to_Rect(given.get(), &part, &whole);
    return part;
}

// In window pixels. place is the figure's rectangle on the screen.
zkrect captureRect(GObject_tag* target, const zkrect& place, dqArray_tag* rectangle) {
    zkrect wanted = {0, 0, place.bottom - place.top, place.right - place.left};
    if (target->classId == AXES_object) wanted = get_axis_capture_rect(target);
    if (rectangle) wanted = partOf(wanted, rectangle);
    // The screen as seen from the window: with the window at left 100 and top 50 on a screen of
    // 1000 by 800, it runs from -100 to 900 across and from -50 to 750 down.
    const zkrect screen = {-place.top, -place.left, ws_ScreenHeight() - place.top, ws_ScreenWidth() - place.left};
    zkrect shown;
    guiSectRect(&wanted, &screen, &shown);
    if (shown.left >= shown.right || shown.top >= shown.bottom)
        dqErrorMsgIdAndTxt("ZEVRA:capturescreen:RectangleMustBeAtLeastPartiallyOnScreen",
                           "The rectangle passed to getframe must be at least partially on screen");
    return shown;
}

// Called before each use of the figure that follows event handling, instead of keeping a pointer
// that may have become stale.
GObject_tag* liveFigure(const ObjectRef& figure) {
    if (!figure)
        dqErrorMsgIdAndTxt("ZEVRA:capturescreen:FigureDestroyedDuringGetFrame", "Figure destroyed during getframe");
    if (!gf_window(figure.get()) || !wm_IsWindowValid(gf_window(figure.get())))
        dqErrorMsgIdAndTxt("ZEVRA:capturescreen:FigureNotValidDuringGetFrame",
                           "Figure window not valid during getframe");
    return figure.get();
}

dqArray_tag* capture(const ObjectRef& figure, const ObjectRef& target, dqArray_tag* rectangle) {
    bringWindowUpToDate(figure);
    figureFlushWindowEvents(gf_window(liveFigure(figure)));
    const zkrect place = *gf_PixelPosition(liveFigure(figure));
    // An axes can be deleted while its figure lives on, so the target needs a test of its own.
    if (!target) refuseTarget();
    zkrect rect = captureRect(target.get(), place, rectangle);
    WinRec* window = gf_window(liveFigure(figure));
    if (!wm_IsWindowTrueColor(window))
        dqErrorMsgIdAndTxt("ZEVRA:capturescreen:OnlySupportTrueColor",
                           "Getframe/CaptureScreen only support True Color visuals.");

    // Height, width and one plane for each colour: 20 rows by 30 columns need 1800 bytes. Taken
    // before the rectangle is moved below, which does not change its size.
    const int dimensions[] = {rect.bottom - rect.top, rect.right - rect.left, 3};
    dqArray_tag* cdata = dqMakeNumeric(3, dimensions, dqUINT8, 0);
    auto* planes = static_cast<uint8_t*>(dqEditElements(cdata));
    if (!get_figure_UseQV2(figure.get())) {
        wm_GetImageTrueColor(window, &rect, planes);
    } else if (QKV_IsJavaFrame(window)) {
        // This capture reads from the screen, so the rectangle moves from window to screen pixels:
        // left 10 in a window at 100 becomes 110.
        guiOffsetRect(&rect, place.left, place.top);
        GetframeJava(&rect, planes);
    } else {  // the capture function of this window is idle
        // Width comes before height here, the reverse of dimensions. The captured pixels live
        // until the end of the statement, long enough for the copy.
        splitIntoPlanes(capturePixels(window, rect).data(), dimensions[1], dimensions[0], planes);
    }
    return cdata;
}

void qvCapturescreen(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    // Adding 1.0 calculates in double, so a count at INT_MAX does not overflow before saturate.
    // Without the entry nothing is counted.
    if (svFeatureEntry* count = svFindFeatureEntry("CaptureScreenCount"))
        count->value = saturate<int>(count->value + 1.0);
    qvGetframeNew(nlhs, plhs, nrhs, prhs);
}
const GatewaySlot slot("capturescreen", qvCapturescreen);

}  // namespace
}  // namespace qv::movie

// Also runs for capturescreen, with the arguments passed on unchanged, so the counts are checked
// here for both.
void qvGetframeNew(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    using namespace qv::movie;
    qv::checkArgumentCounts({.maxInputs = 2}, nlhs, nrhs);
    warnIfNoJVM();
    const qv::ObjectRef target(nrhs > 0 ? Matrix_to_GObject(prhs[0]) : currentAxes());
    if (!isFigureOrAxes(target.get())) refuseTarget();
    const qv::ObjectRef figure(get_parent_figure(target.get()));
    plhs[0] = newFrameStruct();
    WinRec* window = gf_window(figure.get());
    // Without a window, or without its system data, there are no pixels to read, and the frame is
    // returned as newFrameStruct made it.
    if (window && gwr_winSysData(window))
        dqPutInField(plhs[0], 0, "cdata", capture(figure, target, nrhs > 1 ? prhs[1] : nullptr));
}
