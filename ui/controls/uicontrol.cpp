// The class of controls: its properties, its command, and the accessors that other modules use.
#include "ui/controls/uicontrol.h"

#include "include/internal/control_services.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "object_model/startup/library_startup.h"
#include "ui/common/component_commands.h"
#include "ui/common/component_rows.h"
#include "ui/controls/uicontrol_setters.h"
#include "ui/display_managers/display_manager_factory.h"

using namespace qv;
using namespace qv::ui;

namespace {

constexpr PropertyEnumEntry styleWord(const char* name, UicontrolStyle style) { return word(name, int(style)); }
using enum UicontrolStyle;
// The order here differs from that of the enumeration, which does no harm because each word
// carries its own number: togglebutton comes second but has the value 9.
constexpr PropertyEnumEntry styleWords[] = {styleWord("pushbutton", pushbutton),
                                            styleWord("togglebutton", togglebutton),
                                            styleWord("radiobutton", radiobutton),
                                            styleWord("checkbox", checkbox),
                                            styleWord("edit", edit),
                                            styleWord("text", text),
                                            styleWord("slider", slider),
                                            styleWord("frame", frame),
                                            styleWord("listbox", listbox),
                                            styleWord("popupmenu", popupmenu)};
constexpr PropertyEnumEntry alignmentWords[] = {word("left", H_LEFT), word("center", H_CENTER), word("right", H_RIGHT)};
constexpr PropertyEnumTable alignmentTable = enumTable(alignmentWords);

}  // namespace

// Defined outside the unnamed namespace because the validity rules also use it, to put the name of
// the style into their warnings.
constexpr PropertyEnumTable qv::ui::styleTable = enumTable(styleWords);

namespace {

// ---- Factory values ----

constexpr zevraRect factoryPosition = {20, 20, 60, 20};
// Line step, then page step. With Min 0 and Max 200 they move the slider by 2 and by 20.
constexpr Real_point factorySliderStep = {0.01, 0.1};
// factoryValue keeps the address of this variable, so it needs static storage, and writing to it
// would change the factory Value.
double zero = 0;
constexpr NReals factoryValue = {1, &zero};

// Null until initialiseBackground has run, which is why UpdateFactoryControlColor tests it.
Color_tag* factoryBackground = nullptr;  // owned by the class
// Constructed at the first call, so it can be used however early UpdateFactoryControlFont is
// called.
dqFont& factoryFont() {
    static dqFont font;
    return font;
}

// The record and factoryBackground share one colour object. A later UpdateFactoryControlColor
// writes into that object and so changes the factory value as well.
void initialiseBackground(PropertyRecord* record) { record->factory = factoryBackground = DefaultUIControlBGColor(); }
// The name is duplicated here, and the size is copied likewise below. Unlike the colour, what
// these records hold does not follow a later UpdateFactoryControlFont, which has to come before
// this step to count.
void initialiseFontName(PropertyRecord* record) { record->factory = utStrdup(factoryFont().getName()); }
void initialiseFontSize(PropertyRecord* record) { record->factory = factoryFont().getSize(); }

// ---- Properties ----

template <DataType Type, auto Member>
constexpr PropertyRow rechecked(const char* name) {
    // Stores first and checks afterwards, because recheckControl judges the values that are in the
    // control. Min, Max and Value use this: each of them can make the others invalid, as when Max
    // drops below Value.
    return row<Type>(name, field<Member>).set([](GObject_tag* object, PropertyValue value, PropertyRecord* record) {
        Field<Member>::set(object, value, record);
        recheckControl(object);
    });
}

// Value is marked as changed by Style because uicontrolSetStyle may set it to 1 for a popup menu
// or list box.
constexpr PropertyRow rows[] = {
    row<DataType::color>("BackgroundColor", field<&Control::backgroundColor>).initialise(initialiseBackground),
    row<DataType::callback>("Callback", field<&Control::callback>),
    row<DataType::array>("CData", field<&Control::cdata>)
        .set(uicontrolSetCData)
        .check(convertAndStore<checkUicontrolCData>),
    shared::enable,
    shared::extent,
    shared::fontAngle,
    shared::fontName.initialise(initialiseFontName),
    shared::fontSize.initialise(initialiseFontSize),
    shared::fontUnits,
    shared::fontWeight,
    shared::foregroundColor,
    row<DataType::enumeration>("HorizontalAlignment", field<&Control::horizontalAlignment>)
        .values(alignmentTable)
        .factory(H_CENTER),
    shared::keyPressFcn,
    row<DataType::real>("ListboxTop")
        .get([](GObject_tag* object, const PropertyRecord*) {
            // The field is an int but the property is a real number, so it is widened here;
            // uicontrolSetListboxTop does the opposite conversion.
            return PropertyValue(double(controlOf(object).listboxTop));
        })
        .set(uicontrolSetListboxTop)
        .factory(1)
        .access(allAccess & ~(abortsSet | convertsInternally)),
    rechecked<DataType::real, &Control::max>("Max").factory(1),
    rechecked<DataType::real, &Control::min>("Min").factory(0),
    shared::parent,
    shared::position.factory(&factoryPosition),
    shared::stringList<&Control::string>("String").set(uicontrolSetString).factory(&noStrings),
    row<DataType::enumeration>("Style", field<&Control::style>).set(uicontrolSetStyle).values(styleTable),
    row<DataType::pair>("SliderStep", field<&Control::sliderStep>)
        .set(uicontrolSetSliderStep)
        .check(convertAndStore<checkSliderStep>)
        .factory(&factorySliderStep),
    shared::tooltipString,
    shared::units,
    rechecked<DataType::realVector, &Control::value>("Value").factory(&factoryValue).changedBy("Style"),
    shared::visible,
};
static_assert(namesAreUnique(rows));

// The event info is the same object that fireUicontrolCallback passes on, since
// uicontrolActionEventInfo makes it just once.
void setUpClass(QBClass* controls) {
    addComponentMethods(controls, UICONTROL_object, "Uicontrol");
    controls->addEvent(uicontrolActionEventInfo());
}

const ClassDescriptor controlClass = {
    .name = "uicontrol",
    .id = &UICONTROL_object,
    .rows = rows,
    .record = objectRecordOf<Control>(),
    .methods = {.transform = noTransform,
                .destroy = uiObjectDestroy,
                .objectInRect = uicontrolObjectInRect,
                .screenChanged = uicontrolScreenChanged,
                .render = uiObjectRender,
                .zBufferRenderer = uiObjectZBufferRender,
                .okToRender = validateUicontrolForRendering,
                .preValidate = uicontrolPreValidate,
                .validate = uicontrolValidate},
    .defaultParent = uiDefaultParent,
    .setUp = setUpClass,
    .description = "uicontrol object",
};
const ClassRegistration registration(controlClass);

void qvUicontrol(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runComponentCommand(UICONTROL_object, nlhs, plhs, nrhs, prhs);
}
const GatewaySlot slot("uicontrol", qvUicontrol);

}  // namespace

// A null name or a size that is not positive falls back to the built-in factory font. The two
// integers are ignored.
void UpdateFactoryControlFont(const char* name, double size, int, int) {
    factoryFont().setName(name ? name : font::factoryName);
    factoryFont().setSize(size > 0 ? size : font::factorySize);
}
// Overwrites the colour in place, so the pointer in the property record stays valid. Before
// initialiseBackground has run there is nothing to change and the call has no effect.
void UpdateFactoryControlColor(double red, double green, double blue) {
    if (factoryBackground) *factoryBackground = {red, green, blue, 0, 0, packedColor(red, green, blue)};
}

// Gives the first element of Value, or 0 if it is empty or the object was deleted during the read.
// Callers cannot tell these cases from a real 0 and must hold their own ObjectRef if they go on
// using the object. The element is copied before the pointer is released.
double uicontrolGetValue(GObject_tag* object) {
    const ObjectRef ref(object);
    auto* value = static_cast<NReals*>(goGetPointer(object, "Value"));
    if (!ref.record()) return 0;  // a listener has deleted it
    const double first = value && value->count > 0 ? value->data[0] : 0;
    goReleasePointer(object, "Value", value);
    return first;
}
// The one-element vector points at the parameter itself, so it is valid only until this function
// returns.
void uicontrolSetValue(GObject_tag* object, double number) {
    NReals value = {1, &number};
    goSetPointer(object, "Value", &value);
}

void uicontrolSetStyleValue(GObject_tag* object, UicontrolStyle style) { controlOf(object).style = style; }

// The display manager is told last, when the new font is stored, marked invalid and has its
// reference updated. A control without a manager just keeps the font for later.
void uicontrolSetFont(GObject_tag* object, const dqFont& font) {
    Control& control = controlOf(object);
    control.font = font;
    control.font.setInvalid(1);
    updateFontReference(object, control.fontReference);
    if (ComponentDisplayManager* manager = managerOf(object)) manager->updateFont();
}

DeviceFont* uicontrolGetDeviceFont(GObject_tag* object) {
    return uiGetDeviceFont(gf_window(get_parent_figure(object)), uicontrolGetFont(object));
}

// Writes the first string directly and leaves any others alone. It skips what uicontrolSetString
// does: the text is not split at newlines or bars, and the values are not rechecked. The Update
// covers the notice to the display manager.
void set_control_nameFast(GObject_tag* object, const char* name) {
    NStrings& strings = controlOf(object).string;
    strings.setStringAt(0, name);
    if (DisplayManager* manager = managerOf(object)) {
        const DisplayManager::Update update(*manager);
        manager->stringChanged();
    }
}

// Java draws sliders and popup menus thinner than their Position.
bool getUicontrolDrawnPixelRect(GObject_tag* object, zkrect* rect) {
    constexpr int sliderThickness = 15;
    // Without a window there are no pixels to measure: the rectangle is left untouched and the
    // result is false.
    if (!gf_window(get_parent_figure(object))) return false;
    getUicontrolPixelPosition(object, rect);
    if (object->classId != UICONTROL_object || toolkitOf(object) != Toolkit::java) return true;
    const UicontrolStyle style = controlOf(object).style;
    // The drawn height of a popup menu is known only to its peer. One that is not rendered matches
    // neither slider case below and keeps its full Position.
    if (ComponentDisplayManager* manager = style == popupmenu ? renderedManager(object) : nullptr) {
        // The last element is the height and starts as the current one. A reported height of 24.7
        // with the top at 10 gives a bottom of 34, as the fraction is cut off.
        double bounds[4] = {0, 0, 0, double(rect->bottom - rect->top)};
        manager->getComponentBounds(bounds);
        rect->bottom = saturate<int>(rect->top + std::trunc(bounds[3]));
    } else if (style == slider && rect->right - rect->left <= rect->bottom - rect->top) {
        // A slider that is at least as high as wide is vertical, a square one included. It keeps
        // its right edge: with right at 50, left becomes 35.
        rect->left = rect->right - sliderThickness;
    } else if (style == slider) {
        // A horizontal slider keeps its top edge: with top at 20, bottom becomes 35.
        rect->bottom = rect->top + sliderThickness;
    }
    return true;
}

// Applies the CData of each rendered control below the parent again, going down into nested
// containers. Controls without an image are included and pass null. Those that are not rendered
// are skipped, as applyCData needs a peer to work on.
void refreshControlColors(GObject_tag* parent) {
    for (const ObjectRef& child : childrenOf(parent)) {
        if (child && child.get()->classId == UICONTROL_object && renderedManager(child.get()))
            uicontrolGetDisplayManager(child.get())->applyCData(controlOf(child.get()).cdata.get());
        if (isContainerObject(child.get())) refreshControlColors(child.get());
    }
}
