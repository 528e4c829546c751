// Operations on all controls of a figure: stacking, keyboard focus order, and lookups from widgets to objects.
#include <ranges>
#include <unordered_set>

#include "figure/figure_data.h"

#include "peers/native/controls/control_record.h"

using namespace qv::native;
using qv::ObjectRef;
using Style = UicontrolStyle;

namespace {

// The controls that have widgets, topmost first. Those of a container come at its place.
void ui_CollectControlWidgets(GObject_tag* parent, std::vector<ObjectRef>& controls) {
    qv::forEachChild(parent, [&](GObject_tag* child) {
        if (widgetsOf(child)) controls.emplace_back(child);
        if (isContainerObject(child)) ui_CollectControlWidgets(child, controls);
    });
}

// A visit may delete any control, or replace its widgets.
template <class Visit>
void forEachControl(GObject_tag* figure, Visit visit) {
    std::vector<ObjectRef> controls;
    if (figure) ui_CollectControlWidgets(figure, controls);
    for (const ObjectRef& control : controls)
        if (UicontrolWsd* record = widgetsOf(control.get())) visit(control.get(), *record);
}

void ui_SetupNewlyShownControls(GObject_tag* figure) {
    forEachControl(figure, [&](GObject_tag* object, UicontrolWsd& record) {
        if (record.shown || !XtIsManaged(record.outermost())) return;
        record.shown = true;
        const Style style = record.style;
        const qv::ui::Control& control = record.control();
        showPointerOn(record, figureDataOf(figure).pointer);
        cutOffControl(record);
        // A new widget is enabled, but only now does it have the window whose input has to be switched off.
        if (control.enable != qv::ui::Enable::on) ui_SetControlEnable(object, static_cast<int>(control.enable));
        if (style == Style::popupmenu) ui_ChangeControlPosition(object);
        if (style != Style::listbox) return;
        ui_ChangeControlColor(object);
        ui_ChangeControlString(object, &control.string);
    });
}

// The topmost comes first. The server looks at every window that is moved, so those at the bottom that are in place
// already are left there, and a new control on top of a hundred others moves none.
void stackWindows(Widget parent, std::vector<Window> wanted) {
    if (wanted.size() < 2) return;
    const std::unordered_set<Window> known(wanted.begin(), wanted.end());
    for (const Window present : ZJR_WindowsIn(parent)) {  // from the bottom
        if (!known.contains(present)) continue;
        if (present != wanted.back()) break;
        wanted.pop_back();
        if (wanted.empty()) return;
    }
    XRestackWindows(XtDisplay(parent), wanted.data(), static_cast<int>(wanted.size()));
}

bool isFocusable(GObject_tag* object) {
    const UicontrolWsd* record = uicontrolGetWsd(object);
    return record && takesKeyboard(record->style) && record->control().enable == qv::ui::Enable::on && object->visible;
}

// The toolkit gives the keyboard of a new window to the control that was made first. It stays there only if one can
// type into it, or the key callbacks of the figure would not run until the user clicks.
void giveKeyboardToFigureWithKeys(GObject_tag* figure, const ZjrXWindow& window) {
    const FigureData& data = figureDataOf(figure);
    if (window.keyboardGiven) return;
    if (!IsQCallbackExecutable(data.keyPressFcn.get()) && !IsQCallbackExecutable(data.keyReleaseFcn.get())) return;
    Style first = Style::edit;
    forEachControl(figure, [&](GObject_tag* object, const UicontrolWsd& record) {
        if (isFocusable(object)) first = record.style;
    });
    if (first != Style::edit) ZJR_GiveKeyboardTo(window.work);
}

}  // namespace

void ui_RestackControls(GObject_tag* figure) {
    ZjrXWindow* window = ZJR_RecToXWindow(gf_window(figure));
    if (!window || !window->realized) return;
    window->nativeChildrenChanged = false;  // first: setting a popup menu up may replace its widgets once more

    std::vector<Widget> unmanaged;
    forEachControl(figure, [&](GObject_tag*, const UicontrolWsd& record) {
        if (!record.shown) unmanaged.push_back(record.outermost());
    });
    if (!unmanaged.empty()) {
        std::ranges::reverse(unmanaged);
        ZJR_OverrideNavigationTranslations(window->work);  // Tab leads from the figure to its first control
        XtManageChildren(unmanaged.data(), static_cast<Cardinal>(unmanaged.size()));
        ui_SetupNewlyShownControls(figure);
    }

    std::vector<Window> stack;
    forEachControl(figure, [&](GObject_tag*, const UicontrolWsd& record) {
        if (XtIsRealized(record.outermost())) stack.push_back(XtWindow(record.outermost()));
    });
    stackWindows(window->work, std::move(stack));
    giveKeyboardToFigureWithKeys(figure, *window);
    ZJR_KeepKeyboardInFigure(window);
}

void ui_ResetControlTraversal(GObject_tag* object) {
    const UicontrolWsd* record = widgetsOf(object);
    if (!record || !takesKeyboard(record->style)) return;
    for (const int type : {XmNONE, XmEXCLUSIVE_TAB_GROUP})
        WidgetArguments{{XmNnavigationType, type}}.applyTo(record->outermost());
}

void ui_ResetFigureTraversal(GObject_tag* figure) {
    std::vector<ObjectRef> controls;
    if (figure) ui_CollectControlWidgets(figure, controls);
    for (const ObjectRef& control : controls | std::views::reverse) ui_ResetControlTraversal(control.get());
}

GObject_tag* ui_NextFocusControl(GObject_tag* object, bool forward) {
    const bool fromFigure = isFigureObject(object);
    std::vector<GObject_tag*> order;
    qv::forEachChild(fromFigure ? object : ggo_parent(object), [&](GObject_tag* child) { order.push_back(child); });
    if (!forward) std::ranges::reverse(order);
    if (const auto self = std::ranges::find(order, object); self != order.end()) std::ranges::rotate(order, self + 1);
    const auto next = std::ranges::find_if(order, isFocusable);
    return next != order.end() ? *next : fromFigure ? nullptr : object;
}

GObject_tag* ui_WidgetToFigure(Widget widget) {
    const ZjrXWindow* window = recordAround(widget);
    return window ? win_to_figure(window->window) : nullptr;
}

GObject_tag* ui_WidgetToObject(Widget widget) {
    GObject_tag* owner = WidgetToData(widget);
    return owner ? owner : ui_WidgetToFigure(widget);
}

void qv::native::moveControlFocus(Widget from, bool following) {
    GObject_tag* object = ui_WidgetToObject(from);
    GObject_tag* next = object ? ui_NextFocusControl(object, following) : nullptr;
    if (next && next != object) giveKeyboardTo(next, Entry::byTab);
}

void qv::native::restoreControlsAfterModal(GObject_tag* figure) {
    forEachControl(figure, [](GObject_tag* object, const UicontrolWsd& record) {
        ui_SetControlEnable(object, static_cast<int>(record.control().enable));
    });
}

void qv::native::moveControls(GObject_tag* figure) {
    forEachControl(figure, [](GObject_tag* object, const UicontrolWsd&) { ui_ChangeControlPosition(object); });
}

void qv::native::changeControlCursors(GObject_tag* figure, int pointer) {
    forEachControl(figure, [&](GObject_tag*, const UicontrolWsd& record) { showPointerOn(record, pointer); });
}
