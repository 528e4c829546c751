// The display managers of tool bars, push tools and toggle tools in native figures. The window layer shows them. There
// are no native split tools.
#include "peers/native/menus/tool_display_managers.h"

#include "figure/input/posted_input.h"
#include "figure/window/menu_updates.h"
#include "include/native_controls.h"
#include "include/property_access.h"
#include "platform/window/dialogs.h"
#include "ui/display_managers/cdata_pixels.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/toolbars/tool_display_manager.h"
#include "ui/toolbars/tool_objects.h"
#include "ui/toolbars/toolbar_display_manager.h"

#include "platform/window/x11/toolkit.h"

#include <Xm/ToggleB.h>

using namespace qv;
using ui::toolOf;

namespace {

// Deleter for toolbars and buttons, which are given back through their own release() and not with
// delete.
struct Release {
    void operator()(auto* owned) const { owned->release(); }
};

// Owns the toolbar in which the tools make their buttons. A null `toolbar` means not rendered, and
// the calls that change it then do nothing.
class UIToolbarNativeDisplayManager final : public UIToolbarDisplayManager {
public:
    using UIToolbarDisplayManager::UIToolbarDisplayManager;

    void render(DisplayManager*) override {
        attachOnce();
        GObject_tag* figure = ggo_parent(getObject());
        // With menu updates off no toolbar is made, but the manager is attached already. A later
        // render can make up for it.
        if (!figure || !gf_MenuUpdateEnabled(figure->handle)) return;
        if (!toolbar) {
            window = gf_window(figure);
            toolbar.reset(wm_CreateToolbar(window));
            if (toolbar) toolbar->setVisible(getObject()->visible);
        }
        // Runs on a repeated render too, so tools added since then get their buttons. Tools that
        // have one return early.
        renderChildren();
    }
    void unrender(DisplayManager*) override {
        // The tools let go of their buttons while the toolbar that made them still exists.
        unrenderChildren();
        toolbar.reset();
        window = nullptr;
    }
    bool isRendered() const override { return toolbar != nullptr; }

    void visibleChanged(int on) override {
        if (toolbar) toolbar->setVisible(on);
    }
    void updateToolbar() override {
        if (toolbar) wm_UpdateToolbar(window, toolbar.get());
    }
    DisplayManagerPtr createToolDisplayManager(QBInterface* tool) override {
        return makeDisplayManager(graphicsObjectOf(tool), Toolkit::native);
    }

    // Public because NativeTool::render makes its button through it.
    std::unique_ptr<WmToolbar, Release> toolbar;
    WinRec* window = nullptr;
};

// What push and toggle tools share. `Button` is the class of the button, and `MakeButton` the
// member of WmToolbar that makes it.
template <class Base, class Button, Button* (WmToolbar::*MakeButton)()>
class NativeTool : public Base {
public:
    using Base::Base;
    using Base::getObject;

    void render(DisplayManager* parent) override {
        this->attachOnce();
        const auto* bar = dynamic_cast<UIToolbarNativeDisplayManager*>(parent);
        // Does nothing for a second render, for a parent that is not a native toolbar, and for a
        // toolbar that could not be made.
        if (button || !bar || !bar->toolbar) return;
        const ui::Tool& tool = toolOf(getObject());
        button.reset((bar->toolbar.get()->*MakeButton)());
        button->setActionCallback(onPress);
        // Cast to DisplayManager* first, because onPress casts the void pointer back to exactly
        // that type. The address of a base can differ from that of the whole object.
        button->setClientData(static_cast<DisplayManager*>(this));
        button->setEnabled(tool.enable);
        // Compiled just for buttons that have setState, which leaves push tools out.
        if constexpr (requires { button->setState(true); }) button->setState(tool.state);
        button->setTooltip(tool.tooltip.get());
        button->setSeparator(tool.separator);
        button->setVisible(tool.visible && !tool.requireJavaFigures);
        if (tool.cdata) setIcon(tool.cdata.get());
    }
    void unrender(DisplayManager*) override { button.reset(); }
    bool isRendered() const override { return button != nullptr; }

    void enableChanged(int on) override {
        if (button) button->setEnabled(on);
    }
    void visibleChanged(int on) override {
        if (button) button->setVisible(on);
    }
    void separatorChanged(int on) override {
        if (button) button->setSeparator(on);
    }
    void tooltipStringChanged() override {
        if (button) button->setTooltip(toolOf(getObject()).tooltip.get());
    }
    void cdataChanged() override { setIcon(toolOf(getObject()).cdata.get()); }
    void refreshIcon(dqArray_tag* cdata) override {
        if (getObject()->trueColor) setIcon(cdata);
    }

    std::unique_ptr<Button, Release> button;

private:
    static void onPress(void* data) {
        auto* manager = static_cast<DisplayManager*>(data);
        manager->receiveAction(nullptr);
    }

    // The button takes a copy, so the icon is not kept.
    void setIcon(dqArray_tag* cdata) {
        if (!button) return;
        GObject_tag* figure = get_parent_figure(getObject());
        // The result may be `cdata` itself, when there was nothing to replace.
        dqArray_tag* filled = replaceNaNCDataWithFactoryColor(cdata);
        // Owns the array only if it is a new one. Otherwise it would destroy the value that the
        // caller still holds.
        const ArrayPtr copy(filled == cdata ? nullptr : filled);
        uint8_t isTrueColor = 0;
        WSCData* icon = wm_CreateWSCData(gf_window(figure), figure_get_ColortablePtr(figure), filled, &isTrueColor);
        button->setIcon(icon);
        wm_DestroyWSCData(gf_window(figure), icon);
        // Kept for refreshIcon, which makes the icon again just for tools with this flag set.
        getObject()->trueColor = isTrueColor;
    }
};

using UIPushtoolNativeDisplayManager = NativeTool<UIPushtoolDisplayManager, WmPushButton, &WmToolbar::makePushButton>;

class UIToggletoolNativeDisplayManager final
    : public NativeTool<UIToggletoolDisplayManager, WmToggleButton, &WmToolbar::makeToggleButton> {
public:
    using NativeTool::NativeTool;

    void stateChanged(int on) override {
        // The button is brought up to date before the callback runs, so the callback meets a
        // button that agrees with the property. showValue sets the button without running a
        // callback.
        if (button) button->setState(on);
        fireUitoggletoolStateCallback(getObject());
    }
    void showValue() override {
        if (button) button->setState(toolOf(getObject()).state);
    }
    // The button shows the last of several clicks already.
    void readStateFromPeer(void*) override { goSetInt(getObject(), "State", !toolOf(getObject()).state); }
};

const DisplayManagerEntry entries[] = {
    {Toolkit::native, &UITOOLBAR_object, newManager<UIToolbarNativeDisplayManager>},
    {Toolkit::native, &UIPUSHTOOL_object, newManager<UIPushtoolNativeDisplayManager>},
    {Toolkit::native, &UITOGGLETOOL_object, newManager<UIToggletoolNativeDisplayManager>},
};

template <class Manager>
Widget widgetIn(DisplayManager* any) {
    // The cast gives null for a missing manager and for one of another type, so any object may be
    // asked about. A tool that is not rendered has no button and gives null as well.
    const auto* manager = dynamic_cast<Manager*>(any);
    return manager && manager->button ? manager->button->widget() : nullptr;
}

// Plays a key or a press on a tool's button. False means that the object had no button to begin
// with. After that the result is true, even if the input has no effect.
bool postToTool(GObject_tag* tool, const PostedInput& input) {
    if (!widgetOfTool(tool)) return false;
    if (input.value) dqErrorMsgIdAndTxt("ZEVRA:post:BadValue", "A tool takes no value.");
    const ObjectRef ref(tool);
    ui_CommitPendingEdit();  // as a press does
    // Looked up again, since the commit can run code that deletes the tool or unrenders it. `ref`
    // is tested first, so a deleted tool is not touched.
    const Widget button = ref ? widgetOfTool(tool) : nullptr;
    if (!button) return true;
    // A user could not press a grey or hidden button, nor one in a hidden toolbar, so the input is
    // dropped without an error.
    if (!XtIsSensitive(button) || !XtIsManaged(button) || !XtIsManaged(XtParent(button))) return true;
    if (input.key)
        ZJR_SendKeyToWidget(button, *input.key);
    else if (XmIsToggleButton(button))
        XmToggleButtonSetState(button, !XmToggleButtonGetState(button), True);
    else
        XtCallCallbacks(button, XmNactivateCallback, nullptr);
    return true;
}
const PostedInputSlot slot(postToTool);

}  // namespace

Widget widgetOfTool(GObject_tag* tool) {
    const Widget pushButton = widgetIn<UIPushtoolNativeDisplayManager>(getDisplayManager(tool));
    // A manager is of one of the two types at most, so the order of the lookups does not matter.
    return pushButton ? pushButton : widgetIn<UIToggletoolNativeDisplayManager>(getDisplayManager(tool));
}
