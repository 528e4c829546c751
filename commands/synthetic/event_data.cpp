/*
 * Checks a struct of event data from a script and turns it into the record of a window event.
 * eventFromData first tests the fields against a table, then converts the click, the modifiers,
 * the key and the point, and last picks the initializer that fits the kind of event. A failed
 * check goes through refuse, which raises an error and does not return, so later steps can rely on
 * the earlier ones. For a figure, the point is converted by setting and reading the figure's own
 * properties; this runs user code, and the object may be gone when the record is made.
 */
#include "commands/synthetic/event_data.h"

#include "commands/full_doubles.h"
#include "figure/figure_data.h"
#include "figure/input/input.h"
#include "include/figures.h"
#include "object_model/gateways/gateways.h"
#include "object_model/properties/words.h"
#include "object_model/values/conversion.h"
#include "platform/core/scope_end.h"

namespace qv::synthetic {
namespace {

// Named because two checks share it: the one for the field as a whole and the one for a single
// unknown word, which adds the word to the text. The rule for SelectionType is shared in the same
// way.
constexpr const char* modifiersRule =
    "Event data must have field Modifiers (an empty array or a cell array with strings: control, shift, alt)";
constexpr const char* selectionRule =
    "Event data must have field SelectionType (a string with one of: normal, open, extend, or alt)";

// Looks at the count alone. eventFromData takes the first value and saturates it to an int.
bool isScalar(const dqArray_tag* value) { return dqCount(value) == 1; }

// Every field is needed for every kind of event. They are checked in this order.
constexpr struct {
    // Also the end of the error identifier: a bad Key raises ZEVRA:Plexiview:qvsend:InvalidKey.
    const char* name;
    // Called only for a field that exists.
    bool (*accepts)(const dqArray_tag*);
    const char* rule;
} fields[] = {
    {"VerticalScrollAmount", isScalar, "Event data must have field VerticalScrollAmount (an integer - typically 1)"},
    {"VerticalScrollCount", isScalar,
     "Event data must have field VerticalScrollCount (an integer - typically 1 or -1)"},
    {"Modifiers", [](const dqArray_tag* value) { return dqHoldsNothing(value) || dqIs(value, dqCELL); }, modifiersRule},
    {"Key", [](const dqArray_tag* value) { return dqHoldsNothing(value) || dqIs(value, dqCHAR); },
     "Event data must have field Key (an empty array or a string with key name: A..z, return, escape, etc.)"},
    {"SelectionType", [](const dqArray_tag* value) { return !dqHoldsNothing(value) && dqIs(value, dqCHAR); },
     selectionRule},
    {"CurrentPixelPoint", [](const dqArray_tag* value) { return dqHoldsNumbers(value) && dqCount(value) == 2; },
     "Event data must have field CurrentPixelPoint (a 1x2 double array - pixel units)"},
};

void checkFields(const dqArray_tag* data) {
    if (!dqIs(data, dqSTRUCT) || dqHoldsNothing(data))
        refuse("ZEVRA:Plexiview:qvsend:invalidEventData", "Event data must be non-empty struct");
    // The first failure in table order is the one reported: if Key is missing and SelectionType is
    // wrong, the error is about Key. In a struct array only the first element is read.
    for (const auto& [name, accepts, rule] : fields)
        if (dqFindField(data, name) < 0 || !accepts(dqFieldAt(data, 0, name)))
            refuse((std::string("ZEVRA:Plexiview:qvsend:Invalid") + name).c_str(), rule);
}

int valueOf(const PropertyEnumTable& words, const std::string& text) {  // -1 for none
    // Negative results of the lookup all become -1, so callers need only one test. Empty text is
    // not looked up at all.
    return text.empty() ? -1
                        : std::max(utEnumStrs_string_to_EnumValue(&words, text.c_str(), nullptr, nullptr, nullptr), -1);
}

struct Click {
    int button;
    bool isDouble;
};

// The four words stand for a button and a click count together, as in a figure's SelectionType.
Click readClick(const std::string& selectionType) {
    static constexpr PropertyEnumEntry words[] = {word("normal", SELECT_NORMAL), word("open", SELECT_OPEN),
                                                  word("extend", SELECT_EXTEND), word("alt", SELECT_ALT)};
    constexpr int leftButton = 1, middleButton = 2, rightButton = 3;
    const int type = valueOf(enumTable(words), selectionType);
    if (type < 0)
        refuse("ZEVRA:Plexiview:qvsend:UnrecognizedSelectionType", selectionRule + (". was " + selectionType));
    // "normal" gives the left button, "open" the left button with a double click, "extend" the
    // middle one and "alt" the right one.
    return {type == SELECT_EXTEND ? middleButton : type == SELECT_ALT ? rightButton : leftButton, type == SELECT_OPEN};
}

// Gives one bit for one word. The type is tested first because the text is read only from a char
// array.
int modifierBit(const dqArray_tag* modifier) {
    if (!dqIs(modifier, dqCHAR))
        refuse("ZEVRA:Plexiview:qvsend:ModifierMustBeChar",
               "Modifiers list must contain only the strings 'control', 'shift', or 'alt'");
    const std::string name = textOf(modifier);
    if (utStrmatchi(name.c_str(), "control")) return MOD_CONTROL;
    if (utStrmatchi(name.c_str(), "shift")) return MOD_SHIFT;
    if (utStrmatchi(name.c_str(), "alt")) return MOD_ALT;
    refuse("ZEVRA:Plexiview:qvsend:UnrecognizedModifer",
           modifiersRule + (". was " + name));  // spelled so: scripts may test for it
}

// Relies on checkFields: a list that holds anything is a cell array here. An empty list gives 0,
// empty cells are skipped, and a repeated word changes nothing, since the bits are joined by "or":
// shift, shift, alt gives MOD_SHIFT | MOD_ALT.
int readModifiers(const dqArray_tag* list) {
    int bits = 0;
    for (int i = 0; i < dqCount(list); ++i)
        if (!dqHoldsNothing(dqCellAt(list, i))) bits |= modifierBit(dqCellAt(list, i));
    return bits;
}

// Runs the command get under a trap, so that an error inside it comes back as a nonzero result and
// is raised again with qvsend's own identifier. qvsendSet does the same for set.
dqArray_tag* qvsendGet(dqArray_tag* handle, const char* name) {
    dqArray_tag *inputs[] = {handle, dqMakeText(name)}, *value = nullptr;
    if (inCallFcnWithTrap(1, &value, 2, inputs, "get"))
        refuse("ZEVRA:Plexiview:qvsend:GetError", "Unknown error calling get");
    return value;
}

void qvsendSet(dqArray_tag* handle, const char* name, dqArray_tag* value) {
    dqArray_tag* inputs[] = {handle, dqMakeText(name), value};
    if (inCallFcnWithTrap(0, nullptr, 3, inputs, "set"))
        refuse("ZEVRA:Plexiview:qvsend:SetError", "Unknown error calling set");
}

// A figure's point is given like its CurrentPoint in pixels, so the figure converts it.
Point windowPointOf(const ObjectRef& figure, const dqArray_tag* given) {
    dqArray_tag* handle = dqMakeDouble(figure.get()->handle);
    // Both are read before either is changed. The old point is therefore expressed in the old
    // units.
    dqArray_tag *oldPoint = qvsendGet(handle, "CurrentPoint"), *oldUnits = qvsendGet(handle, "Units");
    // Units go back first, because the old point is only right in them: a point of 0.5 in
    // normalized units would mean half a pixel while Units is still Pixels. Either call can run
    // user code that deletes the figure, hence the test before each.
    const AtScopeEnd restore([&] {
        if (figure) qvsendSet(handle, "Units", oldUnits);
        if (figure) qvsendSet(handle, "CurrentPoint", oldPoint);
    });
    // Has to precede the point, whose numbers are pixels.
    qvsendSet(handle, "Units", dqMakeText("Pixels"));
    qvsendSet(handle, "CurrentPoint", dqCreateSharedCopy(given));
    // The result is computed before `restore` puts the old values back. For a deleted figure it is
    // a default point, and the caller has to notice the deletion itself.
    return figure ? get_figure_CurrentPointPixels(figure.get()) : Point();
}

// For an object other than a figure, the two numbers are used unconverted, horizontal first. [120
// 45] gives h = 120 and v = 45; 40000 is cut to 32767, the largest value of the type.
Point readPoint(const ObjectRef& object, const dqArray_tag* given) {
    if (object.get()->classId == FIGURE_object) return windowPointOf(object, given);
    const FullDoubles place(given);
    return {.v = saturate<int16_t>(place[1]), .h = saturate<int16_t>(place[0])};
}

}  // namespace

// The text goes in as an argument of "%s", because it can contain words from the script, and a
// percent sign in them must not be read as a format.
void refuse(const char* identifier, const std::string& text) { dqErrorMsgIdAndTxt(identifier, "%s", text.c_str()); }

UI_EventRecord eventFromData(EventKind kind, const dqArray_tag* data, const ObjectRef& object) {
    checkFields(data);
    const auto field = [&](const char* name) { return dqFieldAt(data, 0, name); };
    const Click click = readClick(textOf(field("SelectionType")));
    const int modifiers = readModifiers(field("Modifiers"));
    const std::string key = textOf(field("Key"));
    // A key that the table does not know has the code -1. Only a text of one byte has a character:
    // "a" gives 97 and "return" gives 0. The cast keeps bytes above 127 from turning negative.
    const int keyCode = valueOf(keyNameTable, key), keyChar = key.size() == 1 ? static_cast<unsigned char>(key[0]) : 0;
    // The last conversion, since it can run user code and change the figure for a while. Words
    // that are refused have raised their error by now.
    const Point at = readPoint(object, field("CurrentPixelPoint"));

    // The object may have been deleted by the conversion of the point. The record then has no
    // window, which the caller must test before it sends the event.
    UI_EventRecord event(object ? gf_window(get_parent_figure(object.get())) : nullptr);
    switch (kind) {
        case EventKind::buttonDown:
            event.initializeButtonDown(click.button, at.h, at.v, modifiers, click.isDouble);
            break;
        case EventKind::buttonMotion:
            event.initializeButtonMotion(click.button, at.h, at.v, modifiers);
            break;
        case EventKind::buttonUp:
            event.initializeButtonUp(click.button, at.h, at.v, modifiers);
            break;
        case EventKind::scrollWheel:
            event.initializeScrollWheel(at.h, at.v, modifiers,
                                        saturate<int>(dqFirstValue(field("VerticalScrollCount"))),
                                        saturate<int>(dqFirstValue(field("VerticalScrollAmount"))));
            break;
        case EventKind::keyDown:
            event.initializeKeyDown(keyCode, keyChar, modifiers);
            break;
        case EventKind::keyUp:
            event.initializeKeyUp(keyCode, keyChar, modifiers);
            break;
        // sendEvent refuses this kind before it calls here.
        case EventKind::none:
            refuse("ZEVRA:Plexiview:qvsend:UnknownEventRecord", "Error initializing event record");
    }
    return event;
}

}  // namespace qv::synthetic
