/*
 * Builds the uipanel class from a table of property rows and a descriptor, then registers it
 * together with its command. Plain rows store into a field of Panel, while Title, TitleHandle and
 * FontUnits pass through setters here. The title control is not kept in Panel: the TitleHandle
 * functions reach it through the panel's display manager, if that manager is a TitleControlOwner,
 * and otherwise report -1. Font sizes in normalized units depend on the panel's pixel height, so
 * that height has to be given to the font before a conversion.
 */
#include "ui/containers/uipanel.h"

#include "include/figures.h"
#include "object_model/properties/font_rows.h"
#include "object_model/startup/library_startup.h"
#include "ui/common/component_rows.h"
#include "ui/containers/container_rows.h"

// Converts a copy, so the panel's own font keeps its units and size.
double uipanelGetFontSizeInUnits(GObject_tag* panel, int units) {
    dqFont font = *uipanelGetFont(panel);
    font.setUnits(units);
    return font.getSize();
}

namespace qv {

// The height comes from the pixel position, so call this again after the panel has changed size.
// Without a window the font keeps the reference it had.
void referPanelFontToHeight(GObject_tag* panel) {
    WinRec* window = gf_window(get_parent_figure(panel));
    if (!window) return;
    const zkrect& place = *getUiContainerPixelPosition(panel);
    uipanelGetFont(panel)->setHeightReference(place.bottom - place.top, window);
}

namespace {

// Stands for "no title control" both as the factory value and in what TitleHandle returns.
constexpr double noTitleControl = -1;

// Null if the panel has no display manager, since dynamic_cast passes null through, or if its
// manager does not show the title in a uicontrol. Callers must test the result.
TitleControlOwner* titleOwnerOf(GObject_tag* panel) {
    return dynamic_cast<TitleControlOwner*>(getDisplayManager(panel));
}

// A null control passes, because it means that the title control is to be removed. Otherwise the
// control must be a direct child of this panel; one inside a nested container is refused.
void checkTitleControl(GObject_tag* panel, GObject_tag* control) {
    if (control && (!titleOwnerOf(panel) || control->classId != UICONTROL_object || ggo_parent(control) != panel))
        dqErrorMsgIdAndTxt("ZEVRA:Uipanel:InvalidTitle", "Title must be an existing uicontrol.");
}
// The setter checks this too, but by then the set has read the old value, which creates a title control.
int checkTitleHandle(dqArray_tag* value, GObject_tag* panel, PropertyRecord* record, DefaultNode* list,
                     const char* name, PropertyEnumTable*) {
    const std::optional<double> handle = checked::objectHandle(value);
    if (!handle || !panel) return valueRefused;
    checkTitleControl(panel, static_cast<GObject_tag*>(handle2pointer(*handle)));
    return storeChecked(*handle, panel, record, list, name);
}
// A handle that leads to no object comes out as the plain number -1 instead of a handle array.
dqArray_tag* titleHandleToArray(double handle) {
    auto* control = static_cast<GObject_tag*>(handle2pointer(handle));
    return control ? objectToHandleArray(control) : dqMakeDouble(noTitleControl);
}

// Reading the property can have effects: getTitleControl makes the control on first use, which may
// run a CreateFcn. The Use therefore spans the call, and the result is tested for null.
PropertyValue titleHandleOf(GObject_tag* panel, const PropertyRecord*) {
    const DisplayManager::Use use(getDisplayManager(panel));
    TitleControlOwner* owner = titleOwnerOf(panel);
    const GObject_tag* title = owner ? owner->getTitleControl() : nullptr;
    return title ? title->handle : noTitleControl;
}
// The check comes before setTitleControl because that call deletes the previous control. A refused
// handle so leaves the old title in place.
void setTitleHandle(GObject_tag* panel, PropertyValue handle, PropertyRecord*) {
    const DisplayManager::Use use(getDisplayManager(panel));
    auto* control = static_cast<GObject_tag*>(handle2pointer(handle.d));
    checkTitleControl(panel, control);
    if (TitleControlOwner* owner = titleOwnerOf(panel)) owner->setTitleControl(control);
}

// A null value gives an empty title. The split is done on a copy of the strings: "a\nb" becomes
// two lines.
void setTitle(GObject_tag* panel, PropertyValue value, PropertyRecord*) {
    NStrings lines = value.p ? *value.as<const NStrings>() : NStrings();
    lines.applyDelimiter('\n');
    panelOf(panel).title = std::move(lines);
}

// The reference must be current before the units change, as the panel may have been resized since
// it was set. At a height of 200 pixels a normalized size of 0.1 stands for 20 pixels; an old
// height would give a wrong size.
void setFontUnits(GObject_tag* panel, PropertyValue units, PropertyRecord*) {
    referPanelFontToHeight(panel);
    font::changeUnits(panel, uipanelGetFont, units.asInt());
}

constexpr PropertyEnumEntry borderWords[] = {word("none", int(BorderType::none)),
                                             word("etchedin", int(BorderType::etchedIn)),
                                             word("etchedout", int(BorderType::etchedOut)),
                                             word("beveledin", int(BorderType::beveledIn)),
                                             word("beveledout", int(BorderType::beveledOut)),
                                             word("line", int(BorderType::line))};
constexpr PropertyEnumEntry titlePositionWords[] = {
    word("lefttop", int(TitlePosition::leftTop)),           word("centertop", int(TitlePosition::centerTop)),
    word("righttop", int(TitlePosition::rightTop)),         word("leftbottom", int(TitlePosition::leftBottom)),
    word("centerbottom", int(TitlePosition::centerBottom)), word("rightbottom", int(TitlePosition::rightBottom))};
constexpr PropertyEnumTable borderTable = enumTable(borderWords), titlePositionTable = enumTable(titlePositionWords);
// The last field packs the same colour as the first three: 0.5 * 255 = 127.5, rounded up to 0x80
// per channel. Change them together.
constexpr Color_tag midGrey = {0.5, 0.5, 0.5, 0, 0, 0x808080};

// TitleHandle has no field behind it; its getter asks the display manager. FontUnits replaces the
// setter of the shared row so that the height reference is refreshed first.
constexpr PropertyRow rows[] = {
    row<DataType::enumeration>("BorderType", field<&Panel::borderType>)
        .values(borderTable)
        .factory(BorderType::etchedIn),
    row<DataType::integer>("BorderWidth", field<&Panel::borderWidth>)
        .check(Matrix_to_nonnegative_int_set_check_fcn)
        .factory(1),
    font::angle<uipanelGetFont>,
    font::name<uipanelGetFont>,
    font::size<uipanelGetFont>,
    font::units<uipanelGetFont>.set(setFontUnits),
    font::weight<uipanelGetFont>,
    row<DataType::color>("ForegroundColor", field<&Panel::foregroundColor>).initialise(controlForegroundAsFactoryValue),
    row<DataType::color>("HighlightColor", field<&Panel::highlightColor>).factory(&whiteColor),
    row<DataType::color>("ShadowColor", field<&Panel::shadowColor>).factory(&midGrey),
    ui::shared::stringList<&Panel::title>("Title").set(setTitle).factory(&noStrings),
    row<DataType::handle>("TitleHandle")
        .get(titleHandleOf)
        .set(setTitleHandle)
        .check(checkTitleHandle)
        .convert(fetchAndConvert<titleHandleToArray>)
        .factory(noTitleControl)
        .access(canSet | canReset | abortsSet | readOnlyAccess)
        .status(hidden),
    row<DataType::enumeration>("TitlePosition", field<&Panel::titlePosition>).values(titlePositionTable),
    container::backgroundColor,
    container::parent,
    container::position,
    container::units,
    container::resizeFcn,
    container::selected,
    plainVisibleRow,
    container::javaFrame,
};
static_assert(namesAreUnique(rows));

void qvUipanel(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runContainerCommand(UIPANEL_object, nlhs, plhs, nrhs, prhs);
}

const ClassDescriptor panelClass = {.name = "uipanel",
                                    .id = &UIPANEL_object,
                                    .rows = rows,
                                    .record = objectRecordOf<Panel>(),
                                    .methods = containerMethods(uicontainerValidate),
                                    .listeners = container::selectionListeners,
                                    .defaultParent = uiDefaultParent,
                                    .initialise = startAsFlatPrimitive,
                                    .setUp = setUpContainerClass,
                                    .description = "uipanel object",
                                    .holdsSceneViewer = true};
// Must stay below panelClass: objects in one source file are initialised in the order of their
// definitions, and this one is given the finished descriptor.
const ClassRegistration registration(panelClass);
const GatewaySlot slot("uipanel", qvUipanel);

}  // namespace
}  // namespace qv
