// The class of texts: its properties and how it reacts to their changes.
#include "plot_objects/text/text_object.h"

#include <array>
#include <cmath>

#include "axes/axis_render_data.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "include/internal/print_services.h"
#include "include/internal/text_editing.h"
#include "include/property_access.h"
#include "object_model/properties/font_rows.h"
#include "object_model/redraw.h"
#include "plot_objects/common/fixed_colors.h"
#include "plot_objects/common/plot_class.h"

using namespace qv;

namespace {

// ---- Properties ----

constexpr PropertyEnumEntry textUnitsWords[] = {
    word("inches", UNITS_INCHES), word("centimeters", UNITS_CENTIMETERS), word("normalized", UNITS_NORMALIZED),
    word("points", UNITS_POINTS), word("pixels", UNITS_PIXELS),           word("characters", UNITS_CHARACTERS),
    word("data", UNITS_DATA)};
constexpr PropertyEnumEntry horizontalWords[] = {word("left", H_LEFT), word("center", H_CENTER),
                                                 word("right", H_RIGHT)};
constexpr PropertyEnumEntry verticalWords[] = {word("top", V_TOP), word("cap", V_CAP), word("middle", V_MIDDLE),
                                               word("baseline", V_BASELINE), word("bottom", V_BOTTOM)};
constexpr PropertyEnumEntry interpreterWords[] = {word("latex", INTERPRETER_LATEX), word("tex", INTERPRETER_TEX),
                                                  word("none", INTERPRETER_NONE)};
constexpr PropertyEnumTable textUnitsTable = enumTable(textUnitsWords), horizontalTable = enumTable(horizontalWords),
                            verticalTable = enumTable(verticalWords), interpreterTable = enumTable(interpreterWords);

constexpr Real_point3 origin = {0, 0, 0};
constexpr auto enumeration = DataType::enumeration;

// These adapt a text's own accessor functions to a property row.
template <auto Get>
PropertyValue read(GObject_tag* text, const PropertyRecord*) {
    return Get(text);
}
template <auto Set>
void store(GObject_tag* text, PropertyValue value, PropertyRecord*) {
    if (textDataOf(text)) Set(text, value.asInt());
}

const Real_point3* positionOf(GObject_tag* text) {
    TextData* data = textDataOf(text);
    if (!data) return nullptr;
    data->reportedPosition = get_text_position(text);
    return &data->reportedPosition;
}
void setPosition(GObject_tag* text, PropertyValue value, PropertyRecord*) {
    if (const auto* position = value.as<const Real_point3>(); position && textDataOf(text))
        set_text_position(text, *position);
}
void setString(GObject_tag* text, PropertyValue value, PropertyRecord*) {
    const auto* lines = value.as<const NStrings>();
    if (textDataOf(text)) set_text_string(text, lines ? *lines : NStrings());
}
// Returns a character matrix or a cell array, whichever form the String was set in.
dqArray_tag* asItWasGiven(const NStrings* lines) { return lines ? lines->toArray() : dqMakeText(""); }
void set_text_interpreter(GObject_tag* text, int interpreter) {
    if (interpreter == INTERPRETER_LATEX) ZJR_AddCMFontsToPath();
    textDataOf(text)->forgetLayout();
    textDataOf(text)->interpreter = interpreter;
}
double rotationOf(dqArray_tag* value) {
    double turned = std::fmod(checked::finite(value), 360);
    if (turned < 0) turned += 360;
    return turned < 360 ? turned : 0;  // a tiny negative angle rounds up to a full turn
}

constexpr PropertyRecord::SetCheck* text_rotation_set_check = convertAndStore<rotationOf>;

// Makes a row for an obsolete property that has no effect.
constexpr PropertyRow unused(const char* name, const char* warningId) {
    return row<enumeration>(name)
        .get([](GObject_tag*, const PropertyRecord*) { return PropertyValue(0); })
        .set([](GObject_tag*, PropertyValue, PropertyRecord*) {})
        .values(onOffTable)
        .access(readOnlyAccess | canSet | abortsSet)
        .status(obsolete)
        .warning(warningId, "%s %s is non-functional, and will be removed in a future release.");
}

constexpr PropertyRow rows[] = {
    plot::annotation<&TextData::annotation>,
    row<DataType::colorOrNone>("BackgroundColor", field<&TextData::backgroundColor>).values(noColorTable),
    row<enumeration>("Clipping", field<&GObject_tag::clipping>).values(onOffTable).status(overridesCommon),
    row<DataType::color>("Color", field<&TextData::color>).factory(&whiteColor),
    plot::displayName<&TextData::displayName>,
    row<DataType::colorOrNone>("EdgeColor", field<&TextData::edgeColor>).values(noColorTable),
    plot::eraseMode,
    row<enumeration>("Editing")
        .get(read<get_text_editing>)
        .set(store<set_text_editing>)
        .values(onOffTable)
        .access(readOnlyAccess | canSet),
    row<DataType::position>("Extent").get(read<get_text_extent>).access(readOnlyAccess),
    row<DataType::array>("DVI").get(read<get_text_dvi>).access(readOnlyAccess).status(hidden),
    row<enumeration>("DVIMode")
        .get(Field<&TextData::dviMode>::get)
        .set(store<set_text_dvimode>)
        .values(modeTable)
        .factory(MODE_AUTO)
        .status(hidden),
    font::angle<get_text_font>,
    font::name<get_text_font>,
    font::size<get_text_font>.get(read<get_text_fontsize>).access(allAccess),
    unused("FontStrikeThrough", "ZEVRA:Plexiview:NonfunctionalProperty:FontStrikeThrough"),
    unused("FontUnderline", "ZEVRA:Plexiview:NonfunctionalProperty:FontUnderline"),
    font::units<get_text_font>.set(store<set_text_fontunits>),
    font::weight<get_text_font>,
    row<enumeration>("HorizontalAlignment", field<&TextData::horizontalAlignment>).values(horizontalTable),
    plot::lineStyle<&TextData::lineStyle>,
    plot::lineWidth<&TextData::lineWidth>,
    row<DataType::real>("Margin", field<&TextData::margin>)
        .factory(2)
        .check(Matrix_to_positive_Real_set_check_fcn)
        .equal(Real_isNearlyEqual),
    plot::parent,
    row<DataType::textPosition>("Position")
        .get(read<positionOf>)
        .set(setPosition)
        .check(convertAndStore<Matrix_to_Real_point3>)
        .factory(&origin)
        .changedBy("Units"),
    row<DataType::real>("Rotation", field<&TextData::rotation>).check(text_rotation_set_check),
    row<DataType::stringList>("String")
        .get(read<get_text_string>)
        .set(setString)
        .convert(fetchAndConvert<asItWasGiven>)
        .factory(&noStrings),
    row<enumeration>("Units")
        .get(read<get_text_units>)
        .set(store<set_text_units>)
        .values(textUnitsTable)
        .factory(UNITS_DATA),
    row<enumeration>("Interpreter")
        .get(Field<&TextData::interpreter>::get)
        .set(store<set_text_interpreter>)
        .values(interpreterTable),
    row<enumeration>("VerticalAlignment", field<&TextData::verticalAlignment>).values(verticalTable).factory(V_MIDDLE),
};
static_assert(namesAreUnique(rows));

// ---- Reactions ----

std::array<Color_tag*, 3> colorsOf(GObject_tag* text) {
    const TextData* data = textDataOf(text);
    if (!data) return {};
    return {data->color.get(), data->backgroundColor.get(), data->edgeColor.get()};
}

// Also true for a text that only speaks of a color.
bool mayHaveColorsInMarkup(const TextData& text) {
    for (int i = 0; i < text.string.getCount(); ++i)
        if (std::strstr(text.string.getStringAt(i), "color")) return text.interpreter != INTERPRETER_NONE;
    return false;
}

DrawnColors drawnColors(GObject_tag* object) {
    TextData& text = *textDataOf(object);
    return {.lines = {text.color.get(), text.edgeColor.get()},
            .ground = text.backgroundColor.get(),
            .markup = text.markupColors || mayHaveColorsInMarkup(text) ? &text.markupColors : nullptr};
}

void undrawText(const PropertyChange& change) { text_undraw(change.object); }
void redrawText(const PropertyChange& change) { text_request_redraw(change.object); }

// Reparenting ends a running edit. An edit that was waiting for a window starts in the new figure.
void parentChanging(const PropertyChange& change) {
    plot::releaseFixedColors<colorsOf>(change);
    if (gf_window(get_parent_figure(change.object))) goSetInt(change.object, "Editing", 0);
}
void parentChanged(const PropertyChange& change) {
    plot::installColorTable(change);
    plot::takeFixedColors<colorsOf>(change);
    goSetInt(change.object, "Editing", goGetInt(change.object, "Editing"));
}

// String, Position, Units, FontUnits, Editing and DVIMode need no listeners, because their setters redraw the text.
constexpr ListenerBinding listeners[] = {
    // property, before the change, after it
    {"BackgroundColor", undrawText, allocateColor},
    {"BackgroundColor", releaseColor, redrawText},
    {"Clipping", undrawText, redrawText},
    {"Color", undrawText, allocateColor},
    {"Color", releaseColor, redrawText},
    {"EdgeColor", undrawText, allocateColor},
    {"EdgeColor", releaseColor, redrawText},
    {"EraseMode", eraseModeCheck, redrawText},
    {"FontAngle", undrawText, redrawText},
    {"FontName", undrawText, redrawText},
    {"FontSize", undrawText, redrawText},
    {"FontWeight", undrawText, redrawText},
    {"HorizontalAlignment", undrawText, redrawText},
    {"LineStyle", undrawText, redrawText},
    {"LineWidth", undrawText, redrawText},
    {"Margin", undrawText, redrawText},
    {"Parent", parentChanging, parentChanged},
    {"Rotation", undrawText, redrawText},
    {"Interpreter", undrawText, redrawText},
    {"VerticalAlignment", undrawText, redrawText},
};

void destroy_text_object(GObject_tag* text) {
    text::detachEditor(text);
    plot::releaseColorPlaces(text, colorsOf(text));
}

const ClassDescriptor textClass = {
    .name = "text",
    .id = &TEXT_object,
    .rows = rows,
    .privateRecord = privateRecordOf<TextData>(),
    .methods = {.transform = text::text_transform,
                .destroy = destroy_text_object,
                .objectInRect = text::text_object_in_rect,
                .render = text::text_render,
                .zBufferRenderer = text::text_zbuffer_render,
                .okToRender = text::text_ok_to_render,
                .getSubobjPoly = text::text_subobj_poly,
                .drawnMargin = text::overhang},
    .listeners = listeners,
    .defaultParent = text_default_parent,
    .initialise = [](GObject_tag* text) { plot::startFlat(text, 1); },
    .badPropertyId = "ZEVRA:qv:text:BadProperty",
};
const ClassRegistration registration(textClass);
const DrawnColorsRegistration colorsOnPages(&TEXT_object, drawnColors);

bool hasNothingToShow(const GObject_tag* text) {
    const TextData* data = textDataOf(text);
    return text->eraseMode == ERASE_NORMAL && (!data || data->string.getCount() == 0 || !text->visible);
}

// Returns the axes whose layout depends on this label. Returns null for other texts, and while the axes itself is
// changing the label.
GObject_tag* axesToFitAgain(GObject_tag* text) {
    const int label = get_axis_label_index(text);
    if (label < 0 || text->eraseMode != ERASE_NORMAL) return nullptr;
    GObject_tag* axes = get_parent_axes(text);
    const AxisRenderData* data = get_axis_render_data(axes);
    return GetARDValid(data) && !data->labelBusy[label] ? axes : nullptr;
}

}  // namespace

GObject_tag* create_text_object() { return goCreateObject(TEXT_object); }
GObject_tag* text_default_parent(GObject_tag* candidate) { return plot::givenOrCurrentAxes(candidate); }

void text_undraw(GObject_tag* text) {
    if (!hasNothingToShow(text)) GO_InvalObject(text);
}

void text_request_redraw(GObject_tag* text) {
    const ObjectRef ref(text);
    if (GObject_tag* axes = axesToFitAgain(text)) recompute_axis_render_data(axes);
    if (ref && !hasNothingToShow(text)) GO_RequestRedraw(text, REDRAW_WITH_CHILDREN);
}

void store_text_string(GObject_tag* text, NStrings lines) {
    TextData& data = *textDataOf(text);
    lines.applyDelimiter('\n');
    data.string = std::move(lines);
    data.forgetLayout();
}

void set_text_string(GObject_tag* text, const NStrings& lines) {
    if (textDataOf(text)->string.equals(lines)) return;
    NStrings copy = lines;  // a listener may delete the text that owns the caller's list
    const ObjectRef ref(text);
    text::changeAndRedraw(text, [&](TextData&) { store_text_string(text, std::move(copy)); });
    if (ref && get_text_editing(text)) text::refreshEditor(text, EditedString::reload);
}
void set_text_string_cstr(GObject_tag* text, const char* string) {
    NStrings lines;
    lines.append(string);
    set_text_string(text, lines);
}
void set_text_font(GObject_tag* text, dqFont* font) {
    text::changeAndRedraw(text, [font](TextData& data) {
        if (font != data.font.get()) data.font.reset(font);
    });
}

const NStrings* get_text_string(GObject_tag* text) { return textDataOf(text) ? &textDataOf(text)->string : nullptr; }
double get_text_rotation(GObject_tag* text) { return textDataOf(text) ? textDataOf(text)->rotation : 0; }
int get_text_halign(GObject_tag* text) {
    return textDataOf(text) ? textDataOf(text)->horizontalAlignment : int(H_LEFT);
}
int get_text_valign(GObject_tag* text) {
    return textDataOf(text) ? textDataOf(text)->verticalAlignment : int(V_MIDDLE);
}
int get_text_units(GObject_tag* text) { return textDataOf(text) ? textDataOf(text)->position.getUnits() : UNITS_DATA; }
const Color_tag* get_text_color(GObject_tag* text) {
    return textDataOf(text) ? textDataOf(text)->color.get() : nullptr;
}
const Color_tag* get_text_backgroundcolor(GObject_tag* text) {
    return textDataOf(text) ? textDataOf(text)->backgroundColor.get() : nullptr;
}
dqFont* get_text_font(GObject_tag* text) { return textDataOf(text) ? textDataOf(text)->font.get() : nullptr; }
bool is_axis_label_text(GObject_tag* text) { return get_axis_label_index(text) >= 0; }
