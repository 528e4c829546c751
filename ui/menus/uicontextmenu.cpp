// The class uicontextmenu: a menu that pops up over its figure, after a right click or when Visible is turned on.
#include "include/figures.h"
#include "include/internal/menu_services.h"
#include "object_model/startup/library_startup.h"
#include "platform/window/window.h"
#include "ui/bar_objects.h"
#include "ui/menus/menu_display_manager.h"

using namespace qv;
using namespace qv::ui;

namespace {

// The functions below cast a GObject_tag* to this type unchecked, so they may only be given
// objects of this class.
struct ContextMenu : UIObject {
    Real_point position = {};  // pixels from the figure's lower left corner
    CallbackPtr callback;
};

Point screenPointOf(GObject_tag* menu, GObject_tag* figure) {
    const Real_point position = static_cast<ContextMenu*>(menu)->position;
    const zkrect& place = *gf_PixelPosition(figure);
    Point origin = {0, 0};
    ws_LocalToGlobal(gf_window(figure), &origin);
    // Position counts upwards from the bottom, the screen downwards from the top. In a figure 400
    // high with its origin at h 100, v 50, Position [30 100] gives down = 300 and the point h 130,
    // v 350.
    const double down = double(place.bottom - place.top) - saturate<int>(position.y);
    // Results beyond the 16-bit range are clamped instead of wrapping to the opposite side.
    return {saturate<int16_t>(origin.v + down), saturate<int16_t>(origin.h + double(saturate<int>(position.x)))};
}

void uicontextmenuSetVisible(GObject_tag* menu, PropertyValue value, PropertyRecord*) {
    // The value is stored first, so it is kept even if there is no manager or window to show the
    // menu in.
    menu->visible = value.asInt();
    GObject_tag* figure = get_parent_figure(menu);
    UIMenuDisplayManager* manager = menuManagerOf(menu);
    if (!manager || !gf_window(figure)) return;
    // Showing the menu can run callbacks, so the manager is held until showAt returns.
    const DisplayManager::Use use(manager);
    if (!menu->visible) return manager->hide();
    const Point point = screenPointOf(menu, figure);
    manager->showAt(point.h, point.v);
}

// The argument is ignored: the default parent does not depend on the object passed in.
GObject_tag* uicontextmenuDefaultParent(GObject_tag*) { return uiDefaultParent(nullptr); }

constexpr Real_point lowerLeftCorner = {0, 0};

// Visible starts as 0 here, because turning it on makes the menu pop up.
constexpr PropertyRow rows[] = {
    row<DataType::callback>("Callback", field<&ContextMenu::callback>),
    row<DataType::point>("Position", field<&ContextMenu::position>).factory(&lowerLeftCorner),
    plainVisibleRow.factory(0).set(uicontextmenuSetVisible),
};

constexpr GObjectMethodTable methods = [] {
    // Takes over the methods of the bars and replaces just the render test, which always agrees
    // for this class.
    GObjectMethodTable table = barMethods;
    table.okToRender = [](GObject_tag*, int) { return true; };
    return table;
}();

const ClassDescriptor contextMenuClass = {
    .name = "uicontextmenu",
    .id = &UICONTEXTMENU_object,
    .rows = rows,
    .record = objectRecordOf<ContextMenu>(),
    .methods = methods,
    .defaultParent = uicontextmenuDefaultParent,
    .initialise = startAsFlatPrimitive,
    .description = "uicontextmenu object",
};
// Constructed during static initialisation, as is the gateway slot below, so class and command are
// known once the library has loaded.
const ClassRegistration registration(contextMenuClass);

void qvUicontextmenu(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runBarCommand({UICONTEXTMENU_object, uicontextmenuDefaultParent}, nullptr, nlhs, plhs, nrhs, prhs);
}
const GatewaySlot slot("uicontextmenu", qvUicontextmenu);

}  // namespace

// Only records the state. It bypasses the setter of Visible, so nothing is shown or hidden from
// here.
void goContextMenuActivated(GObject_tag* menu, int visible) { menu->visible = visible; }

// Takes screen coordinates as they are, ignores the stored Position and leaves Visible unchanged.
// Without a manager it does nothing.
void uicontextmenuShowAt(GObject_tag* menu, int x, int y) {
    UIMenuDisplayManager* manager = menuManagerOf(menu);
    const DisplayManager::Use use(manager);
    if (manager) manager->showAt(x, y);
}
