// A tool bar on the display: a row of Motif buttons with icons, which wraps when the window is narrow.
#include <X11/Xutil.h>
#include <Xm/PushB.h>
#include <Xm/SeparatoG.h>
#include <Xm/ToggleB.h>

#include <algorithm>

#include "platform/window/dialogs.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/drawing/icon_data.h"
#include "platform/window/events/queue.h"
#include "platform/window/window_state.h"
#include "platform/window/x11/motif_peer.h"
#include "platform/window/x11/widget_handle.h"

namespace {

// A new button gets a blank icon of this size from its constructor and keeps it until setIcon() is
// given real data.
constexpr int blankIconSide = 16;

// The toolkit keeps the background as a pixel value of the display, so it is converted to the
// packed colour that icon data uses; only then can the two be compared and mixed.
uint32_t backgroundOf(Widget widget) {
    Pixel pixel = 0;
    XtVaGetValues(widget, XmNbackground, &pixel, nullptr);
    return PixelFormat(widget).colorOf(pixel);
}

// How a disabled button shows a pixel: grey, and two thirds of the way to the background.
uint32_t faded(uint32_t pixel, uint32_t background) {
    // For example, red 0xFF0000 on 0xC0C0C0 has grey 255 / 3 = 85, and each channel becomes (85 +
    // 2 * 192) / 3 = 156, which gives 0x9C9C9C.
    const uint32_t grey = ((pixel >> 16 & 255) + (pixel >> 8 & 255) + (pixel & 255)) / 3;
    uint32_t result = 0;
    // The division binds tighter than the shift, and a channel is at most (255 + 510) / 3 = 255,
    // so none spills into its neighbour.
    for (const int shift : {16, 8, 0}) result |= (grey + 2 * (background >> shift & 255)) / 3 << shift;
    return result;
}

// The picture of an icon on the server. A null icon gives a blank one.
class IconPixmap {
public:
    enum Look { plain, disabled };

    // The pixmap has no mask: transparent places are filled with the background the button has
    // now, so a later change of that colour needs a new icon.
    IconPixmap(WinRec* window, Widget button, const WSCData* icon, Look look) : display_(XtDisplay(button)) {
        const int width = icon ? icon->width : blankIconSide, height = icon ? icon->height : blankIconSide;
        const uint32_t background = backgroundOf(button);
        std::vector<uint32_t> pixels(size_t(width) * height, background);
        // A null icon skips the loop and stays blank. Opaque pixels of the background colour are
        // left alone too, since fading would tint them: 0x0000FF on itself would become 0x1C1CC6.
        for (size_t i = 0; icon && i < pixels.size(); ++i)
            if (icon->opaque[i] && icon->pixels[i] != background)
                pixels[i] = look == disabled ? faded(icon->pixels[i], background) : icon->pixels[i];

        zjrDisplayInformation* information = ZJR_WidgetToDisplayInfo(button);
        // The root window only selects the screen here. The depth has to match that of the image
        // and the graphics context, or the server rejects the copy.
        pixmap_ = XCreatePixmap(display_, DefaultRootWindow(display_), width, height, ZJR_GetDisplayDepth(information));
        XImage* image = ZJR_CreateImage(window, pixels.data(), width, height, nullptr);
        if (image) XPutImage(display_, pixmap_, ZJR_DefaultGC(information), image, 0, 0, 0, 0, width, height);
        ZJR_DestroyImage(image);
    }
    // A copy would free the same pixmap twice. This also rules out moving, which is why a button
    // holds its icon through a pointer.
    IconPixmap(const IconPixmap&) = delete;
    ~IconPixmap() {
        if (displayOpened()) XFreePixmap(display_, pixmap_);
    }
    Pixmap get() const { return pixmap_; }

private:
    Display* display_;
    Pixmap pixmap_;
};

// Both looks are made together, so that the widget can switch between them by itself when it is
// enabled or disabled.
struct Icon {
    Icon(WinRec* window, Widget button, const WSCData* data)
        : plain(window, button, data, IconPixmap::plain), disabled(window, button, data, IconPixmap::disabled) {}

    IconPixmap plain, disabled;
};

// Runs when the widget is destroyed, and frees the icon that the button's destructor handed over.
void deleteIcon(Widget, XtPointer icon, XtPointer) { delete static_cast<Icon*>(icon); }

template <class Base>
class MotifToolButton : public Base {
public:
    // The separator is created first, so it stands before its button in the row. Both start
    // unmanaged and appear only after setVisible(true). The caller names the callback because push
    // buttons and toggle buttons report a press under different resources.
    MotifToolButton(WinRec* window, Widget row, WidgetClass kind, const char* callback) : window_(window) {
        separator_.reset(XtVaCreateWidget("separator", xmSeparatorGadgetClass, row, XmNorientation, XmVERTICAL,
                                          XmNwidth, separatorWidth, nullptr));
        Pixel background = 0;
        XtVaGetValues(row, XmNbackground, &background, nullptr);
        button_.reset(XtVaCreateWidget("tool", kind, row, XmNlabelType, XmPIXMAP, XmNtraversalOn, False,
                                       XmNhighlightThickness, 0, XmNshadowThickness, 1, XmNmarginWidth, 3,
                                       XmNmarginHeight, 3, XmNindicatorOn, XmINDICATOR_NONE, XmNfillOnSelect, True,
                                       XmNbackground, background, nullptr));
        XtAddCallback(button_.get(), callback, onPress, this);
        MotifToolButton::setIcon(nullptr);
    }
    // The widgets outlive this object until the bar carries out the requested deletions. Whatever
    // could still lead from them or from the queue back to this object is therefore cut first.
    ~MotifToolButton() override {
        forgetCallsOf(this);
        if (const Widget separator = separator_.release()) requestEntry(separator, BarEntry::deleted);
        if (const Widget button = button_.release()) {
            XtRemoveAllCallbacks(button, XmIsPushButton(button) ? XmNactivateCallback : XmNvalueChangedCallback);
            // The widget may still be drawn with these pixmaps, so it takes ownership of the icon
            // and frees it when it is destroyed.
            XtAddCallback(button, XmNdestroyCallback, deleteIcon, icon_.release());
            requestEntry(button, BarEntry::deleted);
        }
        ZJR_QueueConfigureWindow(isLiveWindow(window_) ? window_ : nullptr);
    }

    void setVisible(bool on) override {
        isVisible_ = on;
        showParts();
    }
    void setSeparator(bool on) override {
        hasSeparator_ = on;
        showParts();
    }
    void setEnabled(bool on) override { TurnWindowActive(button_.get(), on); }
    void setTooltip(const char* text) override { ZJR_SetTooltip(button_.get(), text); }
    void setIcon(WSCData* icon) override {
        if (!button_) return;
        // The new pixmaps are installed before the old icon is released below; otherwise the
        // widget would refer to freed pixmaps in between.
        auto next = std::make_unique<Icon>(window_, button_.get(), icon);
        const Pixmap plain = next->plain.get(), disabled = next->disabled.get();
        // A disabled toggle button takes a random size without a picture for its third state, which it never has here.
        XtVaSetValues(button_.get(), XmNlabelPixmap, plain, XmNselectPixmap, plain, XmNindeterminatePixmap, plain,
                      XmNlabelInsensitivePixmap, disabled, XmNselectInsensitivePixmap, disabled,
                      XmNindeterminateInsensitivePixmap, disabled, nullptr);
        icon_ = std::move(next);
        ZJR_QueueConfigureWindow(window_);
    }

    _WidgetRec* widget() const override { return button_.get(); }

private:
    static constexpr int separatorWidth = 8;

    // The action may delete the button, so it is queued until the toolkit has returned.
    static void onPress(Widget, XtPointer data, XtPointer) {
        auto* button = static_cast<MotifToolButton*>(data);
        // The action and its data are copied, so the queued call does not read the button. Passing
        // the button as its owner lets the destructor withdraw a call that has not run yet.
        if (button->action_)
            queueCall([action = button->action_, with = button->clientData_] { action(with); }, button);
    }

    // The separator follows its button: hiding the button hides both, while hasSeparator_ is
    // remembered for when it is shown again.
    void showParts() {
        if (!button_) return;
        requestEntry(separator_.get(), isVisible_ && hasSeparator_ ? BarEntry::shown : BarEntry::hidden);
        requestEntry(button_.get(), isVisible_ ? BarEntry::shown : BarEntry::hidden);
        ZJR_QueueConfigureWindow(window_);
    }

    WinRec* window_;
    std::unique_ptr<Icon> icon_;  // outlives the widget that shows it
    WidgetHandle separator_, button_;
    bool isVisible_ = false, hasSeparator_ = false;
};

class MotifToggleButton final : public MotifToolButton<WmToggleButton> {
public:
    MotifToggleButton(WinRec* window, Widget row)
        : MotifToolButton(window, row, xmToggleButtonWidgetClass, XmNvalueChangedCallback) {}

    // A click by the user changes the widget and not the base class, so the widget is asked first;
    // the stored state serves only when there is none.
    bool getState() override { return widget() ? XmToggleButtonGetState(widget()) : WmToggleButton::getState(); }
    void setState(bool on) override {
        WmToggleButton::setState(on);
        // False suppresses the value-changed callback, so setting the state from the program does
        // not queue the action as a click does.
        if (widget()) XmToggleButtonSetState(widget(), on, False);
    }
};

class MotifToolbar final : public WmToolbar {
public:
    explicit MotifToolbar(const ZjrXWindow& record) : window_(record.window), row_(createBar(record, BarKind::tools)) {
        XtVaSetValues(row_.get(), XmNspacing, 2, XmNtraversalOn, False, XmNentryAlignment, XmALIGNMENT_CENTER, nullptr);
        auto* proxy = gui_objects::WindowProxyRegistry::Find(window_->objectClass);
        Color_tag* background = proxy ? proxy->getDefaultMenuBackgroundColor(window_) : nullptr;
        // XmChangeColor also derives matching foreground, shadow and select colours. It has to
        // come before any button is made, because buttons copy the row's background when they are
        // created.
        if (background) XmChangeColor(row_.get(), PixelFormat(row_.get()).pixelOf(packedColor(*background)));
        destroy_ColorPtr(background);
    }
    ~MotifToolbar() override {
        if (row_) ZJR_QueueConfigureWindow(isLiveWindow(window_) ? window_ : nullptr);
    }

    void setVisible(bool on) override {
        if (!row_) return;
        (on ? XtManageChild : XtUnmanageChild)(row_.get());
        ZJR_QueueConfigureWindow(window_);
    }
    // Without a row there is no parent for a widget, so the base class supplies the button.
    WmPushButton* makePushButton() override {
        if (!row_) return WmToolbar::makePushButton();
        return new MotifToolButton<WmPushButton>(window_, row_.get(), xmPushButtonWidgetClass, XmNactivateCallback);
    }
    WmToggleButton* makeToggleButton() override {
        return row_ ? new MotifToggleButton(window_, row_.get()) : WmToolbar::makeToggleButton();
    }

private:
    WinRec* window_;
    WidgetHandle row_;
};

}  // namespace

// Gives null when no display is opened; otherwise the caller receives a newly allocated tool bar.
WmToolbar* MotifPeer::makeToolbar() { return displayOpened() ? new MotifToolbar(record) : nullptr; }
