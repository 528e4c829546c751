// The class uimenu: its properties, its commands and what happens when a menu is chosen. See menu_order.cpp for
// Position.
#include "ui/menus/uimenu.h"

#include "include/figures.h"
#include "include/internal/menu_services.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/set_checks.h"
#include "object_model/startup/library_startup.h"
#include "ui/bar_objects.h"
#include "ui/menus/menu_display_manager.h"
#include "ui/menus/menu_order.h"

using namespace qv;
using namespace qv::ui;

namespace {

// The shown label is derived from Label, so it is parsed again after each store. get_menu_label
// and get_menu_mnemonic read this parsed copy and would otherwise return the old text. A menu
// without a label is parsed as empty text, so parseMenuLabel gets no null pointer.
void uimenuSetLabel(GObject_tag* object, PropertyValue value, PropertyRecord* record) {
    Menu& menu = menuOf(object);
    storeField(menu.label, value, record);
    menu.shownLabel = parseMenuLabel(menu.label ? menu.label.get() : "");
}

// Keeps just the first character: "Save" is stored as "S". The second element of the array is
// never written and stays zero, so the field remains a terminated string. A null value clears it.
void setAccelerator(GObject_tag* menu, PropertyValue value, PropertyRecord*) {
    menuOf(menu).accelerator[0] = value.p ? *value.as<const char>() : '\0';
}

// An invalid number causes a warning and is not stored. It is not an error.
int checkPosition(dqArray_tag* value, GObject_tag* menu, PropertyRecord* record, DefaultNode* defaults,
                  const char* name, PropertyEnumTable*) {
    // NaN fails the first comparison and 2.5 differs from its floor of 2, so both end in the
    // warning. The marker derivedPosition, -1, cannot be requested from here either. Infinity
    // passes both tests, which is why the conversion to int goes through saturate.
    const double place = Matrix_to_Real(value);
    if (place >= 0 && place == std::floor(place))
        return storeChecked(saturate<int>(place), menu, record, defaults, name);
    dqWarningMsgIdAndTxt("ZEVRA:qv:set_chk:ExpectedNonNegativeInteger", "Property value must be an integer >= 0");
    return 0;
}

void setParent(GObject_tag* menu, PropertyValue value, PropertyRecord* record) {
    // The value is a handle held as a double. Setting the parent that the menu already has does
    // nothing, so the menu is not reparented.
    if (value.d != goGetParentHandle(menu)) goReparentByHandle(menu, value, record);
}

// The colour is held twice, as fractions and as packed bytes, and the two have to agree: 179 is
// 0xb3, so each channel is 179/255, about 0.702.
constexpr double greyLevel = 179.0 / 255;
constexpr Color_tag grey = {greyLevel, greyLevel, greyLevel, 0, 0, 0xb3b3b3};
constexpr uint32_t withoutDefaults = readOnlyAccess | canSet | abortsSet;

// Accelerator needs its own getter and setter because its field is a character array, not an owned
// text. Position is read through uimenuGetDerivedPosition, since the field holds either -1 or a
// request that is still unmet, not the actual place. The factory value 1 of Enable matches the
// initial value in Menu.
constexpr PropertyRow rows[] = {
    row<DataType::string>("Accelerator")
        .get([](GObject_tag* menu, const PropertyRecord*) { return loadField(menuOf(menu).accelerator); })
        .set(setAccelerator)
        .check(Matrix_to_char_set_check_fcn),
    row<DataType::color>("BackgroundColor", field<&Menu::backgroundColor>)
        .factory(&grey)
        .access(allAccess & ~(isSaved | isCopied))
        .status(obsolete)
        .warning("ZEVRA:Plexiview:NonfunctionalProperty:BackgroundColor",
                 "%s %s is non-functional, and will be removed in a future release."),
    row<DataType::callback>("Callback", field<&Menu::callback>),
    onOffRow<&Menu::checked>("Checked"),
    onOffRow<&Menu::enable>("Enable").factory(1),
    row<DataType::color>("ForegroundColor", field<&Menu::foregroundColor>).factory(&blackColor),
    row<DataType::string>("Label", field<&Menu::label>).set(uimenuSetLabel),
    uiParentRow.set(setParent),
    row<DataType::integer>("Position", field<&Menu::position>)
        .get([](GObject_tag* menu, const PropertyRecord*) { return PropertyValue(uimenuGetDerivedPosition(menu)); })
        .check(checkPosition)
        .access(withoutDefaults),
    onOffRow<&Menu::separator>("Separator"),
    plainVisibleRow,
    onOffRow<&Menu::requireJavaFigures>("RequireJavaFigures").status(hidden),
};
static_assert(namesAreUnique(rows));

const ClassDescriptor menuClass = {
    .name = "uimenu",
    .id = &UIMENU_object,
    .rows = rows,
    .record = objectRecordOf<Menu>(),
    .methods = barMethods,
    .defaultParent = uiDefaultParent,
    .description = "uimenu object",
};
// Has to follow menuClass, which it is built from: objects in one source file are initialised in
// the order of their definitions.
const ClassRegistration registration(menuClass);

void qvUimenu(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runBarCommand({UIMENU_object, uiDefaultParent}, "Invalid object handle", nlhs, plhs, nrhs, prhs);
}

// uimenufcn(figure, option) runs one of the standard menu commands.
void qvUimenufcn(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    runGateway({.maxOutputs = 0, .minInputs = 1, .maxInputs = 2}, nlhs, nrhs, [&] {
        // The second argument is optional, so prhs[1] is read only if it was passed.
        const std::string option = nrhs > 1 ? textOf(prhs[1]) : "";
        // Answered before the Java and figure tests, so this command needs neither, and the first
        // argument is not looked at.
        if (option == "WindowCommandWindow") return ws_ShowCommandWindow();
        // Without a JVM every other option except HelpAbout stops here with a warning, not an
        // error, before the figure is checked. HelpAbout goes on but still needs a valid figure.
        if (option != "HelpAbout" && !svJavaUseJVM())
            return dqWarningMsgIdAndTxt("ZEVRA:uimenufcn:JavaRequired", "Java required for the uimenufcn '%s' command",
                                        option.c_str());
        GObject_tag* figure = Matrix_to_GObject(prhs[0]);
        if (!isFigureObject(figure))
            dqErrorMsgIdAndTxt("ZEVRA:uimenufcn:InvalidFigure", "First argument must be a figure handle");
        runUiMenuFcnOption(gf_window(figure), option.c_str());
    });
}

const GatewaySlot slots[] = {{"uimenu", qvUimenu}, {"uimenufcn", qvUimenufcn}};

}  // namespace

// Returns null for a menu without a label. The pointer leads into the menu's own record, so
// callers must not keep it beyond the next change of Label or the end of the menu.
const char* get_menu_label(GObject_tag* menu) {
    return menuOf(menu).label ? menuOf(menu).shownLabel.text.c_str() : nullptr;
}
const char* get_real_menu_label(GObject_tag* menu) { return menuOf(menu).label.get(); }
// The cast makes the sign independent of the platform's plain char: a byte of 0xE9 comes back as
// -23.
int get_menu_mnemonic(GObject_tag* menu) { return static_cast<signed char>(menuOf(menu).shownLabel.mnemonic); }

// Returns 0 for a disabled menu and queues nothing; otherwise 1.
int goMenuActivated(GObject_tag* menu) {
    if (!menuOf(menu).enable) return 0;
    // Taken before the callback is queued, so that the manager is then looked up through the
    // reference and not through a raw pointer to a menu that may be gone.
    const ObjectRef ref(menu);
    queuePlainCallback(menu, menuOf(menu).callback, "Callback", prepareQueuedMenuCallback);
    UIMenuDisplayManager* manager = menuManagerOf(ref.get());
    const DisplayManager::Use use(manager);
    // The use object above holds the manager until the function returns. Without a manager the
    // pending updates are committed directly.
    manager ? manager->finishMenuAction() : commitAllDatabaseUpdates();
    return 1;
}
