// The colour dialog: a slider each for red, green and blue, below a sample.
#include <Xm/DrawingA.h>
#include <Xm/RowColumn.h>
#include <Xm/Scale.h>

#include <array>
#include <cmath>

#include "platform/core/saturate.h"
#include "platform/window/dialogs.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/x11/modal_dialog.h"
#include "platform/window/x11/pixel_format.h"

namespace {

// Lets the user mix a colour with three sliders and hands the result back through the caller's
// pointers. showColorDialog builds a ColorDialog on the stack and runs it; a slider movement
// updates one channel of color_, from which the sample is repainted. Callers and color_ use
// fractions where 1 is full strength, while the sliders use whole steps from 0 to 255. The
// callbacks hold a plain pointer to the object, so it must stay in place while its widgets live.
constexpr int brightest = 255, dialogWidth = 300, sampleHeight = 60, sliderHeight = 19;

class ColorDialog {
public:
    ColorDialog(const std::array<double, 3>& color, const char* title)
        : color_(color), dialog_(title ? title : "Color", "OK") {
        const Widget column = XtVaCreateManagedWidget("column", xmRowColumnWidgetClass, dialog_.contents(), nullptr);
        fillForm(column);
        sample_ = XtVaCreateManagedWidget("sample", xmDrawingAreaWidgetClass, column, XmNwidth,
                                          onThisScreen(dialogWidth), XmNheight, onThisScreen(sampleHeight),
                                          XmNborderWidth, 1, XmNtraversalOn, False, nullptr);
        XtAddCallback(sample_, XmNexposeCallback, onExpose, this);
        constexpr const char* names[] = {"Red", "Green", "Blue"};
        for (int channel = 0; channel < 3; ++channel) {
            // The slider gets the nearest step: 0.5 gives 127.5 and starts at 128. color_ keeps
            // 0.5 until that slider moves.
            const int start = qv::saturate<uint8_t>(std::round(color[channel] * brightest));
            const Widget slider = sliders_[channel] = XtVaCreateManagedWidget(
                names[channel], xmScaleWidgetClass, column, XmNorientation, XmHORIZONTAL, XmNmaximum, brightest,
                XmNvalue, start, XmNscaleHeight, onThisScreen(sliderHeight), XmNshowValue, XmNEAR_SLIDER, nullptr);
            setWidgetLabel(slider, XmNtitleString, names[channel]);
            // The first comes during a drag, the second after a drag, click or key. Both pass the
            // XmScaleCallbackStruct that onSlide reads.
            for (const char* change : {XmNdragCallback, XmNvalueChangedCallback})
                XtAddCallback(slider, change, onSlide, this);
        }
        dialog_.startWithFocusOn(sliders_[0]);
    }

    bool run() { return dialog_.run(); }
    const std::array<double, 3>& color() const { return color_; }  // a channel whose slider was left alone stays exact

private:
    static void onSlide(Widget slider, XtPointer data, XtPointer details) {
        auto& self = *static_cast<ColorDialog*>(data);
        for (int channel = 0; channel < 3; ++channel)
            if (slider == self.sliders_[channel])
                self.color_[channel] = static_cast<XmScaleCallbackStruct*>(details)->value / double(brightest);
        self.showSample();
    }
    static void onExpose(Widget, XtPointer self, XtPointer) { static_cast<ColorDialog*>(self)->showSample(); }

    void showSample() const {
        // Without a window there is nothing to paint yet; the first expose does it later.
        if (!XtIsRealized(sample_)) return;
        XSetWindowBackground(XtDisplay(sample_), XtWindow(sample_),
                             PixelFormat(sample_).pixelOf(packedColor(color_[0], color_[1], color_[2])));
        // A new background shows only once the window is cleared. Clearing sends no expose event,
        // so onExpose does not trigger itself.
        XClearWindow(XtDisplay(sample_), XtWindow(sample_));
    }

    std::array<double, 3> color_;
    ModalDialog dialog_;
    Widget sample_ = nullptr, sliders_[3] = {};
};

}  // namespace

int showColorDialog(double* red, double* green, double* blue, const char* title) {
    // On either return of 0 the caller's three values stay untouched.
    if (!displayConnected()) return 0;
    ColorDialog dialog({*red, *green, *blue}, title);
    if (!dialog.run()) return 0;
    *red = dialog.color()[0];
    *green = dialog.color()[1];
    *blue = dialog.color()[2];
    return 1;
}
