// A figure is printed by drawing it once more, with a page as its window's target.
#include "platform/printing/print.h"

#include <algorithm>
#include <cmath>

#include "platform/core/core.h"
#include "platform/core/scope_end.h"
#include "platform/printing/document_proxy.h"
#include "platform/printing/hardcopy_target.h"
#include "platform/printing/page_file.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace hardcopy {
namespace {

constexpr double pointsPerInch = 72;
// Offered to the proxy as the defaults for pixels and for vectors.
constexpr int16_t pixelResolution = 150, vectorResolution = 600;
constexpr double longestSide = 30'000;        // the coordinates of points have 16 bits
constexpr double mostPixels = 8192.0 * 8192;  // for a page that is held as pixels

// Carries out one print with a proxy that already has its object. The page is measured while the
// window still draws to the screen; then the window is switched to the page, laid out again, drawn
// and switched back. The file is written last, so a failure on the way leaves it untouched.
class PrintJob {
public:
    PrintJob(PrintableDocumentProxy& proxy, Format format, const char* path)
        : proxy_(proxy), format_(format), path_(path) {}

    void run(int resolution) {
        // Refuses to start from a callback in the middle of a commit or of another print, whose
        // state this one would disturb.
        if (window()->updates.committing || wm_GetPrintingFlag(window())) fail("The figure is being drawn");
        proxy_.finishTextEditing();
        proxy_.commitUpdates();
        PageFile page(format_, layOutPage(resolution));
        drawOn(page.target());
        if (utIsInterruptPending()) fail("The drawing was interrupted");
        if (const std::string reason = page.save(path_); !reason.empty()) fail(reason.c_str());
    }

private:
    [[noreturn]] void fail(const char* reason) const { hcRaiseCannotWrite(path_, reason); }
    WinRec* window() const {
        // Fetched anew on each call instead of being kept, because callbacks can delete the figure
        // at nearly every step.
        WinRec* window = proxy_.getWindow();
        if (!isLiveWindow(window)) fail("The figure was deleted");
        return window;
    }
    void requireFigure() const { window(); }  // after callbacks
    bool isWholeFigure() const { return std::string_view(proxy_.getClassName()) == "Figure"; }

    int chooseResolution(int requested, double widthInches, double heightInches) {
        const int threshold = wm_GetZPolyMin(window());
        // Decides both the default resolution and the limit on pixels. The renderer is asked about
        // only for a whole figure.
        const bool isPixels = format_ == Format::png || (isWholeFigure() && proxy_.needsRenderer(threshold));
        int resolution = requested;
        double unused;
        proxy_.getResolution(requested, isPixels, pixelResolution, vectorResolution, &resolution, &unused);
        double highest = longestSide / std::max(widthInches, heightInches);
        if (isPixels) highest = std::min(highest, std::sqrt(mostPixels / (widthInches * heightInches)));
        // With a resolution of 150, 100 by 80 inches of pixels allow min(30000 / 100,
        // sqrt(67108864 / 8000)) = 91.6, which is cut to 91. Vectors of that size would keep 150.
        return int(std::min<double>(resolution, highest));
    }

    // Called before the target changes, because an automatic paper position depends on the size on the screen.
    PageLayout layOutPage(int requested) {
        requireFigure();
        PageInfo info;
        proxy_.getPageInfo(&info);
        const auto [x, y, width, height] = info.contentBox;
        // Written as a negated test so that NaN fails too; the sum is not finite if one of its
        // terms is not.
        if (!(width > 0 && height > 0 && std::isfinite(x + y + width + height))) fail("PaperPosition has no area");
        const int resolution = chooseResolution(requested, width * info.paperWidth, height * info.paperHeight);

        Colortable_tag* colors;
        int orientation;
        double scale;
        zkrect pixels, points;
        int16_t origin[2];
        // Sets inverts_, which layOutAndDraw() reads later, so the page has to be laid out before
        // drawOn(). Of the other results, only the pixels are used.
        proxy_.getPageGeometry(resolution, false, &inverts_, &colors, &orientation, &scale, &scale, &pixels, &points,
                               origin);
        if (pixels.right <= pixels.left || pixels.bottom <= pixels.top) fail("PaperPosition is too small or too large");
        const double paperWidth = info.paperWidth * pointsPerInch, paperHeight = info.paperHeight * pointsPerInch;
        // The content box counts from the bottom of the page and the layout from the top. On paper
        // 792 points high, a bottom of 0.1 and a height of 0.5 give a top of 0.4 * 792 = 316.8.
        return {.paperWidth = paperWidth,
                .paperHeight = paperHeight,
                .left = x * paperWidth,
                .top = (1 - y - height) * paperHeight,
                .width = pixels.right - pixels.left,
                .height = pixels.bottom - pixels.top,
                .resolution = resolution};
    }

    void drawOn(PageTarget& page) {
        WinRec* window = this->window();
        const WindowUse use(window);
        // Saved before the target changes, because the layout for the page overwrites it.
        const std::unique_ptr<ScreenState> screen = proxy_.keepScreenState();
        const bool wasValid = wm_IsWindowValid(window);
        HardcopyTarget target(page);
        wm_SetWindowValid(window, false);  // a commit would otherwise repaint it, onto the page
        wm_PushTarget(window, &target);
        // Declared last, so it runs first, also when an exception leaves: the target and the saved
        // state still exist then. The target is popped before restore(), which needs the window to
        // draw to the screen again.
        const AtScopeEnd backToScreen([&] {
            wm_PopTarget(window);
            wm_SetWindowValid(window, wasValid);
            screen->restore();
        });
        layOutAndDraw(target);
    }

    void layOutAndDraw(HardcopyTarget& target) {
        // The gate is still closed here. Layout and commit run callbacks that may draw or delete
        // the figure, hence the check before going on.
        proxy_.prepareForDrawing();
        proxy_.commitUpdates();
        requireFigure();
        if (inverts_) proxy_.useWhiteBackground();
        // Opened only now, so the page receives the one drawing that follows.
        target.open();
        if (isWholeFigure())
            proxy_.redrawNow();
        else
            proxy_.drawObjectNow();
        // A callback during the drawing may have deleted the figure, which would leave the page
        // incomplete.
        requireFigure();
    }

    PrintableDocumentProxy& proxy_;
    Format format_;
    const char* path_;
    bool inverts_ = false;
};

}  // namespace
}  // namespace hardcopy

void hcPrint(double handle, const char* className, const char* path, const char* format, int resolution) {
    using namespace hardcopy;
    // Checked first, which is why formatNamed() can be dereferenced below.
    if (!hcIsFormat(format)) hcRaiseCannotWrite(path, "The format is unknown");
    PrintableDocumentProxy* registered = PrintableDocumentProxyRegistry::find(utGetClassNum(className));
    if (!registered) hcRaiseCannotWrite(path, "Objects of this class cannot be printed");
    // The registered proxy is shared by all prints of its class, so the object is set on a copy,
    // which is deleted on every way out.
    const std::unique_ptr<PrintableDocumentProxy> proxy(registered->clone());
    GObject_tag* object = proxy->objectFromHandle(handle);
    if (!object) hcRaiseCannotWrite(path, "There is no object with this handle");
    proxy->setObject(object);
    PrintJob(*proxy, *formatNamed(format), path).run(resolution);
}

bool hcIsFormat(const char* format) { return hardcopy::formatNamed(format).has_value(); }

void hcRaiseCannotWrite(const char* path, const char* reason) {
    dqErrorMsgIdAndTxt("ZEVRA:print:CannotWrite", "Cannot write '%s': %s", path, reason);
}
