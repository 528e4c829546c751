// Runs the Callback of a menu whose widget was chosen.
#include <algorithm>

#include "figure/input/posted_input.h"
#include "include/native_controls.h"

#include "peers/native/menus/menu_record.h"

#include <Xm/CascadeB.h>
#include <Xm/ToggleB.h>

using namespace qv;
using namespace qv::native;

namespace {

// Exists while a menu runs its Callback. The outermost one of a figure collects that figure's deferred rebuilds. Other
// figures are not affected: a Callback may open a figure with menus, and wait for it.
class Activation {
public:
    explicit Activation(GObject_tag* figure) : figure_(figure), outer_(std::exchange(innermost, this)) {}
    Activation(const Activation&) = delete;
    ~Activation() {
        innermost = outer_;
        for (const ObjectRef& menu : deferredRebuilds)
            if (menu) rebuild_menu(menu.get());
        update_menu_children(figure_.get());  // a submenu is about to open with what the Callback has put in
    }

    static Activation* outermostOf(const GObject_tag* figure) {
        Activation* found = nullptr;
        for (Activation* running = innermost; running; running = running->outer_)
            if (running->figure_.record() == figure) found = running;
        return found;
    }

    std::vector<ObjectRef> deferredRebuilds;

private:
    static inline Activation* innermost = nullptr;
    ObjectRef figure_;
    Activation* outer_;
};

void activate_menu(GObject_tag* menu) {
    const Activation running(get_parent_figure(menu));
    goMenuActivated(menu);
}

bool isWithinReach(GObject_tag* menu) {
    for (; ui::isMenu(menu); menu = ggo_parent(menu)) {
        const MenuWsd* record = get_menu_wsd(menu);
        if (!record || !record->item || !XtIsManaged(record->item.get()) || !XtIsSensitive(record->item.get()))
            return false;
    }
    return true;
}

bool postToMenu(GObject_tag* menu, const PostedInput& input) {
    const MenuWsd* record = get_menu_wsd(menu);
    if (!record || !record->item) return false;
    if (input.value) dqErrorMsgIdAndTxt("ZEVRA:post:BadValue", "A menu takes no value.");
    const ObjectRef ref(menu);
    ui_CommitPendingEdit();  // as a press does
    if (!ref || !isWithinReach(menu)) return true;
    record = get_menu_wsd(menu);
    const Widget item = record->item.get();
    if (input.key)
        ZJR_SendKeyToWidget(item, *input.key);
    else if (XmIsToggleButton(item))
        XmToggleButtonSetState(item, !XmToggleButtonGetState(item), True);
    else
        XtCallCallbacks(item, record->submenu ? XmNcascadingCallback : XmNactivateCallback, nullptr);
    return true;
}
const PostedInputSlot slot(postToMenu);

}  // namespace

bool qv::native::deferRebuild(GObject_tag* menu) {
    Activation* running = Activation::outermostOf(get_parent_figure(menu));
    if (running) running->deferredRebuilds.emplace_back(menu);
    return running != nullptr;
}

// A click does not change the check mark; only Checked does.
void menu_value_changed(Widget item, GObject_tag* menu, XEvent*) {
    if (XmIsToggleButton(item)) XmToggleButtonSetState(item, ui::menuOf(menu).checked, False);
    const ObjectRef chosen(menu);
    runAfterCallback([chosen] {
        if (chosen) activate_menu(chosen.get());
    });
}

void menu_cascading(Widget, GObject_tag* menu, XEvent*) { activate_menu(menu); }
