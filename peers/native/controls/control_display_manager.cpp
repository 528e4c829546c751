// The display manager of a control in a native figure. It decides when the widget is created, updated and destroyed,
// and it measures Extent. Without a display no widget is created.
#include "include/internal/figure_services.h"
#include "include/native_controls.h"
#include "include/property_access.h"
#include "platform/window/display_link.h"
#include "platform/window/text/glyphs.h"
#include "ui/controls/uicontrol.h"
#include "ui/display_managers/cdata_pixels.h"
#include "ui/display_managers/display_manager_factory.h"

#include "peers/native/controls/control_record.h"

using qv::ui::Control;
using Style = UicontrolStyle;

namespace {

// In window pixels around the anchor of the text, with a margin.
zkrect textRectangle(GObject_tag* object, WinRec* window) {
    constexpr int margin = 3;
    const Control& control = qv::ui::controlOf(object);
    const bool showsAllLines = control.style == Style::text || control.takesSeveral();
    // An empty String gives no lines, so only the margins remain, 6 by 6 pixels.
    const int lines = std::min(control.string.getCount(), showsAllLines ? control.string.getCount() : 1);
    DeviceFont* font = uicontrolGetDeviceFont(object);
    // The font, alignment and rotation are state of the window and must be set before
    // wm_GetTextExtent measures with them.
    wm_SetUnadjWindowFont(window, font);
    wm_SetTextAlignment(window, control.horizontalAlignment, V_TOP);
    wm_SetTextRotation(window, 0);
    ZJR_AllocateSystemFont(font);
    XftFont* drawn = displayOpened() ? ZJR_XftFontOf(font) : nullptr;
    zkrect all = {};
    for (int i = 0; i < lines; ++i) {
        const char* text = control.string.getStringAt(i);
        zkrect line = {};  // the window of a figure with UseQV2 on measures no text and leaves it as it is
        wm_GetTextExtent(window, text, &line);
        // The widget may draw the text wider than the window measures it, so the larger width
        // wins. Without a display there is no such font, and the window's measure stands. Empty
        // lines are skipped.
        if (drawn && line.right > line.left)
            line.right = std::max(line.right, line.left + ZJR_WidthInWidgets(drawn, validUtf8(text)));
        if (i == 0) {
            all = line;
            // Only the part of the accents that the margin does not cover is added: 5 pixels above
            // the text with a margin of 3 raise the top by 2.
            all.top -= std::max(0, accentsAbove(font, control.string.getStringAt(0)) - margin);
        } else {
            all = withinReach({all.top, std::min(all.left, line.left), all.bottom + line.bottom - line.top,
                               std::max(all.right, line.right)});
        }
    }
    return {all.top - margin, all.left - margin, all.bottom + margin, all.right + margin};
}

zevraRect extentOf(GObject_tag* object) {
    GObject_tag* figure = get_parent_figure(object);
    WinRec* window = gf_window(figure);
    if (!window) return {};
    zkrect place;
    // The place itself is not read. The call matters for a font whose height depends on a
    // reference, and must come before the measuring.
    if (!qv::ui::fontOf(object)->getHeightIndependentOfReference()) getUicontrolPixelPosition(object, &place);
    const zkrect text = textRectangle(object, window), whole = *gf_PixelPosition(figure);
    // The figure is moved to the origin, because only its size matters: from top 100 to bottom 500
    // becomes 0 to 400.
    const zkrect reference = {0, 0, whole.bottom - whole.top, whole.right - whole.left};
    UnitPos converted({}, qv::ui::controlOf(object).position.getUnits());
    setUnitPosPixelRect(window, &converted, &reference, &text);
    return {0, 0, converted.rect.width, converted.rect.height};
}

// Changes reach the widget in two ways. Some are applied at once, others go through mayShow and
// stay in pending_ until render, visibleChanged or a new widget shows them. Any call that adds or
// removes the widget changes record, so it must be tested again afterwards.
class UIControlNativeDisplayManager final : public UIControlDisplayManager {
public:
    using UIControlDisplayManager::UIControlDisplayManager;

    // Written only through uicontrolSetWsd, not by the methods of this class.
    UicontrolWsd* record = nullptr;  // null while there is no widget

    bool isRendered() const override { return record != nullptr; }
    void render(DisplayManager*) override;
    void unrender(DisplayManager*) override;
    void objectDestroyed(QBInterface* source, void* clientData) override {
        unrender(nullptr);  // not every parent that is being deleted does that for its children
        UIControlDisplayManager::objectDestroyed(source, clientData);
    }
    void changeStyle(DisplayManager* parent, Style style) override {
        // The old widget goes while the control still has its old style. If the values do not suit
        // the new style, no widget is made until a later render.
        unrender(parent);
        uicontrolSetStyleValue(getObject(), style);
        if (isRenderable()) render(parent);
    }

    void performAction(void* eventData) override {
        DisplayManager::performAction(eventData);
        // The base class may have run code that deleted the object, so it is asked for again.
        if (getObject()) fireUicontrolCallback(getObject(), ComponentEvent::action);
    }
    void updateFromPeer(void* value) override {
        // Null means that Value has been stored already, as it is for a push button or a slider.
        if (value) uicontrolSetValue(getObject(), *static_cast<double*>(value));
    }
    void keyEvent(void* key) override {
        fireUicontrolCallback(getObject(), ComponentEvent::keyPress, static_cast<UI_EventRecord*>(key));
    }
    int getSelectionType() override { return ui_GetControlSelectionType(getObject()); }
    void requestFocus() override { qv::native::giveKeyboardTo(getObject(), qv::native::Entry::byProgram); }
    void getPrintImage(int, dqArray_tag**) override {}
    void stackPeers(GObject_tag* figure) override {
        if (ZjrXWindow* window = ZJR_RecToXWindow(gf_window(figure))) window->nativeChildrenChanged = true;
    }

    // Changes that are applied at once
    void updateFont() override {
        const qv::native::WholeChange change(getObject());
        if (record) ui_ChangeControlFont(getObject(), uicontrolGetDeviceFont(getObject()));
    }
    void updatePosition() override {
        const qv::native::WholeChange change(getObject());
        ui_ChangeControlPosition(getObject());
    }
    void fontChanged() override { updateFont(); }
    void unitsChanged() override { updatePosition(); }
    void positionChanged() override {
        if (!record) return;
        zkrect place = {};
        getUicontrolPixelPosition(getObject(), &place);
        followPlace(place);  // often updateFont has come first, and has placed the control as well
    }
    // Runs before the property changes, while the control still holds the old colour, which is the
    // one to give back. The Changed methods then take the new one.
    void foregroundColorChanging() override { releaseColor(control().foregroundColor.get()); }
    void backgroundColorChanging() override { releaseColor(control().backgroundColor.get()); }
    void foregroundColorChanged() override { takeColors(); }
    void backgroundColorChanged() override { takeColors(); }
    void horizontalAlignmentChanged() override {
        const qv::native::WholeChange change(getObject());
        ui_ChangeControlTextAlign(getObject());
    }
    void enableChanged(int) override {
        const qv::native::WholeChange change(getObject());
        ui_SetControlEnable(getObject(), static_cast<int>(control().enable));
    }
    void visibleChanged(int on) override;

    // Changes that stay pending while the control is not renderable
    void valueChanged() override { changed(value); }
    void sliderStepChanged() override {
        // The position of the scroll bar is computed with the step, so a new step means showing
        // the value again. Without a widget nothing needs to stay pending.
        if (control().style == Style::slider && record) changed(value);
    }
    void listboxTopChanged() override {
        if (control().style == Style::listbox) changed(listboxTop);
    }
    void stringChanged() override;
    void tooltipStringChanged() override { changed(tooltip); }
    void cdataChanged() override { applyCData(control().cdata.get()); }
    void applyCData(dqArray_tag* cdata) override {
        // If the image stays pending, show later takes the control's own CData and not this
        // argument.
        if (mayShow(image)) showImage(cdata);
    }

    void listboxTopQueried() override;
    void extentQueried() override {
        zevraRect extent = extentOf(getObject());
        goSetPointer(getObject(), "Extent", &extent);
    }

private:
    // One bit each, so that several fit into pending_: a new String and a new ListboxTop together
    // are 6.
    enum Aspect : unsigned { value = 1, string = 2, listboxTop = 4, tooltip = 8, image = 16 };

    Control& control() const { return qv::ui::controlOf(getObject()); }
    GObject_tag* figure() const { return getObject() ? get_parent_figure(getObject()) : nullptr; }
    bool isRenderable() const { return figure() && validateUicontrolForRendering(getObject(), /*warn=*/0); }

    void create();
    bool mayShow(Aspect);
    void changed(Aspect aspect) {
        if (mayShow(aspect)) show(aspect);
    }
    void show(unsigned aspects);
    void showImage(dqArray_tag* cdata);
    void takeColors();
    void releaseColor(Color_tag*);

    bool attached_ = false, imageShown_ = false;
    unsigned pending_ = 0;          // aspects that the widget does not show yet
    qv::ObjectRef figureOfColors_;  // its colour table holds the two colours; the control may have moved since
};

void UIControlNativeDisplayManager::render(DisplayManager*) {
    // The first call only attaches the manager to its object. The later ones do the work below.
    if (!std::exchange(attached_, true)) return attachToObject(static_cast<DisplayManager*>(this));
    if (!figure()) return;
    if (!gotten(control().backgroundColor.get()) || !gotten(control().foregroundColor.get())) takeColors();
    // Values that do not fit together cost the control its widget until they are valid again. A
    // widget that stays gets just the pending aspects, and show returns at once when there are
    // none.
    if (!isRenderable())
        ui_RemoveControl(getObject());
    else if (record)
        show(std::exchange(pending_, 0));
    else
        create();
}

// The manager remains attached, so the next render goes straight on to take the colours and make a
// new widget.
void UIControlNativeDisplayManager::unrender(DisplayManager*) {
    releaseColor(control().backgroundColor.get());
    releaseColor(control().foregroundColor.get());
    ui_RemoveControl(getObject());
}

void UIControlNativeDisplayManager::create() {
    // A new widget is built from the present properties, so older changes need no replay. The
    // image is the exception and is shown separately below.
    pending_ = 0;
    imageShown_ = false;
    ui_AddControl(figure(), getObject());
    // ui_AddControl may end without a widget, for example when there is no display.
    if (record) show(image);
}

// Returns true when there is a widget to change. Otherwise the change stays pending, or a new widget shows it.
bool UIControlNativeDisplayManager::mayShow(Aspect aspect) {
    if (!isRenderable())
        pending_ |= aspect;
    else if (!record)
        create();
    else
        return true;
    return false;
}

void UIControlNativeDisplayManager::show(unsigned aspects) {
    if (!aspects) return;
    GObject_tag* object = getObject();
    // Cleared before the calls below, so that an aspect which becomes pending again while they run
    // is not lost.
    pending_ &= ~aspects;
    // Fields draw new text, and a list what the user selects.
    const bool drawsItself = control().style == Style::edit || (record && record->valueEcho);
    const qv::native::WholeChange change(drawsItself ? nullptr : object);
    if (aspects & value) ui_ChangeControlValue(object);
    // The items come before ListboxTop, so that the top line is applied to the new list.
    if (aspects & string) ui_ChangeControlString(object, &control().string);
    if (aspects & listboxTop) ui_SetControlListboxTop(object, control().listboxTop);
    if (aspects & tooltip) ui_SetControlTooltip(object, control().tooltip.get());
    if (aspects & image) showImage(control().cdata.get());
}

void UIControlNativeDisplayManager::showImage(dqArray_tag* cdata) {
    // Empty CData needs work only when an image is on the widget and has to be taken off.
    if (dqHoldsNothing(cdata) && !imageShown_) return;
    dqArray_tag* filled = replaceNaNCDataWithFactoryColor(cdata);
    // Owns the array only if the replacement made a new one. Otherwise it is the caller's array
    // and must not be freed here.
    const ArrayPtr copy(filled == cdata ? nullptr : filled);
    ui_SetControlCData(getObject(), filled);
    imageShown_ = !dqHoldsNothing(filled);
}

void UIControlNativeDisplayManager::takeColors() {
    if (!gf_window(figure())) return;
    // Remembered so that releaseColor gives the colours back to the same table, even after the
    // control has moved to another figure.
    figureOfColors_ = qv::ObjectRef(figure());
    Color_tag* const colors[] = {control().backgroundColor.get(), control().foregroundColor.get()};
    wm_AllocateFixedColors(gf_window(figure()), colors, std::size(colors), figure_get_ColortablePtr(figure()));
    const qv::native::WholeChange change(getObject());
    ui_ChangeControlColor(getObject());
}

void UIControlNativeDisplayManager::releaseColor(Color_tag* color) {
    // Null if that figure no longer exists, and then there is no colour table to update.
    GObject_tag* holder = figureOfColors_.record();
    wm_DeallocateFixedColors(gf_window(holder), &color, 1, holder ? figure_get_ColortablePtr(holder) : nullptr);
}

// Containers call this too, with the state of the whole container.
void UIControlNativeDisplayManager::visibleChanged(int on) {
    // This render may remove the widget if the values turn out to be invalid, which is why record
    // is tested again below.
    if (record && pending_ && on) render(nullptr);  // a hidden control is not validated after a change
    if (record)
        ui_SetControlVisible(getObject(), on && isVisibleUpToFigure(ggo_parent(getObject())));
    else if (on && isRenderable())
        create();
    else if (on && getObject())
        GO_InvalObject(getObject());  // the next drawing warns about the values
}

void UIControlNativeDisplayManager::stringChanged() {
    // If this creates the widget, it already has the new String and there are no old items to
    // dispose of.
    if (!mayShow(string)) return;
    show(string);
    // Lets the toolkit dispose of the old items. Never from render, where callbacks would run inside a drawing.
    if (control().style == Style::popupmenu) ws_ProcessPendingEvents(0);
}

void UIControlNativeDisplayManager::listboxTopQueried() {
    // The user may have scrolled, so the widget knows the present top line. While a new String or
    // ListboxTop is pending, its answer would be out of date, and the stored value stands.
    if (!record || pending_ & (string | listboxTop) || !isRenderable()) return;
    const double top = ui_GetControlListboxTop(getObject());
    // An answer of -1 or less leaves the property as it is.
    if (top > -1) goSetDouble(getObject(), "ListboxTop", top);
}

const qv::DisplayManagerEntry entry(qv::Toolkit::native, &UICONTROL_object,
                                    qv::newManager<UIControlNativeDisplayManager>);

// Gives null for a null object, for other classes and for controls with another kind of display
// manager, so callers can pass any object.
UIControlNativeDisplayManager* nativeManagerOf(GObject_tag* object) {
    if (!object || object->classId != UICONTROL_object) return nullptr;
    return dynamic_cast<UIControlNativeDisplayManager*>(getDisplayManager(object));
}

}  // namespace

UicontrolWsd* uicontrolGetWsd(GObject_tag* object) {
    const UIControlNativeDisplayManager* manager = nativeManagerOf(object);
    return manager ? manager->record : nullptr;
}

void uicontrolSetWsd(GObject_tag* object, UicontrolWsd* record) {
    // An earlier record is only replaced, not freed.
    if (UIControlNativeDisplayManager* manager = nativeManagerOf(object)) manager->record = record;
}
