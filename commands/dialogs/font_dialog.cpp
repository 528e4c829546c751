// The command uisetfont: lets the user choose a font, for an object or as a struct.
#include <cmath>

#include "axes/axes_data.h"
#include "axes/axes_object.h"
#include "commands/dialogs/chooser_arguments.h"
#include "include/figures.h"
#include "include/internal/plot_services.h"
#include "object_model/object_ref.h"
#include "object_model/properties/words.h"
#include "object_model/startup/library_startup.h"
#include "plot_objects/text/text_object.h"
#include "ui/controls/uicontrol.h"

namespace {

using qv::word;

// Lets the user choose a font and returns it as a struct, or 0 after a cancel. The starting font
// is copied from an object or built from the fields of a struct, the dialog edits that copy, and
// only a confirmed choice is written to the object. One table of word fields serves both the
// reading and the writing of structs, so names and words agree in both directions.
constexpr PropertyEnumEntry unitWords[] = {
    word("inches", UNITS_INCHES), word("centimeters", UNITS_CENTIMETERS), word("normalized", UNITS_NORMALIZED),
    word("points", UNITS_POINTS), word("pixels", UNITS_PIXELS),           word("characters", UNITS_CHARACTERS),
    word("data", UNITS_DATA)};

// The fields that hold a word
struct WordField {
    const char* name;
    utEnumTable words;
    int (dqFont::*get)() const;
    void (dqFont::*set)(int);
};
// Ties each field name to its words and to the getter and setter of dqFont. A new row also needs
// its name in the list of structOf, which creates the fields.
const WordField wordFields[] = {
    {"FontUnits", qv::enumTable(unitWords), &dqFont::getUnits, &dqFont::setUnits},
    {"FontWeight", qv::fontWeightTable, &dqFont::getWeight, &dqFont::setWeight},
    {"FontAngle", qv::fontAngleTable, &dqFont::getAngle, &dqFont::setAngle},
};

dqFont fontOfStruct(const dqArray_tag* fields) {
    dqFont font;
    // Without a struct, or with an empty one, the dialog starts from a default font.
    if (dqHoldsNothing(fields)) return font;
    if (const dqArray_tag* name = dqFieldAt(fields, 0, "FontName"); dqIs(name, dqCHAR))
        font.setName(qv::textOf(name).c_str());
    for (const WordField& field : wordFields) {
        const std::string word = qv::textOf(dqFieldAt(fields, 0, field.name));
        const int value = utEnumStrs_string_to_EnumValue(&field.words, word.c_str(), nullptr, nullptr, nullptr);
        // An empty or unknown word is passed over without an error, and the font keeps its default
        // for that field.
        if (!word.empty() && value >= 0) (font.*field.set)(value);
    }
    // After the units, whose setter converts the size.
    const dqArray_tag* size = dqFieldAt(fields, 0, "FontSize");
    // NaN and negative sizes fail the comparison with 0; infinity passes it and needs the second
    // test.
    if (dqHoldsNumbers(size) && dqFirstValue(size) > 0 && std::isfinite(dqFirstValue(size)))
        font.setSize(dqFirstValue(size));
    return font;
}

dqArray_tag* structOf(const dqFont& font) {
    // Fixes the order of the fields in the result. The values are put in by name, so their order
    // below is free.
    constexpr const char* names[] = {"FontName", "FontUnits", "FontSize", "FontWeight", "FontAngle"};
    dqArray_tag* fields = dqMakeStruct(1, 1, std::size(names), names);
    dqPutInField(fields, 0, "FontName", dqMakeText(font.getName()));
    dqPutInField(fields, 0, "FontSize", dqMakeDouble(font.getSize()));
    for (const WordField& field : wordFields)
        dqPutInField(fields, 0, field.name,
                     dqMakeText(utEnumStrs_EnumValue_to_string(&field.words, (font.*field.get)())));
    return fields;
}

dqFont fontOfObject(GObject_tag* object) {
    // Each return copies the font, so the dialog cannot change the object before the choice is
    // confirmed.
    if (object->classId == TEXT_object) return *get_text_font(object);
    if (object->classId == AXES_object) return *get_axis_font(object);
    if (object->classId == UICONTROL_object) return *uicontrolGetFont(object);
    dqErrorMsgIdAndTxt("ZEVRA:native_uisetfont:FontSelectionNotSupported",
                       "Font selection is not supported for %s objects, but only for\naxes, text, and uicontrols",
                       utGetClassName(object->classId));
}

void applyFont(GObject_tag* object, const dqFont& font) {
    if (object->classId == TEXT_object) {
        *get_text_font(object) = font;
        set_text_font(object, get_text_font(object));
    } else if (object->classId == AXES_object) {
        // Shows whether the axes still exist after set_axis_fonts; only then are they invalidated.
        const qv::ObjectRef axes(object);
        axesDataOf(object).font = font;
        set_axis_fonts(object, font);  // derives the font of exponents
        if (axes) GO_InvalObject(object);
    } else if (object->classId == UICONTROL_object) {
        uicontrolSetFont(object, font);
    } else {
        // Reached only if fontOfObject accepts a class that has no branch here, so the two must be
        // extended together.
        dqErrorMsgIdAndTxt("ZEVRA:native_uisetfont:InternalErrorInNMGetFont",
                           "Internal error in nmGetFont (should be an assertion):\n"
                           "Object type is now wrong (after passing a previous test)");
    }
}

void qvUisetfont(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    const qv::ChooserArguments arguments("uisetfont", nlhs, nrhs, prhs);
    dqArray_tag* subject = arguments.subject();
    // Whatever is not a struct is taken as a handle, and one that leads to no object is refused
    // before the dialog opens.
    const bool isHandle = subject && !dqIs(subject, dqSTRUCT);
    const qv::ObjectRef object(isHandle ? Matrix_to_GObject(subject) : nullptr);
    if (isHandle && !object) dqErrorMsgIdAndTxt("ZEVRA:native_uisetfont:BadHandle", "Invalid handle");
    dqFont font = object ? fontOfObject(object.get()) : fontOfStruct(subject);
    WinRec* window = object ? gf_window(get_parent_figure(object.get())) : nullptr;
    // The second argument tells the dialog whether the caller gave a subject; the font is edited
    // in place.
    const bool chosen = ws_GetFont(window, subject != nullptr, &font, arguments.title());
    // The object is tested again because it may be deleted while the dialog is open. The choice is
    // then still returned as a struct.
    if (chosen && object) applyFont(object.get(), font);
    plhs[0] = chosen ? structOf(font) : dqMakeDouble(0);
}
const qv::GatewaySlot slot("uisetfont", qvUisetfont);

}  // namespace
